#pragma once
// The trace channels of this library.
#include "system/traces.h"

namespace qor {
QORTrace& DialogTrace();           // what the commands do
QORTrace& ProposalTrace();         // what constraints are proposed
QORTrace& SelectionAgentTrace();   // how picks are decoded
QORTrace& SelectionObjectTrace();  // the paths that come of them
QORTrace& TypeFilterTrace();       // the types that a pick is compared with
QORTrace& ContextTrace();          // parts edited as copies in several assemblies
}  // namespace qor
