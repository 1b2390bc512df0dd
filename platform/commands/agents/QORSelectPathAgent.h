#pragma once
// Takes picked objects and also the geometry behind picked faces, edges and vertices. What stands beside a round face,
// such as its axis, is taken where nothing on the path fits.
#include "commands/agents/QORPathElementAgent.h"

class QORSelectPathAgent : public QORPathElementAgent {
  QOR_CLASS(QORSelectPathAgent, QORPathElementAgent)
  using QORPathElementAgent::QORPathElementAgent;
  // The value as the type it was taken for, in the frame of what is worked in; empty when there is none.
  QORBaseUnknown_var DecodeValue();

  // The geometry of a picked face, edge or vertex, empty for all else; entered at load by the library of displays.
  using GeometryReader = QORBaseUnknown_var (*)(QORBaseUnknown* picked);
  static void SetGeometryReader(GeometryReader);
  // What lies at the end of the path as the object worked in sees it; entered there too.
  using GeometryPlacer = QORBaseUnknown_var (*)(const QORBaseUnknown_var& geometry, const QORPathElement* path);
  static void SetGeometryPlacer(GeometryPlacer);

 protected:
  Match Find(QORPathElement*) const override;
  QORBaseUnknown_var Answer(QORBaseUnknown* object, const char* type) const override;
};
