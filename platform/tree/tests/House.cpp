#include "House.h"

#include "commands/frame/QORFrmWindow.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "features/QORICatalogManager.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"

static const qor::CatalogBuilder catalog("House.feat", [](const QORIContainer_var& container) {
  for (const char* type : {"House", "Floor", "Room", "Garden", "Plant"})
    CreateStartUp(type, type, "QORISpecObject", container, "", nullptr);
  CreateStartUp("Kitchen", "Kitchen", "QORISpecObject", container, "Room", nullptr);
});

class HouseDocument : public qor::Answers<qor::Object, QORInit, QORIDocRoots> {
  QOR_CLASS(HouseDocument, QORBaseUnknown)

  void Init(int) override {
    QORIFactoryOfContainers_var factory = QORDocument::Of(GetImpl())->GetCompoundContainer();
    QORIContainer_var container = factory->CreateContainer("Houses", "QORIContainer", "QORFeatCont");
    QORICatalogManager_var(container)->OpenCatalog("House.feat", "QORIContainer");
    root = qor::Take(FindStartUp("QORISpecObject", "House", "", container)->Instanciate("House", container, 0));
  }

  QORBaseUnknown* GetRootContainer(const char*) override { return nullptr; }

  QORListValQORBaseUnknown_var* GiveDocRoots() override { return new QORListValQORBaseUnknown_var{root}; }

  void FeedDocRoots(QORListValQORBaseUnknown_var*) override {}

  QORISpecObject_var root;
};
QOR_REGISTER(HouseDocument, DataExtension, "Test", "TestHouse")
QOR_ANSWERS(HouseDocument, QORInit)
QOR_ANSWERS(HouseDocument, QORIDocRoots)

class HouseActivate : public QORExtIUIActivate {
  QOR_CLASS(HouseActivate, QORExtIUIActivate)
};
QOR_REGISTER(HouseActivate, DataExtension, "Test", "House")
QOR_ANSWERS(HouseActivate, QORIUIActivate)

House::House() {
  Play("new TestHouse");
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  box = editor->GetWindows()[0]->GetNavigBox();
  house = editor->GetActivePath().GetLeafElement();
}

House::~House() {
  QORDocument_var document = QORFrmEditor::GetCurrentEditor()->GetDocument();
  house = nullptr;
  driver.reset();
  EXPECT_TRUE(QORNavigController::ControllerList().empty()) << "a tree was left";
  document->Close();
}

void House::Play(const std::string& script) {
  std::istringstream lines(script);
  EXPECT_TRUE(driver->Play(lines, "test")) << std::exchange(log, std::ostringstream()).str();
}

std::string House::Tree(const char* label) {
  log.str("");
  driver->Do(std::string("show tree ") + label);
  return log.str();
}

QORISpecObject_var House::Add(const char* type, const char* name, const QORISpecObject_var& father, int position) {
  QORIContainer_var container = father->GetFeatContainer();
  QORISpecObject_var made =
      qor::Take(FindStartUp("QORISpecObject", type, "", container)->Instanciate(name, container, 0));
  QORIDescendants_var children = father;
  position ? children->InsertChild(made, position) : children->AppendChild(made);
  return made;
}

QORGraphNode& House::Node(QORBaseUnknown* object) {
  return *dynamic_cast<QORGraphNode*>((QORBaseUnknown*)box->GetController()->GetAssociatedElements(object)[1]);
}

void House::Redraw(const QORISpecObject_var& feature) { QORIRedrawEvent_var(feature)->Redraw(); }
