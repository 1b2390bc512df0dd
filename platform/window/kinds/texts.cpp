// Editors. What is typed goes to the panel whole: at Enter, or before whatever the user does next.
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QToolButton>
#include <QValidator>
#include <algorithm>

#include "commands/headers/QORCommandHeader.h"
#include "panels/QORDlgSpinner.h"
#include "window/Desk.h"
#include "window/kinds/kinds.h"

namespace qor {
// Of what is longer than its field, unless somebody works in it.
static void ShowBeginning(QLineEdit& line) {
  constexpr int border = 8;
  if (!line.hasFocus() && line.fontMetrics().horizontalAdvance(line.text()) + border > line.width())
    line.setCursorPosition(0);
}

// On some screens the toolkit has other keys for the same.
static bool Calls(const QKeyEvent& key, const char* command) {
  const QORUnicodeString keys = QORCommandHeader::GetHeaderFromList(command)->GetAccelerator();
  return QKeySequence(key.keyCombination()) == QKeySequence(ToScreen(keys));
}

namespace {
struct Entry : QLineEdit {
  Entry(QWidget* parent, Mirror& mirror) : QLineEdit(parent), mirror(mirror) {}

  bool IsNumber() const { return dynamic_cast<const QORDlgSpinner*>(mirror.shown.Get()); }

  // The first key replaces a number, however the keyboard came here. But who has clicked into it, moved in it or taken
  // something away corrects a digit.
  void SelectNumber() {
    if (!IsNumber() || isEdited || Desk::Get()->IsTyping(&mirror)) return;
    const int length = int(text().size());
    setSelection(length, -length);  // where it is too narrow its beginning is seen
  }

  // From now on, what was typed is for the program to take back. Who goes on in it stays where he is, with what he has
  // selected.
  void Show(const QString& given) {
    const bool isOther = text() != given;
    if (!isOther && !isUndoAvailable() && !isRedoAvailable()) return;
    const int place = cursorPosition(), anchor = hasSelectedText() ? selectionStart() + selectionEnd() - place : place;
    setText(given);
    if (!isOther) return setSelection(anchor, place - anchor);
    isEdited = false;
    ShowBeginning(*this);
    if (window()->focusWidget() == this) SelectNumber();
  }

  // Only what is being typed here is taken back here, or done again: all else is for the program.
  bool event(QEvent* event) override {
    auto* key = event->type() == QEvent::ShortcutOverride ? static_cast<QKeyEvent*>(event) : nullptr;
    const bool isBack = key && Calls(*key, "Undo"), isForward = key && Calls(*key, "Redo");
    if (!isBack && !isForward) return QLineEdit::event(event);
    event->setAccepted(isBack ? isUndoAvailable() : isRedoAvailable());
    return event->isAccepted();
  }

  void keyPressEvent(QKeyEvent* event) override {
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) {
      isEdited = false;
      return mirror.Act([this] { static_cast<QORDlgEditor&>(*mirror.shown).UserEnter(); });
    }
    if (Calls(*event, "Undo")) return undo();
    if (Calls(*event, "Redo")) return redo();
    static const int corrections[] = {Qt::Key_Left, Qt::Key_Right,     Qt::Key_Home,
                                      Qt::Key_End,  Qt::Key_Backspace, Qt::Key_Delete};
    isEdited |= std::ranges::count(corrections, event->key()) > 0;
    const bool isLetter = !event->text().isEmpty() && event->text()[0].isPrint();
    if (isLetter || event->matches(QKeySequence::Paste)) SelectNumber();
    QLineEdit::keyPressEvent(event);
  }

  // The right button only opens a menu, from which people may paste a number.
  void mousePressEvent(QMouseEvent* event) override {
    isEdited |= event->button() != Qt::RightButton;
    SelectNumber();
    QLineEdit::mousePressEvent(event);
  }

  // A value such as "15.5mm" is one word.
  void mouseDoubleClickEvent(QMouseEvent* event) override {
    QLineEdit::mouseDoubleClickEvent(event);
    if (!text().contains(' ')) selectAll();
  }

  void resizeEvent(QResizeEvent* event) override {
    QLineEdit::resizeEvent(event);
    ShowBeginning(*this);
  }

  // Who looks into another window comes back to the same place. After its own menu a text goes on being typed, but a
  // number counts before: what is pasted replaces it.
  void focusOutEvent(QFocusEvent* event) override {
    QLineEdit::focusOutEvent(event);
    const bool isMenu = event->reason() == Qt::PopupFocusReason;
    if (isMenu && !IsNumber()) return;
    if (!isMenu && event->reason() != Qt::ActiveWindowFocusReason) isEdited = false;
    if (Desk::Get()->IsTyping(&mirror)) mirror.Act([] {});
  }

  Mirror& mirror;
  bool isEdited = false;  // since people went to this field, and as long as the program writes nothing else
};

// Takes no key, and nothing pasted, that would make the text too long.
struct Room : QValidator {
  Room(QLineEdit& line, const Mirror& mirror) : QValidator(&line), mirror(mirror) {}

  State validate(QString& text, int&) const override {
    auto* editor = dynamic_cast<const QORDlgEditor*>(mirror.shown.Get());
    return !editor || editor->Fits(FromScreen(text)) ? Acceptable : Invalid;
  }

  const Mirror& mirror;
};
}  // namespace

static void PaintLine(Entry& line, const QORDlgEditor& shown, const Mirror& mirror) {
  line.setReadOnly(shown.IsReadOnly());
  if (!Desk::Get()->IsTyping(&mirror)) line.Show(ToScreen(shown.GetText()));
}

static void ConnectLine(QLineEdit& line, Mirror& mirror) {
  line.setValidator(new Room(line, mirror));
  QObject::connect(&line, &QLineEdit::textEdited, [&mirror] { Desk::Get()->BeginEntry(&mirror); });
  mirror.entry = [&line] { return FromScreen(line.text()); };
}

static QWidget* MakeLongEditor(QORDlgEditor& shown, Mirror& mirror, QWidget* parent) {
  struct Long : QPlainTextEdit {
    Long(QWidget* parent, Mirror& mirror) : QPlainTextEdit(parent), mirror(mirror) {}

    QSize sizeHint() const override { return {QPlainTextEdit::sizeHint().width(), minimumHeight()}; }

    void focusOutEvent(QFocusEvent* event) override {
      QPlainTextEdit::focusOutEvent(event);
      if (Desk::Get()->IsTyping(&mirror)) mirror.Act([] {});
    }

    Mirror& mirror;
  };

  auto* editor = new Long(parent, mirror);
  QObject::connect(editor, &QPlainTextEdit::textChanged, [&mirror] { Desk::Get()->BeginEntry(&mirror); });
  mirror.entry = [editor] { return FromScreen(editor->toPlainText()); };
  mirror.paint = [editor, &shown, &mirror] {
    editor->setReadOnly(shown.IsReadOnly());
    if (QString text = ToScreen(shown.GetText()); !Desk::Get()->IsTyping(&mirror) && editor->toPlainText() != text)
      editor->setPlainText(text);
  };
  return editor;
}

bool IsField(const QWidget* widget) {
  if (!widget || !widget->isVisible() || !widget->isEnabled()) return false;
  auto* line = qobject_cast<const QLineEdit*>(widget);
  auto* text = qobject_cast<const QPlainTextEdit*>(widget);
  return (line && !line->isReadOnly()) || (text && !text->isReadOnly());
}

bool IsNumberField(const QWidget* widget) {
  auto* entry = dynamic_cast<const Entry*>(widget);
  return entry && entry->IsNumber() && IsField(entry);
}

QWidget* FindFirstField(const QWidget& window, const QWidget* behind, bool (*isMeant)(const QWidget*)) {
  const auto all = window.findChildren<QWidget*>();
  auto field = std::find_if(behind ? std::ranges::find(all, behind) : all.begin(), all.end(), isMeant);
  return field == all.end() ? nullptr : *field;
}

// Texts go on behind what is there.
void GoOnIn(QWidget& field) {
  field.setFocus();  // once its window has the keyboard
  auto* entry = dynamic_cast<Entry*>(&field);
  if (entry && Desk::Get()->IsTyping(&entry->mirror)) return;
  if (auto* line = qobject_cast<QLineEdit*>(&field)) line->end(false);
  if (auto* text = qobject_cast<QPlainTextEdit*>(&field)) text->moveCursor(QTextCursor::End);
  if (!entry) return;
  entry->isEdited = false;
  entry->SelectNumber();
}

QWidget* MakeEditor(QORDlgEditor& shown, Mirror& mirror, QWidget* parent) {
  if (shown.GetVisibleTextHeight() > 1) return MakeLongEditor(shown, mirror, parent);
  auto* line = new Entry(parent, mirror);
  ConnectLine(*line, mirror);
  mirror.paint = [line, &shown, &mirror] { PaintLine(*line, shown, mirror); };
  return line;
}

// The line with an arrow up and one down.
QWidget* MakeSpinner(QORDlgSpinner& shown, Mirror& mirror, QWidget* parent) {
  auto* spinner = new QWidget(parent);
  auto* row = new QHBoxLayout(spinner);
  row->setContentsMargins({});
  row->setSpacing(0);
  auto* line = new Entry(spinner, mirror);
  ConnectLine(*line, mirror);
  spinner->setFocusProxy(line);
  row->addWidget(line, 1);
  std::vector<QToolButton*> arrows;
  for (int step : {1, -1}) {
    QToolButton* arrow = arrows.emplace_back(new QToolButton(spinner));
    arrow->setArrowType(step > 0 ? Qt::UpArrow : Qt::DownArrow);
    arrow->setAutoRepeat(true);
    arrow->setFocusPolicy(Qt::NoFocus);  // the Tab key leads from number to number
    QObject::connect(arrow, &QToolButton::clicked,
                     [step, &shown, &mirror] { mirror.Act([&] { shown.UserStep(step); }); });
    row->addWidget(arrow);
  }
  mirror.paint = [spinner, line, arrows, &shown, &mirror] {
    for (QToolButton* arrow : arrows) arrow->setVisible(shown.GetStep() > 0 && !shown.IsReadOnly());
    if (int width = shown.GetVisibleTextWidth()) {  // is that of the line alone
      line->setMinimumWidth(WidthForDigits(*line, width));
      spinner->setMinimumWidth(0);
    }
    PaintLine(*line, shown, mirror);
  };
  return spinner;
}
}  // namespace qor
