#pragma once
// Named properties of a feature: saved, copied and undone with it.
#include "features/CORBAAny.h"
#include "system/component.h"
#include "system/lists.h"

struct QORProperty {
  QORUnicodeString name;
  CORBAAny value;
  bool operator==(const QORProperty&) const = default;
};

using QORListValQORProperty = QORListVal<QORProperty>;

class QORIProperty : public QORBaseUnknown {
  QOR_INTERFACE(QORIProperty, QORBaseUnknown, "d4833e47-2bdb-56d7-8e77-b67da9a993a8", "QORObjectModelerBase")
  virtual void define_property(const char* name, const CORBAAny& value) = 0;  // in place of one of that name
  virtual void define_properties(const QORListValQORProperty& properties) = 0;
  virtual int is_property_defined(const char* name) = 0;
  virtual CORBAAny get_property_value(const char* name) = 0;  // empty when there is none
  virtual void delete_property(const char* name) = 0;
  virtual QORListValQORProperty get_all_properties() = 0;
};
QOR_HANDLE(QORIProperty)

// Base of classes that keep properties of their own in place of those of the feature.
class QORProperties : public qor::Answers<qor::Object, QORIProperty> {
  QOR_CLASS(QORProperties, QORBaseUnknown)
  void define_property(const char* name, const CORBAAny& value) override;
  void define_properties(const QORListValQORProperty& properties) override;
  int is_property_defined(const char* name) override;
  CORBAAny get_property_value(const char* name) override;
  void delete_property(const char* name) override;
  QORListValQORProperty get_all_properties() override;

 private:
  int Find(const char* name) const;
  QORListValQORProperty properties;
};
