#pragma once
// What a deletion takes beyond the features that a user names, and who misses it.
#include "system/component.h"
#include "system/lists.h"

// The features, and what lies in them when they are bodies or sets.
QORListValQORBaseUnknown_var QORMcoWithContent(const QORListValQORBaseUnknown_var& features);

// The same with what cannot stay without them, such as the operation that took in a body.
QORListValQORBaseUnknown_var QORMcoListGoing(const QORListValQORBaseUnknown_var& features);

// Whether a deletion takes all of them: a sketch, say, stays as long as its shape does.
bool QORMcoCanAllGo(const QORListValQORBaseUnknown_var& features);

// Who is made from something that goes with the features, and is none of those named: at the first level, and over all.
QORListValQORBaseUnknown_var QORMcoListUsers(const QORListValQORBaseUnknown_var& features,
                                             const QORListValQORBaseUnknown_var& named);
QORListValQORBaseUnknown_var QORMcoListBereft(const QORListValQORBaseUnknown_var& features,
                                              const QORListValQORBaseUnknown_var& named);

// Who stays with the last value of a formula, which is switched off as it reads something that goes.
QORListValQORBaseUnknown_var QORMcoListComputed(const QORListValQORBaseUnknown_var& features);

// Constraints that hold something that goes, in the assemblies that show its part.
QORListValQORBaseUnknown_var QORMcoListHolding(const QORListValQORBaseUnknown_var& features);
