#pragma once
// Headers of this library, with titles of its own.
#include "commands/headers/QORCommandHeader.h"

class QORNeighbourHeader : public QORCommandHeader {
  QOR_CLASS(QORNeighbourHeader, QORCommandHeader)
  static constexpr bool CreatedByName = false;
  using QORCommandHeader::QORCommandHeader;

  explicit QORNeighbourHeader(const QORString& identifier)
      : QORCommandHeader(identifier, "neighbours", "QOR" + identifier.Characters() + "Command") {}

  QORCommandHeader* Clone() override { return new QORNeighbourHeader(*this); }
};
