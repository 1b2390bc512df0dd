#pragma once
// What the shared commands tell developers: channels that are off until somebody switches them on, and a timer.
#include <sstream>

#include "system/traces.h"

inline QORTrace mcoCommandTrace("McoCommand", "MechanicalComands", 0, "STDERR", 1024);  // services and commands
inline QORTrace mecComTrace("MecCom", "MechanicalComands", 0, "STDERR", 1024);          // paths and relations
inline QORTrace mcoPerfoTrace("McoPerfo", "MechanicalComands", 0, "STDERR", 1024);      // timers

// Ends the line, writes it when the channel is on, and empties the stream.
void QORMcoFlushTrace(QORTrace& channel, std::ostringstream& text);
