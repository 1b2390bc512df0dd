// What documents keep of markers.
#include <memory>

#include "TagCore/model/QORKeySetQORVMKMarkerStUp.h"
#include "TagCore/model/catalog.h"
#include "TagCore/model/events.h"
#include "TagCore/tests/Drawing.h"
#include "commands/headers/QORICmdAvailabilityMng.h"
#include "commands/workshops/QORIEdit.h"
#include "features/LifeCycleObject.h"
#include "features/QORICompoundContainer.h"
#include "panels/QORDialog.h"

TEST_F(Drawing, MarkersStayWithTheirCamera) {
  QORICamera_var a = AddCamera("A"), b = AddCamera("B");
  Draw(QOR2DMarkerLine, {1, 2, 3, 4});
  Look(a);
  Draw(QOR2DMarkerLine, {10, 10, 30, 20});
  Draw(QOR2DMarkerText, {0, 5}, "burr");
  EXPECT_EQ(Read(a), "line 10 10 30 20, text 0 5 burr");
  EXPECT_EQ(Read(b), "line 1 2 3 4");
  EXPECT_EQ(QORISpecObject_var(controller->GetListMarkers()[1])->GetName(), "Marker - A");
  Play("undo\nundo");
  EXPECT_EQ(Read(a), "");
  Play("redo");
  EXPECT_EQ(Read(a), "line 10 10 30 20");

  // Older ones know only the name.
  QORI2DMarker_var old = controller->GetListMarkers()[1];
  QORISpecObject_var(old)->GetAttribute("MarkerFather")->ClearValue();
  old->SetCameraName("B");
  EXPECT_EQ(Read(b), "line 1 2 3 4, line 10 10 30 20");
  EXPECT_EQ(QORICamera_var(qor::Take(old->GetCamera())), b);
}

TEST_F(Drawing, MarkersAreSavedWithTheirDocument) {
  AddCamera("A");
  Draw(QOR2DMarkerPen, {1, 2, 3, 4, 5, 6});
  Input([&] {
    QORI3DMarker_var note = qor::Take(QORIPersistent3DMarker_var(Document())->CreateMarker());
    note->SetPosition({30, 20, 10});
    note->SetText("é");
    note->SetMarkerType(3);
  });
  controller->DetachController();
  Play("save Frame.QORProduct\nclose\nopen Frame.QORProduct");
  QORIPersistent2DMarker_var plane = Document();
  QORICamera_var camera = QORIPersistentCamera_var(Document())->GetCameras()[1];
  EXPECT_EQ(Read(camera), "") << "nobody looked for the container";
  EXPECT_TRUE(plane->GetMarkerContainer());
  EXPECT_EQ(Read(camera), "pen 1 2 3 4 5 6");
  EXPECT_EQ(plane->GetMarkersOfCameraName("A").Size(), 1);
  QORI3DMarker_var note = QORIPersistent3DMarker_var(Document())->GetMarkers()[1];
  EXPECT_EQ(note->GetText(), "é");
  EXPECT_EQ(note->GetMarkerType(), 0);
  std::unique_ptr<QORRawColldouble> position(note->GetPosition());
  EXPECT_EQ(*position, (QORRawColldouble{30, 20, 10}));
  EXPECT_FALSE(qor::Take(note->GetRoot()));
}

TEST_F(Drawing, EveryAttributeHasAKey) {
  QORMarkerInitCatalog();
#define QOR_KEY(TYPE, ATTRIBUTE)                                                     \
  if (auto* key = QORKeySetQORVMKMarkerStUp::GetKey##TYPE##ATTRIBUTE(nullptr); !key) \
    ADD_FAILURE() << #TYPE " " #ATTRIBUTE;                                           \
  else                                                                               \
    EXPECT_EQ(key->GetName(), #ATTRIBUTE);
  QOR_MARKER_KEYS(QOR_KEY)
#undef QOR_KEY
  EXPECT_EQ(GetMarkerStartupContainer(), GetMarkerStartupContainer());
}

TEST_F(Drawing, StartUpsOfOlderDocumentsLearnNewAttributes) {
  QORICamera_var camera = AddCamera("A");
  Draw(QOR2DMarkerLine, {1, 2, 3, 4});
  QORISpecObject_var first = controller->GetListMarkers()[1], startUp = first->GetStartUp();
  for (const char* late : {"MarkerRoot", "MarkerFather"}) startUp->RemoveAttribute(startUp->GetAttribute(late));
  EXPECT_FALSE(first->GetAttribute("MarkerRoot"));
  Draw(QOR2DMarkerLine, {1, 2, 3, 5});
  EXPECT_EQ(startUp->ListAttributes().Size(), 7);
  EXPECT_EQ(Read(camera), "line 1 2 3 4, line 1 2 3 5");
}

namespace {
struct Listener : QOREventSubscriber {
  void OnEvent(const char* event, void* data, QORNotification*, void*, long) {
    auto* marker = static_cast<QORI3DMarker*>(data);
    heard += std::string(event) + " " + marker->GetText().ToUtf8() + "\n";
  }

  std::string heard;
};
}  // namespace

TEST_F(Drawing, TextsInSpaceAreEditedInAPanel) {
  QORI3DMarker_var note;
  Input([&] {
    note = qor::Take(QORIPersistent3DMarker_var(Document())->CreateMarker());
    note->SetText("abc");
  });
  Listener listener;
  auto* layout = QORFrmLayout::GetCurrentLayout();
  listener.AddCallback(layout, QOR3DMarkerEvents::MARKER_3D_MODIFIED(), &Listener::OnEvent);
  listener.AddCallback(layout, QOR3DMarkerEvents::MARKER_3D_DELETED(), &Listener::OnEvent);
  auto edit = [&](const char* text, const char* button) {
    Input([&] { QORIEdit_var(note)->Activate(nullptr); });
    Play(std::string("set QOR3DMarkerDialog/TextEditor ") + text + "\npress QOR3DMarkerDialog/" + button);
    EXPECT_FALSE(QORDialog::FindAnywhere("QOR3DMarkerDialog"));
  };
  edit("abd", "Cancel");
  edit("abd", "Close");
  edit("abc", "OK");
  EXPECT_EQ(listener.heard, "");
  edit("abd", "OK");
  EXPECT_EQ(note->GetText(), "abd");
  Play("undo");
  EXPECT_EQ(note->GetText(), "abc");
  Input([&] { QORIPersistent3DMarker_var(Document())->RemoveMarker(note); });
  EXPECT_FALSE(note);
  EXPECT_EQ(listener.heard, "QOR3DMarkerEventsMARKER_3D_MODIFIEDEvt abd\nQOR3DMarkerEventsMARKER_3D_DELETEDEvt abc\n");
}

TEST_F(Drawing, MarkersAreDeletedButNotCopied) {
  AddCamera("A");
  Draw(QOR2DMarkerLine, {1, 2, 3, 4});
  QORICmdAvailabilityMng_var manager = controller->GetListMarkers()[1];
  for (const char* refused : {"Cut", "Copy", "Paste"}) EXPECT_FALSE(manager->IsAvailable(refused, nullptr)) << refused;
  EXPECT_TRUE(manager->IsAvailable("Delete", nullptr));
}
