#include "features/early/QOREarlySpecAttr.h"

#include <algorithm>

#include "features/QORIBuild.h"
#include "features/records/QORSpecObjectExt.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"

QOR_REGISTER(QOREarlySpecAttr, Implementation, "QORObjectSpecsModeler")
QOR_ANSWERS(QOREarlySpecAttr, QORIEarlySpec)

using features::Container, features::Feature, features::Link, features::Links, features::Name, features::NameOf;

// --- Made ---

namespace {
// Where the next feature goes that its class makes without a container.
struct Destination {
  Destination(Container& container, int number) : container(container), number(number) {}

  ~Destination() { next = before; }

  Destination(const Destination&) = delete;
  Container& container;
  int number;
  Destination* before = std::exchange(next, this);
  static inline Destination* next = nullptr;
};

Container& FindHome(QOREarlyFeatContainer* given) {
  if (given) return *given;
  if (Destination::next) return Destination::next->container;
  static auto* homeless = new Container(nullptr, nullptr, features::LateType("QORFeatCont", Container::MetaObject()));
  return *homeless;
}

int FindNumber(QOREarlyFeatContainer* given) { return given || !Destination::next ? 0 : Destination::next->number; }
}  // namespace

QOREarlySpecAttr::QOREarlySpecAttr(const char* specType, QOREarlyFeatContainer* given)
    : Answers(FindHome(given), MetaObject(), nullptr, Instance, FindNumber(given)), specType(specType) {}

QOREarlySpecAttr::QOREarlySpecAttr(const char* specType, const QOREarlySpecAttr& source) : QOREarlySpecAttr(specType) {
  for (const features::Declaration& declaration : source.declarations)
    if (source.ValueOf(declaration.name)) Feature::Declare(declaration);
  for (const Attribute& attribute : source.attributes) {
    QOREarlyAttribute target{features::TextOf(attribute.name)};
    Enter(attribute.name, static_cast<QOREasyEarlyData*>(attribute.value->Copy(this, &target, 2)));
  }
}

QOREarlySpecAttr::~QOREarlySpecAttr() = default;

// The name may come from a file, so only a class of early features is made.
QOREarlySpecAttr* QOREarlySpecAttr::Make(const QORUnicodeString& className, QOREarlyFeatContainer& container,
                                         int number) {
  std::string name = className.ToUtf8();
  const QORMetaClass* above = fct_FindMetaObject(name.c_str());
  while (above && above != MetaObject()) above = above->base;
  if (!above) return nullptr;
  Destination destination(container, number);
  return static_cast<QOREarlySpecAttr*>(dynamic_cast<Feature*>(qor::CreateByName(name.c_str())));
}

Feature* QOREarlySpecAttr::MakeLike(Container& container, Feature*) const {
  Destination destination(container, 0);
  return Copy();
}

void QOREarlySpecAttr::Declare(const char* name, const char* valueName, int typeCode, int direction) {
  auto* value = static_cast<QOREasyEarlyData*>(QOREarlyDataFactory::Make(valueName));
  TCKind element = value->IntegerAsList() ? tk_integer : value->ComponentAsList() ? tk_component : tk_specobject;
  Feature::Declare({NameOf(name), tk_list, element, QORAttrInOut(direction), {}, typeCode});
  Enter(NameOf(name), value);
}

int QOREarlySpecAttr::GetSizeInBytes() const {
  int size = RealMemCost(sizeof(QOREarlySpecAttr));
  for (const Attribute& attribute : attributes) size += attribute.value->GetSizeInBytes();
  return size;
}

// --- Values ---

QOREasyEarlyData* QOREarlySpecAttr::ValueOf(Name name) const {
  auto found = std::find_if(attributes.begin(), attributes.end(), [&](auto& a) { return a.name == name; });
  return found == attributes.end() ? nullptr : found->value.get();
}

// The record learns what the value holds.
void QOREarlySpecAttr::Enter(Name name, QOREasyEarlyData* value) {
  int *integers, count;
  QORListValQORISpecObject_var* list = nullptr;
  if (value->GetIntegerListRef(integers, count)) {
    attributes.push_back({name, decltype(Attribute::value)(value)});
    return Write(name, features::Integers(integers, integers + count));
  }
  if (!value->GetSpecObjectListRef(list)) value->GetComponentListRef(list);
  Links links;
  if (list)
    for (const QORISpecObject_var& feature : *list)
      links.push_back(std::make_unique<Link>(features::FeatureOf(feature)));
  attributes.push_back({name, decltype(Attribute::value)(value)});
  Write(name, std::move(links));
}

void QOREarlySpecAttr::OnStored(Name name) {
  QOREasyEarlyData* value = ValueOf(name);
  if (!value) return;
  const features::Value& stored = Read(name);
  int *integers, count;
  if (value->GetIntegerListRef(integers, count)) {
    auto* written = std::get_if<features::Integers>(&stored);
    int size = written ? int(written->size()) : 0;
    int* now = new int[size];
    if (written) std::copy(written->begin(), written->end(), now);
    value->SetIntegerListRef(now, size);
    delete[] integers;
    return;
  }
  auto* links = std::get_if<Links>(&stored);
  auto* now = new QORListValQORISpecObject_var;
  if (links)
    for (const features::LinkPtr& link : *links) now->Append(link ? link->target : nullptr);
  QORListValQORISpecObject_var* before;
  if (value->GetSpecObjectListRef(before)) {
    value->SetSpecObjectListRef(now);
  } else {
    value->GetComponentListRef(before);
    value->SetComponentListRef(now);
  }
  delete before;
}

// --- Attributes, one at a time ---

HRESULT QOREarlySpecAttr::SelectAttribute(const QORUnicodeString& name) {
  selected = NameOf(name);
  return ValueOf(selected) ? S_OK : E_FAIL;
}

int QOREarlySpecAttr::GetInteger(int position) {
  int *integers, count;
  QOREasyEarlyData* value = ValueOf(selected);
  if (!value || !value->GetIntegerListRef(integers, count)) return 0;
  return position >= 1 && position <= count ? integers[position - 1] : 0;
}

HRESULT QOREarlySpecAttr::SetInteger(int value, int position) {
  return position < 1 ? E_FAIL : features::Write(*this, selected, value, position);
}

// False when it holds something else; a list may still have no storage.
static bool HoldsFeatures(const QOREasyEarlyData* value, QORListValQORISpecObject_var*& list) {
  list = nullptr;
  return value && (value->GetSpecObjectListRef(list) || value->GetComponentListRef(list));
}

QORISpecObject_var QOREarlySpecAttr::GetSpecObject(int position) {
  QORListValQORISpecObject_var* list;
  if (!HoldsFeatures(ValueOf(selected), list) || !list || position < 1 || position > list->Size()) return nullptr;
  return (*list)[position] ? (*list)[position] : nullptr;
}

HRESULT QOREarlySpecAttr::SetSpecObject(const QORISpecObject_var& feature, int position) {
  QORListValQORISpecObject_var* list;
  if (position < 1 || !HoldsFeatures(ValueOf(selected), list)) return E_FAIL;
  for (int size = features::Size(*this, selected); size < position - 1; ++size)
    Insert(selected, size + 1, std::make_unique<Link>());
  return features::WriteLink(*this, selected, feature, position);
}

void QOREarlySpecAttr::ListSpecObjects(const char* interfaceName, QORListValQORBaseUnknown_var& features) {
  QORListValQORISpecObject_var* list;
  if (HoldsFeatures(ValueOf(selected), list) && list)
    for (const QORISpecObject_var& feature : *list)
      if (feature && qor::Take(feature->QueryInterface(interfaceName))) features.Append(feature);
}

HRESULT QOREarlySpecAttr::RemoveSpecObject(const QORISpecObject_var& feature) {
  int position = ValueOf(selected) ? Place(selected, features::FeatureOf(feature)) : 0;
  if (!position) return E_FAIL;
  Erase(selected, position);
  return S_OK;
}

// --- Update and removal ---

int QOREarlySpecAttr::Build() {
  QORIBuild_var build = this;
  return build ? build->Build() != S_OK : 0;
}

void QOREarlySpecAttr::remove(int closing) { remove(closing, 1); }

void QOREarlySpecAttr::remove(int closing, int) { features::Remove(*this, closing != 0); }

// The modeler updates and removes these features as their class says.
class QOREarlySpecExt : public QORSpecObjectExt {
  QOR_CLASS(QOREarlySpecExt, QORSpecObjectExt)

  int Build() override { return Spec().Build(); }

  // When a document closes, nobody is asked.
  void remove(int closing) override {
    if (closing)
      QORSpecObjectExt::remove(closing);
    else
      Spec().remove(closing);
  }

 private:
  QOREarlySpecAttr& Spec() const { return static_cast<QOREarlySpecAttr&>(Record()); }
};
QOR_REGISTER(QOREarlySpecExt, DataExtension, "QORObjectSpecsModeler", "QOREarlySpecAttr")
QOR_ANSWERS(QOREarlySpecExt, QORISpecObject)
QOR_ANSWERS(QOREarlySpecExt, LifeCycleObject)
