#include "knowledge/QORCkeScript.h"

#include "features/QORIAlias.h"
#include "features/journal/Journal.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/QORICkeUnit.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/literals.h"
#include "scripting/dispatch.h"

QOR_OPERATIONS(ZALVORealParam, &I::get_Value, &I::put_Value)
QOR_OPERATIONS(ZALVODimension)
QOR_OPERATIONS(ZALVOLength)
QOR_OPERATIONS(ZALVOAngle)
QOR_OPERATIONS(ZALVOParameters, &I::Item)
QOR_OPERATIONS(ZALVORelations, &I::Item)

// --- Parameters ---

namespace {
template <int Wanted(const QORICkeMagnitude_var&)>
int When(QORBaseUnknown* object, const GUID*) {
  QORICkeParm_var parameter = object;
  QORICkeMagnitude_var magnitude = !parameter ? QORICkeMagnitude_var() : parameter->Magnitude();
  return !!magnitude && !!QORIParmAsStored_var(object) && Wanted(magnitude);
}

int IsNumber(const QORICkeMagnitude_var&) { return 1; }

int HasUnit(const QORICkeMagnitude_var& magnitude) { return !magnitude->Unit()->Symbol().IsEmpty(); }

int IsLength(const QORICkeMagnitude_var& magnitude) { return magnitude->Name() == "Length"; }

int IsAngle(const QORICkeMagnitude_var& magnitude) { return magnitude->Name() == "Angle"; }
}  // namespace

QOR_REGISTER(QORCkeParmScript, DataExtension, "KnowledgeItf", "Literal", "VolatileLiteral")
QOR_ANSWERS(QORCkeParmScript, ZALVOBase)
QOR_ANSWERS_IF(QORCkeParmScript, ZALVORealParam, When<IsNumber>)
QOR_ANSWERS_IF(QORCkeParmScript, ZALVODimension, When<HasUnit>)
QOR_ANSWERS_IF(QORCkeParmScript, ZALVOLength, When<IsLength>)
QOR_ANSWERS_IF(QORCkeParmScript, ZALVOAngle, When<IsAngle>)

HRESULT QORCkeParmScript::get_Name(BSTR& name) {
  name = AllocText(QORIAlias_var(GetImpl())->GetAlias());
  return S_OK;
}

HRESULT QORCkeParmScript::put_Name(BSTR name) {
  QORIAlias_var(GetImpl())->SetAlias(TextOf(name));
  return S_OK;
}

HRESULT QORCkeParmScript::get_Value(double& value) {
  QORIParmAsStored_var number = GetImpl();
  if (!number) return E_FAIL;
  features::Journal::Pause pause;  // to look is no step that could be undone
  cke::ComputeThoseAskedFor({number});
  value = number->Get();
  return S_OK;
}

HRESULT QORCkeParmScript::put_Value(double value) {
  QORIParmAsStored_var number = GetImpl();
  qor::WhyCallFailed() = cke::WhyComputed(GetImpl());
  if (!qor::WhyCallFailed().empty()) return E_FAIL;
  if (!number) return qor::FailCall("it holds no number");
  HRESULT status = number->Set(value);
  return status < 0 ? qor::FailCall("it cannot have this value", status) : status;
}

QOR_REGISTER(QORCkeRelationScript, DataExtension, "KnowledgeItf", "Relation")
QOR_ANSWERS(QORCkeRelationScript, ZALVOBase)

// --- Collections ---

QOR_REGISTER(QORCkeParameters, DataExtension, "KnowledgeItf", "MechanicalPart")
QOR_ANSWERS(QORCkeParameters, ZALVOParameters)
QOR_REGISTER(QORCkeRelations, DataExtension, "KnowledgeItf", "MechanicalPart")
QOR_ANSWERS(QORCkeRelations, ZALVORelations)

const char* QORCkeParameters::ElementInterface() const { return QORICkeParm::ClassName(); }

const char* QORCkeRelations::ElementInterface() const { return QORICkeRelation::ClassName(); }

template <class Collection>
QORListValQORBaseUnknown_var QORCkeCollection<Collection>::Elements() {
  QORListValQORISpecObject_var features;
  if (QORIParmPublisher_var publisher = this->GetImpl(); !!publisher)
    publisher->GetAllChildren(ElementInterface(), features);
  QORListValQORBaseUnknown_var elements;
  for (auto& feature : features) elements.Append(feature);
  return elements;
}

template <class Collection>
HRESULT QORCkeCollection<Collection>::get_Count(long& count) {
  count = Elements().Size();
  return S_OK;
}

template <class Collection>
HRESULT QORCkeCollection<Collection>::get__NewEnum(IEnumVARIANT*& enumerator) {
  QORListValQORBaseUnknown_var elements = Elements();
  std::vector<QORBaseUnknown*> plain(elements.begin(), elements.end());
  enumerator = (new QOREnumDisp(plain.data(), ZALVOBase::ClassId(), int(plain.size()), 0))->As<IEnumVARIANT>();
  return S_OK;
}

template <class Collection>
HRESULT QORCkeCollection<Collection>::Item(const VARIANT& index, ZALVOBase*& item) {
  QORListValQORBaseUnknown_var elements = Elements();
  int position = qor::PositionOf(elements, index);
  ZALVOBase_var found = position ? qor::ScriptingObject(elements[position]) : nullptr;
  item = found;
  if (!item) return E_FAIL;
  item->AddRef();
  return S_OK;
}

template <class Collection>
HRESULT QORCkeCollection<Collection>::GetItem(BSTR name, QORBaseDispatch*& item) {
  ZALVOBase* found = nullptr;
  HRESULT status = Item(qor::Variant(TextOf(name)), found);
  item = found;
  return status;
}
