#pragma once
// What tests of the part modeler start from.
#include <string>

#include "features/QORDocument.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"
#include "features/startups.h"
#include "system/errors.h"

// An open document with one container that knows the mechanical features.
class Model {
 public:
  Model();
  ~Model();
  QORISpecObject_var Make(const char* type, const char* name = "");
  // A feature that depends on others and writes down that it is built. Called "Broken" it fails; people don't see
  // those whose names begin with "Inner".
  QORISpecObject_var MakeStep(const char* name, const QORListValQORISpecObject_var& inputs = {});

  QORDocument* document;
  QORIContainer_var container;
};
std::string Built();  // names in the order of building, and starts anew

inline QORISpecAttrAccess_var At(const QORISpecObject_var& feature) { return feature; }
inline void Append(const QORISpecObject_var& father, const QORISpecObject_var& child) {
  QORIDescendants_var(father)->AppendChild(child);
}
std::string Names(const QORListValQORISpecObject_var& features);
std::string Children(const QORISpecObject_var& father);
