#include "knowledge/QORCkeFormula.h"

#include "features/QORISpecAttrAccess.h"
#include "knowledge/QORCkeError.h"
#include "knowledge/QORICkeFeature.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/literals.h"
#include "knowledge/outside/QORISketch.h"
#include "system/errors.h"

QOR_REGISTER(QORCkeFormula, DataExtension, "KnowledgeItf", "Formula")
QOR_ANSWERS(QORCkeFormula, QORISpecObject)
QOR_ANSWERS(QORCkeFormula, LifeCycleObject)
QOR_ANSWERS(QORCkeFormula, QORICkeRelation)
QOR_ANSWERS(QORCkeFormula, QORICkeRelationExp)

namespace {
cke::Inputs Plain(const QORListValQORBaseUnknown_var& list) { return cke::Inputs(list.begin(), list.end()); }

// What a name can mean among the parameters and features below the publisher: the path below it, the path below the top
// feature, or the bare name. People may also write the names that they see.
QORListValQORISpecObject_var ListMeant(const std::string& name, const QORIParmPublisher_var& publisher) {
  QORListValQORISpecObject_var below;
  if (!!publisher) {
    publisher->GetAllChildren(QORICkeParm::ClassName(), below);
    publisher->GetAllChildren(QORICkeFeature::ClassName(), below);
  }
  // A name may have back-quotes of its own.
  const std::string quoted = "`" + name + "`";
  auto isMeant = [&](const QORUnicodeString& text) { return text == name.c_str() || text == quoted.c_str(); };
  // Paths end with the feature's own name, and take long to make.
  auto isIn = [&](const QORUnicodeString& own) { return quoted.find(own.ToUtf8()) != std::string::npos; };
  QORListValQORISpecObject_var named, shown;
  for (const QORISpecObject_var& feature : below) {
    if (!isIn(feature->GetName()) && !isIn(cke::ShownName(feature))) continue;
    if (isMeant(cke::PathBelow(feature, publisher)) || isMeant(cke::PathBelow(feature, nullptr))) return {feature};
    if (isMeant(feature->GetName())) named.Append(feature);
    if (isMeant(cke::ShownName(feature)) || isMeant(cke::ShownPathBelow(feature, publisher)) ||
        isMeant(cke::ShownPathBelow(feature, nullptr)))
      shown.Append(feature);
  }
  QORListValQORISpecObject_var& found = named.Size() ? named : shown;
  found.RemoveDuplicates();
  return found;
}

QORIParmPublisher_var SketchAround(QORISpecObject_var feature) {
  while (feature && !QORISketch_var(feature)) feature = feature->GetFather();
  return feature;
}

// A dimension of a sketch knows the others there by short names, too, which other sketches may have as well.
QORBaseUnknown_var Find(const std::string& name, const QORIParmPublisher_var& publisher,
                        const QORISpecObject_var& output = {}) {
  const QORListValQORISpecObject_var found = ListMeant(name, publisher);
  if (found.Size() == 1) return found[1];
  const QORListValQORISpecObject_var beside = ListMeant(name, SketchAround(output));
  if (beside.Size() == 1 && !(beside[1] == output)) return beside[1];
  QORCkeError::Refuse("\"" + name + (found.Size() ? "\" means several parameters" : "\" is unknown"));
}
}  // namespace

QORCkeFormula::Definition QORCkeFormula::Define(const QORUnicodeString& body,
                                                const QORListValQORBaseUnknown_var& inputs,
                                                const QORIParmPublisher_var& publisher, const QORICkeParm_var& output) {
  Definition made{body.ToUtf8(), inputs};
  cke::Names known;
  if (!inputs.Size())
    made.body = cke::Rename(made.body, [&](const std::string& name) {
      std::string& placeholder = known[name];
      if (!placeholder.empty()) return placeholder;
      QORBaseUnknown_var input = Find(name, publisher, output);
      if (!made.inputs.Locate(input)) made.inputs.Append(input);
      return placeholder = "a" + std::to_string(made.inputs.Locate(input));
    });
  if (!cke::Fits(cke::Parse(body.ToUtf8(), Plain(made.inputs), known).type, output))
    QORCkeError::Refuse("the result does not suit the parameter \"" + output->Name().ToUtf8() + "\"");
  return made;
}

void QORCkeFormula::Keep(const Definition& definition) {
  QORISpecAttrAccess_var access = GetImpl();
  access->SetString(access->GetKey("Body"), definition.body);
  SetInputs(definition.inputs);
}

std::string QORCkeFormula::StoredBody() {
  QORISpecAttrAccess_var access = GetImpl();
  return access->GetString(access->GetKey("Body")).ToUtf8();
}

// As the tree shows it, unless that could mean something else.
static QORUnicodeString NameOf(const QORISpecObject_var& input) {
  QORISpecObject_var top = input;
  while (QORISpecObject_var father = top->GetFather()) top = father;
  QORUnicodeString name = cke::PathBelow(input, nullptr), shown = cke::ShownPathBelow(input, nullptr);
  if (shown == name) return name;
  bool isClear = false;
  Flush(qor::Guard([&] { isClear = Find(shown.ToUtf8(), top) == input; }));
  return isClear ? shown : name;
}

QORUnicodeString QORCkeFormula::Body() {
  QORListValQORBaseUnknown_var inputs = Places("Inputs");
  return cke::Rename(StoredBody(), [&](const std::string& placeholder) {
    int number = std::stoi(placeholder.substr(1));
    QORISpecObject_var input = number <= inputs.Size() ? inputs[number] : nullptr;
    return !input ? placeholder : cke::Quoted(NameOf(input).ToUtf8());
  });
}

void QORCkeFormula::SetBody(const QORUnicodeString& body, const QORListValQORBaseUnknown_var& inputs,
                            const QORIParmPublisher_var& publisher) {
  Keep(Define(body, inputs, publisher, Outputs()[1]));
  Evaluate();
}

void QORCkeFormula::Compute() {
  cke::Inputs inputs = Plain(Places("Inputs"));
  std::string body = StoredBody();
  std::vector<const void*> identities;
  for (auto& input : inputs) identities.push_back(!input ? nullptr : input->GetImpl());
  if (!whole.evaluate || body != readBody || identities != readInputs) {
    whole = cke::Parse(body, inputs);
    readBody = body;
    readInputs = identities;
  }
  cke::Value result = whole.evaluate(inputs);
  for (QORICkeParm_var output : Outputs()) Put(output, result);
}
