#include "neighbours/sketch/feature/QORSktSketch.h"

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/selection/merged_faces.h"
#include "PartKernel/shapes/result_solid.h"
#include "PartKernel/solving/blocs/QORMfMFMove.h"
#include "commands/history/turn.h"
#include "features/QORIDescendants.h"
#include "features/records/Session.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DImportOperator.h"
#include "knowledge/outside/QORI2DImportedGeometrySet.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORI2DProperties.h"
#include "neighbours/build_step.h"
#include "neighbours/catalog.h"
#include "neighbours/sketch/feature/Profile.h"
#include "neighbours/sketch/feature/QORSktConstraint.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/feature/settle_sketch.h"
#include "neighbours/sketch/place/follow_dimensions.h"
#include "neighbours/sketch/place/position.h"
#include "neighbours/sketch/place/shape_below.h"
#include "scripting/QORIExecLogEnv.h"
#include "system/errors.h"

QOR_REGISTER(QORSktSketch, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktSketch, QORISpecObject)
QOR_ANSWERS(QORSktSketch, QORISketch)
QOR_ANSWERS(QORSktSketch, QORISlidingSketch)
QOR_ANSWERS(QORSktSketch, QORIAncestry)
QOR_ANSWERS(QORSktSketch, QORIExternalView)

using neighbours::BuildStep;

static QORISpecObject_var AddChild(const QORISpecObject_var& father, const char* startUp, const char* name = "") {
  QORISpecObject_var child = neighbours::Make(startUp, father->GetFeatContainer(), name);
  QORIDescendants_var(father)->AppendChild(child);
  return child;
}

QORISpecObject* QORSktSketch::Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) {
  QORISpecObject* made = QORMfGeometricalElement::Instanciate(name, container, flag);
  QORISpecObject_var sketch = made;
  QORISpecAttribute_var held = sketch ? sketch->GetAttribute("AbsoluteAxis") : nullptr;
  if (!held || held->TestValue()) return made;  // copies have brought theirs along
  QORISpecObject_var axis = AddChild(sketch, "SketchSupport", "AbsoluteAxis");
  for (const char* part : {"2DAxis_Origin", "2DAxis_HDirection", "2DAxis_VDirection"}) AddChild(axis, part);
  held->SetSpecObject(axis);
  sketch->GetAttribute("SolveManager")->SetSpecObject(AddChild(sketch, "SolveManager"));
  return made;
}

static neighbours::Numbers ReadDimensions(const QORISpecObject_var& sketch) {
  neighbours::Numbers values;
  for (const QORISpecObject_var& constraint : qor::ChildrenOf(sketch, QORI2DConstraint::ClassName()))
    if (const auto read = neighbours::ReadConstraint(constraint); read.drives) {
      if (const QORISpecObject_var formula = read.parameter ? read.parameter->Driver() : nullptr)
        formula->Update(nullptr);
      values.push_back(read.GetValue());
    }
  return values;
}

// Formulas may give a dimension what others measure, which only a solution tells. Each may take the axis along, from
// which sources then look different.
static void Solve(const QORISpecObject_var& sketch) {
  constexpr int Most = 20;
  for (int i = 0; i < Most; ++i) {
    const neighbours::Numbers wanted = ReadDimensions(sketch);
    const auto sources = neighbours::FindSources(sketch, neighbours::PlaneOfAxis(neighbours::AxisOf(sketch)));
    neighbours::TakeAxisAlong(sketch, neighbours::SettleSketch(sketch, sources));
    // Those that measure read the drawing, and have their new values by now.
    for (const QORISpecObject_var& constraint : qor::ChildrenOf(sketch, QORI2DConstraint::ClassName()))
      constraint->SetUpToDate(1);
    auto isSame = [](double a, double b) { return std::abs(a - b) < 1e-6; };
    if (std::ranges::equal(wanted, ReadDimensions(sketch), isSame)) return;
  }
  neighbours::Refuse("A formula changes what it measures, without end.");
}

int QORSktSketch::Build() {
  UnsetUpdateError();
  ClearResult(GetImpl());
  BuildStep(GetImpl(), "The constraints cannot all hold.", [this] {
    const QORMathPoint place = neighbours::PlaceOfDrawing(GetImpl());
    Solve(GetImpl());
    if (place.DistanceTo(neighbours::PlaceOfDrawing(GetImpl())) > 0.001) neighbours::FollowShapeBelow(GetImpl());
  });
  BuildStep(GetImpl(), "The sketch gives no profile.", [this] {
    QORGeoFactory_var factory = QORIPrtContainer_var(GetFeatContainer())->GetGeometryContainer();
    auto profile = neighbours::MakeProfile(Elements(), neighbours::PlaneOfAxis(Axis()), factory);
    if (profile.body) CreateScopeAndNodes(profile.cells, profile.names, profile.body);
  });
  return 0;
}

// What people do next starts from what was solved here. The log of calls tells it, so that its replay does so, too.
// What was refused stays so until something changes, and need not be solved again to be told.
void QORSktSketch::SolveForUser() {
  const QORISpecObject_var sketch = GetImpl();
  if (sketch->IsUpToDate(nullptr)) return;
  const std::uint64_t& changes = features::Session::Get().changes;
  if (QORMfErrUpdate* known = refusedAt == changes ? GetUpdateError() : nullptr) {
    known->AddRef();  // for whoever catches it
    qor::Raise(known);
  }
  if (QORError* error = qor::Guard([&] { sketch->Update(nullptr); })) {
    refusedAt = changes;
    qor::Raise(error);
  }
  qor::LogCall("UpdateObject", 0, ZALVOPart_var(qor::PartOf(sketch)),
               [&](QORICallTrac2& call) { call.SetObject(1, sketch, 0); });
}

void QORSktSketch::Refresh() {
  if (!isDue) SolveForUser();
}

// What a user does may ask for it many times: it is solved once then, and he is told when that fails. An update of the
// part may come first, and has solved it.
HRESULT QORSktSketch::Reevaluate() {
  QORISpecObject_var self = GetImpl();
  self->MarkForRebuild();
  if (qor::Turn::Get().ServesUser()) {
    if (!std::exchange(isDue, true))
      qor::Turn::Get().Soon([self, this] {
        isDue = false;
        if (self->GetFather()) SolveForUser();
      });
    return S_OK;
  }
  QORError* error = qor::Guard([&] { SolveForUser(); });
  Flush(error);
  return error ? E_FAIL : S_OK;
}

// --- What it consists of ---

QORListValQORISpecObject_var QORSktSketch::Elements() const {
  return qor::ChildrenOf(GetImpl(), QORI2DGeomReport::ClassName());
}

int QORSktSketch::IsEmpty() { return !Elements().Size(); }

void QORSktSketch::SearchByName(const QORUnicodeString& name, QORListValQORISpecObject_var& found) {
  for (const QORISpecObject_var& element : Elements())
    if (element->GetName() == name) found.Append(element);
}

QORI2DLine_var QORSktSketch::GetRevolutionAxis() {
  for (const QORI2DProperties_var properties : Elements())
    if (properties->GetElementType() & EltType_AXIS) return properties;
  return nullptr;
}

QORI2DAxis_var QORSktSketch::GetAxis() { return Axis(); }

QORIBloc_var QORSktSketch::GetBloc() { return GetImpl(); }

// --- Its place ---

QORBaseUnknown_var QORSktSketch::GetSupport() {
  QORISpecObject_var axis = Axis(), support = axis->GetAttribute("GenerElts")->GetSpecObject();
  if (!support) support = axis;
  neighbours::RestoreGeometry(support);
  return support;
}

int QORSktSketch::SetSupport(const QORBaseUnknown_var& support) {
  constexpr int Done = 0, Refused = 1;
  if (support && !neighbours::PlaneOf(support)) return Refused;
  neighbours::SupportAxis(Axis(), support);
  return Done;
}

// A face that was picked becomes a feature of the sketch, in place of the one that it lay on so far, which may be lost.
HRESULT QORSktSketch::AttachToPlane(const QORBaseUnknown_var& plane) {
  QORISpecObject_var former = Axis()->GetAttribute("GenerElts")->GetSpecObject(), support = plane;
  QORIFeaturize_var picked = support ? nullptr : WholeFace(plane);  // of which its own shape may be a part
  if (picked) support = picked->FeaturizeF();
  if (!support || !neighbours::PlaneOf(support)) return E_FAIL;
  neighbours::SupportAxis(Axis(), support, picked);
  if (QORIMfBRep_var selection = support; selection && !support->GetFather()) {
    QORIMechanicalFeature_var(support)->ChangeMechanicalFather(GetImpl());
    selection->RetargetSupport();
  }
  if (QORIMfBRep_var(former) && former != support && former->GetFather() == GetImpl())
    former->GetFather()->Remove(former);
  neighbours::StandOnShapeBelow(GetImpl());
  return S_OK;
}

QORListValQORBaseUnknown_var QORSktSketch::GetAncestry() const {
  QORListValQORBaseUnknown_var ancestry;
  if (QORISpecObject_var support = Axis()->GetAttribute("GenerElts")->GetSpecObject()) ancestry.Append(support);
  ancestry.Append(Axis());
  for (const QORI2DImportOperator_var projection : qor::ChildrenOf(GetImpl(), QORI2DImportedGeometrySet::ClassName()))
    ancestry.Append(projection->GetInputs());
  return ancestry;
}

void QORSktSketch::CollectExternalElements(QORListValQORISpecObject_var& family,
                                           QORListValQORISpecObject_var& externals) {
  for (const QORISpecObject_var source : GetAncestry())
    if (source && source != Axis() && !family.Locate(source)) externals.Append(source);
}

void QORSktSketch::GetPosition(QORMathPoint& origin, QORMathDirection& h, QORMathDirection& v) {
  QORMathPlane plane = neighbours::PlaneOfAxis(Axis());
  origin = plane.GetOrigin();
  h = plane.GetFirstDirection();
  v = plane.GetSecondDirection();
}

void QORSktSketch::Move(const QORMathTransformation& motion) { MoveCarriers(GetImpl(), motion); }

void QORSktSketch::BeginSliding() { QORISlidingSketch_var(Axis())->BeginSliding(); }

void QORSktSketch::EndSliding() { QORISlidingSketch_var(Axis())->EndSliding(); }
