#include "panels/testing/Office.h"

#include "commands/frame/QORApplicationFrame.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"
#include "knowledge/QORCkeSet.h"

static const qor::CatalogBuilder catalog("TestOffice.feat", [](const QORIContainer_var& container) {
  QORISpecObject_var part = CreateStartUp("OfficePart", "OfficePart", "QORISpecObject", container, "", nullptr);
  part->AddAttribute("Members", tk_list, tk_component, sp_NEUTRAL);
  QORCkeSet::MetaObject()->SetExtensionOf("OfficePart");
});

class OfficeDocument : public qor::Answers<qor::Object, QORInit, QORIDocRoots> {
  QOR_CLASS(OfficeDocument, QORBaseUnknown)

  void Init(int) override {
    QORIFactoryOfContainers_var factory = QORDocument::Of(GetImpl())->GetCompoundContainer();
    QORIContainer_var container = factory->CreateContainer("OfficeFeatures", "QORIContainer", "QORFeatCont");
    QORICatalogManager_var(container)->OpenCatalog("TestOffice.feat", "QORIContainer");
    qor::Take(FindStartUp("QORISpecObject", "OfficePart", "", container)->Instanciate("Part", container, 0));
  }

  QORBaseUnknown* GetRootContainer(const char*) override { return nullptr; }

  QORListValQORBaseUnknown_var* GiveDocRoots() override {
    QORICompoundContainer_var compound = QORDocument::Of(GetImpl())->GetCompoundContainer();
    QORIContainer_var container = compound->GetContainer("OfficeFeatures");
    return new QORListValQORBaseUnknown_var{container->ListMembers("QORISpecObject")[1]};
  }

  void FeedDocRoots(QORListValQORBaseUnknown_var*) override {}
};
QOR_REGISTER(OfficeDocument, DataExtension, "Test", "TestOffice")
QOR_ANSWERS(OfficeDocument, QORInit)
QOR_ANSWERS(OfficeDocument, QORIDocRoots)

class OfficeActivate : public QORExtIUIActivate {
  QOR_CLASS(OfficeActivate, QORExtIUIActivate)
};
QOR_REGISTER(OfficeActivate, DataExtension, "Test", "OfficePart")
QOR_ANSWERS(OfficeActivate, QORIUIActivate)

Office::Office()
    : driver(std::make_unique<qor::Driver>(log)), window(QORApplicationFrame::GetFrame()->GetMainWindow()) {}

Office::~Office() {
  driver.reset();
  EXPECT_TRUE(QORDialog::GetAll().empty()) << QORDialog::GetAll()[0]->GetName() << " was left";
}

void Office::Play(const std::string& script) {
  std::istringstream lines(script);
  EXPECT_TRUE(driver->Play(lines, "test")) << std::exchange(log, std::ostringstream()).str();
}

int Office::Try(const std::string& line) { return driver->Do(line); }

std::string Office::Read(const char* subject) {
  log.str("");
  driver->Do(std::string("show ") + subject);
  std::string text = log.str();
  return text.substr(0, text.size() - 1);
}

void Office::Open() { Play("new TestOffice"); }

QORISpecObject_var Office::Part() { return QORFrmEditor::GetCurrentEditor()->GetUIActiveObject().GetLeafElement(); }

QORICkeParm_var Office::Publish(const QORICkeParm_var& parameter) {
  QORIParmPublisher_var(Part())->Append(parameter);
  return parameter;
}

void Ear::Hear(QORCommand* from, QORNotification* notification, void*) {
  std::string event = notification->IsA();  // QORDlg…Notification
  event = event.substr(6, event.size() - 6 - 12);
  heard += (heard.empty() ? "" : " ") + from->GetName().Characters() + ":" + event;
}
