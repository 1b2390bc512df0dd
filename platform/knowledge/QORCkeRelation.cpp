#include "knowledge/QORCkeRelation.h"

#include <functional>

#include "features/QORISpecAttrAccess.h"
#include "features/update/Spread.h"
#include "knowledge/QORCkeError.h"
#include "knowledge/QORCkeLiteral.h"
#include "knowledge/QORICkeInst.h"
#include "system/at_load.h"

QOR_REGISTER(QORCkeRelation, DataExtension, "KnowledgeItf")

QORCkeRelation* QORCkeRelation::Of(const QORICkeRelation_var& relation) {
  return dynamic_cast<QORCkeRelation*>(static_cast<QORICkeRelation*>(relation));
}

static void ChooseDrivers(const QORListValQORBaseUnknown_var& outputs) {
  for (auto& output : outputs)
    if (auto* literal = QORCkeLiteral::Of(output)) literal->ChooseDriver();
}

// Those that another relation computes after the change have its value at once.
static void HandOver(const QORListValQORBaseUnknown_var& outputs, const std::function<void()>& change) {
  std::vector<std::pair<QORCkeLiteral*, QORICkeRelation_var>> before;
  for (auto& output : outputs)
    if (auto* literal = QORCkeLiteral::Of(output)) before.emplace_back(literal, literal->Driver());
  change();
  QORListValQORBaseUnknown_var next;
  for (auto& [literal, former] : before) {
    literal->ChooseDriver();
    if (QORICkeRelation_var now = literal->Driver(); !!now && now != former) next.AppendOnce(now);
  }
  for (const QORISpecObject_var relation : next) relation->MarkForRebuild();
  for (const QORICkeRelation_var relation : next)
    if (auto* taking = QORCkeRelation::Of(relation)) taking->Evaluate();
}

// Whoever changes the outputs of a relation, those that it computes now and those that it computed before know it at
// once. Links are also led from a feature to its copy, by somebody who knows nothing of relations.
static void OutputsChanged(features::Feature& feature) {
  QORICkeRelation_var relation = &feature;
  if (!relation) return;
  QORListValQORBaseUnknown_var parameters = relation->Outputs();
  for (const QORISpecAttribute_var& link :
       qor::LinksTo(QORISpecObject_var(relation), QORICkeParm::ClassName(), cke::RecordOf(cke::Slot::Relation).name))
    parameters.AppendOnce(link->GetOwner());
  ChooseDrivers(parameters);
}

QOR_AT_LOAD { features::FollowAttribute("Outputs", OutputsChanged); };

// --- Inputs and outputs ---

QORListValQORBaseUnknown_var QORCkeRelation::Living(const QORListValQORBaseUnknown_var& places) {
  QORListValQORBaseUnknown_var living;
  for (auto& one : places)
    if (!!one) living.Append(one);
  return living;
}

QORListValQORBaseUnknown_var QORCkeRelation::Places(const char* attribute) {
  QORISpecAttrAccess_var access = GetImpl();
  QORISpecAttrKey_var key = access->GetKey(attribute);
  QORListValQORBaseUnknown_var list;
  for (int i = 1; i <= access->Size(key); ++i) list.Append(access->GetSpecObject(key, i));
  return list;
}

void QORCkeRelation::SetList(const char* attribute, const QORListValQORBaseUnknown_var& values) {
  QORISpecAttrAccess_var access = GetImpl();
  QORISpecAttrKey_var key = access->GetKey(attribute);
  while (access->Size(key) > values.Size()) access->RemovePosition(key, access->Size(key));
  for (int i = 1; i <= values.Size(); ++i) access->SetSpecObject(key, values[i], i);  // what stays is not touched
}

void QORCkeRelation::AddOutput(const QORICkeParm_var& output) {
  QORISpecAttrAccess_var access = GetImpl();
  access->Append(access->GetKey("Outputs"), output);
}

void QORCkeRelation::ReplaceInput(const QORICkeParm_var& input, const QORICkeParm_var& by) {
  QORListValQORBaseUnknown_var inputs = Places("Inputs");
  for (auto& one : inputs)
    if (one == input) one = by;
  SetInputs(inputs);
  Evaluate();
}

void QORCkeRelation::ReleaseOutput(const QORICkeParm_var& output) {
  QORListValQORBaseUnknown_var outputs = Places("Outputs");
  for (auto& one : outputs)
    if (one == output) one = nullptr;
  HandOver(Outputs(), [&] { SetList("Outputs", outputs); });
  if (!Outputs().Size()) LifeCycleObject_var(GetImpl())->remove(0);
}

// --- Activity ---

QORICkeParm_var QORCkeRelation::Activity() {
  QORISpecAttrAccess_var access = GetImpl();
  return access->GetSpecObject(access->GetKey("Activity"));
}

int QORCkeRelation::IsActive() {
  QORICkeParm_var activity = Activity();
  return !activity || activity->Value()->AsBoolean() == QORCke::True;
}

void QORCkeRelation::Switch(QORCke::Boolean active) {
  if (QORICkeParm_var activity = Activity(); !!activity) activity->PutBoolean(active);
}

void QORCkeRelation::ActivityChanged(const QORICkeParm_var& parameter) {
  if (Activity() == parameter) HandOver(Outputs(), [] {});
}

int QORCkeRelation::UserAccess() {
  QORISpecAttrAccess_var access = GetImpl();
  return access->GetInteger(access->GetKey("UserAccess"));
}

void QORCkeRelation::SetUserAccess(int level) {
  QORISpecAttrAccess_var access = GetImpl();
  access->SetInteger(access->GetKey("UserAccess"), level);
}

// --- Update ---

int QORCkeRelation::IsInactive() const { return !const_cast<QORCkeRelation*>(this)->IsActive(); }

int QORCkeRelation::Build() {
  QORError* error = qor::Guard([this] {
    cke::ComputeThoseAskedFor(Inputs());
    Compute();
  });
  if (auto* refused = dynamic_cast<QORCkeError*>(error)) refused->outputs = Outputs();
  if (error) qor::Raise(error);
  for (QORISpecObject_var output : Outputs())
    if (!output->ActiveUpdate()) output->SetUpToDate(1);
  return 0;
}

void QORCkeRelation::Put(const QORICkeParm_var& output, const cke::Value& value) {
  if (output->Driver() != static_cast<QORICkeRelation*>(this)) return;
  if (cke::Valuate(output, value) != S_OK)
    QORCkeError::Refuse("the result is no value of \"" + output->Name().ToUtf8() + "\"");
}

void QORCkeRelation::Evaluate() {
  QORISpecObject_var feature = GetImpl();
  if (QORError* error = qor::Guard([&] { feature->Update(nullptr); })) Flush(error);
}

void QORCkeRelation::remove(int closing) {
  QORListValQORBaseUnknown_var outputs = closing ? QORListValQORBaseUnknown_var() : Outputs();
  HandOver(outputs, [&] { QORSpecObjectExt::remove(closing); });
}
