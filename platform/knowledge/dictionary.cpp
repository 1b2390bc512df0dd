// Types and functions that libraries add to the knowledge language.
#include <deque>

#include "knowledge/QORCkeFactory.h"
#include "knowledge/QORIAddLibrary.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/magnitudes.h"

const int QORCkeDictionaryVersion = 1;

namespace {
// Functions stay where they are: formulas point to them.
std::deque<QORCkeFunction>& functions() {
  static auto* all = new std::deque<QORCkeFunction>;
  return *all;
}

// Once, when something is looked up that the language itself does not have. Libraries may look up types meanwhile.
void AddLibraries() {
  static bool added = false;
  if (std::exchange(added, true)) return;
  for (auto& library : qor::FindExtenders("QORNull", QORIAddLibrary::ClassId())) {
    QORIAddLibrary_var found = qor::Take(qor::CreateByName(library.className.c_str()));
    if (!!found) found->AddLibrary();
  }
}
}  // namespace

QORICkeType_var QORParmDictionary::CreateType(const QORUnicodeString& name, const QORICkeType_var& superType,
                                              const QORUnicodeString& userName) {
  QORICkeType_var& type = cke::Types()[cke::Lower(name)];
  if (!type) type = qor::Take((new QORCkeType(name, superType, userName))->As<QORICkeType>());
  return type;
}

QORICkeType_var QORParmDictionary::FindType(const QORUnicodeString& name) {
  auto found = cke::Types().find(cke::Lower(name));
  if (found == cke::Types().end()) {
    AddLibraries();
    found = cke::Types().find(cke::Lower(name));
  }
  return found == cke::Types().end() ? QORICkeType_var() : found->second;
}

QORCkeFunction& QORParmDictionary::CreateFunction(const QORUnicodeString& name, const QORICkeType_var& result,
                                                  QORCkeEvaluator evaluator, QORCkeCheck check, int count) {
  functions().push_back({name, result, evaluator, check, count, {}});
  return functions().back();
}

QORCkeArgument QORParmDictionary::CreateArg(const QORUnicodeString& name, const QORICkeType_var& type, int mode) {
  return {name, type, mode};
}

const QORCkeFunction* QORParmDictionary::FindFunction(const QORUnicodeString& name) {
  AddLibraries();
  for (const QORCkeFunction& function : functions())
    if (function.name == name) return &function;
  return nullptr;
}

bool QORCkeStandardCheckMagnitude(const QORCkeFunction& function, const QORListVal<QORICkeType_var>& arguments) {
  int wanted = function.arguments.Size(), given = arguments.Size();
  if (given < wanted || (given > wanted && function.repeats != QORCke::True)) return false;
  for (int i = 1; i <= given; ++i) {
    const QORICkeType_var& type = function.arguments[std::min(i, wanted)].type;
    bool isNumber = !!QORICkeMagnitude_var(type);
    if (!arguments[i] ? !isNumber : !arguments[i]->IsKindOf(type)) return false;
  }
  return true;
}

QORListValQORICkeParm_var QORParmDictionary::VisibleParms(const QORIParmPublisher_var& publisher, bool deep) {
  QORListValQORISpecObject_var found;
  if (!!publisher && deep) publisher->GetAllChildren(QORICkeParm::ClassName(), found);
  if (!!publisher && !deep) publisher->GetDirectChildren(QORICkeParm::ClassName(), found);
  QORListValQORICkeParm_var parameters;
  for (const QORISpecObject_var& feature : found) parameters.Append(feature);
  return parameters;
}

QORICkeParmFactory_var QORParmDictionary::GetVolatileFactory() {
  static auto* factory = new QORCkeVolatileFactory;
  return factory->As<QORICkeParmFactory>();
}
