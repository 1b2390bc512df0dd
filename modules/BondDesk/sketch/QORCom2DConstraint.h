#pragma once
// Makes a constraint on one element of the sketch that people work in, or between two or three. It drives them as long
// as nothing else does. Geometry outside the sketch is brought in.
#include "BondDesk/agents/QOR2DImportAgent.h"
#include "BondDesk/commands/QORComGenericConstraint.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DConstraintFactory.h"
#include "knowledge/outside/QORI2DWFGeometry.h"

class QORCom2DConstraint : public QORComGenericConstraint {
 public:
  explicit QORCom2DConstraint(const QORString& name = "2DConstraint");

  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;
  const char* GetResourceClass(int level) override;

  void Initialize() override;
  void ConfigureBehavior() override;
  void SaveEdition() override;
  unsigned char IsNotSameElement(QORDialogAgent* agent, void*) override;
  unsigned char IsASymmetricableSet(void*) override;
  unsigned char IsAMiddlePointSet(void*) override;
  unsigned char EndCstPos(void*) override;
  unsigned char SetElemOption(void*) override;
  unsigned char SetCstOption(void*) override;
  void FixElement(QORCommand*, QORNotification*, void* data) override;
  void ChangeCst(QORCommand*, QORNotification*, void* data) override;
  unsigned char CreateMonoParCst() override;
  unsigned char CreateBiParCst() override;
  unsigned char CreateSymmetryCst() override;
  unsigned char CreateMiddlePointCst() override;
  void DeleteCst(const QORICst_var& constraint) override;

  // Makes a constraint of that type the current one; 0 when the elements of the agents do not allow it.
  virtual unsigned char CreateCst(int type, QORFeatureAgent* agent1, QORFeatureAgent* agent2 = nullptr,
                                  QORFeatureAgent* agent3 = nullptr);
  virtual int ComputeReferenceMode(const QORI2DWFGeometry_var& element1, const QORI2DWFGeometry_var& element2,
                                   const QORI2DWFGeometry_var& element3);
  // The same elements under another type, or measured in another direction; empty when that cannot be. Points tell
  // where the elements were picked, null: as the old constraint says.
  virtual QORI2DConstraint_var RecreateCst(const QORICst_var& old, int type, const QORBaseUnknown_var& element1,
                                           const double* point1, const QORBaseUnknown_var& element2,
                                           const double* point2, const QORBaseUnknown_var& element3,
                                           const double* point3, const QORBaseUnknown_var& direction);

 protected:
  // Refuses what was picked before, and a second element from outside the sketch.
  bool IsNewElement(QORDialogAgent* agent) const;
  QORRawCollint ListTypes(const Elements& elements) const;  // possible between them, best first

  QORI2DConstraintAnalysis_var _Analysis;

 private:
  bool IsPairFor(int type, const QORBaseUnknown_var& third) const;
  bool HaveUsableElements();
  int ChooseMode(int type, const Elements& elements);
  bool RunsAlongAnother() const;

  void AddModeItem(QORDialog* menu, const QORICst_var& constraint, const Elements& elements);
  void AddDirectionItems(QORDialog* menu, const QORICst_var& constraint, const Elements& elements);
  void AddTypeItems(QORDialog* menu, const QORICst_var& constraint, int type, const Elements& elements);
  QORBaseUnknown_var DirectionOf(const QORUnicodeString& value) const;
  void ChangeDirection(const QORICst_var& constraint, const QORBaseUnknown_var& direction);
  void ChangeAttribute(const QORICst_var& constraint, const QORChangeCstData& data);

  QORI2DWFFactory_var _Drawing;
  QORI2DConstraintFactory_var _Factory;
  QORISketch_var _Sketch;
};
