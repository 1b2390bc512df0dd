#include "PartKernel/selection/QORNamingPart.h"

#include <cmath>
#include <memory>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/selection/brep_labels.h"
#include "PartKernel/selection/moved_sketches.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORISpecEvents.h"
#include "features/QORISpecObject.h"
#include "features/octets.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpScope.h"
#include "naming/QORReportLabels.h"
#include "system/errors.h"

QOR_REGISTER(QORNamingPart, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORNamingPart, QORINamingPart)
QOR_ANSWERS(QORNamingPart, QORINamingContext)

// Selections forget the part when it is deleted. They leave the tables at the
// same moment.
QORNamingPart::QORNamingPart() {
  if (QORISpecEvents_var events = GetImpl())
    AddCallback(this, GetImpl(), events->GetDestructionEventName(), &QORNamingPart::OnDestroy);
}

QORNamingPart::~QORNamingPart() { DeleteBRepAccesses(); }

// --- Invalidation ---

std::vector<QORIBRepAccess*> QORNamingPart::ListSelections() const {
  std::vector<QORIBRepAccess*> selections;
  for (const QORHashTable* table : {&adhesions, &implementations})
    for (int i = 1; i <= table->Size(); ++i) selections.push_back(static_cast<QORIBRepAccess*>((*table)[i]));
  return selections;
}

// A selection that cannot be unset does not keep the others from it.
template <class Work>
static void Unset(const Work& work) {
  QORError* error = qor::Guard(work);
  if (error && QORMfBRepDump::Debug(MFDebug_InitSelect)) QORMfBRepDump::DumpERR("unset/delete brepAccess KO", error);
  Flush(error);
}

static bool DependsOn(QORBrpScope* scope, QORBrpObject* node) {
  return !node || node->IsNull() || node->GetCreatingScope() == scope || scope->Has(node);
}

void QORNamingPart::UnsetBRepAccessesInScope(QORBrpScope* scope) {
  if (!scope) return;
  for (QORIBRepAccess* selection : ListSelections()) {
    if (!selection->IsValid()) continue;
    Unset([&] {
      QORBrpObject* own = selection->GetBrpObject();
      if (own && DependsOn(scope, own)) return selection->SetValid(0);
      for (QORBrpObject* node : selection->ResolveBrpObjects())
        if (DependsOn(scope, node)) return selection->SetValid(0);
    });
  }
}

void QORNamingPart::UnsetBRepAccesses() {
  for (QORIBRepAccess* selection : ListSelections()) Unset([&] { selection->SetValid(0); });
}

void QORNamingPart::DeleteBRepAccesses() {
  UnsetBRepAccesses();
  adhesions.RemoveAll();
  implementations.RemoveAll();
}

void QORNamingPart::DumpBRepAccesses() {
  auto& trace = QORMfTrace::trace;
  int number = 0;
  for (const QORHashTable* table : {&adhesions, &implementations}) {
    ++number;
    trace << enter << " ---Dump HashTableBRepAccess" << number << "--- " << endl;
    trace << comment << " : ( nb Elem HashTableBRepAccess" << number << ": " << table->Size() << ")" << endl;
    QORError* error = qor::Guard([&] {
      for (int i = 1; i <= table->Size(); ++i) {
        trace << i << " : ";
        QORMfBRepDump::DumpOBJ(static_cast<QORIBRepAccess*>((*table)[i]), 0);
        trace << endl;
      }
    });
    if (error) trace << comError << endl;
    Flush(error);
    trace << leave << " ---Dump HashTableBRepAccess" << number << "--- " << endl;
  }
}

// --- Stored selections ---

_SEQUENCE_octet QORNamingPart::GetContextName() { return {}; }

static const char* const caption = "---- Resolution Connecteur ----------------";

static bool IsResolutionTraced() {
  return QORMfBRepDump::Debug(MFDebug_Connector | MFDebug_Error | MFDebug_ResolutionGNKO);
}

template <class... Piece>
static void Trace(const Piece&... pieces) {
  if (IsResolutionTraced()) (QORMfTrace::trace << ... << pieces) << endl;
}

namespace {
// What the octets say: the number of a feature, then the label in its result.
struct StoredSelection {
  explicit StoredSelection(const _SEQUENCE_octet& identifier) {
    std::copy_n(identifier.begin(), sizeof number, reinterpret_cast<std::uint8_t*>(&number));
    number = WindowsFormat(number);
    label = SequenceToUnicode({identifier.begin() + sizeof number, identifier.end()});
  }

  int number = 0;
  QORUnicodeString label;
};
}  // namespace

// Without a number it is meant in the solid of the main body.
QORISpecObject_var QORNamingPart::FindElement(int number) const {
  QORISpecObject_var part = GetImpl();
  return number ? QORMfFindSpecObject(number, part->GetFeatContainer()) : QORIPrtPart_var(part)->GetMainToolResult();
}

void QORNamingPart::DumpFailure(const _SEQUENCE_octet& identifier, QORError* error) const {
  StoredSelection stored(identifier);
  QORMfBRepDump::DumpERR("Resolution Connector  KO", error);
  QORMfBRepDump::DumpConnector(FindElement(stored.number), stored.label);
}

// A shape that is switched off keeps its last result, but nothing is to be found there.
static QORBrpScope* CurrentScope(const QORIGeometricalElement_var& element) {
  return element && !qor::IsInactive(MasterOr(element)) ? element->GetScope() : nullptr;
}

// Where the cell was selected. That is the result of the last shape of its time, which may be deleted or switched off
// by now: then it is looked for in the main body as it is.
QORBrpScope* QORNamingPart::FindScope(int number) const {
  QORIGeometricalElement_var element = FindElement(number);
  QORBrpScope* scope = CurrentScope(element);
  if (scope) return scope;
  if (element)
    Trace(" pas de scope asscoie au feature (#", number, ")");
  else
    Trace(" feature (#", number, ") non retrouve dans le container ", number ? "" : " ");
  return number ? CurrentScope(FindElement(0)) : nullptr;
}

QORIBRepAccess_var QORNamingPart::FindSelection(const _SEQUENCE_octet& identifier) const {
  if (identifier.size() < sizeof(int)) return nullptr;
  auto [number, label] = StoredSelection(identifier);
  QORBrpScope* scope = FindScope(number);
  if (!scope) return nullptr;

  QORListValQORBaseUnknown_var found = QORBRepDecode(label, scope);
  if (!found.Size()) {
    Trace(" Aucun node trouve lors de la resolution GenericNaming ");
    return nullptr;
  }
  return found[1];
}

// A shape that was moved has its faces in the result of another one by now, perhaps in another body.
QORIBRepAccess_var QORNamingPart::FindMoved(const _SEQUENCE_octet& identifier) const {
  if (identifier.size() < sizeof(int)) return nullptr;
  QORListValQORBaseUnknown_var found;
  const QORUnicodeString label = NameByCopies(StoredSelection(identifier).label, GetImpl());
  for (const QORIGeometricalElement_var element : QORIPrtPart_var(GetImpl())->ListGeometricalElements()) {
    Flush(qor::Guard([&] { found = QORBRepDecode(label, CurrentScope(element)); }));
    if (found.Size()) return found[1];
  }
  return nullptr;
}

static bool IsSameSurface(const QORBaseUnknown_var& one, const QORBaseUnknown_var& other) {
  constexpr double tolerance = 0.001;  // in millimetres
  if (QORPlane_var first = one, second = other; first && second) {
    QORMathPlane plane = first->GetMathPlane(), beside = second->GetMathPlane();
    return plane.GetNormal().IsParallel(beside.GetNormal()) && plane.DistanceTo(beside.GetOrigin()) < tolerance;
  }
  QORCylinder_var first = one, second = other;
  if (!first || !second || std::abs(first->radius() - second->radius()) > tolerance) return false;
  QORMathAxis axis = first->GetAxis(), beside = second->GetAxis();
  return axis.GetThirdDirection().IsParallel(beside.GetThirdDirection()) &&
         QORMathLine(axis.GetOrigin(), axis.GetThirdDirection()).DistanceTo(beside.GetOrigin()) < tolerance;
}

// A piece of a face may be several by now, or one with others. All of them lie on what the face was made on, unless the
// name stands for more than one face.
QORIBRepAccess_var QORNamingPart::FindOnSurface(const _SEQUENCE_octet& identifier) const {
  if (identifier.size() < sizeof(int)) return nullptr;
  auto [number, label] = StoredSelection(identifier);
  QORBrpScope* scope = CurrentScope(FindElement(number));
  QORUnicodeString piece, extension;
  if (!scope || QORMfDecodeMechanicalExtendedLabel(label, piece, extension)) return nullptr;
  std::unique_ptr<QORString> whole(BuildWholeLabel(QORString(piece)));
  QORListValQORBaseUnknown_var faces = QORBRepDecode(MfLabelBRepExtension + whole->Characters(), scope);
  if (!QORIRSur_var(faces.First())) return nullptr;
  for (const QORBaseUnknown_var& face : faces)
    if (!IsSameSurface(faces[1], face)) return nullptr;
  return extension == MfLabelBRepExtension ? faces[1] : QORBRepDecode(extension + whole->Characters(), scope).First();
}

// A face has one selection, whatever refers to it. That tells on which result people picked or touched it last, which
// may be a later one than that which was stored.
QORISpecObject_var QORNamingPart::FindFeature(const _SEQUENCE_octet& identifier,
                                              const QORIBRepAccess_var& found) const {
  QORISpecObject_var element = FindElement(StoredSelection(identifier).number);
  QORBrpScope* scope = QORISketch_var(element) ? nullptr : CurrentScope(element);
  return scope && found->IsInScope(scope) ? element : QORMfGetSpecFromBRepConnector(found, 1);
}

QORBaseUnknown* QORNamingPart::ResolveConnector(const _SEQUENCE_octet& identifier, int mode, const char*) {
  bool traced = QORMfBRepDump::Debug(MFDebug_Connector);
  if (traced) QORMfTrace::trace << enter << caption << endl;
  QORIBRepAccess_var found;
  QORError* error = qor::Guard([&] { found = FindSelection(identifier); });
  if (!found) Flush(qor::Guard([&] { found = FindMoved(identifier); }));
  if (!found && mode == ResolveMode::Surface) Flush(qor::Guard([&] { found = FindOnSurface(identifier); }));
  if (error && !found && IsResolutionTraced()) DumpFailure(identifier, error);
  Flush(error);
  if (QORIDump_var dump = traced ? found : nullptr) dump->Dump(DumpLevel::BlockWithoutLabel);
  if (traced) QORMfTrace::trace << leave << caption << endl;
  QORBaseUnknown_var wanted = found;
  if (found && mode == ResolveMode::Feature) Flush(qor::Guard([&] { wanted = FindFeature(identifier, found); }));
  if (!wanted) return nullptr;
  wanted->AddRef();
  return wanted;
}
