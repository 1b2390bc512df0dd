#pragma once
// Makes an axis system, or edits one. Its origin and each of its axes are given by an element that the user picks, or
// by coordinates. The axis system follows at once, so that people see what comes of it; Cancel takes everything back.
//
// The panel tells which of the four elements comes next: a pick belongs to it. What defines the axis system is read
// from the axis system itself.
#include "BondDesk/agents/QORFeatureImportAgent.h"
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "NumKit/QORMathAxis.h"
#include "commands/dialogs/QORStateCommand.h"
#include "knowledge/QORICkeParm.h"

class QORAxisSystemPanelCoord;
class QORFrmEditor;
class QORPanel3DAxisSystem;

class QORCom3DAxisSystem : public QORStateCommand {
 public:
  // Elements of an axis system, also the rows of its coordinates.
  enum Element { Origin, XAxis, YAxis, ZAxis, Elements };

  QORCom3DAxisSystem();  // makes one, like the selected one if there is one
  QORCom3DAxisSystem(const QORIMf3DAxisSystem_var& edited, QORCommandMode mode);

  void BuildGraph() override;
  int Activate(QORCommand*, QORNotification*) override;
  int Desactivate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;
  unsigned char NoUndoAtEnd(void* = nullptr) override;
  const char* GetResourceFilename(int level) override;
  const char* GetResourceClass(int level) override;
  int IsOtherResourceFile(int level) override;

  // For the panels. Types are those of QORAxisSystemDirectionType, of the origin only the first two.
  int GetElemType(int element) const;
  void SetElemType(int element, int type);
  void UnsetDirection(int element);
  void OnCurrentCheckButtonSelection(bool checked);
  void OnReverseCheckButtonSelection(int axis, bool checked);  // 0 to 2
  void CreateAndDisplayCoordPanel(int element);

  const QORICkeParm_var& GetCoordCkeParm(int element, int axis) const { return _Coord[element][axis]; }

  void CurrentElemAgentInitializeAcquisition();

 private:
  void ConfigureBehavior();
  void SetPanelAcceptOnNotify();
  void CreateAxisSystem();
  void ShowElements();

  // Conditions, filter and actions of the graph.
  bool IsTargetStateOkWithType(int type) const;  // 0: what takes points alone, 1: what takes directions too
  bool IsAxisSystemOrthogonal();
  unsigned char IsAValidDirectionOrPoint(QORDialogAgent* agent, void*);
  void StoreDirectionOrPoint(QORFeatureImportAgent* agent);
  void CreateOrModifyAxisSystem();

  QORBaseUnknown_var GetDirectionOrPoint(int element) const;
  HRESULT SetDirectionOrPoint(int element, const QORBaseUnknown_var& value);
  void UpdateSequence();
  void SetPanelDirectLabel();

  void SubscribeToLiteralsChangeValue();
  void StopTyping();
  void WhenLiteralsChangeValue(const char*, void*, QORNotification*, void*, long);
  void ValuateCoordWithCompassPosition();
  void SubscribeToCompassMove();
  void RemoveSubscribeToCompassMove();
  void ModifyWithCompass(QORCommand*, QORNotification*, void*);

  QORIMf3DAxisSystemManager_var GetManager() const;
  void Dump() const;

  QORFeatureImportAgent *_Point = nullptr, *_Axis = nullptr;
  QORDialogAgent *_CurrentElem = nullptr, *_OK = nullptr, *_Cancel = nullptr;
  qor::Weak<QORPanel3DAxisSystem> _Panel;
  qor::Weak<QORAxisSystemPanelCoord> _CoordPanel;
  bool _Deactivated = false, _UndoAtEnd = false;
  bool writesParameters = false;  // the command itself, who then needs not be told
  QORFrmEditor* _Editor;
  QORMathAxis _SavedLocalAxis;
  QORIMf3DAxisSystem_var _EditedAxisSystem;
  QORBaseUnknown_var _TemplateAxisSystem;
  QORICkeParm_var _Coord[Elements][3];
};
