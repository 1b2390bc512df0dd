#pragma once
// A text in space that faces the viewer. Nobody knows how much room it takes, so it is drawn wherever one looks.
#include <memory>

#include "features/QORISpecObject.h"
#include "scene/QOR3DAnnotationTextGP.h"
#include "scene/QOR3DRep.h"

class QOR3DTextRep : public QOR3DRep {
  QOR_CLASS(QOR3DTextRep, QOR3DRep)
  static constexpr bool CreatedByName = false;

  QOR3DTextRep(const QORMathPointf& at, const char* text, int anchor);  // see QOR3DAnnotationTextGP

  void Modify(const QORMathPointf& to, const char* text);  // null: the text stays

  QORMathPointf GetPosition() const { return at; }

  const char* GetText() const { return drawn->GetText(); }

  void DrawShading(QORRender& render, int = 0) override;

 private:
  void Make(const QORUnicodeString& text, int anchor);

  QORMathPointf at;
  qor::Var<QOR3DAnnotationTextGP> drawn;
};
