#pragma once
// Commands that work on what is selected ask for what they miss: the prompt tells what to select, and with that the
// command starts again. It is not selected afterwards, so the next start asks anew.
#include <functional>

#include "system/text.h"

class QORPathElement;

namespace qor {
// Whether the command can use it. Who clicks something else may be told why that is passed over.
using Suiting = std::function<bool(QORPathElement&, bool isClicked)>;

// For the command that ends now, as its header starts it. What is selected answers the interface, if one is named. Of
// several inputs, those that are selected already count. Whatever does not suit is passed over, also where it was
// selected beforehand.
void RequestSelection(const char* header, const QORUnicodeString& prompt, const char* interfaceName = nullptr,
                      int count = 1, Suiting suits = nullptr);
}  // namespace qor
