// Markers are moved and stretched by hand. Each step starts from the positions at the beginning of the drag.
#include <memory>

#include "NumKit/plane/QORMathTransformation2D.h"
#include "TagCore/interfaces/QORI2DMarker.h"
#include "TagCore/model/events.h"
#include "TagCore/traces.h"
#include "features/QORIContainer.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/notices/notices.h"
#include "scene/QORI2DGeoVisu.h"
#include "scene/QORI2dVMKGeoVisu.h"
#include "scene/QORIEditMove2D.h"
#include "scene/manipulators/QOR2DManipulatorAgent.h"
#include "scene/manipulators/QOR2DVisuHandle.h"

class QOR2DMarkerEditMove : public qor::Answers<qor::Object, QORIEditMove2D> {
  QOR_CLASS(QOR2DMarkerEditMove, QORBaseUnknown)

  QOR2DMarkerEditMove() { markerDetails("QOR2DMarkerEditMove::cons"); }

  ~QOR2DMarkerEditMove() override { markerDetails("QOR2DMarkerEditMove::des"); }

  QOR2DManipulatorAgent* Translate() override;

  QOR2DManipulatorAgent* Rotate() override { return nullptr; }

  int BeginMove(const QORMathTransformation2D& motion) override;
  int Move(const QORMathTransformation2D& motion) override;
  int EndMove(const QORMathTransformation2D&) override;
  virtual void NotifyModified();

 private:
  using Points = std::vector<QORMathPoint2D>;

  QORI2DMarker_var Marker() const { return QORBaseUnknown_var(GetImpl()); }

  Points ReadPoints() const;
  QORRep* GiveRep() const;
  Points start;
};
QOR_REGISTER(QOR2DMarkerEditMove, DataExtension, "Marker", "QOR2DMarker")
QOR_ANSWERS(QOR2DMarkerEditMove, QORIEditMove2D)

QOR2DMarkerEditMove::Points QOR2DMarkerEditMove::ReadPoints() const {
  std::unique_ptr<QORRawColldouble> numbers(Marker()->GetPositions());
  Points points;
  for (int i = 2; numbers && i <= numbers->Size(); i += 2) points.emplace_back((*numbers)[i - 1], (*numbers)[i]);
  return points;
}

QORRep* QOR2DMarkerEditMove::GiveRep() const {
  for (const GUID& family : {QORI2DGeoVisu::ClassId(), QORI2dVMKGeoVisu::ClassId()})
    if (QORIVisu* display = qor::FindDisplay(GetImpl(), family); display && display->GiveRep())
      return display->GiveRep();
  return nullptr;
}

// The corners of all points of a stroke; of other figures the two that they are made from.
static std::pair<QORMathPoint2D, QORMathPoint2D> CornersOf(const std::vector<QORMathPoint2D>& points, bool isStroke) {
  if (!isStroke) return {points[0], points[1]};
  QORMathPoint2D low = points[0], high = points[0];
  for (const QORMathPoint2D& p : points) {
    low = {std::min(low.GetX(), p.GetX()), std::min(low.GetY(), p.GetY())};
    high = {std::max(high.GetX(), p.GetX()), std::max(high.GetY(), p.GetY())};
  }
  return {low, high};
}

QOR2DManipulatorAgent* QOR2DMarkerEditMove::Translate() {
  markerDetails("QOR2DMarkerEditMove::Translate");
  Points points = ReadPoints();
  QOR2DMarkerType type = Marker()->GetMarkerType();
  if (points.size() < (type == QOR2DMarkerText ? 1 : 2)) return nullptr;  // nothing to take hold of
  auto* agent = new QOR2DManipulatorAgent(GetImpl());
  auto makeHandle = [&](QORRep* taken = nullptr) { return new QOR2DVisuHandle(agent, "LineHandle", 2, 2, taken); };
  QORRep* shown = GiveRep();
  if (shown) agent->AddTranslationHandle(makeHandle(shown));
  if (type == QOR2DMarkerText) {
    agent->Set1DAxis(points[0], QORMathI2D);
    if (shown) {
      QOR2DVisuHandle* handle = makeHandle();
      handle->SetPosition(QORMathAxis2D(points[0], {1, 0}, {0, 1}));
      agent->AddTranslationManipulator(handle);
    }
  } else {
    auto [minimum, maximum] = CornersOf(points, type == QOR2DMarkerPen);
    agent->Set1DAxis((minimum + maximum) / 2, QORMathDirection2D(minimum - maximum));
    agent->Set2DBounds(maximum, minimum);
    for (int end = 0; end < 2; ++end) agent->Add1DScaleHandle(makeHandle());
  }
  agent->UpdateManipulators();
  NotifyModified();
  return agent;
}

int QOR2DMarkerEditMove::BeginMove(const QORMathTransformation2D& motion) {
  markerDetails("QOR2DMarkerEditMove::BeginMove");
  start = ReadPoints();
  return Move(motion);
}

int QOR2DMarkerEditMove::Move(const QORMathTransformation2D& motion) {
  markerDetails("QOR2DMarkerEditMove::Move");
  QORRawColldouble moved;
  for (const QORMathPoint2D& point : start) {
    QORMathPoint2D at = motion * point;
    moved.Append(at.GetX());
    moved.Append(at.GetY());
  }
  HRESULT status = Marker()->SetPositions(moved);
  NotifyModified();
  return status;
}

int QOR2DMarkerEditMove::EndMove(const QORMathTransformation2D&) {
  markerDetails("QOR2DMarkerEditMove::EndMove");
  markers::Publish2D(QOR2DMarkerEvents::MARKER_2D_MODIFIED(), Marker());
  return S_OK;
}

void QOR2DMarkerEditMove::NotifyModified() {
  QORBaseUnknown_var root = qor::Take(Marker()->GetRoot());
  markerDetails(root ? " --->QOR2DMarkerEditMove : (OK)  VMKWindow"
                     : "QOR2DMarkerEditMove : *** (KO) PAS DANS UNE VMKWindow ***");
  QORIModelEvents_var events = root;
  if (!root) events = QORISpecObject_var(QORBaseUnknown_var(GetImpl()))->GetFeatContainer();
  if (events) {
    QORModify change(GetImpl(), QORModify::ClassId(), 1);
    events->Dispatch(change);
  }
  if (root) markerDetails(" <---QOR2DMarkerEditMove : (OK)  VMKWindow");
}
