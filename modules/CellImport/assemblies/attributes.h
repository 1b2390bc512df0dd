#pragma once
// What foreign files tell of a part beside its shape.
#include "products/QORIProduct.h"
#include "system/text.h"

// Two texts: what it is in its robot cell, and from which file it came. Other types of files leave none. All instances
// share them.
void MarkRobotCell(const QORIProduct_var& product, const char* type, const char* path);

// From the file beside the shape that ends in ".cmis". What means the part number, or another text that every product
// has, goes there.
void ImportAttributes(const QORIProduct_var& product, const char* path, const QORUnicodeString& suffix);
