#pragma once
// Base of features with a class of their own, which declares their attributes in its constructor: no catalog and no
// start-up know them. All else is as for other features. They are saved by the name of their class; the library of the
// class is loaded when a document brings one.
//
// The record holds the links, so that updates, undo and back-links work as everywhere; the values, which the class
// chooses, hold what the attributes contain. Every change of the record reaches the values through OnStored.
#include <memory>
#include <vector>

#include "features/early/QOREasyEarlyData.h"
#include "features/early/QORIEarlySpec.h"
#include "features/records/Container.h"

using QOREarlyFeatContainer = features::Container;

struct QOREarlySpecDescription {
  QORMetaClass* type;  // the class, as late type of its features
};

class QOREarlySpecAttr : public qor::Answers<features::Feature, QORIEarlySpec> {
  QOR_CLASS(QOREarlySpecAttr, features::Feature)
  static constexpr bool CreatedByName = false;

  // Without a container the feature joins the one that loading or copying names, else one that no document has. The
  // text says what the class calls its features.
  explicit QOREarlySpecAttr(const char* specType, QOREarlyFeatContainer* container = nullptr);
  // Takes the values over, but no components.
  QOREarlySpecAttr(const char* specType, const QOREarlySpecAttr& source);
  ~QOREarlySpecAttr() override;

  // A feature of the named class with that number; null when there is no such class.
  static QOREarlySpecAttr* Make(const QORUnicodeString& className, QOREarlyFeatContainer& container, int number);

  virtual const QOREarlySpecDescription* GetDescription() const = 0;

  virtual int IsVolatil() const { return 0; }  // 0: it lasts as long as its document

  virtual QOREarlySpecAttr* Copy() const = 0;
  virtual int GetSizeInBytes() const;
  virtual int Build();  // runs QORIBuild when the feature answers it; 0: went well
  virtual void remove(int closing);
  void remove(int closing, int withComponents);  // what the modeler does for every feature

  HRESULT SelectAttribute(const QORUnicodeString& name) override;
  int GetInteger(int position) override;
  HRESULT SetInteger(int value, int position) override;
  QORISpecObject_var GetSpecObject(int position) override;
  HRESULT SetSpecObject(const QORISpecObject_var& feature, int position) override;
  void ListSpecObjects(const char* interfaceName, QORListValQORBaseUnknown_var& features) override;
  HRESULT RemoveSpecObject(const QORISpecObject_var& feature) override;

  const char* const specType;

  // The engine's side.
  bool KeepsPlaces() const override { return true; }

  features::Feature* MakeLike(features::Container& destination, features::Feature* startUp) const override;

 protected:
  // Each constructor of a class calls it first: the feature is of that class from then on.
  void TakeType() { type = GetDescription()->type; }

  // The value is named by its kind. The type code is only kept; the direction is that of a quality.
  void Declare(const char* name, const char* valueName, int typeCode, int direction);
  void OnStored(features::Name) override;

 private:
  struct Erased {
    void operator()(QOREasyEarlyData* value) const { value->Erase(); }
  };

  struct Attribute {
    features::Name name;
    std::unique_ptr<QOREasyEarlyData, Erased> value;
  };

  QOREasyEarlyData* ValueOf(features::Name) const;
  void Enter(features::Name, QOREasyEarlyData* value);
  std::vector<Attribute> attributes;
  features::Name selected = features::Itself;
};
