// What was selected on a part is still selected after the part has changed. Cells are compared by where they lie.
#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <random>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepCheck.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/brep_decoding.h"
#include "features/LifeCycleObject.h"
#include "features/QORIReplace.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "geometry/QORFace.h"
#include "geometry/QORIOrientation.h"
#include "geometry/QORPlane.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "naming/QORBrpScope.h"
#include "naming/QORNamingReference.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/testing/References.h"
#include "products/QORIMove.h"

namespace {
// A plate with a pocket from below, a through hole, a chamfer and a rounded corner that meets it.
struct PlateReferences : References {
  struct Kept {
    std::string functional, relimited;  // names of features
    std::string text;                   // the reference that a script holds
    Place place;
  };

  PlateReferences() {
    pad = WidePlate();
    pocket = Shape("Pocket", Rectangle(20, 15, 45, 40), 12);
    hole = Shape("Pocket", Circle(70, 30, 8), 20);
    Update();
    DressUp("Chamfer", SelectAt(1, {0, 0, 20, 100, 0, 20}), 2);
    Update();
    DressUp("Fillet", SelectAt(1, {100, 0, 0, 100, 0, 18}), 5);
    Update();
  }

  void KeepAll() {
    for (const QORCell_var& cell : Face()->GetMainToolBody()->cells(-1)) {
      if (cell->GetDimension() == 3) continue;
      QORIFeaturize_var selection = Select(cell);
      Feature functional = selection->FeaturizeF(), relimited = selection->FeaturizeR();
      std::string number = std::to_string(kept.size());
      functional->SetName("Functional." + number);
      relimited->SetName("Relimited." + number);
      kept.push_back({functional->GetName().ToUtf8(), relimited->GetName().ToUtf8(),
                      TextOf(QORIMfBRep_var(relimited)->GetNamingReference()), PlaceOf(cell)});
    }
  }

  void ExpectAll(const char* when, long wider = 0) {
    SCOPED_TRACE(when);
    EXPECT_EQ(Update().find('!'), std::string::npos);
    QORIMfBRepFactory_var factory = model.container;
    std::map<std::string, Feature> features;
    for (const Feature feature : model.container->ListMembers("QORIMfBRep"))
      features[feature->GetName().ToUtf8()] = feature;
    for (auto [functional, relimited, text, place] : kept) {
      SCOPED_TRACE(text);
      for (int x : {1, 4})
        if (place[x] > 9000) place[x] += wider * 100;
      for (const Feature& feature : {features[functional], features[relimited]}) {
        EXPECT_EQ(feature->Update(nullptr), 0);
        EXPECT_EQ(PlacesOf(feature, Result()), Places{place});
      }
      QORNamingReference* reference = QORNamingPrintable(text).BuildReference();
      QORIMfBRep_var read =
          factory->CreateBRepFromNamingReference(reference, QORIMfBRep_var(features[relimited])->GetSupport());
      reference->Release();
      EXPECT_EQ(PlacesOf(read, Result()), Places{place});
      LifeCycleObject_var(read)->remove(0);
    }
  }

  Feature pad, pocket, hole;
  std::vector<Kept> kept;
};
}  // namespace

TEST_F(PlateReferences, LeadToTheSameCells) {
  KeepAll();
  EXPECT_EQ(kept.size(), 14u + 32 + 20);
  ExpectAll("as selected");
  auto expectSoundNames = [&] {
    for (int level : {1, 2, 3, 4})
      for (int option : {0, 1}) EXPECT_EQ(QORMfBRepDump::DumpGraph(model.Graph(), level, option), CheckOK);
    EXPECT_EQ(QORMfBRepCheck::CheckContainer(QORIContainer_var(model.container), CheckMode::Names, ""), CheckOK);
  };
  expectSoundNames();

  auto& journal = features::Journal::Get();
  int wider = journal.Begin();
  SetWidth(120);
  ExpectAll("in a wider plate", 20);
  expectSoundNames();
  journal.Commit();
  journal.Undo(wider, wider);
  journal.Redo(wider, wider);
  ExpectAll("after redo", 20);
  journal.Undo(wider, wider);
  ExpectAll("after undo");  // builds features, which ends the redo
  SetWidth(120);

  PocketAfter(pad, 50, 45, 60, 55, 5);
  ExpectAll("behind another pocket", 20);
  QORIPrtProceduralView_var(pocket)->Reorder(hole);
  QORIPrtManagement_var(part)->SetCurrentFeature(body);  // the whole body is shown again
  ExpectAll("in another order", 20);

  model.SaveAndLoad();
  part = model.Find("Part");
  ExpectAll("after loading", 20);
  SetWidth(130);
  ExpectAll("in a loaded plate that grows", 30);
}

TEST_F(References, ThatAreLostStopWhatUsesThem) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Feature other = QORIMechanicalRootFactory_var(model.container)->CreateTool("Other"),
          apart = Shape("Pad", Rectangle(200, 0, 210, 10), 10);
  QORIPrtManagement_var(part)->SetCurrentFeature(body);
  Update();
  for (const char* startUp : {"Fillet", "Chamfer"}) {
    SCOPED_TRACE(startUp);
    Feature shape = DressUp(startUp, SelectAt(1, {100, 0, 0, 100, 0, 20}), 5);
    EXPECT_EQ(Update(), shape->GetName().ToUtf8());
    double volume = Volume();

    Feature corner = PocketAfter(pad, 90, -5, 105, 10, 20);
    neighbours::SetParameter(apart, "FirstLength", neighbours::GetParameter(apart, "FirstLength") + 1);
    EXPECT_NE(Update().find(" ! "), std::string::npos);
    EXPECT_NE(ErrorOn(shape).find("The edge between Pad.1:r1 and Pad.1:r2 does not exist any more"), std::string::npos)
        << ErrorOn(shape);
    EXPECT_EQ(ErrorOn(pad) + ErrorOn(corner), "");
    EXPECT_TRUE(pad->IsUpToDate(nullptr) && corner->IsUpToDate(nullptr));
    EXPECT_EQ(other->Update(nullptr), 0);
    EXPECT_TRUE(apart->IsUpToDate(nullptr));

    // Without it, the part is whole; without what took the edge away, it is back.
    QORIMechanicalProperties_var(shape)->InActivate();
    EXPECT_EQ(Update().find(" ! "), std::string::npos);
    EXPECT_TRUE(part->IsUpToDate(nullptr));
    EXPECT_NEAR(Volume(), 120000 - 10 * 10 * 20, 1e-6);
    QORIMechanicalProperties_var(shape)->Activate();
    Delete(corner);
    EXPECT_EQ(Update(), shape->GetName().ToUtf8());
    EXPECT_EQ(ErrorOn(shape), "");
    EXPECT_NEAR(Volume(), volume, 1e-6);
    Delete(shape);
  }
}

// An edge that a shape works on can be exchanged for one that was there before the shape, not for one that it made.
TEST_F(References, OfAShapeLeadToWhatWasThereBeforeIt) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Update();
  Feature chamfer = DressUp("Chamfer", SelectAt(1, {0, 0, 20, 100, 0, 20}), 2);
  Update();
  QORIMfBRep_var edge = qor::ChildrenOf(chamfer, "QORIMfBRep")[1];
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] {
              edge->Modify(SelectAt(1, {0, 0, 18, 100, 0, 18}));
            }),
            "invalid selected object -> pas dans le scope du support ou pas d ancetre dans le scope du support ");
  EXPECT_EQ(edge->Modify(SelectAt(1, {0, 2, 20, 0, 60, 20})), 1);
  EXPECT_EQ(Update(), "Chamfer.1");
  EXPECT_EQ(PlacesOf(edge, nullptr), Places{PlaceAt(1, {0, 0, 20, 0, 60, 20})});
  EXPECT_NEAR(Volume(), 120000 - 2 * 60, 1e-6);
}

// The face goes by the name that the plate gave it, though the post comes before the plate.
TEST_F(References, ToMergedFacesStandOnWhatNamesThem) {
  Feature plate = WidePlate(), post = Shape("Pad", Rectangle(40, 35, 60, 55), 30);
  Update();
  QORIPrtProceduralView_var(plate)->Reorder(post);
  QORIPrtManagement_var(part)->SetCurrentFeature(body);
  Update();
  std::array<long, 6> bottom{0, 0, 0, 100, 60, 0};
  Feature functional = QORIFeaturize_var(SelectAt(2, bottom))->FeaturizeF();
  EXPECT_EQ(PlacesOf(functional, nullptr), Places{PlaceAt(2, bottom)});
}

TEST_F(References, StandForAllPiecesOfWhatWasWhole) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Update();
  DressUp("Chamfer", SelectAt(1, {0, 0, 20, 100, 0, 20}), 2);
  Update();
  EXPECT_NEAR(Volume(), 120000 - 2 * 100, 1e-6);
  PocketAfter(pad, 40, -5, 60, 10, 20);
  Update();
  EXPECT_NEAR(Volume(), 120000 - 20 * 10 * 20 - 2 * 80, 1e-6);
}

// A slot parts the lower face and its edges in front and behind. Then the ends of the left pieces are rounded.
TEST_F(References, StayOnTheirPieceWhenItsNeighboursAreRounded) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pocket", Rectangle(40, -5, 60, 65), 12);
  Update();

  struct {
    short dimension;
    std::array<long, 6> before, after;
  } cases[] = {{2, {0, 0, 0, 40, 60, 0}, {4, 0, 0, 37, 60, 0}},
               {2, {60, 0, 0, 100, 60, 0}, {60, 0, 0, 100, 60, 0}},
               {1, {0, 0, 0, 40, 0, 0}, {4, 0, 0, 37, 0, 0}},
               {1, {60, 60, 0, 100, 60, 0}, {60, 60, 0, 100, 60, 0}}};

  std::vector<QORIMfBRep_var> pieces;
  for (auto& one : cases) pieces.push_back(QORIFeaturize_var(SelectAt(one.dimension, one.before))->FeaturizeR());
  DressUp("Fillet", SelectAt(1, {40, 0, 0, 40, 60, 0}), 3);
  Update();
  DressUp("Fillet", SelectAt(1, {0, 0, 0, 0, 60, 0}), 4);
  Update();
  for (size_t i = 0; i < pieces.size(); ++i)
    EXPECT_EQ(PlacesOf(pieces[i], Result()), Places{PlaceAt(cases[i].dimension, cases[i].after)});
}

// Slots come and go in an edge with a chamfer on one of its pieces: all that becomes one with that is chamfered, too,
// however often others part it.
TEST_F(References, ToAPieceTakeInWhatBecomesOneWithIt) {
  constexpr long Length = 100, Width = 4;
  using Pieces = std::vector<std::array<long, 2>>;
  std::mt19937 random(1);
  Feature pad = Shape("Pad", Rectangle(0, 0, Length, 60), 20);
  std::map<long, Feature> slots;  // by where they begin
  auto change = [&] {
    const long place = 10 + 10 * long(random() % 8);
    if (slots.count(place))
      Delete(slots.extract(place).mapped());
    else
      slots[place] = PocketAfter(pad, place, -5, place + Width, 10, 20);
    EXPECT_EQ(Update().find('!'), std::string::npos);
  };
  auto pieces = [&] {
    Pieces found{{0, Length}};
    for (auto& [place, slot] : slots) {
      found.back()[1] = place;
      found.push_back({place + Width, Length});
    }
    return found;
  };
  for (int round = 0; round < 10; ++round) {
    for (int i = 0; i < 3; ++i) change();
    Pieces chamfered = pieces();
    chamfered = {chamfered[random() % chamfered.size()]};
    const auto [from, to] = chamfered[0];
    Feature chamfer = DressUp("Chamfer", SelectAt(1, {from, 0, 20, to, 0, 20}), 2);
    for (int step = 0; step < 6; ++step) {
      SCOPED_TRACE("chamfer " + std::to_string(round) + ", step " + std::to_string(step));
      change();
      Pieces now = pieces();
      std::erase_if(now, [&](auto& piece) {
        return std::ranges::none_of(chamfered, [&](auto& was) { return was[0] < piece[1] && piece[0] < was[1]; });
      });
      chamfered = now;
      double volume = 120000 - 200. * Width * double(slots.size());
      for (auto [begin, end] : chamfered) volume -= 2 * double(end - begin);
      ASSERT_NEAR(Volume(), volume, 1e-6);
    }
    Delete(chamfer);
  }
}

// Two slots part an edge. Each is drawn anew, where the other one covers it or it covers the other one.
TEST_F(References, ToAPieceAreNotLedToItsNeighbourByWhatMovesOverIt) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Feature left = Rectangle(20, -5, 30, 10), right = Rectangle(70, -5, 80, 10);
  for (const Feature& slot : {left, right}) Shape("Pocket", slot, 20);
  Update();
  QORIMfBRep_var middle = QORIFeaturize_var(SelectAt(1, {30, 0, 20, 70, 0, 20}))->FeaturizeR();
  auto placesWith = [&](const Feature& slot, double x1, double x2) {
    QORListValQORISpecObject_var lines = qor::ChildrenOf(slot, "QORI2DGeomReport");
    const double corners[][2] = {{x1, -5}, {x2, -5}, {x2, 10}, {x1, 10}};
    for (int i = 0; i < 4; ++i) {
      auto &from = corners[i], &to = corners[(i + 1) % 4];
      neighbours::WriteDrawn(lines[i + 1], {from[0], from[1], to[0], to[1]});
    }
    Update();
    Places places;
    Flush(qor::Guard([&] { places = PlacesOf(middle, Result()); }));
    return places;
  };
  EXPECT_EQ(placesWith(left, 72, 78), Places{PlaceAt(1, {0, 0, 20, 70, 0, 20})});
  EXPECT_EQ(placesWith(left, 20, 30), Places{PlaceAt(1, {30, 0, 20, 70, 0, 20})});
  EXPECT_EQ(placesWith(right, 10, 80), Places());
}

// The other piece of the edge was cut away when this one was selected. It comes back, and then a slot parts this one.
TEST_F(References, ToAPieceDoNotTakeInThoseThatComeBack) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pocket", Rectangle(20, -5, 40, 10), 20);
  Update();
  Feature chamfer = DressUp("Chamfer", SelectAt(1, {0, 0, 20, 20, 0, 20}), 3);
  Update();
  QORIMfBRep_var piece = QORIFeaturize_var(SelectAt(1, {40, 0, 20, 100, 0, 20}))->FeaturizeR();
  Delete(chamfer);
  Update();
  EXPECT_EQ(PlacesOf(piece, Result()), Places{PlaceAt(1, {40, 0, 20, 100, 0, 20})});

  QORIMfBRep_var front = QORIFeaturize_var(SelectAt(1, {0, 0, 20, 0, 60, 20}))->FeaturizeR();
  DressUp("Fillet", SelectAt(1, {0, 0, 0, 0, 0, 20}), 5);
  Update();
  QORIMfBRep_var shorter = QORIFeaturize_var(SelectAt(1, {0, 5, 20, 0, 60, 20}))->FeaturizeR();
  PocketAfter(pad, -5, 20, 10, 30, 20);
  Update();
  for (auto& whole : {front, shorter})
    EXPECT_EQ(PlacesOf(whole, Result()),
              (Places{PlaceAt(1, {0, 5, 20, 0, 20, 20}), PlaceAt(1, {0, 30, 20, 0, 60, 20})}));
}

// A round wall meets the front twice, on the left and on the right, where something is in the way at first.
TEST_F(References, ToAnEdgeOfARoundWallStayOnItsSide) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pad", Circle(50, 0, 10), 20);
  Feature away = Shape("Pocket", Rectangle(55, -15, 65, 5), 20);
  Update();
  QORIMfBRep_var left = QORIFeaturize_var(SelectAt(1, {40, 0, 0, 40, 0, 20}))->FeaturizeR();
  Delete(away);
  Update();
  EXPECT_EQ(PlacesOf(left, Result()), Places{PlaceAt(1, {40, 0, 0, 40, 0, 20})});
}

// Walls of a block and a pocket lie in one plane and are one face. What is left of its upper edge belongs to the
// pocket.
TEST_F(References, ToAnEdgeOfAMergedWallStayWithItsShape) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 5);
  Shape("Pad", Rectangle(75, 15, 80, 30), 20);
  Shape("Pocket", Rectangle(80, 0, 105, 20), 5);
  Update();
  QORIBRepAccess_var upper = SelectAt(1, {80, 20, 5, 80, 30, 5});
  QORIMfBRep_var selected = QORIFeaturize_var(upper)->FeaturizeR();
  EXPECT_EQ(PlacesOf(selected, Result()), Places{PlaceAt(1, {80, 20, 5, 80, 30, 5})});
  DressUp("Chamfer", upper, 4);
  Update();
  Places places;
  Flush(qor::Guard([&] { places = PlacesOf(selected, Result()); }));
  EXPECT_EQ(places, Places());
}

// Houses side by side, or hanging from above.
static QORISpecObject_var DrawSkyline(const QORISpecObject_var& sketch, const std::vector<int>& heights, bool hangs) {
  double ground = hangs ? 40 : 0;
  std::vector<QORMathPoint2D> corners{{0, ground}};
  for (std::size_t house = 0; house < heights.size(); ++house)
    for (double x : {house * 10., house * 10. + 10})
      corners.push_back({x, ground + (hangs ? -10 : 10) * heights[house]});
  corners.push_back({heights.size() * 10., ground});
  for (std::size_t i = 1; i + 1 < corners.size();) {  // roofs of one height are one line
    QORMathVector2D back = corners[i] - corners[i - 1], on = corners[i + 1] - corners[i];
    back.IsParallel(on) ? void(corners.erase(corners.begin() + long(i))) : void(++i);
  }
  for (std::size_t i = 0; i < corners.size(); ++i)
    QORI2DWFFactory_var(sketch)->CreateLine(corners[i], corners[(i + 1) % corners.size()]);
  return sketch;
}

TEST_F(References, ToWallsHoldWhereAnotherOutlineHasThem) {
  struct Wall {
    Place place;
    QORMathVector outwards;
    QORIMfBRep_var plane, face;  // the plane of it is known by any piece

    // How long both run together in one plane, looking the same way.
    long GetCommon(const Wall& other) const {
      long length = (outwards - other.outwards).Norm() > 0.1 ? 0 : 100000;
      for (int i : {1, 2}) {
        long common = std::min(place[i + 3], other.place[i + 3]) - std::max(place[i], other.place[i]);
        bool isAcross = place[i] == place[i + 3];
        length = std::min(length, !isAcross ? std::max(0L, common) : common ? 0 : length);
      }
      return length;
    }
  };

  auto walls = [this] {
    std::vector<Wall> found;
    for (const QORCell_var& face : Face()->GetMainToolBody()->cells(2)) {
      QORIBRepAccess_var picked = Select(face);
      QORIFeaturize_var selected = picked;
      QORMathVector normal = QORMfTopoServices::GetPlane(face).GetNormal();
      if (std::abs(normal.GetZ()) < 0.5)
        found.push_back({PlaceOf(face), QORIOrientation_var(picked)->GetOrientation(nullptr) * normal,
                         selected->FeaturizeF(), selected->FeaturizeR()});
    }
    return found;
  };
  auto find = [this](const QORIMfBRep_var& selection) {
    Places places;
    Flush(qor::Guard([&] { places = PlacesOf(selection, Result()); }));
    return places;
  };

  std::mt19937 random(1);
  std::vector<int> heights(9, 2);
  Feature outline = DrawSkyline(NewSketch(), heights, false), pad = Shape("Pad", outline, 10);
  int whole = 0, parted = 0, lost = 0;
  for (int row = 0; row < 40; ++row) {
    SCOPED_TRACE(row);
    EXPECT_EQ(Update().find('!'), std::string::npos);
    std::vector<Wall> before = walls();
    for (int height : {2, 2, 2, 2, 2, 1}) heights[random() % 9] = height;
    Feature next = DrawSkyline(NewSketch(), heights, random() % 8 == 0);
    next->Update(nullptr);
    EXPECT_EQ(QORIReplace_var(pad)->Replace("Profile", next, outline), S_OK);
    outline = next;
    EXPECT_EQ(Update().find('!'), std::string::npos);
    std::vector<Wall> after = walls();
    for (const Wall& wall : before) {
      std::map<long, Places> pieces;  // by their length
      Places all;
      for (const Wall& other : after)
        if (long common = wall.GetCommon(other)) {
          pieces[common].push_back(other.place);
          all.push_back(other.place);
        }
      ++(all.empty() ? lost : all.size() == 1 ? whole : parted);
      EXPECT_EQ(find(wall.face), all.size() == 1 ? all : Places());
      Places known = find(wall.plane);
      ASSERT_EQ(known.size(), std::min<std::size_t>(all.size(), 1));
      EXPECT_TRUE(known.empty() || std::ranges::count(pieces.rbegin()->second, known[0]));
    }
  }
  EXPECT_GT(std::min({whole, parted, lost}), 5);
}

// A groove parts the side of a plate below a block. Once it ends at the block, the other two pieces touch in a corner.
TEST_F(References, ToAPieceOfAFaceDoNotTakeInThoseThatTouchEachOther) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pad", Rectangle(0, 40, 50, 50), 30);
  Feature groove = Shape("Pocket", Circle(0, 35, 15), 25);
  Update();
  QORIMfBRep_var piece = QORIFeaturize_var(SelectAt(2, {0, 0, 0, 0, 20, 20}))->FeaturizeR();
  neighbours::SetParameter(groove, "FirstLength", 20);
  Update();
  EXPECT_EQ(PlacesOf(piece, Result()), Places{PlaceAt(2, {0, 0, 0, 0, 20, 20})});
}

// A wall stands across two plates that are one shape, and meets their tops twice. Then the first plate goes.
TEST_F(References, ToWhereAWallMeetsAShapeDoNotGoToWhereItMeetsItAgain) {
  Feature plates = NewSketch();
  DrawRectangle(plates, 0, 0, 30, 60);
  DrawRectangle(plates, 70, 0, 100, 60);
  Shape("Pad", plates, 20);
  Shape("Pad", Rectangle(-10, 30, 110, 50), 40);
  Update();
  QORIMfBRep_var foot = QORIFeaturize_var(SelectAt(1, {0, 30, 20, 30, 30, 20}))->FeaturizeR();
  Shape("Pocket", Rectangle(-20, -10, 50, 70), 50);
  Update();
  Places places;
  Flush(qor::Guard([&] { places = PlacesOf(foot, Result()); }));
  EXPECT_EQ(places, Places());
}

// Where cuts along two rims met, there was a small face between them once.
TEST_F(References, ToARimThatWasCutHoldWithoutWhatFilledItsCorners) {
  const Feature drawn[] = {Circle(0, 0, 10), Circle(15, 0, 8)};
  const Feature shapes[] = {Shape("Pad", drawn[0], 20), Shape("Pad", drawn[1], 20)};
  Update();
  QORListValQORISpecObject_var rims;
  for (auto& cell : Face()->GetMainToolBody()->cells(1))
    if (PlaceOf(cell)[3] == 2000) rims.Append(QORIFeaturize_var(Select(cell))->FeaturizeR());
  const Feature chamfer = neighbours::MakeDressUp(part, "Chamfer", rims);
  neighbours::SetParameter(chamfer, "Length", 1);
  Update();

  auto made = [](const Feature& by, const std::string& from) {
    return "F(" + std::to_string(QORMfGetDiezele(by)) + "," + from + ")";
  };
  const std::string patch = made(Result(), "");
  std::string walls[2], cuts[2];
  for (int i : {0, 1}) {
    walls[i] = made(shapes[i], "0," + made(drawn[i], "r1"));
    cuts[i] = made(Result(), "," + walls[i] + "," + FaceOf(shapes[i], 2));
  }
  auto where = [&](const std::string& face, const std::string& begin, const std::string& end) {
    const std::string ends = ";S(C(" + patch + begin + ")),T(C(" + patch + end + "))";
    return Where("E(" + face + "," + cuts[0] + ends + ends + ")", chamfer);
  };
  const std::string wall = "," + walls[0], other = "," + walls[1], cut = "," + cuts[0], next = "," + cuts[1],
                    top = FaceOf(shapes[0], 2);
  EXPECT_EQ(where(walls[0], cut + wall + other + next, next + other + wall + cut), "-10 -10 19 9 10 19");
  EXPECT_EQ(where(top, "," + top + cut, cut + "," + top), "-9 -9 20 9 9 20");
}

// Parts of a round wall may have become one face since.
TEST_F(References, ToAPartOfARimLeadToAllOfItOnceItIsOne) {
  const Feature drawn = Circle(0, 0, 10), shape = Shape("Pad", drawn, 20), other = Shape("Pad", Circle(15, 0, 8), 20);
  Update();
  const std::string wall = "F(" + std::to_string(QORMfGetDiezele(shape)) + ",0,F(" +
                           std::to_string(QORMfGetDiezele(drawn)) + ",r1))",
                    both = wall + "," + FaceOf(shape, 2);
  for (const std::string& corner : {"C(" + both, "V(" + wall + "," + both}) {
    const std::string ends = ";S(" + corner + ";#2/2)),T(" + corner + ";#1/2))";
    EXPECT_EQ(Where("E(" + both + ends + ends + ")", other), "-10 -10 20 9 10 20");
  }
}

// Where roundings meet at inner corners, saved parts tell by the axis of one of them which of its borders is meant.
TEST_F(References, ToBordersOfRoundingsHoldWhereTheseMeetAtInnerCorners) {
  const Feature drawn[] = {Rectangle(0, 0, 100, 80), Circle(50, 80, 10), Circle(40, 40, 12), Circle(50, 40, 6)};
  Feature shapes[4];
  for (int i : {0, 1, 2, 3}) shapes[i] = Shape("Pad", drawn[i], i < 2 ? 20 : 30);
  Update();
  auto made = [](const Feature& by, const std::string& from) {
    return "F(" + std::to_string(QORMfGetDiezele(by)) + "," + from + ")";
  };
  auto wall = [&](int shape, const char* line) { return made(shapes[shape], "0," + made(drawn[shape], line)); };
  auto where = [&](const Feature& shape, const std::string& face, const std::string& rounded, const char* end) {
    const std::string ends = std::string(";") + end + "(" + rounded + ")";
    return Where("E(" + face + "," + rounded + ends + ends + ")", shape);
  };

  const std::string top = FaceOf(shapes[3], 2);
  const Feature rim = Workpiece::DressUp("Fillet", shapes[3], EdgeOf(wall(3, "r1"), top), 2);
  Update();
  EXPECT_EQ(where(rim, FaceOf(shapes[2], 2), made(Result(), "," + wall(3, "r1") + "," + top), "U"),
            "51 36 30 54 44 30");

  const Feature below = DressUp("Fillet", SelectAt(2, {0, 0, 0, 100, 90, 0}), 2);
  Update();
  const std::string bottom = "," + FaceOf(shapes[0], 1), front = made(Result(), "," + wall(0, "r1") + bottom);
  EXPECT_EQ(where(below, made(Result(), "," + wall(0, "r4") + bottom), front, "L"), "0 0 0 2 2 2");
}

// Two pockets part the front edge, and a groove shortens one of the two edges in which a round wall meets the front.
TEST_F(References, ToAPieceHaveTheEdgeThatWasMadeAsTheirFunctionalForm) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pad", Circle(50, 8, 10), 40);
  Shape("Pocket", Rectangle(10, -10, 15, 20), 20);
  Shape("Pocket", Rectangle(70, -10, 80, 20), 20);
  Shape("Pocket", Rectangle(52, -10, 60, 70), 5);
  Update();

  struct {
    std::array<long, 6> piece, made;
  } cases[] = {{{80, 0, 20, 100, 0, 20}, {0, 0, 20, 100, 0, 20}},
               {{56, 0, 5, 56, 0, 20}, {56, 0, 0, 56, 0, 20}},
               {{44, 0, 0, 44, 0, 20}, {44, 0, 0, 44, 0, 20}}};

  for (auto& [piece, made] : cases) {
    QORIFeaturize_var selection = SelectAt(1, piece);
    QORIFeaturize_var functional = selection->FeaturizeF(), relimited = selection->FeaturizeR();
    QORNamingReference* reference = QORIMfBRep_var(relimited)->GetNamingReference();
    Feature read = QORIMfBRepFactory_var(model.container)->CreateBRepFromNamingReference(reference, nullptr);
    reference->Release();
    EXPECT_TRUE(QORIMfBRep_var(functional)->IsSameBRep(selection));
    for (const Feature& edge :
         {Feature(functional), functional->FeaturizeF(MfDuplicateFeature), relimited->FeaturizeF(), read})
      EXPECT_EQ(PlacesOf(edge, nullptr), Places{PlaceAt(1, made)});
  }
}

// The lower face is one with that of the first pad.
TEST_F(References, ToThePlaneBelowAShapePointAwayFromIt) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Feature second = Shape("Pad", Rectangle(50, 20, 150, 40), 40);
  Update();
  QORPlane_var below = QORIMfBRepFactory_var(model.container)->CreateBoundingPlane(second, "Below", nullptr);
  EXPECT_NEAR(below->GetMathPlane().GetNormal().GetZ(), -1, 1e-9);
}

// All who pick a cell share one selection. What some ask of its neighbours changes nothing for the others.
TEST_F(References, ArePickedAsWhatTheyAreAndWhereTheyAre) {
  QORBrpScope* scope = QORMfBRepUtils::GetScope(Face()->GetReferencePlanes()[1]);
  QORBody_var sheet = scope->GetAssociatedObject(1);
  QORIBRepAccess_var edge = QORBRepDecode(*sheet->cells(1).begin(), scope);
  for (const QORCell_var& corner : sheet->cells(0)) QORIMove_var(QORBRepDecode(corner, scope))->GetMovable();
  EXPECT_FALSE(QORIRSur_var(edge));
  EXPECT_TRUE(QORIFeaturize_var(edge)->FeaturizeR());

  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pocket", Rectangle(20, 15, 45, 40), 12);
  Update();
  QORIBRepAccess_var side = SelectAt(2, {0, 0, 0, 100, 0, 20});
  Feature functional = QORIFeaturize_var(side)->FeaturizeF();
  functional->Update(nullptr);
  QORIMove_var(functional)->GetMovable();
  EXPECT_TRUE(side->GetSelectingFeature() == Result());
}

// The part is saved before it was updated without the shape, whose names others still descend from.
TEST_F(References, KnowTheirHistoryThoughAShapeInItIsLost) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Feature hole = Shape("Pocket", Circle(20, 20, 5), 20);
  Shape("Pocket", Circle(70, 30, 5), 20);
  Update();
  Delete(hole);
  for (const char* when : {"before", "after"}) {
    SCOPED_TRACE(when + std::string(" loading"));
    QORListValQORISpecObject_var features = SelectAt(2, {0, 0, 20, 100, 60, 20})->ListModificationFeatures();
    EXPECT_GT(features.Size(), 0);
    QORMfBRepDump::DumpGraph(model.Graph(), 4, 0);
    model.SaveAndLoad();
    part = model.Find("Part");
    body = Face()->GetMainTool();
  }
}

// A plate with two notches in front, at 20 and at 60, and a hole behind them whose upper rim a groove parts. What was
// selected there is looked for after a change before it.
namespace {
struct Notched : References {
  void TestBody() override {}  // each case has a part of its own

  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20), first = Shape("Pocket", Circle(20, 0, 5), 20),
          second = Shape("Pocket", Circle(60, 0, 5), 20), hole = Shape("Pocket", Circle(50, 30, 10), 20),
          groove = Shape("Pocket", Rectangle(-10, 22, 110, 38), 20, -15);
};
}  // namespace

TEST(ReferencesToPieces, NeverLeadToTheNeighbour) {
  auto cut = [](double from, double to, double depth = 20) {
    return [=](Notched& part) { part.Shape("Pocket", part.Rectangle(from, -10, to, 70), depth); };
  };
  auto drop1 = [](Notched& part) { part.Delete(part.first); };
  auto drop2 = [](Notched& part) { part.Delete(part.second); };
  auto dropBoth = [](Notched& part) {
    part.Delete(part.first);
    part.Delete(part.second);
  };

  struct {
    short dimension;
    std::array<long, 6> selected;
    std::function<void(Notched&)> change;
    std::array<long, 6> found;  // all 0 when it is gone
  } cases[] = {
      {1, {0, 0, 20, 15, 0, 20}, cut(-1, 20), {}},
      {1, {0, 0, 20, 15, 0, 20}, cut(-1, 5), {5, 0, 20, 15, 0, 20}},
      {1, {0, 0, 20, 15, 0, 20}, cut(10, 30), {0, 0, 20, 10, 0, 20}},
      {1, {0, 0, 20, 15, 0, 20}, drop1, {0, 0, 20, 55, 0, 20}},
      {1, {25, 0, 20, 55, 0, 20}, cut(22, 58), {}},
      {1, {25, 0, 20, 55, 0, 20}, cut(-1, 30), {30, 0, 20, 55, 0, 20}},
      {1, {25, 0, 20, 55, 0, 20}, drop2, {25, 0, 20, 100, 0, 20}},
      {1, {25, 0, 20, 55, 0, 20}, dropBoth, {0, 0, 20, 100, 0, 20}},
      {2, {0, 0, 0, 15, 0, 20}, cut(-1, 20), {}},
      {2, {0, 0, 0, 15, 0, 20}, cut(-1, 5), {5, 0, 0, 15, 0, 20}},
      {2, {0, 0, 0, 15, 0, 20}, drop1, {0, 0, 0, 55, 0, 20}},
      {2, {25, 0, 0, 55, 0, 20}, cut(22, 58), {}},
      {2, {25, 0, 0, 55, 0, 20}, dropBoth, {0, 0, 0, 100, 0, 20}},
      {0, {15, 0, 20, 15, 0, 20}, cut(-1, 20), {}},
      {0, {25, 0, 20, 25, 0, 20}, cut(50, 70), {25, 0, 20, 25, 0, 20}},
      // The other half of the rim is parted as well: there are as many pieces as before.
      {1,
       {44, 20, 20, 56, 22, 20},
       [](Notched& part) {
         part.Shape("Pocket", part.Rectangle(-10, 5, 110, 25), 20);
         part.Shape("Pocket", part.Rectangle(48, 30, 52, 70), 20);
       },
       {}},
      {1, {44, 38, 20, 56, 40, 20}, cut(-10, 46), {46, 38, 20, 56, 40, 20}},
  };

  int row = 0;
  for (auto& [dimension, selected, change, found] : cases) {
    SCOPED_TRACE(row++);
    Notched part;
    part.Update();
    QORIMfBRep_var reference = QORIFeaturize_var(part.SelectAt(dimension, selected))->FeaturizeR();
    change(part);
    part.Update();
    Places places;
    Flush(qor::Guard([&] { places = PlacesOf(reference, part.Result()); }));
    bool isGone = found == decltype(found){};
    EXPECT_EQ(places, isGone ? Places() : Places{PlaceAt(dimension, found)});
  }
}

// What stands on edges and faces that the hole before it does not make needs no hole.
TEST(ReferencesToCells, NeedOnlyWhatMadeThem) {
  struct Drilled : References {
    void TestBody() override {}

    Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20), hole = Shape("Pocket", Circle(50, 30, 10), 20);
  };

  struct {
    const char* what;
    std::function<QORISpecObject_var(Drilled&)> make;
    double added;
  } cases[] = {{"a chamfer",
                [](Drilled& part) {
                  return part.DressUp("Chamfer", part.SelectAt(1, {0, 0, 20, 100, 0, 20}), 2);
                },
                -200},
               {"a pad on a face",
                [](Drilled& part) {
                  QORIFeaturize_var face = part.SelectAt(2, {0, 0, 0, 0, 60, 20});
                  QORISpecObject_var sketch = neighbours::MakeSketch(part.part, face->FeaturizeR());
                  QORI2DWFFactory_var(sketch)->CreateCircle({0, 0}, 5);
                  return part.Shape("Pad", sketch, 4);
                },
                M_PI * 25 * 4}};

  for (auto& [what, make, added] : cases) {
    SCOPED_TRACE(what);
    Drilled part;
    part.Update();
    QORISpecObject_var shape = make(part);
    EXPECT_EQ(part.Update().find(" ! "), std::string::npos);
    double volume = part.Volume();
    QORIPrtProceduralView_var(part.hole)->Reorder(shape);
    QORIPrtManagement_var(part.part)->SetCurrentFeature(part.body);
    EXPECT_EQ(part.Update().find(" ! "), std::string::npos);
    EXPECT_NEAR(part.Volume(), volume, 1e-6);
    QORIPrtProceduralView_var(shape)->Reorder(part.hole);
    QORIPrtManagement_var(part.part)->SetCurrentFeature(part.body);
    part.Update();
    part.Delete(part.hole);
    EXPECT_EQ(part.Update().find(" ! "), std::string::npos);
    EXPECT_NEAR(part.Volume(), 120000 + added, 1e-6);
  }
}

// --- Selections that change while the part changes ---

namespace {
struct ChangingSelections : References {
  static constexpr short dimensions[] = {1, 1, 2, 0, 1};

  int Below(int end) { return int(random() % end); }

  QORIBRepAccess_var Pick(short dimension) {
    std::vector<QORCell_var> cells;
    for (const QORCell_var& cell : Face()->GetMainToolBody()->cells(dimension)) cells.push_back(cell);
    return Select(cells[Below(int(cells.size()))]);
  }

  Feature Selection(int i) const { return model.Find(("Selection." + std::to_string(i)).c_str()); }

  // Where its cells lie, as it keeps them and as they are found anew. Its own body has as many.
  static std::string See(const Feature& feature, short dimension) {
    if (QORIUpdateError_var(feature)->TestExistingUpdateError()) return "lost";
    QORIMfBRep_var selection = feature;
    Places kept = PlacesOf(selection, nullptr), found;
    for (const QORIBRepAccess_var cell : selection->ResolveBRep(nullptr))
      found.push_back(PlaceOf(cell->GetSelectingCell()));
    std::ranges::sort(found);
    EXPECT_EQ(kept, found);
    QORBody_var own = selection->GetBody();
    EXPECT_EQ(own ? own->cells(dimension).Size() : 0, int(kept.size()));
    return testing::PrintToString(kept);
  }

  std::string SeeAll() const {
    std::string all;
    for (int i = 0; i < int(std::size(dimensions)); ++i) all += See(Selection(i), dimensions[i]) + "\n";
    return all;
  }

  void Change() {
    int chosen = Below(int(std::size(dimensions))), x = Below(80), y = Below(40);
    QORIMfBRep_var selection = Selection(chosen);
    QORIMechanicalProperties_var pocket = model.Find("Pocket.1");
    switch (Below(5)) {
      case 0:
        return neighbours::SetParameter(model.Find("Pad.1"), "FirstLength", 20 + Below(5));
      case 1:
        return void(pocket->IsInactive() ? pocket->Activate() : pocket->InActivate());
      case 2:
        return void(Shape("Pocket", Rectangle(x, y, x + 15, y + 15), 5 + Below(20)));
      case 3:
        return void(selection->Modify(Pick(dimensions[chosen])));
      default:
        selection->GetBody(BodyMode::Permanent);
    }
  }

  void UpdateAll() {
    Update();
    for (int i = 0; i < int(std::size(dimensions)); ++i) Selection(i)->Update(nullptr);
  }

  std::mt19937 random{3};
};
}  // namespace

TEST_F(ChangingSelections, AreAsTheyWereAfterUndoAndLoading) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pocket", Rectangle(40, 20, 60, 40), 10);
  Update();
  QORIFeaturize_var rim = SelectAt(1, {40, 20, 0, 60, 20, 0});
  const Feature selections[] = {QORIFeaturize_var(Pick(1))->FeaturizeR(), QORIFeaturize_var(Pick(1))->FeaturizeF(),
                                QORIFeaturize_var(Pick(2))->FeaturizeR(), QORIFeaturize_var(Pick(0))->FeaturizeF(),
                                rim->FeaturizeIntersection()};
  for (int i = 0; i < int(std::size(selections)); ++i)
    selections[i]->SetName(("Selection." + std::to_string(i)).c_str());

  auto& journal = features::Journal::Get();
  std::vector<std::string> states{SeeAll()};
  std::vector<int> steps;
  for (int round = 0; round < 40; ++round) {
    SCOPED_TRACE(round);
    std::size_t undone = Below(4) ? 0 : Below(int(steps.size()) + 1);
    if (undone) {
      std::size_t now = steps.size() - undone;
      journal.Undo(steps[now], steps.back());
      ASSERT_EQ(SeeAll(), states[now]);
      journal.Redo(steps[now], steps.back());
      ASSERT_EQ(SeeAll(), states.back());
    } else if (!Below(8)) {
      model.SaveAndLoad();
      part = model.Find("Part");
      body = Face()->GetMainTool();
      UpdateAll();
      states = {states.back()};
      steps.clear();
      ASSERT_EQ(SeeAll(), states.back());
    } else {
      steps.push_back(journal.Begin());
      Change();
      UpdateAll();
      journal.Commit();
      states.push_back(SeeAll());
    }
  }
}
