#pragma once
// A text that faces the viewer and keeps its size on the screen. The anchor tells which place of the text lies on the
// point, see QORRender::DrawText.
#include "scene/QORGraphicPrimitive.h"
#include "system/text.h"

class QOR3DAnnotationTextGP : public QORGraphicPrimitive {
  QOR_CLASS(QOR3DAnnotationTextGP, QORGraphicPrimitive)
  static constexpr bool CreatedByName = false;

  // The size has no effect: letters are 9 pixels wide and 12 high.
  QOR3DAnnotationTextGP(const QORMathPointf& at, const QORUnicodeString& text, int anchor = 0, float = 0,
                        int framed = 0)
      : at(at), text(text), anchor(anchor), framed(framed) {}

  const char* GetText() const { return text; }

  const QORMathPointf& GetPosition() const { return at; }

  int GetAnchor() const { return anchor; }

  int IsFramed() const { return framed; }

  Kind GetKind() const override { return Kind::Text; }

  void ImmediateDraw(QORRender& render, const QORViewpoint&) override {
    render.DrawText(at, text.Characters(), anchor, framed);
  }

  QORMathBox GetBox() const override;

 private:
  QORMathPointf at;
  QORUnicodeString text;
  int anchor, framed;
};
