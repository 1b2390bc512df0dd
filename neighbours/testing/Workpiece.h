#pragma once
// A part in which tests draw and shape, and what they look at.
#include <gtest/gtest.h>

#include <optional>

#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/testing/models.h"
#include "geometry/QORMassProperties3D.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"

struct Workpiece : testing::Test {
  using Feature = QORISpecObject_var;

  Feature NewSketch() { return neighbours::MakeSketch(part, Face()->GetReferencePlanes()[1]); }

  Feature Rectangle(double x1, double y1, double x2, double y2);  // r1 to r4, from the lower side counterclockwise
  static Feature DrawRectangle(const Feature& sketch, double x1, double y1, double x2, double y2);
  Feature Circle(double x, double y, double radius);
  Feature Shape(const char* startUp, const Feature& sketch, double first, double second = 0);
  // The edge by its label; the shape made it.
  Feature DressUp(const char* startUp, const Feature& shape, const std::string& edge, double size);

  // Elements are told by name: "2DLine.1", "xy plane", or "Pad.1:Top" for a face. In a sketch it holds what is drawn,
  // elsewhere the value; without one it only measures. Empty when it cannot join them.
  Feature Constrain(const std::string& type, const std::string& first, const std::string& second = "",
                    std::optional<double> value = {});

  // The sketches and shapes that an update built, in that order, and the error that ended it.
  std::string Update();
  std::string ErrorOn(const Feature& feature) const;

  // Labels of faces. The number is that of the face in its shape.
  static std::string FaceOf(const Feature& shape, int number, const Feature& element = nullptr);

  static std::string EdgeOf(const std::string& face1, const std::string& face2) {
    return "E(" + face1 + "," + face2 + ")";
  }

  // The box of the one cell that the label stands for in the result of a shape: "0 0 10 100 60 10".
  std::string Where(const std::string& label, const Feature& shape) const;
  QORMathPoint MiddleOf(const std::string& label, const Feature& shape) const;  // of that box

  QORIPrtPart_var Face() const { return part; }

  double Volume() const { return QORMassProperties3D(Face()->GetMainToolBody()).volume(); }

  PartModel model;
  Feature part = model.MakePart("Part"), body = Face()->GetMainTool();

 private:
  std::map<std::string, int> stamps;
};
