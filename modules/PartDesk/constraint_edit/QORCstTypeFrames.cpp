// Which frames the panel of a constraint has, by the attributes that constraints of its type have.
#include "PartDesk/constraint_edit/QORCstIdentityFrame.h"
#include "PartDesk/constraint_edit/QORCstValueFrame.h"
#include "PartDesk/constraint_edit/attribute_frames.h"
#include "PartDesk/interfaces/QORICstTypeFrames.h"
#include "PartDesk/interfaces/QORIUICstFrames.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeType.h"
#include "knowledge/outside/QORI2DConstraint.h"

class QORCstTypeFrames : public qor::Answers<qor::Object, QORICstTypeFrames> {
  QOR_CLASS(QORCstTypeFrames, QORBaseUnknown)

  void Init(const QORICst_var& given, QORCommand* editing, int, QORBaseUnknown_var&) override;
  QORListPtrQORDlgFrame GetListOfPrimaryFrames(QORDialog* parent) override;
  QORListPtrQORDlgFrame GetListOfSecondaryFrames(QORDialog* parent) override;
  virtual void InitializeAttrList();

 private:
  void AddAttribute(const QORUnicodeString& name, const QORUnicodeString& value);
  QORUnicodeString FindValue(const QORUnicodeString& name) const;

  bool HasSides() const { return !(side.IsEmpty() && orientation.IsEmpty()); }

  QORICst_var constraint;  // the one whose panel was built last: all of a type share this object
  QORCommand* command = nullptr;
  QORListValQORUnicodeString names, values;  // of its attributes
  QORUnicodeString side, orientation;
  bool hasSector = false;
};
QOR_REGISTER(QORCstTypeFrames, DataExtension, "RidadudovaZavuzazUI", "ConstraintType")
QOR_ANSWERS(QORCstTypeFrames, QORICstTypeFrames)

void QORCstTypeFrames::AddAttribute(const QORUnicodeString& name, const QORUnicodeString& value) {
  names.Append(name);
  values.Append(value);
}

QORUnicodeString QORCstTypeFrames::FindValue(const QORUnicodeString& name) const {
  int position = names.Locate(name);
  return position ? values[position] : QORUnicodeString();
}

void QORCstTypeFrames::InitializeAttrList() {
  names.RemoveAll();
  values.RemoveAll();
  if (!constraint) return;
  AddAttribute(QORCstAttr_Type, QORICstData_var(GetImpl())->GetStartUp()->GetName());
  AddAttribute(QORCstAttr_Mode, constraint->GetCstMode());
  if (QORIUsrCstType_var user = GetImpl()) {
    for (auto& name :
         user->GetListOfAtributes(KnownKind(constraint->GetElement1()), KnownKind(constraint->GetElement2())))
      AddAttribute(name, constraint->GetCstAttrValue(name));
    return;
  }
  for (const QORICkeParm_var parameter : constraint->ListCstAttr()) {
    QORUnicodeString name = parameter->Type()->Name();
    AddAttribute(name, constraint->GetCstAttrValue(name));
  }
}

void QORCstTypeFrames::Init(const QORICst_var& given, QORCommand* editing, int, QORBaseUnknown_var&) {
  constraint = given;
  command = editing;
  InitializeAttrList();
  side = FindValue(QORCstAttr_Side);
  orientation = FindValue(QORCstAttr_Orientation);
  QORUnicodeString type = FindValue(QORCstAttr_Type);
  bool isAngle = type == QORCstVal_Type_Angle || type == QORCstVal_Type_AnglePlanar;
  hasSector = isAngle && !side.IsEmpty() && !orientation.IsEmpty();
}

QORListPtrQORDlgFrame QORCstTypeFrames::GetListOfPrimaryFrames(QORDialog* parent) {
  QORListPtrQORDlgFrame frames;
  frames.Append(new QORCstValueFrame(parent, constraint, command, 1));
  if (hasSector) frames.Append(new QORCstSectorFrame(parent, constraint, command));
  return frames;
}

QORListPtrQORDlgFrame QORCstTypeFrames::GetListOfSecondaryFrames(QORDialog* parent) {
  QORListPtrQORDlgFrame frames;
  if (!hasSector && HasSides()) frames.Append(new QORCstOrientationFrame(parent, constraint, command));
  QORI2DConstraint_var inSketch = constraint;
  if (inSketch && inSketch->CanSwap() == 1) frames.Append(new QORCstChiralityFrame(parent, constraint, command));
  return frames;
}

// A constraint has no frames of its own beside those of its type.
class QORUICstFrames : public qor::Answers<qor::Object, QORIUICstFrames> {
  QOR_CLASS(QORUICstFrames, QORBaseUnknown)

  QORDlgFrame* GiveIdentityFrame(QORDialog* parent, QORCommand* command, int, const QORBaseUnknown_var&) override {
    return new QORCstPrtIdentityFrame(parent, GetImpl(), nullptr, command);
  }

  QORListPtrQORDlgFrame GivePrimaryFrames(QORDialog*, QORCommand*, int, const QORBaseUnknown_var&) override {
    return {};
  }

  QORListPtrQORDlgFrame GiveSecondaryFrames(QORDialog*, QORCommand*, int, const QORBaseUnknown_var&) override {
    return {};
  }
};
QOR_REGISTER(QORUICstFrames, DataExtension, "RidadudovaZavuzazUI", "ConstraintPRT", "ConstraintDYS", "ConstraintASM")
QOR_ANSWERS(QORUICstFrames, QORIUICstFrames)
