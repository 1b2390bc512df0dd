#pragma once
// What the shared commands tell developers: channels that are off until somebody switches them on, and a timer.
#include <sstream>

#include "system/component.h"
#include "system/traces.h"

inline QORTrace mcoCommandTrace("McoCommand", "MechanicalComands", 0, "STDERR", 1024);  // services and commands
inline QORTrace mecComTrace("MecCom", "MechanicalComands", 0, "STDERR", 1024);          // paths and relations
inline QORTrace mcoPerfoTrace("McoPerfo", "MechanicalComands", 0, "STDERR", 1024);      // timers

// Ends the line, writes it when the channel is on, and empties the stream.
inline void QORMcoFlushTrace(QORTrace& channel, std::ostringstream& text) {
  text << '\n';
  channel.Put(text.str().c_str());
  text.str("");
}

// One line of several pieces, which are put together only when the channel is on.
template <class... Piece>
void QORMcoTraceLine(QORTrace& channel, const Piece&... pieces) {
  if (!channel.IsActive()) return;
  std::ostringstream text;
  (text << ... << pieces);
  QORMcoFlushTrace(channel, text);
}

// The name that the user knows, as traces show it; empty for an object without one.
std::string QORMcoNameOf(const QORBaseUnknown_var& object);
