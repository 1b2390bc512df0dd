#pragma once
// A graph in a panel.
#include "tree/QORNavigBox.h"

// How a window places and joins the nodes.
struct QORGraph {
  int depthMargin = 6, widthMargin = 6;  // between levels, and between nodes of one level
  bool centred = false;                  // a node beside the middle of its children, not beside the first
  bool squareArcs = true, packed = true;
};

class QORNavigViewer : public QORNavigBox {
  QOR_CLASS(QORNavigViewer, QORNavigBox)
  static constexpr bool CreatedByName = false;

  QORNavigViewer(QORDialog* parent, const QORString& name, unsigned long style, int width, int height,
                 const QORString& navigationIdentifier)
      : QORNavigBox(parent, name, style, navigationIdentifier) {
    SetRectDimensions(width, height);
  }

  QORGraph& GetGraph() { return graph; }

 private:
  QORGraph graph;
};
