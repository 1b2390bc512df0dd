#include "TagCore/space/QOR3DTextRep.h"

#include <algorithm>

#include "scene/QOR3DViewpoint.h"
#include "scene/render/QORRender.h"
#include "scene/render/font.h"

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

// Beside the symbol on the point, and so far before the surface below it that this hides none of so many letters: a
// steep one comes nearer by twice their width.
static QORMathPointf PlaceOfLetters(const QORMathPointf& at, std::size_t count, const QORRender& render) {
  constexpr float symbol = 7, letter = qor::LetterWidth;  // pixels
  const QOR3DViewpoint* view = render.Get3DViewpoint();
  if (!view) return at;
  bool parallel = view->GetProjectionType() == QOR3DViewpoint::Parallel;
  QORMathVectorf toEye = parallel ? -QORMathVectorf(view->GetSight()) : view->GetOrigin() - at;
  const float distance = toEye.Norm(), pixel = render.GetPixelFromModelRatio(at);
  toEye.Normalize();
  float nearer = 2 * letter * float(count) * pixel;
  if (!parallel) nearer = std::min(nearer, distance / 2);  // not behind the eye
  return at + symbol * pixel * (view->GetSight() ^ view->GetUpDirection()) + nearer * toEye;
}

void QOR3DTextRep::DrawShading(QORRender& render, int) {
  if (!render.IsDrawable(std::as_const(*this).GetGraphicAttributeSet(), GetBoundingElement())) return;
  // Letters go with their point: they do not come out of a wall that hides it.
  QORRender::Sight sight = render.SightOf(at);
  if (sight == QORRender::Sight::Hidden && !render.IsHighlighting()) return;
  std::u16string letters = QORUnicodeString(drawn->GetText()).Characters();
  std::size_t before = sight == QORRender::Sight::Seen ? letters.size() : 0;
  render.DrawText(PlaceOfLetters(at, before, render), letters, drawn->GetAnchor(), drawn->IsFramed());
}
