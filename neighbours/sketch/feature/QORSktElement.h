#pragma once
// What lies in a sketch: points, lines, circles and arcs that people draw, and the axis system.
#include "knowledge/outside/QORI2DProperties.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketchElement.h"
#include "neighbours/sketch/feature/elements.h"

class QORSktElement : public qor::Answers<qor::Object, QORI2DWFGeometry, QORISketchElement, QORI2DProperties> {
  QOR_CLASS(QORSktElement, QORBaseUnknown)
  QORISketch_var GetSketch() override;
  QORBaseUnknown_var GetSketch(const GUID& interfaceId) override;
  int GetElementType() override;
  HRESULT GetConstruction(int& construction) override;

 protected:
  neighbours::Drawn Read() const { return neighbours::ReadDrawn(GetImpl()); }
};
