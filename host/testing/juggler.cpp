// Somebody who works on the same parts in several windows at random: a part, a linked copy of it, and an assembly that
// holds it twice, with a third part drawn on its face. He changes, deletes, takes back, updates, saves and looks in
// whatever window he likes, and closes it without saving. Meanwhile a program of his own changes lengths, which is no
// step that undo takes back. Every few steps a twin of the program looks at what there is:
// whoever says that he is up to date must be so, Update must be there for the others, and after it all must equal the
// same features built anew; what has no changes to save must be in the files. All that he does is printed as a
// scenario, which the program plays again; "juggler FILE" does so with the checks.
#include <fstream>
#include <sstream>

#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/boxes.h"
#include "commands/headers/QORCommandHeader.h"
#include "host/testing/RandomUser.h"
#include "host/testing/features_of.h"
#include "knowledge/QORICkeParm.h"
#include "system/errors.h"
#include "tree/QORNavigBox.h"

namespace {
constexpr int stepsBetweenChecks = 5;

struct Document {
  const char *name, *file;
};

constexpr Document parts[] = {{"A", "A.QORPart"}, {"B", "B.QORPart"}, {"C", "C.QORPart"}};  // sources first
constexpr Document assembly = {"F", "F.QORProduct"};

std::vector<QORISpecObject_var> FeaturesOf(const Document& document) {
  return FeaturesOf(GetDocumentFromStorageName(document.file));
}

QORISpecObject_var PartOf(const Document& document) {
  for (const QORISpecObject_var& feature : FeaturesOf(document))
    if (feature->GetType() == "MechanicalPart") return feature;
  return nullptr;
}

class Juggler : public RandomUser {
 private:
  void Work(int steps) override {
    for (int i = 1; i <= steps && !faults; ++i) {
      Step();
      if (i % stepsBetweenChecks == 0 || i == steps) Check(Below(2) ? checking : checkingAssembly);
    }
    if (!faults) Turn();
  }

  void Recall(const std::string& comment) override {
    if (comment == checking || comment == checkingAssembly) Check(comment);
    if (comment == turning) Turn();
    if (comment == forgetting) ForgetAnswer();
    if (comment.starts_with(intruding)) Intrude(comment);
  }

  // ---- what he does

  void Step() {
    ActAnyhow(*this, {{4, &Juggler::Go},
                      {5, &Juggler::Change},
                      {3, &Juggler::Make},
                      {2, &Juggler::Delete},
                      {2, &Juggler::MoveOn},
                      {2, &Juggler::Sketch},
                      {2, &Juggler::Constrain},
                      {1, &Juggler::Compute},
                      {1, &Juggler::LetProgramWork},
                      {4, &Juggler::Undo},
                      {2, &Juggler::Redo},
                      {2, &Juggler::Update},
                      {1, &Juggler::Save},
                      {1, &Juggler::KeepCopy},
                      {1, &Juggler::Close}});
  }

  // To a window, and in that of the assembly perhaps into one of its parts.
  void Go() {
    static const char* const places[] = {"F", "F\\A.1\\A", "F\\A.2\\A", "F\\C.1\\C"};
    if (Below(2)) return void(Do(std::string("open ") + Any(parts).file));
    Do(std::string("open ") + assembly.file);
    if (Below(3)) Do(std::string("doubleclick ") + Any(places));
  }

  // What he works in, as a path begins.
  std::string Active() {
    Quietly("show active");
    std::string path = log.str();
    return path.substr(0, path.find('\n'));
  }

  // By what they are called, as pads and pockets are of one type.
  static std::vector<std::string> Names(std::initializer_list<const char*> kinds,
                                        const std::vector<QORISpecObject_var>& features) {
    std::vector<std::string> names;
    for (const QORISpecObject_var& feature : features)
      for (const char* kind : kinds)
        if (std::string name = feature->GetName().ToUtf8();
            name.starts_with(std::string(kind) + ".") && name.find(' ') == name.npos)
          names.push_back(name);
    return names;
  }

  static std::vector<std::string> Names(std::initializer_list<const char*> kinds) {
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    QORBaseUnknown_var active = editor ? editor->GetUIActiveObject().GetLeafElement() : nullptr;
    return Names(kinds, FeaturesOf(QORDocument::Of(active)));
  }

  void Change() {
    auto names = Names({"Pad", "Pocket", "Fillet", "Chamfer"});
    if (names.empty()) return Go();
    std::string name = Any(names);
    const char* what = name.starts_with("Fillet")    ? " Radius "
                       : name.starts_with("Chamfer") ? " Length "
                                                     : " FirstLength ";
    Do("start Change \"" + name + what + std::to_string(1 + Below(name[0] == 'P' ? 30 : 8)) + '"');
  }

  void Make() {
    auto pads = Names({"Pad"});
    if (pads.empty() || !Below(3)) {
      std::string where = std::to_string(5 + Below(90)) + " " + std::to_string(5 + Below(50));
      if (!Do("start Sketch \"XY circle " + where + " 3\"")) return;
      std::string sketch = Names({"Sketch"}).back();
      Do("start " + std::string(Below(2) ? "Pad" : "Pocket") + " \"" + sketch + " " + std::to_string(5 + Below(20)) +
         '"');
      return;
    }
    static const char* const edges[] = {"r1/r2", "r2/r3", "r3/r4", "r4/r1"};
    std::string kind = Below(2) ? "Fillet" : "Chamfer";
    Do("start " + kind + " \"" + Any(pads) + ":" + Any(edges) + " " + std::to_string(1 + Below(6)) + '"');
  }

  bool Select(std::initializer_list<const char*> types) {
    auto names = Names(types);
    return !names.empty() && Do("select " + Active() + "\\PartBody\\" + Any(names));
  }

  void Delete() {
    if (Select({"Pad", "Pocket", "Fillet", "Chamfer"})) Do("start Delete");
    if (Quietly("show panel DeleteDlg_")) Do("press DeleteDlg_/OK");  // it tells what goes with it
  }

  void MoveOn() {
    if (Select({"Pad", "Pocket", "Fillet", "Chamfer"})) Do("start PrtSwapActive");
  }

  // Enters one, or leaves it.
  void Sketch() {
    std::string place = Active();
    if (std::size_t inside = place.find("\\PartBody"); inside != place.npos)
      return void(Do("doubleclick " + place.substr(0, inside)));
    auto shapes = Names({"Pad", "Pocket"}), sketches = Names({"Sketch"});
    if (!shapes.empty() && !sketches.empty())
      Do("doubleclick " + place + "\\PartBody\\" + Any(shapes) + "\\" + Any(sketches));
  }

  // Lengths and angles in a sketch, which he may leave open.
  void Constrain() {
    std::string place = Active();
    place = place.substr(0, place.find("\\PartBody"));
    auto shapes = Names({"Pad", "Pocket"}), sketches = Names({"Sketch"});
    if (shapes.empty() || sketches.empty()) return Go();
    std::string sketch = place + "\\PartBody\\" + Any(shapes) + "\\" + Any(sketches);
    if (!Do("doubleclick " + sketch)) return;
    Do("view top");
    auto lines = Names({"2DLine"});
    for (int i = 1 + Below(2); i > 0 && !lines.empty(); --i) {
      Do("select " + Any(lines) + (Below(2) ? " " + Any(lines) : ""));
      Do("start 2DConstraint");
      Do("click " + std::to_string(Below(100)) + " " + std::to_string(Below(60)) + " 0");
    }
    Do("select");
    const char* kind = Below(2) ? "\\Length." : "\\Angle.";
    if (Do("edit " + sketch + kind + std::to_string(1 + Below(3)))) {
      Do("set ConstraintEditor/Value " + std::to_string(20 + Below(80)));
      Do("press ConstraintEditor/OK");
      if (Quietly("show panel Error")) Do("press Error/OK");
    }
    if (Below(3)) Do("doubleclick " + place);
  }

  void Compute() {
    auto pads = Names({"Pad"});
    if (pads.size() < 2) return Make();
    Do("formula " + Active() + "\\PartBody\\" + pads.back() + " FirstLength \"`PartBody\\" + pads.front() +
       "\\FirstLength` / " + std::to_string(1 + Below(3)) + '"');
  }

  void LetProgramWork() {
    const Document& document = Any(parts);
    auto pads = Names({"Pad"}, FeaturesOf(document));
    if (pads.empty()) return;
    std::string comment = intruding + document.name + " " + Any(pads) + " " + std::to_string(1 + Below(30)) +
                          (Below(2) ? " updates" : "");
    std::cout << comment << std::endl;
    Intrude(comment);
  }

  void Intrude(const std::string& comment) {
    std::istringstream words(comment.substr(intruding.size()));
    std::string name, pad, updates;
    double length = 0;
    words >> name >> pad >> length >> updates;
    hasIntruded = true;
    for (const Document& document : parts) {
      if (document.name != name) continue;
      for (const QORISpecObject_var& feature : FeaturesOf(document))
        if (feature->GetName() == pad.c_str())
          Flush(qor::Guard([&] {
            QORICkeParm_var parameter = feature->GetAttribute("FirstLength")->GetSpecObject();
            if (!parameter->IsReadOnly()) parameter->PutReal(length / 1000);  // a formula would compute it anew
            if (!updates.empty()) PartOf(document)->Update(nullptr);
          }));
    }
  }

  void Undo() {
    for (int i = Below(3); i >= 0; --i) Do("undo");
  }

  void Redo() {
    for (int i = Below(3); i >= 0; --i) Do("redo");
  }

  void Update() {
    if (Below(2)) return void(Do("start UpdateHeader"));
    Do(std::string("open ") + assembly.file);
    Do(std::string("doubleclick ") + assembly.name);
    Do("start UpdateProduct");
  }

  void Save() { Do("start Save"); }

  // Of the assembly, and goes on with the one that is in the first file.
  void KeepCopy() {
    Do(std::string("open ") + assembly.file);
    Do("save Copy.QORProduct");
    Do("start Close");
    Do(std::string("open ") + assembly.file);
  }

  void Close() {
    const Document* all[] = {&parts[0], &parts[1], &parts[2], &assembly};
    std::string file = Any(all)->file;
    Do("open " + file);
    Do(std::string("answer 1 ") + (Below(2) ? "Save" : "Discard"));
    Do("start Close");
    ForgetAnswer();
    Do("open " + file);
  }

  // Perhaps nobody asked. Also when it is played again no later box may get it.
  void ForgetAnswer() {
    std::cout << forgetting << std::endl;
    qor::GetScriptedBoxes().answers.clear();
  }

  // ---- what the twin looks at

  // Whatever it does, here nothing changes.
  void Check(const std::string& comment) {
    std::cout << comment << std::endl;
    updatesAssembly = comment == checkingAssembly;
    LetTwin([this] { LookAround(); });
    LetTwin([this] { LookAtFiles(); });
  }

  void Turn() {
    std::cout << turning << std::endl;
    LetTwin([this] { GoThereAndBack(); });
  }

  std::string Read(const std::string& what) {
    bool done = Quietly("show " + what);
    return done ? log.str().substr(0, log.str().find('\n')) : "nothing";
  }

  std::string Picture(const Document& document) {
    Quietly(std::string("open ") + document.file);
    std::string place = std::string(" ") + document.name;
    return Read("volume" + place) + " in " + Read("box" + place);
  }

  static bool IsAvailable(const char* header) {
    QORCommandHeader* found = QORCommandHeader::GetHeaderFromList(header);
    return found && found->IsAvailable();
  }

  // What was discarded comes back from the files, and all that has no changes must be there.
  void LookAtFiles() {
    std::string shown[3];
    bool isSaved[3];
    for (int i = 0; i < 3; ++i) {
      shown[i] = Picture(parts[i]);
      isSaved[i] = !GetDocumentFromStorageName(parts[i].file)->IsChanged();
    }
    while (QORFrmEditor::GetCurrentEditor()) Quietly("close");
    for (int i = 0; i < 3; ++i)
      if (std::string stored = Picture(parts[i]); isSaved[i] && stored != shown[i])
        Complain(std::string(parts[i].name) + " has no changes and is\n  " + shown[i] + "\nbut in its file\n  " +
                 stored);
  }

  void CompareOffer(const std::string& name, const char* header, bool isUpToDate) {
    Quietly("idle");
    if (isUpToDate == IsAvailable(header))
      Complain(name + (isUpToDate ? " needs no update, but offers one" : " needs an update, but offers none"));
  }

  // Somebody may have taken back that it was placed there: then it is nothing to the assembly.
  bool IsPlaced(const char* component) { return Quietly(std::string("select F\\") + component); }

  void LookAround() {
    std::string before[3], updated[3];
    bool wasUpToDate[3];
    FinishAll();
    for (int i = 0; i < 3; ++i) {
      Quietly(std::string("open ") + parts[i].file);
      wasUpToDate[i] = PartOf(parts[i])->IsUpToDate(nullptr);
      CompareOffer(parts[i].name, "UpdateHeader", wasUpToDate[i]);
      before[i] = Picture(parts[i]);
    }
    Quietly(std::string("open ") + assembly.file);
    bool needsUpdate = (!wasUpToDate[0] && IsPlaced("A.1")) || (!wasUpToDate[2] && IsPlaced("C.1"));
    CompareOffer(assembly.name, "UpdateProduct", !needsUpdate);

    if (updatesAssembly) Quietly("start UpdateProduct");
    for (int i = 0; i < 3; ++i) {
      Quietly(std::string("open ") + parts[i].file);
      Quietly("start UpdateHeader");
      updated[i] = Picture(parts[i]);
    }
    for (int i = 0; i < 3; ++i) {
      for (const QORISpecObject_var& feature : FeaturesOf(parts[i])) feature->MarkForRebuild();
      Quietly(std::string("open ") + parts[i].file);
      Flush(qor::Guard([&] { PartOf(parts[i])->Update(nullptr); }));
      std::string anew = Picture(parts[i]), name = parts[i].name;
      if (anew != updated[i]) Complain(name + " is after an update\n  " + updated[i] + "\nand built anew\n  " + anew);
      if (wasUpToDate[i] && anew != before[i])
        Complain(name + " says that it is up to date with\n  " + before[i] + "\nand is built anew\n  " + anew);
    }
  }

  struct Sight {
    std::string text;
    std::vector<std::string> pictures;
  };

  // In all windows to the start and to the end, twice: it is the same at each, and as true as anywhere.
  void GoThereAndBack() {
    FinishAll();
    InAllWindows("repeat redo");
    Sight end = LookAtAll(), start;
    for (int round = 0; round < 2; ++round) {
      InAllWindows("repeat undo");
      Sight first = std::exchange(start, LookAtAll());
      if (round) Compare(first, start, "the second undo");
      InAllWindows("repeat redo");
      Compare(end, LookAtAll(), "redo");
    }
    LookAround();
  }

  // A command that waits shows what it was given, and whoever leaves a sketch updates its part.
  void FinishAll() {
    InAllWindows("escape");
    for (const Document& document : {parts[0], parts[1], parts[2], assembly}) {
      Quietly(std::string("open ") + document.file);
      Quietly(std::string("doubleclick ") + document.name);
    }
  }

  void InAllWindows(const std::string& line) {
    for (const Document& document : {parts[0], parts[1], parts[2], assembly}) {
      Quietly(std::string("open ") + document.file);
      Quietly(line);
    }
  }

  // Parts in an assembly are folded at first, and so are those that come back.
  static void OpenTree() {
    for (auto [node, level] : QORNavigBox::GetCurrentNavigBox()->GetController()->GetRows())
      if (!level) node->Dereference(-1);
  }

  Sight LookAtAll() {
    Sight all;
    for (const Document& document : parts) all.text += std::string(document.name) + " " + Picture(document) + "\n";
    for (const Document& document : {parts[0], parts[1], parts[2], assembly}) {
      Quietly(std::string("open ") + document.file);
      Quietly(std::string("doubleclick ") + document.name);  // the tree shows what he works in
      Quietly("select");
      OpenTree();
      Quietly("show tree");
      all.text += log.str();
      Quietly("view corner");
      Quietly("image seen.bmp");
      std::ostringstream picture;
      picture << std::ifstream("seen.bmp").rdbuf();
      all.pictures.push_back(picture.str());
    }
    return all;
  }

  void Compare(const Sight& before, const Sight& after, const std::string& what) {
    if (hasIntruded) return;
    std::istringstream olds(before.text), news(after.text);
    for (std::string was, is; std::getline(olds, was) && std::getline(news, is);)
      if (was != is) return Complain(what + " leads to\n  " + is + "\nin place of\n  " + was);
    constexpr int fewest = 100;  // bytes; where lines cross, either may be in front
    for (std::size_t i = 0; i < before.pictures.size(); ++i) {
      const std::string &was = before.pictures[i], &is = after.pictures[i];
      int differ = std::abs(int(was.size()) - int(is.size()));
      for (std::size_t at = 0; at < std::min(was.size(), is.size()); ++at) differ += was[at] != is[at];
      if (differ > fewest) Complain(what + " leads to another picture of " + "ABCF"[i]);
    }
  }

  inline static const std::string checking = "# checks", checkingAssembly = "# checks, the assembly first",
                                  turning = "# goes to the start and back", forgetting = "# needs no answer any more",
                                  intruding = "# a program changes ";
  bool updatesAssembly = false;
  bool hasIntruded = false;  // then some things need an update at the start and at the end
};
}  // namespace

int main(int count, char** arguments) { return Juggler().Run(count, arguments); }
