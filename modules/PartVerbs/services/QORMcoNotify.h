#pragma once
// A box that waits for the user. Making one with new is all there is to do: it shows and deletes itself.
#include "panels/QORDlgNotify.h"

class QORError;

class QORMcoNotify : public QORDlgNotify {
 public:
  explicit QORMcoNotify(QORError* error);  // which stays the caller's
  explicit QORMcoNotify(const QORUnicodeString& warning);
};
