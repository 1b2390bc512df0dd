#pragma once
// Handles for objects that live longer than what they refer to: each empties itself when its feature is deleted, since
// a deleted feature stays in memory as long as somebody holds it.
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "features/QORISpecEvents.h"
#include "features/QORISpecObject.h"

template <class Handle>
class QORAutoReleaseHandle : public QOREventSubscriber {
 public:
  QORAutoReleaseHandle() = default;

  QORAutoReleaseHandle(const QORAutoReleaseHandle& other) : QOREventSubscriber() { *this = other.held; }

  ~QORAutoReleaseHandle() override { Unsubscribe(); }

  QORAutoReleaseHandle& operator=(const Handle& object) {
    Handle next = object;  // may be the one held here
    Unsubscribe();
    held = next;
    Subscribe();
    return *this;
  }

  QORAutoReleaseHandle& operator=(const QORAutoReleaseHandle& other) { return *this = other.held; }

  operator Handle&() { return held; }

  operator const Handle&() const { return held; }

  int operator==(const Handle& object) const { return held == object; }

  int operator!=(const Handle& object) const { return !(held == object); }

  int operator!() const { return !held; }

 private:
  void Subscribe() {
    if (QORISpecEvents_var events = held)
      AddCallback(held->GetImpl(), events->GetDestructionEventName(), &QORAutoReleaseHandle::OnDestroy);
  }

  void Unsubscribe() {
    QORBaseUnknown* object = held;  // deleted objects have subscribers too
    if (!object) return;
    RemoveSubscriberCallbacks(object->GetImpl());
    held = nullptr;
  }

  void OnDestroy(const char*, void*, QORNotification*, void*, long) { Unsubscribe(); }

  Handle held;
};

using QORBaseUnknown_ARH = QORAutoReleaseHandle<QORBaseUnknown_var>;
using QORISpecObject_ARH = QORAutoReleaseHandle<QORISpecObject_var>;
using QORIPrtPart_ARH = QORAutoReleaseHandle<QORIPrtPart_var>;
