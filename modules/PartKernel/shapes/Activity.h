#pragma once
// What people switch a feature on and off by: its parameter "Activity", one of its components. A feature without the
// parameter is active.
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParm.h"

QORICkeParm_var FindActivity(const QORISpecObject_var& feature);
// The one there is, else a new one with this value; empty where no parameters can be made.
QORICkeParm_var NeedActivity(const QORISpecObject_var& feature, QORCke::Boolean start = QORCke::True);

// What comes of switching it off. It makes nothing any more, so nothing is wrong with it either.
void ApplyInactivation(const QORISpecObject_var& feature);

// For members of a chain whose neighbours changed. The main body always has what it starts with: a shape that comes
// first is activated, and nobody can switch it off there. The others follow their parameter.
void AdaptActivity(const QORISpecObject_var& member);

// Why nobody can switch the feature: a formula does. Empty when people can.
std::string WhyNotSwitched(const QORISpecObject_var& feature);

bool IsOn(const QORICkeParm_var& activity);
// For the feature that was asked to switch itself.
void PutActivity(const QORICkeParm_var& activity, QORCke::Boolean on);
void NotifyActivity(QORBaseUnknown* feature, int active);  // tells display and tree
