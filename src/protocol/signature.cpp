#include "protocol/signature.h"

#include "base/md5.h"

namespace quennary {

std::string signatureOf(const SigningWords& words, std::string_view time, const Value& values) {
  std::string text = words.before;
  text += time;
  for (size_t i = 0; const Value* value = values.find(std::to_string(i)); ++i) text += value->view();
  return md5(text += words.after);
}

}  // namespace quennary
