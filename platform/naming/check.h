#pragma once
// Whether a scope names its body well.
#include <string>

class QORBrpScope;

namespace qor::naming {
// Each face, border and wire edge has one node, each node one cell, and every other cell lies between two nodes or
// more. Answers what is wrong, else an empty text. A scope without body has nothing to check, nor one whose only node
// stands for the whole body.
std::string FaultOf(const QORBrpScope& scope);

void Tell(const std::string& line);  // in the trace of reports
}  // namespace qor::naming
