#pragma once
// Keeps a sketch on what it stands on while constraints are solved. The sketch slides until then: it stays where it is
// in space when its support moves away below it.
#include "PartKernel/solving/ordering/QORCppCst.h"

QOR_DECLARE(QORISketch)

class QORCppCstOn : public QORCppCst {
  QOR_CLASS(QORCppCstOn, QORCppCst)
  QORCppCstOn() = default;

  QORCppCstOn(const QORBaseUnknown_var& support, const QORBaseUnknown_var& axis)
      : QORCppCst(CstType_On, support, axis) {}

  // A support from another part counts as it lies in this one.
  QORBaseUnknown_var GetElement1() const override { return elements[0]; }

  Objects GetBloc1() const override;

  Objects GetBloc2() const override { return blocs2; }

  void SlideSketch();           // of the second element
  void ReleaseSlidingSketch();  // once

 private:
  Objects blocs2;
  QORISketch_var sketch;
  bool slides = false;
};
