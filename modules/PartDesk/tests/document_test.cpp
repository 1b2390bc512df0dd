// Documents of parts: what new ones hold, what their files keep, how they follow undo, deletion and paste.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <map>

#include "FrameSet/interfaces/QORIMf3DAxisSystemFactory.h"
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPartDoc.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIContainer.h"
#include "features/QORIDocEvents.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIPersistent.h"
#include "features/QORIProperty.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "geometry/QORBody.h"
#include "geometry/QORMassProperties3D.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"
#include "products/QORIProduct.h"
#include "system/errors.h"
#include "system/settings.h"

namespace {
std::string Types(const QORIContainer_var& holder) {
  std::string types;
  for (auto& member : holder->ListMembers("QORIContainer"))
    types += (types.empty() ? "" : " ") + std::string(member->GetImpl()->IsA());
  return types;
}

struct PartDocument : testing::Test {
  QORDocument* Open(const char* name) {
    if (document) document->Close();
    document = QORDocument::Create(name, "QORPart");
    QORInit_var(document)->Init(0);
    return document;
  }

  ~PartDocument() override {
    if (document) document->Close();
  }

  QORIPrtContainer_var Features() const {
    QORIContainer* found = nullptr;
    EXPECT_EQ(QORIContainerOfDocument_var(document)->GetSpecContainer(found), S_OK);
    return qor::Take(found);
  }

  QORIPrtPart_var Part() const { return Features()->GetPart(); }

  QORISpecObject_var Find(const char* name) const {
    for (QORISpecObject_var feature : Features()->GetContainer()->ListMembers("QORISpecObject"))
      if (feature->GetName() == name) return feature;
    return nullptr;
  }

  // A pad of 20 × 10 × height.
  QORISpecObject_var AddPad(double height) const {
    QORISketch_var sketch = neighbours::MakeSketch(Part(), Part()->GetReferencePlanes()[1]);
    QORMathPoint2D corners[] = {{0, 0}, {20, 0}, {20, 10}, {0, 10}};
    for (int i = 0; i < 4; ++i) QORI2DWFFactory_var(sketch)->CreateLine(corners[i], corners[(i + 1) % 4]);
    auto pad = neighbours::MakeSwept("Pad", sketch);
    neighbours::SetParameter(pad, "FirstLength", height);
    return pad;
  }

  void Update() const { QORISpecObject_var(Part())->Update(nullptr); }

  // What the frame publishes after a deletion or a paste.
  void Publish(const char* (QORIDocEvents::*event)(), const QORListValQORBaseUnknown_var& touched) const {
    QORSpecNotification notification(touched);
    const char* name = (*QORIDocEvents_var(document).operator->().*event)();
    GetDefaultCallbackManager(document)->DispatchCallbacks(name, &notification);
  }

  double Volume() const { return QORMassProperties3D(Part()->GetMainToolBody()).volume(); }

  QORDocument* document = nullptr;
};
}  // namespace

TEST_F(PartDocument, IsMadeWithItsContainersPartAndProduct) {
  Open("/drawings/old.parts/Lever.QORPart");
  EXPECT_EQ(Types(document->GetCompoundContainer()),
            "AppliCont QORProdCont QORPrtCont QORTTRSCont ZRKGeom QORMFBRP QORSeeBodyCont");
  EXPECT_EQ(Types(Features()->GetContainer()), "QORTmpFeatCont");
  QORIPartDoc_var state = document;
  int kind = 0, count = 0;
  EXPECT_EQ(state->IsCreatedNow(), S_OK);
  EXPECT_EQ(state->GetStoredLevel(kind, count), S_OK);
  EXPECT_EQ(std::pair(kind, count), std::pair(5, 3));

  std::unique_ptr<QORListValQORBaseUnknown_var> roots(QORIDocRoots_var(document)->GiveDocRoots());
  ASSERT_EQ(roots->Size(), 1);
  QORIProduct_var product = (*roots)[1];
  EXPECT_EQ(product->GetIdentifierText(), "Lever");
  EXPECT_TRUE(product->ContentOf(0) == Part());

  EXPECT_EQ(QORISpecObject_var(Part()->GetMainTool())->GetDisplayName(), "PartBody");
  std::string planes;
  for (auto& plane : Part()->GetReferencePlanes()) planes += plane->GetDisplayName().ToUtf8() + ".";
  EXPECT_EQ(planes, "xy plane.yz plane.zx plane.");
}

TEST_F(PartDocument, NamesThePartAfterItsFile) {
  const std::map<const char*, const char*> names = {{"C:\\parts\\old/new\\Lever.QORPart", "Lever"}, {"Axle", "Axle"}};
  for (auto& [file, name] : names) {
    Open(file);
    EXPECT_EQ(QORISpecObject_var(Part())->GetName(), name);
  }
}

// Older levels of the software kept the containers of a part in its feature container, beside others or alone.
TEST_F(PartDocument, FindsTheContainersOfOlderLayouts) {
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

// The process that made the file is another one.
TEST_F(PartDocument, OpensUpToDateInAnotherProcess) {
  testing::GTEST_FLAG(death_test_style) = "threadsafe";
  auto own = std::filesystem::temp_directory_path() / ("Saved" + std::to_string(getpid()) + ".QORPart");
  setenv("SAVED_PART", own.c_str(), 0);  // the other process inherits it
  std::string file = getenv("SAVED_PART");
  EXPECT_EXIT(
      {
        Open(file.c_str());
        AddPad(5);
        Update();
        QORIPersistent_var(document)->Save();
        _exit(0);
      },
      testing::ExitedWithCode(0), "");

  document = QORDocument::Create(file.c_str());
  QORIPersistent_var(document)->Load(file.c_str(), 0);
  QORInit_var(document)->Init(0);
  std::filesystem::remove(file);
  EXPECT_EQ(QORIPartDoc_var(document)->IsCreatedNow(), E_FAIL);
  int kind = 0, count = 0;
  EXPECT_EQ(QORIPartDoc_var(document)->GetStoredLevel(kind, count), S_OK);
  EXPECT_EQ(count, 3);
  EXPECT_FALSE(QORIPersistent_var(document)->Dirty());

  std::map<QORUnicodeString, int> stamps;
  auto members = Features()->GetContainer()->ListMembers("QORISpecObject");
  for (QORISpecObject_var feature : members) stamps[feature->GetName()] = feature->GetUpdateStamp();
  EXPECT_TRUE(QORISpecObject_var(Part())->IsUpToDate(nullptr));
  Update();
  for (QORISpecObject_var feature : members)
    EXPECT_EQ(feature->GetUpdateStamp(), stamps[feature->GetName()]) << feature->GetName();
  EXPECT_NEAR(Volume(), 1000, 1e-6);

  neighbours::SetParameter(Find("Pad.1"), "FirstLength", 7);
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

TEST_F(PartDocument, TellsDisplaysWhatAnUndoTouched) {
  Open("Lever");
  auto pad = AddPad(5);
  Update();
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  neighbours::SetParameter(pad, "FirstLength", 7);
  Update();
  journal.Commit();

  Display display(Part());
  journal.Undo(step, step);
  EXPECT_THAT(display.heard, testing::AllOf(testing::HasSubstr("QORDelete:FirstLength QORDelete:Pad.1"),
                                            testing::EndsWith("QORModifyUpdate:Lever")));
  EXPECT_NEAR(Volume(), 1000, 1e-6);
}

TEST_F(PartDocument, EditorsFollowTheCurrentAxisSystem) {
  Open("Lever");
  QORFrmEditor& editor = *QORFrmEditor::Open(document);
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  QORIMf3DAxisSystem_var system;
  QORIMf3DAxisSystemFactory_var(Features())->CreateAxisSystem({5, 0, 0}, {0, 1, 0}, {0, 0, 1}, system);
  QORIMf3DAxisSystemManager_var(Features())->SetCurrentAxisSystem(system);
  journal.Commit();
  auto origin = [&] { return editor.GetCurrentLocalAxisSystem().GetOrigin().GetX(); };
  journal.Undo(step, step);
  EXPECT_EQ(origin(), 0);
  journal.Redo(step, step);
  EXPECT_EQ(origin(), 5);
  journal.Undo(step, step);
  EXPECT_EQ(origin(), 0);
  editor.Close();
  editor.Release();  // there is no frame that would
}

TEST_F(PartDocument, UpdatesAfterDeletionAndPaste) {
  auto* settings = QORMMUpdateSettings::GetUpdateSettings();
  Open("Lever");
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
    EXPECT_EQ(QORISpecObject_var(Part())->IsUpToDate(nullptr), automatic);
  }
}
