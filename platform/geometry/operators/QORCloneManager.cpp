#include "geometry/operators/QORCloneManager.h"

#include <BRepTools_Modifier.hxx>
#include <BRepTools_TrsfModification.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <GeomLib.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <gp_GTrsf2d.hxx>
#include <map>

#include "geometry/QORCartesianPoint.h"
#include "geometry/QORPointOnCurve.h"
#include "geometry/QORPointOnSurface.h"
#include "geometry/operators/copying.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/places.h"

using namespace qor::kernel;

namespace {
class Moving : public Copying {
 public:
  explicit Moving(const gp_Trsf& move) : rules(new Rules(move)) {}

  const gp_Trsf* Move() const override { return &rules->Trsf(); }

  gp_Pnt ImageOf(const gp_Pnt& point) const override { return point.Transformed(*Move()); }

  void SetImage(const Handle(Geom_Surface) & surface, const Handle(Geom_Surface) & image) override {
    rules->images[surface] = image;
  }

  void Run(const TopoDS_Shape& all, const QORGeoFactory_var&) override {
    for (auto& vertex : PartsOf(all, TopAbs_VERTEX))
      if (!(ImageOf(BRep_Tool::Pnt(TopoDS::Vertex(vertex))).XYZ().Modulus() < Farthest))
        RaiseInput("Nothing lies 10 km from the origin of the model");
    modifier.Init(all);
    modifier.Perform(rules);
  }

  TopoDS_Shape ImageOf(const TopoDS_Shape& shape) const override { return modifier.ModifiedShape(shape); }

  Handle(Geom_Surface) ImageOf(const Handle(Geom_Surface) & surface) override { return rules->ImageOf(surface); }

 private:
  struct Rules : BRepTools_TrsfModification {
    using BRepTools_TrsfModification::BRepTools_TrsfModification;

    Handle(Geom_Surface) ImageOf(const Handle(Geom_Surface) & surface) {
      auto& image = images[surface];
      if (image.IsNull()) image = Handle(Geom_Surface)::DownCast(surface->Transformed(Trsf()));
      return image;
    }

    Standard_Boolean NewSurface(const TopoDS_Face& face, Handle(Geom_Surface) & surface, TopLoc_Location& location,
                                Standard_Real& tolerance, Standard_Boolean& reversesWires,
                                Standard_Boolean& reversesFace) override {
      if (!BRepTools_TrsfModification::NewSurface(face, surface, location, tolerance, reversesWires, reversesFace))
        return false;
      surface = ImageOf(BRep_Tool::Surface(face));
      return true;
    }

    std::map<Handle(Geom_Surface), Handle(Geom_Surface)> images;
  };

  Handle(Rules) rules;
  BRepTools_Modifier modifier;
};
}  // namespace

QORCloneManager::QORCloneManager(const QORGeoFactory_var& factory, int type)
    : QORCloneManager(QORMathTransformation(), factory, type) {}

QORCloneManager::QORCloneManager(const QORMathTransformation& transformation, const QORGeoFactory_var& factory,
                                 int type)
    : factory(factory),
      copying(new Moving(Kernel(transformation))),
      isInPlace(transformation.IsIdentity()),
      keepsObjects(type == NewWhenChanged && isInPlace) {
  if (!factory) RaiseInput("No container for the copies");
}

QORCloneManager::QORCloneManager(std::unique_ptr<Copying> copying, const QORGeoFactory_var& factory)
    : factory(factory), copying(std::move(copying)), isInPlace(false), keepsObjects(false) {
  if (!factory) RaiseInput("No container for the copies");
}

QORCloneManager::~QORCloneManager() = default;

// The geometry itself, never the selection that it was asked from.
static const QORBaseUnknown* Key(const QORGeometry_var& object) { return object.operator->()->GetImpl(); }

void QORCloneManager::Add(const QORGeometry_var& object, const QORGeometry_var& image) {
  if (done || !object) RaiseInput("Nothing to copy");
  if (image) {
    images[Key(object)] = image;
    if (QORSurface_var surface = object)
      copying->SetImage(qor::kernel::SurfaceOf(surface), qor::kernel::SurfaceOf(QORSurface_var(image)));
  }
  added.push_back(object);
}

QORGeometry_var QORCloneManager::ReadImage(const QORGeometry_var& object) const {
  auto found = object ? images.find(Key(object)) : images.end();
  return found == images.end() ? QORGeometry_var() : found->second;
}

void QORCloneManager::Associate(const QORGeometry_var& object, const QORGeometry_var& image) {
  if (object && image) images.try_emplace(Key(object), image);
}

// Only for whole bodies, as edges are drawn to suit the faces beside them.
static void ShareDrawing(QORZRKCell& cell, const QORGeometry_var& image) {
  auto* copy = Behind<QORZRKCell>(image);
  if (!copy || copy->drawn) return;
  if (!cell.drawn) cell.drawn = std::make_shared<Drawing>();
  copy->drawn = cell.drawn;
}

// Cells are found again through the kernel, what carries them through the cells.
void QORCloneManager::AssociateParts(const QORGeometry_var& object) {
  if (auto* body = Behind<QORZRKBody>(object)) {
    auto& image = OperandOf(ReadImage(object));
    for (auto& cells : body->Table())
      for (auto& cell : cells) AssociateParts(QORGeometry_var(+cell));
    for (int dimension : {1, 2})
      for (auto& cell : body->Table()[std::size_t(dimension)])
        if (isInPlace) ShareDrawing(*cell, ReadImage(QORGeometry_var(+cell)));
    for (std::size_t i = 0; i < body->domains.size() && i < image.domains.size(); ++i)
      Associate(+body->domains[i], +image.domains[i]);
  } else if (auto* cell = Behind<QORZRKCell>(object); cell && !ReadImage(object)) {
    QORCell_var image = CellOf(factory, copying->ImageOf(cell->shape));
    if (!image) return;
    Associate(object, image);
    Associate(QORCell_var(object)->geometry(), image->geometry());
    for (auto* part : cell->Uses()) AssociateParts(part);
  }
}

// A moved copy is bent from the same surface as its source, and moved afterwards.
void QORCloneManager::CopyBentSurfaces(const QORGeometry_var& object) const {
  auto* body = Behind<QORZRKBody>(object);
  const gp_Trsf* move = copying->Move();
  if (!body || !move) return;
  for (auto& face : body->Table()[2]) {
    auto* bent = dynamic_cast<QORZRKNonLinearTransfoSurface*>(+static_cast<QORZRKFace&>(*face).carrier);
    if (!bent) continue;
    Handle(Geom_Surface) image = copying->ImageOf(bent->surface);
    if (qor::kernel::SurfaceOf(factory, image)) continue;
    QORMathNonLinearTransformation deformation = bent->transformation();
    deformation.ComposeLeft(Math(*move));
    MakeBentSurface(factory, image, qor::kernel::SurfaceOf(bent->baseSurface()), deformation);
  }
}

void QORCloneManager::Run() {
  if (done) return;
  done = true;
  qor::kernel::Run([&] {
    // Bodies and cells go together through the kernel, so that what they share stays shared.
    TopoDS_Compound all;
    BRep_Builder builder;
    builder.MakeCompound(all);
    std::vector<QORGeometry_var> lone, copied;
    for (auto& object : added) {
      if (ReadImage(object)) continue;
      if (keepsObjects && object->factory() == factory) {
        Keep(*Behind<QORZRKObject>(object));
      } else if (Behind<QORZRKBody>(object) || Behind<QORZRKCell>(object)) {
        Prepare(object);
        builder.Add(all, ShapeOf(object));
        copied.push_back(object);
      } else {
        lone.push_back(object);
      }
    }
    if (!copied.empty()) copying->Run(all, factory);
    for (auto& object : copied) {
      CopyBentSurfaces(object);
      TopoDS_Shape image = copying->ImageOf(ShapeOf(object));
      if (Behind<QORZRKBody>(object))
        Associate(object, MakeBody(factory, image));
      else
        MakeCell(factory, image);
      AssociateParts(object);
    }
    for (auto& object : lone)
      if (!ReadImage(object)) {
        CopyOf(object);
        copied.push_back(object);
      }
    added = std::move(copied);
  });
}

void QORCloneManager::Keep(QORZRKObject& object) {
  QORGeometry_var itself(&object);
  if (images.try_emplace(Key(itself), itself).second)
    for (auto* part : object.Uses()) Keep(*part);
}

QORGeometry_var QORCloneManager::CopyOf(const QORGeometry_var& object) {
  if (auto known = ReadImage(object)) return known;
  QORGeometry_var image = MakeCopy(object);
  Associate(object, image);
  return image;
}

// Geometry that stands alone. A change of size also changes the parameters on some curves and surfaces.
QORGeometry_var QORCloneManager::MakeCopy(const QORGeometry_var& object) {
  if (!copying->Move()) {
    if (QORPoint_var point = object) return factory->createPoint(Math(copying->ImageOf(Kernel(point->GetPoint()))));
    RaiseInput("Only points, cells and bodies can be bent");
  }
  const gp_Trsf& move = *copying->Move();
  if (QORPointOnCurve_var point = object) {
    Handle(Geom_Curve) curve = CurveOf(point->curve());
    return factory->createPointOnCurve(CopyOf(point->curve()),
                                       curve->TransformedParameter(point->parameter().value(), move));
  }
  if (QORPointOnSurface_var point = object) {
    QORSurParam at = point->parameter();
    qor::kernel::SurfaceOf(point->surface())->TransformParameters(at.u, at.v, move);
    return factory->createPointOnSurface(CopyOf(point->surface()), at);
  }
  if (QORPoint_var point = object) return factory->createPoint(Math(Kernel(point->GetPoint()).Transformed(move)));
  if (QORPCurve_var curve = object) {
    QORCrvLimits range = curve->limits();
    Handle(Geom2d_Curve) image = new Geom2d_TrimmedCurve(CurveOf(curve), range.low, range.high);
    image = GeomLib::GTransform(image, qor::kernel::SurfaceOf(curve->surface())->ParametricTransformation(move));
    return MakePCurve(CopyOf(curve->surface()), image, {image->FirstParameter(), image->LastParameter()});
  }
  if (QORCurve_var curve = object) {
    Handle(Geom_Curve) source = CurveOf(curve);
    QORCrvLimits range = RangeOf(curve);
    return MakeCurve(factory, Handle(Geom_Curve)::DownCast(source->Transformed(move)),
                     {source->TransformedParameter(range.low, move), source->TransformedParameter(range.high, move)});
  }
  if (QORSurface_var surface = object) return MakeSurface(factory, copying->ImageOf(qor::kernel::SurfaceOf(surface)));
  RaiseInput("Nothing that can be copied");
}

void QORCloneManager::WriteReport(QORZRKJournalList* journal, int type, int mode) const {
  for (auto& object : added) {
    auto* body = Behind<QORZRKBody>(object);
    if (!body && journal) journal->Report(type, {object}, {ReadImage(object)});
    if (!body) continue;
    for (int dimension : {2, 1})
      for (auto& cell : body->Table()[dimension])
        if (dimension == 2 || !BearsName(*body, *cell)) WriteReport(journal, QORCell_var(+cell), type, mode);
  }
}

void QORCloneManager::WriteReport(QORZRKJournalList* journal, const QORCell_var& cell, int type, int) const {
  QORGeometry_var image = ReadImage(cell);
  if (journal && image && !(image == cell)) journal->Report(type, {cell}, {image});
}
