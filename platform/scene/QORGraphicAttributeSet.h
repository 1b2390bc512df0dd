#pragma once

// How something is drawn, packed into two words that callers may also write as they are.
//   first   bit 0 cannot be picked, bit 3 hidden, bits 8 to 11 thickness, bit 14 may be transparent,
//           bits 16 to 23 line type, bits 24 to 31 kind of colour
//   second  red, green, blue and opacity, a byte each

class QORGraphicAttributeSet {
 public:
  enum Kind { White = 0xFD, Explicit = 0xFF };  // every other kind of colour is an index of the colour table

  enum Flag { NotPickable = 1, Hidden = 8, MayBeTransparent = 1 << 14 };

  constexpr QORGraphicAttributeSet(unsigned first = 0xFD014000, unsigned second = 0x000000FF)
      : first(first), second(second) {}

  constexpr bool operator==(const QORGraphicAttributeSet&) const = default;

  void SetColor(unsigned kind) { Put(24, 0xFF, kind <= 0xFF ? kind : unsigned(White)); }

  unsigned GetColor() const { return first >> 24; }

  void SetColorRGBA(int red, int green, int blue, int alpha = 255) {  // the colour becomes an explicit one
    second =
        unsigned(red & 255) << 24 | unsigned(green & 255) << 16 | unsigned(blue & 255) << 8 | unsigned(alpha & 255);
    SetColor(Explicit);
  }

  void GetColorRGBA(int& red, int& green, int& blue, int& alpha) const {
    red = int(second >> 24);
    green = int(second >> 16 & 255);
    blue = int(second >> 8 & 255);
    alpha = int(second & 255);
  }

  void SetLineType(int type) { Put(16, 0xFF, type >= 0 && type < 64 ? unsigned(type) : 1); }  // 1: solid

  int GetLineType() const { return int(first >> 16 & 0xFF); }

  void SetThickness(int thickness) { Put(8, 0xF, thickness >= 0 && thickness < 16 ? unsigned(thickness) : 1); }

  int GetThickness() const { return int(first >> 8 & 0xF); }

  void SetPickMode(int notPickable) { Set(NotPickable, notPickable); }

  int IsPickable() const { return !(first & NotPickable); }

  void SetShowMode(int hidden, int = 0) { Set(Hidden, hidden); }

  int IsShown() const { return !(first & Hidden); }

  void SetTransparent(int on) {  // an opacity of 179 where none was given
    Set(MayBeTransparent, on);
    if (on && (second & 255) == 255) second = (second & ~255u) | 179;
  }

  void SetOpacity(int opacity) {
    Set(MayBeTransparent, 1);
    second = (second & ~255u) | unsigned(opacity & 255);
  }

  int GetOpacity() const { return first & MayBeTransparent ? int(second & 255) : 255; }

  void SetType(int given) { type = given; }  // what it is for; of all types only those that give way matter

  int GetType() const { return type; }

  unsigned first, second;

 private:
  void Put(int shift, unsigned mask, unsigned value) { first = (first & ~(mask << shift)) | (value & mask) << shift; }

  void Set(unsigned flag, int on) { first = on ? first | flag : first & ~flag; }

  int type = 0;
};
