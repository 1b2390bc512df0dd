// Documents of meshes: each reads its file in the unit that its setting tells.
#include "CellImport/documents/QORxxxDocument.h"
#include "CellImport/facets/readers.h"
#include "ForeignPrefs/mesh_formats.h"
#include "scene/QORVisuController.h"

#define MESH_DOCUMENT(SUFFIX, NAME)                                                            \
  class QOR##SUFFIX##Document : public QORxxxDocument {                                        \
    QOR_CLASS(QOR##SUFFIX##Document, QORBaseUnknown)                                           \
    void Load(const char* path, unsigned char) override {                                      \
      QORVisuController::SetLODUsageMode(1);                                                   \
      QORVisSetLODMode(1);                                                                     \
      Show(QORNavRead##NAME(path, MergePoints | MakeLevels, double(ReadUnit(#NAME "Units")))); \
    }                                                                                          \
  };                                                                                           \
  QOR_REGISTER(QOR##SUFFIX##Document, DataExtension, "RoamsceneFormats", #SUFFIX)              \
  QOR_REP_DOCUMENT(QOR##SUFFIX##Document)

MESH_FORMATS(MESH_DOCUMENT)
MESH_DOCUMENT(iff, IFF)  // only opened, in the unit of the file
