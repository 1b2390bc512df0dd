#pragma once
// Who clicks a sketch has one of its lines selected, and means the whole. Selected things answer this when they can be
// such a piece.
#include "features/paths/QORPathElement.h"

class QORIPiece : public QORBaseUnknown {
  QOR_INTERFACE(QORIPiece, QORBaseUnknown, "9387a280-39d9-49b2-a04e-c52f8160ea3b", "ApplicationFrame")
  virtual int StandsForWhole() = 0;  // for what lies above it on the path
};
QOR_HANDLE(QORIPiece)

namespace qor {
// The path to what a selection counts for when people hide or colour it: mostly to what is selected.
QORPathElement MeantBy(const QORPathElement& selected);
}  // namespace qor
