#include "CellImport/assemblies/building.h"

#include <algorithm>
#include <filesystem>

#include "CellImport/assemblies/attributes.h"
#include "NumKit/QORMathTransformation.h"
#include "features/QORIGraphicProperties.h"
#include "products/QORIAProduct.h"
#include "products/QORIAsmPiecesFactory.h"
#include "products/services.h"

using namespace foreign;

namespace {
struct Root {
  QORIProduct_var reference;
  QORMathTransformation place;
};

struct Import {
  QORIContainer_var container;
  QORIProduct_var father;
  std::vector<QORIProduct_var> levels;
  std::vector<Root> roots;  // what was told while there was no level
} import;

struct Named {
  QORUnicodeString name, suffix;
};

// A product at its place in the tree, just made or made before.
struct Piece {
  QORIProduct_var instance, reference;
  Built result = Created;
};
}  // namespace

void SetRootContainer(QORIContainer* container, QORIProduct* father) {
  import = {};
  import.container = container;
  import.father = father;
}

void FinishImport(QORIProduct*& product) {
  QORIAProduct_var assembly = import.father;
  QORIProduct_var last;
  for (auto& [reference, place] : import.roots) {
    QORIProduct_var added = assembly ? assembly->AddComponent(reference) : reference;
    last = added;
    QORIMovable_var movable = assembly ? added : QORIProduct_var();
    if (movable) movable->PutAt(place, import.father->ReferenceOf(), 1);
  }
  product = last;
  if (product) product->AddRef();
  import = {};
}

// ---- products

static Built AddKnown(Piece& piece) {
  if (import.levels.empty()) {
    import.roots.push_back({piece.reference, {}});
    return Known;
  }
  const QORIProduct_var& father = import.levels.back();
  if (PrdTestCycle(piece.reference, father, 1)) return Cyclic;
  piece.instance = QORIAProduct_var(father)->AddComponent(piece.reference);
  return piece.instance ? Known : Failed;
}

static Piece MakePiece(QORUnicodeString name) {
  Piece piece;
  piece.reference = PrdFindImported(name, import.container, import.father);
  if (piece.reference) {
    piece.result = AddKnown(piece);
    return piece;
  }
  QORIAsmPiecesFactory_var factory = import.container;
  if (!import.levels.empty())
    piece.instance = QORIAProduct_var(import.levels.back())->AddNewProduct(name);
  else if (factory)
    piece.instance = factory->CreateProduct(name, 1, nullptr);
  if (!piece.instance) piece.result = Failed;
  if (piece.instance) piece.reference = piece.instance->ReferenceOf();
  if (piece.instance && !piece.reference) piece.result = WithoutReference;
  if (import.levels.empty() && piece.reference) {
    import.roots.push_back({piece.reference, {}});
    piece.instance = nullptr;  // a root has no place of its own
  }
  return piece;
}

static void Place(const Piece& piece, const double place[12], QORIMovable_var* out) {
  QORMathTransformation given(place, 12);
  if (!piece.instance) import.roots.back().place = given;
  QORIMovable_var movable = piece.instance;
  if (movable) movable->PutAt(given, QORBaseUnknown_var(piece.instance->FatherOf()), 1);
  if (movable && out) *out = movable;
}

// One that is missing is told to people as such, and shown once it is there.
static void AddShapeFile(const Piece& piece, const char* path, const char* fileType, const QORUnicodeString& suffix) {
  std::error_code failed;
  const bool isMissing = *path && !std::filesystem::exists(path, failed);
  if (!isMissing && (!std::filesystem::is_regular_file(path, failed) || !std::filesystem::file_size(path, failed)))
    return;
  QORUnicodeString type = fileType ? QORUnicodeString(fileType) : suffix.IsEmpty() ? QORUnicodeString(" ") : suffix;
  piece.reference->AddShape(type, std::filesystem::absolute(path).string(), "", 1);
}

// ---- names

// "part.prt.3" is the third version of "part.prt".
static Named NameOf(const char* path, const char* fileType, const char* name, bool hasVersion) {
  std::string whole = name ? name : std::filesystem::path(path).filename().string();
  std::size_t dot = fileType ? std::string::npos : whole.rfind('.');
  if (dot == std::string::npos) return {whole, ""};
  std::string suffix = whole.substr(dot + 1);
  whole.erase(dot);
  bool isNumber = !suffix.empty() && std::ranges::all_of(suffix, [](char c) { return c >= '0' && c <= '9'; });
  if (hasVersion && isNumber && suffix != "0" && whole.ends_with(".prt"))
    return {whole.substr(0, whole.size() - 4), "prt"};
  return {whole, suffix};
}

// ---- levels and parts

static int PushLevel(const Named& named, const char* path, const double place[12], int hasShape,
                     QORIMovable_var* movable, const char* fileType) {
  Piece piece = MakePiece(named.name);
  if (piece.result > Known) return piece.result;
  if (piece.result == Created && hasShape) AddShapeFile(piece, path, fileType, named.suffix);
  if (piece.result == Created && fileType) MarkRobotCell(piece.reference, fileType, path);
  Place(piece, place, movable);
  if (piece.result == Created) import.levels.push_back(piece.reference);
  return piece.result;
}

int PushAssemblyFileLevel(const char* path, const double place[12], int, int hasShape, QORIMovable_var* movable,
                          const char* fileType, const char* name) {
  return PushLevel(NameOf(path, fileType, name, false), path, place, hasShape, movable, fileType);
}

int PushAssemblyLevel(const char* name, const double place[12], QORIMovable_var* movable) {
  return PushLevel({name, ""}, name, place, 0, movable, nullptr);
}

int PopAssemblyLevel() {
  if (!import.levels.empty()) import.levels.pop_back();
  return 0;
}

int AddPart(const char* path, const double place[12], QORIMovable_var* movable, const char* fileType, const char* name,
            int shown) {
  Named named = NameOf(path, fileType, name, true);
  Piece piece = MakePiece(named.name);
  if (piece.result > Known) return piece.result;
  if (piece.result == Created) {
    AddShapeFile(piece, path, fileType, named.suffix);
    ImportAttributes(piece.reference, path, named.suffix);
    if (fileType && std::string(fileType) == "pdb") MarkRobotCell(piece.reference, "MrlPart", path);
  }
  Place(piece, place, movable);
  if (!shown && piece.reference)
    for (const QORIGraphicProperties_var instance : QORProdListAllVisualizableInstances(piece.reference))
      if (instance) instance->SetShowAttribut(0);
  return 0;
}
