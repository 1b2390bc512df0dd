#include <gtest/gtest.h>

#include <set>

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/shapes/QORMfShapeFeature.h"
#include "PartKernel/structure/QORIMfInternalFeature.h"
#include "PartKernel/structure/QORMmSpecRelations.h"
#include "PartKernel/testing/models.h"
#include "PartKernel/tests/doubles.h"
#include "features/LifeCycleObject.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORIProperty.h"
#include "features/QORIStructureAnalyse.h"
#include "features/journal/Journal.h"
#include "knowledge/QORICkeParm.h"
#include "system/environment.h"

// --- Parents and children ---

// Selections that are found on the shape feature "Support" and on those behind it.
class SelectionDouble : public EmptySelection {
  QOR_CLASS(SelectionDouble, QORBaseUnknown)

  QORListValQORISpecObject_var GetNecessaryFeatures() override { return {Support()}; }

  int IsSolvable(const QORIGeometricalElement_var& element) override {
    QORIShapeFeatureBody_var member = element;
    return element == Support() || member->ListPreviousShapeFeatures().Locate(Support());
  }

 private:
  QORISpecObject_var Support() const { return QORISpecObject_var(GetImpl())->GetAttribute("Support")->GetSpecObject(); }
};
QOR_REGISTER(SelectionDouble, DataExtension, "Test", "GeometricalSubElement")
QOR_ANSWERS(SelectionDouble, QORIMfBRep)

// Shape features that name their sketches and selections.
class ShapeDouble : public QORMfShapeFeature {
  QOR_CLASS(ShapeDouble, QORMfShapeFeature)

  QORListValQORISpecObject_var GiveMeYourFavoriteSketches() const override { return Values("Sketches"); }

  QORListValQORISpecObject_var GiveMeYourBRepSpecifications() const override { return Values("Selections"); }

 private:
  QORListValQORISpecObject_var Values(const char* attribute) const {
    QORISpecAttribute_var list = GetAttribute(attribute);
    QORListValQORISpecObject_var values;
    for (int i = 1; i <= list->Size(); ++i) values.Append(list->GetSpecObject(i));
    return values;
  }
};
QOR_REGISTER(ShapeDouble, DataExtension, "Test", "TestShape")
QOR_ANSWERS(ShapeDouble, QORIShapeFeatureProperties)
QOR_ANSWERS(ShapeDouble, QORIMechanicalFeature)

class Structure : public testing::Test {
 protected:
  Structure() {
    auto shape = NewType("TestShape", "MechanicalShapeFeature");
    for (const char* list : {"Sketches", "Selections"}) shape->AddAttribute(list, tk_list, tk_specobject, sp_IN);
    for (const char* type : {"Sketch", "SolveManager"}) NewType(type, "MechanicalFeature");
    Append(part, body);
  }

  QORISpecObject_var NewType(const char* type, const char* above) {
    auto startUp = FindStartUp("QORISpecObject", above, "", model.container);
    return CreateStartUp(type, type, "QORISpecObject", model.container, above, startUp);
  }

  QORISpecObject_var Make(const char* type, const char* name, const QORISpecObject_var& father,
                          const QORListValQORISpecObject_var& used = {}) {
    auto feature = model.Make(type, name);
    Append(father, feature);
    if (used.Size()) Link(feature, "Uses", used);
    return feature;
  }

  static void Link(const QORISpecObject_var& feature, const char* attribute, const QORListValQORISpecObject_var& others,
                   QORAttrInOut quality = sp_IN) {
    auto list = feature->AddAttribute(attribute, tk_list, tk_specobject, quality);
    for (auto& other : others) list->SetSpecObject(other);
  }

  using Question = void (QORIStructureAnalyse::*)(const char*, QORListValQORBaseUnknown_var&);

  static std::string Ask(const QORISpecObject_var& feature, Question question) {
    QORListValQORBaseUnknown_var found;
    (*QORIStructureAnalyse_var(feature).operator->().*question)(QORISpecObject::ClassName(), found);
    std::set<std::string> names;  // their order says nothing
    for (const QORISpecObject_var object : found) names.insert(object->GetName().ToUtf8());
    std::string all;
    for (auto& name : names) all += (all.empty() ? "" : " ") + name;
    return all;
  }

  static std::string Parents(const QORISpecObject_var& feature) {
    return Ask(feature, &QORIStructureAnalyse::AnalyseParents);
  }

  static std::string Tell(const QORISpecObject_var& feature) {
    return Ask(feature, &QORIStructureAnalyse::AnalyseDirectParents) + " < " + Parents(feature) + " | " +
           Ask(feature, &QORIStructureAnalyse::AnalyseDirectChildren) + " < " +
           Ask(feature, &QORIStructureAnalyse::AnalyseChildren);
  }

  PartModel model;
  QORISpecObject_var part = model.Make("MechanicalPart", "Part"), body = model.Make("MechanicalTool", "Body");
};

// Direct parents < all parents | direct children < all children.
TEST_F(Structure, TellsWhatFeaturesUseAndWhatUsesThem) {
  auto plane = Make("Plane", "Plane", part), axis = Make("Line", "Axis", part, {plane}),
       pad = Make("TestShape", "Pad", body), sketch = Make("MechanicalFeature", "Sketch", pad, {axis}),
       hole = Make("MechanicalShapeFeature", "Hole", body), depth = Make("Plane", "Depth", hole, {plane}),
       fillet = Make("TestShape", "Fillet", body), edge = Make("GeometricalSubElement", "Edge", fillet),
       point = Make("Point", "Point", part, {depth}), constraint = Make("ConstraintPRT", "Constraint", part);
  Link(pad, "Sketches", {sketch});
  Link(hole, "Limits", {depth});
  Link(fillet, "Selections", {edge});
  Link(point, "Notes", {sketch}, sp_NEUTRAL);  // says nothing about what uses what
  edge->GetAttribute("Support")->SetSpecObject(pad);
  for (auto& element : {axis, point}) At(constraint)->Append(At(constraint)->GetKey("elts"), element);

  struct {
    QORISpecObject_var feature;
    const char* relatives;
  } cases[] = {
      {plane, " <  | Axis Hole < Axis Constraint Fillet Hole Pad Point Sketch"},
      {axis, "Plane < Plane | Constraint Sketch < Constraint Fillet Pad Sketch"},
      {sketch, "Axis < Axis Plane | Pad < Fillet Pad"},
      {pad, "Sketch < Axis Plane Sketch | Fillet < Fillet"},
      {hole, "Plane < Plane |  < "},
      {depth, "Plane < Plane | Hole Point < Constraint Hole Point"},  // people know the hole, not what is inside
      {edge, "Pad < Axis Pad Plane Sketch | Fillet < Fillet"},
      {fillet, "Pad < Axis Pad Plane Sketch |  < "},
      {point, "Hole < Hole Plane | Constraint < Constraint"},
      {constraint, "Axis Point < Axis Hole Plane Point |  < "},
      {body, " <  |  < "},
  };

  for (auto& [feature, relatives] : cases) EXPECT_EQ(Tell(feature), relatives) << feature->GetName().ToUtf8();
}

TEST_F(Structure, FindsFeaturesThatDependOnThemselves) {
  auto source = Make("Plane", "Source", part), a = Make("MechanicalFeature", "A", part, {source}),
       b = Make("Point", "B", part, {a}), c = Make("MechanicalFeature", "C", body, {b}),
       user = Make("Point", "User", body, {c});
  Link(a, "Uses", {c});
  auto refused = [&](const QORISpecObject_var& feature, Question question) {
    return TextOfError<QORMfErrInOutCycle>([&] { Ask(feature, question); });
  };
  EXPECT_EQ(refused(source, &QORIStructureAnalyse::AnalyseChildren), "");
  for (auto& feature : {a, b, c, user}) EXPECT_EQ(refused(feature, &QORIStructureAnalyse::AnalyseParents), "");
  EXPECT_EQ(Ask(a, &QORIStructureAnalyse::AnalyseDirectParents), "C Source");

  At(a)->RemovePosition(At(a)->GetKey("Uses"), 2);
  EXPECT_EQ(Parents(user), "A B C Source");  // nothing of the errors stays behind
  EXPECT_EQ(Parents(a), "Source");

  Link(a, "Uses", {a});
  Flush(qor::Guard([&] { a->Update(nullptr); }));
  EXPECT_EQ(refused(b, &QORIStructureAnalyse::AnalyseParents), "");  // known from the update
}

TEST_F(Structure, FindsNoCyclesWhereThatIsOff) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // the variable is read once
  auto a = Make("MechanicalFeature", "A", part), b = Make("Point", "B", part, {a});
  Link(a, "Uses", {b});
  auto ask = [&] {
    QORPutEnv("NO_CYCLE_DETECTION=1");
    std::string parents = Parents(a);
    std::cerr << "parents " << parents;
    std::exit(0);
  };
  EXPECT_EXIT(ask(), testing::ExitedWithCode(0), "parents B");
}

TEST_F(Structure, KnowsWhatPeopleSee) {
  auto pad = Make("TestShape", "Pad", body), sketch = Make("MechanicalFeature", "Sketch", pad),
       other = Make("MechanicalFeature", "Other", pad), inner = Make("Point", "Inner", other),
       lonely = model.Make("Point", "Lonely");
  Link(pad, "Sketches", {sketch});

  struct {
    QORISpecObject_var feature, stop;
    const char* seen;
  } cases[] = {{part, nullptr, "Part"}, {body, nullptr, "Body"}, {pad, nullptr, "Pad"},   {sketch, nullptr, "Sketch"},
               {other, nullptr, "Pad"}, {inner, nullptr, "Pad"}, {inner, other, "Other"}, {lonely, nullptr, ""}};

  for (auto& [feature, stop, seen] : cases) {
    QORISpecObject_var found = QORIMfInternalFeature_var(feature)->GetPublicFeature(stop);
    EXPECT_EQ(found ? found->GetName() : "", seen);
  }
}

TEST_F(Structure, AnswersWhoPointsToAFeature) {
  auto plane = Make("Plane", "Plane", part), pad = Make("TestShape", "Pad", body, {plane}),
       inner = Make("Point", "Inner", pad, {plane}), lonely = model.Make("Point", "Lonely");
  Link(lonely, "Results", {plane}, sp_OUT);
  Link(inner, "Notes", {plane}, sp_NEUTRAL);
  auto ask = [&](const GUID& interfaceId, QORMmLinkType links) {
    std::unique_ptr<QORListValQORBaseUnknown_var> found(
        QORMmSpecRelations(plane).GetPointingElements(interfaceId, links));
    QORListValQORISpecObject_var features;
    for (int i = 1; found && i <= found->Size(); ++i) features.Append((*found)[i]);
    return found ? Names(features) : "null";
  };
  EXPECT_EQ(ask(IID_QORISpecObject, MmInputLinks), "Pad");
  EXPECT_EQ(ask(IID_QORISpecObject, MmOutputLinks), "Lonely");
  EXPECT_EQ(ask(IID_QORISpecObject, MmOutputLinks | MmNeutralLinks), "Lonely Pad");
  EXPECT_EQ(ask(IID_QORIShapeFeatureBody, MmOutputLinks), "null");
  EXPECT_FALSE(QORMmSpecRelations(nullptr).GetPointingElements(IID_QORISpecObject, MmInputLinks));
}

TEST_F(Structure, FollowsSketchesToTheirGeometryAndSupport) {
  auto plane = Make("Plane", "Plane", part), line = Make("Line", "Line", part, {plane}),
       sketch = Make("Sketch", "Sketch", body), manager = Make("SolveManager", "Manager", sketch),
       projected = Make("Line", "Projected", sketch, {line}), item = Make("MechanicalFeature", "Item", sketch),
       axis = Make("MechanicalFeature", "AbsoluteAxis", sketch), pad = Make("TestShape", "Pad", body);
  Link(sketch, "SolveManager", {manager});
  Link(sketch, "AbsoluteAxis", {axis});
  Link(manager, "ImportedGeometries", {item});
  Link(item, "ImportedGeometry", {projected});
  Link(pad, "Sketches", {sketch});
  EXPECT_EQ(Tell(sketch), "Line < Line Plane | Pad < Pad");
  EXPECT_EQ(Tell(manager), "Sketch < Line Plane Sketch | Sketch < Pad Sketch");
  EXPECT_EQ(Parents(Make("TestShape", "Fillet", body, {pad})), "Line Pad Plane Sketch");
  Link(axis, "GenerElts", {line});
  At(item)->RemovePosition(At(item)->GetKey("ImportedGeometry"), 1);
  EXPECT_EQ(Parents(sketch), "Line Plane");
}

// --- The chain of a body ---

class BodyChain : public Structure {
 protected:
  BodyChain() {
    Append(part, other);
    QORIPrtManagement_var(part)->SetMainTool(body);
    SetCurrent(body);
  }

  void SetCurrent(const QORISpecObject_var& feature) { QORIPrtManagement_var(part)->SetCurrentFeature(feature); }

  QORISpecObject_var Insert(const char* name, const QORISpecObject_var& destination = nullptr,
                            const char* type = "TestShape") {
    QORISpecObject_var shape = model.Make(type, name);
    QORIPrtProceduralView_var(shape)->InsertInProceduralView(destination);
    EXPECT_EQ(QORIPrtPart_var(part)->GetCurrentFeature(), shape);
    return shape;
  }

  void Move(const QORISpecObject_var& feature, const QORISpecObject_var& destination) {
    QORIPrtProceduralView_var(feature)->Reorder(destination);
    EXPECT_FALSE(QORIProperty_var(feature)->is_property_defined("ReorderInProgress"));
  }

  // The children, the chain as its links tell from its first member on, and the feature whose result the body gives
  // out.
  static std::string Tell(const QORISpecObject_var& tool) {
    std::string text = Children(tool) + ":";
    QORIShapeFeatureBody_var member = QORIMechanicalTool_var(tool)->GetFirstShapeFeature(), before;
    for (; member; before = member, member = member->GetNextShape()) {
      EXPECT_EQ(member->GetPreviousShape(), before);
      text += " " + QORISpecObject_var(member)->GetName().ToUtf8();
    }
    QORISpecObject_var result = tool->GetAttribute("ResultOUT")->GetSpecObject();
    return text + " -> " +
           (result ? (result->GetFather() == tool ? result : result->GetFather())->GetName().ToUtf8() : "");
  }

  std::string Tell() const { return Tell(body) + " | " + Tell(other); }

  // What happens while it lives is undone.
  struct Turn {
    int step = features::Journal::Get().Begin();

    ~Turn() {
      features::Journal::Get().Commit();
      features::Journal::Get().Undo(step, step);
    }
  };

  QORISpecObject_var other = model.Make("MechanicalTool", "Other");
};

TEST_F(BodyChain, TakesFeaturesInWherePeopleWant) {
  auto b = Insert("B"), d = Insert("D");
  EXPECT_EQ(Tell(body), "B D: B D -> D");
  auto a = Insert("A", body);
  Insert("C", b);
  auto access = [](const QORISpecObject_var& feature) {
    return QORICkeParm_var(feature->GetAttribute("Activity")->GetSpecObject())->UserAccess();
  };
  EXPECT_EQ(access(a), 0);  // the main body always has what it starts with
  EXPECT_EQ(access(d), 3);
  EXPECT_EQ(Tell(body), "A B C D: A B C D -> D");

  // Behind what is no shape feature itself.
  for (auto& [type, order] : std::initializer_list<std::pair<const char*, const char*>>{
           {"HSXTool", "A B At New C D: A B New C D -> D"},
           {"TestStep", "A B New At C D: A B New C D -> D"},
       }) {
    Turn turn;
    auto at = model.Make(type, "At");
    QORIDescendants_var(body)->InsertChild(at, 3);
    Insert("New", at);
    EXPECT_EQ(Tell(body), order) << type;
  }
  {
    Turn turn;
    auto sketch = model.Make("TestStep", "Sketch");
    QORIDescendants_var(body)->PrependChild(sketch);
    Insert("New", sketch);
    EXPECT_EQ(Tell(body), "New Sketch A B C D: New A B C D -> D");
  }
  auto plane = model.Make("Plane", "Plane");
  QORIDescendants_var(body)->InsertChild(plane, 3);
  auto onPlane = Insert("OnPlane", plane);
  EXPECT_EQ(Tell(body), "A B Plane OnPlane C D: A B C D -> D");
  EXPECT_EQ(onPlane->GetAttribute("ResultIN")->GetSpecObject(), plane);

  // A plane that was hidden below the feature comes to light when that one goes.
  QORIGraphicProperties_var looks = plane;
  looks->SetShowAttribut(0);
  QORIPrtProceduralView_var(onPlane)->ExtractFromProceduralView();
  EXPECT_TRUE(looks->GetShowAttribut());
  EXPECT_FALSE(onPlane->GetAttribute("ResultIN")->TestValue());
}

TEST_F(BodyChain, StartsWithAnImportedSolid) {
  auto solid = model.Make("Solid", "Import");
  Append(body, solid);
  EXPECT_EQ(Tell(body), "Import: Import -> Import");
  auto a = Insert("A"), b = Insert("B", solid);
  EXPECT_EQ(Tell(body), "Import B A: Import B A -> A");
  EXPECT_EQ(b->GetAttribute("ResultIN")->GetSpecObject(), solid);
  Move(a, body);
  EXPECT_EQ(Tell(body), "Import A B: Import A B -> B");
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { Move(solid, b); }), "Reorder an imported solid is not allowed ");
  QORIPrtProceduralView_var(solid)->ExtractFromProceduralView();
  EXPECT_FALSE(QORIShapeFeatureBody_var(a)->GetPreviousShape());
}

TEST_F(BodyChain, LetsFeaturesGoAndMove) {
  auto a = Insert("A"), b = Insert("B"), c = Insert("C"), x = Insert("X", other);
  auto set = model.Make("HSXTool", "Set");
  Append(body, set);

  struct {
    QORISpecObject_var moved, destination;
    const char* order;
  } moves[] = {
      {a, c, "B C A Set: B C A -> A | X: X -> X"},     {a, body, "A B C Set: A B C -> C | X: X -> X"},
      {a, body, "A B C Set: A B C -> C | X: X -> X"},  {c, a, "A C B Set: A C B -> B | X: X -> X"},
      {a, set, "C B A Set: C B A -> A | X: X -> X"},   {x, b, "C B X A Set: C B X A -> A | : -> "},
      {c, other, "B X A Set: B X A -> A | C: C -> C"}, {a, c, "B X Set: B X -> X | C A: C A -> A"},
  };

  std::vector<std::string> states{Tell()};
  std::vector<int> steps;
  auto& journal = features::Journal::Get();
  for (auto& [moved, destination, order] : moves) {
    steps.push_back(journal.Begin());
    Move(moved, destination);
    journal.Commit();
    states.push_back(Tell());
    EXPECT_EQ(states.back(), order);
  }
  for (size_t i = steps.size(); i-- > 0;) {
    journal.Undo(steps[i], steps[i]);
    EXPECT_EQ(Tell(), states[i]);
  }
  journal.Redo(steps.front(), steps.back());
  EXPECT_EQ(Tell(), states.back());
}

TEST_F(BodyChain, RefusesWhatIsNoPlaceForAFeature) {
  auto a = Insert("A"), b = Insert("B");
  auto set = model.Make("HSXTool", "Set"), step = model.Make("TestStep", "Step"),
       input = model.Make("MfInput", "Input");
  for (auto& child : {set, step}) Append(part, child);
  const char *notAllowed = "Insert ShapeFeature is not allowed ", *notValid = "Destination is not valid ";

  struct {
    QORISpecObject_var destination;
    const char* text;
  } places[] = {{set, notAllowed}, {step, notAllowed}, {input, notAllowed}, {b, notValid}, {nullptr, notValid}};

  std::string before = Tell();
  for (auto& [destination, text] : places) {
    auto refused = [&](auto&& work) { return TextOfError<QORMfErrInvalidDestination>(work); };
    EXPECT_EQ(refused([&] { QORIPrtProceduralView_var(b)->InsertInProceduralView(destination); }), text);
    EXPECT_EQ(refused([&] { QORIPrtProceduralView_var(b)->Reorder(destination); }), text);
    EXPECT_FALSE(QORIProperty_var(b)->is_property_defined("ReorderInProgress"));
    EXPECT_EQ(Tell(), before);
  }
  EXPECT_EQ(TextOfError<QORMfErrInvalidDestination>([&] { QORIPrtProceduralView_var(b)->InsertInProceduralView(a); }),
            notValid);
  At(part)->Unset(At(part)->GetKey("CurrentFeature"));
  EXPECT_EQ(TextOfError<QORMfErrInvalidDestination>([&] { Insert("C"); }), notAllowed);
}

TEST_F(BodyChain, TellsHowFarBackAFeatureCanGo) {
  auto a = Insert("A"), first = Insert("First", nullptr, "OpenFeature"),
       second = Insert("Second", nullptr, "OpenFeature"), b = Insert("B"), c = Insert("C"), fillet = Insert("Fillet");
  auto limits = [&](const QORListValQORISpecObject_var& supports) {
    Turn turn;
    for (auto& support : supports) {
      auto edge = Make("GeometricalSubElement", "Edge", fillet);
      edge->GetAttribute("Support")->SetSpecObject(support);
      Link(fillet, "Selections", {edge});
    }
    QORListValQORISpecObject_var found;
    QORIPrtProceduralView_var(fillet)->GetLimitPositionsForReorder(found);
    return Names(found);
  };
  EXPECT_EQ(Tell(body), "A First Second B C Fillet: A First Second B C Fillet -> Fillet");
  EXPECT_EQ(limits({c}), "C");
  EXPECT_EQ(limits({b}), "B");  // the sets before it have no say
  EXPECT_EQ(limits({a}), "Body");
  EXPECT_EQ(limits({b, c}), "C");
  EXPECT_EQ(limits({}), "");
}
