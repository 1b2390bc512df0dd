#include <cstdint>
#include <cstring>
#include <fstream>

#include "features/QORISpecObject.h"
#include "scene/QOR3DAnnotationTextGP.h"
#include "scene/QOR3DAxisRep.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DCustomRep.h"
#include "scene/QOR3DFaceGP.h"
#include "scene/QOR3DLineRep.h"
#include "scene/QOR3DMarkerGP.h"
#include "scene/QOR3DPolylineGP.h"
#include "scene/QORSurfacicRep.h"
#include "scene/rep_files.h"
#include "system/whole_files.h"

static constexpr std::uint32_t FirstMark = 0x31524746, Mark = 0x32524746;  // "FGR1", and "FGR2" with coarser versions

namespace {
enum Node : std::uint32_t { Bag, Faces, Figures, Axes, Line };

enum Figure : std::uint32_t { Triangles, Segments, Polyline, Text };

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
  void Put(const QORGraphicPrimitive& figure);
  void Put(const QOR4x4Matrix& place);
};

static Node KindOf(const QORRep& rep) {
  if (dynamic_cast<const QORSurfacicRep*>(&rep)) return Faces;
  if (dynamic_cast<const QORPrimitives<QOR3DRep>*>(&rep)) return Figures;
  if (dynamic_cast<const QOR3DAxisRep*>(&rep)) return Axes;
  return dynamic_cast<const QOR3DLineRep*>(&rep) ? Line : Bag;
}

void Writer::Put(const QOR4x4Matrix& place) {
  for (int axis = 0; axis < 3; ++axis) Put(place.GetAxis(axis));
  Put(place.GetOrigin());
}

void Writer::Put(const QORRep& rep) {
  Node node = KindOf(rep);
  Put(node);
  Put(rep.GetGraphicAttributeSet());
  if (node == Faces || node == Figures) return Put(dynamic_cast<const QORPrimitives<QOR3DRep>&>(rep));
  if (auto* line = dynamic_cast<const QOR3DLineRep*>(&rep)) {
    Put(line->GetEnd(0));
    return Put(line->GetEnd(1));
  }
  if (auto* axes = dynamic_cast<const QOR3DAxisRep*>(&rep)) {
    Put(axes->GetPlace());
    Put(axes->GetLength());
    return Put(axes->GetHead());
  }
  Put(rep.GetMatrix() ? *rep.GetMatrix() : QOR4x4Matrix());
  std::vector<QORRep*> children = rep.GetChildren();
  Put(std::uint32_t(children.size()));
  for (QORRep* child : children) Put(*child);
}

void Writer::Put(const QORGraphicPrimitive& figure) {
  if (auto* face = dynamic_cast<const QOR3DFaceGP*>(&figure)) {
    Put(Triangles);
    Put(face->GetPoints());
    Put(face->GetNormals());
    Put(face->GetCorners());
  } else if (auto* text = dynamic_cast<const QOR3DAnnotationTextGP*>(&figure)) {
    Put(Text);
    Put(std::vector{text->GetPosition()});
    std::string letters = text->GetText();
    Put(std::vector<char>(letters.begin(), letters.end()));
    Put(text->GetAnchor());
    Put(text->IsFramed());
  } else {
    Put(dynamic_cast<const QOR3DPolylineGP*>(&figure) ? Polyline : Segments);
    Put(dynamic_cast<const QOR3DLineGP&>(figure).GetPoints());
  }
}

static bool CanKeep(const QORGraphicPrimitive* figure) {
  return dynamic_cast<const QOR3DFaceGP*>(figure) || dynamic_cast<const QOR3DLineGP*>(figure) ||
         dynamic_cast<const QOR3DAnnotationTextGP*>(figure);
}

void Writer::Put(const QORPrimitives<QOR3DRep>& rep) {
  std::vector<int> kept;
  for (int i = 1; i <= rep.GetGPNumber(); ++i)
    if (CanKeep(rep.GetGP(i))) kept.push_back(i);
  Put(std::uint32_t(kept.size()));
  for (int i : kept) {
    Put(rep.GetGPAttributeSet(i));
    Put(*rep.GetGP(i));
  }
  auto* faces = dynamic_cast<const QORSurfacicRep*>(&rep);
  if (!faces) return;
  Put(faces->GetGeomSag());
  Put(std::uint32_t(faces->GetLODs().size()));
  for (const QORSurfacicRep::Level& level : faces->GetLODs()) {
    Put(level.set);
    Put(*level.face);
    Put(level.sag);
  }
}

struct Damaged {};

class Reader {
 public:
  explicit Reader(std::vector<char> data) : data(std::move(data)) {}

  void Start() {
    auto mark = Get<std::uint32_t>();
    if (mark != Mark && mark != FirstMark) throw Damaged();
    hasLevels = mark == Mark;
  }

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

  QOR4x4Matrix GetPlace();
  qor::Var<QORGraphicPrimitive> GetFigure();  // empty for one without points
  QORRep* Make(Node node);
  void Fill(QORPrimitives<QOR3DRep>& rep);
  void FillLevels(QORSurfacicRep& rep);
  std::vector<char> data;
  std::size_t at = 0;
  bool hasLevels = false;
};

QOR4x4Matrix Reader::GetPlace() {
  auto x = Get<QORMathVectorf>(), y = Get<QORMathVectorf>(), z = Get<QORMathVectorf>();
  return {x, y, z, Get<QORMathPointf>()};
}

QORRep* Reader::Make(Node node) {
  switch (node) {
    case Bag:
      return new QOR3DBagRep;
    case Faces:
      return new QORSurfacicRep;
    case Figures:
      return new QOR3DCustomRep;
    case Axes: {
      QOR4x4Matrix place = GetPlace();
      int length = Get<int>();
      return new QOR3DAxisRep(place, length, Get<int>());
    }
    case Line: {
      auto from = Get<QORMathPointf>();
      return new QOR3DLineRep(from, Get<QORMathPointf>());
    }
  }
  throw Damaged();
}

QORRep_var Reader::GetRep(int depth) {
  if (depth > 100) throw Damaged();
  auto node = Get<Node>();
  QORGraphicAttributeSet set = GetSet();
  QORRep_var rep = qor::Take<QORRep>(Make(node));
  rep->SetGraphicAttributeSet(set);
  if (auto* figures = dynamic_cast<QORPrimitives<QOR3DRep>*>(rep.Get())) Fill(*figures);
  if (auto* faces = dynamic_cast<QORSurfacicRep*>(rep.Get()); faces && hasLevels) FillLevels(*faces);
  auto* bag = dynamic_cast<QOR3DBagRep*>(rep.Get());
  if (!bag) return rep;
  bag->SetMatrix(GetPlace());
  for (auto left = Get<std::uint32_t>(); left; --left) bag->AddChild(GetRep(depth + 1));
  return rep;
}

qor::Var<QORGraphicPrimitive> Reader::GetFigure() {
  auto figure = Get<Figure>();
  auto points = GetAll<QORMathPointf>();
  if (figure == Triangles) {
    auto normals = GetAll<QORMathVectorf>();
    auto corners = GetAll<int>();
    for (int corner : corners)
      if (corner < 0 || std::size_t(corner) >= points.size()) throw Damaged();
    return qor::Take<QORGraphicPrimitive>(new QOR3DFaceGP(std::move(points), std::move(normals), std::move(corners)));
  }
  if (figure == Text) {
    auto letters = GetAll<char>();
    int anchor = Get<int>(), framed = Get<int>();
    if (points.empty()) throw Damaged();
    QORUnicodeString text(std::string(letters.begin(), letters.end()).c_str());
    return qor::Take<QORGraphicPrimitive>(new QOR3DAnnotationTextGP(points[0], text, anchor, 0, framed));
  }
  if (points.empty()) return nullptr;
  return qor::Take<QORGraphicPrimitive>(figure == Polyline ? new QOR3DPolylineGP(points)
                                                           : new QOR3DLineGP(&points[0].x, int(points.size())));
}

void Reader::Fill(QORPrimitives<QOR3DRep>& rep) {
  for (auto left = Get<std::uint32_t>(); left; --left) {
    QORGraphicAttributeSet set = GetSet();
    rep.AddGP(GetFigure(), set);
  }
}

void Reader::FillLevels(QORSurfacicRep& rep) {
  rep.SetGeomSag(Get<float>());
  for (auto left = Get<std::uint32_t>(); left; --left) {
    QORGraphicAttributeSet set = GetSet();
    auto face = GetFigure();
    rep.AddLOD(face, set, Get<float>());
  }
}
}  // namespace

int QORWriteFgr(QOR3DBagRep* bag, const char* path, int, QORColormap*, int) {
  if (!bag || !path) return E_INVALIDARG;
  Writer writer;
  writer.Put(Mark);
  writer.Put(static_cast<const QORRep&>(*bag));
  return qor::ReplaceFile(path, {std::string_view(writer.data.data(), writer.data.size())}) ? S_OK : E_FAIL;
}

QORRep* QORReadFgr(const char* path, int) {
  std::ifstream file(path ? path : "", std::ios::binary);
  Reader reader(std::vector<char>(std::istreambuf_iterator<char>(file), {}));
  try {
    reader.Start();
    QORRep_var rep = reader.GetRep();
    rep->AddRef();
    return rep;
  } catch (const Damaged&) {
    return nullptr;
  }
}
