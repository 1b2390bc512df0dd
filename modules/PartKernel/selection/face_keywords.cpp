#include "PartKernel/selection/face_keywords.h"

#include <algorithm>

#include "PartKernel/errors/QORMfErrors.h"
#include "features/QORISpecObject.h"

#define QOR_KEYWORD(NAME, TEXT) const QORUnicodeString NAME = TEXT;
QOR_FACE_KEYWORDS(QOR_KEYWORD)
#undef QOR_KEYWORD

namespace {
enum Kind : unsigned { Drawn = 1, Turned = 2, Hollowed = 4 };

constexpr struct {
  const char* type;
  Kind kind;
} shapes[] = {{"Prism", Drawn},  {"Sweep", Drawn}, {"Stiffener", Drawn},
              {"Revol", Turned}, {"Hole", Turned}, {"Shell", Hollowed}};

constexpr const char *ForDrawn = "is valid for prism, sweep or stiffner surface definition only",
                     *ForTurned = "is valid for revolute surface only",
                     *ForHollowed = "is valid for shell surface only";

// Each number has one keyword for each kind of shape.
constexpr struct {
  const char* keyword;
  int number;
  unsigned kinds;
  const char* refusal;  // null: another text, without the keyword
} faces[] = {{"Top", 2, Drawn, ForDrawn},
             {"Bottom", 1, Drawn, ForDrawn},
             {"ExtrudedFrom", 0, Drawn | Turned, nullptr},
             {"Start", 1, Turned, ForTurned},
             {"End", 2, Turned, ForTurned},
             {"OutsideThickness", 2, Hollowed, ForHollowed},
             {"InsideThickness", 1, Hollowed, ForHollowed}};

unsigned KindsOf(const QORISpecObject_var& feature) {
  unsigned kinds = 0;
  for (auto& shape : shapes)
    if (feature && feature->IsSubTypeOf(shape.type)) kinds |= shape.kind;
  return kinds;
}

// Programs write keywords themselves, so the reason is told.
[[noreturn]] void Refuse(const QORUnicodeString& text) {
  auto* error = new QORMfErrInternalError(0x20001, "FaceKeyword", "MechModError");
  error->SetErrorString(text);
  error->SetNLSParameters(1, &text);
  qor::Raise(error);
}
}  // namespace

bool QORMfNamesFaces(const QORISpecObject_var& feature) { return KindsOf(feature) != 0; }

int QORMfSyntaxeFsur(const QORISpecObject_var& feature, const QORUnicodeString& keyword) {
  unsigned kinds = KindsOf(feature);
  QORUnicodeString quoted = "Keyword '" + keyword + "' ";
  for (auto& face : faces) {
    if (!(keyword == face.keyword)) continue;
    if (!kinds || kinds & face.kinds) return face.number;
    Refuse(face.refusal ? quoted + face.refusal : "Invalid keyword for surface definition");
  }
  if (kinds) Refuse(quoted + "is unknown for basic primitive");
  int number = 0;
  if (!keyword.ConvertToNum(&number)) Refuse(quoted + "is unknown ");
  return number;
}

QORUnicodeString QORMfSyntaxeFsur(const QORISpecObject_var& feature, int number) {
  QORUnicodeString text = std::to_string(number);
  unsigned kinds = KindsOf(feature);
  if (!kinds) return text;
  for (unsigned kind : {Drawn, Turned, Hollowed})
    for (auto& face : faces)
      if (kinds & kind && face.number == number && face.kinds & kind) return face.keyword;
  Refuse(number ? "ModelerCode '" + text + "' is unknown for basic primitive"
                : "Modeler Code '0' is invalid for shell surface");
}
