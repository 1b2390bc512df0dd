#pragma once
// Style of a dimension.
#include "PartFacets/interfaces/QORIDimStyle.h"

QOR_DECLARE(QORIDimCst)
QOR_DECLARE(QORIDimLineStyle)
QOR_DECLARE(QORIDimTextStyle)

class QORIDimDimensionStyle : public virtual QORIDimStyle {
  QOR_INTERFACE(QORIDimDimensionStyle, QORIDimStyle, "81df198e-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual QORIDimLineStyle_var GetLineStyle() = 0;
  virtual QORIDimLineStyle_var GetSecondLineStyle() = 0;
  virtual QORIDimLineStyle_var GetThirdLineStyle() = 0;
  virtual QORIDimTextStyle_var GetTextStyle() = 0;
  virtual QORIDimTextStyle_var GetSecondTextStyle() = 0;  // empty for styles of features
  virtual QORIDimCst_var GetDimCst() = 0;
  virtual double GetVerticalOffset() = 0;
};
QOR_HANDLE(QORIDimDimensionStyle)
