#pragma once
// Header of the command that moves what is selected with the compass.
#include "commands/headers/QORCommandHeader.h"

class QOREditTranslateHeader : public QORCommandHeader {
  QOR_CLASS(QOREditTranslateHeader, QORCommandHeader)
  using QORCommandHeader::QORCommandHeader;

  QORCommandHeader* Clone() override { return new QOREditTranslateHeader(*this); }
};
