// How displays see the features of a part: a body that a boolean operation uses hangs below that operation.
#include "PartDesk/services/hierarchies.h"

#include <memory>

#include "PartDesk/services/QORMMUIFeatureEnumerator.h"
#include "PartFacets/interfaces/QORIVisuHierarchy.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORISketch.h"

class QORMechFeatHierarchy : public qor::Answers<qor::Object, QORIVisuHierarchy> {
  QOR_CLASS(QORMechFeatHierarchy, QORBaseUnknown)

  HRESULT GetChildren(QORVisuIterator*& children) override {
    children = nullptr;
    QORListValQORISpecObject_var all, shown;
    if (QORIDescendants_var descendants = GetImpl()) descendants->GetDirectChildren("QORISpecObject", all);
    if (!all.Size()) return E_FAIL;
    for (auto& child : all)
      if (IsShown(child)) shown.Append(child);
    children = new QORMMUIFeatureEnumerator(shown);
    return S_OK;
  }

  HRESULT GetParent(QORVisuIterator*& fathers) override {
    QORISpecObject_var father = GetVisuFather();
    fathers = father ? new QORMMUIFeatureEnumerator(father) : nullptr;
    return father ? S_OK : E_FAIL;
  }

 protected:
  virtual QORISpecObject_var GetVisuFather() { return QORISpecObject_var(GetImpl())->GetFather(); }

  virtual bool IsShown(const QORISpecObject_var&) { return true; }
};
QOR_REGISTER(QORMechFeatHierarchy, CodeExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORMechFeatHierarchy, QORIVisuHierarchy)

class QORMechPartHierarchy : public QORMechFeatHierarchy {
  QOR_CLASS(QORMechPartHierarchy, QORMechFeatHierarchy)

 protected:
  bool IsShown(const QORISpecObject_var& child) override { return !child->IsSubTypeOf("PositionedMaterial"); }
};
QOR_REGISTER(QORMechPartHierarchy, CodeExtension, "RidadudovaZavuzazUI", "MechanicalPart")

class QORMechToolHierarchy : public QORMechFeatHierarchy {
  QOR_CLASS(QORMechToolHierarchy, QORBaseUnknown)

 protected:
  QORISpecObject_var GetVisuFather() override {
    QORISpecObject_var operation = OperationOn(GetImpl());
    return operation && !Contains(operation) ? operation : QORMechFeatHierarchy::GetVisuFather();
  }

 private:
  static QORISpecObject_var OperationOn(const QORIMechanicalTool_var& body) {
    return body ? body->GetBooleanOperation() : nullptr;
  }

  // Bodies that take each other in cannot be built. They still have to stand somewhere, and a hierarchy has an end.
  bool Contains(QORISpecObject_var operation) {
    QORListValQORISpecObject_var met;
    for (; operation && !met.Locate(operation); operation = OperationOn(operation->GetFather())) {
      if (operation->GetFather() == GetImpl()) return true;
      met.Append(operation);
    }
    return false;
  }
};
QOR_REGISTER(QORMechToolHierarchy, CodeExtension, "RidadudovaZavuzazUI", "MechanicalTool")
QOR_ANSWERS(QORMechToolHierarchy, QORIVisuHierarchy)

// --- Asked by displays ---

static QORListValQORISpecObject_var Ask(const QORIVisuHierarchy_var& object,
                                        HRESULT (QORIVisuHierarchy::*side)(QORVisuIterator*&)) {
  QORListValQORISpecObject_var all;
  QORVisuIterator* given = nullptr;
  if (object) (object->*side)(given);
  std::unique_ptr<QORVisuIterator> iterator(given);
  while (QORBaseUnknown* next = iterator ? iterator->Next() : nullptr) all.Append(next);
  return all;
}

QORISpecObject_var GetVisuFather(const QORBaseUnknown_var& object) {
  auto fathers = Ask(object, &QORIVisuHierarchy::GetParent);
  return fathers.First();
}

QORListValQORISpecObject_var ListVisuChildren(const QORBaseUnknown_var& object) {
  return Ask(object, &QORIVisuHierarchy::GetChildren);
}

bool IsInSketch(QORISpecObject_var feature) {
  while (feature && !QORISketch_var(feature)) feature = feature->GetFather();
  return bool(feature);
}
