#include "features/records/QORSpecDescendants.h"

#include "features/QORIDocRoots.h"
#include "features/QORIModelEvents.h"
#include "features/notices/notices.h"
#include "features/records/Document.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "features/records/copy.h"
#include "system/errors.h"

QOR_REGISTER(QORSpecDescendants, CodeExtension, "QORObjectSpecsModeler", "QORSpecObject")
QOR_ANSWERS(QORSpecDescendants, QORIDescendants)
QOR_ANSWERS(QORSpecDescendants, QORINewDescendants)

class QORSpecChildError : public QORInternalError {
  QOR_ERROR(QORSpecChildError, QORInternalError)
  using QORInternalError::QORInternalError;
};
QOR_ERROR_TABLE(QORSpecChildError, "QORObjectSpecsModeler", QOR_ERROR_TEXT(0x20001, "Child", "Children", "{s1}"))

using features::DeclarationOf, features::Feature, features::FeatureOf, features::Name;

static const QORUnicodeString& DefaultFamily() {
  static const QORUnicodeString name = "_FtrList";
  return name;
}

Feature& QORSpecDescendants::Record() const { return *static_cast<Feature*>(GetImpl()); }

void QORSpecDescendants::Fail(const char* text) {
  auto* error = new QORSpecChildError(0x20001);
  error->SetParameters(1, text);
  qor::Raise(error);
}

QORBaseUnknown_var QORSpecDescendants::GetNamingFather() {
  QORIDocRoots_var document = Record().container->document;
  return qor::RootsOf(document).First();
}

// --- Families ---

int QORSpecDescendants::GetFamily(const QORUnicodeString& family) {
  Name name = features::NameOf(family);
  if (!Record().Declared(name))
    Record().Declare({name, tk_list, tk_component, family == DefaultFamily() ? sp_NEUTRAL : sp_IN, {}});
  return name;
}

int QORSpecDescendants::GetRole(const QORISpecObject_var& child) {
  Feature* record = FeatureOf(child);
  if (!record || !record->father) return features::Itself;
  if (record->father != &Record()) Fail("the object has a role in another family ");
  for (auto* link : record->pointing)
    if (link->component) return link->slot;
  return features::Itself;
}

QORUnicodeString QORSpecDescendants::GetFamilyOfChild(const QORISpecObject_var& child) {
  Name role = GetRole(child);
  if (!role) Fail("Invalid role for the child ");
  return features::TextOf(role);
}

void QORSpecDescendants::ListFamilies(QORListValQORUnicodeString& families) {
  for (Name name : Record().Attributes())
    if (Record().Declared(name)->HoldsComponents()) families.Append(features::TextOf(name));
}

// --- Coming, going and moving ---

void QORSpecDescendants::Add(const QORISpecObject_var& child, const QORUnicodeString& family, int position,
                             const char* taken) {
  Name name = GetFamily(family);
  bool list = Record().Declared(name)->kind == tk_list;
  if (!list && features::Size(Record(), name)) Fail(taken);
  HRESULT status =
      list ? features::InsertLink(Record(), name, child, position) : features::WriteLink(Record(), name, child, 0);
  if (!child || status < 0) return;  // none can stand below itself
  if (QORIModelEvents_var events = &Record()) {
    QORCreate created(child, &Record());
    events->Dispatch(created);
  }
  child->SetAutoNameFather(GetNamingFather());
  OnAdded(child);
}

void QORSpecDescendants::AppendChildInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) {
  Add(child, family, features::Size(Record(), GetFamily(family)) + 1, "another child has already the unique role in ");
}

void QORSpecDescendants::PrependChildInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) {
  Add(child, family, 1, "another child has already the unique role in ");
}

void QORSpecDescendants::InsertChildInFamily(const QORISpecObject_var& child, int position,
                                             const QORUnicodeString& family) {
  Name name = GetFamily(family);
  bool list = Record().Declared(name)->kind == tk_list;
  if (list && (position < 2 || position > features::Size(Record(), name) + 1)) return;
  Add(child, family, position, "another child has already the unique role in family ");
}

void QORSpecDescendants::AppendChild(const QORISpecObject_var& child) { AppendChildInFamily(child, DefaultFamily()); }

void QORSpecDescendants::PrependChild(const QORISpecObject_var& child) { PrependChildInFamily(child, DefaultFamily()); }

void QORSpecDescendants::InsertChild(const QORISpecObject_var& child, int position) {
  InsertChildInFamily(child, position, DefaultFamily());
}

void QORSpecDescendants::RemoveChild(const QORISpecObject_var& child) {
  Feature* record = FeatureOf(child);
  if (!record) return;
  if (record->father && record->father != &Record()) Fail("the feature does not belong to the current family");
  if (record->father) QORISpecObject_var(&Record())->Remove(child);
  OnRemoved(child);
}

void QORSpecDescendants::MoveChild(const QORISpecObject_var& child, int position) {
  Name role = GetRole(child);
  int from = Record().Place(role, FeatureOf(child));
  if (from && position >= 1 && position <= features::Size(Record(), role)) Record().Move(role, from, position);
  OnMoved(child);
}

void QORSpecDescendants::ChangeFamily(const QORISpecObject_var& child, const QORUnicodeString& family) {
  Name role = GetRole(child);
  if (!role) return;
  GetFamily(family);
  child->ChangeFather(features::TextOf(role), &Record(), family);
}

// --- Looking ---

int QORSpecDescendants::GetPositionInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) {
  Name name = GetFamily(family);
  return DeclarationOf(Record(), name).kind == tk_list ? Record().Place(name, FeatureOf(child)) : 1;
}

int QORSpecDescendants::GetPosition(const QORISpecObject_var& child) {
  return GetPositionInFamily(child, DefaultFamily());
}

QORISpecObject_var QORSpecDescendants::GetChildInFamily(int index, const QORUnicodeString& family) {
  Name name = GetFamily(family);
  return features::Read<Feature*>(Record(), name, Record().Declared(name)->kind == tk_list ? index : 0);
}

QORISpecObject_var QORSpecDescendants::GetChild(int index) { return GetChildInFamily(index, DefaultFamily()); }

int QORSpecDescendants::GetNumberOfChildrenInFamily(const QORUnicodeString& family) {
  return features::Size(Record(), GetFamily(family));
}

int QORSpecDescendants::GetNumberOfChildren() { return GetNumberOfChildrenInFamily(DefaultFamily()); }

static void AddAnswering(const QORISpecObject_var& child, const char* interfaceName,
                         QORListValQORISpecObject_var& children) {
  if (child && qor::Take(child->QueryInterface(interfaceName))) children.Append(child);
}

void QORSpecDescendants::GetDirectChildrenInFamily(const char* interfaceName, QORListValQORISpecObject_var& children,
                                                   const QORUnicodeString& family) {
  for (int i = 1, size = GetNumberOfChildrenInFamily(family); i <= size; ++i)
    AddAnswering(GetChildInFamily(i, family), interfaceName, children);
}

void QORSpecDescendants::GetAllChildrenInFamily(const char* interfaceName, QORListValQORISpecObject_var& children,
                                                const QORUnicodeString& family) {
  for (int i = 1, size = GetNumberOfChildrenInFamily(family); i <= size; ++i) {
    QORISpecObject_var child = GetChildInFamily(i, family);
    if (QORIDescendants_var below = child) below->GetAllChildren(interfaceName, children);
    AddAnswering(child, interfaceName, children);
  }
}

void QORSpecDescendants::GetDirectChildren(const char* interfaceName, QORListValQORISpecObject_var& children) {
  QORListValQORUnicodeString families;
  ListFamilies(families);
  for (auto& family : families) GetDirectChildrenInFamily(interfaceName, children, family);
}

void QORSpecDescendants::GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) {
  QORListValQORUnicodeString families;
  ListFamilies(families);
  for (auto& family : families) GetAllChildrenInFamily(interfaceName, children, family);
}
