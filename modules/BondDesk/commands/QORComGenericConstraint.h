#pragma once
// Makes a constraint of one, two or three picked elements; then the user places its dimension with the mouse.
//
// Each further element replaces the constraint of those before it: a length becomes a distance, a distance a symmetry.
// This class has the graph, the constraints made so far and the dimension. Which elements there are, and which
// constraint they give, is up to the classes below it. All conditions and actions are virtual, so that they can also
// change a single transition.
#include <functional>

#include "BondDesk/agents/QORFeatureAgent.h"
#include "BondDesk/services/QORChangeCstData.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "commands/agents/QORIndicatePathElement.h"
#include "commands/dialogs/QORStateCommand.h"
#include "scene/QORI3DGeoVisu.h"

class QORAgentSet;
class QORCstDimRep;
class QORDialog;

class QORComGenericConstraint : public QORStateCommand {
 public:
  QORComGenericConstraint(const QORString& name, QORCommandMode mode);
  QORComGenericConstraint(const QORComGenericConstraint&) = delete;
  QORComGenericConstraint& operator=(const QORComGenericConstraint&) = delete;
  ~QORComGenericConstraint() override;

  int Activate(QORCommand*, QORNotification*) override;
  int Desactivate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;  // at every end
  const char* GetResourceFilename(int level) override;
  int IsOtherResourceFile(int level) override;
  void BuildGraph() override;

  virtual void Initialize() = 0;                                             // makes the agents of the elements
  virtual void ConfigureBehavior() = 0;                                      // tells all agents what they take
  virtual unsigned char IsNotSameElement(QORDialogAgent* agent, void*) = 0;  // filter of agents

  // Conditions.
  virtual unsigned char IsAConstraintCreated(void*);
  virtual unsigned char IsAMoveableDimCst(void*);  // its dimension can be placed

  virtual unsigned char IsASymmetricableSet(void*) { return 0; }

  virtual unsigned char IsAMiddlePointSet(void*) { return 0; }

  virtual unsigned char ExitOnFailure(void*) { return _ImportFailed; }

  virtual unsigned char ExitOnImplicitValidation(void*) { return _ImplicitExit; }

  virtual unsigned char IsCstPosChanged(void*);
  virtual unsigned char IsCstPosValidate(void*);

  // The constraints made so far. What the last steps of the user made can be undone and redone while this runs.
  virtual unsigned char Do(const QORICst_var& constraint);
  virtual unsigned char Undo(void*);
  virtual unsigned char Redo(void*);
  virtual void SaveEdition();

  // Actions that make a constraint.
  virtual unsigned char Parameterize(void*);
  virtual unsigned char Constrain(void*);
  virtual unsigned char Symmetry(void*);
  virtual unsigned char MiddlePoint(void*);

  // Placing the dimension.
  virtual unsigned char StartCstPos(void*);
  virtual unsigned char NewCstPos(void*);
  virtual unsigned char EndCstPos(void*);
  virtual void NewCstSector(const char*, void*, QORNotification*, void*, long);
  virtual void RemoveCstSector();

  // Contextual menus.
  virtual unsigned char SetElemOption(void*) = 0;
  virtual unsigned char SetCstOption(void*) = 0;
  virtual unsigned char RemoveOption(void*);
  virtual void ApplyFixUnfix(QORCommand*, QORNotification*, void*);
  virtual void FixElement(QORCommand*, QORNotification*, void*) = 0;
  virtual void ApplyChangeCst(QORCommand*, QORNotification*, void*);
  virtual void ChangeCst(QORCommand*, QORNotification*, void*) = 0;
  virtual void ImplicitValidation(QORCommand*, QORNotification*, void*);

  // Make the constraint of the elements that the agents hold; 0 when nothing is possible.
  virtual unsigned char CreateMonoParCst() = 0;
  virtual unsigned char CreateBiParCst() = 0;
  virtual unsigned char CreateSymmetryCst() = 0;
  virtual unsigned char CreateMiddlePointCst() = 0;
  virtual void DeleteCst(const QORICst_var& constraint);
  virtual void Update(const QORISpecObject_var& feature);

  unsigned char NoUndoAtEnd(void* = nullptr) override;
  virtual void CleanCtx();

 protected:
  struct Elements {
    QORBaseUnknown_var first, second, third;
  };

  void SetPositionPlane(const QORMathPlane& plane);  // in which the dimension is placed, as the part sees it
  void ConfigureAgents();                            // all that does not depend on which elements can be picked

  // Does what a menu item asks of its constraint. The change answers what stands in its place, null when nothing does.
  using Change = std::function<QORICst_var(const QORICst_var& constraint, QORChangeCstData& data)>;
  void ChangeFromMenu(void* data, const Change& change);
  void LogChange(const QORICst_var& constraint, const QORUnicodeString& attribute, const QORUnicodeString& value);

  int WhenImportFailed(int error);      // tells the user; answers what he pressed
  unsigned char RefuseSelected(void*);  // tells that the elements selected before allow no constraint
  // Tells that there is such a constraint, and answers 0. Without one of the elements before, the command ends.
  unsigned char RefuseRepetition();
  void Trace(const char* operation, const char* text = "") const;

  // Adds an item to a contextual menu, which calls the method with the data; the data lives as long as the menu.
  using MenuCallback = void (QORComGenericConstraint::*)(QORCommand*, QORNotification*, void*);
  void AddItem(QORDialog* menu, const QORUnicodeString& name, MenuCallback callback, QORChangeCstData* data = nullptr);
  static void AddSeparator(QORDialog* menu, const char* name);
  static void SetTexts(QORDialog* menu);
  QORICst_var FindMenuConstraint(QORDialog*& menu);  // and the menu that opened on it
  void AddRadiusItem(QORDialog* menu, const QORICst_var& constraint);
  void AddPositionItem(QORDialog* menu);
  void AddDeleteItem(QORDialog* menu, QORChangeCstData* data);

  // They belong to the graph.
  QORFeatureAgent *_Element1 = nullptr, *_Element2 = nullptr;
  QORFeatureAgent* _SymElem = nullptr;  // axis or plane of a symmetry
  QORFeatureAgent* _MidPt = nullptr;    // middle point, or third element
  QORIndicatePathElement* _CstPos = nullptr;
  QORPathElementAgent *_CstCtx = nullptr, *_ElemCtx = nullptr;  // what a right click picked
  QORDialogAgent* _MenuAgent = nullptr;                         // whose contextual menu is open
  QORAcquisitionAgent* _CtxOn = nullptr;                        // a contextual menu opened
  QORDialogAgent* _CtxOff = nullptr;                            // and closed

  QORICst_var _Cst;  // the last one made, or brought back
  QORMathPlane _SketchPlane;
  unsigned char _UndoAtEnd = 0, _UndoWanted = 0;
  QORListValQORBaseUnknown_var _CstList;
  int _CstIndex = 0;  // of _Cst in the list, 0 before the first
  double _CstPosition[3] = {};
  QORMathAxis _CstAxis;
  QORI3DGeoVisu_var _DimGeoVisu;  // while the dimension is being placed
  QORBaseUnknown_var _SectorPublisher;
  long _SectorCallback = 0;
  static constexpr int _CtxDataCount = 15;
  QORChangeCstData* _CtxData[_CtxDataCount] = {};
  unsigned char _Deactivated = 0, _ImportFailed = 0, _ImplicitExit = 0;

 private:
  unsigned char Make(std::initializer_list<QORFeatureAgent*> agents,
                     unsigned char (QORComGenericConstraint::*create)());
  QORCstDimRep* FollowPosition();
};
