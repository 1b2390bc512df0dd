#pragma once
// Draws into pixels: pictures for people, and pictures of what can be picked.
#include <deque>
#include <functional>
#include <set>

#include "scene/images/QORPixelImage.h"
#include "scene/render/QORRender.h"
#include "scene/render/Raster.h"
#include "scene/representations/QORColormap.h"
#include "scene/representations/QORRep.h"

namespace qor {
class PixelRender : public QORRender {
 public:
  PixelRender(const QORViewpoint& viewpoint, Raster& raster)
      : QORRender(viewpoint, float(raster.width), float(raster.height)), raster(raster) {}

  // Faces come first, so that lines on them are seen whatever the order of the representations, transparent ones
  // later, and last what is seen through all of them.
  void Draw(const std::function<void()>& work);

 protected:
  enum Pass { Faces, Lines, TransparentFaces, ThroughFaces } pass = Faces;

  bool leftTransparent = false, leftHidden = false;

  bool Takes(Kind kind) override;

  // Shade goes from 0 to 1, cover from 0 to 255; pixels of images have a colour of their own. False: what lies behind
  // stays visible.
  virtual bool Put(std::size_t place, float shade, int cover = 255, const unsigned char* own = nullptr) = 0;

  // The same for a transparent face, and what is done once all of them are put.
  virtual void PutTransparent(std::size_t /*place*/, float /*shade*/, float /*depth*/) {}

  virtual void FinishTransparent() {}

  virtual void PutHidden(std::size_t /*place*/, float /*shade*/) {}  // of a face, while the raster sees through

  void PutSegments(std::span<const QORMathPointf> ends) override;
  void PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf> normals,
                    std::span<const int> corners) override;
  Sight FindSight(const QORMathPointf& at) const override;
  void PutMarker(const QORMathPointf& at, int symbol) override;
  void PutText(const QORMathPointf& at, const std::u16string& text, int anchor, int framed) override;
  void PutImage(const QORMathPointf& at, const QORPixelImage& image, float right, float up, float width,
                float height) override;

  static constexpr int Reach = 4;  // from the middle of a marker

  virtual int GetReachOfMarker() const { return Reach; }

  float GetDepthOfPixel(float depth) const;

  Raster& raster;                   // only while it draws
  int thickness = 1, lineType = 1;  // of the next figure
  bool fillsTexts = false;

 private:
  struct Spot {  // of something that keeps its size on the screen; it lies a little before its place
    int x, y;
    float depth;
  };

  bool Find(const QORMathPointf& at, float right, float up, Spot& spot) const;
  Raster::Leeway GetLeeway(float depth) const;  // of the next figure
};

class PictureRender : public PixelRender {
 public:
  PictureRender(const QORViewpoint& viewpoint, Raster& raster, QORPixelImage& image, const QORColormap& colors)
      : PixelRender(viewpoint, raster), image(image), colors(colors) {}

  void LeaveOut(const QORRepPath& path);  // the representation that it leads to, in this place

 protected:
  bool Enters(const QORRep&) override;
  bool Takes(Kind) override;
  bool Put(std::size_t place, float shade, int cover, const unsigned char* own) override;
  void PutTransparent(std::size_t place, float shade, float depth) override;
  void FinishTransparent() override;
  void PutHidden(std::size_t place, float shade) override;

 private:
  static void Blend(unsigned char* to, const float (&wanted)[3], int cover);

  // A transparent face at one pixel. They come in any order, and cross each other.
  struct Layer {
    float depth;
    unsigned char color[3], cover;
    const Layer* before;  // at the same pixel
  };

  std::deque<Layer> layers;
  std::vector<const Layer*> last;  // at each pixel

  QORPixelImage& image;
  const QORColormap& colors;
  unsigned char color[3] = {};
  int opacity = 255;
  std::set<std::vector<const QORRep*>> leftOut;
};

// Writes down, instead of colours, what is seen at each pixel.
class ItemRender : public PixelRender {
 public:
  enum Texts { WithTexts, WithoutTexts };

  using Way = std::vector<const QORBaseUnknown*>;  // of objects, from the root down

  ItemRender(const QORViewpoint& viewpoint, Raster& raster, Texts texts, Way toWork)
      : PixelRender(viewpoint, raster),
        texts(texts),
        toWork(std::move(toWork)),
        width(raster.width),
        size(std::size_t(raster.width) * raster.height) {
    fillsTexts = true;
  }

  struct Item {
    std::vector<QORRep*> reps;  // the outermost first
    int subElement = 0;
    Kind kind = Kind::Face;

    enum Rank { GoesFirst, Stays, GivesWay, IsPlaneOnEdge } rank = Stays;

    bool isBorder = false;  // of a plane, through which one looks
    int level = 0;          // how many steps it shares with the way to what people work in
  };

  struct Seen {
    const Item* item;
    int x, y;  // the nearest pixel that shows it
  };

  // What a person may mean there, the likeliest first: points and lines near the pixel go before the face at it, and
  // that before faces near it. Within a kind, rank comes before nearness; a plane seen on edge comes after all else. Of
  // lines and points that touch in the picture, the one in front covers those far behind it, and the one that is closer
  // to what people work in those in the same place.
  // Nothing for empty space.
  std::vector<Seen> Find(int x, int y) const;

  void DrawAll(QORRep& root);

  void LeaveOut(const Item& item) { leftOut = item; }  // so that what it hides is seen

 protected:
  bool Enters(const QORRep& rep) override;
  void DrawReps(std::vector<QORRep_var> held) override;
  bool Takes(Kind) override;
  void PutSegments(std::span<const QORMathPointf> ends) override;
  bool Put(std::size_t place, float, int, const unsigned char*) override;
  int GetReachOfMarker() const override;

 private:
  std::vector<int> items;  // numbers in known, from 1; 0: nothing
  std::vector<Item> known;
  std::vector<std::pair<std::size_t, std::size_t>> middles;  // of markers that give way: place in known, and pixel
  std::vector<float> depths;
  Texts texts;
  Way toWork;
  Item leftOut;
  int width;
  std::size_t size;
};
}  // namespace qor
