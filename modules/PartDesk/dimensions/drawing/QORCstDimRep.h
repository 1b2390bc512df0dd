#pragma once
// What stands for a dimension in the viewer. It is built anew whenever its constraint changes.
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIDimCst.h"
#include "scene/QOR3DRep.h"

class QOR3DManipulator;
class QORNotification;
class QORDimTempCst;

class QORCstDimRep : public QOR3DRep {
  QOR_CLASS(QORCstDimRep, QOR3DRep)
  static constexpr bool CreatedByName = false;

  enum Mode { Draggable = 1, Filtered = 2 };

  static QORCstDimRep* Build(const QORIDimCst_var& constraint);
  static QORCstDimRep* Build(const QORIDimCst_var& constraint, int mode);
  static QORCstDimRep* BuildVolatileRep(const QORDimTempCst& constraint, const QORDimMath& geometry);

  static QORCstDimRep* SafeCast(QORRep* rep);  // null when it is no dimension
  static void TouchAll();                      // all are built again, with what is known of their constraints
  static bool IsBatch();                       // a drag or TouchAll is on: what constraints were asked stays valid

  ~QORCstDimRep() override;

  // A drag from its beginning to its end. The part is the picked sub-element: 0x100 in it is the text.
  virtual void BeginDrag(QOR3DManipulator& manipulator) = 0;
  virtual void Drag(const QORMathAxis& position) = 0;
  virtual void EndDrag(const QORMathAxis& position) = 0;
  virtual int OnModelChange(const QORNotification& notice) = 0;
  virtual void Touch() = 0;  // it will be built again
  virtual void OnManipulate(QOR3DManipulator& manipulator) = 0;
  virtual void SetDraggedPart(int part) = 0;
  virtual void PlaceManipulator(QOR3DManipulator& manipulator) = 0;

  void SetPlace(const QORMathTransformation& given) { place = given; }

 protected:
  QORCstDimRep();

  QORMathTransformation place;  // of its part, where the mouse took it: that may stand in many places of a product
};
QOR_DECLARE(QORCstDimRep)
