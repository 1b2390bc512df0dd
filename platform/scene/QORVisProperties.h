#pragma once

// Graphic properties as displays apply them.

// Of faces, of the edges around faces, of free lines, and of free points.
enum QORVisPropertyType { QORVisMesh, QORVisEdge, QORVisLineic, QORVisPoint };

struct QORVisPropertiesValues {
  int red = 255, green = 255, blue = 255, opacity = 255;
  int lineType = 1, thickness = 1;
  int shown = 1, pickable = 1;
};
