#pragma once
// A family of a library as a tab page: a viewer with the icons of its materials. In a dialog the page selects, drags
// and offers menus itself; in a window the editor does all that, and the page only shows.
#include "NumKit/plane/QORMathPoint2Df.h"
#include "commands/selection/QORCSO.h"
#include "commands/selection/QORPSO.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "panels/QORDlgTabPage.h"
#include "scene/displays/QORVisManager.h"

class QORDlgContextualMenu;
class QORFrmWindow;
class QORInteractiveNotification;
class QORMatFamilyTabPageIndicator;
class QORMatPropertiesDialog;
class QORNavigation2DViewer;
class QORSelector;

class QORMatFamilyTabPage : public QORDlgTabPage {
  QOR_CLASS(QORMatFamilyTabPage, QORCommand)
  static constexpr bool CreatedByName = false;

  // The interface is that of the icons, "QORIDialogIconView" or "QORIWindowIconView"; the window is null in a dialog.
  QORMatFamilyTabPage(QORDlgTabContainer* container, const QORString& name, const QORIFamilyFeature_var& family,
                      const QORUnicodeString& iconInterface, QORFrmWindow* window, unsigned long style);
  ~QORMatFamilyTabPage() override;

  virtual void CleanUp();  // detaches the page from its family, the sets and the viewer

  virtual QORIFamilyFeature* GetFamily();  // with a reference for the caller, or null

  virtual QORNavigation2DViewer* GetViewer() { return viewer; }

  virtual void AttachToCSO(QORCSO* set) { cso = set; }

  virtual void AttachToPSO(QORPSO* set);
  virtual void AttachToHSO(QORHSO* set);
  virtual void ShowProperties(const QORPathElement_var& path);

 private:
  void Show();
  void HearMouse();
  QORPathElement_var PathUnder(QORCommand* manipulator, QORNotification*);
  void InteractiveCB(QORCommand* from, QORNotification*, void*);
  void BeginManipulateCB(QORCommand* from, QORNotification*, void*);
  void ManipulateCB(QORCommand* from, QORNotification*, void*);
  void BeginPreDropRepCB(QORCommand*, QORNotification*, void*);
  void PreDropRepCB(QORCommand*, QORNotification*, void*);
  void EndPreDropRepCB(QORCommand*, QORNotification*, void*);
  void DropRepCB(QORCommand*, QORNotification*, void*);
  void CreateMenu(QORCommand* menu, const QORPathElement_var& path);
  void CopyCB(const QORPathElement_var& path);
  void PropertiesCB(const QORPathElement_var& path);
  void DeletePropertiesCB(QORCommand*, QORNotification*, void*);
  void ModelModifiedCB(const char*, void*, QORNotification*, void*, long);

  QORVisManager::Interfaces interfaces;  // of the icons
  QORPathElement_var familyPath;         // what the viewer shows
  QORIFamilyFeature_var family;
  QORFrmWindow* window;
  QORNavigation2DViewer* viewer;
  QORMatFamilyTabPageIndicator* indicator = nullptr;
  qor::Weak<QORCommand> previousIndicator;
  QORSelector* selector = nullptr;  // in a dialog
  QORCSO_var cso;
  QORPSO_var pso;
  QORHSO_var hso;
  QORMathPoint2Df beginPosition;
  QORPathElement_var dropPreview;  // of a material that is dragged over the page
  qor::Weak<QORMatPropertiesDialog> propertyDialog;
  bool propertiesPending = false;
};
