#pragma once
// Names of attributes as numbers, the same for the life of the process.
#include "system/text.h"

namespace features {
using Name = int;

// Links that are no attributes stand in slots of their own, without a declaration.
enum : Name {
  Itself = 0,          // in a link: to the feature, not to an attribute of it
  Reference = 1,       // the feature that this one was made from (a start-up stands in the record)
  SessionInputs = 2,   // inputs added for the session; never saved
  ExternalInputs = 3,  // inputs added for good; links hold the stamp last seen
  FirstAttribute = 4,
};

Name NameOf(const QORUnicodeString& text);
const QORUnicodeString& TextOf(Name);
}  // namespace features
