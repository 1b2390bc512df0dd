#pragma once
// The surroundings of an object of a part, and what the current editor works on. Made on the stack where it is needed.
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"

QOR_DECLARE(QORDocument)
class QORFrmEditor;

class QORMMUIServices {
 public:
  explicit QORMMUIServices(QORBaseUnknown* object);

  operator QORISpecObject*() const { return feature; }

  QORISpecObject* operator->() const { return feature; }

  // Empty where there is none.
  QORDocument_var Document() const;
  QORIPrtContainer_var Container() const;
  QORIPrtPart_var Part() const;
  QORISpecObject_var CurrentFeature() const;
  QORIBasicTool_var CurrentTool() const;  // else the nearest body or set above this object
  QORIBasicTool_var MainTool() const;

  // The nearest object above this one that answers the interface; in the second form as the display shows them.
  QORBaseUnknown_var Father(const GUID& interfaceId) const;
  QORBaseUnknown_var VisuFather(const GUID& interfaceId) const;
  // The child of this object that holds the current feature of the part, or is it.
  QORISpecObject_var SonAndParentOfCurrent() const;

  // A path through the part of this object, which may stand in a product: as it is worked in, else as it is selected.
  QORPathElement Place() const;

  // These ask the current editor. Objects are borrowed, null without an editor.
  static QORFrmEditor* Editor();
  static QORPathElement ActivePath();
  static QORBaseUnknown* ActiveObject();
  static QORPathElement UIActivePath();
  static QORBaseUnknown* UIActiveObject();
  static QORMathTransformation UIActivePlace();  // where viewers show it: a part may be edited inside a product
  static void EmptySO();

  // A new path from the UI-active object down to this one, then the object given.
  QORPathElement* MakePathElement(QORBaseUnknown* object) const;
  static void PutIntoCSO(QORBaseUnknown* object);

 private:
  QORISpecObject_var feature;
};
