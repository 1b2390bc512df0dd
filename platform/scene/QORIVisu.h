#pragma once
// The display of an object. Each family of viewers asks through an interface of its own, derived from this one.
#include "system/component.h"

class QORNotification;
class QORPathElement;
class QORRep;
class QORRepPath;

class QORIVisu : public QORBaseUnknown {
  QOR_INTERFACE(QORIVisu, QORBaseUnknown, "ec580690-19d3-47f9-80cf-bd034ad5a038", "Visualization")
  // Both borrowed. The first never builds; the second builds what is missing, and answers null when nothing is shown.
  virtual QORRep* GiveRep() = 0;
  virtual QORRep* GetRep() = 0;
  virtual QORRep* BuildRep() = 0;                            // a new one for the caller, or null
  virtual int ModifyRep(const QORNotification& notice) = 0;  // 1: handled
  virtual void UnreferenceRep() = 0;                         // forgets the representation
  // Add what stands for the path below this object, the element under its cursor.
  virtual int BuildRepPath(QORPathElement& path, QORRepPath& reps) = 0;
  virtual int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) = 0;
  // Appends this object, whose representation is under the cursor of the picked ones, and what was picked below it.
  virtual int DecodeGraphic(QORRepPath& picked, QORPathElement& path) = 0;
};
QOR_HANDLE(QORIVisu)

namespace qor {
// Borrowed, since the object keeps it; null when a dead object, or one without such a display, is asked.
QORIVisu* FindDisplay(QORBaseUnknown* object, const GUID& interfaceId);
}  // namespace qor
