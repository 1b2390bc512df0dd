// One pick stands for a chain of tangent edges or faces, and for the same chain after the part has changed.
#include <array>
#include <cmath>
#include <random>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfPropagFactManager.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfSuperBRep.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/reference_words.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/LifeCycleObject.h"
#include "features/journal/Journal.h"
#include "geometry/QOREdge.h"
#include "geometry/QORMassProperties1D.h"
#include "naming/QORNamingReference.h"
#include "neighbours/testing/Workpiece.h"

namespace {
constexpr double Pi = 3.14159265358979;
constexpr unsigned long OneBody = MfSBWithMonoBody | MfSBWithoutSecoursInit,
                        WithFallbacks = MfSBWithMonoBody | MfSBWithAutomaticSecoursInits,
                        SeveralBodies = MfSBWithMultiBody | MfSBWithAutomaticSecoursInits;

// How many cells, and how long they are together.
struct Extent {
  int count = 0;
  double length = 0;

  bool operator==(const Extent& other) const { return count == other.count && std::abs(length - other.length) < 1e-6; }

  void operator+=(const Extent& more) {
    count += more.count;
    length += more.length;
  }

  friend std::ostream& operator<<(std::ostream& out, const Extent& extent) {
    return out << extent.count << " cells, length " << extent.length;
  }
};

Extent ExtentOf(const QORListPtrQORCell& cells) {
  Extent extent;
  for (QORCell* owned : cells) {
    QORCell_var cell = qor::Take(owned);
    ++extent.count;
    if (QOREdge_var edge = cell)
      extent.length += QORMassProperties1D(edge->curve()).GetLengthFromParams(edge->parameter(1), edge->parameter(2));
  }
  return extent;
}

// A plate whose upright edges are rounded one by one, with a hole through it.
struct Chains : Workpiece {
  Chains() {
    for (auto [x, y] : {std::pair(0, 0), {100, 0}, {100, 60}, {0, 60}}) {
      Update();
      std::string at = std::to_string(x) + " " + std::to_string(y);
      fillets.Append(neighbours::MakeDressUp(part, "Fillet", {Pick(1, at + " 0 " + at + " 20")}));
    }
    Shape("Pocket", Circle(50, 30, 10), 20);
    EXPECT_EQ(Update(), "Fillet.4 Sketch.2 Pocket.1");
  }

  QORIBRepAccess_var Select(int dimension, const std::string& box) const {
    QORBody_var solid = Face()->GetMainToolBody();
    for (const QORCell_var& cell : solid->cells(dimension)) {
      double low[3], high[3];
      cell->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
      std::string found;
      for (double value : {low[0], low[1], low[2], high[0], high[1], high[2]})
        found += (found.empty() ? "" : " ") + std::to_string(std::lround(value));
      if (found == box)
        return QORMfBRepUtils::GetBRepAccess(cell, QORMfBRepUtils::GetScope(Face()->GetMainToolResult()),
                                             QORMfTopoServices::GetBRepAccessElementType(cell, solid));
    }
    ADD_FAILURE() << "no cell " << box;
    return nullptr;
  }

  Feature Pick(int dimension, const std::string& box) const {
    return QORIFeaturize_var(Select(dimension, box))->FeaturizeR();
  }

  QORIMfBRep_var Spread(const QORIMfBRep_var& pick, unsigned long kind = OneBody,
                        const QORUnicodeString& propagation = strMfTangencyPropagation) const {
    pick->CreateSuperBRep(QORIMfPropagFactManager_var(model.container)->CreatePropagation(propagation), kind);
    return pick;
  }

  // The arc at the corner (100,0), on top.
  QORIMfBRep_var Arc(unsigned long kind = OneBody) const { return Spread(Pick(1, "95 0 20 100 5 20"), kind); }

  // Its place on the top rim, from the corner (0,0) on: corners have even numbers, sides odd ones.
  static int PieceOf(const QORIMfBRep_var& edge) {
    double x1, x2, y1, y2, z1, z2;
    QORListPtrQORCell cells = edge->ListCells(nullptr);
    qor::Take(cells[1])->box().GetExtremities(x1, x2, y1, y2, z1, z2);
    int right = x1 > 50 ? 2 : x2 > 50 ? 1 : 0, back = y1 > 30 ? 2 : y2 > 30 ? 1 : 0;
    constexpr int pieces[3][3] = {{0, 1, 2}, {7, -1, 3}, {6, 5, 4}};
    return pieces[back][right];
  }

  Extent Found(const QORIMfBRep_var& chain) {
    Update();
    QORISpecObject_var(chain)->Update(nullptr);
    Extent all = ExtentOf(chain->ListCells(nullptr));
    EXPECT_EQ(ExtentOf(QORIMfSuperBRep_var(chain)->ListCells(ResolveBy::Everything, nullptr)), all);
    return all;
  }

  QORListValQORISpecObject_var fillets;
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20);
};

const Extent Rim{8, 280 + 10 * Pi}, OpenRim{7, 290 + 7.5 * Pi};
}  // namespace

TEST_F(Chains, FollowThePart) {
  QORIMfBRep_var edges = Arc(), faces = Spread(Pick(2, "5 0 0 95 0 20")),
                 alone = Spread(Pick(1, "95 0 20 100 5 20"), OneBody, strMfNonePropagation);
  EXPECT_EQ(Found(edges), Rim);
  EXPECT_EQ(Found(faces).count, 8);
  QORListPtrQORIRSur picked = faces->ListRSurs(0);
  EXPECT_EQ(picked.Size(), 1);
  for (QORIRSur* face : picked) face->Release();
  EXPECT_EQ(Found(alone), (Extent{1, 2.5 * Pi}));
  EXPECT_EQ(ExtentOf(QORIMfSuperBRep_var(edges)->ListCells(ResolveBy::Nothing, nullptr)).count, 1);

  EXPECT_FALSE(edges->IsSameBRep(Pick(1, "95 0 20 100 5 20")));

  // The same cells as selections, as the faces beside them, and as geometry.
  for (const QORIMfBRep_var& chain : {edges, Arc(SeveralBodies)})
    for (QORMfResolution resolution : {ResolveBy::Everything, ResolveBy::Nothing}) {
      SCOPED_TRACE(resolution);
      int count = resolution == ResolveBy::Everything ? 8 : 1;
      QORIMfSuperBRep_var view = chain;
      QORListValQORBaseUnknown_var selections = view->ResolveBRep(resolution, nullptr);
      selections.RemoveDuplicates();
      EXPECT_EQ(selections.Size(), count);
      EXPECT_EQ(view->ResolveNodes(resolution, nullptr).Size(), 2 * count);
      EXPECT_EQ(view->ResolveNodes(resolution, nullptr, 1).Size(), count);
      QORListPtrQORGeometry curves = view->ListGeometries(resolution, nullptr);
      EXPECT_EQ(curves.Size(), count);
      for (QORGeometry* curve : curves) curve->Release();
    }

  auto& journal = features::Journal::Get();
  int raised = journal.Begin();
  neighbours::SetParameter(pad, "FirstLength", 30);
  EXPECT_EQ(Found(edges), Rim);
  journal.Commit();
  journal.Undo(raised, raised);
  EXPECT_EQ(Found(edges), Rim);
  journal.Redo(raised, raised);
  EXPECT_EQ(Found(edges), Rim);

  std::string name = QORISpecObject_var(edges)->GetName().ToUtf8();
  model.SaveAndLoad();
  part = model.Find("Part");
  edges = model.Find(name.c_str());
  EXPECT_EQ(ExtentOf(edges->ListCells(nullptr)), Rim);
  EXPECT_EQ(Found(edges), Rim);
}

// The fillet that made the picked arc is switched off, and on again.
TEST_F(Chains, AreFoundByTheirOtherEdges) {
  QORIMfBRep_var plain = Arc(), found = Arc(WithFallbacks), apart = Arc(SeveralBodies);
  QORIMechanicalProperties_var fillet = fillets[2];
  for (const QORIMfSuperBRep_var chain : {found, apart}) EXPECT_EQ(chain->GetNbSecours(), 7);
  for (int round : {1, 2}) {
    SCOPED_TRACE(round);
    fillet->InActivate();
    EXPECT_EQ(Found(found), OpenRim);
    EXPECT_EQ(Found(apart), OpenRim);
    QORISpecObject_var(plain)->Update(nullptr);
    EXPECT_TRUE(QORIUpdateError_var(plain)->TestExistingUpdateError());
    EXPECT_FALSE(plain->IsSolvable(nullptr));
    EXPECT_TRUE(plain->GetStoredBodyOnError());

    fillet->Activate();
    for (const QORIMfBRep_var& chain : {plain, found, apart}) {
      EXPECT_EQ(Found(chain), Rim);
      EXPECT_FALSE(QORIUpdateError_var(chain)->TestExistingUpdateError());
    }
  }
  EXPECT_EQ(apart->GetBody()->cells(1).Size(), 8);
  EXPECT_EQ(QORIMfSuperBRep_var(apart)->GetSuperBRep()->GetBody()->cells(1).Size(), 8);
}

TEST_F(Chains, GrowWithFurtherPicks) {
  constexpr int TheFeatureItself = 1;
  const Extent bothRims{16, 560 + 20 * Pi};
  QORIMfBRep_var chain = Arc(SeveralBodies), bottom = Pick(1, "5 0 0 95 0 0");
  QORIMfSuperBRep_var view = chain;
  view->AddInit(bottom, TheFeatureItself);
  EXPECT_EQ(Found(chain), bothRims);
  EXPECT_TRUE(view->IsInit(Select(1, "5 0 0 95 0 0")));
  EXPECT_TRUE(view->IsSecours(Select(1, "5 0 20 95 0 20")));
  EXPECT_FALSE(view->IsInit(chain));

  // Other features for the same cells have lists of their own.
  QORIMfBRepFactory_var factory = model.container;
  QORNamingReference* written = chain->GetNamingReference();
  QORNamingReference* reference = written->PrintableName().BuildReference();
  QORIMfBRep_var copy = factory->CreateRedgeFromBRep(chain, nullptr),
                 read = factory->CreateBRepFromNamingReference(reference, chain->GetSupport());
  written->Release();
  reference->Release();
  for (const QORIMfBRep_var& other : {copy, read}) {
    EXPECT_TRUE(other->IsSuperBRepType(MfSBWithMultiBody));
    EXPECT_EQ(ExtentOf(other->ListCells(nullptr)), bothRims);
    EXPECT_EQ(Found(other), bothRims);
    EXPECT_TRUE(other->IsSameBRep(chain));
    EXPECT_TRUE(other->GetSupport() == chain->GetSupport());
    LifeCycleObject_var(other)->remove(0);
  }
  EXPECT_EQ(view->GetNbInits(), 1);
  EXPECT_EQ(view->GetNbSecours(), 7);
  EXPECT_TRUE(view->GetInitBRep(1) == bottom);
  EXPECT_EQ(Found(chain), bothRims);

  // A fallback that is picked by hand is none any more.
  view->AddInit(Select(1, "5 0 20 95 0 20"));
  EXPECT_EQ(view->GetNbSecours(), 6);
  view->RemoveInit(Select(1, "5 0 20 95 0 20"));
  EXPECT_EQ(view->GetNbInits(), 1);
  view->AddInit(QORIMfBRep_var(Pick(1, "95 0 20 100 5 20")));
  view->RemoveInit(bottom);
  EXPECT_EQ(Found(chain), Rim);
  EXPECT_EQ(view->GetNbInits(), 1);
  view->SetWithoutSecours();
  EXPECT_EQ(view->GetNbSecours(), 0);
  EXPECT_EQ(TextOfError<QORMfErrOutOfRange>([&] { view->GetInitBRep(2); }), "numero Init = 2 not in [1...1]");
}

// One body for all edges; or one for the first pick and what it leads to, and another for all.
TEST_F(Chains, HaveBodiesOfTheirOwn) {
  auto edgesOf = [](const QORBody_var& body) { return body ? body->cells(1).Size() : 0; };
  for (unsigned long kind : {WithFallbacks, SeveralBodies}) {
    SCOPED_TRACE(kind);
    QORIMfBRep_var chain = Arc(kind);
    QORIMfSuperBRepFeature_var several = QORIMfSuperBRep_var(chain)->GetSuperBRep();
    several->AddInit(QORIMfBRep_var(Pick(1, "5 0 0 95 0 0")));
    int all = 16, own = kind == SeveralBodies ? 15 : 16, apart = kind == SeveralBodies ? 16 : 0;
    EXPECT_EQ(Found(chain).count, all);
    EXPECT_EQ(TextOfError<QORMfErrImpossibleOperation>([&] { several->GetPermanentBody(BodyMode::Permanent); }),
              "creation PermanentBody Impossible");
    for (QORMfBRepBuildType mode : {BodyMode::Temporary, BodyMode::Permanent}) {
      SCOPED_TRACE(mode);
      EXPECT_EQ(edgesOf(chain->GetBody(mode)), own);
      EXPECT_EQ(edgesOf(several->GetPermanentBody(mode)), apart);
      EXPECT_EQ(Found(chain).count, all);
    }
    EXPECT_FALSE(several->GetBodyOnError());
  }
}

// Without the first pick: what else counts depends on what is asked for.
TEST_F(Chains, AreResolvedAsAsked) {
  QORIMfBRep_var chain = Arc(WithFallbacks), bottom = Pick(1, "5 0 0 95 0 0");
  QORIMfSuperBRepFeature_var several = QORIMfSuperBRep_var(chain)->GetSuperBRep();
  several->AddInit(bottom);
  several->AddInit(QORIMfBRep_var(Pick(1, "5 60 0 95 60 0")));
  QORIMechanicalProperties_var(fillets[2])->InActivate();
  Update();
  auto found = [&](QORMfResolution resolution) {
    QORListValQORBaseUnknown_var cells;
    int count = 0;
    std::string error = TextOfError<QORMfErrAssertFailed>([&] {
      count = several->ResolveInitialCells(QORMfBRepUtils::GetScope(Face()->GetMainToolResult()), cells, resolution);
    });
    EXPECT_EQ(count, cells.Size());
    return error == "no error" ? std::to_string(count) : error;
  };
  const std::string lost = QORMfErrUnresolveBRep::ClassName();
  const std::vector<std::string> withInits{"2", lost, "2", "2", "1", lost}, without{"1", lost, "1", lost, "1", lost};
  for (QORMfResolution resolution = 0; resolution < 6; ++resolution) {
    SCOPED_TRACE(resolution);
    EXPECT_EQ(found(resolution), withInits[resolution]);
  }
  while (several->GetNbInits()) several->RemoveInit(several->GetInit(1));
  for (QORMfResolution resolution = 0; resolution < 6; ++resolution) {
    SCOPED_TRACE(resolution);
    EXPECT_EQ(found(resolution), without[resolution]);
  }
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { several->IsSolvable(nullptr, 0); }), "scope");
}

TEST_F(Chains, ShowDevelopersWhatTheyAre) {
  struct Written : QORMfTrace {
    void Output(const char* piece) override { text += piece; }

    std::string text;
  } written;

  QORIMfSuperBRep_var chain = Arc(WithFallbacks);
  chain->AddInit(QORIMfBRep_var(Pick(1, "5 0 0 95 0 0")));
  Found(chain);
  QORMfTrace::s_tee = &written;
  QORIDump_var(chain->GetSuperBRep())->Dump(0);
  QORIDump_var(chain->GetPropagation())->Dump(0);
  QORMfTrace::s_tee = nullptr;
  for (const char* line :
       {"father      : FeatureREDGE.", "Propagation : FeatureTangencyPropagation.1  #",
        "Init 1 : ", "Secours 7 : ", "nbCurrentInitialCells_ : 1\n", "nbCurrentSelectors_ == nbCurrentSpecs_ : 1\n",
        "CurrentCellsIndiceSelector_[1] 1\n", "nb Inits       : 1\n"})
    EXPECT_NE(written.text.find(line), std::string::npos) << line << "\n" << written.text;
  EXPECT_EQ(written.text.find("ERROR"), std::string::npos) << written.text;
}

// A shape that takes one pick for all edges of the rim, while the part changes before it.
TEST_F(Chains, AreInputsOfShapes) {
  QORIMfBRep_var chain = Arc(WithFallbacks);
  double before = Volume();
  Feature chamfer = neighbours::MakeDressUp(part, "Chamfer", {chain});
  EXPECT_EQ(Update(), "Chamfer.1");
  double cut = before - Volume();
  EXPECT_NEAR(cut, 0.5 * Rim.length, 2);  // a little less, because the arcs are shorter inside

  QORIMechanicalProperties_var(fillets[2])->InActivate();
  EXPECT_EQ(Update(), "Fillet.3 Fillet.4 Pocket.1 Chamfer.1");
  EXPECT_EQ(ErrorOn(chamfer), "");
  QORIPrtManagement_var(part)->SetCurrentFeature(pad);
  Shape("Pocket", Rectangle(20, -10, 30, 5), 20);  // the front side falls in two
  QORIPrtManagement_var(part)->SetCurrentFeature(body);
  QORIMechanicalProperties_var(fillets[2])->Activate();
  Update();
  EXPECT_EQ(ErrorOn(chamfer), "");
  EXPECT_EQ(ExtentOf(chain->ListCells(nullptr)).count, 9);
}

// The top rim as the picked arc finds it: corners and sides in turn, counterclockwise from the corner (0,0). Corners
// are there while they are rounded.
struct RimOracle {
  static constexpr int Picked = 2;  // the corner (100,0)

  bool Exists(int piece) const { return piece % 2 || isRound[piece / 2]; }

  double Length(int piece) const {
    constexpr double sides[] = {100, 60, 100, 60};
    int corner = piece / 2;
    return piece % 2 ? sides[corner] - 5 * (isRound[corner] + isRound[(corner + 1) % 4]) : 2.5 * Pi;
  }

  // The first that is left, and what continues it on both sides.
  Extent Expect(const std::vector<int>& fallbacks) const {
    int start = Picked;
    for (std::size_t i = 0; !Exists(start); ++i) start = fallbacks[i];
    Extent extent{1, Length(start)};
    int last = start + 1;
    for (; last < start + 8 && Exists(last % 8); ++last) extent += {1, Length(last % 8)};
    for (int first = start + 7; first > last && Exists(first % 8); --first) extent += {1, Length(first % 8)};
    return extent;
  }

  std::array<bool, 4> isRound{true, true, true, true};
};

TEST_F(Chains, AreFoundThroughRandomEdits) {
  QORIMfBRep_var chain = Arc(WithFallbacks);
  std::string name = QORISpecObject_var(chain)->GetName().ToUtf8();
  std::vector<int> fallbacks;
  for (int i = 1; i <= 7; ++i) fallbacks.push_back(PieceOf(QORIMfSuperBRep_var(chain)->GetSecoursBRep(i)));

  auto& journal = features::Journal::Get();
  std::vector<RimOracle> states(1);  // behind each step that can be undone, and before the first
  std::vector<int> steps;
  std::size_t now = 0;
  std::mt19937 random(5);
  for (int round = 0; round < 60; ++round) {
    std::size_t action = random() % 8;
    SCOPED_TRACE("round " + std::to_string(round) + ", action " + std::to_string(action));
    if (action == 7) {
      model.SaveAndLoad();
      part = model.Find("Part");
      chain = model.Find(name.c_str());
      states = {states[now]};
      steps.clear();
      now = 0;
    } else if (action == 6 && now) {
      --now;
      journal.Undo(steps[now], steps[now]);
    } else if (action == 5 && now < steps.size()) {
      journal.Redo(steps[now], steps[now]);
      ++now;
    } else {
      states.resize(now + 1);
      steps.resize(now);
      states.push_back(states[now++]);
      steps.push_back(journal.Begin());
      if (action < 4) {
        bool& isRound = states[now].isRound[action];
        QORIMechanicalProperties_var fillet = model.Find(("Fillet." + std::to_string(action + 1)).c_str());
        isRound ? fillet->InActivate() : fillet->Activate();
        isRound = !isRound;
      } else {
        neighbours::SetParameter(model.Find("Pad.1"), "FirstLength", 20 + double(random() % 9));
      }
      EXPECT_EQ(Found(chain), states[now].Expect(fallbacks));
      journal.Commit();
    }
    ASSERT_EQ(Found(chain), states[now].Expect(fallbacks));
  }
}
