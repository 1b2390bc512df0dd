// Constraints that place the components of a product.
#include <filesystem>
#include <memory>
#include <random>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathLine.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMechanicalEvents.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/solving/blocs/QORMfDrag.h"
#include "features/LifeCycleObject.h"
#include "features/QORILinkableObject.h"
#include "features/QORIPersistent.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "neighbours/assembly/QORIUsrCstFactory.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/testing/Workpiece.h"
#include "products/QORIAProduct.h"
#include "products/QORIAsmPiecesFactory.h"
#include "products/QORIMovable.h"
#include "products/QORIMove.h"
#include "products/services.h"
#include "solver/QORSolverSession.h"
#include "system/events.h"

namespace {
// Two blocks of 100 x 60 x 10 in a product.
struct Assembly : Workpiece {
  Assembly() {
    Update();
    document = QORDocument::Create(path.c_str(), "QORProduct");
    Init();
    for (auto* component : {&first, &second})
      *component = QORIAProduct_var(root)->AddComponent(Face()->GetRootProduct());
    factory = GetAsmStartupFactory(root);
  }

  ~Assembly() override { document->Close(); }

  void Init() {
    QORInit_var(QORBaseUnknown_var(document))->Init(0);
    root = VMKGiveDocRootProduct(QORBaseUnknown_var(document));
  }

  void SaveAndLoad() {
    model.document->SetStorageName((path.string() + ".QORPart").c_str());  // it is written as well
    document->Save(path.c_str());
    document->Close();
    document = QORDocument::Create(path.c_str(), "QORProduct");
    QORIPersistent_var(QORBaseUnknown_var(document))->Load(path.c_str(), 0);
    std::filesystem::remove(path);
    std::filesystem::remove(model.document->GetPlace());
    Init();
    QORListValQORBaseUnknown_var components = QORIAProduct_var(root)->ListProducts();
    first = components[1];
    second = components[2];
  }

  // Counts what the container tells of changed constraints.
  void Listen() {
    qor::Subscribe(
        root->GetImpl(), QORIMechanicalEvents_var(GetAsmStartupFactory(root)), "OnModifyCst",
        [this](const char*, void*, QORNotification*, void*, long) { ++told; }, nullptr);
  }

  // The top or the bottom face, as the active product sees it.
  QORIConnector_var Pick(const QORIProduct_var& component, double height, const QORIProduct_var& active) {
    QORBody_var body;
    QORIShapeInOutAccess_var(block)->GetBodyOUT(body);
    for (const QORCell_var& face : body->cells(2)) {
      double low[3], high[3];
      face->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
      if (low[2] == height && high[2] == height)
        return ConnectorOf(QORMfBRepUtils::GetBRepAccess(face, QORMfBRepUtils::GetScope(block), ElementType::Face),
                           component, active);
    }
    return nullptr;
  }

  // The lower one is fixed, the upper one is to lie on it.
  QORICst_var Seat(const QORIProduct_var& lower, const QORIProduct_var& upper, const QORIProduct_var& active) {
    QORIContainer_var container = GetAsmStartupFactory(active);
    fix = CreateConstraint(AsmFix, container, {ConnectorOf(lower, lower, active)});
    QORIConnector_var top = Pick(lower, 10, active), bottom = Pick(upper, 0, active);
    QORListPtrQORMfPossibleCst possible = TestConstraintsType(container, top, bottom, {AsmOCoincid, AsmCoincidence});
    EXPECT_EQ(possible.Size(), 1);
    std::unique_ptr<QORMfPossibleCst> only(possible[1]);
    return QORICstFactory_var(container)->CreatePossibleConstraint(only.get(), QORCstVal_Mode_Constrained);
  }

  QORICst_var Seat() { return Seat(first, second, root); }

  void Place(const QORIProduct_var& component, const QORMathTransformation& place) {
    QORIMovable_var(component)->PutAt(place, nullptr, 1);
  }

  std::string PlaceOf(const QORIProduct_var& component) {
    QORMathVector place = QORIMovable_var(component)->WorldPlace().GetVector();
    std::string text;
    for (double number : {place.GetX(), place.GetY(), place.GetZ()})
      text += (text.empty() ? "" : " ") + std::to_string(std::lround(number));
    return text;
  }

  Feature block = Shape("Pad", Rectangle(0, 0, 100, 60), 10);
  std::filesystem::path path =
      std::filesystem::temp_directory_path() / ("blocks" + std::to_string(getpid()) + ".QORProduct");
  QORDocument* document;
  QORIProduct_var root, first, second;
  QORIContainer_var factory;
  QORICst_var fix;
  int told = 0;
};
}  // namespace

TEST_F(Assembly, AConstraintSeatsAComponent) {
  Place(second,
        QORMathTransformation(QORMathVector(7, 5, 40)) * QORMathTransformation(QORMathLine(QORMathO, QORMathI), 10));
  QORICst_var seat = Seat();
  EXPECT_EQ(seat->ReadStatus(), CstStatus_False);
  Feature(root)->Update(nullptr);
  EXPECT_EQ(seat->ReadStatus(), CstStatus_True);
  EXPECT_EQ(PlaceOf(first) + " | " + PlaceOf(second), "0 0 0 | 7 4 10");

  QORIBloc_var held;
  EXPECT_EQ(QORAsmGetActiveFatherFixT(first, held), 1);
  EXPECT_TRUE(held == first);
  EXPECT_EQ(QORAsmGetActiveFatherFixT(second, held), 0);
  LifeCycleObject_var(fix)->remove(0);
  EXPECT_EQ(QORAsmGetActiveFatherFixT(first, held), 0);

  LifeCycleObject_var(second)->remove(0);
  EXPECT_EQ(seat->ReadStatus(), CstStatus_False_Broken);
  Feature(root)->Update(nullptr);
  EXPECT_EQ(PlaceOf(first), "0 0 0");
}

// A fix holds a component wherever somebody puts it, unless it remembers the place.
TEST_F(Assembly, AFixCanRememberItsPlace) {
  Place(first, QORMathTransformation(QORMathVector(1, 2, 3)));
  QORICst_var seat = Seat();
  for (bool remembers : {false, true}) {
    fix->SetCstAttrValue(QORCstAttr_Reference, remembers ? QORCstVal_Reference_Absolute : QORCstVal_Reference_Relative,
                         1);
    Place(first, QORMathTransformation(QORMathVector(5, 5, 5)));
    EXPECT_EQ(fix->ReadStatus(), remembers ? CstStatus_False : CstStatus_True);
    Feature(root)->Update(nullptr);
    EXPECT_EQ(fix->ReadStatus(), CstStatus_True);
    EXPECT_EQ(PlaceOf(first) + " | " + PlaceOf(second), remembers ? "1 2 3 | 0 0 13" : "5 5 5 | 0 0 15");
    Place(first, QORMathTransformation(QORMathVector(1, 2, 3)));
  }
}

TEST_F(Assembly, ConstraintsAreSavedAndUndone) {
  Place(second, QORMathTransformation(QORMathVector(7, 5, 40)));
  Seat();
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  Feature(root)->Update(nullptr);
  journal.Commit();
  EXPECT_EQ(PlaceOf(second), "7 5 10");
  journal.Undo(step, step);
  EXPECT_EQ(PlaceOf(second), "7 5 40");

  SaveAndLoad();
  EXPECT_EQ(PlaceOf(second), "7 5 40");
  Listen();
  Feature(root)->Update(nullptr);
  EXPECT_EQ(PlaceOf(second), "7 5 10");
  EXPECT_EQ(told, 1);
}

TEST_F(Assembly, WhatStandsDeeperMovesWithItsComponent) {
  Place(second, QORMathTransformation(QORMathVector(7, 5, 10)));
  QORIProduct_var rack = QORIAsmPiecesFactory_var(factory)->CreateProduct("Rack", 1, nullptr),
                  alone = QORIAProduct_var(rack)->AddComponent(Face()->GetRootProduct()),
                  blocks = QORIAProduct_var(rack)->AddComponent(root),
                  upper = QORIAProduct_var(blocks)->ListProducts()[2];
  Place(blocks, QORMathTransformation(QORMathVector(0, 0, 30)));
  QORICst_var seat = Seat(alone, upper, rack);
  Feature(rack)->Update(nullptr);
  EXPECT_EQ(seat->ReadStatus(), CstStatus_True);
  EXPECT_EQ(PlaceOf(blocks) + " | " + PlaceOf(upper) + " | " + PlaceOf(second), "0 0 0 | 7 5 10 | 7 5 10");

  // Inside of the blocks, a constraint moves one of them, wherever they are shown.
  EXPECT_TRUE(QORIMove_var(Pick(upper, 0, blocks))->GetMovable()[1] == second);
  EXPECT_FALSE(Pick(alone, 0, blocks));
  EXPECT_TRUE(QORAsmGetBlocOfProd(upper) == second);
}

TEST_F(Assembly, ADragKeepsConstraints) {
  Place(second, QORMathTransformation(QORMathVector(7, 5, 10)));
  Seat();
  Listen();

  QORIBloc_var assembly = QORAsmGetBlocOfProd(root);
  QORMfDrag::SetDragModeOn(assembly, QORAsmGetBlocOfProd(second));
  for (const char* place : {"22 15 10", "37 25 10"}) {
    QORMfDrag::SetMatrix(QORMathTransformation(QORMathVector(15, 10, 8)));
    assembly->Solve(nullptr);
    EXPECT_EQ(PlaceOf(first) + " | " + PlaceOf(second), std::string("0 0 0 | ") + place);
    EXPECT_EQ(told, 0);
  }
  QORMfDrag::SetDragModeOff();
  EXPECT_EQ(told, 1);
  EXPECT_FALSE(QORSolverSession::DragIsActivated());
}

// Whatever is done to a stack of blocks or taken back, it is only up to date while all its constraints hold.
TEST_F(Assembly, NoChangeIsMissed) {
  for (int i = 0; i < 3; ++i) QORIAProduct_var(root)->AddComponent(Face()->GetRootProduct());
  const QORListValQORBaseUnknown_var blocks = QORIAProduct_var(root)->ListProducts();
  for (int i = 1; i < blocks.Size(); ++i)
    CreateConstraint(AsmOCoincid, factory, {Pick(blocks[i], 10, root), Pick(blocks[i + 1], 0, root)});
  const QORListValQORBaseUnknown_var seats = QORIBloc_var(root)->ListCsts();
  std::mt19937 random(1);
  const auto below = [&](int end) { return int(random() % unsigned(end)); };
  const auto act = [&](int what) {
    const QORICst_var seat = seats[1 + below(seats.Size())];
    if (seat->IsNull()) return;
    if (what < 3) Place(blocks[1 + below(blocks.Size())], QORMathTransformation(QORMathVector(0, 0, below(50))));
    if (what == 3) seat->SetCstMode(below(2) ? QORCstVal_Mode_Measured : QORCstVal_Mode_Constrained);
    if (what == 4) neighbours::SetParameter(block, "FirstLength", 10 + below(5));
    if (what == 4) Update();
    if (what == 5) LifeCycleObject_var(seat)->remove(0);
  };
  auto& journal = features::Journal::Get();
  std::vector<int> steps;
  int held = 0;
  for (int i = 0; i < 200; ++i) {
    if (!steps.empty() && below(2)) {
      const int step = steps[below(int(steps.size()))];
      below(2) ? journal.Undo(step, step) : journal.Redo(step, step);
    } else {
      steps.push_back(journal.Begin());
      act(below(6));
      journal.Commit();
    }
    if (below(2)) Feature(root)->Update(nullptr);
    const bool isUpToDate = Feature(root)->IsUpToDate(nullptr);
    ASSERT_TRUE(!isUpToDate || std::ranges::none_of(QORIBloc_var(root)->ListCsts(), neighbours::IsViolated)) << i;
    held += isUpToDate;
  }
  EXPECT_GT(held, 50);
}

// A component that is fixed in two places, or held off by what is fixed too.
TEST_F(Assembly, WhatCannotHoldIsToldOnTheProduct) {
  Place(second, QORMathTransformation(QORMathVector(7, 5, 40)));
  QORICst_var seat = Seat();
  QORICst_var other = CreateConstraint(AsmFix, factory, {ConnectorOf(second, second, root)});
  EXPECT_EQ(TextOfError<QORMfErrUpdate>([&] { Feature(root)->Update(nullptr); }),
            "Some constraints contradict each other.");
  EXPECT_EQ(ErrorOn(seat), "The constraint contradicts others, or cannot hold.");
  EXPECT_EQ(PlaceOf(second), "7 5 40");

  // Nor does a drag move what is fixed.
  QORIBloc_var assembly = QORAsmGetBlocOfProd(root);
  QORMfDrag::SetDragModeOn(assembly, QORAsmGetBlocOfProd(second));
  QORMfDrag::SetMatrix(QORMathTransformation(QORMathVector(15, 10, 8)));
  assembly->Solve(nullptr);
  QORMfDrag::SetDragModeOff();
  EXPECT_EQ(PlaceOf(second), "7 5 40");

  LifeCycleObject_var(other)->remove(0);
  Feature(root)->Update(nullptr);
  EXPECT_EQ(PlaceOf(second), "7 5 10");
}
