// What products answer beside their own interfaces: properties, links, scripts.
#include <span>
#include <vector>

#include "features/QORIConnectable.h"
#include "features/QORIProperty.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORExtensionAdapter.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/ZALVOProduct.h"
#include "products/model.h"
#include "products/services.h"
#include "products/updates.h"
#include "scripting/QORBaseObject.h"
#include "scripting/QORICallTrac2.h"
#include "scripting/QORIGenTrac.h"
#include "scripting/dispatch.h"
#include "system/errors.h"

using products::Feature;

// A product and its instances share their properties, except for how each of them looks.
class QORPrdPropertyAccess : public qor::Answers<qor::Object, QORIProperty> {
  QOR_CLASS(QORPrdPropertyAccess, QORBaseUnknown)

  void define_property(const char* name, const CORBAAny& value) override { Owner(name).SetProperty(name, value); }

  void define_properties(const QORListValQORProperty& properties) override {
    for (auto& [name, value] : properties) define_property(name, value);
  }

  int is_property_defined(const char* name) override { return int(Owner(name).properties.count(name)); }

  CORBAAny get_property_value(const char* name) override {
    auto& properties = Owner(name).properties;
    auto at = properties.find(name);
    return at == properties.end() ? CORBAAny() : at->second;
  }

  void delete_property(const char* name) override { Owner(name).SetProperty(name, {}); }

  QORListValQORProperty get_all_properties() override {
    QORListValQORProperty all;
    Feature &reference = products::ReferenceOf(Record()), &component = products::Behind(Record());
    for (auto& [name, value] : reference.properties)
      if (!IsLook(name.ToUtf8()) || &reference == &component) all.Append({name, value});
    if (&reference == &component) return all;
    for (auto& [name, value] : component.properties) all.Append({name, value});
    return all;
  }

 private:
  static bool IsLook(const std::string& name) { return name.ends_with("VisuAttr") || name == "ShowAttribut"; }

  Feature& Record() const { return *static_cast<Feature*>(GetImpl()); }

  Feature& Owner(const char* name) const {
    return IsLook(name) ? products::Behind(Record()) : products::ReferenceOf(Record());
  }
};
QOR_REGISTER(QORPrdPropertyAccess, DataExtension, "QORProductStructure1", "ASMPRODUCT")
QOR_ANSWERS(QORPrdPropertyAccess, QORIProperty)

// Connectors lead through products; what they connect to below one are its components.
class QORPrdConnectable : public qor::Answers<QORLinkableSpecObject, QORIConnectable> {
  QOR_CLASS(QORPrdConnectable, QORLinkableSpecObject)

  QORListValQORBaseUnknown_var* ListConnectables(const QORListValQORUnicodeString& types) override {
    auto* connectables = new QORListValQORBaseUnknown_var;
    for (auto& product : QORIAProduct_var(GetImpl())->ListProducts())
      if (std::any_of(types.begin(), types.end(), [&](auto& type) { return product->IsAKindOf(type); }))
        connectables->Append(product);
    return connectables;
  }

  QORListValQORBaseUnknown_var* ListConnectablesOfTypes(const QORListValQORUnicodeString& types) override {
    return ListConnectables(types);
  }
};
QOR_REGISTER(QORPrdConnectable, DataExtension, "QORProductStructure1", "ASMPRODUCT")
QOR_ANSWERS(QORPrdConnectable, QORIConnectable)

class QORPrdScript : public qor::Answers<QORBaseObject, ZALVOProduct, QORIGenTrac> {
  QOR_CLASS(QORPrdScript, QORBaseObject)

  HRESULT Move(const SAFEARRAY& motion) override {
    std::vector<double> numbers;
    for (const VARIANT& number : std::span(motion.values, std::size_t(motion.count))) {
      if (number.kind == VARIANT::Real) numbers.push_back(number.real);
      if (number.kind == VARIANT::Integer) numbers.push_back(double(number.integer));
    }
    if (motion.count != 12 || numbers.size() != 12 || !PrdIsRigid({numbers.data(), 12}))
      return qor::FailCall("a motion has twelve numbers: the columns of a rotation and a translation", E_INVALIDARG);
    int status = 0;
    QORIMovable_var(GetImpl())->MoveBy({numbers.data(), 12}, nullptr, status, 1);
    return status;
  }

  HRESULT GetComponent(const VARIANT& index, ZALVOProduct*& component) override {
    QORListValQORBaseUnknown_var components = QORIAProduct_var(GetImpl())->ListProducts();
    int position = qor::PositionOf(components, index);
    ZALVOProduct_var found = position ? components[position] : nullptr;
    if (!(component = found)) return E_FAIL;
    component->AddRef();
    return S_OK;
  }

  HRESULT Update() override { return UpdateObject(GetImpl()); }

  HRESULT UpdateObject(ZALVOBase* object) override { return UpdateObject(QORBaseUnknown_var(object)); }

  // What stands deeper than the components of the root has no name among the features of its document.
  QORICallTrac2* GiveTrace(QORBaseUnknown* object) override {
    Feature &self = *static_cast<Feature*>(GetImpl()), *father = products::FatherOf(self);
    if (object->GetImpl() != GetImpl() || &products::Behind(self) == &self || !father) return nullptr;
    QORListValQORBaseUnknown_var brothers = QORIAProduct_var(QORBaseUnknown_var(father))->ListProducts();
    int position = brothers.Locate(GetImpl());
    QORUnicodeString name = QORISpecObject_var(GetImpl())->GetName();
    QORICallTrac2* record = GenTrac();
    record->SetInterface(ZALVOProduct::ClassName());
    record->SetMethod("GetComponent", 2);
    record->SetReceiver(ZALVOProduct_var(QORBaseUnknown_var(father)));
    if (qor::PositionOf(brothers, qor::Variant(name)) == position)
      record->SetText(1, name);
    else
      record->SetInteger(1, position);
    record->SetObject(2, object, 0);
    return record;
  }

 private:
  static HRESULT UpdateObject(const QORBaseUnknown_var& object) {
    const QORISpecObject_var feature = object;
    if (!feature) return E_INVALIDARG;
    QORError* error = qor::Guard([&] {
      if (products::RecordOf(feature))
        products::ProductUpdate().Run(feature);
      else
        feature->Update(nullptr);
    });
    if (error) qor::WhyCallFailed() = error->GetNLSMessage().ToUtf8();
    Flush(error);
    return error ? E_FAIL : S_OK;
  }
};
QOR_REGISTER(QORPrdScript, DataExtension, "QORProductStructure1", "ASMPRODUCT")
QOR_ANSWERS(QORPrdScript, ZALVOProduct)
QOR_ANSWERS(QORPrdScript, QORIGenTrac)
QOR_OPERATIONS(ZALVOProduct, &I::Move, &I::GetComponent, &I::Update, &I::UpdateObject)
