#include "PartDesk/constraint_edit/attribute_frames.h"

#include <algorithm>

#include "PartDesk/constraint_edit/choices.h"
#include "PartFacets/constraint_vocabulary.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORISketch.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgPushButton.h"

static constexpr unsigned long AttributeFrameStyle = 0x80000;

// --- Orientation and side ---

QORCstOrientationFrame::QORCstOrientationFrame(QORDialog* parent, const QORICst_var& constraint, QORCommand* command)
    : QORCstFrame(constraint, parent, "OrientationFrame", AttributeFrameStyle, command) {
  Build();
}

void QORCstOrientationFrame::Build() {
  orientation = constraint->GetCstAttrValue(QORCstAttr_Orientation);
  side = constraint->GetCstAttrValue(QORCstAttr_Side);
  if (!orientation.IsEmpty()) BuildOrientation();
  if (side.IsEmpty()) return;
  auto* reverse = new QORDlgPushButton(this, "Reverse");
  SetHorizontalAttachment(1, NearSide, {reverse});
  SetVerticalAttachment(0, NearSide, {reverse});
  AddAnalyseNotificationCB(reverse, reverse->GetActivateNotification(), &QORCstOrientationFrame::OnReverseButton);
}

void QORCstOrientationFrame::BuildOrientation() {
  auto* label = new QORDlgLabel(this, "Orientation");
  combo = qor::NewChoice(*this, "OrientationCombo",
                         {{"Same", "Same", "I_SameOrientation"},
                          {"Opposite", "Opposite", "I_OppositeOrientation"},
                          {"Undefined", "Undefined", "I_NoneOrientation"}});
  SetHorizontalAttachment(0, NearSide, {label, combo});
  SetVerticalAttachment(0, NearSide, {label});
  SetVerticalAttachment(1, NearSide, {combo});
  combo->SetSelect(orientation == QORCstVal_Orient_Same ? 0 : orientation == QORCstVal_Orient_Opposite ? 1 : 2);
  AddAnalyseNotificationCB(combo, combo->GetSelectNotification(), &QORCstOrientationFrame::OnOrientationCombo);
}

void QORCstOrientationFrame::OnOrientationCombo(QORCommand*, QORNotification*, void*) {
  int line = combo->GetSelect();
  orientation = line == 0 ? QORCstVal_Orient_Same : line == 1 ? QORCstVal_Orient_Opposite : QORCstVal_Orient_Undefined;
  orientationChanged = !(orientation == constraint->GetCstAttrValue(QORCstAttr_Orientation));
  AskForChange();
}

void QORCstOrientationFrame::OnReverseButton(QORCommand*, QORNotification*, void*) {
  bool fromValue = side == QORCstVal_Side_Signed_FromValue || side == QORCstVal_Side_Positive;
  side = fromValue ? QORCstVal_Side_Signed_FromOppositeValue : QORCstVal_Side_Signed_FromValue;
  sideChanged = !(side == constraint->GetCstAttrValue(QORCstAttr_Side));
  AskForChange();
}

void QORCstOrientationFrame::Write(const QORUnicodeString& attribute, const QORUnicodeString& value, bool& changed) {
  if (!changed) return;
  constraint->SetCstAttrValue(attribute, value, 1);
  changed = false;
  JournalizeAction(attribute, value);
}

void QORCstOrientationFrame::AcceptConstraintModification() {
  Write(QORCstAttr_Orientation, orientation, orientationChanged);
  Write(QORCstAttr_Side, side, sideChanged);
}

// --- Sector ---

QORCstSectorFrame::QORCstSectorFrame(QORDialog* parent, const QORICst_var& constraint, QORCommand* command)
    : QORCstFrame(constraint, parent, "AngularFrame", AttributeFrameStyle, command) {
  Build();
}

void QORCstSectorFrame::Build() {
  if (!IsAngle()) return;
  sector = constraint->ReadSector();
  auto* label = new QORDlgLabel(this, "AngSector");
  combo = qor::NewChoice(*this, "AngSectorCombo",
                         {{"Sector1", "Minimum Angle", "I_AngleSector1"},
                          {"Sector2", "Pi + Minimum Angle", "I_AngleSector2"},
                          {"Sector3", "Pi - Minimum Angle", "I_AngleSector3"},
                          {"Sector4", "2*Pi - Minimum Angle", "I_AngleSector4"}});
  label->SetCell({});
  combo->SetCell({.column = 1});
  combo->SetSelect(std::max(sector, 1) - 1);
  AddAnalyseNotificationCB(combo, combo->GetSelectNotification(), &QORCstSectorFrame::OnSectorCombo);
}

void QORCstSectorFrame::OnSectorCombo(QORCommand*, QORNotification*, void*) {
  sector = combo->GetSelect() + 1;
  sectorChanged = constraint->ReadSector() != sector;
  AskForChange();
}

void QORCstSectorFrame::Write(int given) {
  static const QORUnicodeString* const values[] = {&QORCstVal_AngSector_1, &QORCstVal_AngSector_2,
                                                   &QORCstVal_AngSector_3, &QORCstVal_AngSector_4};
  constraint->ChangeSector(given);
  JournalizeAction(QORCstAttr_AngSector, *values[given - 1]);
}

// A new angle has no sector yet. It is the smallest one, and has to be told so before it can turn into another.
void QORCstSectorFrame::AcceptConstraintModification() {
  if (!sectorChanged) return;
  if (!constraint->ReadSector() && sector > 1) Write(1);
  Write(sector);
  sectorChanged = false;
}

// --- Chirality ---

QORCstChiralityFrame::QORCstChiralityFrame(QORDialog* parent, const QORICst_var& constraint, QORCommand* command)
    : QORCstFrame(constraint, parent, "ChiralityFrame", AttributeFrameStyle, command) {
  Build();
}

void QORCstChiralityFrame::Build() {
  auto* swap = new QORDlgPushButton(this, "Swap");
  SetHorizontalAttachment(1, NearSide, {swap});
  SetVerticalAttachment(0, NearSide, {swap});
  AddAnalyseNotificationCB(swap, swap->GetActivateNotification(), &QORCstChiralityFrame::OnSwapButton);
}

void QORCstChiralityFrame::AcceptConstraintModification() {
  QORI2DConstraint_var inSketch = constraint;
  if (!inSketch) return;
  inSketch->Swap();
  if (QORISketch_var sketch = inSketch->GetSketch()) sketch->Reevaluate();
}
