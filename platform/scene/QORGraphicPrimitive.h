#pragma once
// A figure in a representation. Primitives keep copies of what they are made from and are counted.
#include "NumKit/QORMathBox.h"
#include "scene/render/QORRender.h"
#include "system/component.h"

class QORGraphicPrimitive : public qor::Object {
  QOR_CLASS(QORGraphicPrimitive, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  using Kind = QORRender::Kind;

  virtual Kind GetKind() const { return Kind::Line; }

  void Draw(QORRender& render) { ImmediateDraw(render, render.GetViewpoint()); }

  virtual void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) = 0;

  virtual QORMathBox GetBox() const { return {}; }  // empty: unknown
};
