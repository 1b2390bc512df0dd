#pragma once
// The elements that one drag moves when whole bodies are moved, with all that goes along or stands in the way. There is
// one such group, that of the compass. It asks every element in turn to take each step of the drag; what a step does to
// all of them together is done when the last one takes it.
#include "PartDesk/moving/BagForMove3D.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"
#include "system/lists.h"

class QORMathTransformation;

class MoveGroup {
 public:
  using Objects = QORListValQORBaseUnknown_var;

  static MoveGroup& Get();

  void Join(QORBaseUnknown* element);
  bool TakeStep();  // by one element; answers true to the last one, and the next step begins
  void Collect();   // what goes along, what is fixed, what hangs on it from outside
  void Clear();

  void Display();
  void Move(const QORMathTransformation& motion);

  // The sketches that lie in planes which the motion does not keep.
  Objects SketchesLeftBy(const QORMathTransformation& motion) const;

  const Objects& Elements() const { return elements; }

  const Objects& Displayed() const { return displayed; }

  const Objects& Fixed() const { return fixed; }

  bool HasMoving() const { return moved.Size(); }  // an operation between bodies has no place of its own

  const Objects& ExternalChildren() const { return externalChildren; }

  BagForMove3D_var bag;

 private:
  void CollectFrom(const QORBaseUnknown_var& element);

  Objects elements, displayed, moved, fixed, externalChildren;
  Objects sketches[3];  // by the plane that they lie in
  int taken = 0;        // how many elements have taken the present step
};

bool AreBodiesMoved();  // else single elements are

// From the top of what the editor shows, also when the part is edited inside a product.
QORPathElement_var PathInEditor(const QORBaseUnknown_var& element);
