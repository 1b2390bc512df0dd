#include "neighbours/kinematics/rigid_joints.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/stored_values.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/build_step.h"
#include "neighbours/kinematics/mechanisms.h"
#include "products/QORIMovable.h"

namespace kinematics {
namespace {
// The second part as the first one sees it. Older files have that of their components.
constexpr const char *Place = "_partPlace", *FormerPlace = "_place";

// It ties two parts, however deep they lie in the components that it moves.
struct RigidJoint {
  QORISpecObject_var record;
  QORISpecAttribute_var kept;
  QORBaseUnknown_var parts[2], components[2];

  bool Holds(const QORBaseUnknown_var& component) const {
    return component == components[0] || component == components[1];
  }
};

RigidJoint ReadRigidJoint(const QORISiJoint_var& given) {
  QORISpecObject_var record = given;
  QORISpecAttribute_var former = record->GetAttribute(FormerPlace);
  RigidJoint joint{record, former ? former : record->GetAttribute(Place), {given->GetPart1(), given->GetPart2()}, {}};
  for (int end : {0, 1}) {
    if (QORIProduct_var part = joint.parts[end]) joint.components[end] = QORAsmGetBlocOfProd(FindChildOfRoot(part));
    if (former) joint.parts[end] = joint.components[end];
  }
  return joint;
}

bool areLoose = false;  // joints tie nothing now

// Those of the document that holds the object.
std::vector<RigidJoint> ReadRigidJoints(const QORBaseUnknown_var& object) {
  std::vector<RigidJoint> joints;
  QORDocument* document = QORDocument::Of(object);
  QORICompoundContainer_var all = document ? document->GetCompoundContainer() : nullptr;
  QORIContainer_var container = all ? all->GetContainer("Mechanisms") : nullptr;
  if (!container || areLoose) return joints;
  for (const QORISiMechanism_var mechanism : container->ListMembers(QORISiMechanism::ClassName()))
    for (const QORISiJoint_var& record : mechanism->GetJointList()) {
      if (record->GetType() != QORSiKiRigid) continue;
      RigidJoint joint = ReadRigidJoint(record);
      if (joint.components[0] && joint.components[1] && !(joint.components[0] == joint.components[1]))
        joints.push_back(joint);
    }
  return joints;
}

QORMathTransformation PlaceOf(const QORBaseUnknown_var& part) { return QORIMovable_var(part)->WorldPlace(); }

bool LiesAt(const QORBaseUnknown_var& part, const QORMathTransformation& place) {
  constexpr double still = 1e-9;
  double wanted[12], now[12];
  place.GetCoef(wanted, 12);
  PlaceOf(part).GetCoef(now, 12);
  return std::ranges::equal(wanted, now, [](double a, double b) { return std::abs(a - b) <= still; });
}

bool IsKept(const RigidJoint& joint) {
  return !joint.kept || LiesAt(joint.parts[1], PlaceOf(joint.parts[0]) * qor::ReadTransformation(joint.kept)) ||
         std::ranges::all_of(joint.components, IsFixedComponent);  // nobody can move these
}

// Leads the other component of the joint to where the joint keeps its part, unless that component is fixed as well.
void Lead(const RigidJoint& joint, const QORBaseUnknown_var& from) {
  bool fromFirst = from == joint.components[0];
  const QORBaseUnknown_var &led = joint.components[fromFirst], &part = joint.parts[fromFirst];
  if (!joint.kept || IsFixedComponent(led)) return;
  QORMathTransformation second = qor::ReadTransformation(joint.kept);
  QORMathTransformation place = PlaceOf(joint.parts[!fromFirst]) * (fromFirst ? second : second.Inverse());
  int status = 0;
  if (!LiesAt(part, place)) QORIMovable_var(led)->MoveBy(place * PlaceOf(part).Inverse(), nullptr, status, 1);
}

// Visits each component that the joints reach from this one, with the joint and the component that lead there.
template <class Visit>
void Follow(const std::vector<RigidJoint>& joints, const QORBaseUnknown_var& start,
            QORListValQORBaseUnknown_var& reached, Visit&& visit) {
  reached.Append(start);
  for (int i = reached.Size(); i <= reached.Size(); ++i)
    for (const RigidJoint& joint : joints) {
      if (!joint.Holds(reached[i])) continue;
      const QORBaseUnknown_var& other = joint.components[reached[i] == joint.components[0]];
      if (reached.Locate(other)) continue;
      visit(joint, reached[i]);
      reached.Append(other);
    }
}
}  // namespace

bool HasPlace(const QORISpecObject_var& joint) { return bool(ReadRigidJoint(joint).kept); }

void KeepPresentPlace(const QORISpecObject_var& record) {
  RigidJoint joint = ReadRigidJoint(record);
  if (!joint.parts[0] || !joint.parts[1]) return;
  qor::WriteTransformation(joint.kept ? joint.kept : record->AddAttribute(Place, tk_list, tk_double, sp_NEUTRAL),
                           PlaceOf(joint.parts[0]).Inverse() * PlaceOf(joint.parts[1]));
}

QORListValQORBaseUnknown_var ListJoinedTo(const QORBaseUnknown_var& component) {
  QORListValQORBaseUnknown_var reached;
  Follow(ReadRigidJoints(component), component, reached, [](auto&...) {});
  reached.RemovePosition(1);
  return reached;
}

bool AreTogether(const QORIProduct_var& reference) { return std::ranges::all_of(ReadRigidJoints(reference), IsKept); }

void RefuseIfApart(const QORIProduct_var& reference) {
  QORListValQORBaseUnknown_var apart;
  for (const RigidJoint& joint : ReadRigidJoints(reference))
    if (!IsKept(joint) && QORIProduct_var(joint.components[0])->FatherOf() == reference) apart.Append(joint.record);
  if (apart.Size())
    neighbours::Refuse("Others keep the components apart that these joints tie: " + NameJoints(apart) + ".");
}

std::vector<Body> PutTogether(const QORIProduct_var& reference, const QORListValQORBaseUnknown_var& leading) {
  const std::vector<RigidJoint> joints = ReadRigidJoints(reference);
  std::vector<Body> bodies;
  QORListValQORBaseUnknown_var placed;
  auto lead = [&](const QORBaseUnknown_var& component) {
    if (placed.Locate(component)) return;
    bodies.push_back({{component, nullptr}});
    Follow(joints, component, placed, [&](const RigidJoint& next, const QORBaseUnknown_var& from) {
      Lead(next, from);
      bodies.back().push_back({next.components[from == next.components[0]], from});
    });
  };
  for (const RigidJoint& joint : joints)
    for (const QORBaseUnknown_var& component : joint.components)
      if (IsFixedComponent(component)) lead(component);
  for (const QORBaseUnknown_var& component : leading) lead(component);
  for (const RigidJoint& joint : joints)
    for (const QORBaseUnknown_var& component : joint.components) lead(component);
  return bodies;
}

Loose::Loose(const QORIProduct_var& reference) {
  for (const RigidJoint& joint : ReadRigidJoints(reference))
    if (IsKept(joint)) held.Append(joint.record);
  areLoose = true;
}

Loose::~Loose() { areLoose = false; }

void Loose::KeepNewPlaces() const {
  for (const QORISiJoint_var joint : held)
    if (!IsKept(ReadRigidJoint(joint))) KeepPresentPlace(joint);
}

QORUnicodeString Loose::ListBroken() const {
  QORListValQORBaseUnknown_var broken;
  for (const QORISiJoint_var joint : held)
    if (!IsKept(ReadRigidJoint(joint))) broken.Append(joint);
  return NameJoints(broken);
}
}  // namespace kinematics
