#include <charconv>
#include <fstream>
#include <sstream>

#include "features/QORISpecObject.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DFaceGP.h"
#include "scene/QOR3DPolylineGP.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORSurfacicRep.h"
#include "scene/rep_files.h"
#include "scene/viewers/QORViewer.h"
#include "system/numbers.h"
#include "system/text.h"
#include "system/whole_files.h"

namespace {
// Writes a shape for each figure, where it stands in space.
class VrmlRender : public QORRender {
 public:
  VrmlRender(const QORViewpoint& viewpoint, const QORColormap& colors, std::ostream& out)
      : QORRender(viewpoint, 1, 1), colors(colors), out(out) {}

 protected:
  void PutSegments(std::span<const QORMathPointf> ends) override {
    Begin("emissiveColor");
    out << "geometry IndexedLineSet {\n";
    Write("coord Coordinate { point", ends);
    out << "} coordIndex [";
    for (std::size_t i = 0; i + 1 < ends.size(); i += 2) out << i << ' ' << i + 1 << " -1 ";
    out << "] } }\n";
  }

  void PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf> normals,
                    std::span<const int> corners) override {
    Begin("diffuseColor");
    out << "geometry IndexedFaceSet { solid FALSE\n";
    Write("coord Coordinate { point", points);
    out << "}\n";
    if (normals.size() == points.size()) {
      Write("normal Normal { vector", normals);
      out << "}\n";
    }
    out << "coordIndex [";
    for (std::size_t i = 0; i < corners.size(); ++i) out << corners[i] << (i % 3 == 2 ? " -1 " : " ");
    out << "] } }\n";
  }

 private:
  void Begin(const char* kind) {
    QORGraphicAttributeSet set = GetEffectiveAttribute();
    int red, green, blue, alpha;
    if (set.GetColor() == QORGraphicAttributeSet::Explicit)
      set.GetColorRGBA(red, green, blue, alpha);
    else
      colors.GetColor(int(set.GetColor()), red, green, blue);
    out << "Shape { appearance Appearance { material Material { " << kind << ' ' << red / 255. << ' ' << green / 255.
        << ' ' << blue / 255. << " transparency " << 1 - set.GetOpacity() / 255. << " } }\n";
  }

  void Write(const char* what, const auto& all) {
    out << what << " [";
    for (auto& one : all) out << one.x << ' ' << one.y << ' ' << one.z << ", ";
    out << "] ";
  }

  const QORColormap& colors;
  std::ostream& out;
};

// Finds the words and lists that the writer makes, wherever they stand, and transforms, which others write around them.
class VrmlReader {
 public:
  explicit VrmlReader(std::istream& in) : in(in) {}

  QORRep_var Read();

 private:
  bool Next() {  // blanks and commas part words, brackets and braces are some
    word.clear();
    for (char c; in.get(c);) {
      if (c == '"')  // what a text says means nothing here
        while (in.get(c) && c != '"')
          if (c == '\\') in.get(c);
      if (c == '#')
        while (in.get(c) && c != '\n') {
        }
      bool parts = std::isspace(static_cast<unsigned char>(c)) || c == ',';
      bool alone = c == '[' || c == ']' || c == '{' || c == '}';
      if (!parts && !alone) word += c;
      if (alone && word.empty()) {
        word = c;
        return true;
      }
      if (alone) in.unget();
      if ((parts || alone) && !word.empty()) return true;
    }
    return !word.empty();
  }

  template <class T>
  T Value() const {
    T value = 0;
    std::from_chars(word.data(), word.data() + word.size(), value);
    return value;
  }

  float Number() { return Next() ? Value<float>() : 0; }

  template <class T>
  std::vector<T> Numbers() {
    std::vector<T> all;
    Next();  // [
    while (Next() && word != "]") all.push_back(Value<T>());
    return all;
  }

  QORMathVectorf Vector() {
    float x = Number(), y = Number();
    return {x, y, Number()};
  }

  QORMathVectorf Turn() {  // about an axis by an angle
    QORMathVectorf axis = Vector();
    axis.Normalize();
    return Number() * axis;
  }

  bool ReadGroup(QOR3DBagRep& group, int level = 0);
  void ReadShape(QORSurfacicRep& shapes);
  void Close(QORSurfacicRep&, const std::vector<int>& indices);

  std::istream& in;
  std::string word;
  bool faces = false;
  QORGraphicAttributeSet set;
  std::vector<float> points, normals;
};

QORRep_var VrmlReader::Read() {
  if (std::string first; !std::getline(in, first) || first.rfind("#VRML V2.0", 0)) return nullptr;
  auto* all = new QOR3DBagRep;
  QORRep_var held = qor::Take<QORRep>(all);
  return ReadGroup(*all) ? held : nullptr;
}

// Where a transform puts what it holds.
struct Transform {
  QORMathVectorf translation = {0, 0, 0}, rotation = {0, 0, 0}, orientation = {0, 0, 0}, scale = {1, 1, 1},
                 centre = {0, 0, 0};

  QOR4x4Matrix GetMatrix() const {
    QORMathPointf fixed = QORMathOf + centre;
    QOR4x4Matrix scaled({scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, QORMathOf);
    return QOR4x4Matrix(translation) * QOR4x4Matrix(rotation, fixed) * QOR4x4Matrix(orientation, fixed) *
           QOR4x4Matrix(centre) * scaled * QOR4x4Matrix(-centre) * QOR4x4Matrix(-orientation, fixed);
  }
};

// Up to the brace that closes the group; false when it is nested deeper than anybody would draw.
bool VrmlReader::ReadGroup(QOR3DBagRep& group, int level) {
  if (level > 100) return false;
  auto shapes = qor::Take(new QORSurfacicRep);
  Transform place;
  for (int depth = 0; depth >= 0 && Next();) {
    if (word == "{") ++depth;
    if (word == "}") --depth;
    if (word == "Transform") {
      auto inner = qor::Take(new QOR3DBagRep);
      while (word != "{" && Next()) continue;
      if (!ReadGroup(*inner.operator->(), level + 1)) return false;
      group.AddChild(inner);
    }
    ReadShape(*shapes.operator->());
    if (depth) continue;
    if (word == "translation") place.translation = Vector();
    if (word == "rotation") place.rotation = Turn();
    if (word == "scale") place.scale = Vector();
    if (word == "scaleOrientation") place.orientation = Turn();
    if (word == "center") place.centre = Vector();
  }
  group.SetMatrix(place.GetMatrix());
  if (shapes->GetGPNumber()) group.AddChild(shapes);
  return true;
}

void VrmlReader::ReadShape(QORSurfacicRep& shapes) {
  if (word == "Shape") {
    set = {};
    points.clear();
    normals.clear();
  }
  if (word == "diffuseColor" || word == "emissiveColor") {
    int color[3];
    for (int& part : color) part = int(Number() * 255 + 0.5f);
    set.SetColorRGBA(color[0], color[1], color[2]);
  }
  if (word == "transparency") set.SetOpacity(int((1 - Number()) * 255 + 0.5f));
  if (word == "IndexedFaceSet" || word == "IndexedLineSet") faces = word == "IndexedFaceSet";
  if (word == "point") points = Numbers<float>();
  if (word == "vector") normals = Numbers<float>();
  if (word == "coordIndex") Close(shapes, Numbers<int>());
}

// Polygons become fans; indices end each with -1.
void VrmlReader::Close(QORSurfacicRep& all, const std::vector<int>& indices) {
  std::vector<int> figure, triangles;
  auto add = [&](QORGraphicPrimitive* made) {
    all.AddGeomFace(made, set);
    made->Release();
  };
  for (std::size_t i = 0; i <= indices.size(); ++i) {
    if (i < indices.size() && indices[i] >= 0) {
      if (std::size_t(indices[i]) < points.size() / 3) figure.push_back(3 * indices[i]);
      continue;
    }
    for (std::size_t corner = 2; faces && corner < figure.size(); ++corner)
      triangles.insert(triangles.end(), {figure[0], figure[corner - 1], figure[corner]});
    if (!faces && figure.size() > 1) {
      std::vector<QORMathPointf> line;
      for (int place : figure) line.emplace_back(&points[std::size_t(place)]);
      add(new QOR3DPolylineGP(line));
    }
    figure.clear();
  }
  if (triangles.empty()) return;
  if (normals.size() != points.size()) {  // that of the first triangle
    QORMathPointf a(&points[std::size_t(triangles[0])]), b(&points[std::size_t(triangles[1])]),
        c(&points[std::size_t(triangles[2])]);
    QORMathVectorf normal = (b - a) ^ (c - a);
    normals = {normal.x, normal.y, normal.z};
  }
  add(new QOR3DFaceGP(points.data(), int(points.size()), normals.data(), int(normals.size()), triangles.data(),
                      int(triangles.size() / 3)));
}
}  // namespace

int QORWriteVrml(QORRep** reps, int count, QORViewer* viewer, const QORUnicodeString& path, int) {
  if (!reps || !viewer) return E_INVALIDARG;
  qor::EnglishStream<std::ostringstream> out;
  out << "#VRML V2.0 utf8\n";
  VrmlRender render(*viewer->GetMain3DViewpoint(), *viewer->GetQORColormap(), out);
  for (int i = 0; i < count; ++i)
    if (reps[i]) render.DrawRep(*reps[i]);
  return qor::ReplaceFile(path.ToUtf8(), {out.view()}) ? S_OK : E_FAIL;
}

QORRep* QORReadVrml(const char* path) {
  qor::EnglishStream<std::ifstream> in(path ? path : "");
  QORRep_var rep = VrmlReader(in).Read();
  if (!rep) return nullptr;
  rep->AddRef();
  return rep;
}
