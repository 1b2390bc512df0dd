// What every feature answers unless its type says otherwise: properties, alias, events.
#include <memory>

#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORIProperty.h"
#include "features/QORISpecEvents.h"
#include "features/QORISpecObject.h"
#include "features/records/catalogs.h"
#include "features/update/Update.h"

using features::Feature, features::FeatureOf;

class QORSpecProperties : public qor::Answers<qor::Object, QORIProperty> {
  QOR_CLASS(QORSpecProperties, QORBaseUnknown)

  void define_property(const char* name, const CORBAAny& value) override { Record().SetProperty(name, value); }

  void define_properties(const QORListValQORProperty& properties) override {
    for (auto& [name, value] : properties) Record().SetProperty(name, value);
  }

  int is_property_defined(const char* name) override { return int(Record().properties.count(name)); }

  CORBAAny get_property_value(const char* name) override {
    auto at = Record().properties.find(name);
    return at == Record().properties.end() ? CORBAAny() : at->second;
  }

  void delete_property(const char* name) override { Record().SetProperty(name, {}); }

  QORListValQORProperty get_all_properties() override {
    QORListValQORProperty all;
    for (auto& [name, value] : Record().properties) all.Append({name, value});
    return all;
  }

 private:
  Feature& Record() const { return *static_cast<Feature*>(GetImpl()); }
};
QOR_REGISTER(QORSpecProperties, CodeExtension, "QORObjectSpecsModeler", "QORSpecObject")
QOR_ANSWERS(QORSpecProperties, QORIProperty)

class QORSpecAlias : public qor::Answers<qor::Object, QORIAlias> {
  QOR_CLASS(QORSpecAlias, QORBaseUnknown)

  void SetAlias(const QORUnicodeString& alias) override { QORISpecObject_var(GetImpl())->SetAlias(alias); }

  QORUnicodeString GetAlias() override { return QORISpecObject_var(GetImpl())->GetAlias(); }
};
QOR_REGISTER(QORSpecAlias, CodeExtension, "QORObjectSpecsModeler", "QORSpecObject")
QOR_ANSWERS(QORSpecAlias, QORIAlias)

QORListValQORBaseUnknown_var* InstanceByAlias(const QORUnicodeString& alias, const QORIContainer_var& container) {
  auto* found = new QORListValQORBaseUnknown_var;
  if (container)
    for (auto& member : container->ListMembers(QORIAlias::ClassName()))
      if (QORIAlias_var(member)->GetAlias() == alias) found->Append(member);
  return found;
}

class QORSpecEvents : public qor::Answers<qor::Object, QORISpecEvents> {
  QOR_CLASS(QORSpecEvents, QORBaseUnknown)

  const char* GetDestructionEventName() override { return features::DestructionEvent(); }

  const char* GetModificationEventName() override { return "QORSpecObjectModification"; }

  void TakeEventsOf(const QORISpecEvents_var& other) override {
    features::Silence(*static_cast<Feature*>(GetImpl()), features::Itself, FeatureOf(other));
  }
};
QOR_REGISTER(QORSpecEvents, CodeExtension, "QORObjectSpecsModeler", "QORSpecObject")
QOR_ANSWERS(QORSpecEvents, QORISpecEvents)
QOR_REGISTER(QORModifNotification, Implementation, "QORObjectSpecsModeler")

// --- Properties that a class keeps itself ---

QOR_REGISTER(QORProperties, Implementation, "QORObjectModelerBase")
QOR_ANSWERS(QORProperties, QORIProperty)

int QORProperties::Find(const char* name) const {
  for (int i = 1; i <= properties.Size(); ++i)
    if (properties[i].name == name) return i;
  return 0;
}

void QORProperties::define_property(const char* name, const CORBAAny& value) {
  if (int at = Find(name))
    properties[at].value = value;
  else
    properties.Append({name, value});
}

void QORProperties::define_properties(const QORListValQORProperty& others) {
  for (auto& [name, value] : others) define_property(name, value);
}

int QORProperties::is_property_defined(const char* name) { return Find(name) != 0; }

CORBAAny QORProperties::get_property_value(const char* name) {
  int at = Find(name);
  return at ? properties[at].value : CORBAAny();
}

void QORProperties::delete_property(const char* name) {
  if (int at = Find(name)) properties.RemovePosition(at);
}

QORListValQORProperty QORProperties::get_all_properties() { return properties; }
