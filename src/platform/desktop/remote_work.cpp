#include "platform/remote_work.h"

namespace quennary {

// Threads do everything here.
std::shared_ptr<RemoteWork> RemoteWork::start(Workers::Convert, const std::string&) { return nullptr; }

}  // namespace quennary
