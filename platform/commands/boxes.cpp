#include "commands/boxes.h"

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

int AskUser(QORCommand* box, const QORUnicodeString& text, const QORUnicodeString& title) {
  BlockingBox open;
  if (Host()) return Host()(box, text, title);
  ScriptedBoxes& boxes = GetScriptedBoxes();
  int answer = 1;
  boxes.shown.push_back(text);
  if (boxes.answers.empty()) {
    boxes.unexpected.push_back(text);
  } else {
    answer = boxes.answers.front();
    boxes.answers.pop_front();
  }
  if (boxes.log) boxes.log("box \"" + title.ToUtf8() + "\": " + text.ToUtf8() + " -> " + std::to_string(answer));
  return answer;
}
}  // namespace qor
