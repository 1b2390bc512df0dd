// Imports: elements of a part that copy the result of a feature elsewhere, and follow it.
#include <gtest/gtest.h>

#include "PartFacets/interfaces/QORIMfSynchroFailureReport.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfContextualPart.h"
#include "PartKernel/interfaces/QORIMfImport.h"
#include "PartKernel/interfaces/QORIPrtContCCPManagement.h"
#include "PartKernel/interfaces/QORIShapeDependent.h"
#include "PartKernel/tests/forms.h"
#include "features/QORIProperty.h"

namespace {
using Feature = QORISpecObject_var;

void Link(const Feature& import, const Feature& reference) {
  QORIContainer_var container = import->GetFeatContainer();
  Feature link = qor::Take(FindStartUp("QORISpecObject", "", "MfInput", container)->Instanciate("", container, 0));
  At(link)->SetSpecObject(At(link)->GetKey("PrdInput"), reference);
  At(import)->SetSpecObject(At(import)->GetKey("FromExternalSpecification"), link);
  RecordStampOfReference(link, nullptr);
}

struct Imports : testing::Test {
  BodyModel source, model;
  Feature block = source.Add("Block", {0, 0, 0, 2, 1, 1});
};
}  // namespace

TEST_F(Imports, FollowTheirReference) {
  source.part->Update(nullptr);
  Feature solid = model.Make("Solid", "Copy");
  EXPECT_FALSE(QORIMechanicalImport_var(solid));
  QORIPrtContCCPManagement_var(model.container)->AddFeatureInTool(solid);
  Link(solid, block);
  QORIMechanicalImport_var import = solid;
  ASSERT_TRUE(import);
  EXPECT_FALSE(import->IsResultSynchronized());
  model.part->Update(nullptr);
  EXPECT_TRUE(import->IsResultSynchronized());
  EXPECT_NEAR(VolumeOf(solid), 2, 1e-9);

  SetForm(block, {0, 0, 0, 3, 1, 1});
  source.part->Update(nullptr);
  EXPECT_FALSE(import->IsResultSynchronized());
  EXPECT_FALSE(model.part->IsUpToDate(nullptr));
  model.part->Update(nullptr);
  EXPECT_TRUE(import->IsResultSynchronized());
  EXPECT_NEAR(VolumeOf(solid), 3, 1e-9);
  EXPECT_TRUE(model.part->IsUpToDate(nullptr));
}
