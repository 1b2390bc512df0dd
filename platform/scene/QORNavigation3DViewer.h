#pragma once
// A viewer in which a person moves through space.
#include "scene/viewers/QORViewer.h"

class QORNavigation3DViewer : public QORViewer {
  QOR_CLASS(QORNavigation3DViewer, QORViewer)
  static constexpr bool CreatedByName = false;
  using QORViewer::QORViewer;
};
