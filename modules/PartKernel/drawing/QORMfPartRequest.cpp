// Which bodies and geometrical sets of a part are drawn, and the results of each.
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIBodyRequest.h"
#include "PartFacets/interfaces/QORIPartRequest.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/drawing/shown.h"
#include "PartKernel/drawing/trace.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "features/QORIDescendants.h"

using Mode = QORUnicodeString;
using Objects = QORListValQORBaseUnknown_var;

class QORMfPartRequest : public qor::Answers<qor::Object, QORIPartRequest> {
  QOR_CLASS(QORMfPartRequest, QORBaseUnknown)

  HRESULT GetMainBody(const Mode&, QORBaseUnknown_var& body) override {
    body = QORIPrtPart_var(GetImpl())->GetMainTool();
    return S_OK;
  }

  HRESULT GetSolidBodies(const Mode& mode, Objects& bodies) override { return Append(mode, Bodies(), bodies); }

  HRESULT GetGeometricalSets(const Mode& mode, Objects& sets) override { return Append(mode, Sets(), sets); }

  HRESULT GetAllBodies(const Mode& mode, Objects& bodies) override {
    Objects all;
    Append(mode, Bodies(), all);
    Append(mode, Sets(), all);
    for (QORISpecObject_var tool : all) {
      bodies.Append(tool);
      requestTrace("+++++ Nom du Tool ajoute (QORMfPartRequest::GetAllBodies) : ", tool);
    }
    return S_OK;
  }

  void KeepUnfoldedTools(const Mode& mode, QORListValQORISpecObject_var& tools) const;

 private:
  QORListValQORISpecObject_var Bodies() const { return qor::ChildrenOf(GetImpl(), QORIMechanicalTool::ClassName()); }

  QORListValQORISpecObject_var Sets() const { return qor::DescendantsOf(GetImpl(), QORIHSXTool::ClassName()); }

  HRESULT Append(const Mode& mode, QORListValQORISpecObject_var tools, Objects& drawn) const;
};
QOR_REGISTER(QORMfPartRequest, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfPartRequest, QORIPartRequest)

void QORMfPartRequest::KeepUnfoldedTools(const Mode& mode, QORListValQORISpecObject_var& tools) const {
  if (!(mode == MfUnfolded)) return;
  RemoveWhere(tools, [](const QORISpecObject_var& tool) {
    QORISpecAttribute_var flat = tool->GetAttribute(MaResultOUTFlat);
    return !flat || !flat->TestValue();
  });
}

// A body that another one has taken in is no longer drawn.
HRESULT QORMfPartRequest::Append(const Mode& mode, QORListValQORISpecObject_var tools, Objects& drawn) const {
  KeepUnfoldedTools(mode, tools);
  for (auto& tool : tools)
    if (QORIMechanicalTool_var body = tool; !body || !body->GetBooleanOperation()) drawn.Append(tool);
  return S_OK;
}

// --- Results of one body or set ---

class QORMfPrtToolRequest : public qor::Answers<qor::Object, QORIBodyRequest> {
  QOR_CLASS(QORMfPrtToolRequest, QORBaseUnknown)

  HRESULT GetResults(const Mode& mode, Objects& results) override {
    QORISpecObject_var body = GetImpl();
    QORISpecAttribute_var attribute = body->GetAttribute(mode == MfUnfolded ? MaResultOUTFlat : MaResultOUT);
    if (QORISpecObject_var result = attribute ? attribute->GetSpecObject() : nullptr) results.Append(result);
    return S_OK;
  }
};
QOR_REGISTER(QORMfPrtToolRequest, DataExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMfPrtToolRequest, QORIBodyRequest)

class QORMfHsxToolRequest : public qor::Answers<qor::Object, QORIBodyRequest> {
  QOR_CLASS(QORMfHsxToolRequest, QORBaseUnknown)

  HRESULT GetResults(const Mode& mode, Objects& results) override {
    if (mode == MfUnfolded) return S_OK;
    for (auto& element : qor::ChildrenOf(GetImpl(), QORI3DGeometricalElement::ClassName())) results.Append(element);
    return S_OK;
  }
};
QOR_REGISTER(QORMfHsxToolRequest, DataExtension, "RidadudovaZavuzaz", "HSXTool")
QOR_ANSWERS(QORMfHsxToolRequest, QORIBodyRequest)
