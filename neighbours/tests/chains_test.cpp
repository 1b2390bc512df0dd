// One pick stands for a chain of tangent edges or faces, and for the same chain after the part has changed.
#include <cmath>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfPropagFactManager.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfSuperBRep.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/reference_words.h"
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
  EXPECT_EQ(Found(alone), (Extent{1, 2.5 * Pi}));
  EXPECT_EQ(ExtentOf(QORIMfSuperBRep_var(edges)->ListCells(ResolveBy::Nothing, nullptr)).count, 1);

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
  QORIMfBRep_var chain = Arc(WithFallbacks), bottom = Pick(1, "5 0 0 95 0 0");
  QORIMfSuperBRep_var view = chain;
  view->AddInit(bottom, TheFeatureItself);
  EXPECT_EQ(Found(chain), bothRims);
  EXPECT_TRUE(view->IsInit(Select(1, "5 0 0 95 0 0")));
  EXPECT_TRUE(view->IsSecours(Select(1, "5 0 20 95 0 20")));
  EXPECT_FALSE(view->IsInit(chain));

  // Other features for the same cells have lists of their own.
  QORIMfBRepFactory_var factory = model.container;
  QORNamingReference* reference = chain->GetNamingReference();
  QORIMfBRep_var copy = factory->CreateRedgeFromBRep(chain, nullptr),
                 read = factory->CreateBRepFromNamingReference(reference, chain->GetSupport());
  reference->Release();
  for (const QORIMfBRep_var& other : {copy, read}) {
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
  view->RemoveInit(bottom);
  EXPECT_EQ(Found(chain), Rim);
  EXPECT_EQ(view->GetNbInits(), 1);
  view->SetWithoutSecours();
  EXPECT_EQ(view->GetNbSecours(), 0);
  EXPECT_EQ(TextOfError<QORMfErrOutOfRange>([&] { view->GetInitBRep(2); }), "numero Init = 2 not in [1...1]");
}
