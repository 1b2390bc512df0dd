// Sections of the profile are set up along the guide, and a surface is drawn through them. So its parameters are those
// of the two curves, whatever their kind.
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_Sewing.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRep_Tool.hxx>
#include <BSplCLib.hxx>
#include <GeomAPI_ProjectPointOnCurve.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomConvert.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TColStd_Array1OfInteger.hxx>
#include <TColgp_Array2OfPnt.hxx>
#include <TopoDS.hxx>
#include <gp_Mat.hxx>
#include <optional>

#include "geometry/hybrid_operators.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/origins.h"

using namespace qor::kernel;

namespace {
gp_Mat Mirror(const gp_XYZ& normal) {
  gp_Mat mirror;
  mirror.SetIdentity();
  double square = normal.SquareModulus();
  for (int row = 1; row <= 3; ++row)
    for (int column = 1; column <= 3; ++column)
      mirror(row, column) -= 2 * normal.Coord(row) * normal.Coord(column) / square;
  return mirror;
}

// Where the profile stands on the guide, and how far it has turned since the place where it was drawn.
struct Pose {
  gp_XYZ point, tangent;
  gp_Mat turn;
};

// A stretch of the guide along which the profile slides.
class Rail {
 public:
  Rail(const TopoDS_Edge& edge) {
    curve = BRep_Tool::Curve(edge, first, last);
    isStraight = GeomAdaptor_Curve(curve, first, last).GetType() == GeomAbs_Line;
  }

  std::optional<double> ParameterOf(const gp_Pnt& place) const {  // none when it lies beside the rail
    for (double end : {first, last})
      if (curve->Value(end).Distance(place) < Resolution) return end;
    GeomAPI_ProjectPointOnCurve search(place, curve, first, last);
    if (!search.NbPoints() || search.LowerDistance() > Resolution) return {};
    return search.LowerDistanceParameter();
  }

  gp_XYZ TangentAt(double parameter) const { return PoseAt(parameter).tangent; }

  // The poses at these parameters. Each follows from the one before by two mirrors, which turn it no more than the
  // guide does. At the parameter `drawn`, the profile has turned as told.
  std::vector<Pose> PosesAt(const std::vector<double>& parameters, double drawn, const gp_Mat& turned) const {
    std::vector<Pose> poses;
    for (double parameter : parameters) {
      Pose pose = PoseAt(parameter);
      if (!poses.empty()) pose.turn = TurnBetween(poses.back(), pose) * poses.back().turn;
      poses.push_back(pose);
    }
    std::size_t near = 0;
    while (near + 1 < parameters.size() && parameters[near + 1] <= drawn) ++near;
    gp_Mat back = (TurnBetween(poses[near], PoseAt(drawn)) * poses[near].turn).Transposed();
    for (auto& pose : poses) pose.turn = pose.turn * back * turned;
    return poses;
  }

  std::vector<Pose> Ends(double drawn, const gp_Mat& turned) const {
    auto poses = PosesAt(Places(isStraight ? 1 : 256), drawn, turned);
    return {poses.front(), poses.back()};
  }

  std::vector<double> Places(int steps) const {  // parameters at equal steps
    std::vector<double> parameters;
    for (int i = 0; i <= steps; ++i) parameters.push_back(first + i * (last - first) / steps);
    return parameters;
  }

  Handle(Geom_Curve) curve;
  double first, last;
  bool isStraight;

 private:
  Pose PoseAt(double parameter) const {
    gp_Pnt point;
    gp_Vec tangent;
    curve->D1(parameter, point, tangent);
    if (tangent.Magnitude() < gp::Resolution()) RaiseOperator("The guide stops on its way");
    Pose pose{point.XYZ(), tangent.Normalized().XYZ(), {}};
    pose.turn.SetIdentity();
    return pose;
  }

  static gp_Mat TurnBetween(const Pose& from, const Pose& to) {
    gp_XYZ way = to.point - from.point;
    gp_Mat identity;
    identity.SetIdentity();
    if (way.Modulus() < Precision::Confusion()) return identity;
    gp_Mat halfWay = Mirror(way);
    gp_XYZ rest = to.tangent - halfWay * from.tangent;
    return rest.Modulus() < Precision::Confusion() ? identity : Mirror(rest) * halfWay;
  }
};

// The curve without the knots that it does not need: what projects on the surface looks at each of them. Its parameters
// stay what they are.
Handle(Geom_BSplineCurve) SplineOf(const TopoDS_Edge& edge) {
  double first, last;
  Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, first, last);
  Handle(Geom_BSplineCurve) spline =
      GeomConvert::CurveToBSplineCurve(new Geom_TrimmedCurve(curve, first, last), Convert_QuasiAngular);
  for (int i = spline->NbKnots() - 1; i > 1; --i) spline->RemoveKnot(i, 0, Precision::Confusion());
  return spline;
}

// The poles of the profile curve in every pose, and the surface through them.
class Ruling {
 public:
  Ruling(const Rail& rail, const Handle(Geom_BSplineCurve) & profile, const gp_XYZ& origin, double drawn,
         const gp_Mat& turned)
      : rail(rail), profile(profile), origin(origin), drawn(drawn), turned(turned) {}

  Handle(Geom_BSplineSurface) Surface() const {
    if (rail.isStraight) return Through(1);
    constexpr int Most = 1024;
    for (int steps = 16;; steps *= 2)
      if (Handle(Geom_BSplineSurface) surface = Through(steps); steps >= Most || Follows(*surface, steps))
        return surface;
  }

 private:
  gp_XYZ Placed(const gp_Pnt& point, const Pose& pose) const { return pose.point + pose.turn * (point.XYZ() - origin); }

  Handle(Geom_BSplineSurface) Through(int steps) const {
    auto parameters = rail.Places(steps);
    auto poses = rail.PosesAt(parameters, drawn, turned);
    int rows = profile->NbPoles(), columns = steps + 1, degree = std::min(3, steps);

    // Knots stand at the sections, save for those next to the ends.
    TColStd_Array1OfReal places(1, columns), flat(1, columns + degree + 1);
    TColStd_Array1OfInteger orders(1, columns);
    orders.Init(0);
    for (int i = 1; i <= columns; ++i) places(i) = parameters[std::size_t(i - 1)];
    for (int i = 1; i <= flat.Upper(); ++i)
      flat(i) = i <= degree + 1 ? rail.first : i > columns ? rail.last : places(i - (degree + 1) / 2);

    std::vector<double> coordinates;
    for (auto& pose : poses)
      for (int row = 1; row <= rows; ++row) {
        gp_XYZ pole = Placed(profile->Pole(row), pose);
        coordinates.insert(coordinates.end(), {pole.X(), pole.Y(), pole.Z()});
      }
    int fault = 0;
    BSplCLib::Interpolate(degree, flat, places, orders, 3 * rows, coordinates[0], fault);
    if (fault) RaiseOperator("No surface along the guide");

    TColgp_Array2OfPnt poles(1, rows, 1, columns);
    TColStd_Array2OfReal weights(1, rows, 1, columns);
    for (int column = 1, at = 0; column <= columns; ++column)
      for (int row = 1; row <= rows; ++row, at += 3) {
        auto* pole = &coordinates[std::size_t(at)];
        poles(row, column) = {pole[0], pole[1], pole[2]};
        weights(row, column) = profile->Weight(row);
      }
    int knotCount = BSplCLib::KnotsLength(flat);
    TColStd_Array1OfReal knots(1, knotCount);
    TColStd_Array1OfInteger multiplicities(1, knotCount);
    BSplCLib::Knots(flat, knots, multiplicities);
    return new Geom_BSplineSurface(poles, weights, profile->Knots(), knots, profile->Multiplicities(), multiplicities,
                                   profile->Degree(), degree);
  }

  // Half-way between the sections the surface must be where the profile would stand.
  bool Follows(const Geom_BSplineSurface& surface, int steps) const {
    constexpr double Tolerance = 1e-5;
    auto parameters = rail.Places(2 * steps);
    auto poses = rail.PosesAt(parameters, drawn, turned);
    for (std::size_t i = 1; i < poses.size(); i += 2)
      for (double end : {profile->FirstParameter(), profile->LastParameter()})
        if (surface.Value(end, parameters[i]).Distance(Placed(profile->Value(end), poses[i])) > Tolerance) return false;
    return true;
  }

  const Rail& rail;
  Handle(Geom_BSplineCurve) profile;
  gp_XYZ origin;
  double drawn;
  gp_Mat turned;
};

// From the place where the profile was drawn, the sweep goes on from edge to edge of the guide.
class Sliding {
 public:
  Sliding(const QORZRKBody& profile, const QORZRKBody& guide) : profile(profile) {
    BRepExtrema_DistShapeShape contact(profile.shape, guide.shape);
    if (!contact.IsDone() || !contact.NbSolution()) RaiseOperator("The profile does not find its guide");
    origin = contact.PointOnShape2(1);
    std::vector<Rail> left;
    for (auto& edge : guide.Table()[1]) left.emplace_back(TopoDS::Edge(edge->shape));

    gp_Mat asDrawn;
    asDrawn.SetIdentity();
    std::vector<Start> starts{{origin, {}, asDrawn}};
    for (std::size_t next = 0; next < starts.size(); ++next)
      for (auto rail = left.begin(); rail != left.end();) {
        const Start start = starts[next];
        auto at = rail->ParameterOf(start.place);
        if (!at) {
          ++rail;
          continue;
        }
        if ((start.tangent ^ rail->TangentAt(*at)).Modulus() > std::sin(SmoothAngle))
          RaiseOperator("The guide has a corner");
        DrawFaces(*rail, *at, start.turned);
        for (auto& end : rail->Ends(*at, start.turned))
          if (start.place.Distance(end.point) >= Resolution) starts.push_back({end.point, end.tangent, end.turn});
        rail = left.erase(rail);
      }
    if (!left.empty()) RaiseOperator("The guide is not connected");
  }

  struct Side {
    TopoDS_Face face;
    QORZRKEdge* source;  // in the profile
  };

  std::vector<Side> sides;

 private:
  struct Start {
    gp_Pnt place;
    gp_XYZ tangent;  // zero where the profile was drawn
    gp_Mat turned;
  };

  void DrawFaces(const Rail& rail, double at, const gp_Mat& turned) {
    for (auto& edge : profile.Table()[1]) {
      Ruling ruling(rail, SplineOf(TopoDS::Edge(edge->shape)), origin.XYZ(), at, turned);
      sides.push_back(
          {BRepBuilderAPI_MakeFace(ruling.Surface(), Precision::Confusion()), static_cast<QORZRKEdge*>(+edge)});
    }
  }

  const QORZRKBody& profile;
  gp_Pnt origin;
};

// Borders along the guide come from the ends of the profile, the others from its edges: 1 at the start, 2 at the end.
void TellBorders(Origins& origins, const QORZRKBody& body, QORZRKFace& face, QORZRKEdge& source) {
  QORSurLimits limits = face.limits();
  for (auto& border : face.borders()) {
    auto* edge = Behind<QORZRKCell>(border.edge);
    if (!BearsName(body, *edge)) continue;
    QORSurParam from = border.curve->pointUV(border.start), to = border.curve->pointUV(border.end);
    bool isAlongGuide = std::abs(to.u - from.u) < Precision::PConfusion();
    bool isFirst =
        isAlongGuide ? from.u - limits.low.u < limits.high.u - from.u : from.v - limits.low.v < limits.high.v - from.v;
    if (isAlongGuide)
      origins.Tell(JournalCreation, source.ends[isFirst ? 0 : 1], edge->shape);
    else
      origins.Tell(JournalCreation, &source, edge->shape, isFirst ? 1 : 2);
  }
}
}  // namespace

void QORFrFTopologicalSweep::perform() {
  Sliding sliding(OperandOf(profile), OperandOf(guide));
  BRepBuilderAPI_Sewing sewing(Resolution / 10);
  for (auto& side : sliding.sides) sewing.Add(side.face);
  sewing.Perform();
  result = MakeResult(factory, sewing.SewedShape());
  auto* told = JournalOr(journal);
  if (!told) return;
  auto& body = OperandOf(result);
  Origins origins;
  for (auto& side : sliding.sides) {
    auto* face = static_cast<QORZRKFace*>(body.container->FindCell(sewing.ModifiedSubShape(side.face)));
    if (!face) RaiseOperator("A face of the sweep was lost");
    origins.Tell(JournalCreation, side.source, face->shape, 0);
    TellBorders(origins, body, *face, *side.source);
  }
  origins.Write(*told, body);
}
