// What people do to parts, in random order: whatever they do, the part is what its features say. Each part has a seed
// that tells all that happens to it. RANDOM_EDITS is the number of edits of a long run, FIRST_PART the seed of the
// first part: a run of one edit repeats the part whose seed a failure names.
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <cstdlib>
#include <iostream>
#include <map>
#include <memory>
#include <numeric>
#include <random>
#include <set>
#include <sstream>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepCheck.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/LifeCycleObject.h"
#include "features/QORIDescendants.h"
#include "features/QORIProperty.h"
#include "features/QORIStructureAnalyse.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "geometry/QORCircle.h"
#include "geometry/kernel/patience.h"
#include "knowledge/outside/sketch_codes.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportSelect.h"
#include "neighbours/testing/Workpiece.h"

namespace {
using Feature = QORISpecObject_var;

// What people see of a part: the shapes of its bodies, and numbers that no wrong solid has by accident.
struct Look {
  std::string shapes, errors;
  std::vector<double> sizes;

  bool operator==(const Look& other) const {
    auto same = [](double a, double b) { return std::abs(a - b) <= 1e-6 * (1 + std::abs(a)); };
    return shapes == other.shapes && errors == other.errors && std::ranges::equal(sizes, other.sizes, same);
  }

  friend std::ostream& operator<<(std::ostream& out, const Look& look) {
    out << look.shapes << look.errors;
    for (double size : look.sizes) out << " " << size;
    return out;
  }
};

using Places = std::set<std::string>;

class EditedPart : public Workpiece {
 public:
  explicit EditedPart(int seed) : hasMovingSketches(seed % 2 == 0), random(seed) {
    Shape("Pad", Rectangle(0, 0, 100, 60), 20);
    Workpiece::Update();
    now = See();
  }

  void Edit();

  std::string Trail() const { return trail.str(); }

 protected:
  // After each change, with the error of the update that followed.
  virtual void Check(const std::string& error);

  // After undo, redo and loading.
  virtual void Restart() {}

  // All that must come back from a file.
  virtual std::string Describe() const {
    std::ostringstream text;
    text << now;
    return text.str();
  }

  virtual void Resize();

  bool isReordered = false;      // since the last update that succeeded: round shapes may meet elsewhere then
  const bool hasMovingSketches;  // on faces: nobody can foresee where their edges end once sizes change

 private:
  void TestBody() override {}

  // --- Chance ---
 protected:
  int Below(int end) { return int(random() % end); }

  template <class List>
  auto OneOf(const List& list) {
    return *(list.begin() + Below(int(list.end() - list.begin())));
  }

  std::ostringstream trail;

 private:
  // --- The part ---

  QORListValQORISpecObject_var Bodies() const { return qor::ChildrenOf(part, "QORIMechanicalTool"); }

  QORListValQORISpecObject_var Shapes() const {
    QORListValQORISpecObject_var shapes;
    for (const Feature& body : Bodies()) QORIDescendants_var(body)->GetDirectChildren("QORIShapeFeatureBody", shapes);
    return shapes;
  }

  QORBody_var ResultOf(const Feature& body) const {
    QORIGeometricalElement_var result = body->GetAttribute("ResultOUT")->GetSpecObject();
    return result ? result->GetBodyResult() : nullptr;
  }

  Look See() const;
  void ExpectSound() const;
  void ExpectRelatives() const;
  void ExpectReferences();
  void ExpectSameWhenRebuilt(const std::string& error);

  // --- Edits ---

  std::string UpdateAll() {
    return TextOfError<QORMfErrUpdate>([&] { part->Update(nullptr); });
  }

  void Change();
  void Draw();
  void DrawBefore();
  void DrawOnAFace();
  void Turn();
  QORIFeaturize_var Pick(const QORCell_var& cell) const;
  void DressAnEdge();
  void Combine();
  void Reorder();
  void Switch();
  void Delete();
  void Undo();
  void Redo();
  void SaveAndLoad();
  std::string TellHowItGoesOn();

  struct Step {
    int number;
    Look before, after;
  };

  std::mt19937 random;
  Look now;
  std::vector<Step> done, undone;
  std::map<std::string, Places> everAt;  // where edges have been, by the shape that dresses them and their first place
};

Look EditedPart::See() const {
  Look look;
  auto addError = [&](const Feature& feature) {
    if (std::string error = ErrorOn(feature); !error.empty())
      look.errors += "\n  " + feature->GetName().ToUtf8() + ": " + error;
  };
  addError(part);
  for (const Feature& shape : Shapes()) addError(shape);
  for (const Feature& body : Bodies()) {
    addError(body);
    look.shapes += body->GetName().ToUtf8() + ": ";
    QORIShapeFeatureBody_var member = QORIMechanicalTool_var(body)->GetFirstShapeFeature();
    for (; member; member = member->GetNextShape())
      look.shapes += Feature(member)->GetName().ToUtf8() + (Feature(member)->IsInactive() ? "(off) " : " ");
    QORBody_var solid = ResultOf(body);
    if (!solid) continue;
    QORMassProperties3D properties(solid);
    for (double size : {properties.volume(), properties.wetArea(), double(solid->cells(2).Size())})
      look.sizes.push_back(size);
  }
  look.shapes += part->IsUpToDate(nullptr) ? "" : "(not up to date)";
  return look;
}

void EditedPart::ExpectSound() const {
  EXPECT_EQ(QORMfBRepCheck::CheckContainer(QORIContainer_var(model.container), CheckMode::Names, ""), CheckOK);
  for (const Feature& body : Bodies()) {
    bool hasShapes(QORIMechanicalTool_var(body)->GetFirstShapeFeature());
    QORBody_var solid = ResultOf(body);
    EXPECT_TRUE(solid || !hasShapes || !(body == Face()->GetMainTool())) << body->GetName().ToUtf8() << " has no solid";
    EXPECT_EQ(solid ? solid->check() : 0, 0) << body->GetName().ToUtf8();
  }
}

// Parents and children tell the same from both ends. What is switched off has no say in it.
void EditedPart::ExpectRelatives() const {
  if (std::ranges::any_of(Shapes(), [](const Feature& shape) { return shape->IsInactive(); })) return;
  std::set<std::string> fromChildren, fromParents;
  for (const Feature& feature : qor::DescendantsOf(part, "QORIMfPublicFeature")) {
    QORListValQORBaseUnknown_var parents, children;
    QORIStructureAnalyse_var structure = feature;
    structure->AnalyseParents("QORISpecObject", parents);
    structure->AnalyseChildren("QORISpecObject", children);
    auto pair = [](const Feature& parent, const Feature& child) {
      return (parent->GetName() + " > " + child->GetName()).ToUtf8();
    };
    for (const QORBaseUnknown_var& parent : parents) fromChildren.insert(pair(parent, feature));
    for (const QORBaseUnknown_var& child : children) fromParents.insert(pair(feature, child));
  }
  EXPECT_EQ(fromChildren, fromParents);
}

// --- References ---

constexpr int MaxSize = 4;  // of chamfers and fillets

// Where an edge lies seen from above, and whether it is one of the bottom: sketches stay where they are drawn.
struct EdgePlace {
  double low[3], high[3];

  explicit EdgePlace(const QORCell_var& edge) {
    edge->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
  }

  explicit EdgePlace(const std::string& text) {
    std::istringstream in(text);
    for (int i : {0, 1, 2}) in >> low[i] >> high[i];
  }

  void Include(const EdgePlace& other) {
    for (int i : {0, 1, 2}) {
      low[i] = std::min(low[i], other.low[i]);
      high[i] = std::max(high[i], other.high[i]);
    }
  }

  std::string Text() const {
    std::ostringstream out;
    for (int i : {0, 1, 2}) out << low[i] << " " << high[i] << " ";
    return out.str();
  }

  // A piece may have grown, shrunk or merged: what it has become still lies over it. Edges that a chamfer or a fillet
  // made move when its size changes.
  bool Meets(const EdgePlace& other) const {
    bool bottom = high[2] < 1e-3, otherBottom = other.high[2] < 1e-3;
    return bottom == otherBottom && MeetsAlong(other, 2);
  }

  bool MeetsAlong(const EdgePlace& other, int directions) const {
    for (int i = 0; i < directions; ++i) {
      double common = std::min(high[i], other.high[i]) - std::max(low[i], other.low[i]);
      double shorter = std::min(high[i] - low[i], other.high[i] - other.low[i]);
      if (common < (shorter > MaxSize ? 1e-3 : -1.5 * MaxSize)) return false;  // two of them meet aslant
    }
    return true;
  }
};

bool AreOnOneCircle(const QORCell_var& edge, const QORCell_var& other) {
  QORCircle_var one = edge->geometry(), two = other->geometry();
  return one && two && std::abs(one->radius() - two->radius()) < 1e-3 &&
         one->plane().GetOrigin().DistanceTo(two->plane().GetOrigin()) < 1e-3;
}

constexpr const char* PlaceProperty = "PlaceOfEdge";

void EditedPart::ExpectReferences() {
  for (const Feature& shape : Shapes()) {
    QORIProperty_var properties = shape;
    if (hasMovingSketches || !properties->is_property_defined(PlaceProperty) || shape->IsInactive()) continue;
    const std::string first = properties->get_property_value(PlaceProperty).GetText().ToUtf8();
    // Once what parted it from others is gone, it has all their places, and stays there when they are parted again.
    Places& ever = everAt[shape->GetName().ToUtf8() + " " + first];
    ever.insert(first);
    Places now;
    QORIMfBRep_var edge = shape->GetAttribute("Edges")->GetSpecObject(1);
    for (QORCell* owned : edge->ListCells(shape->GetAttribute("ResultIN")->GetSpecObject())) {
      EdgePlace found(qor::Take(owned));
      EXPECT_TRUE(std::ranges::any_of(ever, [&](auto& place) { return EdgePlace(place).Meets(found); }))
          << shape->GetName().ToUtf8() << " jumped from " << first << "to " << found.Text();
      now.insert(found.Text());
    }
    ever.merge(now);
  }
}

// --- Edits ---

QORIFeaturize_var EditedPart::Pick(const QORCell_var& cell) const {
  return QORMfBRepUtils::GetBRepAccess(cell, QORMfBRepUtils::GetScope(Face()->GetMainToolResult()),
                                       QORMfTopoServices::GetBRepAccessElementType(cell, Face()->GetMainToolBody()));
}

void EditedPart::DrawOnAFace() {
  QORBody_var solid = Face()->GetMainToolBody();
  if (!solid) return;
  QORCellTable faces = solid->cells(2);
  int number = Below(faces.Size());
  double x = Below(10), y = Below(10), radius = 2 + Below(8), height = 5 * (1 + Below(3));
  bool isPad = Below(2);
  trail << (isPad ? "Pad " : "Pocket ") << height << " on face " << number << " at " << x << " " << y << ", " << radius;
  Feature support = Pick(faces.begin()[number])->FeaturizeR();
  if (!support) return;
  Feature sketch = neighbours::MakeSketch(part, support);
  QORI2DWFFactory_var(sketch)->CreateCircle({x, y}, radius);
  isPad ? Shape("Pad", sketch, height) : Shape("Pocket", sketch, 0, height);
}

void EditedPart::Turn() {
  double x = 5 * Below(20), y = 5 * Below(12), width = 5 * (1 + Below(4)), depth = 5 * (1 + Below(4));
  trail << "Revolution at " << x << " " << y << ", " << width << " x " << depth;
  Feature sketch = Rectangle(x, y, x + width, y + depth),
          axis = QORI2DWFFactory_var(sketch)->CreateLine({x - 5, 0}, {x - 5, 10});
  axis->GetAttribute("ElementType")->SetInteger(EltType_AXIS);
  axis->GetAttribute("Construction")->SetInteger(1);
  neighbours::SetParameter(neighbours::MakeSwept("Revolution", sketch), "FirstAngle", 1 + Below(6));
}

void EditedPart::Draw() {
  if (hasMovingSketches && !Below(3)) return Below(3) ? DrawOnAFace() : Turn();
  double x = 5 * Below(20), y = 5 * Below(12), width = 5 * (1 + Below(10)), depth = 5 * (1 + Below(8));
  Feature sketch = Below(3) ? Rectangle(x, y, x + width, y + depth) : Circle(x, y, width / 2);
  const char* startUp = Below(2) ? "Pad" : "Pocket";
  double height = 5 * (1 + Below(6));
  trail << startUp << " " << height << " at " << x << " " << y << ", " << width << " x " << depth;
  Shape(startUp, sketch, height);
}

// What comes later stands on edges and faces that are parted now.
void EditedPart::DrawBefore() {
  Feature shape = OneOf(Shapes());
  trail << "behind " << shape->GetName().ToUtf8() << ": ";
  QORIPrtManagement_var(part)->SetCurrentFeature(shape);
  Draw();
}

void EditedPart::DressAnEdge() {
  const char* startUp = Below(2) ? "Chamfer" : "Fillet";
  double size = 1 + Below(MaxSize);
  QORBody_var solid = Face()->GetMainToolBody();
  if (!solid) return;
  QORCellTable edges = solid->cells(1);
  QORCell_var edge = edges.begin()[Below(edges.Size())];
  EdgePlace place(edge);
  trail << startUp << " " << size << " on " << place.Text();
  Feature selection = Pick(edge)->FeaturizeR();
  EXPECT_TRUE(selection || !part->IsUpToDate(nullptr)) << "no selection on " << place.Text();
  if (!selection) return;  // of a solid whose makers have gone on without it
  Feature shape = neighbours::MakeDressUp(part, startUp, {selection});
  neighbours::SetParameter(shape, startUp == std::string("Fillet") ? "Radius" : "Length", size);
  // Where only the seam of a round face divides a rim, the shape goes on behind it.
  for (QORCell* owned : QORIMfBRep_var(selection)->ListCells(shape->GetAttribute("ResultIN")->GetSpecObject()))
    if (QORCell_var other = qor::Take(owned); AreOnOneCircle(edge, other)) place.Include(EdgePlace(other));
  QORIProperty_var(shape)->define_property(PlaceProperty, place.Text().c_str());
}

void EditedPart::Combine() {
  const char* operation = Below(2) ? "Add" : "Remove";
  trail << "a body to " << operation << ": ";
  Feature main = Face()->GetMainTool(), other = QORIMechanicalRootFactory_var(model.container)->CreateTool("");
  Draw();
  QORIPrtManagement_var(part)->SetCurrentFeature(main);
  neighbours::MakeCombination(other, operation);
}

void EditedPart::Resize() {
  Feature shape = OneOf(Shapes());
  for (const char* name : {"FirstLength", "Length", "Radius"}) {
    QORISpecAttribute_var size = shape->GetAttribute(name);
    if (!size || !size->TestValue()) continue;
    double value = name == std::string("FirstLength") ? 5 * (1 + Below(6)) : 1 + Below(MaxSize);
    trail << shape->GetName().ToUtf8() << " " << name << " " << value;
    return neighbours::SetParameter(shape, name, value);
  }
}

void EditedPart::Reorder() {
  Feature shape = OneOf(Shapes()), destination = Below(4) ? OneOf(Shapes()) : OneOf(Bodies());
  trail << shape->GetName().ToUtf8() << " behind " << destination->GetName().ToUtf8();
  isReordered = true;
  QORIPrtProceduralView_var(shape)->Reorder(destination);
}

void EditedPart::Switch() {
  Feature shape = OneOf(Shapes());
  QORIMechanicalProperties_var activity = shape;
  if (!activity) return;
  trail << shape->GetName().ToUtf8() << (activity->IsInactive() ? " on" : " off");
  activity->IsInactive() ? activity->Activate() : activity->InActivate();
}

void EditedPart::Delete() {
  Feature shape = OneOf(Shapes());
  trail << "delete " << shape->GetName().ToUtf8();
  LifeCycleObject_var(shape)->remove(0);
}

// One step of the user: a refused one leaves no trace.
void EditedPart::Change() {
  static constexpr void (EditedPart::*edits[])() = {
      &EditedPart::Draw,   &EditedPart::Draw,    &EditedPart::DrawBefore, &EditedPart::DressAnEdge,
      &EditedPart::Resize, &EditedPart::Resize,  &EditedPart::Switch,     &EditedPart::DressAnEdge,
      &EditedPart::Delete, &EditedPart::Reorder, &EditedPart::Switch,     &EditedPart::Combine};
  auto& journal = features::Journal::Get();
  auto edit = edits[Shapes().Size() > 12 ? 8 : Shapes().Size() ? Below(12) : 0];
  Step step{journal.Begin(), now, {}};
  std::string refusal = TextOfError<QORError>([&] { (this->*edit)(); });
  if (refusal != "no error") {
    trail << ", refused: " << refusal;
    journal.Abort();
    EXPECT_EQ(See(), now);
    return;
  }
  QORIPrtManagement_var(part)->SetCurrentFeature(Face()->GetMainTool());
  std::string error = UpdateAll();
  journal.Commit();
  now = step.after = See();
  done.push_back(step);
  undone.clear();

  bool isRight = error == "no error";
  EXPECT_EQ(bool(part->IsUpToDate(nullptr)), isRight) << error;
  if (!isRight) trail << " ! " << error;
  Check(error);
  isReordered &= !isRight;
  if (!isRight && Below(4)) {
    trail << "\n  ";
    Undo();
  }
}

void EditedPart::Check(const std::string& error) {
  if (error == "no error") {
    ExpectSound();
    ExpectRelatives();
    ExpectReferences();
  }
  ExpectSameWhenRebuilt(error);
}

void EditedPart::ExpectSameWhenRebuilt(const std::string& error) {
  auto& journal = features::Journal::Get();
  journal.Begin();
  for (const Feature feature : model.container->ListMembers("QORISpecObject"))
    if (feature->IsSubTypeOf("MechanicalShapeFeature") || feature->IsSubTypeOf("Sketch")) feature->MarkForRebuild();
  EXPECT_EQ(UpdateAll() == "no error", error == "no error") << "when all is built again";
  EXPECT_TRUE(error != "no error" || See() == now) << "when all is built again: " << See() << "\n  not " << now;
  journal.Abort();
  EXPECT_EQ(See(), now) << "after this was taken back";
}

void EditedPart::Undo() {
  if (done.empty()) return;
  trail << "undo";
  Step step = done.back();
  done.pop_back();
  undone.push_back(step);
  features::Journal::Get().Undo(step.number, step.number);
  now = See();
  EXPECT_EQ(now, step.before);
  Restart();
}

void EditedPart::Redo() {
  if (undone.empty()) return;
  trail << "redo";
  Step step = undone.back();
  undone.pop_back();
  done.push_back(step);
  features::Journal::Get().Redo(step.number, step.number);
  now = See();
  EXPECT_EQ(now, step.after);
  Restart();
}

// A twin of the program makes some more changes, and tells what it sees after each.
std::string EditedPart::TellHowItGoesOn() {
  int pipe[2];
  if (::pipe(pipe)) return "no twin";
  std::cout.flush();
  const bool hadFailure = HasFailure();
  const pid_t twin = fork();
  if (!twin) {
    std::ostringstream told;
    for (int i = 0; i < 3; ++i) {
      trail << "\n  ";
      Change();
      told << Describe() << "\n";
    }
    const std::string text = trail.str() + "\n" + told.str();
    const bool isTold = write(pipe[1], text.data(), text.size()) == ssize_t(text.size());
    _exit(!isTold || HasFailure() != hadFailure);
  }
  close(pipe[1]);
  std::string text;
  char some[4096];
  for (ssize_t count; (count = read(pipe[0], some, sizeof some)) > 0;) text.append(some, std::size_t(count));
  close(pipe[0]);
  int status = 0;
  waitpid(twin, &status, 0);
  EXPECT_EQ(status, 0) << text;
  return text;
}

// From the file, the part goes on as it does when it is never closed.
void EditedPart::SaveAndLoad() {
  trail << "save and load";
  done.clear();
  undone.clear();
  const std::string unclosed = TellHowItGoesOn();
  model.SaveAndLoad();
  part = model.Find("Part");
  body = Face()->GetMainTool();
  EXPECT_EQ(See(), now);
  EXPECT_EQ(TellHowItGoesOn(), unclosed);
  Restart();
}

void EditedPart::Edit() {
  int chance = Below(20);
  if (chance < 3)
    Undo();
  else if (chance < 5)
    Redo();
  else if (chance == 5)
    SaveAndLoad();
  else
    Change();
  trail << "\n  ";
}

// --- References to pieces ---

// Labels of faces, edges and corners that were picked on the way. Each stays on what it was, or is lost.
class ReferencedPart : public EditedPart {
 public:
  explicit ReferencedPart(int seed) : EditedPart(seed) { PickSome(); }

  static inline int asked = 0, lostInVain = 0;

 private:
  void Resize() override {
    if (!hasMovingSketches) EditedPart::Resize();
  }

  struct Reference {
    QORString label, whole;  // the piece, and the face or edge that it belongs to
    Places own, beside;      // where it lies, and the others of the same face or edge
    Places ever;             // where it has been: what is left of it may be anywhere there
  };

  // In thousandths, and with the sum of what bounds it: what a face has taken in may lie within its box.
  static std::string PlaceOf(const QORCell_var& cell) {
    EdgePlace place(cell);
    for (int i : {0, 1, 2})
      for (double* value : {&place.low[i], &place.high[i]}) *value = std::round(*value * 1000) / 1000 + 0.0;
    double sum = 0;
    for (const QORCell_var& bound : cell->boundary()) {
      EdgePlace at(bound);
      for (int i : {0, 1, 2}) sum += at.low[i] + at.high[i];
    }
    return place.Text() + std::to_string(std::lround(sum));
  }

  static Places Difference(const Places& all, const Places& some) {
    Places rest;
    std::ranges::set_difference(all, some, std::inserter(rest, rest.end()));
    return rest;
  }

  static bool Touch(const EdgePlace& a, const EdgePlace& b) {
    for (int i : {0, 1, 2}) {
      double common = std::min(a.high[i], b.high[i]) - std::max(a.low[i], b.low[i]);
      double shorter = std::min(a.high[i] - a.low[i], b.high[i] - b.low[i]);
      if (common < (shorter > 1e-3 ? 1e-3 : -1e-3)) return false;
    }
    return true;
  }

  // Those that share nothing with any of the others: what is left of a piece does.
  static Places Apart(const Places& all, const Places& others) {
    Places apart;
    for (auto& place : all)
      if (std::ranges::none_of(others, [&](auto& other) { return Touch(EdgePlace(place), EdgePlace(other)); }))
        apart.insert(place);
    return apart;
  }

  QORBrpScope* Scope() const { return QORMfBRepUtils::GetScope(Face()->GetMainToolResult()); }

  // Empty when it is lost.
  Places Find(const QORString& label) const {
    Places places;
    std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&label));
    std::unique_ptr<QORListValQORBaseUnknown_var> cells;
    Flush(qor::Guard([&] { cells.reset(selector->GetBrep(Scope(), model.Graph())); }));
    if (cells)
      for (const QORCell_var cell : *cells) places.insert(PlaceOf(cell));
    return places;
  }

  std::string Describe() const override {
    std::string text = EditedPart::Describe();
    if (!Face()->GetMainToolBody()) return text;
    for (auto& reference : references) {
      text += "\n  at";
      for (auto& place : Find(reference.label)) text += " " + place;
    }
    return text;
  }

  void PickSome() {
    constexpr std::size_t most = 40;
    QORBody_var solid = Face()->GetMainToolBody();
    QORBrpScope* scope = solid ? Scope() : nullptr;
    for (int dimension : {1, 1, 1, 2, 0}) {
      QORCellTable cells = solid ? solid->cells(dimension) : QORCellTable();
      if (!cells.Size() || !scope || references.size() > most) continue;
      QORCell_var cell = cells.begin()[Below(cells.Size())];
      auto label = [&](int code) {
        std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(scope, cell, code));
        std::unique_ptr<QORString> text(selector->GetExtendedLabel());
        return *text;
      };
      static constexpr int pieces[] = {9, 2, 1}, wholes[] = {9, 7, 8};
      references.push_back({label(pieces[dimension]), label(wholes[dimension]), {PlaceOf(cell)}, {}, {PlaceOf(cell)}});
      references.back().beside = Difference(Find(references.back().whole), references.back().own);
      EXPECT_EQ(Find(references.back().label), references.back().own) << references.back().label.Characters();
    }
  }

  void Check(const std::string& error) override {
    if (error != "no error" || !Face()->GetMainToolBody()) return;
    for (auto& [label, whole, own, beside, ever] : references) {
      Places found = Find(label), all = Find(whole);
      ++asked;
      bool isThere = std::ranges::includes(all, own);
      lostInVain += found.empty() && isThere;
      auto isWhereItWas = [&](const std::string& place) {
        return std::ranges::any_of(ever, [&](auto& was) {
          EdgePlace before(was), after(place);
          return hasMovingSketches ? before.MeetsAlong(after, 3) : before.Meets(after);
        });
      };
      // All there is: a division between the pieces is nothing that parts them any more.
      bool hasJumped = found != all && std::ranges::any_of(found, [&](auto& place) { return beside.count(place) > 0; });
      // Who was in one piece when it was picked stands for all that there ever is of it.
      if (label != whole && !isReordered) hasJumped |= !found.empty() && std::ranges::none_of(found, isWhereItWas);
      EXPECT_FALSE(hasJumped) << label.Characters() << "\n jumped from " << *own.begin() << "to " << *found.begin();
      if (!found.empty()) own = found;
      ever.insert(found.begin(), found.end());
      if (found.empty() && !isThere) beside.merge(Apart(all, ever));
      if (!found.empty()) beside = Apart(Difference(all, own), ever);
    }
    PickSome();
  }

  void Restart() override {
    for (auto& [label, whole, own, beside, ever] : references) {
      own = Face()->GetMainToolBody() ? Find(label) : Places();
      beside = own.empty() ? Places() : Difference(Find(whole), own);
      ever.insert(own.begin(), own.end());
    }
    std::erase_if(references, [](const Reference& reference) { return reference.own.empty(); });
    PickSome();
  }

  std::vector<Reference> references;
};
}  // namespace

TEST(ReferencesToPieces, StayOnThemWhateverPeopleDo) {
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  auto faults = [] { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); };
  qor::kernel::Patience::seconds = 10;
  std::vector<int> seeds(std::size_t(number("RANDOM_PARTS", 10)));
  std::iota(seeds.begin(), seeds.end(), number("FIRST_PART", 1));
  // An edge between two parts of one face, and a corner that only divided an edge, became their neighbours.
  if (!std::getenv("RANDOM_PARTS")) seeds.insert(seeds.end(), {300352, 300539});
  for (int i : seeds) {
    ReferencedPart part(i);
    int before = faults();
    for (int j = 0; j < 20 && faults() == before; ++j) part.Edit();
    EXPECT_EQ(faults(), before) << "part " << i << ":\n  " << part.Trail();
  }
  EXPECT_LT(ReferencedPart::lostInVain * 2000, ReferencedPart::asked);
  if (std::getenv("RANDOM_PARTS"))
    std::cout << ReferencedPart::lostInVain << " of " << ReferencedPart::asked << " were lost in vain" << std::endl;
}

TEST(Parts, AreWhatTheirFeaturesSayWhateverPeopleDo) {
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  qor::kernel::Patience::seconds = 10;
  for (unsigned long names : {MFCheck_GN, MFCheck_JournalTopo}) QORMfBRepCheck::ForceCheck(names);
  int edits = number("RANDOM_EDITS", 100), seed = number("FIRST_PART", 1);
  for (; edits > 0; ++seed) {
    if (std::getenv("RANDOM_EDITS")) std::cout << "part " << seed << std::endl;
    EditedPart part(seed);
    for (int i = 0; i < 50 && !testing::Test::HasFailure(); ++i, --edits) part.Edit();
    ASSERT_FALSE(testing::Test::HasFailure()) << "part " << seed << ":\n  " << part.Trail();
  }
  QORMfBRepCheck::RazCheck();
}
