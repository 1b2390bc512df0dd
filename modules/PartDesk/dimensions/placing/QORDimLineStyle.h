#pragma once
// Gaps and overruns of lines: those of the settings at the time of the question.
#include "PartDesk/dimensions/placing/QORDimStyle.h"
#include "PartFacets/interfaces/QORIDimLineStyle.h"

class QORDimLineStyle : public qor::Answers<QORDimStyle, QORIDimLineStyle> {
  QOR_CLASS(QORDimLineStyle, QORDimStyle)
  double GetOverrun() override;
  double GetGap() override;

  int ReservedFirstQuery() override { return 0; }

  int ReservedSecondQuery() override { return 0; }

  int ReservedFirstSetting(int) override { return 0; }

  int ReservedSecondSetting(int) override { return 0; }

  int ReservedThirdSetting(int) override { return 0; }
};
