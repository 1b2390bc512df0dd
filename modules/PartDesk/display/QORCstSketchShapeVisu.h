#pragma once
// Shows the constraints of the sketches that a shape is made from, while a body shows the shape as edited. The sketches
// themselves come to light meanwhile.
#include "features/QORISpecObject.h"
#include "scene/displays/QORExtIVisu.h"

class QORCstSketchShapeVisu : public QORExtIVisu {
  QOR_CLASS(QORCstSketchShapeVisu, QORExtIVisu)
  QORRep* BuildRep() override;

  void SetShape(const QORISpecObject_var& shape);
  void Show(const QORISpecObject_var& shape);  // the former sketches go back to what they were; empty: no shape

  QORListValQORISpecObject_var Sketches() const { return sketches; }

 private:
  QORListValQORISpecObject_var shown, sketches;
};
