#include "PartPrefs/pages/ConstraintPreview.h"

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "PartPrefs/pages/QORICstVisuPreview.h"
#include "features/QORISpecObject.h"
#include "scene/QOR3DArcCircleGP.h"
#include "scene/QOR3DCustomRep.h"
#include "scene/QOR3DLineRep.h"
#include "scene/QOR3DViewpoint.h"
#include "system/errors.h"

// A plate with a round corner and a cut one, in millimetres.
static const float points[12][3] = {{-20, 0, 0},      {20, 0, 0},       {20, 20, 0},  {-20, 20, 0},
                                    {20, 15, 0},      {15, 20, 0},      {0, 20, 0},   {0, 40, 0},
                                    {-20, 0.001f, 0}, {-19.999f, 0, 0}, {-20, 10, 0}, {20, 10, 0}};

constexpr int middle = -1;  // of the first two points

// Whatever the constraint display draws: codes and values are its own.
static constexpr struct {
  int first, second, third, type, option, valueCount;
  double value, defaultOffset;
} constraints[7] = {{1, 3, 3, 5, 2, 0, 0, 0},    {0, 3, middle, 1, 0, 0, 0, 10}, {8, 9, 0, 11, 6, 0, 0, 0},
                    {11, 10, 1, 9, 1, 0, 0, 30}, {4, 5, 2, 16, 1, 2, 2, 10},     {0, 1, 2, 6, 1, 1, 20, 10},
                    {3, 7, 6, 13, 1, 1, 10, -10}};

static QORMathPoint PointAt(int index) { return {points[index][0], points[index][1], points[index][2]}; }

ConstraintPreview::ConstraintPreview(QORDialog* parent)
    : viewer(new QORNavigation3DViewer(parent, "PreView", 0, 200, 200)), dimensions(qor::Take(new QOR3DBagRep)) {
  viewer->SetRectDimensions(200, 200);
  viewer->SetMain3DViewpoint(QOR3DViewpoint(QORMathPointf(0, 0, 10), QORMathDirectionf(0, 0, -1),
                                            QORMathDirectionf(0, 1, 0), 1, 10000, QOR3DViewpoint::Parallel));
  QOR3DBagRep_var geometry = qor::Take(new QOR3DBagRep);
  for (auto [from, to] : {std::pair(0, 1), {0, 3}, {1, 4}, {4, 5}})
    geometry->AddChild(qor::Take(new QOR3DLineRep(QORMathPointf(points[from]), QORMathPointf(points[to]))));
  auto arc = qor::Take(new QOR3DArcCircleGP(QORMathPointf(points[6]), QORMathDirectionf(0, 0, 1), 20,
                                            QORMathDirectionf(0, 1, 0), 0, 1.57f));
  geometry->AddChild(qor::Take(new QOR3DCustomRep(arc)));
  geometry->SetColor(QORColormap::Text);
  viewer->AddRep(geometry);
  viewer->AddRep(dimensions);
  Refresh();
}

void ConstraintPreview::BuildSamples() {
  QORICstVisuPreview_var display = qor::Take(qor::CreateByName("ConstraintOptionsPreview"));
  if (!display) return;
  for (int i = 0; i < 7; ++i)
    Flush(qor::Guard([&] {
      auto& [first, second, third, type, option, valueCount, value, defaultOffset] = constraints[i];
      if (samples[i]) dimensions->RemoveChild(samples[i]);
      samples[i] = nullptr;
      QORMathPoint a = PointAt(first), b = PointAt(second), c = third == middle ? (a + b) / 2 : PointAt(third);
      samples[i] = qor::Take(
          display->BuildPreviewRep(a, b, c, QORMathDirection(0, 0, 1), type, option, valueCount, value, defaultOffset));
      if (samples[i]) dimensions->AddChild(samples[i]);
    }));
  display->TouchAll();
}

void ConstraintPreview::Refresh() {
  Flush(qor::Guard([&] { BuildSamples(); }));
  viewer->Reframe();
  constexpr float roomForTexts = 0.85f;  // which keep their size
  QOR3DViewpoint* viewpoint = viewer->GetMain3DViewpoint();
  viewpoint->SetZoom(roomForTexts * viewpoint->GetZoom());
  viewer->Draw();
}
