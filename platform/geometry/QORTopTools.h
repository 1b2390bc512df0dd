#pragma once
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"

class QORTopTools {
 public:
  static QORListValQOREdge_var GetAllEdges(const QORFace_var& face);
  static QORListValQORFace_var GetBnddFacesOnShell(const QOREdge_var& edge, const QORDomain_var& shell);
};
