#include "PartKernel/selection/brep_decoding.h"

#include <algorithm>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORDomain.h"
#include "geometry/QORFace.h"
#include "geometry/QORLine.h"
#include "geometry/QORRevolutionSurface.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTorus.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpGraph.h"

using Access = QORIBRepAccess_var;
using Element = QORIGeometricalElement_var;
using Feature = QORISpecObject_var;
using Objects = QORListValQORBaseUnknown_var;
using Resolve = QORMfBRepResolve;
using namespace ElementType;

// --- One cell ---

namespace {
struct Attempt {
  QORMfBRepAccessElementType type;

  enum When { Always, InWire, NotInWire } when = Always;  // what the cell is in its body
};

// What a cell is tried for, in this order: a vertex, an edge, a face.
using Attempts = std::vector<Attempt>[3];
const Attempts automatic = {{{BorderVertex}, {WireVertex, Attempt::InWire}, {Vertex, Attempt::NotInWire}},
                            {{WireEdge, Attempt::InWire}, {BorderEdge, Attempt::NotInWire}, {Edge}},
                            {{Face}}};
const Attempts wire = {{{BorderVertex}, {WireVertex}}, {{WireEdge}}, {}};
const Attempts border = {{{Vertex}}, {{BorderEdge}, {Edge}}, {{Face}}};
const Attempts plain = {{{Vertex}}, {{Edge}}, {{Face}}};
const Attempts wireDomain = {{{BorderVertex}}, {{WireEdge}}, {{Face}}};

const Attempts* const byDecodeType[] = {&automatic, &wire, &border, &plain};
const Attempts* const byDomain[] = {nullptr, &wireDomain, &border, &plain};  // by its dimension

bool IsInWire(const QORCell_var& cell, QORBrpScope* scope) {
  QORBody_var body = QORMfBRepUtils::GetBodyOfScope(scope);
  return cell->GetDimension() == 1 ? QORMfTopoServices::IsAWireEdge(cell, body)
                                   : QORMfTopoServices::IsAWireVertex(cell, body);
}

Access Try(const std::vector<Attempt>& attempts, const QORCell_var& cell, QORBrpScope* scope,
           QORMfBRepSelectType selectType) {
  for (auto [type, when] : attempts) {
    if (when != Attempt::Always && IsInWire(cell, scope) != (when == Attempt::InWire)) continue;
    bool hasFallback = type == Edge || type == Vertex || type == WireVertex;
    Access access = QORMfBRepUtils::GetBRepAccess(cell, scope, type, hasFallback ? selectType : QORMfBRepSelectExact);
    if (access) return access;
  }
  return nullptr;
}

void Dump(const Access& access) {
  if (!access || !QORMfBRepDump::Debug(MFDebug_Select)) return;
  if (QORIDump_var dump = access) dump->Dump(DumpLevel::BlockWithoutLabel);
}

// A cell that cannot be decoded is no error for whoever picked it.
Access Decode(const Attempts* attempts, const QORCell_var& cell, QORBrpScope* scope, QORMfBRepSelectType selectType) {
  if (!attempts || !cell || !scope || scope->IsDeleted() || scope->IsPassive()) return nullptr;
  Access access;
  QORError* error = qor::Guard([&] {
    int dimension = cell->GetDimension();
    if (dimension >= 0 && dimension <= 2) access = Try((*attempts)[dimension], cell, scope, selectType);
  });
  if (error && QORMfBRepDump::Debug(MFDebug_Error))
    QORMfTrace::trace << comError << "Decodage KO  (" << error->GetFile() << " @" << error->GetLine() << ")" << endl;
  Flush(error);
  Dump(access);
  return access;
}

QORBrpScope* ScopeOf(const Feature& feature) { return QORMfBRepUtils::GetScope(feature); }

QORBrpScope* ScopeOf(const QORIContainer_var& brepContainer, const QORBody_var& body) {
  QORBrpGraph* graph = brepContainer && body ? QORMfFindBrpGraph(brepContainer) : nullptr;
  return graph ? graph->FindScopeAssociatedTo(body) : nullptr;
}
}  // namespace

Access QORBRepDecode(const QORCell_var& cell, QORBrpScope* scope, QORMfBRepDecodeType decodeType,
                     QORMfBRepSelectType selectType) {
  bool isKnown = decodeType >= QORMfBRepDecodeAutomatic && decodeType <= QORMfBRepDecodePlain;
  return Decode(isKnown ? byDecodeType[decodeType] : nullptr, cell, scope, selectType);
}

Access QORBRepDecode(const QORCell_var& cell, QORBrpScope* scope) {
  return QORBRepDecode(cell, scope, QORMfBRepDecodeAutomatic, QORMfBRepSelectFallback);
}

Access QORBRepDecode(const QORCell_var& cell, const Element& element, QORMfBRepDecodeType decodeType,
                     QORMfBRepSelectType selectType) {
  return QORBRepDecode(cell, ScopeOf(element), decodeType, selectType);
}

Access QORBRepDecode(const QORCell_var& cell, const Element& element) { return QORBRepDecode(cell, ScopeOf(element)); }

Access QORBRepDecode(const QORIContainer_var& brepContainer, const QORCell_var& cell, const QORBody_var& body,
                     QORMfBRepDecodeType decodeType, QORMfBRepSelectType selectType) {
  return QORBRepDecode(cell, ScopeOf(brepContainer, body), decodeType, selectType);
}

Access QORBRepDecode(const QORIContainer_var& brepContainer, const QORCell_var& cell, const QORBody_var& body) {
  return QORBRepDecode(cell, ScopeOf(brepContainer, body));
}

Access QORBRepDecode(const QORIContainer_var&, const QORCell_var& cell, QORBrpScope* scope) {
  return QORBRepDecode(cell, scope);
}

Access QORBRepDecode(const QORIContainer_var&, const QORCell_var& cell, const Element& element) {
  return QORBRepDecode(cell, element);
}

Access QORBRepDecode(const QORCell_var& cell, const QORDomain_var& domain, QORBrpScope* scope,
                     QORMfBRepSelectType selectType) {
  if (!cell || !domain) return nullptr;
  int dimension = domain->GetHighDimension();
  if (cell->GetDimension() == 2) dimension = 3;  // a face is a face in all of them
  return Decode(dimension >= 1 && dimension <= 3 ? byDomain[dimension] : nullptr, cell, scope, selectType);
}

Access QORBRepDecode(const QORCell_var& cell, const QORDomain_var& domain, const Element& element,
                     QORMfBRepSelectType selectType) {
  return QORBRepDecode(cell, domain, ScopeOf(element), selectType);
}

Access QORBRepDecode(const QORIContainer_var& brepContainer, const QORCell_var& cell, const QORDomain_var& domain,
                     const QORBody_var& body, QORMfBRepSelectType selectType) {
  return QORBRepDecode(cell, domain, ScopeOf(brepContainer, body), selectType);
}

// --- What comes with a face ---

static QORIRSur_var FaceIn(const QORCell_var& cell, const Element& element) {
  QORBrpScope* scope = cell && cell->GetDimension() == 2 ? ScopeOf(element) : nullptr;
  return scope ? QORMfBRepUtils::GetBRepAccess(cell, scope, Face, QORMfBRepSelectExact) : nullptr;
}

Access QORBRepDecodeAxis(const QORIRSur_var& face) { return face ? QORMfBRepUtils::CreateAxisAccess(face) : nullptr; }

Access QORBRepDecodeAxis(const QORCell_var& cell, const Element& element) {
  Access axis = QORBRepDecodeAxis(FaceIn(cell, element));
  Dump(axis);
  return axis;
}

Access QORBRepDecodeAxis(const QORIContainer_var&, const QORCell_var& cell, const Element& element) {
  return QORBRepDecodeAxis(cell, element);
}

Access QORBRepDecodeExtremity(const QORIRSur_var& face) {
  return face ? QORMfBRepUtils::CreateExtremityAccess(face) : nullptr;
}

Access QORBRepDecodeExtremity(const QORCell_var& cell, const Element& element) {
  Access extremity = QORBRepDecodeExtremity(FaceIn(cell, element));
  Dump(extremity);
  return extremity;
}

Access QORBRepDecodeExtremity(const QORIContainer_var&, const QORCell_var& cell, const Element& element) {
  return QORBRepDecodeExtremity(cell, element);
}

static Objects ListRound(const QORIRSur_var& face) {
  struct Round {
    bool (*is)(const QORBaseUnknown_var& surface);
    bool hasExtremity, hasAxis;
  };

  static const Round kinds[] = {
      {[](auto& surface) { return bool(QORSphere_var(surface)); }, true, false},
      {[](auto& surface) { return bool(QORCylinder_var(surface)); }, false, true},
      {[](auto& surface) { return bool(QORCone_var(surface)); }, true, true},
      {[](auto& surface) { return bool(QORTorus_var(surface)); }, true, true},
      {[](auto& surface) { return bool(QORRevolutionSurface_var(surface)); }, true, true},
  };
  QORCell_var cell = face ? face->GetSelectingCell() : nullptr;
  QORBaseUnknown_var surface = cell ? cell->geometry() : nullptr;
  auto kind = std::ranges::find_if(kinds, [&](const Round& round) { return surface && round.is(surface); });
  Objects found;
  if (kind == std::end(kinds)) return found;
  if (kind->hasExtremity) found.Append(QORBRepDecodeExtremity(face));
  if (kind->hasAxis) found.Append(QORBRepDecodeAxis(face));
  return found;
}

// That of a round face beside a round edge, as far as the edge runs around it; else empty.
static Access AxisBeside(const QORIREdge_var& edge) {
  constexpr double sameAxis = 1e-3;  // in millimetres
  QORCell_var cell = edge ? edge->GetSelectingCell() : nullptr;
  QORCircle_var circle = cell ? cell->geometry() : nullptr;
  if (!circle) return nullptr;
  QORMathPlane plane = circle->plane();
  for (const QORBoundedCell& beside : cell->bounded(edge->GetBody()))
    for (const QORLine_var axis : ListRound(QORBRepDecode(beside.cell, edge->GetSelectingScope()))) {
      if (!axis || !axis->GetDirection().IsParallel(plane.GetNormal())) continue;
      if (QORMathLine(axis->GetOrigin(), axis->GetDirection()).DistanceTo(plane.GetOrigin()) < sameAxis) return axis;
    }
  return nullptr;
}

Objects ListCharacteristics(const Access& picked) {
  if (Access axis = AxisBeside(picked)) return {axis};
  return ListRound(picked);
}

Access QORBRepDecodePlanarSubElement(const QORIRSur_var& face) {
  return face ? QORMfBRepUtils::CreatePlanarSubElementAccess(face) : nullptr;
}

Access QORBRepDecodePlanarSubElement(const QORCell_var& cell, const Element& element) {
  return QORBRepDecodePlanarSubElement(FaceIn(cell, element));
}

Access QORBRepDecodePlanarSubElement(const QORIContainer_var&, const QORCell_var& cell, const Element& element) {
  return QORBRepDecodePlanarSubElement(cell, element);
}

// --- Plain pointers ---

template <class I>
static I* WithReference(const qor::Var<I>& access) {
  if (access) access->AddRef();
  return access;
}

QORIRSur* QORBRepDecode(QORIContainer* container, QORFace* face) {
  return WithReference(QORMfBRepUtils::DecodeRSurFromCell(face, container));
}

QORIBRepAccess* QORBRepDecode(QORIContainer* container, QORCell* cell) {
  QORFace_var face = cell;
  return face ? QORBRepDecode(container, face.Get()) : nullptr;
}

QORIBRepAccess* QORBRepDecodeInScope(QORIContainer*, QORCell* cell, QORBaseUnknown* element) {
  return WithReference(QORBRepDecode(cell, Element(element), QORMfBRepDecodeAutomatic, QORMfBRepSelectExact));
}

// --- What a description stands for in a result ---

// The description is what is left of the arguments of a resolution.
template <class... Description>
static Objects Find(QORBrpScope* scope, Description&... description) {
  Objects accesses;
  if (scope) Resolve::ResolveBRep(description..., scope, accesses, 0);
  return accesses;
}

static QORBrpScope* OwnScope(const Element& feature) { return feature ? feature->GetScope() : nullptr; }

Objects QORBRepDecode(const QORUnicodeString& mechanicalLabel, QORBrpScope* scope) {
  Objects accesses;
  Resolve::ResolveMechanicalExtendedLabel(mechanicalLabel, scope, accesses);
  return accesses;
}

Objects QORBRepDecode(QORNamingReference* reference, const Element& element) {
  MfAssert(element, "!!AsscociatedFeature");
  Objects accesses;
  QORINamingContext_var context = Feature(element)->GetFeatContainer();
  if (QORBrpScope* scope = ScopeOf(element)) Resolve::ResolveBRep(reference, context, scope, accesses);
  return accesses;
}

Objects QORBRepDecode(QORNamingReference* reference, const QORINamingContext_var& context) {
  MfAssert(context, "!!namingContext");
  Objects accesses;
  Resolve::ResolveBRep(reference, context, accesses);
  return accesses;
}

void QORBRepDecode(Objects& supports, int dimension, Objects& accesses) {
  QORBRepDecode(supports, Element(), dimension, accesses);
}

void QORBRepDecode(Objects& supports, const Element& element, int dimension, Objects& accesses) {
  Resolve::ResolveBRep(supports, ScopeOf(element), dimension, accesses);
}

Objects QORBRepDecode(const QORListValQORISpecObject_var& features, const QORListValQORUnicodeString& keywords,
                      const QORListValQORISpecObject_var& profileElements, const Element& element) {
  return Find(ScopeOf(element), features, keywords, profileElements);
}

Objects QORBRepDecode(const Feature& feature, const QORUnicodeString& keyword) {
  return Find(OwnScope(feature), feature, keyword);
}

Objects QORBRepDecode(const Feature& feature, const QORUnicodeString& keyword, const Element& element) {
  return Find(ScopeOf(element), feature, keyword);
}

Objects QORBRepDecode(const Feature& feature, const QORUnicodeString& keyword, const Feature& profileElement,
                      const Element& element) {
  return Find(ScopeOf(element), feature, keyword, profileElement);
}

Objects QORBRepDecode(const Feature& feature, const QORUnicodeString& keyword1, const Feature& profileElement1,
                      const QORUnicodeString& keyword2, const Feature& profileElement2) {
  return Find(OwnScope(feature), feature, keyword1, profileElement1, feature, keyword2, profileElement2);
}

Objects QORBRepDecode(const Feature& feature1, const QORUnicodeString& keyword1, const Feature& profileElement1,
                      const Feature& feature2, const QORUnicodeString& keyword2, const Feature& profileElement2,
                      const Element& element) {
  return Find(ScopeOf(element), feature1, keyword1, profileElement1, feature2, keyword2, profileElement2);
}

Objects QORBRepDecode(const Feature& profileElement) { return QORBRepDecode(profileElement, Element()); }

Objects QORBRepDecode(const Feature& profileElement, const Element& element) {
  QORISketch_var sketch = QORMfBRepUtils::GetSketchOfGeometry(profileElement);
  Feature shape = sketch ? QORMfBRepUtils::GetProfileFeature(sketch) : nullptr;
  if (!shape) return {};
  return Find(element ? ScopeOf(element) : ScopeOf(shape), shape, MfKeyExtrudedFrom, profileElement);
}

Objects QORBRepDecode(const Feature& feature, const QORIMfBRep_var& brep) {
  return Find(ScopeOf(feature), feature, brep);
}

Objects QORBRepDecode(const Feature& feature, const QORIMfBRep_var& brep, const Element& element) {
  return Find(ScopeOf(element), feature, brep);
}

Objects QORBRepDecode(const Feature& feature, const QORIMfBRep_var& brep, QORUnicodeString& keyword) {
  return Find(ScopeOf(feature), feature, brep, keyword);
}

Objects QORBRepDecode(const Feature& feature, const QORIMfBRepFeature_var& brep) {
  return QORBRepDecode(feature, QORIMfBRep_var(brep));
}

Objects QORBRepDecode(const Feature& feature, const QORIMfBRepFeature_var& brep, const Element& element) {
  return QORBRepDecode(feature, QORIMfBRep_var(brep), element);
}

Objects QORBRepDecode(const Feature& feature, const Access& access) { return Find(ScopeOf(feature), feature, access); }

Objects QORBRepDecode(const Feature& feature, const Access& access, const Element& element) {
  return Find(ScopeOf(element), feature, access);
}

Objects QORBRepDecode(const Feature& feature, const Access& access, QORUnicodeString& keyword) {
  return Find(ScopeOf(feature), feature, access, keyword);
}

Objects QORBRepDecodeContextual(const Feature& feature, const QORIMfRsur_var& face1, const QORIMfRsur_var& face2) {
  return Find(ScopeOf(feature), feature, face1, face2);
}

Objects QORBRepDecodeContextual(const Feature& feature, const QORIMfRsur_var& face1, const QORIMfRsur_var& face2,
                                const Element& element) {
  return Find(ScopeOf(element), feature, face1, face2);
}

Objects QORBRepDecodeContextual(const Feature& feature, const QORIRSur_var& face1, const QORIRSur_var& face2) {
  return Find(ScopeOf(feature), feature, face1, face2);
}

Objects QORBRepDecodeContextual(const Feature& feature, const QORIRSur_var& face1, const QORIRSur_var& face2,
                                const Element& element) {
  return Find(ScopeOf(element), feature, face1, face2);
}

Objects QORBRepDecodeContextual(const Feature& feature, const QORIMfBRepFeature_var& face1,
                                const QORIMfBRepFeature_var& face2) {
  return QORBRepDecodeContextual(feature, QORIMfRsur_var(face1), QORIMfRsur_var(face2));
}

Objects QORBRepDecodeContextual(const Feature& feature, const QORIMfBRepFeature_var& face1,
                                const QORIMfBRepFeature_var& face2, const Element& element) {
  return QORBRepDecodeContextual(feature, QORIMfRsur_var(face1), QORIMfRsur_var(face2), element);
}
