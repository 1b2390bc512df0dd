// Documents of products open in the navigator's window, in whose workbench markers can be drawn.

#include "SceneModel/navigator/QORVMKWindow.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORIDocumentEdit.h"
#include "commands/workshops/QORExtIWorkbenchTransition.h"
#include "features/QORIDocRoots.h"
#include "features/documents/QORDocument.h"
#include "scene/QORIMarkerWorkbench.h"

class QORVMKDocumentEdit : public qor::Answers<qor::Object, QORIDocumentEdit> {
  QOR_CLASS(QORVMKDocumentEdit, QORBaseUnknown)

  void Activate() override {}

  void Deactivate() override {}

  QORFrmWindow* CreateDefaultWindow(QORFrmEditor* editor) override {
    auto* layout = QORFrmLayout::GetCurrentLayout();
    QORBaseUnknown_var root = FindRoot();
    if (!layout || !root) return nullptr;
    auto* window = new QORVMKWindow(root, editor);
    layout->AddWindow(window);
    return window;
  }

  void* MemoryDraw(const char*, int, int) override { return nullptr; }  // products have no picture in their files

  QORPathElement GetActiveObject() override {
    QORBaseUnknown_var root = FindRoot();
    return root ? QORPathElement(root) : QORPathElement();
  }

 private:
  QORBaseUnknown_var FindRoot() const {
    QORIDocRoots_var holder(GetImpl());
    return qor::RootsOf(holder).First();
  }
};
QOR_REGISTER(QORVMKDocumentEdit, DataExtension, "Navigator", "QORProduct", "QORProcess")
QOR_ANSWERS(QORVMKDocumentEdit, QORIDocumentEdit)

// The toolbar of markers asks for it by the name of the workbench.
class QORVMKNavigatorMark : public qor::Answers<qor::Object, QORIMarkerWorkbench> {
  QOR_CLASS(QORVMKNavigatorMark, QORBaseUnknown)
};
QOR_REGISTER(QORVMKNavigatorMark, DataExtension, "Navigator", "VMKNavigator_mark", "PRDWorkshop_mark")
QOR_ANSWERS(QORVMKNavigatorMark, QORIMarkerWorkbench)

// Whoever goes to another workbench of products while markers can be drawn finds their toolbar there, if it has one.
class QORVMKTransition : public QORExtIWorkbenchTransition {
  QOR_CLASS(QORVMKTransition, QORExtIWorkbenchTransition)

  int DoTransition(const QORString&, const QORString&, const QORString& workshop, const QORString& workbench) override {
    QORMarkerController* controller = QORMarkerController::GetCurrentController();
    if (controller && workshop == "PRDWorkshop") controller->UpdateToolbar(workshop, workbench);
    return 0;
  }
};
QOR_REGISTER(QORVMKTransition, DataExtension, "Navigator", "PRDWorkshop_trans")
QOR_ANSWERS(QORVMKTransition, QORIWorkbenchTransition)
