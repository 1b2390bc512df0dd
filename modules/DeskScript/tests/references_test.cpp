// What a script calls a face, an edge or a vertex stands for the same one later, and damaged names do no harm.
#include <random>

#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/script_references.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfPointOnEdge.h"
#include "neighbours/testing/References.h"
#include "scripting/ExecutionLog.h"
#include "scripting/QORIReference.h"
#include "scripting/ZALVOBase.h"
#include "scripting/ZALVOReference.h"
#include "scripting/dispatch.h"

namespace {
using qor::Variant;

struct NamedReferences : References {
  static std::string NameOf(const ZALVOReference_var& reference) {
    Variant name;
    EXPECT_EQ(qor::Call(reference, "get_DisplayName", {}, &name), S_OK);
    return name.GetText().ToUtf8();
  }

  // With a shape whose result has it, or by the name alone.
  HRESULT Refer(const std::string& name, QORBaseUnknown_var& object, const Feature& context = nullptr) {
    ZALVOPart_var script = part;
    Variant reference;
    HRESULT status = context
                         ? qor::Call(script, "CreateReferenceFromBRepName",
                                     {name.c_str(), static_cast<QORBaseUnknown*>(ZALVOBase_var(context))}, &reference)
                         : qor::Call(script, "CreateReferenceFromName", {name.c_str()}, &reference);
    QORIReference_var made = reference.kind == Variant::Object ? QORBaseUnknown_var(reference.object) : nullptr;
    object = made ? made->Bind() : nullptr;
    return status;
  }

  // Of a selection, or of a feature that stands for what was named.
  Places PlacesOf(const QORBaseUnknown_var& object) const {
    QORIBRepAccess_var selection = object;
    return selection ? Places{PlaceOf(selection->GetSelectingCell())} : ::PlacesOf(object, Result());
  }

  int CountFeatures() { return model.container->ListMembers(QORISpecObject::ClassName()).Size(); }

  struct Named {
    std::string name, shape;  // the shape of kept features
    Place place;
  };

  std::vector<Named> names;
};

// A plate with a chamfered edge, a rounded corner and a hole.
struct ScriptReferences : NamedReferences {
  ScriptReferences() {
    pad = WidePlate();
    Shape("Pocket", Circle(50, 30, 8), 30);
    Update();
    References::DressUp("Chamfer", SelectAt(1, {0, 0, 20, 100, 0, 20}), 2);
    Update();
    for (const QORCell_var& cell : Face()->GetMainToolBody()->cells(-1)) {
      if (cell->GetDimension() == 3) continue;
      QORIBRepAccess_var selection = Select(cell);
      names.push_back({NameOf(selection), "", PlaceOf(cell)});
      QORIMfBRep_var kept = QORIFeaturize_var(selection)->FeaturizeR();
      names.push_back({NameOf(kept), kept->GetMasterSupport()->GetName().ToUtf8(), PlaceOf(cell)});
    }
  }

  Feature pad;
};

TEST_F(ScriptReferences, HoldThroughChangesAndFiles) {
  SetWidth(150);
  Update();
  model.SaveAndLoad();
  part = model.Find("Part");
  EXPECT_GT(names.size(), 60u);
  for (auto [name, shape, place] : names) {
    for (int x : {1, 4})
      if (place[x] > 9000) place[x] += 5000;
    QORBaseUnknown_var found;
    ASSERT_EQ(Refer(name, found, shape.empty() ? nullptr : model.Find(shape.c_str())), S_OK) << name;
    EXPECT_EQ(PlacesOf(found), Places{place}) << name;
  }
}

// Walls lie flush and edges in pieces. Whatever is picked there, as a whole or as a piece, a macro finds it in a copy.
TEST(ScriptNames, LeadToWhatWasPickedOnAnyPart) {
  struct RandomPart : NamedReferences {
    void TestBody() override {}

    struct Kept {
      std::string name, shape;
      ::Places places;
    };

    std::vector<Kept> kept;
  };

  for (unsigned seed = 1; seed <= 10; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    auto below = [&](int end) { return int(random() % unsigned(end)); };
    RandomPart made;
    made.Shape("Pad", made.Rectangle(0, 0, 100, 60), 20);
    for (int i = 0; i < 4; ++i) {
      int x = 10 * below(9), y = 10 * below(5);
      made.Shape(below(2) ? "Pad" : "Pocket", made.Rectangle(x, y, x + 10 + 10 * below(4), y + 10 + 10 * below(3)),
                 10 * (1 + below(3)));
    }
    made.Update();
    for (const QORCell_var& cell : made.Face()->GetMainToolBody()->cells(-1)) {
      if (cell->GetDimension() == 3) continue;
      QORIFeaturize_var selection = made.Select(cell);
      for (const QORIMfBRep_var feature : {selection->FeaturizeF(), selection->FeaturizeR()})
        made.kept.push_back({RandomPart::NameOf(feature), feature->GetMasterSupport()->GetName().ToUtf8(),
                             ::PlacesOf(feature, nullptr)});
    }
    made.model.SaveAndLoad();
    made.part = made.model.Find("Part");
    for (auto& [name, shape, places] : made.kept) {
      EXPECT_FALSE(places.empty()) << name;
      QORBaseUnknown_var found;
      EXPECT_EQ(made.Refer(name, found, made.model.Find(shape.c_str())), S_OK) << name << " on " << shape;
      EXPECT_EQ(found ? ::PlacesOf(found, nullptr) : ::Places(), places) << name << " on " << shape;
    }
  }
}

// A point on an edge keeps its edge and its place on it.
TEST_F(ScriptReferences, StandForPointsOnEdges) {
  QORIMfBRepFactory_var factory = model.container;
  Feature edge = QORIFeaturize_var(SelectAt(1, {0, 60, 0, 100, 60, 0}))->FeaturizeR();
  QORIMfPointOnEdge_var point = factory->CreatePointOnEdge(edge, 0.25, nullptr);
  ASSERT_TRUE(point);
  std::string name = NameOf(point);
  QORBaseUnknown_var found;
  ASSERT_EQ(Refer(name, found, model.Find("Pad.1")), S_OK) << name;
  QORIMfPointOnEdge_var read = found;
  ASSERT_TRUE(read) << name;
  EXPECT_NEAR(read->GetRatio(), 0.25, 1e-9);
  EXPECT_EQ(PlacesOf(read->GetSupport()), Places{PlaceAt(1, {0, 60, 0, 100, 60, 0})});
}

// A reference to a shape is held for it; what a feature keeps of a face is a reference itself.
TEST_F(ScriptReferences, LeadBackToFeaturesAndSelections) {
  Feature kept = QORIFeaturize_var(SelectAt(2, {0, 60, 0, 100, 60, 20}))->FeaturizeR(), feature;
  QORIBRepAccess_var picked = SelectAt(1, {0, 60, 0, 100, 60, 0});
  ZALVOReference* given = nullptr;
  QORBaseUnknown_var object;
  for (const Feature& wanted : {pad, kept}) {
    ASSERT_EQ(GetReferenceFromSpec(wanted, given), S_OK);
    ZALVOReference_var reference = qor::Take(given);
    EXPECT_EQ(GetSpecFromReference(reference, feature), S_OK);
    EXPECT_TRUE(feature == wanted);
    EXPECT_EQ(GetObjectFromReference(reference, object), S_OK);
    EXPECT_TRUE(object == wanted);
  }
  ASSERT_EQ(GetReferenceFromObject(picked, given), S_OK);
  ZALVOReference_var reference = qor::Take(given);
  EXPECT_EQ(GetSpecFromReference(reference, feature), E_FAIL);  // nothing stands for it in the part
  EXPECT_EQ(GetObjectFromReference(reference, object), S_OK);
  EXPECT_TRUE(object == picked);
}

// The log finds names for what was picked and for what features keep, and these find the same faces again.
TEST_F(ScriptReferences, AreWrittenIntoLogs) {
  auto object = [](QORBaseUnknown* given) { return Variant(given); };
  QORIBRepAccess_var picked = SelectAt(1, {0, 60, 0, 100, 60, 0});
  Feature side = QORIFeaturize_var(SelectAt(2, {0, 60, 0, 100, 60, 20}))->FeaturizeR(),
          bottom = QORIFeaturize_var(SelectAt(2, {0, 0, 0, 100, 60, 0}))->FeaturizeR();
  ZALVOPart_var script = part;

  qor::ExecutionLog::Start();
  Variant systems, system, constraints, constraint;
  EXPECT_EQ(qor::Call(script, "get_AxisSystems", {}, &systems), S_OK);
  EXPECT_EQ(qor::Call(dynamic_cast<QORBaseDispatch*>(systems.object), "Add", {}, &system), S_OK);
  // Only what a feature keeps defines an axis; the refused call is written too.
  EXPECT_EQ(qor::Call(dynamic_cast<QORBaseDispatch*>(system.object), "put_XAxisDirection",
                      {object(ZALVOReference_var(picked))}),
            E_FAIL);
  EXPECT_EQ(qor::Call(script, "get_Constraints", {}, &constraints), S_OK);
  EXPECT_EQ(qor::Call(dynamic_cast<QORBaseDispatch*>(constraints.object), "AddBiEltCst",
                      {6, object(ZALVOReference_var(side)), object(ZALVOReference_var(bottom))}, &constraint),
            S_OK);
  std::string log = qor::ExecutionLog::Text();
  qor::ExecutionLog::Stop();
  EXPECT_EQ(log.find("unknown"), log.npos) << log;
  EXPECT_NE(log.find("CreateReferenceFromName"), log.npos) << log;
  EXPECT_NE(log.find("CreateReferenceFromBRepName"), log.npos) << log;

  EXPECT_EQ(qor::ExecutionLog::Replay(log, part), "") << log;
  QORListValQORBaseUnknown_var all = QORIBloc_var(part)->ListInternalCsts();
  ASSERT_EQ(all.Size(), 2);
  for (int element : {1, 2})
    EXPECT_EQ(PlacesOf(QORICst_var(all[1])->GetElement(element)), PlacesOf(QORICst_var(all[2])->GetElement(element)));
}

// Letters are lost, doubled and changed. Whatever is left stands for something or nothing.
TEST_F(ScriptReferences, SurviveDamagedNames) {
  std::mt19937 random(7);
  int refused = 0;
  for (int i = 0; i < 1000; ++i) {
    std::string name = names[random() % names.size()].name;
    for (int damage = random() % 4; damage >= 0; --damage) {
      std::size_t at = random() % name.size();
      switch (random() % 4) {
        case 0:
          name.erase(at, 1 + random() % 5);
          break;
        case 1:
          name.insert(at, name.substr(at, random() % 9));
          break;
        case 2:
          name[at] = "(),:;#@/0 9A"[random() % 12];
          break;
        default:
          name.resize(at + 1);
      }
      if (name.empty()) name = "(";
    }
    int features = CountFeatures();
    QORBaseUnknown_var found;
    HRESULT status = Refer(name, found);
    EXPECT_EQ(status == S_OK, bool(found)) << name;
    if (status != S_OK) {
      ++refused;
      EXPECT_EQ(CountFeatures(), features) << name;
    }
  }
  EXPECT_GT(refused, 100);
}
}  // namespace
