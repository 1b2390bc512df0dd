#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>
#include <sstream>
#include <utility>

#include "features/QORISpecObject.h"
#include "geometry/filling.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DFaceGP.h"
#include "scene/QOR3DPolylineGP.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORSurfacicRep.h"
#include "scene/View.h"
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
    for (auto& one : all)
      out << qor::WriteNumber(one.x) << ' ' << qor::WriteNumber(one.y) << ' ' << qor::WriteNumber(one.z) << ", ";
    out << "] ";
  }

  const QORColormap& colors;
  std::ostream& out;
};

// What stands between two braces. Fields come in any order, so all of it is read before any is used.
struct VrmlNode {
  std::string field, type;  // where it stands in the node around it, as "geometry", and what it is, as "IndexedFaceSet"
  std::vector<VrmlNode> nodes;
  std::map<std::string, std::vector<double>, std::less<>> values;  // of fields with numbers

  const VrmlNode& Get(std::string_view name) const {  // an empty one when it is not there
    static const VrmlNode none;
    auto found = std::ranges::find(nodes, name, &VrmlNode::field);
    return found == nodes.end() ? none : *found;
  }

  const std::vector<double>& GetValues(std::string_view name) const {
    static const std::vector<double> none;
    auto found = values.find(name);
    return found == values.end() ? none : found->second;
  }

  double GetValue(std::string_view name, double usual) const {
    const std::vector<double>& given = GetValues(name);
    return given.empty() ? usual : given[0];
  }

  template <class Place>
  std::vector<Place> GetPlaces(std::string_view name) const {
    const std::vector<double>& given = GetValues(name);
    std::vector<Place> places;
    for (std::size_t i = 0; i + 2 < given.size(); i += 3)
      places.emplace_back(float(given[i]), float(given[i + 1]), float(given[i + 2]));
    return places;
  }

  QORMathVectorf GetVector(std::string_view name, const QORMathVectorf& usual) const {
    auto given = GetPlaces<QORMathVectorf>(name);
    return given.empty() ? usual : given[0];
  }
};

class VrmlReader {
 public:
  explicit VrmlReader(std::istream& in) : in(in) {}

  // Up to the brace that closes the node; false when it is nested deeper than anybody would draw.
  bool Read(VrmlNode& node, int level = 0);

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

  bool IsNumber(double& value) const {
    value = word == "TRUE";
    if (word == "TRUE" || word == "FALSE") return true;
    const char *start = word.data() + (word[0] == '+'), *end = word.data() + word.size();
    // Some programs write "nan", while "info" is a name.
    return std::from_chars(start, end, value).ptr == end || !std::isalpha(static_cast<unsigned char>(word[0]));
  }

  std::istream& in;
  std::string word;
};

// Of two names before a brace the first is the field, and the second what stands there. A list names its field once.
bool VrmlReader::Read(VrmlNode& node, int level) {
  if (level > 300) return false;
  std::string field, name;
  std::vector<double>* values = nullptr;
  for (double value; Next() && word != "}";) {
    if (word == "DEF" || word == "USE") {
      Next();
    } else if (word == "{") {
      node.nodes.push_back({field, std::exchange(name, ""), {}, {}});
      if (!Read(node.nodes.back(), level + 1)) return false;
    } else if (word == "[" || word == "]" || IsNumber(value)) {
      if (!name.empty()) {
        field = std::exchange(name, "");
        values = &node.values[field];
      }
      if (values && word != "[" && word != "]") values->push_back(value);
    } else {
      if (!name.empty()) field = name;
      name = word;
    }
  }
  return true;
}

// ---- what is seen of it

// Where a transform puts what it holds.
QOR4x4Matrix PlaceOf(const VrmlNode& transform) {
  auto turn = [&](const char* name) {  // about an axis by an angle
    QORMathVectorf axis = transform.GetVector(name, {0, 0, 1});
    axis.Normalize();
    const std::vector<double>& given = transform.GetValues(name);
    return given.size() > 3 ? float(given[3]) * axis : QORMathNullVectorf;
  };
  QORMathVectorf centre = transform.GetVector("center", QORMathNullVectorf), orientation = turn("scaleOrientation"),
                 scale = transform.GetVector("scale", {1, 1, 1});
  QORMathPointf fixed = QORMathOf + centre;
  QOR4x4Matrix scaled({scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, QORMathOf);
  return QOR4x4Matrix(transform.GetVector("translation", QORMathNullVectorf)) * QOR4x4Matrix(turn("rotation"), fixed) *
         QOR4x4Matrix(orientation, fixed) * QOR4x4Matrix(centre) * scaled * QOR4x4Matrix(-centre) *
         QOR4x4Matrix(-orientation, fixed);
}

// Faces show the first colour, lines the second. Where it is missing, the other is better than none.
QORGraphicAttributeSet LookOf(const VrmlNode& shape, bool isLine) {
  const VrmlNode& material = shape.Get("appearance").Get("material");
  QORGraphicAttributeSet set;
  for (const char* name : {isLine ? "diffuseColor" : "emissiveColor", isLine ? "emissiveColor" : "diffuseColor"})
    for (auto& color : material.GetPlaces<QORMathVectorf>(name))
      set.SetColorRGBA(int(color.x * 255 + 0.5f), int(color.y * 255 + 0.5f), int(color.z * 255 + 0.5f));
  if (material.values.contains("transparency"))
    set.SetOpacity(int((1 - float(material.GetValue("transparency", 0))) * 255 + 0.5f));
  return set;
}

// The lines or faces of a shape. Its indices tell the points of each, up to -1; points that are not there are left out.
class VrmlFigures {
 public:
  explicit VrmlFigures(const VrmlNode& geometry);

  std::size_t GetCount() const { return starts.size() - 1; }

  std::vector<QORMathPointf> GetOutline(std::size_t figure) const {
    std::vector<QORMathPointf> outline;
    for (std::size_t i = starts[figure]; i < starts[figure + 1]; ++i) outline.push_back(points[PointOf(i)]);
    return outline;
  }

  QOR3DFaceGP* MakeFaces() const;  // null when there are none

 private:
  std::size_t PointOf(std::size_t corner) const { return std::size_t(pointIndices[corners[corner]]); }

  const QORMathVectorf* FindNormal(std::size_t face, std::size_t corner) const;
  std::vector<QORMathVectorf> MakeNormals(const std::vector<QORMathVector>& areas) const;

  std::vector<QORMathPointf> points;
  const std::vector<double>& pointIndices;
  std::vector<QORMathVectorf> normals;
  const std::vector<double>& normalIndices;
  bool isNormalOfFace;
  double crease;
  std::vector<std::size_t> corners;    // of all figures: where each stands in the list of indices
  std::vector<std::size_t> starts{0};  // the first corner of each figure, and the end
};

VrmlFigures::VrmlFigures(const VrmlNode& geometry)
    : points(geometry.Get("coord").GetPlaces<QORMathPointf>("point")),
      pointIndices(geometry.GetValues("coordIndex")),
      normals(geometry.Get("normal").GetPlaces<QORMathVectorf>("vector")),
      normalIndices(geometry.GetValues("normalIndex")),
      isNormalOfFace(!geometry.GetValue("normalPerVertex", 1)),
      crease(geometry.GetValue("creaseAngle", 0)) {
  for (std::size_t i = 0; i < pointIndices.size(); ++i) {
    double point = pointIndices[i];
    if (!(point >= 0))
      starts.push_back(corners.size());
    else if (point < double(points.size()) && qor::HasPlace(points[std::size_t(point)]))
      corners.push_back(i);
  }
  starts.push_back(corners.size());
}

const QORMathVectorf* VrmlFigures::FindNormal(std::size_t face, std::size_t corner) const {
  std::size_t entry = isNormalOfFace ? face : corners[corner];
  double number = isNormalOfFace ? double(face) : double(PointOf(corner));
  if (!normalIndices.empty()) number = entry < normalIndices.size() ? normalIndices[entry] : -1;
  return number >= 0 && number < double(normals.size()) ? &normals[std::size_t(number)] : nullptr;
}

// One for each corner. Where none is given, a face is lit by the way it looks. Those that meet at no more than the
// crease angle look round.
std::vector<QORMathVectorf> VrmlFigures::MakeNormals(const std::vector<QORMathVector>& areas) const {
  std::vector<std::vector<std::size_t>> around(crease > 0 ? points.size() : 0);  // the faces at each point
  for (std::size_t face = 0; crease > 0 && face < areas.size(); ++face)
    for (std::size_t i = starts[face]; i < starts[face + 1]; ++i) around[PointOf(i)].push_back(face);
  std::vector<QORMathVectorf> made;
  for (std::size_t face = 0; face < areas.size(); ++face)
    for (std::size_t i = starts[face]; i < starts[face + 1]; ++i) {
      if (const QORMathVectorf* given = FindNormal(face, i)) {
        made.push_back(*given);
        continue;
      }
      QORMathVector sum = areas[face];
      if (crease > 0)
        for (std::size_t other : around[PointOf(i)])
          if (other != face && areas[face].GetAngleTo(areas[other]) <= crease) sum = sum + areas[other];
      made.emplace_back(sum);
      made.back().Normalize();
    }
  return made;
}

// Faces share their points when each of these has one normal. Else all corners are points of their own.
QOR3DFaceGP* VrmlFigures::MakeFaces() const {
  std::vector<int> triangles;
  std::vector<QORMathVector> areas;
  for (std::size_t face = 0; face < GetCount(); ++face) {
    qor::FilledPolygon filled = qor::FillPolygon(GetOutline(face));
    for (auto& triangle : filled.triangles)
      for (int corner : triangle) triangles.push_back(int(starts[face]) + corner);
    areas.push_back(filled.area);
  }
  if (triangles.empty()) return nullptr;
  if (!isNormalOfFace && normalIndices.empty() && normals.size() == points.size()) {
    for (int& corner : triangles) corner = int(PointOf(std::size_t(corner)));
    return new QOR3DFaceGP(points, normals, triangles);
  }
  std::vector<QORMathPointf> places;
  for (std::size_t i = 0; i < corners.size(); ++i) places.push_back(points[PointOf(i)]);
  return new QOR3DFaceGP(places, MakeNormals(areas), triangles);
}

void AddShape(const VrmlNode& shape, QORSurfacicRep& shapes) {
  const VrmlNode& geometry = shape.Get("geometry");
  const bool isLine = geometry.type == "IndexedLineSet";
  if (!isLine && geometry.type != "IndexedFaceSet") return;
  const QORGraphicAttributeSet look = LookOf(shape, isLine);
  auto add = [&](QORGraphicPrimitive* made) {
    if (!made) return;
    shapes.AddGeomFace(made, look);
    made->Release();
  };
  const VrmlFigures figures(geometry);
  if (!isLine) return add(figures.MakeFaces());
  for (std::size_t i = 0; i < figures.GetCount(); ++i)
    if (auto line = figures.GetOutline(i); line.size() > 1) add(new QOR3DPolylineGP(line));
}

QORRep_var GroupOf(const VrmlNode& transform);

// What a transform holds, also within other nodes.
void AddAll(const VrmlNode& node, QOR3DBagRep& group, QORSurfacicRep& shapes) {
  for (const VrmlNode& inner : node.nodes) {
    if (inner.type == "Transform")
      group.AddChild(GroupOf(inner));
    else if (inner.type == "Shape")
      AddShape(inner, shapes);
    else
      AddAll(inner, group, shapes);
  }
}

QORRep_var GroupOf(const VrmlNode& transform) {
  auto group = qor::Take(new QOR3DBagRep);
  auto shapes = qor::Take(new QORSurfacicRep);
  AddAll(transform, *group.operator->(), *shapes.operator->());
  group->SetMatrix(PlaceOf(transform));
  if (shapes->GetGPNumber()) group->AddChild(shapes);
  return group;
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
  std::string first;
  VrmlNode all;
  if (!std::getline(in, first) || first.rfind("#VRML V2.0", 0) || !VrmlReader(in).Read(all)) return nullptr;
  QORRep_var rep = GroupOf(all);
  rep->AddRef();
  return rep;
}
