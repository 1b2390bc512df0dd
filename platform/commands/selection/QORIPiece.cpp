#include "commands/selection/QORIPiece.h"

QORPathElement qor::MeantBy(const QORPathElement& selected) {
  QORPathElement meant(selected);
  for (QORIPiece_var piece; (piece = meant.GetLeafElement()) && piece->StandsForWhole();) {
    meant.InitToLeafElement();
    meant.NextFatherElement();
    meant.RemoveElement();
  }
  return meant;
}
