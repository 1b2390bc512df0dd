#pragma once
// The display of a body. Its shapes build on each other, so one solid shows them all: the result of the last shape that
// can be built and does not lie behind the current feature. Beside it stand the other features of the body, the other
// bodies that operations take in, and a shape whose sketch is being drawn. The colours of the solid come from the body;
// each shape then colours the faces that it made (QORMechGeomVisu).
#include "PartDesk/display/QORMMVisu.h"
#include "PartDesk/interfaces/QORI3DToolVisu.h"
#include "PartDesk/interfaces/QORI3DVisuAttribute.h"
#include "PartDesk/interfaces/QORIMMUIRestore.h"

class QORCstSketchShapeVisu;
class QORMuiModify;

class QORMechToolVisu : public qor::Answers<QORMMVisu, QORI3DToolVisu, QORI3DVisuAttribute, QORIMMUIRestore> {
  QOR_CLASS(QORMechToolVisu, QORMMVisu)
  QORMechToolVisu();
  ~QORMechToolVisu() override;

  QORRep* GetRep() override;
  QORRep* BuildRep() override;
  int ModifyRep(const QORNotification& notice) override;
  int BuildRepPath(QORPathElement& path, QORRepPath& reps) override;
  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override;

  QORBaseUnknown_var GetCurrentSolid() override { return currentSolid; }

  void SetGraphicAttribut() override;
  int Restore() override;
  void SelfDeathHappening() override;

 private:
  void SetDefaultColors();

  int ChangeRep(QORRep* bag);
  void Tell(const QORMuiModify& notice);
  void FindSolid(const QORListValQORISpecObject_var& candidates, QORMMUIRepBag& bag);
  void OnSolidUpdate(const char*, void*, QORNotification*, void*, long);

  enum Extent { Everything, SolidAlone };  // of what takes new attributes

  void ApplyAttributes(Extent extent);
  bool ColorSolid();  // false when it warns of being out of date

  void ShowConstraints(QORRep* drawn, const QORBaseUnknown_var& feature, bool removes);

  using Action = int (QORIVisu::*)(QORPathElement&, QORRepPath&);
  QORBaseUnknown_var FindInSolid(QORPathElement& path) const;  // what of it the path means; empty: nothing
  bool AddSketchOf(const QORBaseUnknown_var& shape, QORRepPath& reps) const;
  bool AddSolid(QORPathElement& path, QORRepPath& reps, Action action);

  QORBaseUnknown_var currentSolid;
  int currentChange = 0;  // 1: the operation that takes this body in lies behind the current feature
  int repValid = 0;       // 0: redraw before the representation is given next
  qor::Var<QORCstSketchShapeVisu> sketchCstVisu;
  QORBaseUnknown_var editedFeature;  // whose constraints are shown
};
