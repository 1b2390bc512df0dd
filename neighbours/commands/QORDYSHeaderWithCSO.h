#pragma once
// Headers of commands that need a sketch to work in: they are available while people are inside one.
#include "commands/headers/QORCommandHeaderWithCSO.h"

class QORDYSHeaderWithCSO : public QORCommandHeaderWithCSO {
  QOR_CLASS(QORDYSHeaderWithCSO, QORCommandHeaderWithCSO)
  static constexpr bool CreatedByName = false;
  using QORCommandHeaderWithCSO::QORCommandHeaderWithCSO;

  QORCommandHeader* Clone() override { return new QORDYSHeaderWithCSO(*this); }

  void CheckCSO(QORCSO*) override;
};
