// Boxes that stop everything until somebody answers, and what a person does with documents: most of it is such a box.
#include "commands/frame/boxes.h"

#include <QApplication>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QFileDialog>
#include <QFileInfo>
#include <QLineEdit>
#include <QListView>
#include <QMessageBox>
#include <QPushButton>
#include <QTest>
#include <QTimer>
#include <filesystem>

#include "commands/scenarios/driver.h"
#include "window/testing/hands.h"

static void ClickButton(QAbstractButton& button) { QTest::mouseClick(&button, Qt::LeftButton); }

static QAbstractButton* FindButton(const QWidget& box, const QString& text) {
  for (auto* button : box.findChildren<QAbstractButton*>())
    if (button->text().remove('&') == text) return button;
  return nullptr;
}

// Agreement is OK or Yes, refusal Cancel or No; a box that only tells something has one button.
static QAbstractButton* FindButton(const QWidget& box, bool agreed) {
  auto* buttons = box.findChild<QDialogButtonBox*>();
  for (auto role : {agreed ? QDialogButtonBox::AcceptRole : QDialogButtonBox::RejectRole,
                    agreed ? QDialogButtonBox::YesRole : QDialogButtonBox::NoRole})
    for (QAbstractButton* button : buttons->buttons())
      if (buttons->buttonRole(button) == role) return button;
  return buttons->buttons().value(0);
}

static void Answer(QWidget& box, const qor::ScriptedBoxes::Answer& answer) {
  QString line = QString::fromStdString(answer.line);
  if (QAbstractButton* named = line.isEmpty() ? nullptr : FindButton(box, line)) return ClickButton(*named);
  if (auto* files = qobject_cast<QFileDialog*>(&box); files && answer.button == 1) {
    const QFileInfo file(QString::fromStdString(answer.line));
    const bool isFound = file.dir().exists();
    if (isFound) files->setDirectory(file.absolutePath());  // by many clicks
    auto* name = files->findChild<QLineEdit*>("fileNameEdit");
    files->findChild<QListView*>("listView")->clearSelection();  // of the file that was proposed
    name->selectAll();
    TypeInto(*name, isFound ? file.fileName().toStdString() : answer.line);
    return QTest::keyClick(name, Qt::Key_Return);
  }
  if (auto* lines = box.findChild<QComboBox*>(); lines && !line.isEmpty()) {
    lines->setFocus();
    TypeInto(*lines, answer.line);
  }
  ClickButton(*FindButton(box, answer.button == 1));
}

int AnswerBox(QORCommand* box, const QORUnicodeString& text, const QORUnicodeString& title, qor::BoxChoice* choice) {
  qor::ScriptedBoxes& boxes = qor::GetScriptedBoxes();
  qor::ScriptedBoxes::Answer answer;
  boxes.shown.push_back(text);
  if (boxes.answers.empty()) {
    boxes.unexpected.push_back(text);
  } else {
    answer = boxes.answers.front();
    boxes.answers.pop_front();
  }
  QTimer person;
  bool answered = false;
  QObject::connect(&person, &QTimer::timeout, [&] {
    QWidget* shown = QApplication::activeModalWidget();
    if (!shown) return;
    if (answered) boxes.unexpected.push_back(text + ": this is no answer to it");
    if (std::exchange(answered, true)) return (void)shown->close();
    person.start(3000);  // it is closed by then
    Answer(*shown, answer);
  });
  person.start(1);
  return TheDesk().Ask(box, text, title, choice);
}

// ---- documents

using Words = qor::Driver::Words;

static void AnswerNext(int button, const std::string& line) {
  qor::GetScriptedBoxes().answers.push_front({button, line});
}

static void FileMenu(qor::Driver& driver, const char* header) { qor::Driver::GetWord("start")(driver, {header}); }

// What was given for questions that did not come would meet later ones.
template <class F>
static void WithAnswers(F&& work) {
  auto before = qor::GetScriptedBoxes().answers;
  work();
  qor::GetScriptedBoxes().answers = before;
}

static const qor::Driver::Word openInMemory = qor::Driver::GetWord("open");

static void OpenByHand(qor::Driver& driver, const Words& words) {
  if (!std::filesystem::exists(words[0])) return openInMemory(driver, words);  // which tells so
  WithAnswers([&] {
    AnswerNext(1, words[0]);
    FileMenu(driver, "Open");
  });
}

static const qor::Driver::Word saveInMemory = qor::Driver::GetWord("save");

static void SaveByHand(qor::Driver& driver, const Words& words) {
  if (driver.HasFailed()) return saveInMemory(driver, words);  // which refuses
  WithAnswers([&] {
    AnswerNext(1, "Overwrite");
    if (!words.empty()) AnswerNext(1, words[0]);
    FileMenu(driver, words.empty() ? "Save" : "SaveAs");
  });
}

static void CloseByHand(qor::Driver& driver, const Words&) {
  WithAnswers([&] {
    AnswerNext(1, "Discard");
    FileMenu(driver, "Close");
  });
}
QOR_WORD(open, "file: a document", OpenByHand)
QOR_WORD(save,
         "[file]: the current document, with libraries that were changed from it; refused after a line that failed",
         SaveByHand)
QOR_WORD(close, ": the current document, saved or not", CloseByHand)
