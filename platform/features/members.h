#pragma once
// The members of a container by name, without a look at all of them.
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

QORListValQORISpecObject_var FindMembers(const QORIContainer_var& container, const QORUnicodeString& name);  // as made
