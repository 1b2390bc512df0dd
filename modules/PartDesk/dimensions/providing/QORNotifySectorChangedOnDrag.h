#pragma once
// A dimension of an angle was dragged into the angle beside. Whoever listens to the constraint may let it read that
// one.
#include "PartFacets/interfaces/QORIDimCst.h"
#include "system/events.h"

class QORNotifySectorChangedOnDrag : public QORNotification {
  QOR_CLASS(QORNotifySectorChangedOnDrag, QORNotification)

  // Octants, see polar_frame.h.
  QORNotifySectorChangedOnDrag(const QORIDimCst_var& dimension, int from, int to)
      : dimension(dimension), from(from), to(to) {}

  void ChangeSector() { dimension->SetSector(to); }

  int GetFormerCode() const { return from; }

  int GetCode() const { return to; }

 private:
  QORIDimCst_var dimension;
  int from, to;
};
