#include "knowledge/QORCkeLiteral.h"

#include <cmath>

#include "features/QORISpecAttrAccess.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/update/Spread.h"
#include "knowledge/QORCkeInst.h"
#include "knowledge/QORCkeRelation.h"
#include "knowledge/QORICkeNaming.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/QORParmNotification.h"
#include "knowledge/VolatileLiteral.h"
#include "knowledge/ZALVORealParam.h"
#include "scripting/ExecutionLog.h"
#include "scripting/dispatch.h"
#include "system/at_load.h"
#include "system/traces.h"

using cke::Slot;

static int IsNumber(QORBaseUnknown* object, const GUID*) {
  auto* literal = QORCkeLiteral::Of(object);
  return literal && (literal->valueType().kind == cke::Kind::Number || literal->valueType().kind == cke::Kind::Integer);
}

QOR_REGISTER(QORCkeLiteral, DataExtension, "KnowledgeItf", "Literal", "VolatileLiteral")
QOR_ANSWERS(QORCkeLiteral, QORICkeParm)
QOR_ANSWERS(QORCkeLiteral, QORIParmEvents)
QOR_ANSWERS(QORCkeLiteral, QORIAlias)
QOR_ANSWERS(QORCkeLiteral, QORIParmSelector)
QOR_ANSWERS_IF(QORCkeLiteral, QORIParmAsStored, IsNumber)
QOR_ANSWERS_IF(QORCkeLiteral, QORIParmTolerance, IsNumber)

QORCkeLiteral* QORCkeLiteral::Of(const QORICkeParm_var& parameter) {
  return dynamic_cast<QORCkeLiteral*>(static_cast<QORICkeParm*>(parameter));
}

cke::Memory& QORCkeLiteral::memory() {
  if (!state) state = dynamic_cast<VolatileLiteral*>(GetImpl());
  if (!state) state = (own = std::make_unique<cke::FeatureMemory>(GetImpl())).get();
  return *state;
}

const cke::ValueType& QORCkeLiteral::valueType() {
  if (!!kept.type) return kept;
  QORUnicodeString name = std::get<QORUnicodeString>(memory().Get(Slot::Type));
  QORISpecObject_var feature = GetImpl();
  if (!!feature && !!feature->GetAttribute("Values") && !QORParmDictionary::FindType(name))
    QORParmDictionary::CreateType(name, QORParmDictionary::FindType("String"), name);  // an enumeration
  return kept = cke::FindValueType(name);
}

// --- Value ---

QORICkeInst_var QORCkeLiteral::Value() {
  cke::Value value;
  switch (valueType().kind) {
    case cke::Kind::Number:
      value = memory().Get(Slot::Number);
      break;
    case cke::Kind::Integer:
      value = std::lround(Real(Slot::Number));
      break;
    case cke::Kind::Boolean:
      value = Real(Slot::Number) != 0;
      break;
    case cke::Kind::Text:
    case cke::Kind::Enumeration:
      value = memory().Get(Slot::Text);
      break;
    case cke::Kind::Object:
      value = memory().Get(Slot::Object);
  }
  return qor::Take((new QORCkeInst(value))->As<QORICkeInst>());
}

// Whoever depends on the value has to be built again; the parameter itself has nothing to build.
HRESULT QORCkeLiteral::Change(Slot slot, const cke::Value& value) {
  if (memory().Get(slot) == value) return S_OK;
  memory().Set(slot, value);
  QORISpecObject_var feature = GetImpl();
  if (!!feature) {
    feature->MarkForRebuild();
    if (!feature->ActiveUpdate()) feature->SetUpToDate(1);
    if (auto* relation = QORCkeRelation::Of(feature->GetFather())) relation->ActivityChanged(this);
  }
  Send(GetValueEventName());
  return S_OK;
}

bool QORCkeLiteral::IsHeard(double value) {
  return value != Real(Slot::Number) && qor::ExecutionLog::Hears(GetImpl()) && !IsReadOnly();
}

HRESULT QORCkeLiteral::PutReal(double value) {
  if (!std::isfinite(value)) return E_INVALIDARG;
  if (valueType().kind == cke::Kind::Integer)
    value = std::round(value);
  else if (valueType().kind != cke::Kind::Number)
    return E_INVALIDARG;
  ZALVORealParam_var script = IsHeard(value) ? GetImpl() : nullptr;
  if (!!script) return qor::Call(script, "put_Value", {valueType().magnitude->Unit()->FromMKS(value)});
  return Change(Slot::Number, value);
}

HRESULT QORCkeLiteral::PutBoolean(QORCke::Boolean value) {
  if (valueType().kind != cke::Kind::Boolean || value == QORCke::Undecided) return E_INVALIDARG;
  double number = value == QORCke::True ? 1 : 0;
  if (cke::switchByScript && IsHeard(number) && cke::switchByScript(As<QORICkeParm>(), number != 0)) return S_OK;
  return Change(Slot::Number, number);
}

HRESULT QORCkeLiteral::PutText(const QORUnicodeString& value) {
  cke::Kind kind = valueType().kind;
  if (kind != cke::Kind::Text && kind != cke::Kind::Enumeration) return E_INVALIDARG;
  QORIEnumere_var enumeration = kind == cke::Kind::Enumeration ? GetImpl() : nullptr;
  if (!!enumeration && !enumeration->Values().Locate(value)) return E_INVALIDARG;
  return Change(Slot::Text, value);
}

HRESULT QORCkeLiteral::PutObject(const QORBaseUnknown_var& value) {
  return valueType().kind == cke::Kind::Object ? Change(Slot::Object, value) : E_INVALIDARG;
}

// Lengths and angles that a solver brought to zero may leave a remainder, which means nothing to people.
static double WithoutRemainder(double value, const QORICkeMagnitude_var& magnitude) {
  bool isSolved =
      magnitude->IsEqual(QORParmDictionary::LengthType()) || magnitude->IsEqual(QORParmDictionary::AngleType());
  return isSolved && std::abs(value) < 1e-12 ? 0 : value;
}

QORUnicodeString QORCkeLiteral::AsShown() {
  QORICkeInst_var value = Value();
  if (valueType().kind != cke::Kind::Number) return value->AsText();
  const QORICkeMagnitude_var& magnitude = valueType().magnitude;
  QORICkeUnit_var unit = magnitude->DisplayUnit();
  return QORUnicodeString(cke::Shown(unit->FromMKS(WithoutRemainder(value->AsReal(), magnitude)))) + unit->Symbol();
}

double QORCkeLiteral::Get() { return valueType().magnitude->Unit()->FromMKS(Real(Slot::Number)); }

HRESULT QORCkeLiteral::Set(double value) { return PutReal(valueType().magnitude->Unit()->ToMKS(value)); }

// --- Events ---

QOR_REGISTER(QORParmNotification, Implementation, "KnowledgeItf")

void QORCkeLiteral::Send(const char* event) {
  QORParmNotification notification(As<QORICkeParm>());
  GetCallbackManager()->DispatchCallbacks(event, &notification);
}

// --- Names ---

QORUnicodeString QORCkeLiteral::Name() {
  if (auto* inMemory = dynamic_cast<VolatileLiteral*>(GetImpl())) return inMemory->name;
  return QORISpecObject_var(GetImpl())->GetName();
}

QORUnicodeString QORCkeLiteral::ShownName() {
  if (QORICkeNaming_var naming = Naming(); !!naming) return naming->Show();
  QORISpecObject_var feature = GetImpl();
  return !feature ? Name() : feature->GetDisplayName();
}

void QORCkeLiteral::SetAlias(const QORUnicodeString& alias) {
  if (auto* inMemory = dynamic_cast<VolatileLiteral*>(GetImpl()))
    inMemory->name = alias;
  else
    QORISpecObject_var(GetImpl())->SetDisplayName(alias);
  SendDisplayEvent();
}

QORUnicodeString QORCkeLiteral::RelativeName(const QORIParmPublisher_var& publisher) {
  QORISpecObject_var feature = GetImpl();
  return !feature ? Name() : cke::PathBelow(feature, publisher);
}

void QORCkeLiteral::SetNaming(const QORICkeNaming_var& naming, QORCke::Boolean flag) {
  if (Naming() == naming) return;
  memory().Set(Slot::Naming, QORBaseUnknown_var(naming));
  if (flag == QORCke::True) SendDisplayEvent();
}

QORICkeNaming_var QORCkeLiteral::Naming() { return std::get<QORBaseUnknown_var>(memory().Get(Slot::Naming)); }

// --- Relations ---

QORListValQORBaseUnknown_var QORCkeLiteral::Relations(int kind) {
  QORListValQORBaseUnknown_var relations;
  QORISpecObject_var feature = GetImpl();
  if (!feature) return relations;
  bool isCopied = qor::IsInClipboard(feature);
  for (const QORISpecAttribute_var& attribute :
       qor::LinksTo(feature, QORICkeRelation::ClassName(), kind == 1 ? "Inputs" : "Outputs"))
    if (qor::IsInClipboard(attribute->GetOwner()) == isCopied) relations.AppendOnce(attribute->GetOwner());
  return relations;
}

static bool Computes(const QORICkeRelation_var& relation, QORBaseUnknown* parameter) {
  return !!relation && relation->IsActive() && relation->Outputs().Locate(parameter);
}

QORICkeRelation_var QORCkeLiteral::Driver() {
  QORICkeRelation_var relation = std::get<QORBaseUnknown_var>(memory().Get(Slot::Relation));
  return Computes(relation, GetImpl()) ? relation : nullptr;
}

void QORCkeLiteral::ChooseDriver() {
  static QORTrace trace("Knowledge", "Parameters and relations");
  QORBaseUnknown_var chosen;
  int active = 0;
  for (const QORICkeRelation_var relation : Relations(Writers)) {
    if (!relation->IsActive()) continue;
    chosen = relation;
    ++active;
  }
  if (active > 1 && trace.IsActive())
    trace.Put((Name().ToUtf8() + " is computed by " + std::to_string(active) + " active relations\n").c_str());
  memory().Set(Slot::Relation, chosen);
}

// A copy starts with the relation of its model, which computes it only if it was copied along.
static void RelationChanged(features::Feature& feature) {
  if (auto* literal = QORCkeLiteral::Of(&feature)) literal->ChooseDriver();
}

QOR_AT_LOAD { features::FollowAttribute(cke::RecordOf(Slot::Relation).name, RelationChanged); };

// --- Editing ---

void QORCkeLiteral::SetTolerance(Slot slot, double value) {
  memory().Set(slot, value);
  memory().Set(Slot::Toleranced, 1L);
  SendDisplayEvent();
}

void QORCkeLiteral::Remove() {
  memory().Set(Slot::Toleranced, 0L);
  SendDisplayEvent();
}

const QORCkeManipulator* QORCkeLiteral::Manipulator() {
  manipulator = {Real(Slot::Step), Real(Slot::Lower), Real(Slot::Upper), Whole(Slot::LowerOn) != 0,
                 Whole(Slot::UpperOn) != 0};
  bool isSet = manipulator.step || manipulator.lowerOn || manipulator.upperOn;
  return isSet ? &manipulator : nullptr;
}

void QORCkeLiteral::SetManipulator(const QORCkeManipulator& range) {
  memory().Set(Slot::Step, range.step);
  memory().Set(Slot::Lower, range.lower);
  memory().Set(Slot::Upper, range.upper);
  memory().Set(Slot::LowerOn, long(range.lowerOn));
  memory().Set(Slot::UpperOn, long(range.upperOn));
}

// --- Life ---

QOR_REGISTER(QORCkeLiteralLife, DataExtension, "KnowledgeItf", "Literal")
QOR_ANSWERS(QORCkeLiteralLife, LifeCycleObject)
QOR_ANSWERS(QORCkeLiteralLife, QORISpecObject)

void QORCkeLiteralLife::remove(int closing) {
  auto* literal = QORCkeLiteral::Of(GetImpl());
  if (!closing && literal && !IsNull()) {
    literal->Send(literal->GetDeleteEventName());
    for (const QORICkeRelation_var relation : literal->Relations(QORICkeParm::Readers)) relation->Deactivate();
    for (const QORICkeRelation_var relation : literal->Relations(QORICkeParm::Writers))
      relation->ReleaseOutput(literal->As<QORICkeParm>());
  }
  QORSpecObjectExt::remove(closing);
}

// --- Enumerations ---

static int IsEnumeration(QORBaseUnknown* object, const GUID*) {
  auto* literal = QORCkeLiteral::Of(object);
  return literal && literal->valueType().kind == cke::Kind::Enumeration;
}

QOR_REGISTER(QORCkeEnumeration, DataExtension, "KnowledgeItf", "Literal")
QOR_ANSWERS_IF(QORCkeEnumeration, QORIEnumere, IsEnumeration)

QORListValQORUnicodeString QORCkeEnumeration::Values() {
  QORISpecAttrAccess_var access = GetImpl();
  QORISpecAttrKey_var key = access->GetKey("Values");
  QORListValQORUnicodeString values;
  for (int i = 1; i <= access->Size(key); ++i) values.Append(access->GetString(key, i));
  return values;
}

QORUnicodeString QORCkeEnumeration::Default() {
  QORICkeParm_var startUp = QORISpecObject_var(GetImpl())->GetStartUp();
  return startUp->Value()->AsText();
}
