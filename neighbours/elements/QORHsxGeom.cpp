#include "neighbours/elements/QORHsxGeom.h"

#include "PartKernel/brep/QORMfTopoServices.h"
#include "geometry/QORBody.h"
#include "system/at_load.h"

QOR_REGISTER(QORHsxGeom, DataExtension, "ShapeInterfaces", "HSXGeom")
QOR_ANSWERS(QORHsxGeom, QORIMfRestore)

QOR_REGISTER(QORHsxScriptObject, DataExtension, "ShapeInterfaces", "HSXGeom")
QOR_ANSWERS(QORHsxScriptObject, ZALVOHybridShape)

// Constraints may hold them like any element.
QOR_AT_LOAD { fct_FindMetaObject("QORMfMFCstElement")->SetExtensionOf("HSXGeom"); };

int QORHsxGeom::RestoreDelegatedInterfaces() {
  QORBody_var body = GetBodyResult();
  return body ? RestoreDelegatedInterfacesHSX(QORMfTopoServices::GetLowDimension(body))
              : QORMf3DGeometricalElement::RestoreDelegatedInterfaces();
}
