#include "PartDesk/constraint_edit/QORCstValueFrame.h"

#include <algorithm>

#include "PartDesk/constraint_edit/bond_desk.h"
#include "PartDesk/constraint_edit/choices.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "commands/history/turn.h"
#include "features/QORIContainer.h"
#include "features/journal/Journal.h"
#include "geometry/QORGeoFactory.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/ZALVORealParam.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "panels/QORCkeParamFrame.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgPushButton.h"
#include "panels/formulas.h"
#include "scripting/dispatch.h"
#include "system/catalogs.h"

// Instead of a mode: what is measured here can never be held.
static constexpr char DrivingForbidden[] = "DrivingCstForbidden";
static constexpr int ValueWidth = 11;  // characters

QORCstValueFrame::QORCstValueFrame(QORDialog* parent, const QORICst_var& constraint, QORCommand* command,
                                   int withMoreButton)
    : QORCstFrame(constraint, parent, "EditFrame", 0x80000, command), withMoreButton(withMoreButton) {
  Build();
}

QORCstValueFrame::~QORCstValueFrame() {
  for (const QORICkeParm_var& parameter : {value, diameter})
    if (parameter) RemoveSubscriberCallbacks(parameter);
}

bool QORCstValueFrame::ShowsDiameter() const { return dimension == QORCstVal_Dimension_x1; }

bool QORCstValueFrame::IsDrivingForbidden() const { return mode == DrivingForbidden; }

// --- What can be held ---

static bool CanDriveInSketch(const QORICst_var& constraint) {
  QORBaseUnknown_var element1, element2, element3;
  constraint->GetElements(element1, element2, element3);
  return !qor::IsReferenceOnly(element1, element2, element3);
}

static bool CanDriveInSpace(const QORICst_var& constraint) {
  QORICstAnalyse_var analysis = QORISpecObject_var(constraint)->GetFeatContainer();
  if (!analysis) return true;
  QORBaseUnknown_var element1, element2, element3;
  constraint->GetElements(element1, element2, element3);
  return CanDriveElements(analysis, constraint->GetCstType(), element1, element2, element3);
}

// --- Limits for the arrows beside the value ---

namespace {
struct ModelLimits {
  double size = 100000, resolution = 0.001;
};
}  // namespace

static ModelLimits ReadModelLimits(const QORICst_var& constraint) {
  QORIContainerOfDocument_var document = QORMMUIServices(constraint->GetImpl()).Document();
  QORIContainer* found = nullptr;
  if (!document || document->GetResultContainer(found) != S_OK) return {};
  QORGeoFactory_var factory = qor::Take(found);
  return factory ? ModelLimits{factory->modelSize(), factory->resolution()} : ModelLimits();
}

// Narrows the range of the value to what makes sense.
static void LimitRange(const QORICkeParm_var& value, double lowest, double highest) {
  const QORCkeManipulator* present = value->Manipulator();
  QORCkeManipulator range = present ? *present : QORCkeManipulator{.step = 1};
  bool isLow = !range.lowerOn || range.lower < lowest, isHigh = !range.upperOn || range.upper > highest;
  if (!isLow && !isHigh) return;
  if (isLow) range.lower = lowest;
  if (isHigh) range.upper = highest;
  range.lowerOn = range.upperOn = true;
  features::Journal::Pause notAStep;  // of the user, who has only opened the panel
  value->SetManipulator(range);
}

static void LimitDiameter(const QORICkeParm_var& diameter, const QORICkeParm_var& radius, const ModelLimits& model) {
  double lowest = 2 * model.resolution, highest = 2 * model.size;
  if (const QORCkeManipulator* range = radius->Manipulator()) {
    lowest = std::max(lowest, 2 * range->lower);
    highest = std::min(highest, 2 * range->upper);
  }
  diameter->SetManipulator({.step = 1, .lower = lowest, .upper = highest, .lowerOn = true, .upperOn = true});
}

// --- Building ---

void QORCstValueFrame::Build() {
  dimension = constraint->GetCstAttrValue(QORCstAttr_Dimension);
  mode = constraint->GetCstMode();
  bool canDrive = !(mode == QORCstVal_Mode_Measured) ||
                  (QORI2DConstraint_var(constraint) ? CanDriveInSketch(constraint) : CanDriveInSpace(constraint));
  if (!canDrive) mode = DrivingForbidden;
  value = constraint->GetValue();
  if (value)
    BuildValue();
  else
    BuildTypeName();
  BuildTypeIcon();
  BuildStatus();
  if (HasDimension()) BuildRadiusFrame();
  if (withMoreButton) BuildMoreButton();
}

void QORCstValueFrame::BuildValue() {
  QORIParmPublisher_var publisher = qor::PublisherAtWork();
  valueEditor = QORICkeParamFrame_var(value)->BuildEditor(this, publisher, QORCkeWithSpinner,
                                                          HasDimension() ? "Radius" : "Value");
  valueEditor->SetVisibleTextWidth(ValueWidth);
  if (!IsDrivingForbidden())
    AddCallback(value, QORIParmEvents_var(value)->GetValueEventName(), &QORCstValueFrame::OnValueChanged);
  const double highest = ReadModelLimits(constraint).size * (HasDimension() ? 1 : 2);
  if (QORI2DConstraint_var(constraint))
    IsAngle() ? LimitRange(value, -360, 360) : LimitRange(value, 0, highest);
  else if (!IsAngle() && mode == QORCstVal_Mode_Constrained)
    valueEditor->SetLimits(-highest, highest);  // in space the sign tells the side
  if (HasDimension()) BuildDiameter(publisher);
  PlaceEditors();
  BuildDrivenButton();
  ApplySensitivity();
}

void QORCstValueFrame::BuildDiameter(const QORIParmPublisher_var& publisher) {
  diameter = QORParmDictionary::GetVolatileFactory()->MakeLength("Diameter", 0);
  if (QORI2DConstraint_var(constraint)) LimitDiameter(diameter, value, ReadModelLimits(constraint));
  // Scripts cannot find a parameter that is not stored.
  diameterEditor = QORICkeParamFrame_var(diameter)->BuildEditor(
      this, publisher, QORCkeWithSpinner | QORCkeNoFormula | QORCkeNoJournaling, "Diameter");
  diameterEditor->SetVisibleTextWidth(ValueWidth);
  OnValueChanged(nullptr, nullptr, nullptr, nullptr, 0);
  AddCallback(diameter, QORIParmEvents_var(diameter)->GetValueEventName(), &QORCstValueFrame::OnDiameterChanged);
}

// The editor that is not shown gives its place to the other.
void QORCstValueFrame::PlaceEditors() {
  QORDialog *shown = valueEditor, *hidden = diameterEditor;
  if (hidden && ShowsDiameter()) std::swap(shown, hidden);
  if (hidden) {
    RemoveHorizontalAttachment(0, {hidden});
    RemoveVerticalAttachment(0, {hidden});
    hidden->SetVisibility(Hidden);
  }
  SetHorizontalAttachment(0, MiddleSide, {shown});
  SetVerticalAttachment(0, NearSide, {shown});
  shown->SetVisibility(Shown);
}

void QORCstValueFrame::BuildTypeName() {
  auto* label = new QORDlgLabel(this, "TypeName");
  QORUnicodeString type = QORIUsrCstType_var(constraint->GetCstObjectType())
                              ? GetUsualName(constraint)
                              : QORFStringCstType(constraint->GetCstType());
  label->SetTitle(GetResourceValueFromKey("TypePrompt.Title", "Constraint type: ") + type);
  SetHorizontalAttachment(0, MiddleSide, {label});
  SetVerticalAttachment(0, NearSide, {label});
}

void QORCstValueFrame::BuildDrivenButton() {
  driven = new QORDlgCheckButton(this, "Driven");
  SetHorizontalAttachment(0, MiddleSide, {driven});
  SetVerticalAttachment(2, NearSide, {driven});
  ShowMode();
  if (IsDrivingForbidden())
    driven->SetSensitivity(Insensitive);
  else
    AddAnalyseNotificationCB(driven, driven->GetModifyNotification(), &QORCstValueFrame::OnDrivenButton);
}

void QORCstValueFrame::BuildTypeIcon() {
  auto* icon = new QORDlgLabel(this, "IDC_ICONTYPE");
  SetHorizontalAttachment(1, MiddleSide, {icon});
  SetVerticalAttachment(0, NearSide, {icon});
  if (QORIUsrCstType_var user = constraint->GetCstObjectType())
    icon->SetIconName(QORMsgCatalog::BuildMessage(user->GetResourceName().CastToCharPtr(), "IconName"));
  else
    icon->SetIconName("I_Constraint");
  icon->SetShortHelp(GetUsualName(constraint));
}

void QORCstValueFrame::BuildStatus() {
  statusLight = new QORDlgLabel(this, "IDC_CSTSTATUS");
  SetHorizontalAttachment(1, MiddleSide, {statusLight});
  SetVerticalAttachment(1, FarSide, {statusLight});
  SetStatus(QORPrtCstReadStatus(constraint));
}

void QORCstValueFrame::BuildRadiusFrame() {
  auto* frame = new QORDlgFrame(this, "RadiusFrame", 0xc0000);
  SetHorizontalAttachment(2, MiddleSide, {frame});
  SetVerticalAttachment(0, NearSide, {frame});
  (new QORDlgLabel(frame, "Dimension"))->SetCell({});
  dimensionCombo =
      qor::NewChoice(*frame, "DimensionCombo", {{"Radius", "Radius", ""}, {"Diameter", "Diameter", ""}}, 0x200000);
  dimensionCombo->SetCell({.column = 1});
  dimensionCombo->SetSelect(ShowsDiameter());
  AddAnalyseNotificationCB(dimensionCombo, dimensionCombo->GetSelectNotification(),
                           &QORCstValueFrame::OnRadiusDimCombo);
}

void QORCstValueFrame::BuildMoreButton() {
  moreButton = new QORDlgPushButton(this, "Expand");
  moreButton->SetTitle(GetResourceValueFromKey("More.Title", "More>>"));
  SetHorizontalAttachment(HasDimension() ? 2 : 1, MiddleSide, {moreButton});
  SetVerticalAttachment(2, NearSide, {moreButton});
}

void QORCstValueFrame::SetStatus(QORPrtCstStatus status) {
  static const char* const lights[] = {"I_GreenLight", "I_YellowLight", "I_RedLight", "I_LightOff"};
  statusLight->SetIconName(lights[status]);
}

// --- Driving or measured ---

void QORCstValueFrame::ShowMode() {
  bool drives = mode == QORCstVal_Mode_Constrained;
  driven->SetState(drives ? QORDlgCheckButton::Off : QORDlgCheckButton::On);
}

int QORCstValueFrame::ComputeCkeSensitivity() const {
  bool isComputed = ShowsDiameter() && value->Driver();
  return IsDrivingForbidden() || isComputed || (driven && driven->IsOn()) ? Insensitive : Sensitive;
}

void QORCstValueFrame::ApplySensitivity() {
  for (QORDialog* editor : std::initializer_list<QORDialog*>{valueEditor, diameterEditor})
    if (editor) editor->SetSensitivity(ComputeCkeSensitivity());
}

void QORCstValueFrame::OnDrivenButton(QORCommand*, QORNotification*, void*) {
  mode = driven->IsOn() ? QORCstVal_Mode_Measured : QORCstVal_Mode_Constrained;
  modeChanged = !(mode == constraint->GetCstMode());
  AskForChange();
}

// When the constraint refuses the mode, the user is told, and the button shows what there is.
void QORCstValueFrame::AcceptMode() {
  modeChanged = false;
  if (!qor::Guarded([&] { constraint->SetCstMode(mode); })) {
    mode = constraint->GetCstMode();
    return ShowMode();
  }
  ApplySensitivity();
  JournalizeAction(QORCstAttr_Mode, mode);
}

void QORCstValueFrame::AcceptConstraintModification() {
  if (modeChanged) AcceptMode();
  if (!dimensionChanged) return;
  constraint->SetCstAttrValue(QORCstAttr_Dimension, dimension, 1);
  dimensionChanged = false;
  JournalizeAction(QORCstAttr_Dimension, dimension);
}

// --- Radius and diameter ---

void QORCstValueFrame::OnRadiusDimCombo(QORCommand*, QORNotification*, void*) {
  if (qor::TellFault(*this)) return dimensionCombo->SetSelect(ShowsDiameter());
  dimension = dimensionCombo->GetSelect() ? QORCstVal_Dimension_x1 : QORCstVal_Dimension_x2;
  dimensionChanged = !(dimension == constraint->GetCstAttrValue(QORCstAttr_Dimension));
  if (diameterEditor) {
    PlaceEditors();
    ApplySensitivity();
  }
  AskForChange();
}

// Each writes the other, which then writes nothing back.
void QORCstValueFrame::OnValueChanged(const char*, void*, QORNotification*, void*, long) {
  if (!diameter || synchronising) return;
  ++synchronising;
  QORIParmAsStored_var(diameter)->Set(2 * QORIParmAsStored_var(value)->Get());
  --synchronising;
}

void QORCstValueFrame::OnDiameterChanged(const char*, void*, QORNotification*, void*, long) {
  if (synchronising) return;
  ++synchronising;
  qor::Call(ZALVORealParam_var(value), "put_Value", {0.5 * QORIParmAsStored_var(diameter)->Get()});  // for the log
  --synchronising;
}
