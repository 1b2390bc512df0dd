#include "TagCore/space/QOR3DTextRep.h"

#include "scene/render/QORRender.h"

QOR_REGISTER(QOR3DTextRep, Implementation, "Marker")

QOR3DTextRep::QOR3DTextRep(const QORMathPointf& at, const char* text, int anchor) : at(at) {
  SetBoundingElement(QOR3DBoundingSphere::Infinite());
  Make(text, anchor);
}

void QOR3DTextRep::Make(const QORUnicodeString& text, int anchor) {
  drawn = qor::Take(new QOR3DAnnotationTextGP(at, text, anchor, 0, 0));
  Touch();
  for (QORRep* parent : GetParents()) parent->ComputeBoundingElement(1);
}

void QOR3DTextRep::Modify(const QORMathPointf& to, const char* text) {
  at = to;
  Make(text ? text : drawn->GetText(), drawn->GetAnchor());
}

void QOR3DTextRep::DrawShading(QORRender& render, int) {
  if (render.IsDrawable(std::as_const(*this).GetGraphicAttributeSet(), GetBoundingElement())) drawn->Draw(render);
}
