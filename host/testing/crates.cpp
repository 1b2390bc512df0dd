// A small library that the program loads on demand: documents with a crate, and a command that changes its length.
#include "NumKit/QORMathPoint.h"
#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "commands/workshops/factory.h"
#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIContainer.h"
#include "features/QORIDocEvents.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/notices/notices.h"
#include "features/startups.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORPrimitives.h"
#include "knowledge/QORParmDictionary.h"
#include "panels/QORCkeUnitFrame.h"
#include "panels/QORFrmDialog.h"
#include "scene/QOR3DBagRep.h"
#include "scene/displays/QORExtIVisu.h"
#include "tree/QORINavigateObject.h"
#include "tree/QORNodeExtension.h"

namespace {
const qor::CatalogBuilder catalog("Crates.feat", [](const QORIContainer_var& container) {
  CreateStartUp("Crate", "Crate", "QORISpecObject", container, "", nullptr)->AddAttribute("Length", tk_double, sp_IN);
});

double GetLength(const QORISpecAttrAccess_var& crate) { return crate->GetDouble(crate->GetKey("Length")); }

void TellChange(const QORBaseUnknown_var& crate) {
  QORModify change(crate, QORModify::ClassId());
  QORIModelEvents_var(crate)->Dispatch(change);
}

class CrateDocument : public qor::Answers<qor::Object, QORInit, QORIDocRoots> {
  QOR_CLASS(CrateDocument, QORBaseUnknown)

  void Init(int) override {
    QORDocument* document = QORDocument::Of(GetImpl());
    QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
    QORIContainer_var container = factory->CreateContainer("Crates", "QORIContainer", "QORFeatCont");
    QORICatalogManager_var(container)->OpenCatalog("Crates.feat", "QORIContainer");
    QORISpecAttrAccess_var crate =
        qor::Take(FindStartUp("QORISpecObject", "Crate", "", container)->Instanciate("Crate", container, 0));
    crate->SetDouble(crate->GetKey("Length"), 60);
    QORIDocEvents_var events = QORBaseUnknown_var(document);
    AddCallback(this, events, events->GetAfterUndoRedoEvent(), &CrateDocument::OnUndo);
  }

  void OnUndo(const char*, void*, QORNotification* notification, void*, long) {
    for (const auto& touched : static_cast<QORSpecNotification*>(notification)->GivePath()) TellChange(touched);
  }

  QORBaseUnknown* GetRootContainer(const char*) override { return nullptr; }

  QORListValQORBaseUnknown_var* GiveDocRoots() override {
    QORICompoundContainer_var compound = QORDocument::Of(GetImpl())->GetCompoundContainer();
    return new QORListValQORBaseUnknown_var(compound->GetContainer("Crates")->ListMembers("QORISpecObject"));
  }

  void FeedDocRoots(QORListValQORBaseUnknown_var*) override {}
};
QOR_REGISTER(CrateDocument, DataExtension, "Test", "TestCrate")
QOR_ANSWERS(CrateDocument, QORInit)
QOR_ANSWERS(CrateDocument, QORIDocRoots)

class CrateActivate : public QORExtIUIActivate {
  QOR_CLASS(CrateActivate, QORExtIUIActivate)

  int UIActivate(const QORPathElement& path) override {
    if (!QORCommandHeader::GetHeaderFromList("StretchCrate")) {
      new QORCommandHeader("StretchCrate", "Crates", "StretchCrate");
      new QORCommandHeader("PaintCrate", "Brushes", "PaintCrate");  // nobody makes this library
    }
    return QORExtIUIActivate::UIActivate(path);
  }
};
QOR_REGISTER(CrateActivate, DataExtension, "Test", "Crate")
QOR_ANSWERS(CrateActivate, QORIUIActivate)

class CrateVisu : public QORExtIVisu {
  QOR_CLASS(CrateVisu, QORExtIVisu)

  QORRep* BuildRep() override {
    static QORGeoFactory_var factory = qor::CreateGeoFactory();
    body = qor::CreateBox(factory, {0, 0, 0}, {GetLength(GetImpl()), 40, 20});
    auto* bag = new QOR3DBagRep;
    bag->AddChild(GetDisplayOf(body)->GetRep());
    return bag;
  }

  QORBody_var body;
};
QOR_REGISTER(CrateVisu, DataExtension, "Test", "Crate")
QOR_DISPLAYS(CrateVisu, QORI3DGeoVisu)

class CrateNavigate : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(CrateNavigate, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    QORUnicodeString length;
    length.BuildFromNum(GetLength(GetImpl()), "%g mm");
    return new QORListValQORUnicodeString{"Crate", length};
  }

  QORListValQORBaseUnknown_var* GetChildren() override { return nullptr; }
};
QOR_REGISTER(CrateNavigate, DataExtension, "Test", "Crate")
QOR_ANSWERS(CrateNavigate, QORINavigateObject)

class CrateNode : public QORNodeExtension {
  QOR_CLASS(CrateNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance*) override { Node().SetPixmap("I_Document"); }
};
QOR_REGISTER(CrateNode, DataExtension, "Test", "Crate_node")
QOR_ANSWERS(CrateNode, QORINavigModify)
}  // namespace

// Takes a face of a crate, then the new length of that crate.
class StretchCrate : public QORStateCommand {
 public:
  StretchCrate() : QORStateCommand("StretchCrate") {}

  void BuildGraph() override {
    panel = new QORFrmDialog(QORApplicationFrame::GetFrame()->GetMainWindow(), "Crate", 0xC00);
    panel->SetTitle("Stretch a crate");
    panel->SetFather(this);
    length = new QORCkeUnitFrame(panel, "Length", QORParmDictionary::FindMagnitude("Length"));
    face = new QORPathElementAgent("Face", "QORFace", QORDialogAgent::LeftPick);
    for (auto** agent : {&ok, &cancel}) *agent = new QORDialogAgent;
    ok->AcceptOnNotify(panel, panel->GetOKNotification());
    cancel->AcceptOnNotify(panel, panel->GetCancelNotification());
    QORDialogState *pick = GetInitialState("Pick"), *type = AddDialogState("Type");
    pick->AddDialogAgent(face);
    for (QORCommand* agent : std::initializer_list<QORCommand*>{ok, cancel, panel}) type->AddDialogAgent(agent);
    AddTransition(pick, type, IsOutputSetCondition(face), Action(&StretchCrate::Show));
    AddTransition(type, nullptr, IsOutputSetCondition(ok), Action(&StretchCrate::Stretch));
    AddTransition(type, GetCancelState(), IsOutputSetCondition(cancel));
  }

  int Cancel(QORCommand*, QORNotification*) override {
    for (QORDialogAgent* agent : std::initializer_list<QORDialogAgent*>{face, ok, cancel})
      agent->RequestDelayedDestruction();
    return 0;
  }

  unsigned char Show(void*) {
    crate = qor::Take(face->GetValue()->Search(QORISpecAttrAccess::ClassId()));
    length->SetValue(GetLength(crate) / 1000);
    return 1;
  }

  unsigned char Stretch(void*) {
    crate->SetDouble(crate->GetKey("Length"), length->GetValue() * 1000);
    TellChange(crate);
    return 1;
  }

 private:
  QORFrmDialog* panel;
  QORCkeUnitFrame* length;
  QORPathElementAgent* face;
  QORDialogAgent *ok, *cancel;
  QORISpecAttrAccess_var crate;
};
QOR_COMMAND(StretchCrate)
