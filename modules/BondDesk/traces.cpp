#include "BondDesk/traces.h"

#define QOR_CHANNEL(FUNCTION, NAME, DESCRIPTION)                 \
  QORTrace& qor::FUNCTION() {                                    \
    static QORTrace trace(NAME, DESCRIPTION, 0, "STDERR", 1024); \
    return trace;                                                \
  }
QOR_CHANNEL(DialogTrace, "CST_UI", "Constraint dialog")
QOR_CHANNEL(ProposalTrace, "CST_UI_OBJ", "Constraint Command object traces")
QOR_CHANNEL(SelectionAgentTrace, "MecModUI_ACQ", "Mechanical dialog agents")
QOR_CHANNEL(SelectionObjectTrace, "MecModUI_OBJ", "Mechanical dialog objects")
QOR_CHANNEL(TypeFilterTrace, "DlgClassFilter", "Mechanical dialog agents")
QOR_CHANNEL(ContextTrace, "EditCtxCopy", "Force edit contextual copy")
