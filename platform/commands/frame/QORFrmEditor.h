#pragma once
// What the user edits a document with: its selection, the objects at work, its commands and its history.
#include <memory>
#include <vector>

#include "commands/dialogs/QORCommand.h"
#include "commands/dialogs/QORDiaNoEngine.h"
#include "commands/selection/QORCSO.h"
#include "commands/selection/QORISO.h"
#include "commands/selection/QORPSO.h"

class QORCCPDropSource;
class QORCCPDropTarget;
class QORCommandSelector;
class QORCommandStack;
class QORDocument;
class QORFrmWindow;
class QORHistory;
class QORI3DCompass;
class QORMathAxis;

class QORFrmEditor : public qor::Object {
  QOR_CLASS(QORFrmEditor, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  // Published on the current layout, with the editor as data.
  static constexpr char EDITOR_ACTIVATED[] = "QORFrmEditorEDITOR_ACTIVATEDEvt";
  static constexpr char EDITOR_DEACTIVATED[] = "QORFrmEditorEDITOR_DEACTIVATEDEvt";
  static constexpr char EDITOR_CLOSE_ENDED[] = "QORFrmEditorEDITOR_CLOSE_ENDEDEvt";
  // Published on the editor.
  static constexpr char UIACTIVEOBJECT_CHANGECOMPLETED[] = "QORFrmEditorUIACTIVEOBJECT_CHANGECOMPLETEDEvt";

  explicit QORFrmEditor(QORDocument* document = nullptr);
  ~QORFrmEditor() override;

  static QORFrmEditor* GetCurrentEditor();  // null when there is none
  // The editor and default window of a document, with its active object at work; null when it cannot be edited.
  static QORFrmEditor* Open(QORDocument*);
  void Activate();  // makes it the current one
  void Close();     // with its windows; the frame deletes it

  QORDocument* GetDocument() const { return document; }

  // Not counted; the same objects for the editor's life.
  QORCSO* GetCSO() const { return cso; }

  QORHSO* GetHSO() const { return hso; }

  QORPSO* GetPSO() const { return pso; }

  QORISO* GetISO() const { return iso; }

  const QORPathElement& GetUIActiveObject() const { return uiActive; }  // its path

  const QORPathElement& GetActivePath() const { return active; }  // what is worked in

  const QORPathElement& GetFormerActivePath() const { return former; }  // what was worked in before that

  // The object nearest the leaf that can become UI-active does so, with its workshop and default command.
  HRESULT SetActivePath(const QORPathElement&);

  HRESULT SetActivePath(const QORPathElement* path) { return path ? SetActivePath(*path) : E_INVALIDARG; }

  // When the object that was worked in has been removed or undone, work goes on in what held it. False: it is there.
  bool LeaveDeadObject();

  const QORMathAxis& GetCurrentLocalAxisSystem() const { return *axis; }

  void SetCurrentLocalAxisSystem(const QORMathAxis&);

  QORDiaNoEngine* GetNoEngine() { return &noEngine; }

  QORI3DCompass* GetCompass(int = 0);  // null without a display
  using CompassMaker = QORI3DCompass* (*)(QORFrmEditor*);
  static void SetCompassMaker(CompassMaker);  // entered at load by the library of displays

  void SetDropSource(QORCCPDropSource*);  // adds a reference
  void SetDropTarget(QORCCPDropTarget*);

  QORCCPDropSource* GetDropSource() const { return dropSource; }

  QORCCPDropTarget* GetDropTarget() const { return dropTarget; }

  QORCommandSelector* GetCommandSelector() const;
  void SetCommandSelector(QORCommandSelector*);

  std::vector<QORFrmWindow*> GetWindows() const;

  int GetWindowCount() const { return int(GetWindows().size()); }

  QORCommandStack& GetCommands() { return *commands; }

  QORHistory& GetHistory();

 private:
  void ChangeUIActive(const QORPathElement&);

  QORDocument* document;
  QORHSO* hso;
  QORCSO* cso;
  QORPSO* pso;
  QORISO* iso;
  QORPathElement uiActive, active, former;
  QORString workshop;  // that it comes back to
  std::unique_ptr<QORMathAxis> axis;
  std::unique_ptr<QORCommandStack> commands;
  QORDiaNoEngine noEngine;
  QORCCPDropSource* dropSource = nullptr;
  QORCCPDropTarget* dropTarget = nullptr;
  qor::Weak<QORCommand> selector;
  QORI3DCompass* compass = nullptr;
  bool closed = false;
};
QOR_DECLARE(QORFrmEditor)

// The editor that documents make.
class QORFrmObjectEditor : public QORFrmEditor {
  QOR_CLASS(QORFrmObjectEditor, QORFrmEditor)
  using QORFrmEditor::QORFrmEditor;
};

// The product nearest the leaf of the current editor's UI-active path; empty when there is none.
QORBaseUnknown_var QORAsmGetUIActivePrd();

namespace qor {
// Whether a product lies right below that one; for PrdSetUIComponentTest of the products.
int IsUIComponent(QORBaseUnknown* product);

// What is selected alone, where that lies outside of the object that people work in; else null.
const QORPathElement* FindSelectedElsewhere();
}  // namespace qor
