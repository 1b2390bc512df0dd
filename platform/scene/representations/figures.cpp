// Representations that are one figure each.
#include "scene/QOR2DImagePixelRep.h"
#include "scene/QOR3DAxisRep.h"
#include "scene/QOR3DLineRep.h"
#include "scene/QOR3DPointRep.h"
#include "scene/render/QORRender.h"

QOR_REGISTER(QOR3DPointRep, Implementation, "Visualization")
QOR_REGISTER(QOR3DLineRep, Implementation, "Visualization")
QOR_REGISTER(QOR3DAxisRep, Implementation, "Visualization")
QOR_REGISTER(QOR2DImagePixelRep, Implementation, "Visualization")

static QORMathPoint Wide(const QORMathPointf& p) { return {p.x, p.y, p.z}; }

void QOR3DPointRep::Draw(QORRender& render) { render.DrawMarker(point, symbol); }

QORMathBox QOR3DPointRep::Measure() const { return {Wide(point), Wide(point), 0}; }

void QOR3DLineRep::Draw(QORRender& render) { render.DrawSegments(ends); }

QORMathBox QOR3DLineRep::Measure() const { return {Wide(ends[0]), Wide(ends[1]), 1}; }

void QOR3DAxisRep::Draw(QORRender& render) {
  const QORMathPointf& origin = place.GetOrigin();
  float mm = render.GetMMFromModelRatio(origin);
  for (int axis = 0; axis < 3; ++axis) {
    QORMathVectorf along = mm * place.GetAxis(axis), across = mm * place.GetAxis((axis + 1) % 3);
    QORMathPointf tip = origin + float(length) * along, back = tip - float(head) * along;
    const QORMathPointf arrow[] = {origin, tip, back + 0.3f * float(head) * across, back - 0.3f * float(head) * across,
                                   tip};
    render.DrawPolyline(arrow);
  }
}

QORMathBox QOR3DAxisRep::Measure() const { return {Wide(place.GetOrigin()), Wide(place.GetOrigin()), 0}; }

QOR2DImagePixelRep::QOR2DImagePixelRep(const QORPixelImage& given, const QORMathPoint2Df& corner, int, int, int, int)
    : image(given), corner(corner) {}

void QOR2DImagePixelRep::Draw(QORRender& render) {
  float pixel = render.GetPixelFromModelRatio({corner.x, corner.y});
  float width = image.GetWidth() * image.GetPixelWidth() / pixel;
  float height = image.GetHeight() * image.GetPixelHeight() / pixel;
  render.DrawImage({corner.x, corner.y}, image, width / 2, height / 2, width, height);
}

QORMathBox QOR2DImagePixelRep::Measure() const {
  return {corner.x, corner.x + image.GetWidth() * image.GetPixelWidth(),
          corner.y, corner.y + image.GetHeight() * image.GetPixelHeight(),
          0,        0};
}
