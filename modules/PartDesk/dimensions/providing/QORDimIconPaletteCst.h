#pragma once
// Gathers the icons of all constraints on one element, in rows of cells of 16 pixels. The palette keeps its distance
// from the element when that moves, and stands on what people see of it.
#include "NumKit/QORMathTransformation.h"
#include "PartDesk/interfaces/QORIMMUIRestore.h"
#include "PartFacets/interfaces/QORIDimIconPlug.h"
#include "features/QORISpecObject.h"

class QORDimIconConstraint;
class QORNotification;

class QORDimIconPaletteCst : public qor::Answers<qor::Object, QORIDimIconPlug, QORIMMUIRestore> {
  QOR_CLASS(QORDimIconPaletteCst, QORBaseUnknown)
  static constexpr int Rows = 4, Columns = 5, CellSize = 16;

  QORDimIconPaletteCst();

  bool IsCollapsed() override { return collapsed; }

  void SetCollapsed(bool newCollapsed) override;
  int GetGrid(int& rows, int& columns, int& height, int& width) override;
  void GetPosition(QORMathPoint& point) override;
  void MoveTo(const QORMathPoint& point) override;  // nothing moves when no part of the element is seen there
  void GetIconPosition(QORDimIconConstraint* entry, QORMathPoint& point, int* pixelOffset) override;
  QORDimIconConstraint* AddIcon(const QORBaseUnknown_var& object) override;

  int Restore() override;  // after an undo that moved it

  void Free(QORDimIconConstraint& entry);  // its cell

 private:
  void ReadElement();
  void ReadPlace();
  void WritePlace() const;
  void FindPosition();
  void Refresh();
  void OnDeletion(const char*, void*, QORNotification*, void*, long);

  QORBaseUnknown_var element;
  QORMathPoint position;
  QORMathVector offset;         // from the element, in its own frame
  QORMathTransformation place;  // of the element
  bool collapsed = false, offsetRead = false, placed = false;
  QORDimIconConstraint* grid[Rows][Columns] = {};  // they release themselves
};
