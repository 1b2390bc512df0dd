// The cells of a feature that is there already as a feature of another kind, or on another support.
#include "PartKernel/brep/brep_kinds.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRepPriv.h"
#include "PartKernel/interfaces/QORIMfBorderFvertex.h"
#include "PartKernel/interfaces/QORIMfBorderRedge.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"
#include "PartKernel/interfaces/QORIMfIntersectionBRep.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIMfSuperBRep.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORIMfWireFvertex.h"
#include "PartKernel/interfaces/QORIMfWireRedge.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/selection/reference_words.h"
#include "features/QORISpecObject.h"

template <class... Kind>
static bool IsOneOf(const QORIMfBRep_var& brep) {
  MfAssert(brep, "!!brep");
  return (bool(qor::Var<Kind>(brep)) || ...);
}

static QORBaseUnknown_var SupportFor(const QORIMfBRep_var& brep, const QORBaseUnknown_var& given) {
  return QORIGeometricalElement_var(given) ? given : brep->GetSupport();
}

static QORIRSur_var FirstFace(const QORIMfBRep_var& brep, int side) {
  QORListPtrQORIRSur faces = brep->ListRSurs(side);
  QORIRSur_var first = faces.First();
  for (QORIRSur* face : faces) face->Release();
  return first;
}

// --- Functional features: a relimited one goes back to the feature that made its faces ---

QORIMfFsur_var QORMfBRepFactory::CreateFsurFromBRep(BRep brep) {
  if (IsOneOf<QORIMfFsur>(brep)) return CreateFromLabel(fsur, brep->GetExtendedLabel(), brep->GetSupport());
  QORIRSur_var face = IsOneOf<QORIMfRsur>(brep) ? FirstFace(brep, 0) : nullptr;
  return face ? CreateFsur(face, 0, nullptr) : nullptr;
}

QORIMfFedge_var QORMfBRepFactory::CreateFedgeFromBRep(BRep brep) {
  if (IsOneOf<QORIMfFedge>(brep)) return CreateFromLabel(fedge, brep->GetExtendedLabel(), brep->GetSupport());
  if (!IsOneOf<QORIMfRedge>(brep)) return nullptr;
  const QORIGeometricalElement_var element = brep->GetSupportGeometricalElement(nullptr);
  QORListValQORBaseUnknown_var edges;
  if (element)
    Flush(qor::Guard(
        [&] { edges = QORBRepDecode(MfLabelBRepExtension + brep->GetExtendedLabel(), element->GetScope()); }));
  return edges.Size() ? CreateFedge(edges[1], 0, nullptr) : nullptr;
}

QORIMfFvertex_var QORMfBRepFactory::CreateFvertexFromBRep(BRep brep) {
  if (!IsOneOf<QORIMfFvertex>(brep)) return nullptr;
  return CreateFromLabel(fvertex, brep->GetExtendedLabel(), brep->GetSupport());
}

QORIMfBorderFvertex_var QORMfBRepFactory::CreateBorderFvertexFromBRep(BRep brep) {
  if (!IsOneOf<QORIMfBorderFvertex>(brep)) return nullptr;
  return CreateFromLabel(borderFvertex, brep->GetExtendedLabel(), brep->GetSupport());
}

QORIMfWireFvertex_var QORMfBRepFactory::CreateWireFvertexFromBRep(BRep brep) {
  if (!IsOneOf<QORIMfWireFvertex>(brep)) return nullptr;
  return CreateFromLabel(wireFvertex, brep->GetExtendedLabel(), brep->GetSupport());
}

// --- Relimited features, on the support given or the one that is there ---

QORIMfRsur_var QORMfBRepFactory::CreateRsurFromBRep(BRep brep, Support support) {
  if (!IsOneOf<QORIMfFsur, QORIMfRsur>(brep)) return nullptr;
  return CreateFromLabel(rsur, brep->GetExtendedLabel(), SupportFor(brep, support));
}

QORIMfBorderRedge_var QORMfBRepFactory::CreateBorderRedgeFromBRep(BRep brep, Support support) {
  if (!IsOneOf<QORIMfBorderRedge>(brep)) return nullptr;
  return CreateFromLabel(borderRedge, brep->GetExtendedLabel(), SupportFor(brep, support));
}

QORIMfWireRedge_var QORMfBRepFactory::CreateWireRedgeFromBRep(BRep brep, Support support) {
  if (!IsOneOf<QORIMfWireRedge>(brep)) return nullptr;
  return CreateFromLabel(wireRedge, brep->GetExtendedLabel(), SupportFor(brep, support));
}

QORIMfRedge_var QORMfBRepFactory::CreateRedgeFromBRep(BRep brep, Support given) {
  bool isRedge = IsOneOf<QORIMfRedge>(brep);
  if (!isRedge && (brep->IsIntersectionBRep() || !IsOneOf<QORIMfFedge>(brep))) return nullptr;
  QORBaseUnknown_var support = SupportFor(brep, given);
  if (brep->IsIntersectionBRep()) return CreateIntersectionRedgeFromBRep(brep, support);
  if (brep->IsSuperBRepType(MfSuperBRep)) return CopySeveral(brep, support);
  return CreateFromLabel(redge, brep->GetExtendedLabel(), support);
}

QORIMfRedge_var QORMfBRepFactory::CreateIntersectionRedgeFromBRep(BRep brep, Support support) {
  MfAssert(brep, "!!brep");
  MfAssert(support, "!!support");
  QORIMfBRep_var edge = CreateFromLabel(redge, brep->GetExtendedLabel(), support);
  QORIMfIntersectionBRep_var intersection = brep;
  MfAssert(intersection, "!!Intersection");
  QORISpecObject_var shape1, shape2;
  intersection->GetIntersectionShapes(shape1, shape2);
  edge->SetIntersectionShapes(shape1, shape2);
  if (QORMfBRepDump::Debug(MFDebug_BRep)) QORIDump_var(edge)->Dump(DumpLevel::Block);
  return edge;
}

void QORMfBRepFactory::SeekAnew(BRep brep) {
  QORIMfBRepPriv_var(brep)->DeleteScope();
  QORISpecObject_var(brep)->MarkForRebuild();
}

// The new edge spreads in the same way, from and to the same other cells. Both features own their lists, so the new one
// gets labels of its own.
QORIMfBRep_var QORMfBRepFactory::CopySeveral(BRep brep, Support support) {
  MfAssert(brep, "!!brep");
  QORIMfSuperBRep_var view = brep;
  MfAssert(view, "!!superbrep");
  QORIMfSuperBRepFeature_var source = view->GetSuperBRep();
  MfAssert(source, "!!superbrepFeature");

  QORIMfBRep_var edge = CreateFromLabel(redge, brep->GetExtendedLabel(), support);
  QORIMfPropagation_var propagation = view->GetPropagation();
  MfAssert(propagation, "!!propagation");
  edge->CreateSuperBRep(CreatePropagation(propagation->GetJournalingName()),
                        KindOfSeveral(QORIMfBRepPriv_var(brep)->GetSuperBRepType()));
  QORIMfSuperBRep_var newView = edge;
  MfAssert(newView, "!!superbrep");
  QORIMfSuperBRepFeature_var copy = newView->GetSuperBRep();
  auto labelOf = [](const QORISpecObject_var& entry) {
    QORIMfBRep_var picked = entry;
    return QORMfBRepResolve::GetSpecLabel(picked ? picked->GetLabel() : entry);
  };
  for (int i = 1; i <= source->GetNbInits(); ++i) copy->AddInit(labelOf(source->GetInit(i)));
  for (int i = 1; i <= source->GetNbSecours(); ++i) copy->AddSecours(labelOf(source->GetSecours(i)));
  if (!source->GetNbSecours() && source->IsAutomaticSecours()) copy->SetAutomaticSecours();
  SeekAnew(edge);
  return edge;
}
