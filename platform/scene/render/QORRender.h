#pragma once
// What representations and their primitives draw into. They speak in their own frame; whoever derives from this class
// gets segments, triangles, markers, texts and images as they stand in space: to paint them, to write them to a file,
// or to meet them with a ray.
#include <set>
#include <span>
#include <string>
#include <vector>

#include "scene/QOR3DBoundingSphere.h"
#include "scene/QORGraphicAttributeSet.h"
#include "scene/View.h"
#include "scene/representations/QOR4x4Matrix.h"
#include "scene/representations/QORRep.h"

class QOR3DViewpoint;
class QORPixelImage;
class QORRepPath;
class QORViewpoint;

class QORRender {
 public:
  enum class Kind { Face, Line, Point, Text };  // of what is drawn; images count as texts

  // Size of the picture in pixels.
  QORRender(const QORViewpoint& viewpoint, float width, float height);
  QORRender(const QORRender&) = delete;
  virtual ~QORRender() = default;

  const QORViewpoint& GetViewpoint() const { return viewpoint; }

  const QOR3DViewpoint* Get3DViewpoint() const;  // null when a plane is drawn

  // The same, as seen from the frame of the representation: what faces the viewer is drawn with its directions.
  qor::View GetViewHere() const;

  float GetWidth() const { return width; }

  float GetHeight() const { return height; }

  // Model units for one millimetre, and for one pixel, of screen at the point.
  float GetMMFromModelRatio(const QORMathPointf& at) const;
  float GetPixelFromModelRatio(const QORMathPointf& at) const;

  // Whether a representation with these attributes is shown, and in sight.
  int IsDrawable(const QORGraphicAttributeSet&, const QOR3DBoundingSphere&) const;

  // What the next primitives look like, and the number that a pick of them gives back.
  void SetCurrentAttribute(const QORGraphicAttributeSet& given) { attribute = given; }

  const QORGraphicAttributeSet& GetCurrentAttribute() const { return attribute; }

  void SetSubElement(int number) { subElement = number; }

  int GetSubElement() const { return subElement; }

  int IsHighlighting() const { return highlighting; }

  // Of a marker there: outside the picture, all of it hidden by what was drawn before, or in sight.
  enum class Sight { Outside, Hidden, Seen };

  Sight SightOf(const QORMathPointf& at) const { return FindSight(matrix * at); }

  // Primitives, in the frame of the representation.
  void DrawPolyline(std::span<const QORMathPointf> points, int closed = 0);
  void DrawSegments(std::span<const QORMathPointf> ends);  // two points for each
  // Three positions in points for each triangle; a normal for each point, or one for all.
  void DrawTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf> normals,
                     std::span<const int> corners);
  void DrawMarker(const QORMathPointf& at, int symbol);
  // The anchor is the place of the point in the text: 0 to 2 on its lower side, 3 to 5 half way up, 6 to 8 on top.
  void DrawText(const QORMathPointf& at, const std::u16string& text, int anchor, int framed = 0);
  // The middle lies on the point, moved by pixels to the right and up. Size in pixels, 0: as it is.
  void DrawImage(const QORMathPointf& at, const QORPixelImage& image, float right = 0, float up = 0, float width = 0,
                 float height = 0);

  // Representations: with all that they hold, unless they are hidden or out of sight.
  void DrawRep(QORRep& rep);
  virtual void DrawReps(std::vector<QORRep_var> held);         // by the one that is being drawn
  void DrawPath(const QORRepPath& path, int highlighted = 1);  // what it leads to

 protected:
  virtual void PutSegments(std::span<const QORMathPointf> ends) = 0;
  virtual void PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf> normals,
                            std::span<const int> corners) = 0;

  virtual void PutMarker(const QORMathPointf&, int /*symbol*/) {}

  virtual void PutText(const QORMathPointf&, const std::u16string&, int /*anchor*/, int /*framed*/) {}

  virtual void PutImage(const QORMathPointf&, const QORPixelImage&, float /*right*/, float /*up*/, float /*width*/,
                        float /*height*/) {}

  virtual Sight FindSight(const QORMathPointf&) const { return Sight::Seen; }

  // False: nothing of this kind, or of this representation, is drawn.
  virtual bool Takes(Kind) { return true; }

  virtual bool Enters(const QORRep&) { return true; }

  // The current attributes, with what the representations around lay down for all that they hold.
  QORGraphicAttributeSet GetEffectiveAttribute() const;

  const std::vector<QORRep*>& GetReps() const { return reps; }  // being drawn, the outermost first

  const qor::View& GetView() const { return view; }

 private:
  struct Inherited {  // which parts of the attributes are laid down
    int mode = 0;
    QORGraphicAttributeSet attribute;
  };

  bool IsWanted(Kind);  // the next primitive
  std::span<const QORMathPointf> Place(std::span<const QORMathPointf>);
  Inherited With(const QORRep&) const;

  const QORViewpoint& viewpoint;
  const qor::View view;
  float width, height;
  QORGraphicAttributeSet attribute;
  int subElement = 0, highlighting = 0;
  std::set<int> wanted;  // sub-elements; empty: all
  std::vector<QORRep*> reps;
  QOR4x4Matrix matrix;
  bool placed = false;  // the matrix is not the identity
  Inherited inherited;
  std::vector<QORMathPointf> points;  // as they stand in space
};
