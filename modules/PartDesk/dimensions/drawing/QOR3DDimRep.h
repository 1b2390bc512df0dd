#pragma once
// Draws one dimension and lets people drag it.
#include <memory>
#include <optional>

#include "PartDesk/dimensions/drawing/QORCstDimCache.h"
#include "PartDesk/dimensions/drawing/QORCstDimRep.h"
#include "PartDesk/dimensions/drawing/QORDim_LineGP.h"

class QOR3DDimRep : public QORCstDimRep {
  QOR_CLASS(QOR3DDimRep, QORCstDimRep)
  static constexpr bool CreatedByName = false;

  QOR3DDimRep(const QORIDimCst_var& constraint, int mode);
  ~QOR3DDimRep() override;

  void Draw(QORRender& render) override { Draw(render, 0); }

  void DrawShading(QORRender& render, int = 0) override { Draw(render, 0); }

  void DrawPath(QORRender& render, int = 0) override { Draw(render, 1); }

  void BeginDrag(QOR3DManipulator& manipulator) override;
  void Drag(const QORMathAxis& position) override;
  void EndDrag(const QORMathAxis& position) override;
  int OnModelChange(const QORNotification& notice) override;
  void Touch() override;
  void OnManipulate(QOR3DManipulator& manipulator) override;

  void SetDraggedPart(int part) override { draggedPart = part; }

  void PlaceManipulator(QOR3DManipulator& manipulator) override;

  const QORDim_LineGP* GetLine() const { return line.get(); }  // null when it is not shown

  QORCstDimCache& GetCache() { return *cache; }

 protected:
  QORMathBox Measure() const override;

 private:
  using Extensions = std::vector<QORGraphicPrimitive*>;

  void Draw(QORRender& render, int path);
  void Rebuild();
  void Clear();
  void Surround(const QORDim_LineGP& drawn);
  void AddExtensions();
  bool IsSeen(const QORRender& render) const;

  QORIDimCst_var constraint;
  int mode, draggedPart = 0;
  std::optional<QORMathPoint> grabbed;  // where a drag began; a new dimension is placed from what it measures
  bool hasMoved = false;                // in this drag, or the last one
  std::unique_ptr<QORCstDimCache> cache;
  std::unique_ptr<QORDim_LineGP> line;
  Extensions extensions;  // of the elements, up to the dimension
  float size = 0;         // in model units
};
