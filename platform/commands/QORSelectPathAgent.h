#pragma once
// Takes picked objects and also the geometry behind picked faces, edges and vertices.
#include "commands/QORPathElementAgent.h"

class QORSelectPathAgent : public QORPathElementAgent {
  QOR_CLASS(QORSelectPathAgent, QORPathElementAgent)
  using QORPathElementAgent::QORPathElementAgent;
  QORBaseUnknown_var DecodeValue();  // the value as the type it was taken for; empty when there is none

 protected:
  QORBaseUnknown_var Answer(QORBaseUnknown* object, const char* type) const override;
};
