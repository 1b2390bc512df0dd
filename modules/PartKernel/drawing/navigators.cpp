// Leads drawings through a part: to the neighbours of a feature and to what stands for its result.
#include <memory>

#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/drawing/shown.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIStructureAnalyse.h"
#include "knowledge/outside/QORISpecNavigator.h"

using Objects = QORListValQORBaseUnknown_var;
using Mode = QORUnicodeString;

// --- Geometrical elements ---

using Analysis = void (QORIStructureAnalyse::*)(const char*, Objects&);

static Objects Neighbours(const QORIStructureAnalyse_var& feature, Analysis analysis) {
  Objects found;
  if (feature) (feature.operator->()->*analysis)(QORISpecObject::ClassName(), found);
  return found;
}

static void AppendElements(const Objects& from, Objects& to) {
  for (auto& object : from)
    if (QORI3DGeometricalElement_var(object)) to.Append(object);
}

class QORMf3DGenNavigator : public qor::Answers<qor::Object, QORISpecNavigator> {
  QOR_CLASS(QORMf3DGenNavigator, QORBaseUnknown)

  int ListNavigationParents(int, Objects& parents) override {
    AppendElements(Neighbours(GetImpl(), &QORIStructureAnalyse::AnalyseDirectParents), parents);
    return 0;
  }

  int ListNavigationChildren(int, Objects& children) override {
    AppendElements(Neighbours(GetImpl(), &QORIStructureAnalyse::AnalyseDirectChildren), children);
    return 0;
  }

  // The end of the elements that each have one child alone.
  int GetNavigationResult(const Mode& mode, QORBaseUnknown_var& node, QORBaseUnknown_var& result) override {
    QORBaseUnknown_var end;
    Objects children = Neighbours(GetImpl(), &QORIStructureAnalyse::AnalyseDirectChildren);
    while (children.Size() == 1 && QORI3DGeometricalElement_var(children[1])) {
      end = children[1];
      children = Neighbours(end, &QORIStructureAnalyse::AnalyseDirectChildren);
    }
    node = end;
    result = mode == MfUnfolded ? QORBaseUnknown_var() : end;
    return 0;
  }
};
QOR_REGISTER(QORMf3DGenNavigator, CodeExtension, "RidadudovaZavuzaz", "GeometricalElement3D")
QOR_ANSWERS(QORMf3DGenNavigator, QORISpecNavigator)

// --- Shape features ---

// The nearest body above, then the one that took it in, and so on.
static QORIMechanicalTool_var OutermostBody(const QORISpecObject_var& feature) {
  QORIMechanicalTool_var body;
  for (QORISpecObject_var father = feature->GetFather(); father && !body; father = father->GetFather()) body = father;
  while (body) {
    QORISpecObject_var consumer = body->GetBooleanOperation();
    QORIMechanicalTool_var outer = consumer ? consumer->GetFather() : nullptr;
    if (!outer) break;
    body = outer;
  }
  return body;
}

static void ReadResult(const QORISpecObject_var& owner, const char* name, QORBaseUnknown_var& result) {
  if (QORISpecAttribute_var attribute = owner ? owner->GetAttribute(name) : nullptr)
    result = attribute->GetSpecObject();
}

class QORMfShapeGenNavigator : public qor::Answers<qor::Object, QORISpecNavigator> {
  QOR_CLASS(QORMfShapeGenNavigator, QORBaseUnknown)

  int ListNavigationParents(int, Objects& parents) override {
    if (auto previous = QORIShapeFeatureBody_var(GetImpl())->GetPreviousShape()) parents.Append(previous);
    return 0;
  }

  int ListNavigationChildren(int, Objects& children) override {
    if (auto next = QORIShapeFeatureBody_var(GetImpl())->GetNextShape()) children.Append(next);
    return 0;
  }

  int GetNavigationResult(const Mode& mode, QORBaseUnknown_var& node, QORBaseUnknown_var& result) override {
    QORIMechanicalTool_var body = OutermostBody(GetImpl());
    QORISpecObject_var last = body ? body->GetLastShapeFeature() : nullptr;
    node = last;
    if (mode == MfUnfolded)
      ReadResult(last, MaResultOUTFlat, result);
    else
      ReadResult(body, MaResultOUT, result);
    return 0;
  }
};
QOR_REGISTER(QORMfShapeGenNavigator, CodeExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeGenNavigator, QORISpecNavigator)

class QORMfSolidGenNavigator : public QORMfShapeGenNavigator {
  QOR_CLASS(QORMfSolidGenNavigator, QORBaseUnknown)

  int ListNavigationParents(int, Objects&) override { return 0; }

  // The last solid of a body is its own result.
  int GetNavigationResult(const Mode& mode, QORBaseUnknown_var& node, QORBaseUnknown_var& result) override {
    QORMfShapeGenNavigator::GetNavigationResult(mode, node, result);
    if (node == GetImpl()) result = mode == MfUnfolded ? QORBaseUnknown_var() : node;
    return 0;
  }
};
QOR_REGISTER(QORMfSolidGenNavigator, CodeExtension, "RidadudovaZavuzaz", "Solid")
QOR_ANSWERS(QORMfSolidGenNavigator, QORISpecNavigator)
