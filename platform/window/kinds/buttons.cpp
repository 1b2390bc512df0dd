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
QWidget* MakeLabel(QORDlgLabel& shown, View& view, QWidget* parent) {
  auto* label = new QLabel(parent);
  label->setTextFormat(Qt::PlainText);
  view.paint = [label, &shown] { label->setText(ToScreen(shown.GetTitle())); };
  return label;
}

QWidget* MakeSeparator(QORDlgSeparator&, View& view, QWidget* parent) {
  auto* line = new QFrame(parent);
  line->setFrameStyle(QFrame::HLine | QFrame::Sunken);
  view.paint = [] {};
  return line;
}

QWidget* MakeProgress(QORDlgProgress& shown, View& view, QWidget* parent) {
  auto* bar = new QProgressBar(parent);
  view.paint = [bar, &shown] {
    bar->setRange(shown.GetRange().first, shown.GetRange().second);
    bar->setValue(shown.GetPosition());
  };
  return bar;
}

QWidget* MakePushButton(QORDlgPushButton& shown, View& view, QWidget* parent) {
  auto* button = new QPushButton(parent);
  button->setAutoDefault(false);
  QObject::connect(button, &QPushButton::clicked, [&view] { view.Press(); });
  view.paint = [button, &shown] { button->setText(ToScreen(shown.GetTitle())); };
  return button;
}

// Which others go off is up to the panel.
QWidget* MakeStateButton(QORDlgStateButton& shown, View& view, QWidget* parent) {
  bool radio = dynamic_cast<QORDlgRadioButton*>(&shown);
  QAbstractButton* button = radio ? static_cast<QAbstractButton*>(new QRadioButton(parent)) : new QCheckBox(parent);
  button->setAutoExclusive(false);
  QObject::connect(button, &QAbstractButton::clicked, [&view] { view.Press(); });
  view.paint = [button, &shown] {
    button->setText(ToScreen(shown.GetTitle()));
    button->setChecked(shown.IsOn());
  };
  return button;
}
}  // namespace qor
