// Geometrical elements write themselves to the modeler's trace.
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/interfaces/QORIDump.h"

class QORMfGeomElemDump : public qor::Answers<QORMfGeometricalElement, QORIDump> {
  QOR_CLASS(QORMfGeomElemDump, QORMfGeometricalElement)

  void Dump(int level) override { QORMfBRepDump::DumpFeature(GetImpl(), level); }
};
QOR_REGISTER(QORMfGeomElemDump, DataExtension, "RidadudovaZavuzaz", "GeometricalElement")
QOR_ANSWERS(QORMfGeomElemDump, QORIDump)
