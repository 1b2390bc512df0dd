// The paths that lead to features and to selected faces, edges and vertices of a part, as displays see them.
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/hierarchies.h"
#include "PartFacets/interfaces/QORIPathAccessUI.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartFacets/interfaces/QORIVisuHierarchy.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "features/QORIPathAccess.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "products/services.h"

class QORMechFeatPath : public qor::Answers<qor::Object, QORIPathAccess> {
  QOR_CLASS(QORMechFeatPath, QORBaseUnknown)

  QORPathElement* GetPathElement() override {
    auto* path = new QORPathElement;
    for (QORIVisuHierarchy_var step = GetImpl(); step; step = GetVisuFather(step)) path->AddFatherElement(step);
    return path;
  }
};
QOR_REGISTER(QORMechFeatPath, CodeExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORMechFeatPath, QORIPathAccess)

// A face feature stands below the feature that it was taken from.
class BrepFeatPathElem : public QORMechFeatPath {
  QOR_CLASS(BrepFeatPathElem, QORMechFeatPath)

  QORPathElement* GetPathElement() override {
    QORIPathAccess_var support = FindSupport();
    QORPathElement* path = support ? support->GetPathElement() : nullptr;
    if (path) path->AddChildElement(GetImpl());
    return path;
  }

 private:
  QORISpecObject_var FindSupport() {
    QORIMfBRep_var selection = GetImpl();
    QORISpecObject_var support = selection ? selection->GetSupport() : nullptr;
    QORISlaveGeometry_var slave = support;
    if (slave && slave->IsSlave()) support = slave->IsSlaveTo();
    if (!support) support = QORISpecObject_var(GetImpl())->GetFather();
    QORISpecObject_var father = support ? support->GetFather() : nullptr;
    return QORIShapeFeatureBody_var(support) && QORIShapeFeatureBody_var(father) ? father : support;
  }
};
QOR_REGISTER(BrepFeatPathElem, CodeExtension, "RidadudovaZavuzazUI", "GeometricalSubElement")

// --- In a product ---

static QORPathElement_var Merge(const QORPathElement_var& path, const QORPathElement_var& context) {
  QORPathElement* merged = nullptr;
  QORMMUIPathAnalyse::CreateMergedPath(path, context, merged);
  return merged ? qor::Take(merged) : nullptr;
}

// A part that is not on the context is looked for among the components beside it, first the one that the context is in.
static QORPathElement_var FindThroughInstances(const QORPathElement_var& path, const QORPathElement_var& context) {
  QORIPrtPart_var part = QORMMUIPathAnalyse(path).Search(QORIPrtPart::ClassId());
  QORISpecObject_var product = part ? part->GetRootProduct() : nullptr;
  if (!product || !QORMMUIPathAnalyse(context).Search(QORIProduct::ClassId())) return nullptr;
  auto instances = QORProdListAllVisualizableInstances(product);
  context->InitToLeafElement();
  context->NextFatherElement();
  QORBaseUnknown_var near = context->NextFatherElement();
  if (instances.Locate(near)) instances.InsertAt(1, near);
  for (auto& instance : instances)
    if (QORPathElement_var above = Merge(qor::PathOf(instance), context)) {
      path->AddFatherElement(instance);
      return Merge(path, above);
    }
  return nullptr;
}

class QORMechFeatPathUI : public qor::Answers<qor::Object, QORIPathAccessUI> {
  QOR_CLASS(QORMechFeatPathUI, QORBaseUnknown)

  HRESULT ExtractPathElement(QORPathElement* given, QORPathElement*& found) override {
    found = nullptr;
    QORPathElement_var path = qor::PathOf(GetImpl());
    if (!path) return E_FAIL;
    QORPathElement_var context = qor::Take(new QORPathElement(given));
    context->InitToTopElement();
    if (QORBaseUnknown* top = context->NextChildElement(); dynamic_cast<QORDocument*>(top)) context->RemoveElement();

    QORPathElement_var merged = Merge(path, context);
    if (!merged) merged = FindThroughInstances(path, context);
    uiTrace("QORMechFeatPathUI::ExtractPathElement");
    if (!merged) return E_FAIL;
    QORMMUIPathAnalyse(merged).Dump();
    merged->AddRef();
    found = merged;
    return S_OK;
  }
};
QOR_REGISTER(QORMechFeatPathUI, CodeExtension, "RidadudovaZavuzazUI", "MechanicalFeature", "QORBRepAccessImpl",
             "QORBrpObject")
QOR_ANSWERS(QORMechFeatPathUI, QORIPathAccessUI)
