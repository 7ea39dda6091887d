/*
 * Gathers into one text the definitions that a set of recipes draws on. The constructor sorts the
 * shared definitions once: looks, icons and models by name, the rest into a text that goes into
 * each result. A query then walks its statements and follows names from definition to definition.
 */
#include "content/tool/interface/ingredients.h"

#include "content/tool/world/art.h"

namespace quennary {
namespace {

// "button.over" and "button" both give "button"; without a dot, find returns npos and the whole
// name stays.
std::string withoutState(const std::string& name) { return name.substr(0, name.find('.')); }

}  // namespace

InterfaceInputs::InterfaceInputs(const Plan& plan) : plan_(plan), recipes_(plan) {
  for (Statement& statement : readSharedDefinitions(plan)) {
    if (statement.kind() == "look" || statement.kind() == "icon" || statement.kind() == "model")
      named_[withoutState(statement.word(1))].push_back(std::move(statement));
    else
      common_ += describe(statement) + "\n";
  }
}

std::string InterfaceInputs::of(const std::vector<std::string>& recipes) const {
  return usedBy(recipes_.expand(plan_, recipes));
}

std::string InterfaceInputs::usedBy(const std::vector<Statement>& statements) const {
  Found found{common_};
  for (const Statement& statement : statements) {
    found.text += describe(statement) + "\n";
    addUses(statement, found);
  }
  return found.text;
}

void InterfaceInputs::addUses(const Statement& statement, Found& found) const {
  if (statement.kind() == "icons")
    for (const std::string& icon : recipes_.icons.select(statement.words)) addNamed(icon, found);
  for (const std::string& word : statement.words) {
    if (word.starts_with('@')) {
      const Wording wording = recipes_.texts.wording(word.substr(1));
      found.text += wording.english + "\n" + wording.longest + "\n";
    } else {
      addNamed(word, found);
    }
  }
  for (const Statement& below : statement.inside) addUses(below, found);
}

void InterfaceInputs::addNamed(const std::string& word, Found& found) const {
  const auto definitions = named_.find(withoutState(word));
  // The name enters the set before its definitions are followed, so two icons that name each other
  // don't recurse forever.
  if (definitions == named_.end() || !found.names.insert(definitions->first).second) return;
  for (const Statement& definition : definitions->second) {
    found.text += describe(definition) + "\n";
    addUses(definition, found);
    if (definition.kind() != "model") continue;
    // The content goes in, so that an edited file changes the text though its name stays.
    for (const std::string& file : modelFiles(plan_, modelLine(definition))) found.text += plan_.read(file);
  }
}

}  // namespace quennary
