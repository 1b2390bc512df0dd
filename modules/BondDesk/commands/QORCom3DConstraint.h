#pragma once
// Makes a constraint on one element of a part, or between two. It drives them where they can move, else it measures.
#include "BondDesk/agents/QORFeatureImportAgent.h"
#include "BondDesk/commands/QORComGenericConstraint.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/interfaces/QORICstFactory.h"

class QORCom3DConstraint : public QORComGenericConstraint {
 public:
  QORCom3DConstraint();
  ~QORCom3DConstraint() override;

  int Cancel(QORCommand*, QORNotification*) override;
  const char* GetResourceClass(int level) override;

  void Initialize() override;
  void ConfigureBehavior() override;
  unsigned char IsNotSameElement(QORDialogAgent* agent, void*) override;
  unsigned char StartCstPos(void*) override;
  unsigned char SetElemOption(void*) override;
  unsigned char SetCstOption(void*) override;
  void FixElement(QORCommand*, QORNotification*, void* data) override;
  void ChangeCst(QORCommand*, QORNotification*, void* data) override;
  unsigned char CreateMonoParCst() override;
  unsigned char CreateBiParCst() override;

  unsigned char CreateSymmetryCst() override { return 0; }

  unsigned char CreateMiddlePointCst() override { return 0; }

  void Update(const QORISpecObject_var& feature) override;

  // Makes the possible constraint at that place of the last analysis the current one.
  virtual unsigned char CreateCst(int index);
  // The place, from 1, of the constraint that suits these elements best; 0 when there is none.
  virtual int FindPossibleCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                              const QORBaseUnknown_var& element3);

 private:
  bool Analyse(const Elements& elements, QORListPtrQORMfPossibleCst& found);  // false: the elements were refused
  bool IsConstrainedAlready(int type, const Elements& elements) const;
  QORUnicodeString ChooseMode(int type, const Elements& elements) const;
  bool CanDrive(int type, const Elements& elements) const;

  void AddModeItem(QORDialog* menu, const QORICst_var& constraint, const Elements& elements);
  void AddTypeItems(QORDialog* menu, const QORICst_var& constraint, const Elements& elements);
  QORICst_var ChangeType(const QORICst_var& constraint, QORChangeCstData& data);

  QORIPrtPart_var _Part;
  QORICstFactory_var _Factory;
  QORICstAnalyse_var _Analyse;
  QORListPtrQORMfPossibleCst _PossibleCsts;
  QORListValQORICstData_var _CstTypes;
  int _CstTypeCount = 0;
};
