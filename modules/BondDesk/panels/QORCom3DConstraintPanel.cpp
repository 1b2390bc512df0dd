// The panel of constraints between selected elements of a part.
#include <algorithm>

#include "BondDesk/agents/QORFeatureImportAgent.h"
#include "BondDesk/panels/QORComGenericConstraintPanel.h"
#include "BondDesk/panels/constraint_views.h"
#include "BondDesk/services/constraint_services.h"
#include "BondDesk/services/possible_constraints.h"
#include "BondDesk/services/ties.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "commands/workshops/factory.h"
#include "features/QORIDescendants.h"
#include "knowledge/QORICkeInst.h"
#include "neighbours/sketch/feature/QORSktEditorToolbox.h"
#include "panels/main_window.h"

class QORCom3DConstraintPanel : public QORComGenericConstraintPanel {
 public:
  QORCom3DConstraintPanel() : QORComGenericConstraintPanel("3DConstraintPanel", QORCommandExclusive) {}

  ~QORCom3DConstraintPanel() override { DeleteProposals(_PossibleCsts); }

  int Cancel(QORCommand*, QORNotification*) override;
  const char* GetResourceClass(int level) override;
  void Initialize() override;
  void ConfigureBehavior() override;
  unsigned char AnalyseCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                           const QORBaseUnknown_var& element3) override;
  unsigned char FindExistingCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                const QORBaseUnknown_var& element3) override;

 private:
  void Propose(const QORMfPossibleCst& possible, int type);
  QORListValQORBaseUnknown_var FindExisting(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                            const QORBaseUnknown_var& element3) const;

  QORISpecObject_var part;
  QORICstAnalyse_var _Analyse;
  QORListPtrQORMfPossibleCst _PossibleCsts;
  QORListValQORICstData_var _CstTypes;
  bool proposed = false;  // a constraint on the picked elements themselves
};
QOR_COMMAND(QORCom3DConstraintPanel)

const char* QORCom3DConstraintPanel::GetResourceClass(int level) {
  return level == 0 ? "QORCom3DConstraintPanel" : QORStateCommand::GetResourceClass(level - 1);
}

void QORCom3DConstraintPanel::Initialize() {
  Trace("Initialize");
  QORBaseUnknown_var active;
  QORSktEditorToolbox::GetUIActiveObject(QORIPrtPart::ClassId(), active);
  part = active;
  if (part) {
    _Analyse = part->GetFeatContainer();
    CstUI_ListOfCstObjectType(part->GetFeatContainer(), _CstTypes);
  }
  _Elements = new QORFeatureImportAgent(GetName() + "_Elements", nullptr, 0,
                                        MfFunctionalFeaturization | MfTemporaryBody, nullptr, 0);
}

void QORCom3DConstraintPanel::ConfigureBehavior() {
  Trace("ConfigureBehavior");
  SetBehavior(0x40);
  ShowPanel(new QORCom3DAutoCstView(qor::MainWindow(), this, GetName() + "_DialogBox", AutoCstView_CheckButtons));
  _Elements->SetOrderedTypeList(
      {"QORIMfPoint", "QORPoint", "QORIMfLine", "QORLine", "QORIREdge", "QORIMfPlane", "QORPlane", "QORIRSur"});
  _Elements->SetBehavior(QORDialogAgent::ShowValue | QORDialogAgent::ManyValues | QORDialogAgent::LeftPick);
  AddCSOClient(_Elements);
}

unsigned char QORCom3DConstraintPanel::AnalyseCst(const QORBaseUnknown_var& element1,
                                                  const QORBaseUnknown_var& element2,
                                                  const QORBaseUnknown_var& element3) {
  Trace("AnalyseCst");
  DeleteProposals(_PossibleCsts);
  if (!_Analyse) return 0;
  ProposeConstraints(_Analyse, element1, element2, element3, _CstTypes, _PossibleCsts);
  bool restricted = QORFCanCreateRestrictedDrivingCst(element1, element2) == 1;
  const QORListValQORBaseUnknown_var existing = FindExisting(element1, element2, element3);
  for (const QORMfPossibleCst* possible : _PossibleCsts) {
    if (!possible || !IsTrueOrFalse(*possible)) continue;
    QORICstData_var data = possible->GetCstData();
    int type = TypeOfConstraints(data);
    auto isOfType = [&](const QORICst_var constraint) { return constraint->GetCstType() == type; };
    if (std::ranges::any_of(existing, isOfType)) continue;
    if (HaveValue(data) || (restricted && _Analyse->CanCreateDrivingCst(type, element1, element2, element3) == 1))
      Propose(*possible, type);
  }
  return _ProposedTypes.Size() > 0;
}

// Constraints share no selections: the first proposal keeps those that were picked.
void QORCom3DConstraintPanel::Propose(const QORMfPossibleCst& possible, int type) {
  QORUnicodeString name = QORFStringCstType(type);
  _ProposedTypes.Append(name);
  if (!_Panel) return;
  auto* data = new QORChangeCstData(nullptr, new QORMfPossibleCst(possible));
  if (proposed) {
    QORBaseUnknown_var elements[3];
    data->GetElements(elements[0], elements[1], elements[2]);
    for (QORBaseUnknown_var& element : elements)
      if (element) element = CstUI_BRepDuplicator(element);
    data->SetElements(elements[0], elements[1], elements[2]);
  }
  proposed = true;
  if (!_Panel->AddWhenCheckedData(name, data)) delete data;
}

// Constraints in a sketch belong to that.
QORListValQORBaseUnknown_var QORCom3DConstraintPanel::FindExisting(const QORBaseUnknown_var& element1,
                                                                   const QORBaseUnknown_var& element2,
                                                                   const QORBaseUnknown_var& element3) const {
  QORListValQORISpecObject_var inPart;
  for (const QORISpecObject_var& constraint : qor::DescendantsOf(part, QORICst::ClassName()))
    if (constraint->GetType() == "ConstraintPRT") inPart.Append(constraint);
  return FindTies(inPart, element1, element2, element3);
}

// The constraint as the analysis would have proposed it.
static QORMfPossibleCst* Describe(const QORICst_var& constraint, const QORBaseUnknown_var& element1,
                                  const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3) {
  QORListValQORUnicodeString names, values;
  for (const QORICkeParm_var attribute : constraint->ListCstAttr()) {
    names.Append(attribute->ShownName());
    values.Append(attribute->Value()->AsText());
  }
  double measured = constraint->ReadDistance();
  if (measured == -1.0) measured = constraint->ReadAngle();
  return new QORMfPossibleCst(element1, element2, element3, constraint->GetCstObjectType(), constraint->ReadStatus(),
                              names, values, measured, {});
}

unsigned char QORCom3DConstraintPanel::FindExistingCst(const QORBaseUnknown_var& element1,
                                                       const QORBaseUnknown_var& element2,
                                                       const QORBaseUnknown_var& element3) {
  Trace("FindExistingCst");
  QORListValQORBaseUnknown_var found = FindExisting(element1, element2, element3);
  for (const QORICst_var constraint : found) {
    QORUnicodeString name = QORFStringCstType(constraint->GetCstType());
    AddExistingType(name, constraint);
    if (!_Panel) continue;
    auto* data = new QORChangeCstData(constraint, Describe(constraint, element1, element2, element3));
    if (!_Panel->AddWhenUncheckedData(name, data)) delete data;
  }
  return found.Size() > 0;
}

int QORCom3DConstraintPanel::Cancel(QORCommand* from, QORNotification* notification) {
  int status = QORComGenericConstraintPanel::Cancel(from, notification);
  DeleteProposals(_PossibleCsts);
  return status;
}
