#pragma once
// A shape that is dragged to another face has its rims there. Who knows its sketch leads those over who picked them.
#include <functional>

#include "features/QORISpecObject.h"

// Once all that was named by the former sketch and its shape is named by the copies.
using LeadRims = std::function<void(const QORISpecObject_var& sketch, const QORISpecObject_var& copy)>;
LeadRims& GetLeadRims();

// The copy of a shape may lie the other way round: what stands on the original turns over before it is led to the copy.
using TurnUsers = std::function<void(const QORISpecObject_var& shape, const QORISpecObject_var& copy)>;
TurnUsers& GetTurnUsers();
