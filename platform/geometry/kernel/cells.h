#pragma once
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Solid.hxx>
#include <TopoDS_Vertex.hxx>
#include <memory>
#include <optional>

#include "geometry/QORBody.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORVertex.h"
#include "geometry/kernel/curves.h"
#include "geometry/kernel/points.h"
#include "geometry/kernel/surfaces.h"

namespace qor::kernel {
struct Fineness {  // of what is drawn
  double sag = 0, angle = 0;
  bool operator==(const Fineness&) const = default;
};

// What is drawn of an edge or a face. Meshes hold the figure, too: from then on another one takes its place.
struct Drawing {
  Fineness fineness;
  std::shared_ptr<QORBodyMesh::Figure> figure = std::make_shared<QORBodyMesh::Figure>();
  bool isInwards = false;  // its normals go against those of the surface
};
}  // namespace qor::kernel

class QORZRKCell : public qor::kernel::KernelObject<QORCell> {
  QOR_CLASS(QORZRKCell, QORZRKObject)

  // One use of a cell on the border of this one: 1 in its sense, -1 against it; for the sides of a volume see
  // QORBoundedCell. Uses with one number belong to one closed border.
  struct Border {
    qor::kernel::Ref<QORZRKCell> cell;
    short side;
    int loop;
  };

  QORZRKCell(const TopoDS_Shape& shape, std::vector<Border> borders) : shape(shape), borders(std::move(borders)) {}

  ~QORZRKCell() override;
  QORListValQORCell_var boundary() override;
  QORListVal<QORBoundedCell> bounded(const QORBody_var& body) override;
  QORListValQORDomain_var boundingDomains() override;
  QORMathBox box() override;
  int check() override;
  std::vector<QORZRKObject*> Uses() const override;

  const TopoDS_Shape shape;  // in its own orientation
  std::vector<Border> borders;

  // None before it is shown. Copies in the same place share it: that which is shown first is drawn for all of them.
  std::shared_ptr<qor::kernel::Drawing> drawn;
};

class QORZRKVertex : public qor::Answers<QORZRKCell, QORVertex> {
  QOR_CLASS(QORZRKVertex, QORZRKCell)

  QORZRKVertex(const TopoDS_Vertex& vertex, QORZRKMacroPoint* point) : Answers(vertex, {}), point(point) {}

  short GetDimension() override { return 0; }

  QORGeometry_var geometry() override { return qor::kernel::HandleOf<QORGeometry>(+point); }

  QORPoint_var nextPoint(const QORPoint_var& previous) override;

  std::vector<QORZRKObject*> Uses() const override { return {point}; }

  void Write(qor::kernel::Record&) const override;

  const qor::kernel::Ref<QORZRKMacroPoint> point;
};

class QORZRKEdge : public qor::Answers<QORZRKCell, QOREdge> {
  QOR_CLASS(QORZRKEdge, QORZRKCell)
  QORZRKEdge(const TopoDS_Edge& edge, QORZRKEdgeCurve* carrier, QORZRKVertex* first, QORZRKVertex* last);

  short GetDimension() override { return 1; }

  QORGeometry_var geometry() override { return qor::kernel::HandleOf<QORGeometry>(+carrier); }

  QORVertex_var vertex(int which) override;

  QOREdgeCurve_var curve() override { return qor::kernel::HandleOf<QOREdgeCurve>(+carrier); }

  double parameter(int which) override { return which == 1 ? carrier->range.low : carrier->range.high; }

  int sharpness(const QORFace_var& face1, const QORFace_var& face2, int, int) override;
  std::vector<QORZRKObject*> Uses() const override;
  void Write(qor::kernel::Record&) const override;

  // Puts one vertex in the place of another; raises QORInputError once a complete body holds the edge.
  void Replace(QORZRKVertex* end, QORZRKVertex* by);

  bool IsClosed() const { return ends[0] == ends[1]; }

  const TopoDS_Edge& Shape() const { return static_cast<const TopoDS_Edge&>(shape); }

  const qor::kernel::Ref<QORZRKEdgeCurve> carrier;
  qor::kernel::Ref<QORZRKVertex> ends[2];
};

class QORZRKFace : public qor::Answers<QORZRKCell, QORFace> {
  QOR_CLASS(QORZRKFace, QORZRKCell)

  QORZRKFace(const TopoDS_Face& face, QORZRKSurface* carrier, std::vector<Border> borders)
      : Answers(face, std::move(borders)), carrier(carrier) {}

  short GetDimension() override { return 2; }

  QORGeometry_var geometry() override { return qor::kernel::HandleOf<QORGeometry>(+carrier); }

  QORMathPoint centre() override;
  QORSurLimits limits() override;
  QORListVal<QORFaceBorder> borders() override;
  std::vector<QORZRKObject*> Uses() const override;
  void Write(qor::kernel::Record&) const override;

  const TopoDS_Face& Shape() const { return static_cast<const TopoDS_Face&>(shape); }

  const std::vector<Border>& Borders() const { return QORZRKCell::borders; }

  const qor::kernel::Ref<QORZRKSurface> carrier;

 private:
  std::optional<QORSurLimits> range;  // which each body with this face asks for
};

class QORZRKVolume : public QORZRKCell {
  QOR_CLASS(QORZRKVolume, QORZRKCell)
  using QORZRKCell::QORZRKCell;

  short GetDimension() override { return 3; }

  void Write(qor::kernel::Record&) const override;

  QORGeometry_var geometry() override { return {}; }
};
