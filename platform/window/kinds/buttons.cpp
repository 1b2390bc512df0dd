// Buttons, and what only shows something.
#include <QCheckBox>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QRadioButton>
#include <QScrollBar>

#include "panels/QORDlgLabel.h"
#include "panels/QORDlgProgress.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgRadioButton.h"
#include "panels/QORDlgScrollBar.h"
#include "panels/QORDlgSeparator.h"
#include "window/icons.h"
#include "window/kinds/kinds.h"

namespace qor {
// What has an icon needs no title: its name would tell the user nothing.
static QString CaptionOf(const QORDialog& shown) {
  bool named = shown.GetTitle() == shown.GetName().Characters();
  return named && !shown.GetIconName().IsEmpty() ? QString() : ToScreen(shown.GetTitle());
}

static void PaintButton(QAbstractButton& button, const QORDialog& shown) {
  button.setText(CaptionOf(shown));
  button.setIcon(FindIconOrDefault(shown.GetIconName()));
}

QWidget* MakeLabel(QORDlgLabel& shown, Mirror& mirror, QWidget* parent) {
  auto* label = new QLabel(parent);
  label->setTextFormat(Qt::PlainText);
  mirror.paint = [label, &shown] {
    label->setText(CaptionOf(shown));
    if (label->text().isEmpty()) label->setPixmap(FindIconOrDefault(shown.GetIconName()).pixmap(22));
  };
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

QWidget* MakeScrollBar(QORDlgScrollBar& shown, Mirror& mirror, QWidget* parent) {
  auto* bar = new QScrollBar(Qt::Horizontal, parent);
  bar->setTracking(false);  // the panel hears where the box was left, not of its way there
  bar->setMinimumWidth(150);
  QObject::connect(bar, &QScrollBar::valueChanged,
                   [&mirror](int value) { mirror.Act([&] { mirror.shown->UserType(std::to_string(value)); }); });
  mirror.paint = [bar, &shown] {
    bar->setRange(shown.GetRange().first, shown.GetRange().second);
    bar->setPageStep(shown.GetBoxSize());
    bar->setValue(shown.GetPosition());
  };
  return bar;
}

QWidget* MakePushButton(QORDlgPushButton& shown, Mirror& mirror, QWidget* parent) {
  auto* button = new QPushButton(parent);
  button->setAutoDefault(false);
  QObject::connect(button, &QPushButton::clicked, [&mirror] { mirror.Press(); });
  mirror.paint = [button, &shown] { PaintButton(*button, shown); };
  return button;
}

// Which others go off is up to the panel.
QWidget* MakeStateButton(QORDlgStateButton& shown, Mirror& mirror, QWidget* parent) {
  bool radio = dynamic_cast<QORDlgRadioButton*>(&shown);
  QAbstractButton* button = radio ? static_cast<QAbstractButton*>(new QRadioButton(parent)) : new QCheckBox(parent);
  button->setAutoExclusive(false);
  QObject::connect(button, &QAbstractButton::clicked, [&mirror] { mirror.Press(); });
  mirror.paint = [button, &shown] {
    PaintButton(*button, shown);
    button->setChecked(shown.IsOn());
  };
  return button;
}
}  // namespace qor
