#pragma once
// Base of the extensions that give a type of features its behaviour. It holds no state: several extensions of one
// feature agree, because everything lives in the record of the feature. Register a class with the interfaces that it
// changes:
//
//   class Pad : public qor::Answers<QORSpecObjectExt, QORIShape> {
//     QOR_CLASS(Pad, QORSpecObjectExt)
//     int Build() override;
//   };
//   QOR_REGISTER(Pad, DataExtension, "Framework", "Prism")
//   QOR_ANSWERS(Pad, QORISpecObject)
//   QOR_ANSWERS(Pad, QORIShape)
//
// The operations here work on the record and never ask their own feature for an interface, so an override may call
// them.
#include "features/LifeCycleObject.h"
#include "features/QORISpecObject.h"

namespace features {
class Feature;
void Remove(Feature&, bool closing);  // with its components; what remove does for every feature in the end
}  // namespace features

class QORSpecObjectExt : public qor::Answers<qor::Object, QORISpecObject, LifeCycleObject> {
  QOR_CLASS(QORSpecObjectExt, QORBaseUnknown)
  QORUnicodeString GetName() const override;
  void SetName(const QORUnicodeString& name) override;
  QORUnicodeString GetDisplayName() const override;
  void SetDisplayName(const QORUnicodeString& name) override;
  QORUnicodeString GetAlias() override;
  void SetAlias(const QORUnicodeString& alias) override;
  void SetAutoNameFather(const QORBaseUnknown_var& father) override;

  QORUnicodeString GetType() const override;
  QORUnicodeString GetSuperType() const override;
  int IsSubTypeOf(const char* type) const override;
  QORISpecObject_var GetStartUp() const override;
  QORISpecObject_var GetReference() const override;
  _SEQUENCE_octet GetSequenceReference() const override;

  QORISpecObject_var GetFather() const override;
  QORIContainer_var GetFeatContainer() const override;

  QORISpecAttribute_var GetAttribute(const QORUnicodeString& name) const override;
  QORISpecAttribute_var AddAttribute(const QORUnicodeString& name, TCKind kind, QORAttrInOut quality) override;
  QORISpecAttribute_var AddAttribute(const QORUnicodeString& name, TCKind kind, const char* requiredType,
                                     QORAttrInOut quality) override;
  QORISpecAttribute_var AddAttribute(const QORUnicodeString& name, TCKind list, TCKind elements,
                                     QORAttrInOut quality) override;
  void RemoveAttribute(const QORISpecAttribute_var& attribute) override;
  QORListValQORISpecAttribute_var ListAttributes() const override;
  QORListValQORISpecAttribute_var* InverseAttrLink(const char* interfaceName,
                                                   const QORUnicodeString& name) const override;

  QORListValQORISpecObject_var ListComponents() const override;
  void Remove(const QORISpecObject_var& child) override;
  void ChangeFather(const QORUnicodeString& oldAttribute, const QORISpecObject_var& newFather,
                    const QORUnicodeString& newAttribute) override;

  // An override may look for inputs and add them (AddINObject, QORSpecAddINExternal). Whoever did so is asked again
  // after any change, others only when something about them or their inputs changed.
  int IsUpToDate(QORIDomain_var domain) override;
  int Update(QORIDomain_var domain) override;  // calls IsInactive and Build of this object
  int Build() override;                        // runs QORIBuild when the feature answers it
  void SetUpToDate(int upToDate) override;
  void MarkForRebuild() override;
  int IsInactive() const override;  // 0
  void Activate() override;         // marks for rebuild
  int ActiveUpdate() const override;
  int GetUpdateStamp() const override;
  int IsOlderThan(const QORISpecObject_var& other) const override;
  void AddINObject(const QORBaseUnknown_var& object) override;
  void RemoveINObject(const QORBaseUnknown_var& object) override;

  QORListValQORBaseUnknown_var* GetImplementationValue(const char* interfaceName) override;  // null
  int SetImplementationValue(QORListValQORBaseUnknown_var* objects) override;                // 0
  int SetImplementationValue(int value) override;                                            // 0

  QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) override;
  QORBaseUnknown_var InstanciateForCopy(const QORUnicodeString& name, const QORIContainer_var& container,
                                        const char* interfaceName) override;
  void Synchronize(const QORListValQORISpecAttribute_var* attributes) override;
  void SynchronizeAllInstances() override;
  void Dump(int level) override;

  void remove(int closing) override;  // an override calls this one last

 protected:
  features::Feature& Record() const;
};
