#pragma once
// A figure in a representation. Primitives keep copies of what they are made from and are counted.
#include "NumKit/QORMathBox.h"
#include "scene/QORRender.h"
#include "system/component.h"

class QORGraphicPrimitive : public qor::Object {
  QOR_CLASS(QORGraphicPrimitive, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  enum Kind { Face, Line, Point, Text };
  virtual Kind GetKind() const { return Line; }

  void Draw(QORRender& render) { ImmediateDraw(render, render.GetViewpoint()); }
  virtual void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) = 0;

  virtual QORMathBox GetBox() const { return {}; }  // empty: unknown
};
