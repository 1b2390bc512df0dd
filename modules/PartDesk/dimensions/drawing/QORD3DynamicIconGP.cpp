#include "PartDesk/dimensions/drawing/QORD3DynamicIconGP.h"

#include "PartDesk/dimensions/providing/QORDimIconConstraint.h"

QOR_REGISTER(QORD3DynamicIconGP, Implementation, "RidadudovaZavuzazUI")

QORD3DynamicIconGP::QORD3DynamicIconGP(const QORMathPointf& point, const QORPixelImage* image, int dx, int dy)
    : point(point), image(image), alternate(image), dx(dx), dy(dy) {}

QORD3DynamicIconGP::QORD3DynamicIconGP(QORDimIconConstraint* entry, const QORPixelImage* image)
    : image(image), alternate(image), hidden(entry->IsCollapsed()), entry(entry) {
  QORMathPoint place;
  int offset[2] = {};
  entry->GetIconPosition(place, offset);
  point = QORMathPointf(place);
  dx = offset[0];
  dy = offset[1];
}

QORD3DynamicIconGP::~QORD3DynamicIconGP() {
  if (entry) entry->Release();
}

void QORD3DynamicIconGP::ImmediateDraw(QORRender& render, const QORViewpoint&) {
  const QORPixelImage* shown = render.IsHighlighting() ? alternate : image;
  if (!hidden && shown) render.DrawImage(point, *shown, float(dx), float(dy));
}
