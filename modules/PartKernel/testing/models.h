#pragma once
// What tests of the part modeler start from.
#include <string>

#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"
#include "geometry/QORBody.h"
#include "geometry/QORGeoFactory.h"
#include "system/testing/errors.h"

class QORBrpGraph;

// An open document with one container that knows the mechanical features.
class Model {
 public:
  explicit Model(const char* containerType = "TestFeatures", const char* supertype = "QORFeatCont");
  ~Model();
  QORISpecObject_var Make(const char* type, const char* name = "");
  // A feature that depends on others and writes down that it is built. Called "Broken" it fails; people don't see
  // those whose names begin with "Inner".
  QORISpecObject_var MakeStep(const char* name, const QORListValQORISpecObject_var& inputs = {});

  QORDocument* document;
  QORIContainer_var container;

 protected:
  explicit Model(const QORIContainer_var& container);
};

// An open document of a part as the system makes it, still without the part.
class PartModel : public Model {
 public:
  PartModel();
  QORGeoFactory_var Geometry() const;
  QORBrpGraph* Graph() const;
  QORISpecObject_var MakeDatum(const QORBody_var& body, const char* name = "");

  // An explicit element of the part: a "Point", "Line" or "Plane".
  QORISpecObject_var MakeElement(const char* type, const QORBaseUnknown_var& geometry, const char* name = "");
  QORISpecObject_var SelectRoundFace(const QORBody_var& solid);  // as people do, for a constraint

  QORISpecObject_var MakePart(const char* file = "Part");  // as new documents have it, named after their file
  void Load(const char* file);
  void SaveAndLoad();  // all features are other objects then
  QORISpecObject_var Find(const char* name) const;
};

std::string Built();                                 // names in the order of building, and starts anew
void BeginBuild(const QORISpecObject_var& feature);  // for types of features that tests make: writes the name down

inline QORISpecAttrAccess_var At(const QORISpecObject_var& feature) { return feature; }

inline void Append(const QORISpecObject_var& father, const QORISpecObject_var& child) {
  QORIDescendants_var(father)->AppendChild(child);
}

std::string Names(const QORListValQORISpecObject_var& features);
std::string Children(const QORISpecObject_var& father);
