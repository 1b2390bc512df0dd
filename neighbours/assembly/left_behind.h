#pragma once
// Who cuts something is only told what it lost when he has pasted it, and all that he cut with it.
#include <functional>

#include "products/model.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

namespace neighbours {
// What loses the other end when such a way is broken: parts that are drawn on the component, or what it was drawn on.
QORListValQORBaseUnknown_var ListBehind(products::Feature& way);

QORUnicodeString ListNames(const QORListValQORBaseUnknown_var& objects);

// Asks for what stayed behind once the turn is over: until then the copy may go again, or what it lost come after it.
void TellLost(const QORBaseUnknown_var& copy, std::function<QORListValQORBaseUnknown_var()> listLost);
}  // namespace neighbours
