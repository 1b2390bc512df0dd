#pragma once
// A small application to try commands in: documents of type "TestDesk" hold a part with points and lines; constraints
// are made between them. Scripts play it.
#include <gtest/gtest.h>

#include <memory>
#include <sstream>

#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "commands/selection/mouse.h"
#include "features/QORISpecObject.h"

struct Desk : testing::Test {
  Desk();
  ~Desk() override;

  // Plays lines; a failure of the test tells the log.
  void Play(const std::string& script);
  std::string Read(const std::string& subject);  // what "show" answers

  static QORISpecObject_var Part();
  static QORISpecObject_var Make(const char* type, const char* name);  // below the part
  static std::string Children();                                       // names, in order

  static QORFrmEditor& Editor() { return *QORFrmEditor::GetCurrentEditor(); }

  std::ostringstream log;
  std::unique_ptr<qor::Driver> driver;
};

inline void Input(const std::function<void()>& work) { qor::Turn::Get().Input(work); }

// What a test writes down, as one text; reading it starts a new one.
struct Diary {
  void operator()(const std::string& entry) { text += (text.empty() ? "" : " ") + entry; }

  std::string Read() { return std::exchange(text, {}); }

  std::string text;
};

extern Diary diary;

// A dialog in memory: its buttons and the lines of a list tell themselves.
struct PanelOK : QORWindowNotification {
  QOR_CLASS(PanelOK, QORWindowNotification)
};

struct PanelCancel : QORWindowNotification {
  QOR_CLASS(PanelCancel, QORWindowNotification)
};

struct LineSelected : QORNotification {
  QOR_CLASS(LineSelected, QORNotification)

  LineSelected() : QORNotification(-1) {}
};

struct Panel : QORCommand {
  explicit Panel(QORCommand* father = nullptr, const char* name = "Panel") : QORCommand(father, name) { ++count; }

  ~Panel() override { --count; }

  void Present(int shown) override { visible = shown; }

  template <class N>
  void Press() {
    SendNotification(this, new N);
  }

  static int count;
  int visible = 0;
};

// Declares a header for a command class of the tests, once.
template <class Header = QORCommandHeader>
Header* Declare(const char* identifier, const char* commandClass, const char* argument = nullptr) {
  auto* known = dynamic_cast<Header*>(QORCommandHeader::GetHeaderFromList(identifier));
  if (known) return known;
  static std::vector<std::unique_ptr<QORString>> kept;
  void* text = argument ? kept.emplace_back(new QORString(argument)).get() : nullptr;
  return new Header(identifier, "commands_tests", commandClass, text, 1);
}
