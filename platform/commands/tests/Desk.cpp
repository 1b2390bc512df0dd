#include "commands/tests/Desk.h"

#include "commands/frame/QORExtInPlaceSite.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/records/QORSpecObjectExt.h"
#include "features/startups.h"

Diary diary;
int Panel::count = 0;
QOR_REGISTER(PanelOK, Implementation, "Test")
QOR_REGISTER(PanelCancel, Implementation, "Test")
QOR_REGISTER(LineSelected, Implementation, "Test")

// "DeskPart" holds all others in "Members"; a constraint refers to its elements.
static const qor::CatalogBuilder catalog("TestDesk.feat", [](const QORIContainer_var& container) {
  auto add = [&](const char* type) { return CreateStartUp(type, type, "QORISpecObject", container, "", nullptr); };
  add("DeskPart")->AddAttribute("Members", tk_list, tk_component, sp_NEUTRAL);
  for (const char* type : {"DeskPoint", "DeskLine", "DeskSketch"}) add(type);
  add("DeskConstraint")->AddAttribute("Elements", tk_list, tk_specobject, sp_NEUTRAL);
});

// A new document gets a container with a part.
class DeskDocument : public qor::Answers<qor::Object, QORInit, QORIDocRoots> {
  QOR_CLASS(DeskDocument, QORBaseUnknown)

  void Init(int) override {
    QORIFactoryOfContainers_var factory = QORDocument::Of(GetImpl())->GetCompoundContainer();
    QORIContainer_var container = factory->CreateContainer("DeskFeatures", "QORIContainer", "QORFeatCont");
    QORICatalogManager_var(container)->OpenCatalog("TestDesk.feat", "QORIContainer");
    qor::Take(FindStartUp("QORISpecObject", "DeskPart", "", container)->Instanciate("Part", container, 0));
  }

  QORBaseUnknown* GetRootContainer(const char*) override { return nullptr; }

  QORListValQORBaseUnknown_var* GiveDocRoots() override {
    QORICompoundContainer_var compound = QORDocument::Of(GetImpl())->GetCompoundContainer();
    QORIContainer_var container = compound->GetContainer("DeskFeatures");
    return new QORListValQORBaseUnknown_var{container->ListMembers("QORISpecObject")[1]};
  }

  void FeedDocRoots(QORListValQORBaseUnknown_var*) override {}
};
QOR_REGISTER(DeskDocument, DataExtension, "Test", "TestDesk")
QOR_ANSWERS(DeskDocument, QORInit)
QOR_ANSWERS(DeskDocument, QORIDocRoots)

// The part and its sketches can be worked in, and tell when.
class DeskActivate : public QORExtIUIActivate {
  QOR_CLASS(DeskActivate, QORExtIUIActivate)

  DeskActivate() { workshopName = "DeskWorkshop"; }

  int UIActivate(const QORPathElement& path) override {
    Tell("activate");
    return QORExtIUIActivate::UIActivate(path);
  }

  int UIDeactivate() override {
    Tell("deactivate");
    return QORExtIUIActivate::UIDeactivate();
  }

  void Tell(const char* what) { diary(what + (":" + QORISpecObject_var(GetImpl())->GetName().ToUtf8())); }
};
QOR_REGISTER(DeskActivate, DataExtension, "Test", "DeskPart", "DeskSketch")
QOR_ANSWERS(DeskActivate, QORIUIActivate)

// Who leaves sees already who comes.
class DeskSite : public QORExtInPlaceSite {
  QOR_CLASS(DeskSite, QORExtInPlaceSite)

  int OnUIActivate() override {
    diary("on");
    return 1;
  }

  int OnUIDeactivate() override {
    QORISpecObject_var next = QORFrmEditor::GetCurrentEditor()->GetUIActiveObject().GetLeafElement();
    diary("off:" + (next ? next->GetName().ToUtf8() : ""));
    return 1;
  }
};
QOR_REGISTER(DeskSite, DataExtension, "Test", "DeskPart", "DeskSketch")
QOR_ANSWERS(DeskSite, QORInPlaceSite)

Desk::Desk() : driver(std::make_unique<qor::Driver>(log)) {
  Play("new TestDesk");
  diary.Read();
}

Desk::~Desk() {
  driver.reset();
  EXPECT_EQ(Panel::count, 0) << "a panel was left";
  diary.Read();
}

void Desk::Play(const std::string& script) {
  std::istringstream lines(script);
  EXPECT_TRUE(driver->Play(lines, "test")) << std::exchange(log, std::ostringstream()).str();
}

std::string Desk::Read(const std::string& subject) {
  log.str("");
  driver->Do("show " + subject);
  std::string text = log.str();
  return text.substr(0, text.size() - 1);
}

QORISpecObject_var Desk::Part() {
  QORIDocRoots_var roots = QORBaseUnknown_var(Editor().GetDocument());
  std::unique_ptr<QORListValQORBaseUnknown_var> all(roots->GiveDocRoots());
  return (*all)[1];
}

QORISpecObject_var Desk::Make(const char* type, const char* name) {
  QORIContainer_var container = Part()->GetFeatContainer();
  auto made = qor::Take(FindStartUp("QORISpecObject", type, "", container)->Instanciate(name, container, 0));
  Part()->GetAttribute("Members")->SetSpecObject(made, Part()->GetAttribute("Members")->Size() + 1);
  return made;
}

std::string Desk::Children() {
  std::string names;
  for (const auto& child : Part()->ListComponents()) names += (names.empty() ? "" : " ") + child->GetName().ToUtf8();
  return names;
}
