#include "neighbours/elements/QORHsxGeom.h"

#include "PartKernel/brep/QORMfTopoServices.h"
#include "geometry/QORBody.h"

QOR_REGISTER(QORHsxGeom, DataExtension, "ShapeInterfaces", "HSXGeom")
QOR_ANSWERS(QORHsxGeom, QORIMfRestore)

QOR_REGISTER(QORHsxScriptObject, DataExtension, "ShapeInterfaces", "HSXGeom")
QOR_ANSWERS(QORHsxScriptObject, ZALVOHybridShape)

int QORHsxGeom::RestoreDelegatedInterfaces() {
  QORBody_var body = GetBodyResult();
  return body ? RestoreDelegatedInterfacesHSX(QORMfTopoServices::GetLowDimension(body))
              : QORMf3DGeometricalElement::RestoreDelegatedInterfaces();
}
