#pragma once
// Place of the text.
#include "PartFacets/interfaces/QORIDimStyle.h"

class QORIDimTextStyle : public virtual QORIDimStyle {
  QOR_INTERFACE(QORIDimTextStyle, QORIDimStyle, "81df1990-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual void GetTextOffsets(double& center, double& verticalCallout) = 0;
};
QOR_HANDLE(QORIDimTextStyle)
