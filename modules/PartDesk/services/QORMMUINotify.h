#pragma once
// A box that waits for the user. Making one with new is all there is to do: it shows and deletes itself.
#include "panels/QORDlgNotify.h"

class QORError;

class QORMMUINotify : public QORDlgNotify {
 public:
  explicit QORMMUINotify(QORError* error);
  QORMMUINotify(const QORUnicodeString& message, const QORUnicodeString& title, unsigned long style);
};
