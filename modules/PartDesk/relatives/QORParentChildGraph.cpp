// Shows the selected object in a graph, with what it depends on and what depends on it. OK selects the object of the
// chosen node.
#include "PartDesk/relatives/QORParentChildController.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUINotify.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/headers/IdleQuestion.h"
#include "commands/workshops/factory.h"
#include "panels/QORFrmDialog.h"
#include "panels/main_window.h"
#include "system/catalogs.h"
#include "tree/QORNavigViewer.h"

class QORParentChildViewer : public QORNavigViewer {
 public:
  QORParentChildViewer(QORDialog* parent, const QORString& name, unsigned long style, int width, int height)
      : QORNavigViewer(parent, name, style, width, height, "ParentChildren") {
    GetGraph() = {.depthMargin = 3, .widthMargin = 3, .centred = true, .squareArcs = false, .packed = false};
    GetController()->SetDuplicates(0);
    GetController()->SetDepth(2);
    GetController()->SetActivatorVisibility(0);
    GetController()->SetExtensionMode(5);
  }

  QORIParentChildrenController_var GetParentChildController() const { return GetController(); }
};

class QORParentChildGraph : public QORFrmDialog {
 public:
  QORParentChildGraph();
  ~QORParentChildGraph() override;
  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;

  const char* GetResourceFilename(int level) override {
    return level ? QORFrmDialog::GetResourceFilename(level - 1) : "QORParentChildGraph";
  }

 private:
  void Init();
  void OKCB(QORCommand*, QORNotification*, void*);
  void CancelCB(QORCommand*, QORNotification*, void*);

  void EditorClosed(const char*, void* closed, QORNotification*, void*, long) {
    if (closed == editor) End();
  }

  void End();

  QORParentChildViewer* viewer = nullptr;
  QORBaseUnknown_var element;
  void* editor = nullptr;  // that it was opened for
  int firstActivation = 1;
  qor::IdleQuestion relatives{[this] {
    QORIParentChildrenController_var graph = viewer ? viewer->GetParentChildController() : nullptr;
    if (graph) dynamic_cast<QORParentChildController&>(*graph.operator->()).Refresh();
  }};
};
QOR_COMMAND(QORParentChildGraph)

QORParentChildGraph::QORParentChildGraph() : QORFrmDialog(qor::MainWindow(), "ParentChildrenGraph", 0xC01) {
  AddAnalyseNotificationCB(this, GetOKNotification(), &QORParentChildGraph::OKCB);
  AddAnalyseNotificationCB(this, GetCancelNotification(), &QORParentChildGraph::CancelCB);
  AddAnalyseNotificationCB(this, GetWindowCloseNotification(), &QORParentChildGraph::CancelCB);
  RequestStatusChange(1);
  Init();
}

QORParentChildGraph::~QORParentChildGraph() { RemoveAnalyseNotificationCB(this); }

void QORParentChildGraph::Init() {
  QORPathElement* found = nullptr;
  QORMMUICSOAnalyse::CSOSearch(found, QORIParentChildrenList::ClassId());
  QORPathElement_var path = qor::Take(found);
  if (path) element = path->GetLeafElement();
  if (QORFrmEditor* current = QORMMUIServices::Editor()) {
    current->GetCSO()->Empty();
    editor = qor::Unknown(current);
  }
  if (!element) return RequestDelayedDestruction();

  if (auto* layout = QORFrmLayout::GetCurrentLayout())
    AddCallback(layout->GetCallbackManager(), QORFrmEditor::EDITOR_CLOSE_ENDED, &QORParentChildGraph::EditorClosed);
  viewer = new QORParentChildViewer(this, "ParentChildren", 0x40000, 800, 400);
  viewer->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  SetRowResizable(0);
  SetColumnResizable(0);

  QORIParentChildrenController_var graph = viewer->GetParentChildController();
  graph->SetListInterface(QORIParentChildrenList::ClassId());
  graph->SetNodeInterface(QORBaseUnknown::MetaObject()->id);
  if (QORMmuLevelManager::PARENTCHILDREN_MULTIDOC()) {
    graph->SetDocumentCheck(1);
    graph->SetImportSources(1);
  }
  graph->SetContextPath(path);
  if (graph->SetRoot(element) == S_OK) return;
  auto text = [](const char* key) { return QORMsgCatalog::BuildMessage("QORParentChildGraph", key); };
  new QORMMUINotify(text("NoParentsAndChildren"), text("Title"), QORDlgNotify::Information);
  RequestDelayedDestruction();
}

int QORParentChildGraph::Activate(QORCommand*, QORNotification*) {
  if (std::exchange(firstActivation, 0) && viewer && element) viewer->GetParentChildController()->SetRoot(element);
  SetVisibility(Shown);
  return 0;
}

void QORParentChildGraph::End() {
  if (viewer) viewer->GetParentChildController()->SetRoot(nullptr);
  RequestDelayedDestruction();
}

void QORParentChildGraph::OKCB(QORCommand*, QORNotification*, void*) {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  auto* first = editor && editor->GetHSO()->GetSize() ? dynamic_cast<QORPathElement*>((*editor->GetHSO())[1]->GetImpl())
                                                      : nullptr;
  if (first) {
    QORPathElement_var path = qor::Take(new QORPathElement(first));
    editor->GetHSO()->Empty();
    editor->GetCSO()->AddElement(path, 1);
  }
  End();
}

void QORParentChildGraph::CancelCB(QORCommand*, QORNotification*, void*) { Cancel(nullptr, nullptr); }

int QORParentChildGraph::Cancel(QORCommand*, QORNotification*) {
  if (QORFrmEditor* editor = QORMMUIServices::Editor()) editor->GetHSO()->Empty();
  End();
  return 0;
}
