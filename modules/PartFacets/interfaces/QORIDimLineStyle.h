#pragma once
// Gaps of extension lines.
#include "PartFacets/interfaces/QORIDimStyle.h"

class QORIDimLineStyle : public virtual QORIDimStyle {
  QOR_INTERFACE(QORIDimLineStyle, QORIDimStyle, "81df198f-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual double GetOverrun() = 0;
  virtual double GetGap() = 0;
  virtual int ReservedFirstQuery() = 0;
  virtual int ReservedSecondQuery() = 0;
  virtual int ReservedFirstSetting(int value) = 0;
  virtual int ReservedSecondSetting(int value) = 0;
  virtual int ReservedThirdSetting(int value) = 0;
};
QOR_HANDLE(QORIDimLineStyle)
