// What comes with a face: its axis, its centre, its plane. Selected, read as geometry, and made into features that
// follow the face.
#include <gtest/gtest.h>

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathTransformation.h"
#include "NumKit/QORMathVector.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIAlternateSelection.h"
#include "PartKernel/interfaces/QORICharacteristicAxis.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfAxis.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepPriv.h"
#include "PartKernel/interfaces/QORIMfBRepSubElem.h"
#include "PartKernel/interfaces/QORIMfGeom.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/tests/forms.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORINamingContext.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTabulatedCylinder.h"
#include "geometry/operators/QORGeoToTopOperator.h"
#include "naming/QORBrpScope.h"
#include "naming/QORNamingReference.h"
#include "naming/QORReportErrors.h"
#include "products/QORIMove.h"
#include "system/catalogs.h"

namespace {
struct SubElements : testing::Test, BodyModel {
  QORISpecObject_var block = Add("Block", {0, 0, 0, 100, 60, 40}), hole = Cut("Hole", {75, 30, 0, 8, 40}),
                     bowl = Cut("Bowl", {30, 30, 45, 15}), wave = Make("GeometricalElement3D", "Wave");

  SubElements() {
    QORCurve_var curve = Geometry()->createSpline({{5, 0, 0}, {7, 0, 4}, {5, 0, 9}, {6, 0, 12}});
    QORBody_var wire = QORWireOperator(Geometry(), curve).GetResult();
    QORIMfScopeAccess_var(wave)->CreateScopeAndNodes(qor::CreatePrism(Geometry(), wire, {0, 8, 0}));
    part->Update(nullptr);
  }

  QORISpecObject_var Result() { return QORIPrtPart_var(part)->GetMainToolResult(); }

  template <class Surface>
  QORIRSur_var Face(const QORISpecObject_var& element) {
    QORBrpScope* scope = QORMfBRepUtils::GetScope(element);
    for (const QORCell_var& cell : QORMfBRepUtils::GetBodyOfScope(scope)->cells(2))
      if (QORIRSur_var face = QORMfBRepUtils::GetBRepAccess(cell, scope, 0); qor::Var<Surface>(face)) return face;
    return nullptr;
  }

  QORIBRepAccess_var Axis() { return QORBRepDecodeAxis(Face<QORCylinder>(Result())); }

  QORIBRepAccess_var Centre() { return QORBRepDecodeExtremity(Face<QORSphere>(Result())); }

  QORIBRepAccess_var Plane() { return QORBRepDecodePlanarSubElement(Face<QORTabulatedCylinder>(wave)); }
};

// Selections and features alike.
void ExpectAxis(const QORLine_var& line, double x, double y) {
  ASSERT_TRUE(line);
  QORMathPoint origin = line->GetOrigin();
  EXPECT_NEAR(origin.GetX(), x, 1e-6);
  EXPECT_NEAR(origin.GetY(), y, 1e-6);
  EXPECT_NEAR(std::fabs(line->GetDirection().GetZ()), 1, 1e-9);
}

void ExpectCentre(const QORPoint_var& point, const QORMathPoint& centre) {
  ASSERT_TRUE(point);
  EXPECT_LT(point->GetPoint().DistanceTo(centre), 1e-6);
}

void ExpectPlane(const QORPlane_var& plane, const QORMathPoint& corner) {
  ASSERT_TRUE(plane);
  EXPECT_LT(plane->GetMathPlane().GetOrigin().DistanceTo(corner), 1e-6);
  EXPECT_NEAR(plane->GetMathPlane().GetNormal().GetY(), 0, 1e-9);
}
}  // namespace

TEST_F(SubElements, AreReadFromTheSurface) {
  ExpectAxis(Axis(), 75, 30);
  ExpectCentre(Centre(), {30, 30, 45});
  ExpectPlane(Plane(), {5, 0, 0});
  EXPECT_FALSE(QORMfBRepUtils::CreateAxisAccess(nullptr));

  // Nothing else can be done with them as geometry.
  QORLine_var line = Axis();
  QORPlane_var plane = Plane();
  EXPECT_EQ(TextOfError<QORMfErrImpossibleOperation>([&] { line->genericOperation(65); }), "");
  EXPECT_EQ(TextOfError<QORMfErrNotYetImplemented>([&] { line->genericOperation(75); }), "");
  EXPECT_EQ(TextOfError<QORMfErrNotYetImplemented>([&] { plane->genericOperation(10); }), "");
  EXPECT_EQ(TextOfError<QORMfErrImpossibleOperation>([&] { plane->genericOperation(84); }), "");
  EXPECT_EQ(plane->genericOperation(4) + plane->genericOperation(98) + line->genericOperation(39), 0);

  // A flat face has none of them.
  QORIRSur_var flat = Face<QORPlane>(Result());
  ExpectCentre(QORBRepDecodeExtremity(flat), {});
  EXPECT_EQ(QORLine_var(QORBRepDecodeAxis(flat))->GetDirection().GetX(), 1);
  QORMathPlane untouched({1, 2, 3}, QORMathVector(0, 1, 0));
  QORPlane_var(QORBRepDecodePlanarSubElement(flat))->GetMathPlane(untouched);
  EXPECT_EQ(untouched.GetOrigin().GetZ(), 3);
  for (auto decode : {QORMfBRepUtils::CreateAxisAccess, QORMfBRepUtils::CreateExtremityAccess,
                      QORMfBRepUtils::CreatePlanarSubElementAccess}) {
    QORISpecObject_var feature = QORIFeaturize_var(decode(flat))->FeaturizeF();
    ASSERT_TRUE(feature);
    EXPECT_EQ(feature->Update(nullptr), 0);
    EXPECT_FALSE(QORGeometry_var(feature));
    EXPECT_FALSE(QORIMfBRep_var(feature)->GetBody());
  }
}

TEST_F(SubElements, AreSelectionsOnTheFace) {
  QORINamingPart_var registry = part;

  const struct {
    QORIBRepAccess_var selection, again;
    int type;
    const char *letter, *word, *lateType;
  } cases[] = {{Axis(), Axis(), 7, "A", "Axis", "FeatureAXIS"},
               {Centre(), Centre(), 8, "X", "Extremity", "FeatureEXTREMITY"},
               {Plane(), Plane(), 9, "T", "PlanarSubElement", "FeaturePLANARSUBELEMENT"}};

  for (auto& [selection, again, type, letter, word, lateType] : cases) {
    SCOPED_TRACE(word);
    EXPECT_EQ(selection->GetBRepElementType(), type);
    EXPECT_TRUE(selection->IsBRepElementType(type) && !selection->IsBRepElementType(10));
    for (auto& other : cases) EXPECT_EQ(selection == other.again, other.type == type);
    EXPECT_FALSE(selection->IsSame(selection->ResolveBRep()[1]));
    std::unique_ptr<QORListValQORUnicodeString> types(QORIAlternateSelection_var(selection)->ListAlternateTypes());
    EXPECT_EQ(types->Size() == 1 ? (*types)[1] : "", word);

    EXPECT_TRUE(QORIAlias_var(selection)->GetAlias() == QORMsgCatalog::BuildMessage("MechModNLS", lateType));

    QORIGeometricalElement_var picked = selection->GetSelectingFeature();
    QORUnicodeString label = selection->GetTypedExtendedLabel(picked, 0);
    EXPECT_TRUE(label == letter + selection->GetExtendedLabel(picked, SelectorMode::Functional));

    // Documents and logs find them again.
    _SEQUENCE_octet identifier;
    selection->GetIdentifier(identifier);
    QORBaseUnknown_var found = qor::Take(QORINamingContext_var(part)->ResolveConnector(identifier, 0, ""));
    EXPECT_TRUE(found == selection);
    for (int form : {1, 2}) {  // that of a feature, and that of a selection, which knows where it was picked
      QORNamingReference* reference = selection->GetNamingReference(1, form);
      ASSERT_TRUE(reference);
      auto decoded =
          form == 1 ? QORBRepDecode(reference, picked) : QORBRepDecode(reference, QORINamingContext_var(container));
      EXPECT_TRUE(decoded.Size() == 1 && decoded[1] == selection) << form;
      reference->Release();
    }
  }

  // The selection and its face are valid together.
  QORIBRepAccess_var axis = cases[0].selection, again = cases[0].again;
  QORIRSur_var face = QORICharacteristicAxis_var(axis)->GetSupportRSur();
  axis->SetValid(0);
  EXPECT_FALSE(axis || face->IsValid());
  axis->SetValid(1);
  EXPECT_TRUE(axis && face->IsValid());
  registry->UnsetBRepAccesses();
  EXPECT_FALSE(axis->IsValid() || again->IsValid());
}

TEST_F(SubElements, BecomeFeaturesThatFollowTheFace) {
  QORISpecObject_var axis = QORIFeaturize_var(Axis())->FeaturizeF(),
                     centre = QORIFeaturize_var(Centre())->FeaturizeR(Result(), MfSelectingFeatureSupport),
                     plane = QORIFeaturize_var(Plane())->FeaturizeF(MfPermanentBody);
  ASSERT_TRUE(axis && centre && plane);
  axis->SetName("Axis");
  centre->SetName("Centre");
  plane->SetName("Plane");
  auto expect = [&](const char* when, double x, const QORMathPoint& middle, const QORMathPoint& corner) {
    SCOPED_TRACE(when);
    int dimension = 1;
    for (const QORISpecObject_var& feature : {axis, centre, plane}) {
      QORIMfBRep_var brep = feature;
      EXPECT_EQ(feature->Update(nullptr), 0);
      EXPECT_EQ(QORIMfBRepSubElem_var(feature)->GetDimension(), dimension);
      QORListPtrQORCell cells = brep->ListCells(nullptr);
      ASSERT_EQ(cells.Size(), 1);
      EXPECT_EQ(qor::Take(cells[1])->GetDimension(), dimension);
      EXPECT_EQ(brep->GetBody()->cells(short(dimension)).Size(), 1);
      EXPECT_TRUE(QORIMfGeom_var(feature)->GetQORGeometry());
      dimension = dimension == 1 ? 0 : 2;
    }
    ExpectAxis(axis, x, 30);
    ExpectCentre(centre, middle);
    ExpectPlane(plane, corner);
  };
  expect("as selected", 75, {30, 30, 45}, {5, 0, 0});

  QORIMfBRep_var brep = axis;
  EXPECT_TRUE(brep->IsSameBRep(Axis()));
  EXPECT_FALSE(brep->IsSameBRep(Centre()) || brep->IsSameBRep(centre));
  EXPECT_TRUE(QORIFeaturize_var(axis)->FeaturizeF() == axis);
  QORISpecObject_var duplicate = QORIFeaturize_var(axis)->FeaturizeF(MfDuplicateFeature);
  EXPECT_TRUE(duplicate && duplicate != axis && brep->IsSameBRep(duplicate));
  EXPECT_FALSE(QORIFeaturize_var(axis)->FeaturizeR());
  // It takes another face as its own face feature does. A flat one leaves it without an axis.
  for (const QORIRSur_var& face : {Face<QORPlane>(Result()), Face<QORCylinder>(Result())}) {
    EXPECT_EQ(brep->Modify(face), 1);
    EXPECT_EQ(axis->Update(nullptr), 0);
    EXPECT_EQ(bool(QORLine_var(axis)), bool(QORCylinder_var(face)));
  }
  for (QORIMfBRep_var feature : {axis, centre, plane}) {
    QORNamingReference* reference = feature->GetNamingReference();
    QORIMfBRep_var again = QORIMfBRepFactory_var(container)->CreateBRepFromNamingReference(reference, nullptr);
    reference->Release();
    EXPECT_TRUE(again && again != feature && again->IsSameBRep(feature));
  }

  auto& journal = features::Journal::Get();
  int changed = journal.Begin();
  SetForm(hole, {70, 30, 0, 10, 40});
  SetForm(bowl, {32, 30, 42, 12});
  QORIMove_var(wave)->Move(QORMathTransformation(QORMathVector(1, 2, 3)));
  part->Update(nullptr);
  expect("after a change", 70, {32, 30, 42}, {6, 2, 3});
  journal.Commit();
  journal.Undo(changed, changed);
  expect("after undo", 75, {30, 30, 45}, {5, 0, 0});
  journal.Redo(changed, changed);
  expect("after redo", 70, {32, 30, 42}, {6, 2, 3});

  QORIBRepAccess_var picked = Axis();
  SaveAndLoad();
  EXPECT_FALSE(picked);  // with the document
  part = Find("Part");
  hole = Find("Hole");
  axis = Find("Axis");
  centre = Find("Centre");
  plane = Find("Plane");
  expect("after loading", 70, {32, 30, 42}, {6, 2, 3});
  SetForm(hole, {65, 30, 0, 10, 40});
  part->Update(nullptr);
  expect("after loading and a change", 65, {32, 30, 42}, {6, 2, 3});

  QORGeometry_var line = axis;
  QORISpecObject_var face = QORIMfAxis_var(axis)->GetSubElementSupport();
  LifeCycleObject_var(axis)->remove(0);
  EXPECT_FALSE(axis || face || line);
}

TEST_F(SubElements, CarryAnErrorWhenTheFaceIsGone) {
  constexpr const char* Lost = "the face is gone";
  auto factory = QORIMfBRepFactory_var(container);
  QORISpecObject_var made[] = {factory->CreateAxisOnFsur(Axis(), 0, nullptr),
                               factory->CreateAxisOnRsur(Axis(), 0, nullptr)};
  QORISpecObject_var raised = factory->CreateAxisOnRsur(Axis(), MfWithBuildError, nullptr);
  QORIBRepAccess_var picked = Axis();
  QORISpecObject_var pocket = Cut("Pocket", {60, 15, -1, 90, 45, 41});
  part->Update(nullptr);
  EXPECT_EQ(TextOfError<QORMfErrInvalidBRepObject>([&] { factory->CreateAxisOnFsur(picked, 0, nullptr); }),
            "selected brep is invalid");
  EXPECT_EQ(made[0]->Update(nullptr), 0);
  ExpectAxis(made[0], 75, 30);  // where it was made the face is still there
  QORIDescendants_var(body)->RemoveChild(hole);
  part->Update(nullptr);

  for (const QORISpecObject_var& axis : made) {
    EXPECT_EQ(axis->Update(nullptr), 0);
    EXPECT_TRUE(QORIUpdateError_var(axis)->TestExistingUpdateError()) << Lost;
    QORIMfBRep_var brep = axis;
    EXPECT_FALSE(brep->GetBody() || QORGeometry_var(axis));
    EXPECT_TRUE(brep->GetBodyOnError());  // where it was
    QORError* error = qor::Guard([&] { brep->ListCells(nullptr); });
    EXPECT_TRUE(error && error->IsAKindOf(QORReportConnexityError::ClassName()));
    Flush(error);
    QORIDump_var(axis)->Dump(0);
  }
  QORError* error = qor::Guard([&] { raised->Update(nullptr); });
  EXPECT_TRUE(error && error->IsAKindOf(QORMfErrBRepUpdate::ClassName()));
  Flush(error);
}

// Documents do not grow with each update.
TEST_F(SubElements, LeaveNoGeometryBehind) {
  auto count = [&] {
    int found = 0;
    for (int tag = 1; tag < 2000; ++tag) found += bool(Geometry()->find(tag));
    return found;
  };
  int before = count();
  for (auto pick : {&SubElements::Axis, &SubElements::Centre, &SubElements::Plane}) {
    QORISpecObject_var feature = QORIFeaturize_var((this->*pick)())->FeaturizeF();
    int made = count();
    EXPECT_GT(made, before);
    SetForm(hole, {70, 30, 0, 10, 40});
    SetForm(bowl, {32, 30, 42, 12});
    QORIMove_var(wave)->Move(QORMathTransformation(QORMathVector(1, 2, 3)));
    part->Update(nullptr);
    QORISpecObject_var face = feature->GetAttribute("Support")->GetSpecObject();
    QORIMfBRepPriv_var(face)->DeleteScope();
    face->MarkForRebuild();
    int behind = count();
    for (int round : {1, 2}) EXPECT_EQ(QORIMfBRep_var(feature)->ListCells(nullptr).Size(), 0) << round;
    EXPECT_EQ(count(), behind);
    feature->Update(nullptr);
    EXPECT_EQ(count(), made);
    LifeCycleObject_var(feature)->remove(0);
    EXPECT_EQ(count(), before);
  }
}

TEST_F(SubElements, AreShownToDevelopers) {
  struct Written : QORMfTrace {
    void Output(const char* piece) override { text += piece; }

    std::string text;
  } written;

  QORIBRepAccess_var axis = Axis();
  QORISpecObject_var feature = QORIFeaturize_var(axis)->FeaturizeF();
  QORMfTrace::s_tee = &written;
  for (int mode : {0, 2}) QORIDump_var(axis)->Dump(mode);
  QORIDump_var(feature)->Dump(0);
  QORMfTrace::s_tee = nullptr;
  for (const char* expected : {" -> QORAxisImpl Detected : support node *", "_valid : 1", "--- Dump MfAxis ---",
                               "Updated", "scope interne : *", "body interne : "})
    EXPECT_NE(written.text.find(expected), std::string::npos) << expected;
  EXPECT_EQ(written.text.find("Catchee"), std::string::npos) << written.text;
}
