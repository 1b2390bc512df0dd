#pragma once

// The event window lets the loop of an interactive application serve the sockets, in place of xcoloop. It is hidden,
// unless traces are on: then it shows two buttons for developers, and takes the trace lines.

namespace qor::xco {
// Makes it, once. The parent is a QORDialog; anything else means the main window. Without a loop it stays unmade.
int zco_win_init(const void* parent);
bool HasEventWindow();

bool AttachSocket(int socket);
void DetachSocket(int socket);
}  // namespace qor::xco
