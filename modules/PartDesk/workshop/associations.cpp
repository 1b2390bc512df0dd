// The workbenches in which elements and bodies of a part are worked on.
#include "PartDesk/interfaces/QORIWorkbenchAssociate.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "features/QORISpecObject.h"

static int Append(QORListValQORString& names, std::initializer_list<const char*> added) {
  for (const char* name : added) names.Append(name);
  return 0;
}

static int AppendThoseOfBodies(QORListValQORString& names) { return Append(names, {"PrtCfg", "FolWorkshop"}); }

static int AppendThoseOfSets(QORListValQORString& names) {
  return Append(names, {"QORLoftformWorkbench", "QORHSXUIWorkbench"});
}

class QORMechGeomWorkbenchAssociate : public qor::Answers<qor::Object, QORIWorkbenchAssociate> {
  QOR_CLASS(QORMechGeomWorkbenchAssociate, QORBaseUnknown)

  int ListWorkbenches(QORListValQORString& names) override {
    QORISpecObject_var element = GetImpl();
    QORISpecObject_var father = element ? element->GetFather() : nullptr;
    if (!father) return 0;
    return QORIMechanicalTool_var(father) ? AppendThoseOfBodies(names) : AppendThoseOfSets(names);
  }
};
QOR_REGISTER(QORMechGeomWorkbenchAssociate, CodeExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS(QORMechGeomWorkbenchAssociate, QORIWorkbenchAssociate)

class QORMechToolWorkbenchAssociate : public qor::Answers<qor::Object, QORIWorkbenchAssociate> {
  QOR_CLASS(QORMechToolWorkbenchAssociate, QORBaseUnknown)

  int ListWorkbenches(QORListValQORString& names) override {
    if (GetImpl()->IsAKindOf(MfTool)) return AppendThoseOfBodies(names);
    if (GetImpl()->IsAKindOf(MfHSXTool)) return AppendThoseOfSets(names);
    return 0;
  }
};
QOR_REGISTER(QORMechToolWorkbenchAssociate, CodeExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMechToolWorkbenchAssociate, QORIWorkbenchAssociate)
