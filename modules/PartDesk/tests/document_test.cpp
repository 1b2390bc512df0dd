// Documents of parts: what new ones hold, what their files keep, how they follow undo, deletion and paste.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <map>

#include "FrameSet/interfaces/QORIMf3DAxisSystemFactory.h"
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "NumKit/QORMathAxis.h"
#include "PartDesk/document/old_constraints.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPartDoc.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORISaveLoadError.h"
#include "commands/frame/QORSaveLoadError.h"
#include "features/LifeCycleObject.h"
#include "features/QORIDocEvents.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIPersistent.h"
#include "features/QORIProperty.h"
#include "features/documents/QORSession.h"
#include "features/journal/Journal.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "neighbours/testing/Workpiece.h"
#include "products/QORIProduct.h"
#include "system/settings.h"

namespace {
std::string Types(const QORIContainer_var& holder) {
  std::string types;
  for (auto& member : holder->ListMembers("QORIContainer"))
    types += (types.empty() ? "" : " ") + std::string(member->GetImpl()->IsA());
  return types;
}

struct PartDocument : Workpiece {
  // A pad of 20 × 10 × height.
  Feature AddPad(double height) { return Shape("Pad", Rectangle(0, 0, 20, 10), height); }

  // What the frame publishes after a deletion or a paste.
  void Publish(const char* (QORIDocEvents::*event)(), const QORListValQORBaseUnknown_var& touched) const {
    QORSpecNotification notification(touched);
    const char* name = (*QORIDocEvents_var(model.document).operator->().*event)();
    GetDefaultCallbackManager(model.document)->DispatchCallbacks(name, &notification);
  }
};
}  // namespace

TEST(NewPartDocument, HasItsContainersPartAndProduct) {
  PartModel model;
  QORIPrtPart_var part = model.MakePart("/drawings/old.parts/Lever.QORPart");
  EXPECT_EQ(Types(model.document->GetCompoundContainer()),
            "AppliCont QORProdCont QORPrtCont QORTTRSCont ZRKGeom QORMFBRP QORSeeBodyCont");
  EXPECT_EQ(Types(model.container), "QORTmpFeatCont");
  QORIPartDoc_var state = QORBaseUnknown_var(model.document);
  int kind = 0, count = 0;
  EXPECT_EQ(state->IsCreatedNow(), S_OK);
  EXPECT_EQ(state->GetStoredLevel(kind, count), S_OK);
  EXPECT_EQ(std::pair(kind, count), std::pair(5, 3));

  std::unique_ptr<QORListValQORBaseUnknown_var> roots(QORIDocRoots_var(model.document)->GiveDocRoots());
  ASSERT_EQ(roots->Size(), 1);
  QORIProduct_var product = (*roots)[1];
  EXPECT_EQ(product->GetIdentifierText(), "Lever");
  EXPECT_TRUE(product->ContentOf(0) == part);

  EXPECT_EQ(QORISpecObject_var(part->GetMainTool())->GetDisplayName(), "PartBody");
  std::string planes;
  for (auto& plane : part->GetReferencePlanes()) planes += plane->GetDisplayName().ToUtf8() + ".";
  EXPECT_EQ(planes, "xy plane.yz plane.zx plane.");
}

TEST(NewPartDocument, NamesThePartAfterItsFile) {
  const std::map<const char*, const char*> names = {{"C:\\parts\\old/new\\Lever.QORPart", "Lever"}, {"Axle", "Axle"}};
  for (auto& [file, name] : names) EXPECT_EQ(PartModel().MakePart(file)->GetName(), name);
}

// Older levels of the software kept the containers of a part in its feature container, beside others or alone.
TEST(OldPartDocument, IsFoundInItsLayouts) {
  for (bool alone : {true, false}) {
    SCOPED_TRACE(alone);
    QORDocument* old = QORDocument::Create("Old", "QORPart");
    QORIFactoryOfContainers_var compound = old->GetCompoundContainer();
    QORIFactoryOfContainers_var features =
        alone ? ZALVOCreateRootContainer(old, "QORPrtCont", "QORIFactoryOfContainers", "QORProdCont")
              : compound->CreateContainer("QORPrtCont", "QORIFactoryOfContainers", "QORProdCont");
    QORIContainer_var geometry = features->CreateContainer("ZRKGeom", "QORIContainer", "");

    QORIContainerOfDocument_var containers = old;
    QORIContainer *products = nullptr, *results = nullptr, *names = nullptr;
    EXPECT_EQ(QORIPartDoc_var(old)->IsCreatedNow(), E_FAIL);
    EXPECT_EQ(containers->GetProductContainer(products), S_OK);
    EXPECT_EQ(containers->GetResultContainer(results), S_OK);
    EXPECT_EQ(containers->GetBRepContainer(names), E_FAIL);
    EXPECT_TRUE(features == qor::Take(products));
    EXPECT_TRUE(geometry == qor::Take(results));
    old->Close();
  }
}

TEST(PartWithoutContent, IsNotEdited) {
  for (bool hasPart : {false, true}) {
    PartModel model;
    if (hasPart) model.MakePart();
    QORIContainer* results = nullptr;
    QORIContainerOfDocument_var containers = QORBaseUnknown_var(model.document);
    if (hasPart && containers->GetResultContainer(results) == S_OK) LifeCycleObject_var(qor::Take(results))->remove(1);
    EXPECT_FALSE(QORFrmEditor::Open(model.document));
  }
  QORISaveLoadError_var session = QORBaseUnknown_var(QORSession::GetPtrSession());
  std::string texts;
  for (QORSaveLoadError* error : session->GetErrors()) texts += error->GetNLSMessage().ToUtf8();
  EXPECT_EQ(texts, "\"\" holds no part.\"Part\" holds no geometry.");
}

// The process that made the file is another one.
TEST_F(PartDocument, OpensUpToDateInAnotherProcess) {
  testing::GTEST_FLAG(death_test_style) = "threadsafe";
  auto own = std::filesystem::temp_directory_path() / ("Saved" + std::to_string(getpid()) + ".QORPart");
  setenv("SAVED_PART", own.c_str(), 0);  // the other process inherits it
  std::string file = getenv("SAVED_PART");
  EXPECT_EXIT(
      {
        AddPad(5);
        Update();
        model.document->Save(file.c_str());
        _exit(0);
      },
      testing::ExitedWithCode(0), "");

  model.Load(file.c_str());
  part = model.Find(std::filesystem::path(file).stem().c_str());  // it is called as its file
  std::filesystem::remove(file);
  QORIPartDoc_var state = QORBaseUnknown_var(model.document);
  EXPECT_EQ(state->IsCreatedNow(), E_FAIL);
  int kind = 0, count = 0;
  EXPECT_EQ(state->GetStoredLevel(kind, count), S_OK);
  EXPECT_EQ(count, 3);
  EXPECT_FALSE(QORIPersistent_var(model.document)->Dirty());

  std::map<QORUnicodeString, int> stamps;
  auto members = model.container->ListMembers("QORISpecObject");
  for (QORISpecObject_var feature : members) stamps[feature->GetName()] = feature->GetUpdateStamp();
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  Update();
  for (QORISpecObject_var feature : members)
    EXPECT_EQ(feature->GetUpdateStamp(), stamps[feature->GetName()]) << feature->GetName();
  EXPECT_NEAR(Volume(), 1000, 1e-6);

  neighbours::SetParameter(model.Find("Pad.1"), "FirstLength", 7);
  Update();
  EXPECT_NEAR(Volume(), 1400, 1e-6);
}

// What a display of the part hears.
struct Display : qor::Object {
  explicit Display(const QORBaseUnknown_var& part) {
    AddCallback(this, QORIModelEvents_var(part)->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
                &Display::OnNotice);
  }

  void OnNotice(const char*, void*, QORNotification* notice, void*, long) {
    auto* about = dynamic_cast<QORModelEntityNotification*>(notice);
    QORISpecObject_var feature = about->GetObject();
    heard += (heard.empty() ? "" : " ") + std::string(notice->IsA()) + ":" +
             (feature ? feature->GetName().ToUtf8() : "gone");
  }

  std::string heard;
};

// They hid constraints that held a feature in place, kept sketches on their supports by others, and gave diameters as
// the values of radii.
TEST_F(PartDocument, ConvertsConstraintsOfOldLevels) {
  QORICstFactory_var factory = model.container;
  const QORUnicodeString& driving = QORCstVal_Mode_Constrained;
  Feature point = QORIHSXFactory_var(model.container)->CreatePoint({1, 2, 3}, "Held");
  QORIDescendants_var(body)->AppendChild(point);
  for (const char* name : {"HiddenCst.1", "Kept"})
    Feature(factory->CreateStdConstraint(CstType_Distance, Face()->GetReferencePlanes()[1], point, 3, driving))
        ->SetName(name);
  model.SaveAndLoad();
  EXPECT_FALSE(model.Find("HiddenCst.1"));
  EXPECT_TRUE(model.Find("Kept"));
  EXPECT_EQ(QORIBloc_var(model.Find("Held"))->IsFixed(), Fixed);

  part = model.Find("Part");
  factory = model.container;
  Feature sketch = NewSketch();
  auto diameter = [&](double value) {
    QORICst_var made = factory->CreateStdConstraint(
        CstType_Radius, QORI2DWFFactory_var(sketch)->CreateCircle({0, 0}, value), value, driving);
    made->SetCstAttrValue(QORCstAttr_Dimension, QORCstVal_Dimension_x1, 0);
    return made;
  };
  QORICst_var typed = diameter(8), computed = diameter(6);
  QORICkeParm_var source = typed->GetValue(), old = computed->GetValue();
  QORICkeParmFactory_var(model.container)->MakeFormula("", "", old, {source}, "a1 * 2", nullptr);
  Feature on = factory->CreateStdConstraint(CstType_On, Face()->GetReferencePlanes()[1], model.Find("Held"), 0,
                                            QORCstVal_Mode_Measured);
  At(on)->SetSpecObject(At(on)->GetKey("elts"), QORISketch_var(sketch)->GetAxis(), 2);  // nobody can make it any more
  on->SetName("OnSupport");
  ConvertOldConstraints(model.container->ListMembers(QORISpecObject::ClassName()),
                        {"Part JWR1 WEEK 52 livraison 19 decembre"});
  EXPECT_FALSE(model.Find("OnSupport"));
  Update();
  EXPECT_EQ(typed->GetRealValue(), 4);
  EXPECT_FALSE(computed->GetValue() == old);
  EXPECT_EQ(computed->GetRealValue(), 4);  // half of twice the typed one
}

TEST_F(PartDocument, TellsDisplaysWhatAnUndoTouched) {
  auto pad = AddPad(5);
  Update();
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  neighbours::SetParameter(pad, "FirstLength", 7);
  Update();
  journal.Commit();

  Display display(part);
  journal.Undo(step, step);
  EXPECT_THAT(display.heard, testing::AllOf(testing::HasSubstr("QORDelete:FirstLength QORDelete:Pad.1"),
                                            testing::EndsWith("QORModifyUpdate:Part")));
  EXPECT_NEAR(Volume(), 1000, 1e-6);
}

TEST_F(PartDocument, EditorsFollowTheCurrentAxisSystem) {
  QORFrmEditor& editor = *QORFrmEditor::Open(model.document);
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  QORIMf3DAxisSystem_var system;
  QORIMf3DAxisSystemFactory_var(model.container)->CreateAxisSystem({5, 0, 0}, {0, 1, 0}, {0, 0, 1}, system);
  QORIMf3DAxisSystemManager_var(model.container)->SetCurrentAxisSystem(system);
  journal.Commit();
  auto origin = [&] { return editor.GetCurrentLocalAxisSystem().GetOrigin().GetX(); };
  journal.Undo(step, step);
  EXPECT_EQ(origin(), 0);
  journal.Redo(step, step);
  EXPECT_EQ(origin(), 5);
  journal.Undo(step, step);
  EXPECT_EQ(origin(), 0);
  editor.Close();
}

TEST_F(PartDocument, UpdatesAfterDeletionAndPaste) {
  auto* settings = QORMMUpdateSettings::GetUpdateSettings();
  auto a = AddPad(5), b = AddPad(7);

  struct {
    const char* property;
    int automatic;
    bool updatesPasted, updatesOthers, keepsProperty;
  } const pastes[] = {{"", 1, true, true, false},
                      {"", 0, true, false, false},
                      {"FromGen7ToJW", 1, false, false, true},
                      {"FromGen7ToJW_todelete", 1, false, false, false}};

  for (auto& [property, automatic, updatesPasted, updatesOthers, keepsProperty] : pastes) {
    SCOPED_TRACE(property);
    settings->SetAutomaticUpdate(automatic);
    a->SetUpToDate(0);
    b->SetUpToDate(0);
    if (*property) QORIProperty_var(a)->define_property(property, short(1));
    Publish(&QORIDocEvents::GetPasteEvent, {a});
    EXPECT_EQ(a->IsUpToDate(nullptr), updatesPasted);
    EXPECT_EQ(b->IsUpToDate(nullptr), updatesOthers);
    EXPECT_EQ(QORIProperty_var(a)->is_property_defined(property), keepsProperty);
    QORIProperty_var(a)->delete_property(property);
  }
  for (int automatic : {0, 1}) {
    settings->SetAutomaticUpdate(automatic);
    b->SetUpToDate(0);
    Publish(&QORIDocEvents::GetCutDeleteEvent, {});
    EXPECT_EQ(part->IsUpToDate(nullptr), automatic);
  }
}
