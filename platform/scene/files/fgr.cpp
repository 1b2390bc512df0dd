#include <cstdint>
#include <cstring>
#include <fstream>

#include "features/QORISpecObject.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DCustomRep.h"
#include "scene/QOR3DFaceGP.h"
#include "scene/QOR3DMarkerGP.h"
#include "scene/QOR3DPolylineGP.h"
#include "scene/QORSurfacicRep.h"
#include "scene/rep_files.h"

static constexpr std::uint32_t Mark = 0x31524746;  // "FGR1"

namespace {
enum Node : std::uint32_t { Bag, Faces, Figures };

enum Figure : std::uint32_t { Triangles, Segments, Polyline };

class Writer {
 public:
  template <class T>
  void Put(const T& value) {
    const char* bytes = reinterpret_cast<const char*>(&value);
    data.insert(data.end(), bytes, bytes + sizeof value);
  }

  template <class T>
  void Put(const std::vector<T>& all) {
    Put(std::uint32_t(all.size()));
    const char* bytes = reinterpret_cast<const char*>(all.data());
    data.insert(data.end(), bytes, bytes + all.size() * sizeof(T));
  }

  void Put(const QORGraphicAttributeSet& set) {
    Put(set.first);
    Put(set.second);
  }

  void Put(const QORRep& rep);
  std::vector<char> data;

 private:
  void Put(const QORPrimitives<QOR3DRep>&);
};

void Writer::Put(const QORRep& rep) {
  auto* figures = dynamic_cast<const QORPrimitives<QOR3DRep>*>(&rep);
  Put(figures ? dynamic_cast<const QORSurfacicRep*>(&rep) ? Faces : Figures : Bag);
  Put(rep.GetGraphicAttributeSet());
  if (figures) return Put(*figures);
  QOR4x4Matrix place = rep.GetMatrix() ? *rep.GetMatrix() : QOR4x4Matrix();
  for (int axis = 0; axis < 3; ++axis) Put(place.GetAxis(axis));
  Put(place.GetOrigin());
  std::vector<QORRep*> children = rep.GetChildren();
  Put(std::uint32_t(children.size()));
  for (QORRep* child : children) Put(*child);
}

void Writer::Put(const QORPrimitives<QOR3DRep>& rep) {
  std::vector<int> kept;
  for (int i = 1; i <= rep.GetGPNumber(); ++i)
    if (dynamic_cast<QOR3DFaceGP*>(rep.GetGP(i)) || dynamic_cast<QOR3DLineGP*>(rep.GetGP(i))) kept.push_back(i);
  Put(std::uint32_t(kept.size()));
  for (int i : kept) {
    Put(rep.GetGPAttributeSet(i));
    if (auto* face = dynamic_cast<QOR3DFaceGP*>(rep.GetGP(i))) {
      Put(Triangles);
      Put(face->GetPoints());
      Put(face->GetNormals());
      Put(face->GetCorners());
    } else {
      Put(dynamic_cast<QOR3DPolylineGP*>(rep.GetGP(i)) ? Polyline : Segments);
      Put(static_cast<QOR3DLineGP*>(rep.GetGP(i))->GetPoints());
    }
  }
}

struct Damaged {};

class Reader {
 public:
  explicit Reader(std::vector<char> data) : data(std::move(data)) {}

  template <class T>
  T Get() {
    T value;
    std::memcpy(&value, Take(sizeof value), sizeof value);
    return value;
  }

  template <class T>
  std::vector<T> GetAll() {
    std::size_t count = Get<std::uint32_t>();
    const char* bytes = Take(count * sizeof(T));
    std::vector<T> all(count);
    if (count) std::memcpy(static_cast<void*>(all.data()), bytes, count * sizeof(T));
    return all;
  }

  QORRep_var GetRep(int depth = 0);

 private:
  const char* Take(std::size_t size) {
    if (size > data.size() - at) throw Damaged();
    return data.data() + std::exchange(at, at + size);
  }

  QORGraphicAttributeSet GetSet() {
    auto first = Get<std::uint32_t>();
    return {first, Get<std::uint32_t>()};
  }

  void Fill(QORPrimitives<QOR3DRep>& rep);
  std::vector<char> data;
  std::size_t at = 0;
};

QORRep_var Reader::GetRep(int depth) {
  if (depth > 100) throw Damaged();
  auto node = Get<Node>();
  QORGraphicAttributeSet set = GetSet();
  QORRep_var rep = qor::Take<QORRep>(node == Bag     ? static_cast<QORRep*>(new QOR3DBagRep)
                                     : node == Faces ? static_cast<QORRep*>(new QORSurfacicRep)
                                                     : new QOR3DCustomRep);
  rep->SetGraphicAttributeSet(set);
  if (node != Bag) {
    Fill(*dynamic_cast<QORPrimitives<QOR3DRep>*>(rep.operator->()));
    return rep;
  }
  auto x = Get<QORMathVectorf>(), y = Get<QORMathVectorf>(), z = Get<QORMathVectorf>();
  static_cast<QOR3DBagRep*>(rep.operator->())->SetMatrix({x, y, z, Get<QORMathPointf>()});
  for (auto left = Get<std::uint32_t>(); left; --left) rep->AddChild(GetRep(depth + 1));
  return rep;
}

void Reader::Fill(QORPrimitives<QOR3DRep>& rep) {
  for (auto left = Get<std::uint32_t>(); left; --left) {
    QORGraphicAttributeSet set = GetSet();
    auto figure = Get<Figure>();
    auto points = GetAll<QORMathPointf>();
    QORGraphicPrimitive* made = nullptr;
    if (figure == Triangles) {
      auto normals = GetAll<QORMathVectorf>();
      auto corners = GetAll<int>();
      for (int corner : corners)
        if (corner < 0 || std::size_t(corner) >= points.size()) throw Damaged();
      made = new QOR3DFaceGP(std::move(points), std::move(normals), std::move(corners));
    } else if (!points.empty()) {
      made = figure == Polyline ? new QOR3DPolylineGP(points) : new QOR3DLineGP(&points[0].x, int(points.size()));
    }
    rep.AddGP(made, set);
    if (made) made->Release();
  }
}
}  // namespace

int QORWriteFgr(QOR3DBagRep* bag, const char* path, int, QORColormap*, int) {
  if (!bag || !path) return E_INVALIDARG;
  Writer writer;
  writer.Put(Mark);
  writer.Put(static_cast<const QORRep&>(*bag));
  std::ofstream file(path, std::ios::binary);
  return file.write(writer.data.data(), std::streamsize(writer.data.size())).flush() ? S_OK : E_FAIL;
}

QORRep* QORReadFgr(const char* path, int) {
  std::ifstream file(path ? path : "", std::ios::binary);
  Reader reader(std::vector<char>(std::istreambuf_iterator<char>(file), {}));
  try {
    if (reader.Get<std::uint32_t>() != Mark) return nullptr;
    QORRep_var rep = reader.GetRep();
    rep->AddRef();
    return rep;
  } catch (const Damaged&) {
    return nullptr;
  }
}
