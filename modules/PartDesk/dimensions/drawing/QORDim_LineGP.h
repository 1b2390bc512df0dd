#pragma once
// All that one dimension draws: its lines, arrows, icons and text.
#include <vector>

#include "NumKit/QORMathDirection.h"
#include "scene/QOR3DBoundingSphere.h"
#include "scene/QORGraphicPrimitive.h"

class QORCstDimCache;
class QORDimMath;

class QORDim_LineGP {
 public:
  // In which drawings a primitive takes part: that of the scene, and that of a highlighted path. Texts are picked as
  // such.
  enum Group { Highlighted = 1, Scene = 2, Text = 4, Both = Highlighted | Scene };

  static constexpr int TextPart = 0x100;  // in the sub-element number of a text

  QORDim_LineGP() = default;
  QORDim_LineGP(const QORDim_LineGP&) = delete;
  virtual ~QORDim_LineGP();

  virtual void Init(QORCstDimCache&) {}

  // Where a drag of this part takes hold.
  virtual QORMathPoint GetDragPoint(int /*part*/, QORCstDimCache&, const QORMathPoint& otherwise) const {
    return otherwise;
  }

  void AddPrimitive(QORGraphicPrimitive* primitive, int group);  // takes its reference; null is ignored
  void AddLine(const QORMathPoint& from, const QORMathPoint& to);
  void AddArrow(const QORMathPoint& tip, const QORMathDirection& direction, const QORMathPoint& other, bool outward,
                bool second);
  void AddExtensionLines(const QORDimMath& geometry);
  void AddDebugMarkers(QORCstDimCache& cache);
  void AddToBoundingSphere(const QORMathPoint& point, float pixels);

  const QOR3DBoundingSphere& GetBoundingSphere() const { return sphere; }

  void Draw(QORRender& render, int path);

  struct Entry {
    QORGraphicPrimitive* primitive;
    int group;
  };

  const std::vector<Entry>& GetEntries() const { return entries; }

 private:
  std::vector<Entry> entries;
  QOR3DBoundingSphere sphere;
};
