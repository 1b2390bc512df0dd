#pragma once
// A text at a point of the model: a symbol on the point, and the text beside it.
#include "TagCore/space/QOR3DTextRep.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DPointRep.h"

class QORMarker3DTextRep : public QOR3DBagRep {
  QOR_CLASS(QORMarker3DTextRep, QOR3DBagRep)
  static constexpr bool CreatedByName = false;

  static constexpr unsigned Color = 246;  // of texts that users write, by its number in the table

  QORMarker3DTextRep(const QORUnicodeString& text, const QORMathPointf& anchor, unsigned color);
  QORMarker3DTextRep(const QORMarker3DTextRep& other);
  QORMarker3DTextRep& operator=(const QORMarker3DTextRep& other);

  void Modify(const QORUnicodeString& text, const QORMathPointf& anchor);

  void Modify(const QORMathPointf& anchor) { Modify(text, anchor); }

  virtual void SetColor(unsigned given);  // of the text alone

  const QORUnicodeString& GetText() const { return text; }

  const QORMathPointf& GetAnchor() const { return anchor; }

 private:
  QORUnicodeString text;
  QORMathPointf anchor;
  unsigned color;
  qor::Var<QOR3DPointRep> point;
  qor::Var<QOR3DTextRep> label;
};
