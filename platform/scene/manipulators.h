#pragma once
// What manipulators tell besides the notifications of the mouse.
#include "commands/dialogs/notifications.h"

#define QOR_MANIPULATION(N) QOR_INTERACTIVE(N, QORInteractiveNotification)
QOR_MANIPULATION(QORBeginManipulate)  // the drag begins
QOR_MANIPULATION(QORManipulate)       // one step of it
QOR_MANIPULATION(QOREndManipulate)
QOR_MANIPULATION(QORBeginPreDrop)  // something dragged from elsewhere comes over the manipulator
QOR_MANIPULATION(QORPreDrop)       // moves over it
QOR_MANIPULATION(QOREndPreDrop)    // leaves it
QOR_MANIPULATION(QORDrop)          // falls on it
#undef QOR_MANIPULATION
