#pragma once
// Switches workbenches as the user goes from object to object, and remembers for each editor where he was. Nothing is
// switched unless open features can be inserted (QORMmuLevelManager). Made on the stack where it is needed.
#include "features/QORISpecObject.h"

class QORFrmEditor;
class QORMMUICmdHeaderManager;

class QORMmuWorkshopServices {
 public:
  explicit QORMmuWorkshopServices(QORFrmEditor* editor = nullptr) : editor(editor) {}

  // The workbench that belongs to the editor, and the one that was current before the last switch.
  int StoreAssociatedWorkbench(const QORString& name);
  int GetAssociatedWorkbench(QORString& name);
  int StorePreviousWorkbench(const QORString& name);
  int GetPreviousWorkbench(QORString& name);
  HRESULT ReturnToPreviousWorkbench();

  static int GetCurrentWorkbench(QORString& name);
  static HRESULT SetCurrentWorkbench(const QORString& name);
  // The first workbench of the current workshop that is associated with the object; for a feature, else with those
  // before it in its body, else with the body.
  static HRESULT SetWorkbenchFromObject(const QORBaseUnknown_var& object);
  static HRESULT SetWorkbenchFromFeature(const QORISpecObject_var& feature);

  // The feature that was current before the user entered a body.
  HRESULT StoreFeatureToRestore(const QORISpecObject_var& feature);
  HRESULT GetFeatureToRestore(QORISpecObject_var& feature);
  HRESULT RestoreFeature();  // makes it current again

 private:
  QORMMUICmdHeaderManager* Manager() const;
  QORFrmEditor* editor;
};
