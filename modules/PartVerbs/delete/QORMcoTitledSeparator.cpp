#include "PartVerbs/delete/QORMcoTitledSeparator.h"

#include "panels/QORDlgLabel.h"
#include "panels/QORDlgSeparator.h"

QORMcoTitledSeparator::QORMcoTitledSeparator(QORDialog* father, const QORString& name)
    : QORDlgFrame(father, name, 0x80000),
      label(new QORDlgLabel(this, "Label")),
      separator(new QORDlgSeparator(this, "Separator", 0x40000)) {
  if (HasTitle()) label->SetTitle(GetTitle());
  SetTitle("");  // else windows show it twice
  SetColumnResizable(1);
  SetHorizontalAttachment(0, MiddleSide, {label, separator});
  SetVerticalAttachment(1, NearSide, {separator});
  SetVerticalAttachment(2, FarSideToo, {separator});
}

void QORMcoTitledSeparator::SetSensitivity(int value) {
  separator->SetSensitivity(value);
  label->SetSensitivity(value);
}
