#pragma once
// A small modeler for tests: parameters, shape features in bodies, bodies that consume bodies. It writes down what is
// built.
#include <memory>
#include <string>
#include <vector>

#include "features/QORIDescendants.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/startups.h"

namespace shapes {
extern std::vector<std::string> built;  // names, in order
std::string Built();                    // as one text, and starts a new list

QORISpecAttrKey* Key(const char* attribute);  // of the catalog "TestShapes"

inline QORISpecAttrAccess_var At(const QORISpecObject_var& feature) { return feature; }

class Part {  // a document with one container of features
 public:
  Part();
  ~Part();
  QORISpecObject_var Make(const char* startUp, const char* name = "");
  QORISpecObject_var MakeParameter(double value, const char* name = "");
  // A shape feature at the end of the body's chain, computed from a length.
  QORISpecObject_var AddShape(const QORISpecObject_var& body, const char* name, const QORISpecObject_var& length);
  QORISpecObject_var AddBody(const char* name);

  QORDocument* document;
  QORIContainer_var container;
  QORISpecObject_var root;
};

void SetValue(const QORISpecObject_var& parameter, double value);
void SetActive(const QORISpecObject_var& shape, bool active);
QORISpecObject_var Get(const QORISpecObject_var& feature, const char* attribute, int position = 0);
void Set(const QORISpecObject_var& feature, const char* attribute, const QORISpecObject_var& value, int position = 0);
QORISpecObject_var ShapeBefore(const QORISpecObject_var& shape);  // whose result it takes
void Refer(const QORISpecObject_var& feature, const char* attribute, const QORISpecObject_var& other,
           const char* otherAttribute);
}  // namespace shapes
