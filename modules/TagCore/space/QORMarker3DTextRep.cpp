#include "TagCore/space/QORMarker3DTextRep.h"

#include "scene/QOR3DMarkerGP.h"

QOR_REGISTER(QORMarker3DTextRep, Implementation, "Marker")

// Bits of the attributes that only these two parts use.
static constexpr unsigned PointBit = 1 << 4, OtherBit = 1 << 5;

QORMarker3DTextRep::QORMarker3DTextRep(const QORUnicodeString& text, const QORMathPointf& anchor, unsigned color)
    : text(text),
      anchor(anchor),
      color(color),
      point(qor::Take(new QOR3DPointRep(anchor, QOR3DMarkerGP::Square))),
      label(qor::Take(new QOR3DTextRep(anchor, text.ConvertToChar(), 3))) {
  SetInheritanceMode(0);
  SetInheritanceMode(InheritColor);
  constexpr unsigned cleared = PointBit | OtherBit | QORGraphicAttributeSet::NotPickable;
  QORGraphicAttributeSet& ofPoint = point->GetGraphicAttributeSet();
  ofPoint.first = (ofPoint.first & ~cleared) | PointBit;
  ofPoint.SetColor(Color);
  label->GetGraphicAttributeSet().first &= ~cleared;
  AddChild(point);
  AddChild(label);
}

QORMarker3DTextRep::QORMarker3DTextRep(const QORMarker3DTextRep& other)
    : QORMarker3DTextRep(other.text, other.anchor, other.color) {}

QORMarker3DTextRep& QORMarker3DTextRep::operator=(const QORMarker3DTextRep& other) {
  Modify(other.text, other.anchor);
  SetColor(other.color);
  return *this;
}

void QORMarker3DTextRep::Modify(const QORUnicodeString& given, const QORMathPointf& to) {
  text = given;
  anchor = to;
  point->SetPoint(anchor);
  label->Modify(anchor, text.ConvertToChar());
}

void QORMarker3DTextRep::SetColor(unsigned given) {
  if (color == given) return;
  color = given;
  label->SetColor(color);
}
