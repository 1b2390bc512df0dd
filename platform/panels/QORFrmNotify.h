#pragma once
// A box of the application frame.
#include "panels/QORDlgNotify.h"

class QORFrmNotify : public QORDlgNotify {
  QOR_CLASS(QORFrmNotify, QORDlgNotify)
  static constexpr bool CreatedByName = false;
  using QORDlgNotify::QORDlgNotify;
};
