// The services of the part workbench: who stands around a feature, which path leads to it, which change is which.
#include <memory>

#include "PartDesk/interfaces/QORIMMResultAccess.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/QORMMUIResultAccess.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMmuFeatureAction.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/change_notices.h"
#include "PartFacets/interfaces/QORIPathAccessUI.h"
#include "PartFacets/interfaces/QORIVisuHierarchy.h"
#include "PartFacets/interfaces/QORVisuIterator.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORICatalogManager.h"
#include "features/QORIPathAccess.h"
#include "features/QORInit.h"
#include "neighbours/testing/Workpiece.h"
#include "products/QORIAProduct.h"
#include "products/services.h"

namespace {
std::string Name(QORPathElement* path, int depth = -1) {
  QORUnicodeString name;
  QORMMUIPathAnalyse(path).PathName(name, depth);
  return name.ToUtf8();
}

// A body with a pad, and a second one that is taken in by the first.
struct PartServices : Workpiece {
  PartServices() {
    QORISpecObject_var inner = QORIMechanicalRootFactory_var(model.container)->CreateTool("Inner");
    innerPad = Shape("Pad", Circle(10, 10, 5), 20);
    QORIPrtManagement_var(part)->SetCurrentFeature(pad);
    operation = neighbours::MakeCombination(inner, "Remove");
  }

  QORPathElement_var PathOf(const Feature& feature) { return qor::Take(QORIPathAccess_var(feature)->GetPathElement()); }

  Feature pad = Shape("Pad", Rectangle(0, 0, 50, 50), 10), innerPad, operation;
};
}  // namespace

TEST_F(PartServices, SeeABodyBelowTheOperationThatTookIt) {
  EXPECT_EQ(Name(PathOf(pad)), "Part\\PartBody\\Pad.1\\");
  EXPECT_EQ(Name(PathOf(innerPad)), "Part\\PartBody\\BooleanOperation.1\\Inner\\Pad.2\\");
  EXPECT_EQ(Name(PathOf(innerPad), 2), "...\\Inner\\Pad.2\\");

  QORVisuIterator* children = nullptr;
  EXPECT_EQ(QORIVisuHierarchy_var(body)->GetChildren(children), S_OK);
  std::unique_ptr<QORVisuIterator> walk(children);
  std::string names;
  while (Feature child = walk->Next()) names += child->GetName().ToUtf8() + " ";
  EXPECT_EQ(names, "Pad.1 BooleanOperation.1 ");
}

// The selection of the current editor, while the user works in the part.
TEST_F(PartServices, FindWhatIsSelected) {
  EXPECT_FALSE(QORMMUICSOAnalyse::CSOSearch(QORISpecObject::ClassId())) << "there is no editor yet";
  QORFrmEditor& editor = *QORFrmEditor::Open(model.document);
  QORMMUIServices::PutIntoCSO(pad);
  QORMMUIServices::PutIntoCSO(innerPad);
  editor.GetCSO()->AddElement(body);  // no path

  QORListValQORBaseUnknown_var found;
  QORMMUICSOAnalyse::CSOSearch(found, QORIShapeFeatureBody::ClassId());
  ASSERT_EQ(found.Size(), 2);
  EXPECT_TRUE(found[1] == pad && found[2] == innerPad);
  EXPECT_TRUE(QORMMUICSOAnalyse::CSOSearch(QORIBasicTool::ClassId()) == body);
  QORPathElement* path = nullptr;
  ASSERT_EQ(QORMMUICSOAnalyse::CSOSearch(path, QORIBasicTool::ClassId()), S_OK);
  EXPECT_TRUE(qor::Take(path)->GetLeafElement()->IsEqual(body));
  EXPECT_EQ(QORMMUICSOAnalyse::CSOSearch(path, QORIMMResultAccess::ClassId()), S_OK);
  qor::Take(path);
  EXPECT_EQ(QORMMUICSOAnalyse::CSOSearch(path, QORICatalogManager::ClassId()), E_FAIL);
  EXPECT_EQ(path, nullptr);

  QORMMUIServices::EmptySO();
  EXPECT_EQ(editor.GetCSO()->GetSize(), 0);
  editor.Close();
}

TEST_F(PartServices, MakePathsInAContext) {
  struct {
    QORBaseUnknown* element;
    std::vector<QORBaseUnknown*> context;
    const char* path;
  } cases[] = {{pad, {model.document, part}, "Part\\PartBody\\Pad.1\\"},
               {pad, {}, "Part\\PartBody\\Pad.1\\"},
               {innerPad, {part, body, pad}, "Part\\PartBody\\BooleanOperation.1\\Inner\\Pad.2\\"},
               {model.container, {part}, "IsAQORPrtCont\\"}};

  for (auto& [element, steps, expected] : cases) {
    SCOPED_TRACE(expected);
    QORPathElement context;
    for (QORBaseUnknown* step : steps) context.AddChildElement(step);
    QORPathElement* path = nullptr;
    EXPECT_EQ(QORMMUIPathAnalyse::FromElemToPath(element, &context, path), S_OK);
    EXPECT_EQ(Name(qor::Take(path)), expected);
  }
  QORPathElement* path = nullptr;
  EXPECT_EQ(QORMMUIPathAnalyse::FromElemToPath(nullptr, nullptr, path), E_FAIL);
  EXPECT_EQ(QORMMUIPathAnalyse(PathOf(pad)).GetSubPath(innerPad, path), E_FAIL);
}

// The second of two places of the part, when the user works there.
TEST_F(PartServices, MakePathsThroughComponents) {
  QORDocument* document = QORDocument::Create("Blocks", "QORProduct");
  QORInit_var(document)->Init(0);
  QORIProduct_var blocks = VMKGiveDocRootProduct(document), block = Face()->GetRootProduct();
  QORIAProduct_var(blocks)->AddComponent(block);
  QORIProduct_var second = QORIAProduct_var(blocks)->AddComponent(block);

  const std::vector<std::vector<QORBaseUnknown*>> contexts = {{blocks, second, part}, {blocks, second, body}};
  for (auto& steps : contexts) {
    QORPathElement context;
    for (QORBaseUnknown* step : steps) context.AddChildElement(step);
    QORPathElement* path = nullptr;
    ASSERT_EQ(QORIPathAccessUI_var(pad)->ExtractPathElement(&context, path), S_OK);
    QORPathElement_var found = qor::Take(path);
    EXPECT_EQ(Name(found), "Blocks\\Part.2\\Part\\PartBody\\Pad.1\\");
    EXPECT_EQ(found->FindElement(second), second->GetImpl());
  }
  document->Close();
}

TEST_F(PartServices, KnowWhoIsAroundAFeature) {
  QORMMUIServices services(innerPad);
  EXPECT_TRUE(services.Part() == part);
  EXPECT_TRUE(services.MainTool() == body);
  EXPECT_TRUE(services.CurrentFeature() == operation);
  EXPECT_EQ(Feature(services.Father(QORIBasicTool::ClassId()))->GetName(), "Inner");
  EXPECT_TRUE(services.VisuFather(QORIShapeFeatureBody::ClassId()) == operation);
  EXPECT_TRUE(QORMMUIServices(body).SonAndParentOfCurrent() == operation);
  EXPECT_FALSE(QORMMUIServices(nullptr).Part());

  QORMuiGeometryOwner owner(operation);
  EXPECT_TRUE(owner.IsSolid());
  EXPECT_FALSE(owner.GetDisplayedFeature()) << "it shows in the solid of the body";
  EXPECT_TRUE(QORMuiGeometryOwner(pad).GetDisplayedFeature() == pad);

  QORIMechanicalProperties_var activity = operation;
  QORMmuFeatureAction action(operation);
  action.Inactivate(QORMmuFeatureAction::Record);
  EXPECT_FALSE(activity->IsInactive()) << "it is only written down";
  action.Inactivate(QORMmuFeatureAction::Perform);
  EXPECT_TRUE(activity->IsInactive());
  QORMmuFeatureAction(pad).DefineInWorkObject(QORMmuFeatureAction::Perform);
  EXPECT_TRUE(services.CurrentFeature() == pad);
}

TEST_F(PartServices, GiveDisplaysTheResultInterface) {
  Feature feature, result;
  QORIMMResultAccess_var(pad)->GetFeature(feature);
  QORIMMResultAccess_var(pad)->GetResult(result);
  EXPECT_TRUE(feature == pad);
  EXPECT_TRUE(result == QORIShapeFeatureBody_var(pad)->GetResultOUT());

  QORMMUIResultAccess::SetInterface(QORIBasicTool::ClassId());
  EXPECT_EQ(QORMMUIResultAccess::GetInterface(), QORIMMResultAccess::Id) << "it gives no results";
  QORMMUIResultAccess::SetInterface(QORIResultAccess::ClassId());
  EXPECT_EQ(QORMMUIResultAccess::GetInterface(), QORIResultAccess::Id);
  QORMMUIResultAccess::SetInterface(QORIMMResultAccess::ClassId());
}

// A part that defers its notices drops those that a later one repeats.
TEST_F(PartServices, TellNoticesThatAreTheSame) {
  QORISpecObject_var other = innerPad->GetFather();
  const QORMuiModifySolid solid(body), again(Face()->GetMainTool()), elsewhere(other);
  const QORMuiModifyGeom geometry(body);
  const QORMuiCurrentChange before(body, 0), behind(body, 1);
  std::unique_ptr<QORModelNotification> clone(behind.Clone());
  using Pairs = std::vector<std::pair<const QORMuiModify*, const QORMuiModify*>>;
  const Pairs same = {{&solid, &again}, {&behind, dynamic_cast<QORMuiModify*>(clone.get())}};
  const Pairs different = {{&solid, &elsewhere}, {&solid, &geometry}, {&before, &behind}, {&solid, &before}};
  for (auto& [a, b] : same) EXPECT_TRUE(*a == *b) << a->IsA();
  for (auto& [a, b] : different) EXPECT_FALSE(*a == *b) << a->IsA() << b->IsA();
  EXPECT_TRUE(QORMuiAppend(part, Face()->GetMainTool()).Who() == body);
}

TEST(PartTrace, WritesALineOnlyWhileItIsOn) {
  std::string written;
  qor::SetTraceSink([&](const char* channel, const char* text) { written += std::string(channel) + ":" + text; });
  MMUITrace trace("MMUIvisu");
  trace("off");
  trace.Activate();
  trace("Build ", 3);
  std::ostringstream empty;
  trace.DumpNow(empty);
  trace.Unactivate();
  qor::SetTraceSink(nullptr);
  EXPECT_EQ(written, "MMUIvisu:Build 3\nMMUIvisu:\n");
}
