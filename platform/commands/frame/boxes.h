#pragma once
// Boxes that stop everything until the user answers. Panels ask here; the host of a screen shows them, else the next
// answer of the script counts.
#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "commands/dialogs/QORCommand.h"

namespace qor {
// What a box offers below its text. For files the lines are patterns, such as "*.QORPart".
struct BoxChoice {
  enum Kind { Lines, Buttons, FileToOpen, FileToSave };

  std::vector<std::string> lines;
  int chosen = 0;  // from 0
  Kind kind = Lines;
  std::string file = {};  // what is proposed, then what the user named
};

// Answers 1 for OK and Yes, 2 for Cancel, No and closing. Most boxes offer no choice.
using BoxHost =
    std::function<int(QORCommand* box, const QORUnicodeString& text, const QORUnicodeString& title, BoxChoice*)>;
int AskUser(QORCommand* box, const QORUnicodeString& text, const QORUnicodeString& title, BoxChoice* = nullptr);
void SetBoxHost(BoxHost);  // entered by the library that shows real windows

struct ScriptedBoxes {
  struct Answer {
    int button = 1;
    std::string line = {};  // to choose, or the file; none leaves the choice as it is
  };

  std::deque<Answer> answers;                       // for the next boxes; without one the answer is 1
  std::vector<QORUnicodeString> shown, unexpected;  // texts of all boxes, and of those without an answer
  std::function<void(const std::string&)> log;
};

ScriptedBoxes& GetScriptedBoxes();

// While it lives, input serves the box only: nothing starts and nothing is destroyed.
class BlockingBox {
 public:
  BlockingBox() { ++open; }

  ~BlockingBox() { --open; }

  BlockingBox(const BlockingBox&) = delete;

  static bool IsOpen() { return open > 0; }

 private:
  static int open;
};
}  // namespace qor
