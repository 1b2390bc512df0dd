// Buttons, and what only shows something.
#include <QCheckBox>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QRadioButton>

#include "panels/QORDlgLabel.h"
#include "panels/QORDlgProgress.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgRadioButton.h"
#include "panels/QORDlgSeparator.h"
#include "window/kinds/kinds.h"

namespace qor {
// There are no icons yet: their names stand for them.
static QString CaptionOf(const QORDialog& shown) {
  return ToScreen(shown.GetTitle().IsEmpty() ? shown.GetIconName() : shown.GetTitle());
}

QWidget* MakeLabel(QORDlgLabel& shown, Mirror& mirror, QWidget* parent) {
  auto* label = new QLabel(parent);
  label->setTextFormat(Qt::PlainText);
  mirror.paint = [label, &shown] { label->setText(CaptionOf(shown)); };
  return label;
}

QWidget* MakeSeparator(QORDlgSeparator&, Mirror& mirror, QWidget* parent) {
  auto* line = new QFrame(parent);
  line->setFrameStyle(QFrame::HLine | QFrame::Sunken);
  mirror.paint = [] {};
  return line;
}

QWidget* MakeProgress(QORDlgProgress& shown, Mirror& mirror, QWidget* parent) {
  auto* bar = new QProgressBar(parent);
  mirror.paint = [bar, &shown] {
    bar->setRange(shown.GetRange().first, shown.GetRange().second);
    bar->setValue(shown.GetPosition());
  };
  return bar;
}

QWidget* MakePushButton(QORDlgPushButton& shown, Mirror& mirror, QWidget* parent) {
  auto* button = new QPushButton(parent);
  button->setAutoDefault(false);
  QObject::connect(button, &QPushButton::clicked, [&mirror] { mirror.Press(); });
  mirror.paint = [button, &shown] { button->setText(CaptionOf(shown)); };
  return button;
}

// Which others go off is up to the panel.
QWidget* MakeStateButton(QORDlgStateButton& shown, Mirror& mirror, QWidget* parent) {
  bool radio = dynamic_cast<QORDlgRadioButton*>(&shown);
  QAbstractButton* button = radio ? static_cast<QAbstractButton*>(new QRadioButton(parent)) : new QCheckBox(parent);
  button->setAutoExclusive(false);
  QObject::connect(button, &QAbstractButton::clicked, [&mirror] { mirror.Press(); });
  mirror.paint = [button, &shown] {
    button->setText(CaptionOf(shown));
    button->setChecked(shown.IsOn());
  };
  return button;
}
}  // namespace qor
