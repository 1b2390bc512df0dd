#include "PartKernel/structure/QORMfProcViewImpl.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutPlugs.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/shapes/Activity.h"
#include "PartKernel/traces/TraceLines.h"
#include "features/QORIDescendants.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORIProperty.h"
#include "knowledge/outside/QORIFplCaution.h"

static TraceLines shapeTrace("MMShape", "QORMfShape trace");

using Attributes = QORListValQORISpecAttribute_var;
using Features = QORListValQORISpecObject_var;

QORISpecObject_var QORMfProcViewImpl::GetPart() const { return qor::PartOf(Self()); }

// --- Links between members ---

static QORISpecObject_var Before(const QORISpecObject_var& feature) {
  QORIShapeFeatureBody_var member = feature;
  return member ? member->GetPreviousShape() : nullptr;
}

static QORISpecObject_var After(const QORISpecObject_var& feature) {
  QORIShapeFeatureBody_var member = feature;
  return member ? member->GetNextShape() : nullptr;
}

// Attributes that a feature lacks are listed as empty ones.
static Attributes ListPlugs(const QORISpecObject_var& feature, int (QORIShapeInOutPlugs::*side)(Attributes&)) {
  Attributes all, plugs;
  if (QORIShapeInOutPlugs_var face = feature) (face->*side)(all);
  for (const QORISpecAttribute_var& plug : all)
    if (plug) plugs.Append(plug);
  return plugs;
}

static Attributes Inputs(const QORISpecObject_var& feature) {
  return ListPlugs(feature, &QORIShapeInOutPlugs::GetPlugsIN);
}

// A member takes in what the one before gives out: plug by plug where they match, else all from its first plug. One
// without plugs is its own result.
static void Join(const QORISpecObject_var& before, const QORISpecObject_var& after) {
  Attributes inputs, outputs;
  if (QORIShapeInOutPlugs_var plugs = before) plugs->GetPlugsWithNext(after, inputs, outputs);
  if (inputs.Size() && outputs.Size()) {
    for (int i = 1; i <= std::min(inputs.Size(), outputs.Size()); ++i) inputs[i]->Refer(outputs[i]);
    return;
  }
  outputs = ListPlugs(before, &QORIShapeInOutPlugs::GetPlugsOUT);
  for (const QORISpecAttribute_var& input : Inputs(after))
    if (outputs.Size())
      input->Refer(outputs[1]);
    else
      input->SetSpecObject(before);
}

// Members may have to react to new neighbours.
static void OnNewNeighbours(const QORISpecObject_var& member) {
  if (!member) return;
  if (QORIShapeInOutPlugs_var plugs = member) plugs->UpdatePlugs(Before(member), After(member));
  AdaptActivity(member);
}

// --- Where an insertion leads ---

static constexpr const char* ReorderInProgress = "ReorderInProgress";

static int PositionOf(const QORISpecObject_var& child, const QORISpecObject_var& father) {
  QORIDescendants_var children = father;
  return children ? children->GetPosition(child) : 0;
}

// The nearest member of a chain among the children, from a position on; one that is being moved does not count.
static QORISpecObject_var FindMember(const QORISpecObject_var& father, int position, int step) {
  QORIDescendants_var children = father;
  for (int last = children->GetNumberOfChildren(); position >= 1 && position <= last; position += step) {
    QORISpecObject_var child = children->GetChild(position);
    if (QORIShapeFeatureBody_var(child) && !QORIProperty_var(child)->is_property_defined(ReorderInProgress))
      return child;
  }
  return nullptr;
}

static bool CanShapesFollow(const QORISpecObject_var& feature) {
  if (QORIShapeFeatureBody_var(feature) || QORIMechanicalTool_var(feature)) return true;
  bool isBeside = QORIMechanicalFeature_var(feature) && !QORI3DGeometricalElement_var(feature);
  return isBeside && QORIMechanicalTool_var(feature->GetFather());
}

// People may go on behind anything. A sketch stands for the shape that was made from it, a point in a body for the
// body.
static QORISpecObject_var WhereShapesFollow(const QORISpecObject_var& current, const QORIPrtPart_var& part) {
  if (!current) return nullptr;
  for (QORISpecObject_var around = current; around; around = around->GetFather())
    if (CanShapesFollow(around)) return around;
  return part->GetMainTool();
}

HRESULT QORMfProcViewImpl::GetEffectiveDestination(const QORISpecObject_var& destination,
                                                   QORISpecObject_var& effective) {
  QORIPrtPart_var part = destination ? nullptr : GetPart();
  effective = part ? WhereShapesFollow(part->GetCurrentFeature(), part) : destination;
  return effective ? S_OK : E_FAIL;
}

HRESULT QORMfProcViewImpl::GetInsertionParameters(const QORISpecObject_var& given, QORISpecObject_var& father,
                                                  QORISpecObject_var& before, QORISpecObject_var& after,
                                                  QORISpecObject_var& backup, int& position) {
  bool isDesignated(given);
  QORISpecObject_var destination;
  GetEffectiveDestination(given, destination);
  father = destination ? destination->GetFather() : nullptr;
  before = nullptr;
  after = nullptr;
  backup = nullptr;
  int place = PositionOf(destination, father);
  position = father ? place + 1 : 0;
  QORIMechanicalTool_var body = destination, bodyAbove = father;

  if (QORIShapeFeatureBody_var(destination)) {
    before = destination;
    after = After(destination);
  } else if (body && isDesignated) {  // before all that it has
    father = destination;
    after = body->GetFirstShapeFeature();
    position = 1;
  } else if (body) {  // behind it
    father = destination;
    before = FindMember(father, QORIDescendants_var(father)->GetNumberOfChildren(), -1);
    position = 0;
  } else if (QORIHSXTool_var(destination) && bodyAbove) {
    before = FindMember(father, place - 1, -1);
    after = FindMember(father, place + 1, 1);
    backup = destination;
  } else if (QORI3DGeometricalElement_var(destination)) {
    backup = destination;
  } else if (QORIMechanicalFeature_var(destination) && bodyAbove) {
    before = FindMember(father, place - 1, -1);
    after = before ? After(before) : bodyAbove->GetFirstShapeFeature();
  } else {
    father = nullptr;
    position = 0;
    qor::Raise(new QORMfErrInvalidDestination("Insert ShapeFeature is not allowed "));
  }

  // An imported solid takes nothing in: it stays the first one.
  if (after && !before && !Inputs(after).Size()) {
    before = std::exchange(after, After(after));
    position = PositionOf(before, father) + 1;
    backup = nullptr;
  }
  return S_OK;
}

// --- Insertion ---

void QORMfProcViewImpl::InsertInProceduralView(const QORISpecObject_var& destination) {
  QORISpecObject_var self = Self(), part = GetPart(), father, before, after, backup;
  int position = 0;
  if (QORIFplCaution_var caution = part) caution->OnInsert(destination, self);
  GetInsertionParameters(destination, father, before, after, backup, position);
  shapeTrace("insertion of ", self, " into ", father, " at ", position, ", between ", before, " and ", after);
  if (before == self || after == self) qor::Raise(new QORMfErrInvalidDestination("Destination is not valid "));

  PlugIns(before ? before : backup);
  PlugOuts(after);
  Aggregate(father, before, after, backup, position);
  for (const QORISpecObject_var& member : {before, self, after}) OnNewNeighbours(member);
  if (QORIPrtManagement_var management = part) management->SetCurrentFeature(self);
}

void QORMfProcViewImpl::PlugIns(const QORISpecObject_var& before) {
  if (QORIShapeInOutPlugs_var(before))
    Join(before, Self());
  else if (QORI3DGeometricalElement_var(before))
    Self()->GetAttribute(MaResultIN)->SetSpecObject(before);
}

void QORMfProcViewImpl::PlugOuts(const QORISpecObject_var& after) {
  if (after) Join(Self(), after);
}

// What a body gives out after it lost a member to another one.
static void UpdateOutput(const QORISpecObject_var& body) {
  QORIMechanicalTool_var members = body;
  QORIMfTool_var plugs = body;
  if (!members || !plugs) return;
  if (QORISpecObject_var last = members->GetLastShapeFeature())
    plugs->ConnectToolOutputs(last);
  else
    body->GetAttribute(MaResultOUT)->ClearValue();
}

void QORMfProcViewImpl::Aggregate(const QORISpecObject_var& father, const QORISpecObject_var& before,
                                  const QORISpecObject_var& after, const QORISpecObject_var& backup, int& position) {
  QORISpecObject_var self = Self(), oldFather = self->GetFather();
  QORIMechanicalFeature_var feature = self;
  QORIDescendants_var children = father;
  shapeTrace(" -> gestion de l aggregation ");
  if (!children) return;

  if (!oldFather) {
    if (position && !before && after)
      children->PrependChild(self);
    else if (QORISpecObject_var neighbour = backup ? backup : before; position && neighbour)
      feature->InsertAfter(neighbour);
    else
      children->AppendChild(self);
    return;
  }

  if (!(oldFather == father)) {
    feature->ChangeMechanicalFather(father);
    self->MarkForRebuild();  // not every body can start with it
    UpdateOutput(oldFather);
  }
  if (before) return feature->InsertAfter(before);
  int last = children->GetNumberOfChildren(), now = children->GetPosition(self);
  children->MoveChild(self, !position ? last : now < position ? position - 1 : position);
  if (QORIMfTool_var body = backup ? nullptr : father) body->ConnectToolInputs(self);
}

// --- Extraction ---

// What served as input was hidden below the result, and comes to light again.
static void ShowInput(const QORISpecObject_var& feature) {
  QORISpecAttribute_var plug = feature->GetAttribute(MaResultIN);
  QORISpecObject_var element = plug ? plug->GetSpecObject() : nullptr;
  if (QORISlaveGeometry_var slave = element) element = slave->IsSlaveTo();
  QORIGraphicProperties_var looks = element;
  if (!looks || looks->GetShowAttribut()) return;
  looks->SetShowAttribut(1);
  int hidden = 0;
  if (QORIMMNotifier_var notifier = element) notifier->NotifyShow(&hidden);
}

// The next member becomes the first one and takes over what came in.
static void TakeOverInputs(const QORISpecObject_var& next, const QORISpecObject_var& first) {
  Attributes inputs = Inputs(next), old = Inputs(first);
  for (int i = 1; i <= inputs.Size(); ++i) {
    inputs[i]->ClearValue();
    QORISpecObject_var element =
        i <= old.Size() && old[i]->GetName() == inputs[i]->GetName() ? old[i]->GetSpecObject() : nullptr;
    if (element) inputs[i]->SetSpecObject(element);
  }
}

// Faces and edges that were picked on the result of a member are those of the one before it, too. What that does not
// have is lost with the member.
static void LeadSelections(const QORISpecObject_var& from, const QORISpecObject_var& to) {
  QORISpecAttribute_var result = ListPlugs(to, &QORIShapeInOutPlugs::GetPlugsOUT).First();
  if (!result) return;
  for (const QORISpecAttribute_var& output : ListPlugs(from, &QORIShapeInOutPlugs::GetPlugsOUT))
    for (const QORISpecAttribute_var& support : qor::LinksTo(output, QORIMfBRep::ClassName(), MaSupport))
      if (QORIMfBRep_var selection = support->GetOwner(); selection->IsBRepType(BRepType::Relimited))
        selection->SetSupport(QORBaseUnknown_var(result));
}

void QORMfProcViewImpl::ExtractFromProceduralView() {
  QORISpecObject_var self = Self(), before = Before(self), after = After(self);
  QORIMfTool_var body = self->GetFather();
  shapeTrace("extraction of ", self, " from between ", before, " and ", after);
  ShowInput(self);

  if (before && after)
    Join(before, after);
  else if (after)
    TakeOverInputs(after, self);
  if (body && after && !before) body->ConnectToolInputs(after);
  if (body && before && !after) body->ConnectToolOutputs(before);  // others may still lie in the body, but go, too
  QORIProperty_var properties = self;
  bool comesBack = properties && properties->is_property_defined(ReorderInProgress);
  if (before && !comesBack) LeadSelections(self, before);

  for (const QORISpecAttribute_var& input : Inputs(self)) input->ClearValue();
  for (const QORISpecObject_var& member : {before, after}) OnNewNeighbours(member);
}

// --- Reordering ---

// Whether the operation takes in that body, or one that is built from it. Updates do not notice while it is off.
static bool TakesIn(const QORIPrtBooleanOperation_var& operation, QORISpecObject_var body) {
  QORISpecObject_var operand = operation ? operation->GetSecondOperand() : nullptr;
  for (Features met; operand && body && !met.Locate(body);) {
    if (body == operand) return true;
    met.Append(body);
    QORIMechanicalTool_var members = body;
    QORISpecObject_var consumer = members ? members->GetBooleanOperation() : nullptr;
    body = consumer ? consumer->GetFather() : nullptr;
  }
  return false;
}

void QORMfProcViewImpl::Reorder(const QORISpecObject_var& destination) {
  struct Mark {
    explicit Mark(QORBaseUnknown* feature) : properties(feature) { properties->define_property(ReorderInProgress, {}); }

    ~Mark() { properties->delete_property(ReorderInProgress); }

    QORIProperty_var properties;
  } mark(GetImpl());

  // Refused now, while the feature still is in its place.
  QORISpecObject_var father, before, after, backup;
  int position;
  GetInsertionParameters(destination, father, before, after, backup, position);
  if (before == Self() || TakesIn(Self(), father))
    qor::Raise(new QORMfErrInvalidDestination("Destination is not valid "));

  QORIPrtProceduralView_var view = GetImpl();
  view->ExtractFromProceduralView();
  view->InsertInProceduralView(destination);
}

namespace {
// How far back a feature can go in its chain so that its inputs can still be found.
class Limits {
 public:
  explicit Limits(const QORISpecObject_var& feature) : feature(feature) {}

  void Add(const QORISpecObject_var& input) {
    if (QORIShapeFeatureBody_var(input))
      limits.Append(input);
    else if (QORIMfBRep_var selection = input)
      AddSelection(selection);
  }

  const Features& Get() const { return limits; }

 private:
  // A face, edge or vertex is found on the members from some point on: the walk goes back to the first of them.
  void AddSelection(const QORIMfBRep_var& selection) {
    Features necessary = selection->GetNecessaryFeatures();
    if (std::none_of(necessary.begin(), necessary.end(),
                     [](auto& one) { return bool(QORIPrtProceduralView_var(one)); }))
      return;
    QORISpecObject_var member = Before(feature), next = feature;
    if (!member) return;
    for (; member; next = member, member = Before(member)) {
      if (limits.Locate(next)) return;
      if (!QORIHSXTool_var(member)) {
        if (!selection->IsSolvable(member)) return AddFrom(next);
      } else if (Holds(member, necessary)) {
        return AddFrom(next);
      } else {
        irrelevant.Append(member);
      }
    }
    limits.Append(feature->GetFather());
  }

  static bool Holds(const QORISpecObject_var& set, const Features& features) {
    return std::any_of(features.begin(), features.end(), [&](auto& one) { return one && one->GetFather() == set; });
  }

  void AddFrom(QORISpecObject_var member) {
    while (irrelevant.Locate(member)) member = After(member);
    limits.Append(member);
  }

  QORISpecObject_var feature;
  Features limits, irrelevant;  // open features that no input comes from
};
}  // namespace

void QORMfProcViewImpl::GetLimitPositionsForReorder(Features& features) {
  Features inputs;
  GetImpactedSpecifications(inputs);
  Limits limits(Self());
  for (const QORISpecObject_var& input : inputs) limits.Add(input);
  if (limits.Get().Size() == 1) return features.Append(limits.Get());

  QORListValQORBaseUnknown_var candidates;
  for (const QORISpecObject_var& limit : limits.Get()) candidates.Append(limit);
  std::unique_ptr<Features> last(
      QORIMechanicalFeature_var(GetImpl())->GetLastParents(QORISpecObject::ClassName(), candidates));
  if (last) features.Append(*last);
}
