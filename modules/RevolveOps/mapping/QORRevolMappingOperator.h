#pragma once
// Lays the wires of a flat body on a surface of revolution, as a label is put on a bottle.
#include <memory>
#include <optional>
#include <vector>

#include "NumKit/QORMathAxis.h"
#include "geometry/QORBody.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORPointOnSurface.h"
#include "geometry/QORVertex.h"

class QORMathSetOfPointsNDTwoTangents;
class QORZRKJournalList;

extern long MappingOp_Level;

// By method 0, coordinates in the plane of the body become lengths on the support: from the reference point first along
// the circle round the axis, then along the meridian, over as many faces as it takes. By method 1 the body is moved to
// the reference point, where its plane touches the support, and projected.
class QORRevolMappingOperator {
 public:
  // Both bodies are made by this factory, so that they lie in one container, and the support is a sheet of faces, not a
  // solid. The axis may be null, and the point empty. The operator deletes the axis; the journal stays the caller's.
  QORRevolMappingOperator(QORGeoFactory_var factory, QORBody_var toMap, QORBody_var support, QORMathAxis* planeAxis,
                          QORPointOnSurface_var pointOnRevol, QORZRKJournalList* journal);

  void SetMethod(int given) { method = given == 1; }

  void SetPlaneAxis(const QORMathAxis* axis);

  QORMathAxis* GetPlaneAxis() const { return planeAxis.get(); }

  QORMathAxis* GetOnSurfaceAxis() const { return onSurfaceAxis.get(); }  // only after Run

  void SetPointOnRevol(const QORPointOnSurface_var& point);  // null: the middle of the support again
  void SetPointOnRevol(const QORMathPoint& point);           // the nearest one on the support
  QORMathPoint GetPointOnRevol() const;

  // Proposes a plane axis for a body. Null when there is nothing to tell it from; else the caller deletes it.
  QORMathAxis* CheckAxisSystem(const QORGeoFactory_var& factory, const QORBody_var& body, const QORMathAxis* unused);

  void Run() { GetBodyMapped(); }

  QORBody_var GetResult() const { return result; }

  QORZRKJournalList* GetReport() const { return journal; }

 private:
  // A place on a face of the support, and the parameter of the source curve that led there.
  struct Sample {
    QORFace_var face;  // empty beside the support
    QORSurParam at;
    double parameter;
  };

  using Samples = std::vector<Sample>;

  enum Direction { Round, Along };  // the axis, that is

  void GetBodyMapped();
  QORSurface_var GetRevol();
  QORFace_var FaceWith(const QORSurface_var& surface, const QORSurParam& place) const;
  QORDomain_var GetMappedWire(const QORDomain_var& source);
  QOREdge_var GetMappedEdge(const QOREdge_var& edge, int& orientation, const QOREdge_var& previous,
                            const QORDomain_var& wire);

  QOREdge_var GetCurveOnQORRevol(const QOREdge_var& edge, int& orientation, const QOREdge_var& previous,
                                 const QORDomain_var& wire);
  int GetCurrentFaceOnRevol(const QORMathPoint& point, QORFace_var& face, QORSurParam& parameter);
  QOREdge_var ConvertGeomToTopo(const QORMathSetOfPointsNDTwoTangents& points, const QOREdge_var& previous,
                                const QORFace_var& face);

  QORSurParam ReferenceParameter() const;
  Sample SampleAt(const QOREdge_var& edge, double parameter);
  bool Walk(Sample& place, Direction direction, double length);
  void FollowToBorder(const QOREdge_var& edge, const Sample& from, const Sample& to, Samples& all);
  std::vector<Samples> SplitByFace(const QOREdge_var& edge, const Samples& samples);

  int method = 1;
  QORGeoFactory_var factory;
  QORBody_var bodyToMap, support, result;
  std::shared_ptr<QORMathAxis> planeAxis, onSurfaceAxis;  // copies of the operator share them
  QORPointOnSurface_var pointOnRevol;
  QORZRKJournalList* journal;
  QORDomain_var shell;
  QORFace_var referenceFace;
  int signs[2] = {1, 1};  // how both directions of the face at hand run against those of the reference face

  // What follows describes the wire at hand.
  enum EdgeState { First = -1, Bent = 0, Tangent = 1 } edgeState = First;

  QORMathVector sourceTangent, mappedTangent;  // where the last edge ends
  QORListValQORGeometry_var made;              // from the source edge at hand
  QORVertex_var firstVertex, lastVertex;
  QORFace_var currentFace;  // of the last edge
};
