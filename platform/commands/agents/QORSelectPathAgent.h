#pragma once
// Takes picked objects and also the geometry behind picked faces, edges and vertices.
#include "commands/agents/QORPathElementAgent.h"

class QORSelectPathAgent : public QORPathElementAgent {
  QOR_CLASS(QORSelectPathAgent, QORPathElementAgent)
  using QORPathElementAgent::QORPathElementAgent;
  QORBaseUnknown_var DecodeValue();  // the value as the type it was taken for; empty when there is none

  // The geometry of a picked face, edge or vertex, empty for all else; entered at load by the library of displays.
  using GeometryReader = QORBaseUnknown_var (*)(QORBaseUnknown* picked);
  static void SetGeometryReader(GeometryReader);

 protected:
  QORBaseUnknown_var Answer(QORBaseUnknown* object, const char* type) const override;
};
