// Elements may carry any constraint; between two that are held in place it can only measure.
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICstElement.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "products/QORIMove.h"

class QORMfMFCstElement : public qor::Answers<qor::Object, QORICstElement> {
  QOR_CLASS(QORMfMFCstElement, QORBaseUnknown)

  QORCstElemValidity ValidElement(const QORBaseUnknown_var&, const QORBaseUnknown_var&) override {
    return ConstrainedOrMeasured;
  }

  QORCstElemValidity ValidElement(const QORBaseUnknown_var& other) override;

  QORCstElemValidity ValidElement() override { return ConstrainedOrMeasured; }
};
QOR_REGISTER(QORMfMFCstElement, DataExtension, "RidadudovaZavuzaz", "Geometrical2DWireFrame", "Geometrical3DWireFrame",
             "GeometricalSubElement", "QORBrpObject", "Bloc", "AxisSystem")
QOR_ANSWERS(QORMfMFCstElement, QORICstElement)

static bool IsHeld(const QORBaseUnknown_var& element) {
  QORIBloc_var bloc = qor::MovablesOf(element).First();
  return bloc && bloc->IsFixed() == Fixed;
}

QORCstElemValidity QORMfMFCstElement::ValidElement(const QORBaseUnknown_var& other) {
  TracedCall call("ValidElement", GetImpl(), other);
  return call.Answer(IsHeld(GetImpl()) && IsHeld(other) ? MeasuredOnly : ConstrainedOrMeasured);
}
