#pragma once
// Words for the faces that a shape feature makes, and the numbers under which names of faces keep them.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORISpecObject)

// clang-format off
#define QOR_FACE_KEYWORDS(KEY) \
  KEY(MfKeyNone,             "None")              /* of a node without a name */ \
  KEY(MfKeyTop,              "Top")               /* of prisms, sweeps and stiffeners */ \
  KEY(MfKeyBottom,           "Bottom") \
  KEY(MfKeyExtrudedFrom,     "ExtrudedFrom")      /* made from an element of the profile */ \
  KEY(MfKeyStart,            "Start")             /* of revolutions and holes */ \
  KEY(MfKeyEnd,              "End") \
  KEY(MfKeyOutsideThickness, "OutsideThickness")  /* of shells */ \
  KEY(MfKeyInsideThickness,  "InsideThickness") \
  KEY(MfKeySide,             "Side")              /* of holes, from here on */ \
  KEY(MfKeyCSSide,           "CountersunkSide") \
  KEY(MfKeyCDSide,           "CounterdrilledSide") \
  KEY(MfKeyCBSide,           "CounterboredSide") \
  KEY(MfKeyCBBottom,         "CounterboredBottom") \
  KEY(MfKeyCDBottom,         "CounterdrilledBottom") \
  KEY(MfKeyAbove,            "Above")             /* planes around a feature, from here on */ \
  KEY(MfKeyBelow,            "Below") \
  KEY(MfKeyFront,            "Front") \
  KEY(MfKeyRear,             "Rear") \
  KEY(MfKeyLeft,             "Left") \
  KEY(MfKeyRight,            "Right")
// clang-format on

#define QOR_KEYWORD(NAME, TEXT) extern const QORUnicodeString NAME;
QOR_FACE_KEYWORDS(QOR_KEYWORD)
#undef QOR_KEYWORD

// Shapes refuse keywords and numbers of other kinds of shapes; all other features take every number.
int QORMfSyntaxeFsur(const QORISpecObject_var& feature, const QORUnicodeString& keyword);
QORUnicodeString QORMfSyntaxeFsur(const QORISpecObject_var& feature, int number);
bool QORMfNamesFaces(const QORISpecObject_var& feature);  // a shape of a kind whose faces have keywords
