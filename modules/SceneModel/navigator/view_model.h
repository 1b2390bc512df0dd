#pragma once
// What windows on a product show besides it: the objects that were added to the view, such as markers. It is a feature,
// one for each document, so that these can link to it.
#include "features/documents/QORDocument.h"
#include "system/component.h"

namespace navigator {
QORBaseUnknown_var FindViewModel(const QORDocument_var& document);  // empty as long as nobody needed it
QORBaseUnknown_var MakeViewModel(const QORDocument_var& document);
void Redraw(const QORBaseUnknown_var& viewModel);
}  // namespace navigator
