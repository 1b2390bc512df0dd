// Shapes made from the profile of a sketch: prisms along the normal of the sketch, revolutions about its axis. They add
// their form to the body or take it away.
#include <cmath>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathTransformation.h"
#include "NumKit/plane/QORMathDirection2D.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/shapes/QORMfFormFeatureExt.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/QORTransfoManager.h"
#include "geometry/extent.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "knowledge/outside/QORI2DCurve.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/ZALVOSketchBasedShape.h"
#include "neighbours/build_step.h"
#include "neighbours/catalog.h"
#include "neighbours/shapes/ShapeBuild.h"
#include "neighbours/shapes/ShapeScript.h"
#include "neighbours/shapes/idle_shapes.h"
#include "neighbours/shapes/keep_faces.h"
#include "neighbours/shapes/parameters.h"
#include "neighbours/shapes/paste_place.h"
#include "neighbours/sketch/place/position.h"
#include "system/numbers.h"

using neighbours::BuildStep, neighbours::GetParameter, neighbours::Refuse;

class QORShpSwept : public QORMfFormFeatureExt {
  QOR_CLASS(QORShpSwept, QORMfFormFeatureExt)
  QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) override;
  int Build() override;

  int IsAFreeFormFeature() const override { return 1; }

  QORUnicodeString GetPolarity() const override { return GetAttribute("Polarity")->GetString(); }

  QORListValQORISpecObject_var GiveMeYourFavoriteSketches() const override;

  QORListValQORISpecObject_var GiveMeYourFavoriteSpecifications() const override {
    return GiveMeYourFavoriteSketches();
  }

  QORListValQORBaseUnknown_var GetAncestry() const override;

  int HasAnAxis() const override { return IsSubTypeOf("Revol"); }

  int IsElementValidForPaste(QORPathElement* path) const override;  // another sketch, a plane, or the end of a body

 private:
  bool IsInMainBody() const;  // where every shape is part of what the part is made of
  QORBody_var Sweep(const QORISketch_var& sketch, const neighbours::ShapeBuild&, QORZRKJournalList* journal) const;
  QORBody_var Draw(const QORBody_var& profile, const QORISketch_var& sketch, const neighbours::ShapeBuild&,
                   QORZRKJournalList* journal) const;
  QORBody_var Turn(const QORBody_var& profile, const QORISketch_var& sketch, const QORGeoFactory_var& factory,
                   QORZRKJournalList* journal) const;
};
QOR_REGISTER(QORShpSwept, DataExtension, "PartDesignInterfaces", "Prism", "Revol")
QOR_ANSWERS(QORShpSwept, QORISpecObject)

class QORShpSweptScriptObject : public neighbours::ShapeScript<ZALVOSketchBasedShape> {
  QOR_CLASS(QORShpSweptScriptObject, QORBaseObject)
};
QOR_REGISTER(QORShpSweptScriptObject, DataExtension, "PartDesignInterfaces", "Prism", "Revol")
QOR_ANSWERS(QORShpSweptScriptObject, ZALVOSketchBasedShape)

QORISpecObject* QORShpSwept::Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) {
  QORISpecObject* made = QORMfFormFeatureExt::Instanciate(name, container, flag);
  neighbours::NeedParameters(made);
  return made;
}

QORListValQORISpecObject_var QORShpSwept::GiveMeYourFavoriteSketches() const {
  QORISpecObject_var sketch = GetAttribute("Profile")->GetSpecObject();
  return sketch ? QORListValQORISpecObject_var{sketch} : QORListValQORISpecObject_var();
}

QORListValQORBaseUnknown_var QORShpSwept::GetAncestry() const {
  QORListValQORBaseUnknown_var sketches;
  for (const QORISpecObject_var& sketch : GiveMeYourFavoriteSketches()) sketches.Append(sketch);
  return sketches;
}

bool neighbours::IsFlatFace(const QORIBRepAccess_var& picked) {
  return QORIRSur_var(picked) && QORPlane_var(QORMfTopoServices::GetCellGeometry(picked->GetSelectingCell()));
}

int QORShpSwept::IsElementValidForPaste(QORPathElement* path) const {
  if (neighbours::HoldsOne(path, {QORISketch::ClassName()})) return 1;
  QORIBRepAccess_var picked = qor::Take(path->SearchObject(QORIBRepAccess::ClassName()));
  if (!picked) return neighbours::HoldsOne(path, {QORPlane::ClassName(), QORIBasicTool::ClassName()});
  return neighbours::IsFlatFace(picked);
}

// --- Build ---

int QORShpSwept::Build() {
  neighbours::ShapeBuild build(GetImpl());
  QORISketch_var sketch = GetAttribute("Profile")->GetSpecObject();
  QORBody_var form;
  BuildStep(GetImpl(), "The profile gives no solid.", [&] {
    if (!sketch) Refuse("There is no sketch.");
    form = build.MakeForm({sketch}, [&](auto* journal) { return Sweep(sketch, build, journal); });
  });
  if (!build.Input() && (GetPolarity() == PrtAdd || !IsInMainBody())) {
    neighbours::NoteIdle(GetImpl(), GetPolarity() != PrtAdd);  // who makes it hears that, who pastes it why it is here
    return 0;
  }
  BuildStep(GetImpl(), "The body cannot be changed by this shape.", [&] {
    if (!build.Input()) Refuse("There is nothing before it to take away from.");
    auto how = GetPolarity() == PrtAdd ? qor::Combination::Add : qor::Combination::Remove;
    build.MakeResult({GetImpl()}, [&](auto* journal) {
      return qor::CombineBodies(build.Factory(), how, build.Input(), form, journal);
    });
  });
  return 0;
}

bool QORShpSwept::IsInMainBody() const {
  QORIPrtPart_var part = qor::PartIn(GetFeatContainer());
  QORISpecObject_var main = part ? part->GetMainTool() : nullptr;
  return main && main == GetFather();
}

// The profile where the shape begins. Faces are still named after the elements of the sketch.
static QORBody_var Displace(const QORBody_var& profile, const QORMathTransformation& displacement,
                            const QORGeoFactory_var& factory, QORZRKJournalList* journal) {
  if (displacement.IsIdentity()) return profile;
  QORTransfoManager copies(displacement, factory);
  copies.Add(profile);
  copies.Run();
  for (int dimension : {1, 0})
    for (const QORCell_var& cell : profile->cells(dimension)) copies.WriteReport(journal, cell, JournalModification);
  QORBody_var displaced = copies.ReadImage(profile);
  journal->keep(displaced);
  return displaced;
}

// As people type places in a sketch.
static std::string WritePlace(const QORMathPoint& place) {
  auto write = [](double value) { return qor::WriteNumber(std::round(100 * value) / 100 + 0.0); };  // no -0
  return write(place.GetX()) + " " + write(place.GetY());
}

// The free ends that lie next to each other: no picture shows a small gap. Of equal ones, the first is told.
static std::string TellOpening(const QORBody_var& profile, const QORISketch_var& sketch) {
  const QORMathTransformation frame = neighbours::FrameOfAxis(neighbours::AxisOf(sketch));
  std::vector<QORMathPoint> ends;
  for (const QORCell_var& end : QORTopBodyTools::GetDomainBoundingCells(profile, 0))
    ends.push_back(qor::ExtentOf(end, frame).GetStartPoint());
  constexpr double AsWide = 1e-6;
  double least = INFINITY;
  std::string told = ends.empty() ? "" : " at " + WritePlace(ends[0]);
  for (auto one = ends.begin(); one != ends.end(); ++one)
    for (auto other = one + 1; other != ends.end(); ++other) {
      const double gap = one->DistanceTo(*other);
      if (gap > least - AsWide) continue;
      least = gap;
      const std::string places[] = {WritePlace(*one), WritePlace(*other)};
      told = " at " + places[0] + (places[0] == places[1] ? "" : " and " + places[1]);
    }
  return told;
}

QORBody_var QORShpSwept::Sweep(const QORISketch_var& sketch, const neighbours::ShapeBuild& build,
                               QORZRKJournalList* journal) const {
  QORBody_var profile = QORIGeometricalElement_var(sketch)->GetBodyResult();
  if (!profile) Refuse("The sketch is empty.");
  QORBody_var form =
      HasAnAxis() ? Turn(profile, sketch, build.Factory(), journal) : Draw(profile, sketch, build, journal);
  constexpr int Solid = 3;
  if (form->dimension() == Solid) return form;
  form->remove();
  Refuse(("The profile is not closed" + TellOpening(profile, sketch) + ".").c_str());
}

QORBody_var QORShpSwept::Draw(const QORBody_var& profile, const QORISketch_var& sketch,
                              const neighbours::ShapeBuild& build, QORZRKJournalList* journal) const {
  double first = GetParameter(GetImpl(), "FirstLength"), second = GetParameter(GetImpl(), "SecondLength");
  if (!(first + second > 0)) Refuse("The lengths leave nothing between them.");
  QORMathPoint origin;
  QORMathDirection h, v;
  sketch->GetPosition(origin, h, v);
  QORMathVector normal = h ^ v;
  QORMathTransformation start(-second * normal);
  QORMathPlane plane = neighbours::PlaneOfFaces(GetImpl());
  qor::SweptSketch planes{start * plane, plane};
  return qor::CreatePrism(build.Factory(), Displace(profile, start, build.Factory(), journal),
                          (first + second) * normal, journal,
                          GetAttribute(neighbours::SteadyFaces)->GetInteger() ? &planes : nullptr, build.Input());
}

static QORMathLine ReadAxis(const QORISketch_var& sketch, double shortest) {
  QORI2DLine_var drawn = sketch->GetRevolutionAxis();
  if (!drawn) Refuse("The sketch has no axis.");
  double from, to;
  QORI2DCurve_var(drawn)->GetLimits(from, to);
  if (!(to - from >= shortest)) Refuse("The axis has no length.");
  QORMathPoint2D start;
  QORMathDirection2D along;
  drawn->GetLine(start, along);
  double x, y;
  along.GetCoord(x, y);
  QORMathPoint origin;
  QORMathDirection h, v;
  sketch->GetPosition(origin, h, v);
  return {origin + (start.GetX() * h + start.GetY() * v), x * h + y * v};
}

// The axis about which the profile turns to the side of the normal first, whichever way round it was drawn.
static QORMathLine Directed(const QORMathLine& axis, const QORMathVector& normal, const QORBody_var& profile) {
  QORMathVector along = axis.GetDirection();
  QORMathTransformation axes(QORMath3x3Matrix(along, normal ^ along, normal), axis.GetOrigin() - QORMathO);
  QORMathBox extent = qor::ExtentOf(profile, axes);
  bool turnsAway = extent.GetStartPoint().GetY() + extent.GetEndPoint().GetY() < 0;
  return turnsAway ? QORMathLine(axis.GetOrigin(), -along) : axis;
}

QORBody_var QORShpSwept::Turn(const QORBody_var& profile, const QORISketch_var& sketch,
                              const QORGeoFactory_var& factory, QORZRKJournalList* journal) const {
  double first = GetParameter(GetImpl(), "FirstAngle"), second = GetParameter(GetImpl(), "SecondAngle");
  QORMathLine axis = ReadAxis(sketch, factory->resolution());
  QORMathPlane plane = neighbours::PlaneOfFaces(GetImpl());
  bool isSteady = GetAttribute(neighbours::SteadyFaces)->GetInteger();
  if (isSteady) axis = Directed(axis, plane.GetNormal(), profile);
  QORMathTransformation turn(-second, axis);
  qor::SweptSketch planes{turn * plane,
                          {Projection(plane.GetOrigin(), axis), plane.GetFirstDirection(), plane.GetSecondDirection()}};
  return qor::CreateRevolution(factory, Displace(profile, turn, factory, journal), axis, first + second, journal,
                               isSteady ? &planes : nullptr);
}
