// What stands behind dimensions in a part: their styles, the palettes of icons, and which of them show.
#include <memory>

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathLine.h"
#include "PartDesk/dimensions/drawing/QOR3DDimRep.h"
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartDesk/dimensions/placing/filter_groups.h"
#include "PartDesk/dimensions/providing/Dim3dFilter.h"
#include "PartDesk/dimensions/providing/QORDimIconConstraint.h"
#include "PartDesk/dimensions/providing/QORTempDim.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORICstRetriever.h"
#include "PartFacets/interfaces/QORIDimElementExtension.h"
#include "PartFacets/interfaces/QORIDimFactory.h"
#include "PartFacets/interfaces/QORIDimProvider.h"
#include "PartKernel/constraints/dimensions/QORDimVisualizationAdapter.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartPrefs/pages/QORICstVisuPreview.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "features/LifeCycleObject.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParmFactory.h"
#include "neighbours/testing/References.h"
#include "neighbours/testing/Scenario.h"
#include "products/QORIProduct.h"
#include "scene/QORI3DGeoVisu.h"
#include "system/testing/errors.h"

// A shape whose parameters are shown above it, at the height of their value.
class TestShapeDimensions : public QORDimVisualizationAdapter {
  QOR_CLASS(TestShapeDimensions, QORDimVisualizationAdapter)

  void GetQuickTempDimension(QORICkeParm_var& parameter, QORDimTempCst& record, QORDimMath& math, int) override {
    record = QORDimTempCst(CstType_Distance, parameter, 1, 1);
    math.firstPoint = QORMathO;
    math.secondPoint = QORMathPoint(0, 0, 1000 * parameter->Value()->AsReal());
    ++asked;
  }

  inline static int asked = 0;
};
QOR_REGISTER(TestShapeDimensions, DataExtension, "Test", "Prism")
QOR_ANSWERS(TestShapeDimensions, QORIDimVisualization)

namespace {
struct DimensionFeatures : Scenario {
  void MakePad() {
    EXPECT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 20\"\nview corner"), "");
  }

  QORIDimProvider_var provider = model.container;
};

// How often a dimension was told to change.
struct Changes : QOREventSubscriber {
  explicit Changes(const QORBaseUnknown_var& feature) {
    AddCallback(QORIModelEvents_var(feature)->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
                &Changes::Count);
  }

  void Count(const char*, void*, QORNotification* notice, void*, long) {
    count += notice->IsA() == std::string("QORModify");
  }

  int count = 0;
};
}  // namespace

TEST_F(DimensionFeatures, ConstraintsGetAStyleOnce) {
  MakePad();
  Feature distance = Tie("Distance", "Pad.1:Bottom", "Pad.1:Top");
  QORIDimDimensionStyle_var style = provider->Look(distance);
  ASSERT_TRUE(style);
  EXPECT_EQ(Feature(style)->GetType(), "dimension3d");
  int children = QORIDescendants_var(distance)->GetNumberOfChildren();
  EXPECT_TRUE(provider->CreateStyle(QORIDimCst_var(distance)) == style);
  EXPECT_EQ(QORIDescendants_var(distance)->GetNumberOfChildren(), children);
}

struct PickedFaces : References {};

TEST_F(PickedFaces, LeadToTheirDimension) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pad", Rectangle(120, 0, 150, 20), 10);
  EXPECT_EQ(Update(), "Sketch.1 Pad.1 Sketch.2 Pad.2");
  QORIProduct_var product = Face()->GetRootProduct();
  auto pick = [&](const std::array<long, 6>& box) -> Feature {
    return product->MakeConnector(SelectAt(2, box), nullptr);
  };
  Feature top1 = pick({0, 0, 20, 100, 60, 20}), top2 = pick({120, 0, 10, 150, 20, 10}),
          bottom2 = pick({120, 0, 0, 150, 20, 0});
  QORICstRetriever_var retriever = part;
  EXPECT_FALSE(retriever->FindConstraint(top1, top2, CstType_Distance));
  Feature tops = Constrain("Distance", "Pad.1:Top", "Pad.2:Top", 10.);
  ASSERT_TRUE(tops);
  EXPECT_TRUE(retriever->FindConstraint(top1, top2, CstType_Distance) == tops);
  EXPECT_TRUE(retriever->FindConstraint(top2, top1, CstType_Distance) == tops);
  EXPECT_FALSE(retriever->FindConstraint(top1, top2, CstType_Parallel));
  EXPECT_FALSE(retriever->FindConstraint(top1, bottom2, CstType_Distance));

  QORIDimCst_var made = retriever->FindOrCreateConstraint(top1, bottom2, CstType_Distance, nullptr);
  ASSERT_TRUE(made);
  EXPECT_EQ(QORICst_var(made)->ReadDistance(), 20);
  Update();
  EXPECT_EQ(made->ReadStatus(), CstStatus_True);
  top1 = pick({0, 0, 20, 100, 60, 20});
  EXPECT_TRUE(retriever->FindOrCreateConstraint(top1, bottom2, CstType_Distance, nullptr) == made);
  EXPECT_TRUE(retriever->FindConstraint(top1, top2, CstType_Distance) == tops);
}

// --- Parameters ---

TEST_F(DimensionFeatures, ParametersAreShownWhereTheirShapeSays) {
  MakePad();
  Feature pad = Find("Pad.1");
  QORICkeParm_var length = pad->GetAttribute("FirstLength")->GetSpecObject();
  QORIDimCst_var dimension = provider->CreateParameter(pad, length);
  EXPECT_TRUE(provider->CreateParameter(pad, length) == dimension);
  EXPECT_EQ(Feature(provider->Look(dimension))->GetType(), "dimension3d");
  EXPECT_FALSE(provider->LocateParameter(body, length));
  EXPECT_TRUE(dimension->GetValue() == length);
  QORCstDimCache cache(dimension);
  EXPECT_EQ(cache.GetType()->ToString(cache), "20mm");
  EXPECT_TRUE(cache.QueryFlags(QORCstDimCache::OfParameter));

  // It hears of the value once, and asks for the geometry only after its shape was built again.
  Changes changes(dimension);
  length->PutReal(0.03);
  EXPECT_EQ(changes.count, 1);
  Update();
  QORDimMath geometry;
  dimension->ComputeDimMath(geometry, false);
  int asked = TestShapeDimensions::asked;
  dimension->ComputeDimMath(geometry, false);
  EXPECT_EQ(TestShapeDimensions::asked, asked);
  EXPECT_EQ(geometry.secondPoint.GetZ(), 30);

  provider->RemoveParameter(pad, length);
  EXPECT_FALSE(provider->LocateParameter(pad, length));
  length->PutReal(0.04);
}

TEST_F(DimensionFeatures, MayHoldAWholeDimension) {
  MakePad();
  QORIDimFactory_var factory = model.container;
  QORICst_var distance = Tie("Distance", "Pad.1:Bottom", "Pad.1:Top");
  QORIDimConstraint_var dimension = factory->CreateDimension(distance->GetCstObjectType());
  ASSERT_TRUE(dimension);
  EXPECT_EQ(dimension->GetCstType(), CstType_Distance);
  EXPECT_EQ(dimension->GetDimBehavior()->Name(), "Distance");

  QORDimMath written, read;
  written.firstPoint = QORMathPoint(1, 2, 3);
  written.axis = QORMathDirection(0, 1, 0);
  dimension->SetDimMath(written);
  At(dimension)->SetDouble(At(dimension)->GetKey("MADmath"), 4, 19);  // one too many: it says nothing any more
  dimension->ComputeDimMath(read, false);
  EXPECT_EQ(read.firstPoint.GetX(), 0);
  dimension->SetDimMath(written);
  dimension->ComputeDimMath(read, false);
  EXPECT_EQ(read.firstPoint.GetZ(), 3);
  EXPECT_EQ(read.axis.GetY(), 1);

  // The values are its own, so none is left behind.
  int members = model.container->ListMembers("QORICkeParm").Size();
  for (double value : {0.01, 0.02}) dimension->SetValue(value);
  EXPECT_EQ(model.container->ListMembers("QORICkeParm").Size(), members + 1);
  int count = 0;
  std::unique_ptr<QORICkeParm_var[]> values(dimension->ListValues(count));
  EXPECT_EQ(count, 1);
  EXPECT_EQ(values[0]->AsShown(), "20mm");
  QORICkeParmFactory_var parameters = model.container;
  const QORISpecObject_var both[] = {parameters->MakeLength("first", 1), parameters->MakeLength("second", 2)};
  dimension->SetValues(2, both);
  delete[] dimension->ListValues(count);
  EXPECT_EQ(count, 2);
  dimension->SetValues(0, nullptr);
  EXPECT_FALSE(dimension->GetValue());

  dimension->SetFlags(QORCstDimCache::Dimension | QORCstDimCache::Same);
  int flags = 0;
  dimension->UpdateFlags(flags, QORCstDimCache::Dimension);
  EXPECT_EQ(flags, QORCstDimCache::Dimension);
}

// --- Previews ---

TEST_F(DimensionFeatures, PreviewsLeaveNothingBehind) {
  QORICkeParm_var half = QORICkeParmFactory_var(model.container)->MakeAngle("Half", QORPI),
                  more = QORICkeParmFactory_var(model.container)->MakeAngle("More", 4);
  for (auto& [value, keepsOrder] : {std::pair(half, 1u), {more, 0u}}) {
    QORTempDim dimension;
    dimension.SetTempCst(QORDimTempCst(CstType_Angle, value, 1, 1));
    QORDimMath geometry;
    dimension.ComputeDimMath(geometry, true);
    EXPECT_EQ(geometry.layout.reserved, keepsOrder);
  }

  QORDimMath geometry;
  geometry.secondPoint = QORMathPoint(30, 0, 0);
  qor::Var<QORCstDimRep> shown =
      qor::Take(QORCstDimRep::BuildVolatileRep(QORDimTempCst(CstType_Distance, half, 1, 1), geometry));
  QORIDimCst_var constraint = dynamic_cast<QOR3DDimRep&>(*shown.operator->()).GetCache().GetConstraint();
  QORIDimDimensionStyle_var style = constraint->GetDimensionStyle();
  EXPECT_TRUE(style->GetDimCst() == constraint);
  EXPECT_EQ(style->GetVerticalOffset(), 10);
  shown = nullptr;
  constraint = nullptr;
  EXPECT_FALSE(style->GetDimCst());
}

// The option page knows dimensions only by name.
TEST_F(DimensionFeatures, HaveSamples) {
  QORICstVisuPreview_var samples = qor::Take(qor::CreateByName("ConstraintOptionsPreview"));
  ASSERT_TRUE(samples);

  const struct {
    int type, values;
    const char* text;
  } cases[] = {{CstType_Length, 1, "(20mm)"}, {CstType_Radius, 1, "(Ø40mm)"}, {CstType_Length, 0, "?"}};

  for (auto& [type, values, text] : cases) {
    auto shown = qor::Take(samples->BuildPreviewRep(QORMathO, QORMathPoint(20, 0, 0), QORMathPoint(10, 10, 0), QORMathK,
                                                    type, CstStatus_True, values, 20, 10));
    auto& dimension = dynamic_cast<QOR3DDimRep&>(*shown.operator->());
    EXPECT_TRUE(dimension.GetLine());
    EXPECT_EQ(dimension.GetCache().GetType()->ToString(dimension.GetCache()).ToUtf8(), text);
  }
  for (int type : {CstType_Length, CstType_Radius, CstType_Chamfer, CstType_Tangent}) {
    auto far =
        qor::Take(samples->BuildPreviewRep(QORMathPoint(1000, 0, 0), QORMathPoint(1020, 0, 0),
                                           QORMathPoint(1010, 10, 0), QORMathK, type, CstStatus_True, 1, 20, 10));
    EXPECT_LT(far->GetBoundingElement().GetRadius(), 100) << type;
  }
}

// --- Icons ---

TEST_F(DimensionFeatures, PalettesGiveEachConstraintACell) {
  MakePad();
  QORIDimElementExtension_var element = Find("Pad.1");
  ASSERT_TRUE(element);
  QORIDimIconPlug_var palette = element->GetIconPlug();
  EXPECT_TRUE(element->GetIconPlug() == palette);

  std::vector<Feature> constraints;
  for (int i = 0; i < 21; ++i) constraints.push_back(model.Make("MFdimension"));
  std::vector<QORDimIconConstraint*> entries;
  for (int i = 0; i < 20; ++i) entries.push_back(palette->AddIcon(constraints[std::size_t(i)]));
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { palette->AddIcon(constraints[20]); }), "0");
  int right, up, rows, columns, height, width;
  entries[6]->GetPixelOffset(right, up);
  EXPECT_EQ(std::pair(right, up), std::pair(24, -8));

  // Who asks twice has to release twice.
  EXPECT_EQ(palette->AddIcon(constraints[0]), entries[0]);
  entries[0]->Release();
  EXPECT_EQ(entries[0]->GetObject(), constraints[0]);
  for (std::size_t i = 5; i < 20; ++i) entries[i]->Release();
  EXPECT_EQ(palette->GetGrid(rows, columns, height, width), 32);
  EXPECT_EQ(rows, 1);
  EXPECT_EQ(columns, 5);
  entries[0]->Release();
  QORDimIconConstraint* next = palette->AddIcon(constraints[20]);
  next->GetPixelOffset(right, up);
  EXPECT_EQ(std::pair(right, up), std::pair(8, 8));
  next->Release();
  for (std::size_t i = 1; i < 5; ++i) entries[i]->Release();

  // The palette goes with its element.
  Feature plug = palette;
  qor::Turn::Get().Input([&] { LifeCycleObject_var(Find("Pad.1"))->remove(0); });
  EXPECT_FALSE(plug);
}

TEST_F(DimensionFeatures, EndOnALineAsFarAsItGoes) {
  EXPECT_EQ(Play("start Line \"0 0 0 100 0 0\""), "");
  QORIDimElementExtension_var line = Find("Line.1");
  ASSERT_TRUE(line);
  EXPECT_EQ(line->AdjustPoint(QORMathO, QORMathPoint(30, 5, 0)).GetY(), 5);
  EXPECT_EQ(line->AdjustPoint(QORMathO, QORMathPoint(130, 5, 0)).DistanceTo(QORMathPoint(100, 0, 0)), 0);
}

// --- The filter ---

TEST_F(DimensionFeatures, FiltersShowWhatPassesAllOfThem) {
  MakePad();
  QORIDimCst_var measured = Tie("Distance", "Pad.1:Bottom", "Pad.1:Top"),
                 held = Tie("Distance", "xy plane", "Pad.1:Bottom", 0.);
  Dim3dFilter filter;
  auto shown = [&](int mode, int status, int flags) {
    filter.SetFilterFlags(flags);
    filter.SetFilterMode(mode);
    filter.SetStatusFilter(status);
    return std::string(filter.IsShown(measured) ? "measured " : "") + (filter.IsShown(held) ? "held" : "");
  };
  using F = Dim3dFilter;
  EXPECT_EQ(shown(F::All, F::OnlyUnsatisfied, F::HidesMeasured), "measured held");
  EXPECT_EQ(shown(F::None, F::Any, 0), "");
  EXPECT_EQ(shown(F::Filtered, F::Any, 0), "measured held");
  EXPECT_EQ(shown(F::Filtered, F::OnlyUnsatisfied, 0), "");
  EXPECT_EQ(shown(F::Filtered, F::OnlySatisfied, 0), "measured held");
  EXPECT_EQ(shown(F::Filtered, F::Any, F::HidesMeasured), "held");
  EXPECT_EQ(shown(F::Filtered, F::Any, F::HidesDriving), "measured ");
  PartModel other;
  filter.SetRoot(other.container);
  filter.SetFilterFlags(F::OnlyOfRoot);
  filter.SetRoot(other.container);
  EXPECT_FALSE(filter.IsShown(held));
  filter.SetRoot(model.container);
  EXPECT_TRUE(filter.IsShown(held));

  // The next process begins with the last choice.
  int stored = 0;
  shown(F::Filtered, F::OnlyUnsatisfied, 0);
  QORVisuCstSettings::GetVisuCstSettings()->GetRepository()->ReadSetting("Dim3dFilterStatus", &stored);
  EXPECT_EQ(stored, 0x100A);
  shown(F::Filtered, F::OnlyUnsatisfied, F::OnlyOfRoot);
  Dim3dFilter next;
  EXPECT_EQ(next.GetFilterMode(), F::Filtered);
  EXPECT_EQ(next.GetStatusFilter(), F::OnlyUnsatisfied);
  EXPECT_EQ(next.GetFilterFlags(), F::OnlyOfRoot);
  shown(F::All, F::Any, 0);
}

TEST_F(DimensionFeatures, OfBrokenConstraintsAreNotDrawn) {
  Feature plate = Shape("Pad", Rectangle(0, 0, 100, 60), 10), block = Shape("Pad", Rectangle(120, 0, 150, 20), 10);
  Update();
  Play("view corner");
  auto side = [&](const Feature& pad, int number) {
    QORListValQORISpecObject_var lines = qor::DescendantsOf(pad, "QORI2DGeomReport");
    return QORIMfBRepFactory_var(model.container)
        ->CreateRsurFromLabel(FaceOf(pad, 0, lines[number]).c_str(), pad, model.container);
  };
  QORICst_var distance;
  auto change = [&](const std::function<void()>& work) {
    qor::Turn::Get().Input([&] {
      work();
      Update();
    });
    Play("idle");
  };
  change([&] {
    distance =
        QORICstFactory_var(model.container)
            ->CreateStdConstraint(CstType_Distance, side(plate, 2), side(block, 4), 35, QORCstVal_Mode_Constrained);
  });
  auto isDrawn = [&] { return bool(dynamic_cast<QOR3DDimRep&>(*QORI3DGeoVisu_var(distance)->GetRep()).GetLine()); };
  EXPECT_TRUE(isDrawn());
  change([&] {
    QORIMechanicalProperties_var(block)->InActivate();
    distance->SetRealValue(45);
  });
  EXPECT_EQ(distance->ReadStatus(), CstStatus_False_Broken);
  EXPECT_FALSE(isDrawn());
  EXPECT_EQ(Play("edit Part\\PartBody\\Distance.1\nexpect panel ConstraintEditor\npress ConstraintEditor/Cancel"), "");
  change([&] { QORIMechanicalProperties_var(block)->Activate(); });
  EXPECT_TRUE(isDrawn());
}
