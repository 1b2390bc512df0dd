#pragma once
// From an element to the faces, edges and vertices that it produced, as selections or as cells.
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfGeometryAccess.h"

class QORBrpObject;
using QORListPtrQORBrpObject = QORListPtr<QORBrpObject*>;
using QORListPtrQORBrpScope = QORListPtr<QORBrpScope*>;

class QORMfGeomElemGeometryAccess : public qor::Answers<QORMfGeometricalElement, QORIMfGeometryAccess> {
  QOR_CLASS(QORMfGeomElemGeometryAccess, QORMfGeometricalElement)
  using Keyword = QORUnicodeString;
  using Object = QORBaseUnknown_var;
  using Element = QORIGeometricalElement_var;
  using Objects = QORListValQORBaseUnknown_var;

  // All of them, or with a keyword those of one kind, such as "Top", made from the references. The viewer is a later
  // element, in whose result they are looked for.
  int GetBReps(const Element& viewer, Objects& found) override;
  int GetBReps(const Keyword& keyword, const Object& reference1, const Object& reference2, const Element& viewer,
               Objects& found) override;
  int GetCells(const Element& viewer, Objects& found) override;
  int GetCells(const Keyword& keyword, const Object& reference1, const Object& reference2, const Element& viewer,
               Objects& found) override;

  // One scope for all nodes, or one for each; answers the number of nodes.
  int GetNodes(const Element& viewer, QORListPtrQORBrpScope& scopes, QORListPtrQORBrpObject& nodes);

  // What is not given is empty.
  int GetBReps(Objects& found) override { return GetBReps(Element(), found); }

  int GetBReps(const Keyword& keyword, Objects& found) override { return GetBReps(keyword, {}, {}, {}, found); }

  int GetBReps(const Keyword& keyword, const Element& viewer, Objects& found) override {
    return GetBReps(keyword, {}, {}, viewer, found);
  }

  int GetBReps(const Keyword& keyword, const Object& reference, Objects& found) override {
    return GetBReps(keyword, reference, {}, {}, found);
  }

  int GetBReps(const Keyword& keyword, const Object& reference, const Element& viewer, Objects& found) override {
    return GetBReps(keyword, reference, {}, viewer, found);
  }

  int GetBReps(const Keyword& keyword, const Object& reference1, const Object& reference2, Objects& found) override {
    return GetBReps(keyword, reference1, reference2, {}, found);
  }

  int GetCells(Objects& found) override { return GetCells(Element(), found); }

  int GetCells(const Keyword& keyword, Objects& found) override { return GetCells(keyword, {}, {}, {}, found); }

  int GetCells(const Keyword& keyword, const Element& viewer, Objects& found) override {
    return GetCells(keyword, {}, {}, viewer, found);
  }

  int GetCells(const Keyword& keyword, const Object& reference, Objects& found) override {
    return GetCells(keyword, reference, {}, {}, found);
  }

  int GetCells(const Keyword& keyword, const Object& reference, const Element& viewer, Objects& found) override {
    return GetCells(keyword, reference, {}, viewer, found);
  }

  int GetCells(const Keyword& keyword, const Object& reference1, const Object& reference2, Objects& found) override {
    return GetCells(keyword, reference1, reference2, {}, found);
  }
};
