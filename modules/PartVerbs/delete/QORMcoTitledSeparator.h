#pragma once
// A title with a line behind it, above what it is the title of.
#include "panels/QORDlgFrame.h"

class QORDlgLabel;
class QORDlgSeparator;

class QORMcoTitledSeparator : public QORDlgFrame {
 public:
  QORMcoTitledSeparator(QORDialog* father, const QORString& name);
  void SetSensitivity(int value);  // of both

 private:
  QORDlgLabel* label;
  QORDlgSeparator* separator;
};
