#pragma once
// Trace channels of the interactive side of parts. A line is composed only while its channel is on:
//   visuTrace("QORMMVisu::BuildRep ", feature);
#include <sstream>

#include "PartKernel/traces/TraceLines.h"
#include "system/traces.h"

class MMUITrace : public QORTrace {
 public:
  explicit MMUITrace(const char* name) : QORTrace(name, "RidadudovaZavuzazUI trace", 0, "STDERR", 1024) {}

  void DumpNow(std::ostringstream& message);  // as one line; the message is empty afterwards

  template <class... Piece>  // texts, numbers, features
  void operator()(const Piece&... pieces) {
    if (!IsActive()) return;
    std::ostringstream message;
    message << TraceLines::Compose(pieces...).ConvertToChar();
    DumpNow(message);
  }
};

inline MMUITrace uiTrace("MMUI");  // commands on features, paths, icons
inline MMUITrace updateTrace("MMUIUpdate");
inline MMUITrace activateTrace("MMUIActivate");
inline MMUITrace reorderTrace("MMUIReorder");
inline MMUITrace graphTrace("MMUIGraph");  // the specification tree
inline MMUITrace visuTrace("MMUIvisu");
inline MMUITrace eventTrace("MMUIevent");
inline MMUITrace partSelectTrace("MechModUI");
inline MMUITrace dragTrace("MMUICCP");
inline MMUITrace dropTrace("MMUIdrop");
inline MMUITrace countTrace("MMUIcount");
inline MMUITrace propertyTrace("MMUIproperty");
inline MMUITrace documentTrace("MMUIdoc");
inline MMUITrace timerTrace("MMUItimer");
inline MMUITrace workshopTrace("MMUIworkshop");
inline MMUITrace commandTrace("MMUIcommand");
