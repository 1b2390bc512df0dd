#pragma once
// Base of the displays of a part, its bodies and its elements. A display shows nothing once its feature is removed, and
// shows it again after an undo.
#include "PartDesk/display/QORMMUIRepBag.h"
#include "features/QORISpecObject.h"
#include "features/notices/notices.h"
#include "scene/displays/QORExtIVisu.h"

class QORMMVisu : public QORExtIVisu {
  QOR_CLASS(QORMMVisu, QORExtIVisu)
  QORMMVisu();
  ~QORMMVisu() override;

  int ModifyRep(const QORNotification& notice) override;  // a member came or went, else as all displays

  virtual void SelfDeathHappening();  // the feature is removed
  virtual void ContainerRemoved();    // the document closes

  virtual void FeatureRemoved(QORBaseUnknown* /*removed*/) {}  // somebody cut or deleted that one

 protected:
  enum State : unsigned { Dead = 1, WatchesDeletion = 2, WatchesContainer = 4, WatchesRemovals = 8 };

  void Watch(State what);

  void Unwatch(State what) { state &= ~unsigned(what); }

  QORMMUIRepBag BagOf(QORRep* rep) const { return {dynamic_cast<QOR3DBagRep*>(rep), GetInterfaceId()}; }

  static QORBaseUnknown_var GetOutOfDateColor();  // mesh properties that warn
  void ApplyShowAttribute();
  void Dispatch(QORNotification&& notice);  // to all who show this object

  // While a body makes its picture, solids leave their attributes to it.
  class BodyDrawing {
   public:
    BodyDrawing() { ++depth; }

    ~BodyDrawing() { --depth; }

    BodyDrawing(const BodyDrawing&) = delete;

    static bool IsOn() { return depth != 0; }

   private:
    static int depth;
  };

  unsigned state = 0;  // of State

 private:
  void OnDeletion(const char*, void*, QORNotification*, void*, long);
  void OnContainer(const char*, void*, QORNotification*, void*, long);
  void OnRemoval(const char*, void* removed, QORNotification*, void*, long);
};
