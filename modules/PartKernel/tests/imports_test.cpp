// Imports: elements of a part that copy the result of a feature elsewhere, and follow it.
#include <gtest/gtest.h>

#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIMfSynchroFailureReport.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartFacets/interfaces/QORIUpgrade.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfContextualPart.h"
#include "PartKernel/interfaces/QORIMfImport.h"
#include "PartKernel/interfaces/QORIMfInput.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartKernel/interfaces/QORIMfPartExtReferences.h"
#include "PartKernel/interfaces/QORIMfSynchroFailureReportMng.h"
#include "PartKernel/interfaces/QORIShapeDependent.h"
#include "PartKernel/tests/forms.h"
#include "features/LifeCycleObject.h"
#include "features/QORIProperty.h"
#include "features/QORIStoredProjectFlag.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORPrimitives.h"
#include "products/QORIMove.h"

namespace {
using Feature = QORISpecObject_var;

QORPathElement_var PathTo(std::initializer_list<Feature> objects) {
  QORPathElement_var path = qor::Take(new QORPathElement);
  for (const Feature& object : objects) path->AddChildElement(object->GetImpl());
  return path;
}

// A block in one part, which another part takes over outside of any assembly.
struct Imports : testing::Test {
  Imports() { source.part->Update(nullptr); }

  Feature Take(const Feature& reference) {
    return factory->CreateImportFromGeometricalElement(PathTo({source.part, source.body, reference}), 1, 1,
                                                       PathTo({model.part}), 1);
  }

  void Resize(double length) {
    SetForm(block, {0, 0, 0, length, 1, 1});
    source.part->Update(nullptr);
  }

  static double LeftOf(const Feature& feature) {
    QORMathPoint centre, low, high;
    QORIGeometricalElement_var(feature)->GetCharacteristicPoints(centre, low, high);
    return std::round(low.GetX());
  }

  bool IsContextual() { return bool(QORIMfContextualPart_var(model.part)); }

  BodyModel source, model;
  Feature block = source.Add("Block", {0, 0, 0, 2, 1, 1});
  QORIMfInternalImportFactory_var factory = model.container;
};

// A container as one early release saved it.
class OldContainer : public qor::Answers<qor::Object, QORIStoredProjectFlag> {
  QOR_CLASS(OldContainer, QORBaseUnknown)

  QORListValQORUnicodeString GetStoredFlags() override { return {"Part JWR1 WEEK 52 livraison 19 decembre"}; }
};
QOR_REGISTER(OldContainer, DataExtension, "Test", "TestOldPart")
QOR_ANSWERS(OldContainer, QORIStoredProjectFlag)
}  // namespace

TEST_F(Imports, FollowTheirReference) {
  EXPECT_FALSE(QORIMechanicalImport_var(block));
  EXPECT_FALSE(IsContextual());
  Feature solid = Take(block);
  QORIMechanicalImport_var import = solid;
  ASSERT_TRUE(import);
  EXPECT_TRUE(import->IsResultSynchronized());
  EXPECT_TRUE(IsContextual());

  Resize(3);
  EXPECT_FALSE(import->IsResultSynchronized());
  EXPECT_FALSE(model.part->IsUpToDate(nullptr));
  model.part->Update(nullptr);
  EXPECT_NEAR(VolumeOf(solid), 3, 1e-9);
  EXPECT_TRUE(import->IsResultSynchronized());
  EXPECT_TRUE(model.part->IsUpToDate(nullptr));

  // Links of the first documents have no stamp. They get one when they are synchronised for the first time.
  Feature link = import->GetImportedFrom();
  link->RemoveAttribute(link->GetAttribute(RefUpdateStamp));
  EXPECT_TRUE(import->IsResultSynchronized());
  Resize(4);
  EXPECT_FALSE(import->IsResultSynchronized());
  model.part->Update(nullptr);
  EXPECT_NEAR(VolumeOf(solid), 4, 1e-9);
  EXPECT_TRUE(link->GetAttribute(RefUpdateStamp));
  Resize(5);
  EXPECT_FALSE(model.part->IsUpToDate(nullptr));
}

TEST_F(Imports, StayAsTheyAreWithoutTheirLink) {
  Feature datum = source.Make("GeometricalElement3D");
  QORListValQORBaseUnknown_var box{qor::CreateBox(source.Geometry(), {0, 0, 0}, {1, 1, 1})};
  QORIGeometricalElement_var(datum)->CreateScopeAndNodes(&box);
  Feature first = Take(datum), second = Take(datum);
  QORIPrtPart_var part = model.part;
  Feature externals = part->GetBodyForExternalReferences();
  EXPECT_EQ(first->GetFather(), externals);
  QORListValQORISpecObject_var references, parts;
  QORIMfPartExtReferences_var(part)->GetAllExternalReferences(references);
  EXPECT_EQ(references, (QORListValQORISpecObject_var{first, second}));
  QORIMfContextualPart_var(part)->ListRelatedParts(parts);
  EXPECT_EQ(parts, QORListValQORISpecObject_var{source.part});

  // Only this link goes.
  QORIMechanicalImport_var(first)->BreakLink();
  EXPECT_FALSE(QORIMechanicalImport_var(first));
  EXPECT_TRUE(QORIHSXTool_var(first->GetFather()));
  EXPECT_FALSE(first->GetFather() == externals);
  references.RemoveAll();
  QORIMfPartExtReferences_var(part)->GetAllExternalReferences(references);
  EXPECT_EQ(references, QORListValQORISpecObject_var{second});
  QORIMove_var(datum)->Move(QORMathTransformation(QORMathVector(5, 0, 0)));
  source.part->Update(nullptr);
  model.part->Update(nullptr);
  EXPECT_EQ(LeftOf(first), 0);
  EXPECT_EQ(LeftOf(second), 5);

  QORIMechanicalImport_var(second)->BreakLink();
  EXPECT_FALSE(part->GetBodyForExternalReferences());
  EXPECT_FALSE(IsContextual());
}

TEST_F(Imports, OfABodyFollowItsEnd) {
  Feature body = factory->CreateImportFromTool(PathTo({source.part, source.body}), 1, 0, PathTo({model.part}));
  Append(model.part, body);
  Feature solid = body->GetAttribute("ListOfImports")->GetSpecObject(1);
  QORIMechanicalImport_var import = solid;
  ASSERT_TRUE(import);
  EXPECT_EQ(import->GetImportedFrom(), source.body);
  QORBaseUnknown_var from;
  EXPECT_EQ(QORIShapeDependent_var(solid)->IsConstructedFrom(from), E_FAIL) << "in another document";

  source.Add("Second", {2, 0, 0, 3, 1, 1});
  source.part->Update(nullptr);
  EXPECT_FALSE(import->IsResultSynchronized());
  model.part->Update(nullptr);
  EXPECT_NEAR(VolumeOf(solid), 3, 1e-9);
  EXPECT_TRUE(import->IsResultSynchronized());

  import->BreakLink();
  EXPECT_FALSE(body->GetReference());
  EXPECT_FALSE(body->GetAttribute("ListOfImports"));
  Resize(1);
  model.part->Update(nullptr);
  EXPECT_NEAR(VolumeOf(solid), 3, 1e-9);
}

TEST_F(Imports, ThatFailAreReported) {
  Feature solid = Take(block), other = Take(block);
  QORIMfSynchroFailureReport_var report = model.part;
  QORIMfSynchroFailureReportMng_var failures = model.part;
  auto told = [&] {
    std::string text;
    Feature feature;
    QORUnicodeString message;
    for (int i = 1; report->GetFailure(i, feature, message) == S_OK; ++i)
      text += feature->GetName().ToUtf8() + ": " + message.ToUtf8() + "\n";
    return text;
  };
  LifeCycleObject_var(block)->remove(0);
  QORIMechanicalImport_var(other)->BreakLink();
  model.part->Update(nullptr);
  EXPECT_EQ(told(), solid->GetName().ToUtf8() + ": The source of " + solid->GetName().ToUtf8() + " is missing.\n");
  EXPECT_FALSE(QORIMechanicalImport_var(solid)->IsResultSynchronized());
  EXPECT_NEAR(VolumeOf(solid), 2, 1e-9);
  model.part->Update(nullptr);
  EXPECT_EQ(told(), "") << "once is enough";

  solid->SetName("a");
  other->SetName("b");
  for (auto& feature : {solid, other, solid}) failures->AddFailure(feature, "lost");
  EXPECT_EQ(told(), "a: lost\nb: lost\n");
  failures->RemoveFailure(solid);
  EXPECT_EQ(told(), "b: lost\n");
}

TEST(OldBodies, LearnOfTheirImports) {
  Model model("TestOldPart", "QORPrtCont");
  Feature part = model.Make("MechanicalPart"), body = model.Make("MechanicalTool"), result = model.Make("Solid");
  Append(body, result);
  body->GetAttribute("ResultOUT")->SetSpecObject(result);
  Feature copy = qor::Take(body->Instanciate("", model.container, 0));
  EXPECT_FALSE(QORIUpgrade_var(body));
  QORIUpgrade_var old = copy;
  ASSERT_TRUE(old);
  old->Upgrade();
  QORIMechanicalImport_var import = copy->GetAttribute("ListOfImports")->GetSpecObject(1);
  ASSERT_TRUE(import);
  EXPECT_EQ(import->GetDirectlyImportedFrom(), result);
}
