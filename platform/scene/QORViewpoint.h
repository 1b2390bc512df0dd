#pragma once
// From where a viewer shows what it holds.
#include "scene/View.h"
#include "scene/representations/QORRep.h"
#include "system/events.h"

class QORViewer;

class QORViewpoint : public qor::Object {
  QOR_CLASS(QORViewpoint, QORBaseUnknown)
  static constexpr bool CreatedByName = false;
  // Published on the viewpoint, after real changes only.
  static constexpr char VIEWPOINT_MODIFIED[] = "QORViewpointVIEWPOINT_MODIFIEDEvt";

  QORViewpoint(const QORViewpoint&) = delete;

  virtual int AddRep(QORRep* rep) = 0;  // holds a reference; 1 when it was not there
  virtual int RemoveRep(QORRep* rep) = 0;
  virtual QORRep& GetRoot() = 0;  // the bag that holds them

  virtual qor::View GetView(float width, float height) const = 0;  // for a picture of that size in pixels

  QORMathVectorf GetHorizontalDirection() const { return GetView(1, 1).right; }

  QORMathVectorf GetVerticalDirection() const { return GetView(1, 1).up; }

  QORMathVectorf GetSightDirection() const { return GetView(1, 1).sight; }

  // Changes in between are told once, at the end.
  void BeginModification();
  void EndModification(int = 0);

  QORViewer* GetViewer() const { return viewer; }  // that shows it, or null

  void SetViewer(QORViewer* given) { viewer = given; }

  void Touch();  // its picture is outdated

 protected:
  QORViewpoint() = default;
  void Leave();  // for destructors: the viewer, and all that was attached

  template <class T>
  void Change(T& value, const T& given) {
    if (value == given) return;
    BeginModification();
    value = given;
    changed = true;
    EndModification();
  }

 private:
  int depth = 0;
  bool changed = false;
  QORViewer* viewer = nullptr;
};
QOR_DECLARE(QORViewpoint)
