#pragma once
// Turns loose points and polygons into representations: triangles with a normal at each corner, grouped by colour, in
// strips and fans. It also keeps the bag that a reader fills at present, with its place, and those around it.
#include <vector>

#include "NumKit/QORMathDirectionf.h"
#include "NumKit/QORMathPointf.h"
#include "NumKit/QORMathVectorf.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QORSurfacicRep.h"

struct RGBAColor {
  unsigned char red, green, blue, alpha;
  bool operator==(const RGBAColor&) const = default;
};

class QORNavMapping {
 public:
  enum VertexOrder { ByNormals = 0, AsGiven = 1, Reversed = 2 };

  struct Triangle {
    int points[3];
    int normals[3];  // -1: none
    RGBAColor color;
    int value;  // the caller's
    int state;  // -1, then 0 while its group is made, then what it became: 1 fan, 2 strip, 3 single
    QORMathVectorf normal;
  };

  struct Point {
    QORMathPointf position;
    QORMathVectorf normal;
    int number = -1;  // among the vertices of the group that is made
    bool isUsed = false;
  };

  QORNavMapping();
  QORNavMapping(const QORNavMapping&) = delete;
  ~QORNavMapping();

  // ---- bags. Depth 0 is the root.
  QOR3DBagRep* GetBagRepRoot() const { return root; }

  void SetBagRepRoot(QOR3DBagRep* bag);
  QOR3DRep* PushBag();
  QOR3DRep* PushLoDBag();
  QOR3DRep* PopBag();  // the bag becomes a child of the one around it, which is given
  int IsMatrixIdentity(int depth) const;
  void SetCurrentMatrix(const QOR4x4Matrix& matrix);

  const QOR4x4Matrix* GetCurrentMatrix() const { return &stack.back().matrix; }

  int GetCurrentMatrixStatus() const { return stack.back().orientation; }  // -1: it mirrors

  void SetLoDSag(float sag) { stack.back().sag = sag; }

  QOR3DRep* GetCurrentBag() const { return GetBag(GetDepthOfBag()); }

  int GetDepthOfBag() const { return int(stack.size()) - 1; }

  QOR3DRep* GetBag(int depth) const;
  const QOR4x4Matrix* GetMatrix(int depth) const;
  void AddChildToCurrentBag(QOR3DRep* child);

  // ---- points and normals. They answer the number of the new one. Transform: by the present matrix.
  void SetUnit(double given) { unit = given; }  // of points

  int AddPoint(const double coordinates[3], int transform);
  int AddPoint(const float coordinates[3], int transform);
  void SetPointList(int count, const float* coordinates, int transform);

  const std::vector<Point>& GetPointList() const { return points; }

  int AddNormal(const double coordinates[3], int transform);
  int AddNormal(const float coordinates[3], int transform);
  void SetNormalList(int count, const float* coordinates, int transform);

  const std::vector<QORMathVectorf>& GetNormalList() const { return normals; }

  // ---- facets
  float GetCreaseAngle() const { return creaseAngle; }

  void SetCreaseAngle(float radians) { creaseAngle = radians; }

  void StartFacetList(VertexOrder given = ByNormals);
  // The number of triangles that it is parted into; 0 when it cannot be.
  int AddPolygon(RGBAColor color, int count, const int* corners, const int* cornerNormals, int value);
  int InsidePolygon(int count, const int* corners, const QORMathDirectionf& normal, const QORMathPointf& point) const;
  // Triangles that share one normal; the number of all so far.
  int AddFacet(RGBAColor color, int value, int count, const int* corners, const int* cornerNormals,
               const QORMathDirectionf& normal);
  int AddTriangle(RGBAColor color, const int* corners);

  const Triangle* GetFacetList(int& count) const;
  // The representation of all since the start, for the caller; null when there is nothing to see. The type goes to its
  // attributes.
  QORSurfacicRep* EndFacetList(int type);

  int GetFlagLevelOfDetail() const { return makesLevels; }

  void SetFlagLevelOfDetail(int on) { makesLevels = on; }

  int GetFlagCondenseVertex() const { return condenses; }

  void SetFlagCondenseVertex(int on) { condenses = on; }  // points at one place become one

  static QORNavMapping* GetCurrentMapping() { return current; }

  static void SetCurrentMapping(QORNavMapping* mapping) { current = mapping; }

  // Both measure from the first to the second: in [0, 2 pi) as seen along the axis, or in [0, pi].
  static double AngleBetween(const QORMathVectorf& first, const QORMathVectorf& second, const QORMathVectorf& axis);
  static double GetAngle(const QORMathVectorf& first, const QORMathVectorf& second);
  static void _generateLevelOfDetail(QORSurfacicRep* rep);

 private:
  struct Bag {
    QOR3DRep_var rep;
    QOR4x4Matrix matrix;
    int orientation = 1;
    bool hasLevels = false;
    float sag = 0;
  };

  QOR3DRep* Push(QOR3DRep* bag, bool hasLevels);
  void FollowOrientation();

  int AddQuadrilateral(RGBAColor color, const int* corners, const int* cornerNormals, int value);
  QORMathDirectionf NormalOf(int a, int b, int c) const;

  void _condenseVertex();
  void Orient();
  bool _computeVertexDefinition();
  void SplitCorners(int point, std::vector<std::vector<int>>& users);

  QOR3DBagRep* root = nullptr;
  std::vector<Bag> stack{1};
  double unit = 1;
  float creaseAngle = 0.5f;
  VertexOrder order = ByNormals;
  std::vector<Point> points;
  std::vector<QORMathVectorf> normals;
  std::vector<Triangle> triangles;
  QOR3DBoundingSphere bounds;
  long total = 0;  // triangles of all lists
  int makesLevels = 0, condenses = 0;

  static inline QORNavMapping* current = nullptr;
};
