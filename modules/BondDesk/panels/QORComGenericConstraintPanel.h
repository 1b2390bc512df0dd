#pragma once
// Shows which constraints tie the selected elements, and which others could. People check and uncheck them in a panel;
// OK keeps the result, Cancel and closing take all of it back.
#include "BondDesk/agents/QORFeatureAgent.h"
#include "BondDesk/panels/QORGenericAutoCstView.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/interfaces/QORICst.h"
#include "commands/dialogs/QORStateCommand.h"

class QORComGenericConstraintPanel : public QORStateCommand {
 public:
  QORComGenericConstraintPanel(const QORString& name, QORCommandMode mode);
  ~QORComGenericConstraintPanel() override;

  void BuildGraph() override;
  int Activate(QORCommand*, QORNotification*) override;
  int Desactivate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;  // at every end
  const char* GetResourceFilename(int level) override;
  int IsOtherResourceFile(int level) override;

  virtual void Initialize() = 0;         // makes the agent of the elements
  virtual void ConfigureBehavior() = 0;  // tells the agents what they take, and makes the panel

  virtual unsigned char IsAConstraintFound(void*);

  virtual unsigned char WhenNoElementInCSO(void*);
  virtual unsigned char WhenNoConstraintFound(void*);
  virtual unsigned char SetCstPanel(void*);
  virtual unsigned char DisplayPanel(void*);

  // Both are asked for all elements together, up to three, and for each alone. They answer whether there is any type.
  virtual unsigned char AnalyseCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                   const QORBaseUnknown_var& element3) = 0;
  virtual unsigned char FindExistingCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                        const QORBaseUnknown_var& element3) = 0;

  virtual unsigned char GetCstData();  // 0: the user changed nothing
  unsigned char NoUndoAtEnd(void* = nullptr) override;

 protected:
  void Trace(const char* operation, const char* text = "") const;
  void ShowPanel(QORGenericAutoCstView* made);  // takes its buttons for the ends of this command
  void AddExistingType(const QORUnicodeString& name, const QORICst_var& constraint);

  QORFeatureAgent* _Elements = nullptr;                                  // takes what was selected before the start
  QORDialogAgent *_OK = nullptr, *_Cancel = nullptr, *_Close = nullptr;  // they belong to the graph
  QORMathPlane _Plane;
  unsigned char _UndoAtEnd = 0;
  QORListValQORBaseUnknown_var _ElementList;  // as selected
  QORBaseUnknown_var _Element1, _Element2, _Element3;
  QORListValQORUnicodeString _ProposedTypes, _CheckedTypes, _UncheckedTypes, _ExistingTypes;
  QORGenericAutoCstView* _Panel = nullptr;
  int _ImportError = 0;
  unsigned char _Deactivated = 0;

 private:
  void SetPanelSensitivity(int sensitivity);
  void TellFailure(const char* otherwise);
};
