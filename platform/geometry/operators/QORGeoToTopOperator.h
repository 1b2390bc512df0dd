#pragma once
// Bodies of one point, curve or surface.
#include <vector>

#include "geometry/QORCrvParam.h"
#include "geometry/QORPCurve.h"
#include "geometry/QORPoint.h"
#include "geometry/operators/QORGeoOperator.h"

using QORBodyFreezeMode = int;  // 1: the body is complete afterwards, 0: it stays open

class QORGeoToTopOperator : public QORTopOperator {
 protected:
  // Without a body to complete, a new one is made.
  QORGeoToTopOperator(const QORGeoFactory_var& factory, const QORBody_var& toComplete, QORBodyFreezeMode mode,
                      QORZRKJournalList* journal)
      : QORTopOperator(factory, journal), toComplete(toComplete), mode(mode) {}

  struct Source {
    QORCell_var cell;
    QORGeometry_var geometry;
    int orientation;
  };

  void Finish(int dimension, const std::vector<Source>& sources);

 private:
  QORBody_var toComplete;
  QORBodyFreezeMode mode;
};

class QORVertexOperator : public QORGeoToTopOperator {
 public:
  QORVertexOperator(const QORGeoFactory_var& factory, const QORPoint_var& point,
                    const QORBody_var& toComplete = nullptr, QORBodyFreezeMode mode = 1,
                    QORZRKJournalList* journal = nullptr)
      : QORGeoToTopOperator(factory, toComplete, mode, journal), point(point) {}

 protected:
  void perform() override;

 private:
  QORPoint_var point;
};

class QORWireOperator : public QORGeoToTopOperator {
 public:
  // One curve, or several that follow each other. Each is an edge between its limits, run in its orientation; empty
  // limits and lists stand for the curve as it is.
  QORWireOperator(const QORGeoFactory_var& factory, const QORCurve_var& curve, const QORBody_var& toComplete = nullptr,
                  QORBodyFreezeMode mode = 1, QORZRKJournalList* journal = nullptr);
  QORWireOperator(const QORGeoFactory_var& factory, const QORCurve_var& curve, const QORCrvLimits& limits,
                  int orientation, const QORBody_var& toComplete = nullptr, QORBodyFreezeMode mode = 1,
                  QORZRKJournalList* journal = nullptr);
  QORWireOperator(const QORGeoFactory_var& factory, const QORListValQORCurve_var& curves,
                  const QORListVal<QORCrvLimits>& limits = {}, const QORRawCollint& orientations = {},
                  const QORBody_var& toComplete = nullptr, QORBodyFreezeMode mode = 1,
                  QORZRKJournalList* journal = nullptr);
  // The same with curves on surfaces; the edges keep them.
  QORWireOperator(const QORGeoFactory_var& factory, const QORListValQORPCurve_var& curves,
                  const QORListVal<QORCrvLimits>& limits, const QORRawCollint& orientations,
                  const QORBody_var& toComplete = nullptr, QORBodyFreezeMode mode = 1,
                  QORZRKJournalList* journal = nullptr);

 protected:
  void perform() override;

 private:
  struct Piece {
    QORGeometry_var curve;  // in space or on a surface
    QORCrvLimits limits;
    int orientation;
  };

  template <class Curves>
  void TakePieces(const Curves&, const QORListVal<QORCrvLimits>&, const QORRawCollint& orientations);

  std::vector<Piece> pieces;
};

class QORSkinOperator : public QORGeoToTopOperator {
 public:
  QORSkinOperator(const QORGeoFactory_var& factory, const QORSurface_var& surface,
                  const QORBody_var& toComplete = nullptr, QORBodyFreezeMode mode = 1,
                  QORZRKJournalList* journal = nullptr)
      : QORGeoToTopOperator(factory, toComplete, mode, journal), surface(surface) {}

 protected:
  void perform() override;

 private:
  QORSurface_var surface;
};
