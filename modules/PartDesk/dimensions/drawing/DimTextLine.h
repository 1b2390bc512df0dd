#pragma once
// A dimension with a text: its value, the marks of its state beside it, and a leader to what it measures.
#include "NumKit/QORMathPointf.h"
#include "PartDesk/dimensions/drawing/QORDim_LineGP.h"
#include "scene/render/font.h"
#include "system/text.h"

class DimLeaderGP;

class DimTextLine : public QORDim_LineGP {
 public:
  static constexpr float LetterWidth = qor::LetterWidth, LetterHeight = qor::LetterHeight;  // in pixels

  void Init(QORCstDimCache& cache) override;
  QORMathPoint GetDragPoint(int part, QORCstDimCache& cache, const QORMathPoint& otherwise) const override;

  // What stands between the elements, from the geometry of the cache.
  void LinearLook(QORCstDimCache& cache);
  void AngularLook(QORCstDimCache& cache);
  void RadiusLook(QORCstDimCache& cache);
  void ConcentricLook(QORCstDimCache& cache);

  // The leader begins at the point, along the direction first; with an elbow it leaves at 45 degrees instead.
  void SetLeader(const QORMathPoint& point, const QORMathDirection& direction, bool elbow);

  const QORMathPointf& GetAnchor() const { return anchor; }

  const QORUnicodeString& GetText() const { return text; }

  bool HasElbow() const { return elbow; }

  // A line that leaves room for the text.
  void AddOpenLine(const std::vector<QORMathPointf>& points);

  // The corners around the text as it is seen, closed.
  std::vector<QORMathPointf> GetTextBox(const QORRender& render) const;

 private:
  QORUnicodeString text;
  QORMathPointf anchor;
  DimLeaderGP* leader = nullptr;  // one of the primitives
  bool elbow = false;
};
