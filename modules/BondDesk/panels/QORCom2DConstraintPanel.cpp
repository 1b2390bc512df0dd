// The panel of constraints between selected elements of a sketch. Geometry outside the sketch is brought in.
#include <algorithm>

#include "BondDesk/agents/QOR2DImportAgent.h"
#include "BondDesk/panels/QORComGenericConstraintPanel.h"
#include "BondDesk/panels/constraint_views.h"
#include "BondDesk/services/constraint_services.h"
#include "BondDesk/services/sketch_constraints.h"
#include "BondDesk/services/ties.h"
#include "PartFacets/constraint_vocabulary.h"
#include "commands/workshops/factory.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/sketch_plane.h"
#include "neighbours/sketch/feature/QORSktEditorToolbox.h"
#include "panels/main_window.h"

class QORCom2DConstraintPanel : public QORComGenericConstraintPanel {
 public:
  QORCom2DConstraintPanel() : QORComGenericConstraintPanel("2DConstraintPanel", QORCommandExclusive) {}

  int Cancel(QORCommand*, QORNotification*) override;
  const char* GetResourceClass(int level) override;
  void Initialize() override;
  void ConfigureBehavior() override;
  unsigned char AnalyseCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                           const QORBaseUnknown_var& element3) override;
  unsigned char FindExistingCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                const QORBaseUnknown_var& element3) override;

  virtual int ComputeReferenceMode(const QORI2DWFGeometry_var& element1, const QORI2DWFGeometry_var& element2,
                                   const QORI2DWFGeometry_var& element3) {
    return CstUI_ComputeReferenceMode(element1, element2, element3);
  }

 private:
  void DeleteImports();

  QORListValQORBaseUnknown_var FindExisting(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                            const QORBaseUnknown_var& element3) const {
    return FindTies(qor::ChildrenOf(sketch, QORI2DConstraint::ClassName()), element1, element2, element3);
  }

  QORI2DConstraintAnalysis_var analysis;
  QORISketch_var sketch;
};
QOR_COMMAND(QORCom2DConstraintPanel)

const char* QORCom2DConstraintPanel::GetResourceClass(int level) {
  return level == 0 ? "QORCom2DConstraintPanel" : QORStateCommand::GetResourceClass(level - 1);
}

void QORCom2DConstraintPanel::Initialize() {
  Trace("Initialize");
  QORBaseUnknown_var active;
  if (QORSktEditorToolbox::GetActiveSketchForm(QORISketch::ClassId(), active) == S_OK) {
    sketch = active;
    analysis = active;
    _Plane = qor::PlaneOf(sketch);
  } else {
    RequestDelayedDestruction();
  }
  _Elements = new QOR2DImportAgent(sketch, GetName() + "_Elements", nullptr, 0, MfNoFeaturization, nullptr);
}

void QORCom2DConstraintPanel::ConfigureBehavior() {
  Trace("ConfigureBehavior");
  SetBehavior(0x40);
  ShowPanel(new QORCom2DAutoCstView(qor::MainWindow(), this, GetName() + "_DialogBox", AutoCstView_CheckButtons));
  _Elements->SetOrderedTypeList({"QORI2DLine", "QORI2DPoint", "QORI2DCurve", "QORIMfPoint", "QORPoint", "QORIMfLine",
                                 "QORLine", "QORIREdge", "QORIMfPlane", "QORPlane", "QORIRSur", "QORGeometry"});
  _Elements->SetBehavior(QORDialogAgent::ShowValue | QORDialogAgent::ManyValues | QORDialogAgent::LeftPick);
  AddCSOClient(_Elements);
}

unsigned char QORCom2DConstraintPanel::AnalyseCst(const QORBaseUnknown_var& element1,
                                                  const QORBaseUnknown_var& element2,
                                                  const QORBaseUnknown_var& element3) {
  Trace("AnalyseCst");
  QORRawCollint types;
  if (analysis) analysis->ListPossibleTypes(element1, element2, element3, types);
  bool measures = types.Size() && ComputeReferenceMode(element1, element2, element3);
  auto source = [](const QORBaseUnknown_var& element) { return element ? GiveConstraintElement(element) : nullptr; };
  const QORListValQORBaseUnknown_var existing = FindExisting(element1, element2, element3);
  for (int type : types) {
    QORUnicodeString name = Str2DCstType(type);
    auto isOfType = [&](const QORI2DConstraint_var constraint) {
      return Str2DCstType(constraint->GetType2D()) == name;
    };
    if (std::ranges::any_of(existing, isOfType)) continue;
    _ProposedTypes.Append(name);
    if (!_Panel) continue;
    auto* data = new QORChangeCstData(nullptr, QOR2DCstType(type));
    data->SetElements(source(element1), source(element2), source(element3));
    data->SetCstMode(measures ? QORCstVal_Mode_Measured : QORCstVal_Mode_Constrained);
    if (!_Panel->AddWhenCheckedData(name, data)) delete data;
  }
  return _ProposedTypes.Size() > 0;
}

unsigned char QORCom2DConstraintPanel::FindExistingCst(const QORBaseUnknown_var& element1,
                                                       const QORBaseUnknown_var& element2,
                                                       const QORBaseUnknown_var& element3) {
  Trace("FindExistingCst");
  QORListValQORBaseUnknown_var found = FindExisting(element1, element2, element3);
  for (const QORICst_var constraint : found) {
    QOR2DCstType type = QOR2DCstType(QORI2DConstraint_var(constraint)->GetType2D());
    QORUnicodeString name = Str2DCstType(type);
    AddExistingType(name, constraint);
    if (!_Panel) continue;
    auto* data = new QORChangeCstData(constraint, type);
    data->SetElements(element1, element2, element3);
    data->SetCstMode(constraint->GetCstMode());
    if (!_Panel->AddWhenUncheckedData(name, data)) delete data;
  }
  return found.Size() > 0;
}

// Constraints have brought in their own images of elements outside the sketch; those of the selection go.
void QORCom2DConstraintPanel::DeleteImports() {
  QORSO* paths = _Elements->GetListOfValues();
  for (int i = 1; paths && i <= paths->GetSize(); ++i) {
    auto* path = dynamic_cast<QORPathElement*>((*paths)[i]->GetImpl());
    if (path && _Elements->ElementInContext(path) & QOR2DImportAgent::OutsideSketch)
      CstUI_FEDelete(QORBaseUnknown_var(_Elements->GetElementValue(path)));
  }
}

int QORCom2DConstraintPanel::Cancel(QORCommand* from, QORNotification* notification) {
  if (!_UndoAtEnd) DeleteImports();
  int status = QORComGenericConstraintPanel::Cancel(from, notification);
  if (sketch) sketch->RecordEdition();
  return status;
}
