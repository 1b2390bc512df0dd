#pragma once
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QORGeoFactory.h"

class QORTopBodyTools {
 public:
  // A new body on these very cells, all of one dimension. Orientations are 1 or -1; 0 leaves the choice to the layer,
  // which makes neighbours agree.
  static void BuildBody(const QORGeoFactory_var& factory, const QORListPtrQORCell& cells,
                        const QORRawCollint& orientations, QORBody_var& body, int freezeMode = 1,
                        const QORListValQORDomain_var* domains = nullptr);
  // The edges that are borders or free in the body (1), or the vertices (0).
  static QORListValQORCell_var GetDomainBoundingCells(const QORBody_var& body, int dimension,
                                                      const QORDomain_var& domain = nullptr);
};
