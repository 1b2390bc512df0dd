#pragma once
// What the extensions of materials, and of what carries them, share.
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORIMaterialSupport.h"
#include "knowledge/outside/QORKeySetMaterial.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIMaterialFeature)

namespace materials {
using Keys = QORKeySetMaterial;

// An attribute of a feature. One that its type lacks reads as empty and takes nothing.
struct Field {
  using Accessor = QORISpecAttrKey* (*)(QORISpecAttrAccess*);

  Field(const QORBaseUnknown_var& feature, Accessor accessor)
      : access(feature), key(access ? accessor(access) : nullptr) {}

  Field(const QORBaseUnknown_var& feature, const char* name)
      : access(feature), named(access ? access->GetKey(name) : nullptr), key(named) {}

  bool IsDefined() const { return key != nullptr; }

  bool IsValued() const { return key && access->TestAttributeValue(key); }

  int Size() const { return key ? access->Size(key) : 0; }

  QORUnicodeString Text(int position = 0) const { return key ? access->GetString(key, position) : QORUnicodeString(); }

  QORISpecObject_var Feature(int position = 0) const { return key ? access->GetSpecObject(key, position) : nullptr; }

  QORBaseUnknown_var Linked() const { return key ? access->GetExternal(key) : nullptr; }

  QORISpecAttrAccess_var access;
  QORISpecAttrKey_var named;
  QORISpecAttrKey* key;
};

QORUnicodeString Message(const char* key, const char* otherwise = "");  // of the catalog "QORMatMaterial"
// A box that stops everything until it is answered. Programs without a frame show none.
void Tell(const char* name, const QORUnicodeString& text, const QORUnicodeString& title,
          unsigned long style = 0x10000000);
// For people who pointed at a face or shape: the material came to all of the part.
void TellWholePart(const QORIMaterialSupport_var& support);

// The label is also the property "Identifier", by which other applications find the object.
void DefineIdentifier(const QORBaseUnknown_var& feature, const Field& label);
// Labels a new feature with the name that it got.
void LabelByName(const QORISpecObject_var& feature, Field::Accessor accessor);
// Names the feature, and tells its displays when the label is a new one.
void WriteLabel(const QORISpecObject_var& feature, Field::Accessor accessor, const QORUnicodeString& label);

void TellModified(const QORBaseUnknown_var& object);
void Connect(const QORBaseUnknown_var& to, const QORBaseUnknown_var& from);
void Disconnect(const QORBaseUnknown_var& to, const QORBaseUnknown_var& from);
void ConnectAll(const Field& list);  // the owner to every feature of its list
void DisconnectAll(const Field& list);

// The removal of a feature, told to its displays unless the document closes: then nothing else goes before.
template <class Before, class Work>
void RemoveTold(const QORBaseUnknown_var& feature, int closing, Before&& before, Work&& remove);

template <class Work>
void RemoveTold(const QORBaseUnknown_var& feature, int closing, Work&& remove) {
  RemoveTold(
      feature, closing, [] {}, remove);
}

// The positioned materials that link to the material, and what they lie on.
QORListValQORISpecObject_var UsersOf(const QORBaseUnknown_var& material);
QORListValQORBaseUnknown_var SupportsOf(const QORBaseUnknown_var& material);
// Before another material comes: viewers show no more that people work on the present one. Answers the other supports
// on which that lies too, to be refreshed afterwards.
QORListValQORBaseUnknown_var MakeWayOn(const QORIMaterialSupport_var& support);
void Redraw(const QORBaseUnknown_var& object);    // its node in the tree
void Refresh(const QORBaseUnknown_var& support);  // in the tree and in all displays

// Where a document keeps its materials: the container "MaterialDataCont", which is made when it is missing. Empty for
// a document that has no other containers.
QORIContainer_var MaterialContainer(const QORBaseUnknown_var& anyObject, bool make = true);
// Puts a material on a support: a positioned material in that container links to it. False when it has no icon, or when
// the support does not take it; then all is as it was.
bool Lay(const QORIMaterialFeature_var& material, const QORIMaterialSupport_var& support,
         const QORIContainer_var& container);
// An empty positioned material.
QORISpecObject_var MakePositioned(const QORIContainer_var& container);
void RemoveFeature(const QORBaseUnknown_var& feature);

bool HasIcon(const QORIMaterialFeature_var& material);  // one without cannot be applied
bool IsInLibrary(const QORBaseUnknown_var& object);
}  // namespace materials

#include "features/notices/notices.h"

template <class Before, class Work>
void materials::RemoveTold(const QORBaseUnknown_var& feature, int closing, Before&& before, Work&& remove) {
  QORIModelEvents_var events = closing ? nullptr : feature;
  if (!events) return remove();
  QORBeginTransaction begin;
  events->Dispatch(begin);
  before();
  QORDelete gone(feature);
  events->Dispatch(gone);
  remove();
  QOREndTransaction end;
  events->Dispatch(end);
}
