#include "commands/frame/boxes.h"

#include <algorithm>

namespace qor {
int BlockingBox::open = 0;

static BoxHost& Host() {
  static BoxHost host;
  return host;
}

void SetBoxHost(BoxHost host) { Host() = std::move(host); }

ScriptedBoxes& GetScriptedBoxes() {
  static ScriptedBoxes boxes;
  return boxes;
}

static bool Choose(BoxChoice* choice, const std::string& line) {
  if (line.empty()) return true;
  if (!choice) return false;
  if (choice->kind >= BoxChoice::FileToOpen) {
    choice->file = line;
    return true;
  }
  auto found = std::ranges::find(choice->lines, line);
  if (found == choice->lines.end()) return false;
  choice->chosen = int(found - choice->lines.begin());
  return true;
}

int AskUser(QORCommand* box, const QORUnicodeString& text, const QORUnicodeString& title, BoxChoice* choice) {
  BlockingBox open;
  if (Host()) return Host()(box, text, title, choice);
  ScriptedBoxes& boxes = GetScriptedBoxes();
  int answer = 1;
  boxes.shown.push_back(text);
  if (boxes.answers.empty()) {
    boxes.unexpected.push_back(text);
  } else {
    answer = boxes.answers.front().button;
    if (!Choose(choice, boxes.answers.front().line)) boxes.unexpected.push_back(text);  // it was meant for another
    boxes.answers.pop_front();
  }
  if (boxes.log) boxes.log("box \"" + title.ToUtf8() + "\": " + text.ToUtf8() + " -> " + std::to_string(answer));
  return answer;
}
}  // namespace qor
