// What a feature for selected cells stores: its flags, its support and its label. The other sources of the class say
// what it makes of them.
#include "PartKernel/brep/QORMfBRep.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMfAxis.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBorderFvertex.h"
#include "PartKernel/interfaces/QORIMfBorderRedge.h"
#include "PartKernel/interfaces/QORIMfExtremity.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"
#include "PartKernel/interfaces/QORIMfPlanarSubElement.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIMfWireFvertex.h"
#include "PartKernel/interfaces/QORIMfWireRedge.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORIShapeInOutPlugs.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/reference_words.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIContainer.h"
#include "naming/QORBrpGraph.h"

extern "C" int QORMfBRepIntersectionBRepPreCond(QORBaseUnknown* feature, const GUID* interfaceId) {
  QORIMfBRep_var brep = feature;
  return *interfaceId == QORIMfIntersectionBRep::ClassId() && brep && brep->IsIntersectionBRep();
}
QOR_REGISTER(QORMfBRep, DataExtension, "RidadudovaZavuzaz", "GeometricalSubElement")
QOR_ANSWERS(QORMfBRep, QORIMfBRepPriv)
QOR_ANSWERS(QORMfBRep, QORIMfRestore)
QOR_ANSWERS(QORMfBRep, LifeCycleObject)
QOR_ANSWERS_IF(QORMfBRep, QORIMfIntersectionBRep, QORMfBRepIntersectionBRepPreCond)

// --- Kinds ---

namespace {
struct Kind {
  const char* interfaceName;
  const QORUnicodeString& word;
  short dimension;
  QORMfBRepType type;
  QORMfBRepSupportType support;
};

// Null for a feature of none.
const Kind* KindOf(QORBaseUnknown* feature) {
  static const Kind kinds[] = {
      {QORIMfFsur::ClassName(), strMfFsur, 2, BRepType::Functional, SupportMode::InitialFeature},
      {QORIMfRsur::ClassName(), strMfRsur, 2, BRepType::Relimited, SupportMode::SelectingFeature},
      {QORIMfFedge::ClassName(), strMfFedge, 1, BRepType::Functional, SupportMode::InitialFeature},
      {QORIMfRedge::ClassName(), strMfRedge, 1, BRepType::Relimited, SupportMode::SelectingFeature},
      {QORIMfBorderRedge::ClassName(), strMfBorderRedge, 1, BRepType::Border, SupportMode::SelectingFeature},
      {QORIMfWireRedge::ClassName(), strMfWireRedge, 1, BRepType::Wire, SupportMode::SelectingFeature},
      {QORIMfFvertex::ClassName(), strMfFvertex, 0, BRepType::Functional, SupportMode::InitialFeature},
      {QORIMfBorderFvertex::ClassName(), strMfBorderFvertex, 0, BRepType::Border, SupportMode::InitialFeature},
      {QORIMfWireFvertex::ClassName(), strMfWireFvertex, 0, BRepType::Wire, SupportMode::InitialFeature},
      {QORIMfAxis::ClassName(), strMfAxis, 1, BRepType::Functional, SupportMode::InitialFeature},
      {QORIMfExtremity::ClassName(), strMfExtremity, 0, BRepType::Functional, SupportMode::InitialFeature},
      {QORIMfPlanarSubElement::ClassName(), strMfPlanarSubElement, 2, BRepType::Functional,
       SupportMode::InitialFeature},
  };
  for (const Kind& kind : kinds)
    if (qor::Take(feature->QueryInterface(kind.interfaceName))) return &kind;
  return nullptr;
}

const Kind& NeedKind(QORBaseUnknown* feature) {
  const Kind* kind = KindOf(feature);
  if (!kind) qor::Raise(new QORMfErrImpossibleOperation("not alowed for base class"));
  return *kind;
}
}  // namespace

short QORMfBRep::GetDimensionOf(QORBaseUnknown* feature) {
  const Kind* kind = KindOf(feature);
  return kind ? kind->dimension : -1;
}

QORUnicodeString QORMfBRep::GetBRepTypeName() {
  const Kind* kind = KindOf(GetImpl());
  return kind ? kind->word : QORUnicodeString();
}

QORMfBRepSupportType QORMfBRep::GetDefaultFeatureSupportMode() {
  const Kind* kind = KindOf(GetImpl());
  return kind ? kind->support : SupportMode::ByKind;
}

// What is relimited belongs to the result that a shape feature starts from; all else to the feature that made it.
int QORMfBRep::RetargetSupport(int mode) {
  return NeedKind(GetImpl()).type == BRepType::Relimited ? ReconnectSupport(mode) : SupportToInitialFeature();
}

int QORMfBRep::IsSolvable(const QORIGeometricalElement_var& element) {
  return NeedKind(GetImpl()).type == BRepType::Relimited ? IsSolvableInSupport(element) : IsShapeSolvable(element);
}

// --- Flags ---

namespace {
struct Flag {
  unsigned long value, flag;
};

// When several flags of a group are set the first one counts; a value that is none means the last one.
constexpr Flag types[] = {{BRepType::Wire, MfBRepFlag_Wire},
                          {BRepType::Border, MfBRepFlag_Border},
                          {BRepType::Relimited, MfBRepFlag_Relimited},
                          {BRepType::Functional, MfBRepFlag_Functional}};
constexpr Flag bodyModes[] = {{BodyMode::WithoutBody, MfBRepFlag_WithoutBody},
                              {BodyMode::Permanent, MfBRepFlag_WithPermanentBody},
                              {BodyMode::Temporary, MfBRepFlag_WithTemporaryBody}};
constexpr Flag buildErrors[] = {{BuildError::Raised, MfBRepFlag_WithBuildError},
                                {BuildError::Stored, MfBRepFlag_WithoutBuildError}};
constexpr Flag supportModes[] = {{SupportMode::InitialFeature, MfBRepFlag_InitialFeatureSupport},
                                 {SupportMode::LastFeature, MfBRepFlag_LastFeatureSupport},
                                 {SupportMode::SelectingFeature, MfBRepFlag_SelectingFeatureSupport},
                                 {SupportMode::NoFeature, MfBRepFlag_NoFeatureSupport},
                                 {SupportMode::ByKind, MfBRepFlag_DefaultFeatureSupport}};

template <std::size_t N>
unsigned long FlagOf(const Flag (&group)[N], int value) {
  for (const Flag& row : group)
    if (int(row.value) == value) return row.flag;
  return group[N - 1].flag;
}

template <std::size_t N>
bool Read(const Flag (&group)[N], unsigned long flags, int& value) {
  for (const Flag& row : group)
    if (flags & row.flag) {
      value = int(row.value);
      return true;
    }
  return false;
}

// Of how many cells, and of how many bodies. The first one that a kind contains counts.
constexpr Flag structures[] = {{MfSBWithMonoBody, MfBRepFlag_SBWithMonoBody},
                               {MfSBWithMultiBody, MfBRepFlag_SBWithMultiBody},
                               {MfSimpleBRep, 0},
                               {MfSuperBRep, MfBRepFlag_SBWithMonoBody},
                               {MfIntersectionBRep, MfBRepFlag_Intersection}};
constexpr unsigned long allStructures =
    MfSBWithMonoBody | MfSBWithMultiBody | MfSimpleBRep | MfSuperBRep | MfIntersectionBRep;

unsigned long StructureFlags(unsigned long kind) {
  unsigned long fallbacks = kind & MfSBWithoutSecoursInit          ? MfBRepFlag_SBWithoutSecoursInit
                            : kind & MfSBWithAutomaticSecoursInits ? MfBRepFlag_SBWithAutomaticSecoursInits
                                                                   : 0;
  unsigned long others = fallbacks | (kind & MfSBWithSecondaryInits ? MfBRepFlag_SBWithSecondaryInits : 0);
  for (const Flag& structure : structures)
    if (kind & structure.value) return others | structure.flag;
  return others | (fallbacks ? MfBRepFlag_SBWithMonoBody : 0);
}

unsigned long StructureOf(unsigned long flags) {
  if (flags & MfBRepFlag_SBWithMonoBody) return MfSuperBRep | MfSBWithMonoBody;
  if (flags & MfBRepFlag_SBWithMultiBody) return MfSuperBRep | MfSBWithMultiBody;
  return flags & MfBRepFlag_Intersection ? MfIntersectionBRep : MfSimpleBRep;
}
}  // namespace

unsigned long BRepFlags::EncodeFlags(QORMfBRepSupportType defaultSupportMode) const {
  unsigned long support = FlagOf(supportModes, supportMode);
  if (support == MfBRepFlag_DefaultFeatureSupport) support = FlagOf(supportModes, defaultSupportMode);
  return FlagOf(types, type) | FlagOf(bodyModes, bodyMode) | FlagOf(buildErrors, withoutBuildError) | support |
         StructureFlags(superBRepKind);
}

int BRepFlags::DecodeFlags(unsigned long flags) {
  superBRepKind = (superBRepKind & ~allStructures) | StructureOf(flags);
  auto choose = [&](unsigned long chosen, unsigned long other) { superBRepKind = (superBRepKind | chosen) & ~other; };
  if (flags & MfBRepFlag_SBWithoutSecoursInit)
    choose(MfSBWithoutSecoursInit, MfSBWithAutomaticSecoursInits);
  else if (flags & MfBRepFlag_SBWithAutomaticSecoursInits)
    choose(MfSBWithAutomaticSecoursInits, MfSBWithoutSecoursInit);
  if (flags & MfBRepFlag_SBWithSecondaryInits)
    choose(MfSBWithSecondaryInits, MfSBWithoutSecondaryInit);
  else
    choose(MfSBWithoutSecondaryInit, MfSBWithSecondaryInits);
  Read(supportModes, flags, supportMode);

  bool hasType = Read(types, flags, type), hasBody = Read(bodyModes, flags, bodyMode);
  if (Read(buildErrors, flags, withoutBuildError) || hasType || hasBody) return 1;
  // Older documents have the type, and ten times the body mode.
  if (flags >= 32) MfRefuse("Decodage Flag feature brep impossible");
  bodyMode = std::min(int(flags) / 10, BodyMode::WithoutBody);
  type = int(flags) - 10 * bodyMode;
  withoutBuildError = BuildError::Stored;
  supportMode = SupportMode::ByKind;
  return 2;
}

BRepFlags QORMfBRep::GetBRepFlags() {
  QORISpecAttribute_var stored = GetAttribute(MaBRepType);
  BRepFlags flags;
  if (!stored->TestValue()) {
    const Kind* kind = KindOf(GetImpl());
    if (!kind) MfRefuse("Invalid BRepType for this feature");
    flags.type = kind->type;
    SetBRepFlags(flags);
  }
  flags.DecodeFlags(stored->GetInteger());
  return flags;
}

void QORMfBRep::SetBRepFlags(const BRepFlags& flags) {
  GetAttribute(MaBRepType)->SetInteger(int(flags.EncodeFlags(GetDefaultFeatureSupportMode())));
}

void QORMfBRep::SetBRepType(QORMfBRepType type) {
  BRepFlags flags = GetBRepFlags();
  flags.type = type;
  SetBRepFlags(flags);
}

void QORMfBRep::SetBodyMode(int bodyMode) {
  BRepFlags flags = GetBRepFlags();
  flags.bodyMode = bodyMode;
  SetBRepFlags(flags);
}

void QORMfBRep::SetSuperBRepType(unsigned long superBRepKind) {
  BRepFlags flags = GetBRepFlags();
  flags.superBRepKind = superBRepKind;
  SetBRepFlags(flags);
}

unsigned long QORMfBRep::GetFeaturizationSupportFlag() {
  constexpr unsigned long flags[] = {MfInitialFeatureSupport, MfLastFeatureSupport, MfSelectingFeatureSupport,
                                     MfDefaultFeatureSupport, MfNoFeatureSupport};
  return flags[GetFeatureSupportMode()];
}

int QORMfBRep::IsSuperBRepType(unsigned long kind) {
  if (kind & (MfSimpleBRep | MfIntersectionBRep)) return 0;
  unsigned long own = GetSuperBRepType();
  if (kind & MfSuperBRep) return (own & (MfSBWithMonoBody | MfSBWithMultiBody)) != 0;
  return (own & kind) == kind;
}

double QORMfBRep::GetBRepVersion() {
  QORISpecAttribute_var stored = GetAttribute(MaBRepType);
  bool isShort = stored->TestValue() && BRepFlags().DecodeFlags(stored->GetInteger()) == 2;
  return isShort ? MFBRepVersion_JWR2 : MFBRepVersion_JWR3_SP2;
}

// --- Support ---

QORISpecAttribute_var QORMfBRep::GetSupportAttribute() {
  QORISpecAttribute_var support = GetAttribute(MaSupport);
  if (!support) MfRefuse("attribute Support doesnt exist");
  if (support->GetQuality() != sp_IN) MfRefuse("Support not sp_IN attribute");
  if (support->GetType() != tk_specobject) MfRefuse("Support not tk_specobject attribute");
  return support;
}

QORISpecObject_var QORMfBRep::GetSupport() {
  QORISpecObject_var support = GetAttribute(MaSupport)->GetSpecObject();
  if (!support) Trace(MFDebug_Error, " Support Not Valuated *** ");
  return support;
}

QORISpecObject_var QORMfBRep::MasterOf(const QORISpecObject_var& feature) {
  QORISlaveGeometry_var slave = feature;
  return slave ? slave->IsSlaveTo() : feature;
}

QORISpecObject_var QORMfBRep::GetMasterSupport() {
  QORISpecObject_var support = GetSupport(), master = MasterOf(support);
  if (support && !master) MfRefuse("father not found");
  return master;
}

void QORMfBRep::SetSupport(const QORBaseUnknown_var& attribute) {
  MfAssert(attribute, "support != NULL_var");
  GetAttribute(MaSupport)->Refer(attribute);
}

void QORMfBRep::SetSupport(const QORISpecObject_var& feature) {
  Connect(MaSupport, feature);
  RetargetSupport();
}

void QORMfBRep::UnsetSupport() { GetAttribute(MaSupport)->ClearValue(); }

// The output through which a shape feature gives out its result.
static QORISpecAttribute_var PlugOf(const QORISpecObject_var& result) {
  QORISlaveGeometry_var slave = result;
  QORISpecObject_var master = slave ? slave->IsSlaveTo() : nullptr;
  QORIShapeInOutPlugs_var plugs = QORIShapeFeatureBody_var(master) ? master : nullptr;
  QORListValQORISpecAttribute_var outputs;
  if (plugs) plugs->GetPlugsOUT(outputs);
  if (outputs.Size() == 1) return outputs[1];
  for (const QORISpecAttribute_var& output : outputs)
    if (output->GetSpecObject() == result) return output;
  return nullptr;
}

void QORMfBRep::Connect(const QORUnicodeString& name, const QORISpecObject_var& feature) {
  QORISpecAttribute_var attribute = GetAttribute(name);
  if (!attribute) MfRefuse(("atribut Ma" + name + " not found").ConvertToChar());
  if (QORISpecAttribute_var plug = PlugOf(feature))
    attribute->Refer(plug);
  else
    attribute->SetSpecObject(feature);
}

QORISpecObject_var QORMfBRep::GetChainedSupport() {
  QORISpecAttribute_var source = GetAttribute(MaSupport)->GetReferred();
  if (source && source->GetQuality() == sp_NEUTRAL) MfRefuse(" branchement Att Support sur Att SP_NEUTRAL");
  return source ? source->GetOwner() : nullptr;
}

QORISpecObject_var QORMfBRep::GetOwningShape() const {
  QORISpecObject_var father = GetFather();
  while (father && !father->IsSubTypeOf(MfShapeFeature) && !father->IsSubTypeOf(MfOpenFeature))
    father = father->GetFather();
  return father;
}

bool QORMfBRep::IsSupportChained() {
  QORISpecAttribute_var source = GetAttribute(MaSupport)->GetReferred(), input;
  if (QORIShapeInOutAccess_var shape = GetOwningShape()) shape->GetResultINAttribute(input);
  return source && input && source == input;
}

// --- Label ---

QORISpecObject_var QORMfBRep::GetLabel() {
  QORISpecAttribute_var label = GetAttribute(MaLabel);
  if (!label->TestValue()) MfRefuse("attribute Label is unset");
  QORISpecObject_var feature = label->GetSpecObject();
  if (!feature) MfRefuse("attribute Label not valuated");
  return feature;
}

void QORMfBRep::SetLabel(const QORBaseUnknown_var& label) {
  if (!label) MfRefuse("feature Label is NULL");
  QORISpecAttribute_var attribute = GetAttribute(MaLabel);
  QORISpecObject_var before = attribute->GetSpecObject();
  DeleteScope();
  attribute->SetSpecObject(label);
  if (before && !(before == label)) LifeCycleObject_var(before)->remove(0);  // it belonged to this feature alone
}

QORReportSelect* QORMfBRep::GetSelector() {
  QORReportSelect* selector = QORMfBRepResolve::GetSelector(GetLabel());
  QORBrpObject* node = MemoryNode();
  if (selector && node && node->GetLabel()) selector->Remember(*node->GetLabel());
  if (selector && node) selector->RememberPlace(FindScope()->GetAssociatedObject(1));
  return selector;
}

QORBrpObject* QORMfBRep::MemoryNode() {
  QORBrpScope* own = GetBodyMode() == BodyMode::Permanent ? nullptr : FindScope();
  return own && own->Size() ? own->GetNode(1) : nullptr;
}

void QORMfBRep::ReleaseSelector(QORReportSelect* selector) {
  if (selector != usedSelector.get()) delete selector;
}

QORMfBRep::UsedSelector::UsedSelector(QORMfBRep& feature, const QORBrpScope* scope, std::source_location at)
    : feature(feature), traced(feature, at) {
  bool isKept =
      feature.usedSelector && scope == feature.usedScope && QORMfGetDiezele(feature.GetLabel()) == feature.usedLabel;
  selector = isKept ? feature.usedSelector.get() : feature.GetSelector();
}

QORMfBRep::UsedSelector::~UsedSelector() { feature.ReleaseSelector(selector); }

QORMfBRep::TracedErrors::~TracedErrors() {
  if (std::uncaught_exceptions() > errorsBefore) feature.Trace(MFDebug_Error, "*** ERROR *** ", at);
}

QORUnicodeString QORMfBRep::GetExtendedLabel() { return QORMfBRepResolve::GetExtendedLabel(UsedSelector(*this)); }

void QORMfBRep::SetExtendedLabel(const QORUnicodeString& label) {
  TracedErrors traced(*this);
  std::unique_ptr<QORReportSelect> selector(QORMfBRepResolve::GetSelector(label));
  SetLabel(QORMfBRepResolve::GetSpecLabel(selector.get(), GetFeatContainer()));
}

QORIMfBRepFactory_var QORMfBRep::NeedFactory() const {
  QORIMfBRepFactory_var factory = GetFeatContainer();
  MfAssert(factory, "!!BRepFactory");
  return factory;
}

void QORMfBRep::Trace(unsigned long mask, const char* text, std::source_location at) const {
  if (!QORMfBRepDump::Debug(mask)) return;
  QORMfTrace::trace << text;
  QORMfBRepDump::DumpFTR(GetImpl(), 0);
  if (mask & MFDebug_Error) QORMfTrace::trace << "  (" << at.file_name() << " @" << int(at.line()) << ")";
  QORMfTrace::trace << endl;
}
