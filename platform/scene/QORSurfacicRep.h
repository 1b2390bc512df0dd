#pragma once
// Faces, with what belongs to them.
#include "scene/QOR3DRep.h"
#include "scene/QORPrimitives.h"
#include "scene/files/lods.h"

class QORSurfacicRep : public QORPrimitives<QOR3DRep> {
  QOR_CLASS(QORSurfacicRep, QOR3DRep)
  static constexpr bool CreatedByName = false;
  using QORPrimitives::QORPrimitives;
  ~QORSurfacicRep() override;

  void AddGeomFace(QORGraphicPrimitive* face, const QORGraphicAttributeSet& set = {}) { AddGP(face, set); }

  // A coarser version of all faces.
  void AddLOD(QORGraphicPrimitive* face, const QORGraphicAttributeSet& set, float sag);

  struct Level {
    QORGraphicPrimitive* face;
    QORGraphicAttributeSet set;
    float sag;
  };

  const std::vector<Level>& GetLODs() const { return levels; }

  void SetGeomSag(float given) { sag = given; }

  float GetGeomSag() const { return sag; }

  QORLodGeometry GroupFaces() const;                 // the triangles of all faces together
  QORGraphicAttributeSet DominantAttribute() const;  // of the faces with the most triangles

  void Draw(QORRender& render) override;

 private:
  std::vector<Level> levels;
  float sag = 0;
};
