// Somebody who does whatever the program lets him do, at random: starts commands, clicks in picture and tree, types,
// answers, takes back, changes documents, saves and opens. Whatever he does, nothing may crash, hang or leak; a command
// that he gives up leaves the document as it was, undo and redo lead back to the same, and a file holds what was saved.
// All that he does is printed as a scenario, which the program plays again; "wanderer FILE" does so with the checks.

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/boxes.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "host/testing/RandomUser.h"
#include "host/testing/description.h"
#include "host/testing/screen.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgPushItem.h"
#include "panels/QORDlgStateButton.h"
#include "tree/QORNavigBox.h"

namespace {
// ---- the document at work

std::string DocumentName() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? std::filesystem::path(editor->GetDocument()->GetStorageName().ToUtf8()).filename().string() : "";
}

// What is new has no file yet, but a name of its own.
std::string DocumentTitle() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? editor->GetDocument()->GetDisplayName().ToUtf8() : "";
}

// Whoever leaves a sketch changes it: it is solved, and work goes on behind the shape.
bool IsInSketch() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORISpecObject_var object = QORBaseUnknown_var(editor ? editor->GetUIActiveObject().GetLeafElement() : nullptr);
  return object && object->GetType() == "Sketch";
}

class Wanderer : public RandomUser {
 public:
  Wanderer() { driver.BeStrict(); }

 private:
  void Work(int steps) override {
    while (steps-- > 0) Step();
  }

  void Recall(const std::string& comment) override {
    if (comment == remembering)
      Remember();
    else if (comment.starts_with(comparing))
      Compare(comment.substr(comparing.size()));
  }

  void Step() {
    ActAnyhow(*this, {{6, &Wanderer::Start},
                      {8, &Wanderer::Click},
                      {12, &Wanderer::UseWidget},
                      {4, &Wanderer::EndDialog},
                      {2, &Wanderer::Escape},
                      {2, &Wanderer::GiveUp},
                      {4, &Wanderer::DoTask},
                      {2, &Wanderer::Drag},
                      {3, &Wanderer::UndoAndRedo},
                      {2, &Wanderer::Undo},
                      {1, &Wanderer::OpenMenu},
                      {1, &Wanderer::Other},
                      {1, &Wanderer::SaveAndOpen}});
  }

  // What the program refuses is no fault; what people must not see is one.
  bool Do(const std::string& line) override {
    std::cout << line << std::endl;
    if (QORNavigBox* tree = QORNavigBox::GetCurrentNavigBox()) tree->Update();  // he sees what it shows by now
    if (line.starts_with("save ")) driver.Play(*std::make_unique<std::istringstream>(""), "");  // despite failed lines
    bool done = Quietly(line);
    for (const char* fault : {"the bare name", "has no icon", "is damaged"})
      if (log.str().find(fault) != std::string::npos) Complain(log.str());
    return done;
  }

  void Remember() {
    std::cout << remembering << std::endl;
    remembered = DocumentTitle();
    before = DescribeDocument();
  }

  void Compare(const std::string& what) {
    if (remembered != DocumentTitle()) return;
    std::cout << comparing << what << std::endl;
    std::string after = DescribeDocument();
    if (after != before) Complain(what + "\n" + Difference(before, after));
  }

  // ---- what he does

  std::string AnyHeader() {
    std::vector<std::string> headers;
    for (QORCommandHeader* header : QORCommandHeader::GetHeaderList())
      if (header->IsAvailable() && header->GetIdentifier() != "Quit")
        headers.push_back(header->GetIdentifier().Characters());
    return headers.empty() ? "Open" : Quoted(Any(headers));
  }

  void Start() {
    if (!Below(3)) Do("answer " + std::to_string(1 + Below(2)));
    Do("start " + AnyHeader());
  }

  void Click() {
    static const char* const ways[] = {"click ", "click ", "click ", "click ", "hover ", "doubleclick "};
    static const char* const keys[] = {"", "", "", " with ctrl", " with shift"};
    std::string object = AnyObject();
    if (object.empty() || Below(2)) object = AnyPlace();
    Do(Any(ways) + object + Any(keys));
  }

  // Most commands come to something only with what they ask for.
  void DoTask() {
    if (!IsIdle()) return EndDialog();
    for (int i = Below(3); i >= 0; --i) Do("click " + AnyObject() + (i ? " with ctrl" : ""));
    Do("start " + AnyHeader());
    for (int i = Below(4); i > 0; --i) Below(2) ? Click() : UseWidget();
    for (QORDialog* button : ShownWidgets<QORDlgWindowButton>())
      if (button->GetName() == "OK") return void(Do("press " + Quoted(PathOf(*button))));
  }

  void Drag() { Do("drag " + AnyPlace() + " to " + AnyPlace() + (Below(3) ? "" : " in 4")); }

  std::string AnyPlace() {
    return "middle " + std::to_string(Below(400) - 200) + " " + std::to_string(Below(300) - 150);
  }

  // A node of the tree. Labels with quotes cannot be told.
  std::string AnyObject() {
    QORNavigBox* tree = QORNavigBox::GetCurrentNavigBox();
    if (!tree) return "";
    std::vector<std::string> labels;
    for (auto [node, level] : tree->GetController()->GetRows())
      if (std::string label = LabelOf(*node); label.find('"') == label.npos) labels.push_back(label);
    return labels.empty() ? "" : Quoted(Any(labels)) + " of " + Quoted(PathOf(*tree));
  }

  // Of dialogs only: what else there is takes the mouse.
  void UseWidget() {
    static const char* const texts[] = {"12", "0", "-3", "7.5mm", "30deg", "1e12", "", "Pad.1", "Some name", "ä ß €"};
    std::vector<QORDialog*> widgets;
    for (QORDialog* widget : ShownWidgets<QORDialog>())
      if (widget->GetWidgets().empty() && IsInDialog(*widget)) widgets.push_back(widget);
    if (widgets.empty()) return Below(2) ? Start() : Click();
    QORDialog& widget = *Any(widgets);
    std::string path = Quoted(PathOf(widget));
    std::size_t lines = widget.GetChoices().size();
    if (lines && Below(5))
      Do("line " + path + " " + std::to_string(Below(lines)));
    else if (dynamic_cast<QORDlgStateButton*>(&widget))
      Do("check " + path + (Below(2) ? " 1" : " 0"));
    else if (lines || dynamic_cast<QORDlgPushButton*>(&widget) || dynamic_cast<QORDlgPushItem*>(&widget))
      Do("press " + path);
    else
      Do("set " + path + " " + Quoted(Any(texts)));
  }

  static bool IsInDialog(const QORDialog& widget) {
    for (const QORDialog* above = &widget; above; above = above->GetParent())
      if (dynamic_cast<const QORDlgDialog*>(above)) return true;
    return false;
  }

  void EndDialog() {
    auto buttons = ShownWidgets<QORDlgWindowButton>();
    if (!buttons.empty()) Do("press " + Quoted(PathOf(*Any(buttons))));
  }

  void Escape() { Do("escape"); }

  // What he sees after a start is only a proposal; except for the walk through the features, which ends where it is.
  void GiveUp() {
    if (!IsIdle() || IsInSketch()) return Escape();
    Remember();
    std::string header = AnyHeader();
    if (!Do("start " + header) || IsIdle()) return;
    for (int i = 0; i < 5 && !IsIdle(); ++i) Do("escape");
    if (IsIdle() && header != Quoted("SetCurrentFeature")) Compare("giving up " + header + " changes");
  }

  void Undo() { Do(Below(3) ? "undo" : "redo"); }

  void UndoAndRedo() {
    if (!IsIdle()) return Undo();
    Remember();
    int done = 0;
    for (int steps = 1 + Below(4); done < steps && Do("undo");) ++done;
    for (int i = 0; i < done; ++i)
      if (!Do("redo")) return Complain("what was undone cannot be redone: " + log.str());
    Compare("undo and redo change");
  }

  void OpenMenu() {
    std::string object = AnyObject();
    if (!Do("menu " + object)) return;
    log.str("");
    driver.Do("show menu");
    std::vector<std::string> items;
    std::string text = log.str();
    for (std::size_t at = 0; at < text.size();) {
      std::size_t end = std::min(text.find(" | ", at), text.find('\n', at));
      items.push_back(text.substr(at, end - at));
      at = std::min(end, text.size() - 1) + (text[end] == ' ' ? 3 : 1);
    }
    if (!items.empty() && items[0] != "") Do("choose " + Quoted(Any(items)));
  }

  void Other() {
    static const char* const lines[] = {"idle",     "wait 500",           "view corner",         "view front",
                                        "view top", "zoom 1.5",           "open Block.QORPart",  "open Pair.QORProduct",
                                        "select",   "open Cover.QORPart", "open Pair.QORProduct"};
    Do(Any(lines));
  }

  void SaveAndOpen() {
    std::string file = DocumentName();
    if (file.empty() || !IsIdle()) return Other();
    if (!Do("save " + Quoted(file))) return;
    Remember();
    const std::string place = QORFrmEditor::GetCurrentEditor()->GetDocument()->GetPlace();
    const bool wasInSketch = IsInSketch();
    Do("close");
    const bool isRead = !QORDocument::FindOpen(place);  // else an assembly shows it, and he only comes back
    if (!Do("open " + Quoted(file))) return Complain("what was saved does not open: " + log.str());
    if (isRead || !wasInSketch) Compare(reopening);
  }

  inline static const std::string remembering = "# remembers",
                                  comparing = "# compares: ", reopening = "saving and opening change";
  std::string remembered, before;  // which document, and what it held
};
}  // namespace

int main(int count, char** arguments) { return Wanderer().Run(count, arguments); }
