#pragma once
// The drag under way: one object follows the mouse, and the solver keeps the constraints of the root bloc. From start
// to end all steps use one solver session. Solve the root after each SetMatrix.
#include <optional>

#include "NumKit/QORMathPoint.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"

class QORMathTransformation;

class QORMfDrag {
 public:
  static void SetDragModeOn(QORIBloc_var root, QORBaseUnknown_var node);  // nothing when one of them is empty
  static void SetMatrix(QORMathTransformation step);                      // outside of a drag nothing
  // The spot by which people hold the object, before the next step. It may turn about that; without one it may not.
  static void SetGrip(const std::optional<QORMathPoint>& spot);
  static void ModifiedCst(QORICst_var constraint);  // told to everybody at the end, once
  static void SetDragModeOff();

  static int DragModeIsOn();
  static QORIBloc_var GetRootOfDragging();
  static QORBaseUnknown_var GetNodeToDrag();
  static double* GetMatrix();  // 4 x 4 numbers, row by row; null outside of a drag
  static const std::optional<QORMathPoint>& GetGrip();
  static QORListValQORICst_var GetLitOfModifiedCst();
};
