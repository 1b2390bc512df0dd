// Shows what is drawn in a sketch: each point, line and circle can be picked. While people work in the sketch, its axis
// system and its constraints are there too. A sketch that a shape was made from lies below that shape, which shows
// itself instead.
#include "NumKit/QORMathPlane.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/interfaces/QORIDimGraphicalAnnotation.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIDescendants.h"
#include "features/QORSpecRoot.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DCurve.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DImportOperator.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DPoint.h"
#include "knowledge/outside/QORISketch.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DCustomRep.h"
#include "scene/QOR3DMarkerGP.h"
#include "scene/QOR3DPolylineGP.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/displays/QORRepPath.h"
#include "scene/render/giving_way.h"
#include "system/errors.h"
#include "system/events.h"

class QORSktVisu : public QORExtIVisu {
  QOR_CLASS(QORSktVisu, QORExtIVisu)
  QORSktVisu();

  QORRep* BuildRep() override;
  int DecodeGraphic(QORRepPath& picked, QORPathElement& path) override;

  int BuildRepPath(QORPathElement& path, QORRepPath& reps) override {
    return AddTo(path, reps, &QORIVisu::BuildRepPath);
  }

  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override {
    return AddTo(path, reps, &QORIVisu::BuildHighlightLook);
  }

 private:
  // What one representation shows of the sketch.
  struct Layer {
    QORRep_var drawn;
    QORListValQORISpecObject_var elements;  // by sub-element
  };

  void OnChange(const char*, void*, QORNotification*, void*, long);
  bool IsBeingEdited() const;
  std::vector<Layer> DrawLayers() const;
  void AddDimensions(QOR3DBagRep& all) const;
  void LeadToSource(const QORI2DImportedGeometry_var& brought, QORRepPath& reps) const;
  int AddTo(QORPathElement& path, QORRepPath& reps, int (QORIVisu::*build)(QORPathElement&, QORRepPath&));

  std::vector<Layer> layers;
};
QOR_REGISTER(QORSktVisu, DataExtension, "SketcherInterfaces", "Sketch")
QOR_DISPLAYS(QORSktVisu, QORI3DGeoVisu)

// Notices tell of elements that come and go, the update of where they are.
QORSktVisu::QORSktVisu() {
  AddCallback(this, QORIModelEvents_var(GetImpl())->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
              &QORSktVisu::OnChange);
  for (const char* event : {QORSpecRoot::UpdateEvent, QORSpecRoot::UpdateStampEvent})
    AddCallback(this, GetImpl(), event, &QORSktVisu::OnChange);
}

// Dimensions follow their constraints by themselves.
static bool IsAboutDimension(const QORNotification* notice) {
  auto* change = dynamic_cast<const QORModify*>(notice);
  return change && change->GetMetaObject() == QORModify::MetaObject() &&
         QORIDimGraphicalAnnotation_var(change->GetObject());
}

// It is drawn anew wherever it was shown.
void QORSktVisu::OnChange(const char*, void*, QORNotification* notice, void*, long) {
  if (GiveRep() && !IsAboutDimension(notice)) GiveRep()->Destroy();
}

bool QORSktVisu::IsBeingEdited() const {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return editor && GetImpl()->IsEqual(editor->GetUIActiveObject().GetLeafElement());
}

static std::vector<QORMathPoint2D> Follow(const QORISpecObject_var& element) {
  constexpr double Sag = 0.1;
  if (QORI2DPoint_var point = element) {
    QORMathPoint2D place;
    point->GetPoint(place);
    return {place};
  }
  QORI2DCurve_var curve = element;
  if (!curve) return {};
  double from, to;
  curve->GetLimits(from, to);
  QORListVal<QORMathPoint2D> points;
  curve->Tessellate(from, to, Sag, points);
  return {points.begin(), points.end()};
}

// The lines of the axis system have no ends. They are drawn, in millimetres, a little farther than all else.
static constexpr double ShortestAxis = 10, AxisBeyondElements = 1.2;

// While people draw, their figures stand out from the axes and from all that is thin around, whatever look they have.
class QORSktFigures : public QOR3DCustomRep {
  void ChangeAttributes(QORVisPropertyType type, int element, const QORRep::AttributeChange& change) override {
    QOR3DCustomRep::ChangeAttributes(type, element, [&](QORGraphicAttributeSet& look) {
      change(look);
      if (look.GetType() == qor::GivingWay) look.SetColorRGBA(90, 90, 90);
      if (look.GetType() == qor::GoingFirst) look.SetThickness(std::max(look.GetThickness(), 2));
    });
  }
};

namespace {
// Where a sketch lies in space.
struct Place {
  QORMathPoint origin;
  QORMathDirection h, v;
};
}  // namespace

using Figures = std::vector<std::vector<QORMathPoint2D>>;

static QORRep_var DrawFigures(const Figures& figures, const Place& place, int type = 0) {
  auto* all = new QORSktFigures;
  QORGraphicAttributeSet look;
  look.SetType(type);
  for (const auto& figure : figures) {
    std::vector<QORMathPointf> points;
    for (const QORMathPoint2D& point : figure)
      points.push_back(QORMathPointf(place.origin + (point.GetX() * place.h + point.GetY() * place.v)));
    bool isPoint = points.size() == 1;
    auto* primitive = isPoint ? static_cast<QORGraphicPrimitive*>(new QOR3DMarkerGP(points[0], QOR3DMarkerGP::Cross))
                              : new QOR3DPolylineGP(points);
    all->AddGP(primitive, look);
    primitive->Release();
  }
  return qor::Take(static_cast<QORRep*>(all));
}

// What is pasted is drawn before it is updated for the first time. Then the face below is unknown, and the sketch has
// no place yet.
std::vector<QORSktVisu::Layer> QORSktVisu::DrawLayers() const {
  Place place;
  QORError* nowhere = qor::Guard([&] { QORISketch_var(GetImpl())->GetPosition(place.origin, place.h, place.v); });
  if (nowhere) {
    Flush(nowhere);
    return {{DrawFigures({}, place), {}}};
  }
  QORListValQORISpecObject_var elements;
  QORIDescendants_var(GetImpl())->GetDirectChildren(QORI2DGeomReport::ClassName(), elements);
  Figures figures;
  double reach = ShortestAxis;
  for (const QORISpecObject_var& element : elements) {
    figures.push_back(Follow(element));
    for (const QORMathPoint2D& point : figures.back()) reach = std::max(reach, point.DistanceTo({0, 0}));
  }
  if (!IsBeingEdited()) return {{DrawFigures(figures, place), elements}};
  // The axes are drawn first, and give way to what people draw, which in turn is before all else.
  reach *= AxisBeyondElements;
  QORRep_var axes =
      DrawFigures({{{0, 0}}, {{-reach, 0}, {reach, 0}}, {{0, -reach}, {0, reach}}}, place, qor::GivingWay);
  axes->GetGraphicAttributeSet().SetType(qor::EndlessSurroundings);
  QORI2DAxis_var axis = QORISketch_var(GetImpl())->GetAxis();
  return {{axes, {axis->GetOrigin(), axis->GetHDirection(), axis->GetVDirection()}},
          {DrawFigures(figures, place, qor::GoingFirst), elements}};
}

void QORSktVisu::AddDimensions(QOR3DBagRep& all) const {
  if (!IsBeingEdited()) return;
  for (const QORISpecObject_var& dimension : qor::DescendantsOf(GetImpl(), QORIDimGraphicalAnnotation::ClassName()))
    if (QORIVisu* display = GetDisplayOf(dimension))
      if (QORRep* rep = display->GetRep()) all.AddChild(rep);
}

QORRep* QORSktVisu::BuildRep() {
  auto* all = new QOR3DBagRep;
  if (IsBeingEdited()) {
    QORGraphicAttributeSet look;
    look.SetType(qor::SeenThrough);
    all->SetGraphicAttributeSet(look);
  }
  layers = DrawLayers();
  for (const Layer& layer : layers) all->AddChild(layer.drawn);
  AddDimensions(*all);
  return all;
}

int QORSktVisu::DecodeGraphic(QORRepPath& picked, QORPathElement& path) {
  auto layer = std::ranges::find(layers, QORRep_var(picked.GetLeafRep()), &Layer::drawn);
  if (layer == layers.end()) return QORExtIVisu::DecodeGraphic(picked, path);
  path.AddChildElement(GetImpl());
  int number = picked.GetSubElement();
  if (number >= 1 && number <= layer->elements.Size()) path.AddChildElement(layer->elements[number]);
  return 0;
}

// Geometry that was brought into the sketch has no picture there: people see what it came from, if that has one.
void QORSktVisu::LeadToSource(const QORI2DImportedGeometry_var& brought, QORRepPath& reps) const {
  QORIVisu* display = GetDisplayOf(brought->GetImportOperator()->GetInputs()[1]);
  QORRep* picture = display ? display->GiveRep() : nullptr;
  auto holdsPicture = [&](QORRep* rep) { return picture && std::ranges::count(picture->GetParents(), rep); };
  while (reps.GetLeafRep() && !holdsPicture(reps.GetLeafRep())) reps.RemoveRep(reps.GetLeafRep());
  reps.AddRep(picture);
}

// The path may end in an element or a dimension; without one it means the whole.
int QORSktVisu::AddTo(QORPathElement& path, QORRepPath& reps, int (QORIVisu::*build)(QORPathElement&, QORRepPath&)) {
  reps.AddRep(GetRep());
  QORBaseUnknown* meant = path.GetFollowingElement();
  if (!meant) return 0;
  for (const Layer& layer : layers)
    if (int number = layer.elements.Locate(meant)) {
      reps.AddRep(layer.drawn, number);
      return 0;
    }
  QORIVisu* display = GetDisplayOf(path.NextChildElement());
  if (display && display->GiveRep()) return (display->*build)(path, reps);
  if (QORI2DImportedGeometry_var brought = QORBaseUnknown_var(path.GetLeafElement())) LeadToSource(brought, reps);
  return 0;
}
