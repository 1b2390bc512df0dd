#include "PartKernel/selection/QORBRepAccessSubElemImpl.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/errors/refused_operations.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/QORNamingPart.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "naming/QORBrpObject.h"

QOR_REGISTER(QORBRepAccessSubElemImpl, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORBRepAccessSubElemImpl, QORIBRepAccess)
QOR_ANSWERS(QORBRepAccessSubElemImpl, QORIBRepAccessPriv)
QOR_ANSWERS(QORBRepAccessSubElemImpl, QORILinkableObject)
QOR_ANSWERS(QORBRepAccessSubElemImpl, QORIFeaturize)
QOR_ANSWERS(QORBRepAccessSubElemImpl, QORIMove)
QOR_ANSWERS(QORBRepAccessSubElemImpl, QORIAccessReferenceObject)
QOR_ANSWERS(QORBRepAccessSubElemImpl, QORIDump)
QOR_ANSWERS(QORBRepAccessSubElemImpl, QORIAlternateSelection)

static QORMfTrace& Out() { return QORMfTrace::trace; }

// --- Life ---

QORNamingPart* QORBRepAccessSubElemImpl::GetRegistry() const {
  QORINamingPart_var registry = static_cast<const QORBaseUnknown_var&>(part);
  return registry ? registry->GetNamingPart() : nullptr;
}

QORBRepAccessSubElemImpl::~QORBRepAccessSubElemImpl() {
  if (QORNamingPart* registry = GetRegistry()) registry->RemoveSubElemImpl(this);
}

int QORBRepAccessSubElemImpl::Init(const QORCell_var&, QORReportSelect*, QORBrpScope*, QORMfBRepAccessElementType) {
  qor::Raise(new QORMfErrImpossibleOperation("only for QORBRepAccessImpl "));
}

void QORBRepAccessSubElemImpl::Init() {
  part = GetNamingContext(QORINamingPart::ClassName());
  if (QORNamingPart* registry = GetRegistry()) registry->AddSubElemImpl(this);
  if (QORMfBRepDump::Debug(MFDebug_InitSelect))
    Dump(DumpLevel::Line);
  else if (QORMfBRepDump::Debug(MFDebug_InitSelect2))
    Dump(DumpLevel::LineWithLabel);
}

void QORBRepAccessSubElemImpl::SetValid(int now) {
  if (now == int(valid) || (now != 0 && now != 1)) return;
  face->SetValid(now);
  if (int(face->IsValid()) != now) return;
  valid = now;
  if (!QORMfBRepDump::Debug(MFDebug_InitSelect)) return;
  Out() << " --> "
        << "Swap Validity " << (now ? "TRUE" : "FALSE") << " : ";
  QORMfBRepDump::DumpOBJ(Self(), 0);
  Out() << endl;
}

// --- Identity and names ---

int QORBRepAccessSubElemImpl::IsEqual(const QORBaseUnknown* other) const {
  return other && const_cast<QORBRepAccessSubElemImpl*>(this)->IsSame(QORBaseUnknown_var(other->GetImpl()));
}

int QORBRepAccessSubElemImpl::IsSame(const QORBaseUnknown_var& other) {
  QORIRSur_var theirs = GetKind().faceOf(other);
  return theirs && face->IsSame(theirs);
}

int QORBRepAccessSubElemImpl::IsSame(const QORBaseUnknown_var& other, int mode) {
  QORIRSur_var theirs = GetKind().faceOf(other);
  return theirs && face->IsSame(theirs, mode);
}

QORUnicodeString QORBRepAccessSubElemImpl::GetTypedExtendedLabel(const Element& support, int mode) {
  return GetKind().extension + face->GetExtendedLabel(support, mode);
}

QORNamingReference* QORBRepAccessSubElemImpl::GetNamingReference(int mode, int form) {
  QORNamingReference* ofFace = face->GetNamingReference(mode, form);
  return ofFace ? QORMfBRepResolve::GetBRepAccessSubElemNamingReference(ofFace, GetKind().extension) : nullptr;
}

void QORBRepAccessSubElemImpl::GetIdentifier(_SEQUENCE_octet& identifier, unsigned char flag) {
  QORMfBRepUtils::GetAccessIdentifier(Self(), identifier, flag);
}

QORIModelEvents_var QORBRepAccessSubElemImpl::GetReferenceObject() {
  return QORIAccessReferenceObject_var(face)->GetReferenceObject();
}

int QORBRepAccessSubElemImpl::AnswerByPosition(int position) const {
  static constexpr std::string_view ofAllObjects = "xxxx.xxxxxnnnnnnnxxxnnnnxxxx";
  int own = position - int(ofAllObjects.size());
  return own < 0 ? ::AnswerByPosition(ofAllObjects, position) : ::AnswerByPosition(GetKind().operations, own);
}

// --- Features ---

QORIMfBRepFactory_var QORBRepAccessSubElemImpl::GetBRepFactory() {
  QORISpecObject_var last = GetLastFeature();
  return last ? last->GetFeatContainer() : nullptr;
}

QORISpecObject_var QORBRepAccessSubElemImpl::Featurize(unsigned long flags, const Feature& support) {
  QORIMfBRepFactory_var factory = GetBRepFactory();
  return factory ? GetKind().create(*factory.operator->(), Self(), flags, support) : nullptr;
}

QORISpecObject_var QORBRepAccessSubElemImpl::FeaturizeR(const Feature& support, unsigned long flags) {
  constexpr unsigned long supports =
      MfInitialFeatureSupport | MfLastFeatureSupport | MfSelectingFeatureSupport | MfNoFeatureSupport;
  return Featurize((flags & ~supports) | MfDefaultFeatureSupport, support);
}

// --- What developers see of it ---

void QORBRepAccessSubElemImpl::Dump(int mode) {
  Out().Margin(0);
  QORError* error =
      qor::Guard([&] { mode == DumpLevel::Line || mode == DumpLevel::LineWithLabel ? DumpLine() : DumpBlock(mode); });
  if (error) Out() << red << comError << "Dump Objet de selection Sous Element (Catchee)" << endl;
  Flush(error);
}

void QORBRepAccessSubElemImpl::DumpLine() {
  if (valid)
    Out() << " -> ";
  else
    Out() << comWarning << " -> invalid ";
  Out() << GetImpl()->IsA() << " Detected : ";
  if (QORBrpObject* node = face->GetBrpObject())
    Out() << "support node *" << node->GetBrpEle() << (valid ? "  selectingCell " : "  SelectingCell ")
          << QORMfGetTag(GetSelectingCell()) << endl;
  else
    Out() << "<*** SelectObject support NullPointer ***>" << endl;
}

// The face tells of itself as a part of this dump.
void QORBRepAccessSubElemImpl::DumpBlock(int mode) {
  constexpr const char* title = "--- Dump Objet de selection Sous Element -----------";
  auto address = [](QORBaseUnknown* object) { return static_cast<const void*>(object); };
  Out() << yellow << enter << green << title << endl;
  Out() << comment << pink << "-> Sous Element " << white << " <" << GetImpl()->IsA() << "," << GetImpl()->IsA()
        << "> {" << address(Self()) << "," << address(GetImpl()) << "}" << endl;
  Out() << comment << "_valid : " << int(valid) << " , _rsur : " << address(face->GetImpl()) << endl;
  if (QORIDump_var dump = face) dump->Dump(-1 - mode);
  QORMfBRepDump::DumpGeometry(QORBaseUnknown_var(GetImpl()));
  Out() << green << leave << green << title << endl;
}
