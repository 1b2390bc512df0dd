// Whether a feature is shown and whether it may be hidden: switches stored on the feature itself.
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"
#include "system/errors.h"

static constexpr char Shown[] = "VisuOnOff", Hidden[] = "HideOnOff";

class QORMfVisuExt : public qor::Answers<qor::Object, QORIMechanicalVisu> {
  QOR_CLASS(QORMfVisuExt, QORBaseUnknown)

  int GetVisuOnOff() override { return Read(Shown, 1); }

  int GetHideOnOff() override { return Read(Hidden, 0); }

  void SetVisuOnOff(int shown) override {
    QORISpecAttrKey_var key = Self()->GetKey(Shown);
    if (!key) qor::Raise(new QORMfErrInternalError("Visualization Status of a Element can not be modified"));
    Self()->SetInteger(key, shown);
    if (QORIMMNotifier_var notifier = GetImpl()) notifier->NotifyVisu(&shown);
  }

  void SetHideOnOff(int* hidden) override {
    if (Self()->GetKey(Hidden)) qor::Raise(new QORMfErrInternalError("It is forbidden to hide it"));
    QORISpecObject_var(GetImpl())->AddAttribute(Hidden, tk_integer, sp_NEUTRAL)->SetInteger(*hidden);
  }

 private:
  QORISpecAttrAccess_var Self() const { return GetImpl(); }

  int Read(const char* name, int otherwise) const {
    QORISpecAttrKey_var key = Self()->GetKey(name);
    return key && Self()->TestAttributeValue(key) ? Self()->GetInteger(key) : otherwise;
  }
};
QOR_REGISTER(QORMfVisuExt, DataExtension, "RidadudovaZavuzaz", "GeometricalElement3D", "MechanicalTool", "HSXTool",
             "Sketch")
QOR_ANSWERS(QORMfVisuExt, QORIMechanicalVisu)

// What people see of a shape feature is its result.
class QORMfShapeVisuExt : public qor::Answers<qor::Object, QORIMechanicalVisu> {
  QOR_CLASS(QORMfShapeVisuExt, QORBaseUnknown)

  int GetVisuOnOff() override { return Result() ? Result()->GetVisuOnOff() : 0; }

  int GetHideOnOff() override { return Result() ? Result()->GetHideOnOff() : 0; }

  void SetVisuOnOff(int shown) override {
    if (Result()) Result()->SetVisuOnOff(shown);
  }

  void SetHideOnOff(int* hidden) override {
    if (Result()) Result()->SetHideOnOff(hidden);
  }

 private:
  QORIMechanicalVisu_var Result() const { return QORIShapeFeatureBody_var(GetImpl())->GetResultOUT(); }
};
QOR_REGISTER(QORMfShapeVisuExt, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeVisuExt, QORIMechanicalVisu)
