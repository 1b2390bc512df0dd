// Somebody who tries whatever is offered: for every kind of object in a part and an assembly, each command that is
// available. He starts it and gives it up by Escape, and starts it and says OK at once. What he gave up has changed
// nothing, nobody sees an internal error, and undo leads back to the same. Each try is made by a twin of the program,
// so that all begin alike. What he does is printed as a scenario: that of a fault, behind the beginning, shows it
// again.
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <set>

#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/boxes.h"
#include "host/testing/RandomUser.h"
#include "host/testing/description.h"
#include "host/testing/screen.h"
#include "tree/QORNavigBox.h"

namespace {
struct Place {
  std::string file, work, part;
};

const Place places[] = {{"Rig.QORPart", "Rig", "Rig"},
                        {"Rig.QORPart", "Rig\\PartBody\\Pad.1\\Sketch.1", "Rig"},
                        {"Set.QORProduct", "Set", "Set\\Rig.1\\Rig"},
                        {"Set.QORProduct", "Set\\Rig.1\\Rig", "Set\\Rig.1\\Rig"}};

// They open or close documents, write files, turn steps themselves, or walk through the features and end where they
// are.
const std::set<std::string> left = {
    "Quit", "New", "Open", "Close", "Undo", "Redo", "Save", "SaveAs", "SetCurrentFeature"};

class Taster : public RandomUser {
 public:
  Taster() {
    qor::SetBoxHost([this](QORCommand*, const QORUnicodeString& text, const QORUnicodeString& title, qor::BoxChoice*) {
      Read(title.ToUtf8() + ": " + text.ToUtf8());
      return answer;
    });
  }

 private:
  struct Offer {
    Place place;
    std::string pick, header;
  };

  void Work(int steps) override {
    std::vector<Offer> offers = ListOffers();
    for (; steps > 0 && !offers.empty(); --steps) {
      std::swap(offers[std::size_t(Below(offers.size()))], offers.back());
      Try(offers.back());
      offers.pop_back();
    }
  }

  void Recall(const std::string& comment) override {
    if (comment == lookingAt) Look();
    if (comment.starts_with(comparing)) Compare(comment.substr(comparing.size()));
    if (comment.starts_with(goingTo)) GoTo(comment.substr(goingTo.size()));
    if (comment == refusing) answer = 2;
    if (comment == agreeing) answer = 1;
  }

  // ---- what is offered

  std::vector<Offer> ListOffers() {
    std::vector<Offer> offers;
    for (const Place& place : places) {
      Quietly("open " + place.file);
      GoTo(place.work);
      for (const std::string& pick : ListPicks()) {
        Quietly(pick);
        Quietly("idle");
        for (QORCommandHeader* header : QORCommandHeader::GetHeaderList())
          if (std::string name = header->GetIdentifier().Characters(); header->IsAvailable() && !left.contains(name))
            offers.push_back({place, pick, name});
      }
    }
    return offers;
  }

  // Of one object of each kind, by its icon in the tree; in a sketch by its type.
  std::vector<std::string> ListPicks() {
    std::map<std::string, std::string> picks;
    QORNavigBox& tree = *QORNavigBox::GetCurrentNavigBox();
    std::vector<features::Ref<QORGraphNode>> opened;
    for (bool goesOn = true; goesOn;) {
      goesOn = false;
      for (auto [node, level] : tree.GetController()->GetRows()) {
        if (!node->IsClosed()) continue;
        tree.UserExpand(*node, 1);
        opened.push_back(node);
        goesOn = true;
      }
    }
    for (auto [node, level] : tree.GetController()->GetRows()) {
      Quietly("click " + Quoted(LabelOf(*node)) + " of " + Quoted(PathOf(tree)));
      Quietly("show selection");
      std::string selected = log.str().substr(0, log.str().find('\n'));
      if (!selected.empty() && Quietly("select " + Quoted(selected)))
        picks.try_emplace(node->GetPixmap().ToUtf8(), "select " + Quoted(selected));
    }
    for (const auto& node : opened) tree.UserExpand(*node, 0);  // what vanishes comes back closed
    for (const QORISpecObject_var& feature : FeaturesOf(QORFrmEditor::GetCurrentEditor()->GetDocument()))
      if (std::string pick = "select " + Quoted(feature->GetDisplayName().ToUtf8());
          feature->GetType().ToUtf8().starts_with("2D") && Quietly(pick))
        picks.try_emplace(feature->GetType().ToUtf8(), pick);
    std::vector<std::string> all;
    for (const auto& [kind, pick] : picks) all.push_back(pick);
    return all;
  }

  // ---- what he does with it

  void Try(const Offer& offer) {
    std::cout.flush();
    const pid_t twin = fork();
    if (!twin) {
      Begin(offer);
      GiveUp(offer.header);
      Do(offer.pick);
      SayYes(offer.header);
      std::cout.flush();
      _exit(faults ? 1 : 0);
    }
    int result = 1;
    waitpid(twin, &result, 0);
    if (WIFSIGNALED(result)) Complain("the twin ends by signal " + std::to_string(WTERMSIG(result)));
    if (result) ++faults;
  }

  void Begin(const Offer& offer) {
    Do("open " + offer.place.file);
    GoTo(offer.place.work);
    Look();
    Do(offer.pick);
  }

  bool Do(const std::string& line) override {
    const bool isDone = RandomUser::Do(line);
    for (const QORDlgDialog* dialog : QORDlgDialog::GetShownDialogs()) Read(dialog->GetTitle().ToUtf8());
    Read(QORApplicationFrame::GetFrame()->GetMessage().ToUtf8());
    return isDone;
  }

  void Read(const std::string& text) {
    if (text.find("nternal error") != text.npos || text.find("nternal Error") != text.npos) Complain(text);
  }

  // One that ends at once has done its work: the next one looks at it.
  void GiveUp(const std::string& header) {
    std::cout << refusing << std::endl;
    answer = 2;
    Do("start " + Quoted(header));
    if (IsIdle()) return TakeBack(header);
    Leave();
    if (!IsIdle()) Complain("Escape does not leave " + header);
    Compare("giving up " + header + " changes");
  }

  // In memory, Escape does not reach panels: there it is their button.
  void Leave() {
    for (int i = 0; i < 5 && !IsIdle(); ++i) {
      Do("escape");
      Press({"Cancel", "Close"});
    }
  }

  void Press(const std::set<std::string>& names) {
    for (QORDialog* button : ShownWidgets<QORDlgWindowButton>())
      if (names.contains(button->GetName().Characters())) return void(Do("press " + Quoted(PathOf(*button))));
  }

  void SayYes(const std::string& header) {
    std::cout << agreeing << std::endl;
    answer = 1;
    Do("start " + Quoted(header));
    Press({"OK"});
    Leave();
    TakeBack(header);
  }

  void TakeBack(const std::string& header) {
    ComeBack();
    if (DescribeAll() == before) return;
    Do("undo");
    Compare("undo of " + header + " does not lead back");
  }

  // ---- what he sees

  void Look() {
    std::cout << lookingAt << std::endl;
    before = DescribeAll();
    tree = ReadTree();
  }

  void GoTo(const std::string& object) {
    std::cout << goingTo << object << std::endl;
    work = object;
    ComeBack();
  }

  // Some commands lead elsewhere, which changes nothing.
  void ComeBack() {
    Quietly("activate " + work);
    Quietly("select");
  }

  // And the volume of the part, as nothing else tells what the shapes have come to.
  std::string ReadTree() {
    ComeBack();
    Quietly("show tree");
    std::string text = log.str();
    const auto place = std::ranges::find(places, work, &Place::work);
    if (place != std::end(places) && Quietly("show volume " + place->part)) text += log.str();
    return text;
  }

  void Compare(const std::string& what) {
    std::cout << comparing << what << std::endl;
    ComeBack();
    if (const std::string after = DescribeAll(); after != before)
      return Complain(what + "\n" + Difference(before, after));
    if (const std::string now = ReadTree(); now != tree) Complain(what + "\n" + Difference(tree, now));
  }

  inline static const std::string lookingAt = "# looks", comparing = "# compares: ", refusing = "# refuses",
                                  agreeing = "# agrees", goingTo = "# works in ";
  std::string work, before, tree;  // where he is, and what there was
  int answer = 1;
};
}  // namespace

int main(int count, char** arguments) { return Taster().Run(count, arguments); }
