// Libraries, families, materials and positioned materials pass on what happens to what they hold.
#include "FinishModel/shared/trace.h"
#include "features/notices/QORExtIModelEvents.h"

#define QOR_MATERIAL_EVENTS(CLASS, TYPE)               \
  class CLASS : public QORExtIModelEvents {            \
    QOR_CLASS(CLASS, QORExtIModelEvents)               \
    materials::Lifetime lifetime{#CLASS};              \
  };                                                   \
  QOR_REGISTER(CLASS, DataExtension, "Material", TYPE) \
  QOR_ANSWERS(CLASS, QORIModelEvents)
QOR_MATERIAL_EVENTS(QORMatLibraryVisuEvents, "LibraryFeature")
QOR_MATERIAL_EVENTS(QORMatFamilyVisuEvents, "FamilyFeature")
QOR_MATERIAL_EVENTS(QORMatMaterialVisuEvents, "MaterialFeature")
QOR_MATERIAL_EVENTS(QORMatPositionedMaterialVisuEvents, "PositionedMaterial")
