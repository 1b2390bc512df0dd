#pragma once
// Explicit elements: points, lines, planes, wires and skins that are given, not computed. Their result is a body; one
// with a single cell answers as the geometry of that cell.
#include "PartFacets/interfaces/ZALVOHybridShape.h"
#include "PartKernel/elements/QORMf3DGeometricalElement.h"
#include "scripting/QORBaseObject.h"

class QORHsxGeom : public QORMf3DGeometricalElement {
  QOR_CLASS(QORHsxGeom, QORMf3DGeometricalElement)
  int RestoreDelegatedInterfaces() override;
};

// How scripts see them.
class QORHsxScriptObject : public qor::Answers<QORBaseObject, ZALVOHybridShape> {
  QOR_CLASS(QORHsxScriptObject, QORBaseObject)
};
