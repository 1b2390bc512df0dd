// Answers the drafting generator: the part gives one request for each body and set that is shown, these give the bodies
// to draw and what their elements generate.
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIBodyRequest.h"
#include "PartFacets/interfaces/QORIPartRequest.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/drawing/shown.h"
#include "PartKernel/drawing/trace.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "geometry/QORGeoFactory.h"
#include "knowledge/outside/QORIDftGenContext.h"
#include "knowledge/outside/QORIDftGenRequest.h"
#include "system/QORIUnknownList.h"

using Objects = QORListValQORBaseUnknown_var;

class QORMfDftGenUtilities : public qor::Answers<qor::Object, QORIDftGenRequest> {
 public:
  HRESULT GetToolRequests(QORIDftGenContext*, QORDftToolRequest*&, int&) override { return E_NOTIMPL; }

  HRESULT GetBodyRecords(QORIDftGenContext*, QORDftBodyRecord*&, int&) override { return E_NOTIMPL; }

  HRESULT Reserved3(void*, void*, void*) override { return E_NOTIMPL; }

  HRESULT Reserved4(void*, void*, void*, void*, void*) override { return E_NOTIMPL; }

  HRESULT Reserved5() override { return E_NOTIMPL; }

  HRESULT ListGeneratedItems(void*, void*, void*, QORIUnknownList**) override { return E_NOTIMPL; }

  // 1 when the object is hidden.
  int IsShown(const QORISpecObject_var& object) const {
    if (!IsHidden(object)) return 0;
    requestTrace("+++++ (QORMfDftGenUtilities::IsShown) Le feature n est pas visualise : ", object);
    return 1;
  }

  void KeepShownObjectsInList(Objects& objects) const {
    RemoveWhere(objects, [&](const QORISpecObject_var& object) {
      if (!IsShown(object)) return false;
      requestTrace("+++++ (QORMfDftGenUtilities::KeepShownObjectsInList) On retire l objet en propriete NoShow : ",
                   object);
      return true;
    });
  }

  void KeepShownDftGenRequestFeatures(QORListValQORISpecObject_var& features) const;

  static int HasOption(const char* option, QORIDftGenContext* context) {
    QORListValQORUnicodeString options;
    return context->GetOptions(options) == S_OK && options.Locate(option);
  }

  static QORUnicodeString GetRequestMode(QORIDftGenContext* context) {
    return HasOption(MfUnfolded, context) ? MfUnfolded : "";
  }
};

void QORMfDftGenUtilities::KeepShownDftGenRequestFeatures(QORListValQORISpecObject_var& features) const {
  RemoveWhere(features, [&](const QORISpecObject_var& feature) {
    bool answers = !!QORIDftGenRequest_var(feature);
    if (answers && !IsShown(feature)) return false;
    requestTrace(
        answers ? "+++++ (QORMfDftGenUtilities::KeepShownDftGenRequestFeatures) On retire l objet en No Show adherant "
                  "a QORIDftGenRequest : "
                : "+++++ (QORMfDftGenUtilities::KeepShownDftGenRequestFeatures) On retire l objet n adherant pas a "
                  "QORIDftGenRequest : ",
        feature);
    return true;
  });
}

class QORMfDftGenRequestPartExt : public QORMfDftGenUtilities {
  QOR_CLASS(QORMfDftGenRequestPartExt, QORBaseUnknown)

  HRESULT GetToolRequests(QORIDftGenContext* context, QORDftToolRequest*& requests, int& count) override {
    if (!context) return E_FAIL;
    QORUnicodeString mode = GetRequestMode(context);
    QORIPartRequest_var part = GetImpl();
    Objects tools;
    part->GetSolidBodies(mode, tools);
    part->GetGeometricalSets(mode, tools);
    KeepShownObjectsInList(tools);
    count = tools.Size();
    requests = new QORDftToolRequest[count];
    for (int i = 0; i < count; ++i) requests[i].request = tools[i + 1];
    return S_OK;
  }
};
QOR_REGISTER(QORMfDftGenRequestPartExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfDftGenRequestPartExt, QORIDftGenRequest)

// --- Bodies and geometrical sets ---

namespace {
class ToolRequest : public QORMfDftGenUtilities {
 public:
  HRESULT GetBodyRecords(QORIDftGenContext* context, QORDftBodyRecord*& records, int& count) override;
  HRESULT ListGeneratedItems(void* input1, void* input2, void* input3, QORIUnknownList** items) override;
};
}  // namespace

HRESULT ToolRequest::GetBodyRecords(QORIDftGenContext* context, QORDftBodyRecord*& records, int& count) {
  if (!context) return E_FAIL;
  Objects results;
  QORIBodyRequest_var(GetImpl())->GetResults(GetRequestMode(context), results);
  KeepShownObjectsInList(results);
  std::vector<QORDftBodyRecord> found;
  for (QORISpecObject_var result : results) {
    QORIPrtContainer_var container = result->GetFeatContainer();
    for (auto& body : BodiesOf(result)) found.push_back({body, result, container->GetGeometryContainer(), {}});
  }
  count = int(found.size());
  records = new QORDftBodyRecord[count];
  std::ranges::copy(found, records);
  return S_OK;
}

HRESULT ToolRequest::ListGeneratedItems(void* input1, void* input2, void* input3, QORIUnknownList** items) {
  if (!input1 || !input2 || !items) return E_FAIL;
  QORListValQORISpecObject_var elements = qor::DescendantsOf(GetImpl(), QORI3DGeometricalElement::ClassName());
  KeepShownDftGenRequestFeatures(elements);

  auto* all = new QORIUnknownListImpl;
  *items = all->As<QORIUnknownList>();
  unsigned int end = 0;
  for (const QORIDftGenRequest_var element : elements) {
    QORIUnknownList* own = nullptr;
    if (element->ListGeneratedItems(input1, input2, input3, &own) != S_OK || !own) continue;
    QORIUnknownList_var held = qor::Take(own);
    unsigned int count = 0;
    held->Count(&count);
    for (unsigned int i = 0; i < count; ++i) {
      QORBaseUnknown* item = nullptr;
      if (held->Item(i, &item) == S_OK) all->Add(end++, qor::Take(item));
    }
  }
  return S_OK;
}

class QORMfDftGenRequestPrtToolExt : public ToolRequest {
  QOR_CLASS(QORMfDftGenRequestPrtToolExt, QORBaseUnknown)
};
QOR_REGISTER(QORMfDftGenRequestPrtToolExt, DataExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMfDftGenRequestPrtToolExt, QORIDftGenRequest)

class QORMfDftGenRequestHsxToolExt : public ToolRequest {
  QOR_CLASS(QORMfDftGenRequestHsxToolExt, QORBaseUnknown)
};
QOR_REGISTER(QORMfDftGenRequestHsxToolExt, DataExtension, "RidadudovaZavuzaz", "HSXTool")
QOR_ANSWERS(QORMfDftGenRequestHsxToolExt, QORIDftGenRequest)
