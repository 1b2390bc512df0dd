#pragma once
// From an element to the faces, edges and vertices that it produced, as selections or as cells.
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfGeometryAccess.h"

class QORBrpObject;
using QORListPtrQORBrpObject = QORListPtr<QORBrpObject*>;
using QORListPtrQORBrpScope = QORListPtr<QORBrpScope*>;

class QORMfGeomElemGeometryAccess : public qor::Answers<QORMfGeometricalElement, QORIMfGeometryAccess> {
  QOR_CLASS(QORMfGeomElemGeometryAccess, QORMfGeometricalElement)
  using Element = QORIGeometricalElement_var;
  using Objects = QORListValQORBaseUnknown_var;

  // The keyword names a kind of face, such as "Top", the references what it was made from. The viewer is a later
  // element: the faces are looked for in its result.
  int GetBReps(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
               const QORBaseUnknown_var& reference2, const Element& viewer, Objects& found) override;
  int GetBReps(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
               const QORBaseUnknown_var& reference2, Objects& found) override;
  int GetBReps(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1, const Element& viewer,
               Objects& found) override;
  int GetBReps(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1, Objects& found) override;
  int GetBReps(const QORUnicodeString& keyword, const Element& viewer, Objects& found) override;
  int GetBReps(const QORUnicodeString& keyword, Objects& found) override;
  int GetBReps(const Element& viewer, Objects& found) override;
  int GetBReps(Objects& found) override;

  int GetCells(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
               const QORBaseUnknown_var& reference2, const Element& viewer, Objects& found) override;
  int GetCells(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
               const QORBaseUnknown_var& reference2, Objects& found) override;
  int GetCells(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1, const Element& viewer,
               Objects& found) override;
  int GetCells(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1, Objects& found) override;
  int GetCells(const QORUnicodeString& keyword, const Element& viewer, Objects& found) override;
  int GetCells(const QORUnicodeString& keyword, Objects& found) override;
  int GetCells(const Element& viewer, Objects& found) override;
  int GetCells(Objects& found) override;

  // One scope for all nodes, or one for each; answers the number of nodes.
  int GetNodes(const Element& viewer, QORListPtrQORBrpScope& scopes, QORListPtrQORBrpObject& nodes);
};
