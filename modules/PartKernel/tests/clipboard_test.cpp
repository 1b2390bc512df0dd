// Cut, copy and paste in the container of a part: formats, places for what is pasted, what a failure leaves behind.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/clipboard/ImplementationCCP_Mech.h"
#include "PartKernel/clipboard/QORMfShapeFeatureCCP.h"
#include "PartKernel/clipboard/QORPartLinks.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtContCCPManagement.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/tests/forms.h"
#include "features/CORBAAny.h"
#include "features/LifeCycleObject.h"
#include "features/QORIProperty.h"
#include "features/conversion/QORIConvertEntity.h"
#include "features/conversion/QORImplementationZALVO.h"
#include "features/conversion/QORReportServices.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORPrimitives.h"
#include "system/environment.h"
#include "system/files.h"

namespace {
using Feature = QORISpecObject_var;
using Features = QORListValQORISpecObject_var;
using Objects = QORListValQORBaseUnknown_var;

std::string Names(const QORListPtrQORFormat& formats) {
  std::string names;
  for (QORFormat* format : formats) names += std::string(names.empty() ? "" : " ") + format->GetName();
  return names;
}

struct Clipboard : testing::Test {
  // What lies in the clipboard after a copy; empty when it was refused.
  Objects Copy(Objects selected) {
    Objects boundary, copies;
    if (!container->BoundaryExtract(boundary, &selected, nullptr) || !boundary.Size()) return copies;
    clipboard = container->Extract(boundary, nullptr);
    for (const Feature member : clipboard->ListMembers(QORISpecObject::ClassName()))
      if (!member->GetFather()) copies.Append(member);
    return copies;
  }

  static Objects PathTo(std::initializer_list<Feature> objects) {
    QORPathElement_var path = qor::Take(new QORPathElement);
    for (const Feature& object : objects) path->AddChildElement(object->GetImpl());
    return {path};
  }

  int Count() { return model.container->ListMembers(QORISpecObject::ClassName()).Size(); }

  Feature Solid(const char* name) {
    return model.MakeDatum(qor::CreateBox(model.Geometry(), {0, 0, 0}, {1, 1, 1}), name);
  }

  BodyModel model;
  QORIPrtPart_var part = model.part;
  QORICutAndPastable_var container = model.container;
  QORIPrtContCCPManagement_var pastes = model.container;
  QORIContainer_var clipboard;
};

// An element of an older model: becomes a shape in the body.
class OldPad : public qor::Answers<QORImplementationZALVO, QORIConvertEntity> {
  QOR_CLASS(OldPad, QORImplementationZALVO)
  using Answers::Answers;

  OldPad(const ZALVOModel* model, Feature result) : Answers(model), result(std::move(result)) {}

  void Convert(Objects& made, QORListPtrQORFormat& formats, const QORIContainer_var& container) override {
    if (!result) {
      QORIMechanicalRootFactory_var(container)->CreateTool("");
      qor::Raise(new QORMfErrInternalError("unknown element"));
    }
    made.Append(result);
    if (QORReportServices* report = GetStaticSpaceReport()) report->SetStatus(formats[1]->GetName(), 1);
  }

  Feature result;
};
QOR_REGISTER(OldPad, Implementation, "Test")
QOR_ANSWERS(OldPad, QORIConvertEntity)

// An import whose source is a connector, or nothing at all.
class TestImport : public qor::Answers<qor::Object, QORIMechanicalImport> {
  QOR_CLASS(TestImport, QORBaseUnknown)

  QORBaseUnknown_var GetRelayFeature() override {
    QORISpecAttribute_var source = Feature(GetImpl())->GetAttribute("Source");
    return source ? source->GetSpecObject() : nullptr;
  }

  Feature GetProductInWork() override { return {}; }

  Feature GetSourceProduct() override { return {}; }

  Feature GetImportedFrom() override { return {}; }

  int IsImported() override { return 1; }

  int IsResultSynchronized() override { return 1; }

  void SynchronizeResult() override {}

  Feature GetDirectlyImportedFrom() override { return {}; }

  Feature GetSelectedFeatureInSourceProduct() override { return {}; }

  HRESULT BreakLink() override { return S_OK; }
};
QOR_REGISTER(TestImport, DataExtension, "Test", "Geometrical2DWireFrame")
QOR_ANSWERS(TestImport, QORIMechanicalImport)
}  // namespace

TEST_F(Clipboard, OffersAndTakesFormats) {
  for (const char* known : {"QORMaterialCont", "ZALVO_SPEC"}) SpecBindNativeFormat(known, nullptr);
  EXPECT_THAT(Names(container->ListExtractFormats()),
              testing::MatchesRegex("QORPrtCont QORMaterialCont QORMechProdCont Rep QORProdCont QORPrtResult "
                                    "QORPrtResultWithOutLink"));
  EXPECT_EQ(QORFormat::GetRegisteredFormat("QORPrtResultWithOutLink")->GetUserName(), "AsResult");
  EXPECT_THAT(Names(container->ListPasteFormats()),
              testing::MatchesRegex("QORPrtCont (ZALVO_RESULT )?ZALVO_SPEC QORMaterialCont (AsMaterialLink )?"
                                    "QORMechProdCont QORPrtResult QORPrtResultWithOutLink"));

  // Features are neither materials nor, unless they are constraints, something for assemblies.
  Feature block = model.Add("Block", {0, 0, 0, 1, 1, 1});
  Objects selected{block}, boundary;
  EXPECT_EQ(container->BoundaryExtract(boundary, &selected, QORFormat::GetRegisteredFormat("QORMaterialCont")), 0);
  EXPECT_EQ(boundary.Size(), 0);
  int before = Count();
  EXPECT_EQ(container->Paste(Copy(selected), nullptr, QORFormat::GetRegisteredFormat("QORMechProdCont")).Size(), 0);
  EXPECT_EQ(Count(), before);
  EXPECT_EQ(container->BoundaryRemove(boundary, &selected, QORFormat::GetRegisteredFormat("QORPrtResult")), 0);
}

TEST_F(Clipboard, APasteThatFailsLeavesNothing) {
  Feature block = model.Add("Block", {0, 0, 0, 1, 1, 1});
  Objects copies = Copy({block}), onBody = PathTo({model.part, model.body});
  ASSERT_EQ(copies.Size(), 1);
  int before = Count();
  // This kind of shape takes no destination; without one, it goes into a body of its own.
  EXPECT_EQ(TextOfError<QORMfErrInvalidDestination>([&] { container->Paste(copies, &onBody, nullptr); }),
            "Insert ShapeFeature is not allowed");
  EXPECT_EQ(Count(), before);
  EXPECT_EQ(QORMMPasteInProgress, 0);
  EXPECT_EQ(container->Paste(copies, nullptr, nullptr).Size(), 1);
  EXPECT_EQ(part->ListTools().Size(), 2);
  Feature pasted = part->GetCurrentFeature();
  EXPECT_EQ(pasted->GetFather(), part->ListTools()[2]);
  EXPECT_EQ(pasted->GetType(), block->GetType());

  // One that changes what is there stands behind that.
  Feature dress = model.Make("TestDress");
  QORIPrtProceduralView_var(dress)->InsertInProceduralView(block);
  EXPECT_EQ(container->Paste(Copy({dress}), nullptr, nullptr).Size(), 1);
  EXPECT_EQ(QORIShapeFeatureBody_var(part->GetCurrentFeature())->GetPreviousShape(), dress);
}

TEST_F(Clipboard, ShapesComeOneByOneOrWithTheirBody) {
  Feature a = model.Add("A", {0, 0, 0, 1, 1, 1}), b = model.Add("B", {0, 0, 0, 2, 1, 1});
  EXPECT_EQ(Copy({a, b}).Size(), 0);
  EXPECT_EQ(Copy({b}).Size(), 1);
  Objects copies = Copy({b, model.body, a});  // each once, below the body
  ASSERT_EQ(copies.Size(), 1);
  EXPECT_EQ(Children(copies[1]), Children(model.body));
}

TEST_F(Clipboard, FindsPlacesForFeaturesThatHaveNone) {
  Feature first = Solid("First");  // in the main body, which is empty
  EXPECT_EQ(first->GetFather(), model.body);
  EXPECT_EQ(model.body->GetAttribute("ResultOUT")->GetSpecObject(), first);
  Feature second = Solid("Second");
  EXPECT_FALSE(second->GetFather() == model.body);
  EXPECT_EQ(pastes->AddFeatureInTool(second), second->GetFather());  // it stays

  Feature element = model.Make("GeometricalElement3D", "Element"), set = pastes->AddFeatureInTool(element);
  ASSERT_TRUE(set);
  EXPECT_TRUE(set->IsSubTypeOf("HSXTool"));
  EXPECT_EQ(pastes->AddFeatureInTool(model.Make("GeometricalElement3D")), set);
}

TEST_F(Clipboard, SolidsBringTheirResultFromAClosedPart) {
  Objects copies;
  QORIContainer_var kept;
  {
    BodyModel source;
    Feature solid = source.MakeDatum(qor::CreateBox(source.Geometry(), {0, 0, 0}, {2, 1, 1}), "Box");
    Objects boundary, selected{solid};
    QORICutAndPastable_var features = source.container;
    features->BoundaryExtract(boundary, &selected, nullptr);
    kept = features->Extract(boundary, nullptr);
    for (const Feature member : kept->ListMembers(QORISpecObject::ClassName())) copies.Append(member);
  }
  for (int bodies : {1, 2}) {  // the first one takes the empty main body
    EXPECT_EQ(container->Paste(copies, nullptr, nullptr).Size(), 1);
    ASSERT_EQ(part->ListTools().Size(), bodies);
    EXPECT_NEAR(VolumeOf(part->ListTools()[bodies]->GetAttribute("ResultOUT")->GetSpecObject()), 2, 1e-9);
  }
}

TEST_F(Clipboard, ADeletionLeavesACurrentFeature) {
  Feature a = model.Add("A", {0, 0, 0, 1, 1, 1}), b = model.Add("B", {0, 0, 0, 2, 1, 1}),
          c = model.Add("C", {0, 0, 0, 3, 1, 1});
  Features deleted{c, b}, none;
  pastes->RestoreOneCurrentFeatureAfterDelete(&deleted);
  EXPECT_EQ(part->GetCurrentFeature(), a);
  deleted = {a, b, c, model.body};
  pastes->RestoreOneCurrentFeatureAfterDelete(&deleted);  // nothing is left to go back to
  EXPECT_EQ(part->GetCurrentFeature(), a);
  EXPECT_EQ(pastes->IsFeatureRemovable(b, &none), 1);
  if (part->GetReferencePlanes().Size()) {
    EXPECT_EQ(pastes->IsFeatureRemovable(part->GetReferencePlanes()[1], &none), 0);
  }

  // The first shape of the main body stays as long as others follow it.
  Objects selected{a}, boundary;
  container->BoundaryRemove(boundary, &selected, nullptr);
  EXPECT_EQ(boundary.Size(), 0);
  selected = {b};
  container->BoundaryRemove(boundary, &selected, nullptr);
  ASSERT_EQ(boundary.Size(), 1);
  container->Remove(boundary, nullptr);
  EXPECT_EQ(Children(model.body), "A C");
}

TEST_F(Clipboard, LinksToOtherContainersAreCut) {
  PartModel other;
  Feature feature = model.Make("GeometricalElement3D"), outside = other.Make("GeometricalElement3D"),
          inside = model.Make("GeometricalElement3D");
  feature->AddAttribute("One", tk_specobject, sp_IN)->SetSpecObject(outside);
  for (const Feature& one : {outside, inside, outside})
    feature->AddAttribute("All", tk_list, tk_specobject, sp_IN)->SetSpecObject(one);
  pastes->CleanFeatureDataAfterPaste(feature);
  EXPECT_FALSE(feature->GetAttribute("One")->GetSpecObject());
  ASSERT_EQ(feature->GetAttribute("All")->Size(), 1);
  EXPECT_EQ(feature->GetAttribute("All")->GetSpecObject(1), inside);
}

TEST_F(Clipboard, ADraftWorksOnTheFaceThatIsPointedAt) {
  Feature draft = model.Make("Draft"), first = model.Make("GeometricalElement3D", "First"),
          second = model.Make("GeometricalElement3D", "Second"), chosen = model.Make("GeometricalElement3D", "Chosen");
  auto faces = draft->AddAttribute("SupportToDraft", tk_list, tk_specobject, sp_IN);
  for (const Feature& face : {first, second}) {
    Append(draft, face);
    faces->SetSpecObject(face);
  }
  QORICutAndPastable_var rules = draft;
  auto* own = dynamic_cast<QORMfShapeFeatureCCP*>(rules.Get());
  ASSERT_TRUE(own);
  for (const Feature& old : {first, second}) own->ReplaceOneBRepSpecificationByOneBRepFeature(old, chosen);
  ASSERT_EQ(faces->Size(), 1);
  EXPECT_EQ(faces->GetSpecObject(1), chosen);
  EXPECT_EQ(Children(draft), "Solid.1 Activity Chosen");
}

TEST_F(Clipboard, TakesElementsOfOlderModels) {
  ZALVOModel old("/models/Engine.model");
  Feature a = model.Add("A", {0, 0, 0, 1, 1, 1}), b = model.Add("B", {0, 0, 0, 2, 1, 1});
  Objects elements{qor::Take(qor::Unknown(new OldPad(&old, a))), qor::Take(qor::Unknown(new OldPad(&old, b))),
                   qor::Take(qor::Unknown(new OldPad(&old, model.body)))};
  QORPutEnv("CreateMigrationReport=1");
  Objects touched = container->Paste(elements, nullptr, SpecBindNativeFormat("ZALVO_SPEC", nullptr));
  ASSERT_FALSE(GetStaticSpaceReport());
  // A conversion that fails leaves no features. What it had to tell can still be read and completed.
  int before = Count();
  Objects unknown{qor::Take(qor::Unknown(new OldPad(&old, nullptr)))};
  auto paste = [&] { container->Paste(unknown, nullptr, SpecBindNativeFormat("ZALVO_SPEC", nullptr)); };
  EXPECT_EQ(TextOfError<QORMfErrInternalError>(paste), "unknown element");
  EXPECT_EQ(Count(), before);
  ASSERT_TRUE(GetStaticSpaceReport());
  GetStaticSpaceReport()->SetStatus("Pad", 2);
  CleanStaticSpaceReport();
  QORPutEnv("CreateMigrationReport=");
  EXPECT_EQ(touched.Size(), 1);
  auto isMarked = [](const QORIProperty_var& feature, const char* how) { return feature->is_property_defined(how); };
  EXPECT_TRUE(isMarked(a, "FromGen7ToJW") && isMarked(model.body, "FromGen7ToJW_todelete"));
  EXPECT_FALSE(isMarked(model.body, "FromGen7ToJW"));

  QORString directory, path;
  QORGetTempDirectory(directory);
  QORMakePath(directory.CastToCharPtr(), "Engine.rpt", path);
  std::string report = qor::ReadFile(path.CastToCharPtr());
  EXPECT_THAT(report, testing::HasSubstr("Kind of Copy/Paste: Gen7 SPACE elements to Gen8 QORPart"));
  EXPECT_THAT(report, testing::HasSubstr("ZALVO_SPEC: Correctly migrated"));
  QORDeleteFile(path.CastToCharPtr());
}

TEST(PartLinks, NameImportsWithTheBodyThatHoldsThem) {
  PartModel model;
  Feature part = model.MakePart(), body = QORIPrtPart_var(part)->GetMainTool();
  QORIPrtContCCPManagement_var pastes = model.container;
  // In a body that was pasted with a link; alone; below the external references, with and without a target.
  Feature listed = model.Make("Geometrical2DWireFrame", "Listed"),
          alone = model.Make("Geometrical2DWireFrame", "Alone");
  body->AddAttribute("ListOfImports", tk_list, tk_specobject, sp_NEUTRAL)->SetSpecObject(listed);
  Feature first = model.Make("Geometrical2DWireFrame", "First"),
          second = model.Make("Geometrical2DWireFrame", "Second"),
          third = model.Make("Geometrical2DWireFrame", "Third");
  for (const Feature& import : {first, second, third}) pastes->AddFeatureInTool(import);
  Feature connector = model.Make("GeometricalElement3D", "Connector"), other = model.Make("GeometricalElement3D");
  connector->AddAttribute("_ShapeConnector", tk_octet, sp_NEUTRAL)->SetOctets({1, 2, 3});
  first->AddAttribute("Source", tk_specobject, sp_NEUTRAL)->SetSpecObject(connector);
  second->AddAttribute("Source", tk_specobject, sp_NEUTRAL)->SetSpecObject(other);

  QORListValQORUnicodeString names;
  QORListVal_SEQUENCE_octet identifiers;
  QORRawCollint kinds;
  QORIDocLinks_var(model.document)->GetDocLinks(names, identifiers, kinds);
  std::string links;
  for (int i = 1; i <= names.Size(); ++i)
    links += names[i].ToUtf8() + " " + std::to_string(identifiers[i].size()) + " " + std::to_string(kinds[i]) + "; ";
  EXPECT_EQ(links, "Listed 0 0; External references 0 1; First 3 0; Third 0 0; Alone 0 0; ");
  EXPECT_EQ(QORMfGetDocumentRootSpec(body), part);
}

TEST_F(Clipboard, PartsAndMainBodiesStay) {
  Feature block = model.Add("Block", {0, 0, 0, 1, 1, 1}),
          other = QORIMechanicalRootFactory_var(model.container)->CreateTool("Other"),
          icon = model.Make("MFiconsPlug", "Icon");
  Append(other, icon);
  auto going = [&](Objects selected) {
    Objects boundary;
    container->BoundaryRemove(boundary, &selected, nullptr);
    Features features;
    for (const Feature feature : boundary) features.Append(feature);
    return Names(features);
  };
  EXPECT_EQ(going({model.part, model.body, other}), "Other");
  EXPECT_EQ(going({icon}), "");
  EXPECT_EQ(going({block}), "Block");

  EXPECT_EQ(Copy({model.part}).Size(), 0);
  EXPECT_EQ(Copy({icon}).Size(), 0);
  EXPECT_EQ(Copy({other, icon}).Size(), 1);
  // A copy of a body lies beside it, whatever of it is selected.
  Objects onBlock = PathTo({model.part, model.body, block});
  ASSERT_EQ(container->Paste(Copy({model.body}), &onBlock, nullptr).Size(), 1);
  EXPECT_EQ(part->GetCurrentFeature()->GetFather()->GetFather(), model.part);
  EXPECT_EQ(part->ListTools().Size(), 3);
}
