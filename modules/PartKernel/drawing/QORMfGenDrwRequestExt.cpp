// Answers generated drawings: the bodies and sets of a part that are shown, their bodies and lines.
#include "PartFacets/interfaces/QORIBodyRequest.h"
#include "PartFacets/interfaces/QORIGenFeatureRequest.h"
#include "PartFacets/interfaces/QORIPartRequest.h"
#include "PartKernel/drawing/shown.h"
#include "PartKernel/drawing/trace.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORIGenBodyRequest.h"
#include "knowledge/outside/QORIGenPartRequest.h"

using Mode = QORUnicodeString;
using Objects = QORListValQORBaseUnknown_var;

class QORMfGenDrwRequestExt : public qor::Answers<qor::Object, QORIGenPartRequest> {
  QOR_CLASS(QORMfGenDrwRequestExt, QORBaseUnknown)

  int GetMainBody(const Mode& mode, QORBaseUnknown_var& body) override { return Part()->GetMainBody(mode, body); }

  int GetSolidBodies(const Mode& mode, Objects& bodies) override {
    Part()->GetSolidBodies(mode, bodies);
    return KeepShownTools(bodies);
  }

  int GetGeometricalSets(const Mode& mode, Objects& sets) override {
    Part()->GetGeometricalSets(mode, sets);
    return KeepShownTools(sets);
  }

  int GetAllBodies(const Mode& mode, Objects& bodies) override {
    Part()->GetAllBodies(mode, bodies);
    return KeepShownTools(bodies);
  }

  // 1 when the object is hidden.
  int IsShown(const QORISpecObject_var& object) const {
    if (!IsHidden(object)) return 0;
    requestTrace("+++++ (QORMfGenDrwRequestExt::IsShown) Le tool n est pas visualise : ", object);
    return 1;
  }

  int KeepShownTools(Objects& tools) const {
    RemoveWhere(tools, [&](const QORISpecObject_var& tool) {
      if (!IsShown(tool)) return false;
      requestTrace("+++++ On retire le Tool en propriete NoShow : ", tool);
      return true;
    });
    return 0;
  }

 private:
  QORIPartRequest_var Part() const { return GetImpl(); }
};
QOR_REGISTER(QORMfGenDrwRequestExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfGenDrwRequestExt, QORIGenPartRequest)

// --- Bodies and geometrical sets ---

class QORMfGenDrwBodyRequestExt : public qor::Answers<qor::Object, QORIGenBodyRequest> {
 public:
  int GetBodies(int, const Mode& mode, QORListValQORBody_var& bodies) override {
    Objects results;
    QORIBodyRequest_var(GetImpl())->GetResults(mode, results);
    return ListShownBodies(results, bodies);
  }

  int GetLines(int request, QORListPtrQORMathLine& lines) override {
    for (const QORIGenFeatureRequest_var child : qor::ChildrenOf(GetImpl(), QORIGenFeatureRequest::ClassName())) {
      QORListPtrQORMathLine own;
      child->GetLines(request, own);
      lines.Append(own);
    }
    return 0;
  }

  // 1 when the object is hidden.
  int IsShown(const QORISpecObject_var& object) const {
    if (!IsHidden(object)) return 0;
    requestTrace("+++++ (QORMfGenDrwBodyRequestExt::IsShown) Le feature n est pas visualise : ", object);
    return 1;
  }

  int ListShownBodies(const Objects& results, QORListValQORBody_var& bodies) const {
    for (auto& result : results)
      if (!IsShown(result)) bodies.Append(BodiesOf(result));
    return 0;
  }
};

class QORMfGenDrwPrtToolRequestExt : public QORMfGenDrwBodyRequestExt {
  QOR_CLASS(QORMfGenDrwPrtToolRequestExt, QORBaseUnknown)
};
QOR_REGISTER(QORMfGenDrwPrtToolRequestExt, DataExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMfGenDrwPrtToolRequestExt, QORIGenBodyRequest)

class QORMfGenDrwHsxToolRequestExt : public QORMfGenDrwBodyRequestExt {
  QOR_CLASS(QORMfGenDrwHsxToolRequestExt, QORBaseUnknown)
};
QOR_REGISTER(QORMfGenDrwHsxToolRequestExt, DataExtension, "RidadudovaZavuzaz", "HSXTool")
QOR_ANSWERS(QORMfGenDrwHsxToolRequestExt, QORIGenBodyRequest)
