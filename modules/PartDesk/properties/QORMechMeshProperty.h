#pragma once
// How the faces of an element or a body look. A colour or opacity that nobody chose for the object itself is that of
// its father in the picture. What was chosen is read from the object each time, so undo and redo need no help.
#include "features/notices/graphic_properties.h"

class QORMechMeshProperty : public QORExtIMeshGraphicProperties {
 public:
  QORMechMeshProperty();

  int GetColor(int& red, int& green, int& blue) override;
  int GetOpacity() override;

 protected:
  virtual int GetFatherColor(int& red, int& green, int& blue) = 0;
  virtual int GetFatherOpacity() = 0;

  virtual bool HasOwnColor() { return Get(qor::Look::HasColor); }

  virtual bool HasOwnOpacity() { return Get(qor::Look::HasOpacity); }
};
