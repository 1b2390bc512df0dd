#include "neighbours/sketch/feature/QORSktElement.h"
#include "neighbours/sketch/feature/elements.h"

#include <cmath>

#include "NumKit/plane/QORMathDirection2D.h"
#include "commands/headers/QORICmdAvailabilityMng.h"
#include "knowledge/outside/QORI2DCircle.h"
#include "knowledge/outside/QORI2DCurve.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORI2DPoint.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/sketch/place/position.h"

QOR_REGISTER(QORSktElement, DataExtension, "SketcherInterfaces", "SketchSupport")
QOR_ANSWERS(QORSktElement, QORI2DWFGeometry)
QOR_ANSWERS(QORSktElement, QORISketchElement)
QOR_ANSWERS(QORSktElement, QORI2DProperties)

QORISketch_var QORSktElement::GetSketch() { return neighbours::SketchAround(GetImpl()); }

QORBaseUnknown_var QORSktElement::GetSketch(const GUID& interfaceId) {
  QORISketch_var sketch = GetSketch();
  void* found = nullptr;
  if (sketch) sketch->QueryInterface(interfaceId, &found);
  return qor::Take(static_cast<QORBaseUnknown*>(found));
}

// The axis system belongs to the sketch, not to what is drawn in it.
static bool IsDrawn(QORBaseUnknown* element) { return bool(QORI2DGeomReport_var(element)); }

int QORSktElement::GetElementType() {
  return IsDrawn(GetImpl()) ? QORISpecObject_var(GetImpl())->GetAttribute("ElementType")->GetInteger()
                            : EltType_NOMODIFY;
}

HRESULT QORSktElement::GetConstruction(int& construction) {
  construction = IsDrawn(GetImpl()) ? QORISpecObject_var(GetImpl())->GetAttribute("Construction")->GetInteger() : 1;
  return S_OK;
}

class QORSktPoint : public qor::Answers<QORSktElement, QORI2DPoint> {
  QOR_CLASS(QORSktPoint, QORSktElement)

  void GetPoint(QORMathPoint2D& point) override { point = Read().At(0); }

  HRESULT SetPoint(const QORMathPoint2D& point) override {
    if (!IsDrawn(GetImpl())) return E_FAIL;
    neighbours::WriteDrawn(GetImpl(), {point.GetX(), point.GetY()});
    return S_OK;
  }
};
QOR_REGISTER(QORSktPoint, DataExtension, "SketcherInterfaces", "2DPoint", "2DAxis_Origin")
QOR_ANSWERS(QORSktPoint, QORI2DPoint)

class QORSktCurve : public qor::Answers<QORSktElement, QORI2DCurve> {
  QOR_CLASS(QORSktCurve, QORSktElement)

  HRESULT GetStartPoint(QORMathPoint2D& point) override { return Evaluate(Read().Limits().low, point); }

  HRESULT GetEndPoint(QORMathPoint2D& point) override { return Evaluate(Read().Limits().high, point); }

  void GetLimits(double& start, double& end) override {
    QORCrvLimits limits = Read().Limits();
    start = limits.low;
    end = limits.high;
  }

  HRESULT Evaluate(double parameter, QORMathPoint2D& point) override {
    point = Read().Evaluate(parameter);
    return S_OK;
  }

  double GetParameter(const QORMathPoint2D& point) override { return Read().ParameterNear(point); }

  void Tessellate(double from, double to, double sag, QORListVal<QORMathPoint2D>& points) override;

  int IsClosed() override { return Read().shape == neighbours::Drawn::Circle; }

  double GetPeriod() override { return Read().IsRound() ? QOR2PI : 0; }

  int IsBounded() override { return IsDrawn(GetImpl()); }
};
QOR_REGISTER(QORSktCurve, DataExtension, "SketcherInterfaces")
QOR_ANSWERS(QORSktCurve, QORI2DCurve)

void QORSktCurve::Tessellate(double from, double to, double sag, QORListVal<QORMathPoint2D>& points) {
  neighbours::Drawn drawn = Read();
  int steps = 1;
  if (drawn.IsRound()) {  // a chord of this angle is that far from the arc
    double step = 2 * std::acos(std::max(0., 1 - sag / drawn.Radius()));
    steps = std::max(1, int(std::ceil(std::abs(to - from) / std::max(step, 1e-3))));
  }
  for (int i = 0; i <= steps; ++i) points.Append(drawn.Evaluate(from + (to - from) * i / steps));
}

class QORSktLine : public qor::Answers<QORSktCurve, QORI2DLine> {
  QOR_CLASS(QORSktLine, QORSktCurve)

  void GetLine(QORMathPoint2D& origin, QORMathDirection2D& direction) override {
    neighbours::Drawn drawn = Read();
    origin = drawn.At(0);
    direction = QORMathDirection2D(drawn.Along());
  }
};
QOR_REGISTER(QORSktLine, DataExtension, "SketcherInterfaces", "2DLine", "2DAxis_HDirection", "2DAxis_VDirection")
QOR_ANSWERS(QORSktLine, QORI2DLine)

class QORSktCircle : public qor::Answers<QORSktCurve, QORI2DCircle> {
  QOR_CLASS(QORSktCircle, QORSktCurve)

  void GetCenter(QORMathPoint2D& center) override { center = Read().At(0); }

  double GetRadius() override { return Read().Radius(); }
};
QOR_REGISTER(QORSktCircle, DataExtension, "SketcherInterfaces", "2DCircle")
QOR_ANSWERS(QORSktCircle, QORI2DCircle)

// Faces drawn from an element bear its name, which copies of the sketch keep.
class QORSktReport : public qor::Answers<qor::Object, QORI2DGeomReport> {
  QOR_CLASS(QORSktReport, QORBaseUnknown)

  QORString GetReportName() override { return QORISpecObject_var(GetImpl())->GetAttribute("ReportName")->GetString(); }
};
QOR_REGISTER(QORSktReport, DataExtension, "SketcherInterfaces", "2DPoint", "2DLine", "2DCircle")
QOR_ANSWERS(QORSktReport, QORI2DGeomReport)

// Drawn elements are not copied without their sketch, so the clipboard is not offered for them.
class QORSktClipboard : public qor::Answers<qor::Object, QORICmdAvailabilityMng> {
  QOR_CLASS(QORSktClipboard, QORBaseUnknown)

  int IsAvailable(const QORString& name, QORBaseUnknown*) override {
    return !(name == "Cut" || name == "Copy" || name == "Paste");
  }
};
QOR_REGISTER(QORSktClipboard, DataExtension, "SketcherInterfaces", "2DPoint", "2DLine", "2DCircle")
QOR_ANSWERS(QORSktClipboard, QORICmdAvailabilityMng)
