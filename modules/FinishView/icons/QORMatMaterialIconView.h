#pragma once
// A material on the page of its family: its icon with the label below. One unit is a pixel.
#include "NumKit/plane/QORMathPoint2Df.h"
#include "scene/QOR2DBagRep.h"
#include "scene/displays/QORExtIVisu.h"
#include "system/text.h"

class QOR2DCustomRep;

class QORMatMaterialIconView : public QORExtIVisu {
  QOR_CLASS(QORMatMaterialIconView, QORExtIVisu)

  ~QORMatMaterialIconView() override { DropHighlightLook(); }

  QORRep* BuildRep() override;
  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override;
  int ModifyRep(const QORNotification& notice) override;
  void UnreferenceRep() override;

 private:
  QORMathPoint2Df GetPlace();
  QOR2DCustomRep* MakeLabel(unsigned color) const;
  void DropHighlightLook();

  QOR2DBagRep_var highlightRep;  // made when it is first needed
  QORUnicodeString label;        // as last drawn
  int iconWidth = 70, iconHeight = 70;
};
