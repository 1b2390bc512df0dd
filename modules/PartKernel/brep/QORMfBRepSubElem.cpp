#include "PartKernel/brep/QORMfBRepSubElem.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfDelegServices.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/brep_labels.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIDescendants.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QORGeoFactory.h"
#include "naming/QORBrpScope.h"

QOR_REGISTER(QORMfBRepSubElem, DataExtension, "RidadudovaZavuzaz", "FeatureBRepSubElem")
QOR_ANSWERS(QORMfBRepSubElem, QORIMfBRepSubElem)

// --- The face ---

QORISpecObject_var QORMfBRepSubElem::NeedFace() const {
  QORISpecObject_var face = GetAttribute(MaSupport)->GetSpecObject();
  if (!face) qor::Raise(new QORMfErrInternalError("attribute Support not valuated"));
  return face;
}

// A face that is not up to date is taken as it is: an update would build it, too.
void QORMfBRepSubElem::SetSubElementSupport(const Feature& face) {
  MfAssert(face, "!!FeatSupport");
  GetAttribute(MaSupport)->SetSpecObject(face);
  if (QORIDescendants_var children = GetImpl()) children->AppendChild(face);
  face->IsUpToDate(nullptr) ? Update(nullptr) : Build();
  if (QORMfBRepDump::Debug(MFDebug_BRep)) Dump(DumpLevel::Block);
}

// --- Build ---

int QORMfBRepSubElem::Build() {
  QORIMfBRepPriv_var face = NeedFace();
  Trace(MFDebug_Build, "*** Build *** ");
  if (face->HasUpdateError()) {
    Fail(nullptr);
  } else {
    UnsetUpdateError();
    Store(ComputeGeometry(nullptr));
  }
  return 0;
}

QORGeometry_var QORMfBRepSubElem::ComputeGeometry(const Element& element) {
  return MakeGeometry(element, GetGeometry());
}

QORGeometry_var QORMfBRepSubElem::MakeGeometry(const Element& element, const QORGeoFactory_var& factory) {
  QORGeometry_var first;
  for (QORGeometry* owned : Face()->ListGeometries(element))
    if (QORGeometry_var geometry = qor::Take(owned); !first) first = geometry;
  return first ? GetKind().create(factory, first) : nullptr;
}

// What the body stands on. Made by itself, it does not go with the body: each build would leave some.
static QORListValQORIZRKObject_var BasesOf(const QORBody_var& body) {
  QORListValQORIZRKObject_var bases;
  for (const QORGeometry_var& geometry : body ? body->geometries() : QORListValQORGeometry_var()) {
    bases.Append(geometry);
    bases.Append(geometry->children());
  }
  return bases;
}

// With a permanent body all its cells can be selected in turn.
void QORMfBRepSubElem::Store(const QORGeometry_var& geometry) {
  if (!geometry) {
    RemoveDelegation();
    DeleteScope();
    return;
  }
  QORBrpScope* scope = ReplaceScope();
  QORBody_var body = QORMfTopoServices::CreateInternalBody(GetGeometry(), geometry);
  if (!BasesOf(body).Locate(geometry)) geometry->remove();  // the body has a copy
  Objects all, cells;
  QORRawCollint types, counts;
  QORMfTopoServices::GetBodyGNCells(body, all, types, counts);
  for (int i = 1; i <= all.Size(); ++i) {
    QORCell_var cell = all[i];
    if (cell->GetDimension() == GetDimension()) cells.Append(cell);
    if (GetBodyMode() != BodyMode::Permanent) continue;
    QORIBRepAccess* access = QORMfBRepUtils::AsBRepAccess(QORMfBRepUtils::CreateScopeNode(scope, {cell}));
    if (!access) qor::Raise(new QORMfErrInternalError("Invalid BrepAccess"));
    access->Init(cell, nullptr, scope, types[i]);
  }
  if (GetBodyMode() != BodyMode::Permanent && cells.Size()) QORMfBRepUtils::CreateScopeNode(scope, cells);
  scope->AddAssociatedObject(body);
  if (cells.Size()) SetDelegation(cells[1]);
}

// It goes with that of the face.
QORBrpScope* QORMfBRepSubElem::GetScope(QORBrpScope*, int noCheck) {
  return noCheck || PrivateFace()->GetScope() ? FindScope() : nullptr;
}

int QORMfBRepSubElem::DeleteScope() {
  QORBody_var body = GetBodyOf(FindScope());
  QORListValQORIZRKObject_var bases = BasesOf(body);
  int done = QORMfBRep::DeleteScope();
  for (const QORIZRKObject_var& base : bases)
    if (!body && base) base->remove();
  return done;
}

// --- Results ---

// Without cells the feature still answers as the geometry. Nothing of it may stay in the document, where each question
// would leave some.
int QORMfBRepSubElem::ResolveCells(const Element& element, Objects& cells, int noCache) {
  cells.RemoveAll();
  if (HasUpdateError()) RaiseLost();
  if (element && !(GetSupportGeometricalElement(nullptr) == element)) return 0;
  if (!noCache && ListStoredCells(cells, 0)) return cells.Size();
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORGeometry_var geometry = MakeGeometry(element, factory);
  if (!geometry) return 0;
  QORMfDelegServices::RestoreDelegatedInterfaces(GetImpl(), geometry);
  untilBuilt = factory;
  return 0;
}

QORMfBRepSubElem::Objects* QORMfBRepSubElem::GetImplementationValue(const char* interfaceName) {
  bool isLostBody = interfaceName == std::string_view(QORBody::ClassName()) && HasUpdateError();
  return isLostBody ? nullptr : QORMfBRep::GetImplementationValue(interfaceName);
}

QORBody_var QORMfBRepSubElem::GetBody(int buildMode) {
  if (HasUpdateError()) return nullptr;
  if (buildMode == BodyMode::Permanent && GetBodyMode() != BodyMode::Permanent) {
    Face()->GetBody(BodyMode::Permanent);
    DeleteScope();
  }
  return NeedBody();
}

int QORMfBRepSubElem::RestoreDelegatedInterfaces() {
  Build();
  return 1;
}

// --- The selection ---

int QORMfBRepSubElem::IsSameLabel(const Text& label) { return QORMfSameRSurEtiquette(GetExtendedLabel(), label); }

int QORMfBRepSubElem::IsSameBRep(const Object& other) {
  Object face = GetKind().faceOf(other);
  return face && Face()->IsSameBRep(face);
}

QORNamingReference* QORMfBRepSubElem::GetNamingReference() {
  QORNamingReference* ofFace = Face()->GetNamingReference();
  return ofFace ? QORMfBRepResolve::GetBRepSubElemNamingReference(ofFace, GetKind().extension) : nullptr;
}

QORISpecObject_var QORMfBRepSubElem::GetFunctionalBRep(unsigned long flags) {
  if (!(flags & MfDuplicateFeature)) return GetImpl();
  Objects faces = Face()->ResolveBRep(nullptr);
  QORIFeaturize_var selection = faces.Size() ? GetKind().select(faces[1]) : nullptr;
  return selection ? selection->FeaturizeF(flags & ~MfDuplicateFeature) : nullptr;
}

void QORMfBRepSubElem::Move(const QORMathTransformation&) { qor::Raise(new QORMfErrImpossibleOperation); }

QORMfBRepSubElem::Objects QORMfBRepSubElem::GetMovable() { return QORIMove_var(NeedFace())->GetMovable(); }

// --- What developers see of it ---

static QORMfTrace& Out() { return QORMfTrace::trace; }

void QORMfBRepSubElem::Dump(int) {
  Out() << enter << GetKind().title << endl;
  QORError* error = qor::Guard([this] { DumpAll(); });
  if (error) Out() << "*** ERROR *** Dump Feature BrepSubElem  (Catchee)" << endl;
  Flush(error);
  Out() << leave << GetKind().title << endl;
}

void QORMfBRepSubElem::DumpAll() {
  auto feature = [](const char* caption, const Feature& shown) {
    Out() << caption;
    QORMfBRepDump::DumpFTR(shown, 0);
  };
  auto tags = [](const char* caption, const Objects& objects) {
    Out() << caption;
    for (const Object& object : objects) Out() << QORMfGetTag(object) << " ";
    Out() << endl;
  };
  Out() << "--- Dump Feature BrepSubElem -----------------" << endl;
  Out() << (HasUpdateError() ? "*** ERREUR ***" : IsUpToDate(nullptr) ? "Updated" : "** Not Updated **");
  feature(" ", GetImpl());
  if (HasUpdateError()) Out() << " associated sick Body :" << QORMfGetTag(GetBodyOf(FindScope()));
  Out() << endl;
  feature("father       : ", GetFather());
  Out() << endl;
  feature("brep support : ", NeedFace());
  feature(" ,  father brep support : ", NeedFace()->GetFather());
  Out() << endl;
  QORMfBRepDump::DumpDelegatedGeometry(GetImpl());

  QORBrpScope* scope = GetScope();
  if (!scope) {
    Out() << "*** WARNING *** pas de scope interne  associe " << endl;
  } else {
    Objects cells;
    Out() << "scope interne : *" << scope->GetBrpEle() << "  nbnodes : " << scope->Size() << endl;
    ListStoredCells(cells, 0);
    tags("cell internes : ", cells);
  }
  QORBody_var body = GetBodyOf(scope);
  if (body)
    Out() << "body interne : " << QORMfGetTag(body) << endl;
  else
    Out() << "*** WARNING *** pas de body associe " << endl;

  Out() << "--- implementation value --------------" << endl;
  std::unique_ptr<Objects> values;
  QORError* lost = qor::Guard([&] { values.reset(GetImplementationValue(QORCell::ClassName())); });
  if (lost)
    Out() << "***Warning*** "
          << " Connexity Error GenericNaming " << endl;
  else if (!values)
    Out() << " pas de result ascocie" << endl;
  else {
    Out() << "nbcells       : " << values->Size() << endl;
    tags("cell : ", *values);
  }
  Flush(lost);
  Out() << "--- Dump Feature BrepSubElem ----------------- " << endl;
}
