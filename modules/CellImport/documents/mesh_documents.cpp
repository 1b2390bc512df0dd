// Documents of meshes: each reads its file in the unit that its setting tells.
#include "CellImport/documents/QORxxxDocument.h"
#include "CellImport/facets/readers.h"
#include "scene/QORVisuController.h"

#define MESH_DOCUMENT(C, TYPE, UNIT, READ)                                \
  class C : public QORxxxDocument {                                       \
    QOR_CLASS(C, QORBaseUnknown)                                          \
    void Load(const char* path, unsigned char) override {                 \
      QORVisuController::SetLODUsageMode(1);                              \
      QORVisSetLODMode(1);                                                \
      Show(READ(path, MergePoints | MakeLevels, double(ReadUnit(UNIT)))); \
    }                                                                     \
  };                                                                      \
  QOR_REGISTER(C, DataExtension, "RoamsceneFormats", TYPE)                \
  QOR_REP_DOCUMENT(C)

static QORRep* ReadSlpFile(const char* path, int flags, double unit) {
  return QORNavReadSLP(path, flags, unit, nullptr);
}

MESH_DOCUMENT(QORbyuDocument, "byu", "BYUUnits", QORNavReadBYU)
MESH_DOCUMENT(QORiffDocument, "iff", "IFFUnits", QORNavReadIFF)
MESH_DOCUMENT(QORobjDocument, "obj", "OBJUnits", QORNavReadOBJ)
MESH_DOCUMENT(QORslpDocument, "slp", "SLPUnits", ReadSlpFile)
MESH_DOCUMENT(QORstlDocument, "stl", "STLUnits", QORNavReadSTL)
