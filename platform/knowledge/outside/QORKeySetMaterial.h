#pragma once
// Keys of the attributes that materials, families, libraries and positioned materials have. A key is null for a feature
// that lacks the attribute; what is read through a null key is empty, and what is written is lost.
#include "features/QORISpecAttrKey.h"

class QORISpecAttrAccess;

class QORKeySetMaterial {
 public:
  static QORISpecAttrKey* GetKeyRootFamilyList(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyFamilyLabel(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyFamilyMaterialList(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyMaterialLabel(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyMaterialComment(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyMaterialPixmap(QORISpecAttrAccess* access);  // red, green and blue of each pixel
  static QORISpecAttrKey* GetKeyMaterialPixmapW(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyMaterialPixmapH(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyMaterialPixmapX(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyMaterialPixmapY(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyMaterialApplicativeNameList(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyMaterialApplicativeSpecList(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyPositionedMaterialMatrix(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyPositionedMaterialMaterialLink(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyPositionedMaterialApplicativeNameList(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyPositionedMaterialApplicativeSpecList(QORISpecAttrAccess* access);
};
