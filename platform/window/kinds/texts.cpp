// Editors. What is typed goes to the panel whole: at Enter, or before whatever the user does next.
#include <QAbstractSpinBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPlainTextEdit>

#include "panels/QORDlgSpinner.h"
#include "window/Desk.h"
#include "window/kinds/kinds.h"

namespace qor {
namespace {
// Enter ends the entry and presses no button of the dialog.
template <class Widget>
struct Entry : Widget {
  Entry(QWidget* parent, View& view) : Widget(parent), view(view) {}
  void keyPressEvent(QKeyEvent* event) override {
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter) return Widget::keyPressEvent(event);
    view.Press();
  }
  void focusOutEvent(QFocusEvent* event) override {
    Widget::focusOutEvent(event);
    if (Desk::Get()->IsTyping(&view)) view.Act([] {});
  }
  View& view;
};

struct Spinner : Entry<QAbstractSpinBox> {
  Spinner(QORDlgSpinner& shown, View& view, QWidget* parent) : Entry(parent, view), shown(shown) {}
  QLineEdit* Line() const { return lineEdit(); }
  void stepBy(int steps) override {
    view.Act([&] { shown.UserStep(steps); });
  }
  StepEnabled stepEnabled() const override {
    return view.shown && shown.GetStep() > 0 ? StepUpEnabled | StepDownEnabled : StepNone;
  }
  QORDlgSpinner& shown;
};
}  // namespace

static void PaintLine(QLineEdit& line, const QORDlgEditor& shown, const View& view) {
  line.setReadOnly(shown.IsReadOnly());
  if (shown.GetMaximumTextLength()) line.setMaxLength(shown.GetMaximumTextLength());
  if (QString text = ToScreen(shown.GetText()); !Desk::Get()->IsTyping(&view) && line.text() != text)
    line.setText(text);
}
static void ConnectLine(QLineEdit& line, View& view) {
  QObject::connect(&line, &QLineEdit::textEdited, [&view] { Desk::Get()->BeginEntry(&view); });
  view.entry = [&line] { return FromScreen(line.text()); };
}

static QWidget* MakeLongEditor(QORDlgEditor& shown, View& view, QWidget* parent) {
  struct Long : QPlainTextEdit {
    Long(QWidget* parent, View& view) : QPlainTextEdit(parent), view(view) {}
    void focusOutEvent(QFocusEvent* event) override {
      QPlainTextEdit::focusOutEvent(event);
      if (Desk::Get()->IsTyping(&view)) view.Act([] {});
    }
    View& view;
  };
  auto* editor = new Long(parent, view);
  QObject::connect(editor, &QPlainTextEdit::textChanged, [&view] { Desk::Get()->BeginEntry(&view); });
  view.entry = [editor] { return FromScreen(editor->toPlainText()); };
  view.paint = [editor, &shown, &view] {
    editor->setReadOnly(shown.IsReadOnly());
    if (QString text = ToScreen(shown.GetText()); !Desk::Get()->IsTyping(&view) && editor->toPlainText() != text)
      editor->setPlainText(text);
  };
  return editor;
}

QWidget* MakeEditor(QORDlgEditor& shown, View& view, QWidget* parent) {
  if (shown.GetVisibleTextHeight() > 1) return MakeLongEditor(shown, view, parent);
  auto* line = new Entry<QLineEdit>(parent, view);
  ConnectLine(*line, view);
  view.paint = [line, &shown, &view] { PaintLine(*line, shown, view); };
  return line;
}

QWidget* MakeSpinner(QORDlgSpinner& shown, View& view, QWidget* parent) {
  auto* spinner = new Spinner(shown, view, parent);
  ConnectLine(*spinner->Line(), view);
  view.paint = [spinner, &shown, &view] {
    spinner->setButtonSymbols(shown.GetStep() > 0 ? QAbstractSpinBox::UpDownArrows : QAbstractSpinBox::NoButtons);
    PaintLine(*spinner->Line(), shown, view);
  };
  return spinner;
}
}  // namespace qor
