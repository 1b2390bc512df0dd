#pragma once
// A feature. A type of features may replace any operation by an extension derived from QORSpecObjectExt.
#include "features/QORIDomain.h"
#include "features/QORISpecAttribute.h"
#include "features/feature_codes.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORISpecObject)

class QORISpecObject : public QORBaseUnknown {
  QOR_INTERFACE(QORISpecObject, QORBaseUnknown, "9a150cce-facc-54de-953a-334e8141eaa4", "QORObjectSpecsModeler")
  // Names. A name that the modeler gave ("Solid.3") may still be numbered anew; one set by SetName stays.
  virtual QORUnicodeString GetName() const = 0;
  virtual void SetName(const QORUnicodeString& name) = 0;
  virtual QORUnicodeString GetDisplayName() const = 0;  // the name when none was set
  virtual void SetDisplayName(const QORUnicodeString& name) = 0;
  virtual QORUnicodeString GetAlias() = 0;
  virtual void SetAlias(const QORUnicodeString& alias) = 0;
  virtual void SetAutoNameFather(const QORBaseUnknown_var& father) = 0;  // names are numbered below this object

  // Types.
  virtual QORUnicodeString GetType() const = 0;
  virtual QORUnicodeString GetSuperType() const = 0;
  virtual int IsSubTypeOf(const char* type) const = 0;       // that type or one below it
  virtual QORISpecObject_var GetStartUp() const = 0;         // of a start-up: itself
  virtual QORISpecObject_var GetReference() const = 0;       // the start-up or feature it was made from, or empty
  virtual _SEQUENCE_octet GetSequenceReference() const = 0;  // name of a reference that lies in another document

  // Place.
  virtual QORISpecObject_var GetFather() const = 0;
  virtual QORIContainer_var GetFeatContainer() const = 0;

  // Attributes. Those added to a start-up appear on all its instances. An existing one is answered as it is, except
  // that a start-up may declare an inherited one again.
  virtual QORISpecAttribute_var GetAttribute(const QORUnicodeString& name) const = 0;
  virtual QORISpecAttribute_var AddAttribute(const QORUnicodeString& name, TCKind kind, QORAttrInOut quality) = 0;
  virtual QORISpecAttribute_var AddAttribute(const QORUnicodeString& name, TCKind kind, const char* requiredType,
                                             QORAttrInOut quality) = 0;
  virtual QORISpecAttribute_var AddAttribute(const QORUnicodeString& name, TCKind list, TCKind elements,
                                             QORAttrInOut quality) = 0;
  virtual void RemoveAttribute(const QORISpecAttribute_var& attribute) = 0;  // an inherited one only loses its value
  virtual QORListValQORISpecAttribute_var ListAttributes() const = 0;        // as declared, supertypes first
  // The attributes of other features that hold this one, oldest link first; their owners answer the interface, their
  // name is equal unless empty. A new list for the caller.
  virtual QORListValQORISpecAttribute_var* InverseAttrLink(const char* interfaceName,
                                                           const QORUnicodeString& name) const = 0;

  // Components.
  virtual QORListValQORISpecObject_var ListComponents() const = 0;
  virtual void Remove(const QORISpecObject_var& child) = 0;  // the child is deleted; ChangeFather moves it
  virtual void ChangeFather(const QORUnicodeString& oldAttribute, const QORISpecObject_var& newFather,
                            const QORUnicodeString& newAttribute) = 0;

  // Update.
  virtual int IsUpToDate(QORIDomain_var domain) = 0;
  virtual int Update(QORIDomain_var domain) = 0;  // 0: went well
  virtual int Build() = 0;                        // 0: went well
  virtual void SetUpToDate(int upToDate) = 0;     // 0 given during a build outlasts it
  virtual void MarkForRebuild() = 0;
  virtual int IsInactive() const = 0;
  virtual void Activate() = 0;
  virtual int ActiveUpdate() const = 0;  // the feature is being updated
  virtual int GetUpdateStamp() const = 0;
  virtual int IsOlderThan(const QORISpecObject_var& other) const = 0;
  // Inputs that no attribute holds; they last as long as the session.
  virtual void AddINObject(const QORBaseUnknown_var& object) = 0;
  virtual void RemoveINObject(const QORBaseUnknown_var& object) = 0;

  // Results, as objects that answer the interface: a new list for the caller, or null.
  virtual QORListValQORBaseUnknown_var* GetImplementationValue(const char* interfaceName) = 0;
  virtual int SetImplementationValue(QORListValQORBaseUnknown_var* objects) = 0;
  virtual int SetImplementationValue(int value) = 0;

  // Copies. An empty name is replaced by "<start-up>.<number>". qor::Take holds what Instanciate answers.
  virtual QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) = 0;
  // A copy that refers to what this feature refers to; without container beside this feature.
  virtual QORBaseUnknown_var InstanciateForCopy(const QORUnicodeString& name, const QORIContainer_var& container,
                                                const char* interfaceName) = 0;
  // Takes the values (null: all) of the feature it was copied from.
  virtual void Synchronize(const QORListValQORISpecAttribute_var* attributes) = 0;
  virtual void SynchronizeAllInstances() = 0;
  virtual void Dump(int level) = 0;
};
QOR_HANDLE(QORISpecObject)

namespace qor {
// A handle in place of a raw pointer that carries a reference for the caller.
template <class I>
Var<I> Take(I* owned) {
  Var<I> held(owned);
  if (owned) owned->Release();
  return held;
}

inline QORBaseUnknown_var Take(QORBaseUnknown* owned) {
  QORBaseUnknown_var held(owned);
  if (owned) owned->Release();
  return held;
}

inline QORListValQORBaseUnknown_var ResultsOf(const QORISpecObject_var& feature, const char* interfaceName) {
  return TakeList(feature ? feature->GetImplementationValue(interfaceName) : nullptr);
}

// The attributes that hold a feature or another attribute; an empty name matches any.
template <class Target>
QORListValQORISpecAttribute_var LinksTo(const Target& target, const char* interfaceOfOwner,
                                        const QORUnicodeString& name = "") {
  return TakeList(target ? target->InverseAttrLink(interfaceOfOwner, name) : nullptr);
}
}  // namespace qor
