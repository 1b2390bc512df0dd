#pragma once
// Takes picked objects and also gives the geometry behind picked topology.
#include "commands/QORPathElementAgent.h"

class QORSelectPathAgent : public QORPathElementAgent {
  QOR_CLASS(QORSelectPathAgent, QORPathElementAgent)
  using QORPathElementAgent::QORPathElementAgent;
  QORBaseUnknown_var DecodeValue();  // the value as the agent's element type, through the geometry of a face, edge …
};
