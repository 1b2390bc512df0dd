#include "neighbours/kinematics/rigid_joints.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "features/QORIAlias.h"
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

// A joint ties two parts, however deep they lie in the components that it moves.
struct Tie {
  QORISpecObject_var joint;
  QORISpecAttribute_var kept;
  QORBaseUnknown_var parts[2], components[2];

  bool Holds(const QORBaseUnknown_var& component) const {
    return component == components[0] || component == components[1];
  }
};

Tie ReadTie(const QORISiJoint_var& joint) {
  QORISpecObject_var record = joint;
  QORISpecAttribute_var former = record->GetAttribute(FormerPlace);
  Tie tie{record, former ? former : record->GetAttribute(Place), {joint->GetPart1(), joint->GetPart2()}, {}};
  for (int end : {0, 1}) {
    if (QORIProduct_var part = tie.parts[end]) tie.components[end] = QORAsmGetBlocOfProd(FindChildOfRoot(part));
    if (former) tie.parts[end] = tie.components[end];
  }
  return tie;
}

bool areLoose = false;  // joints tie nothing now

// Those of the document that holds the object.
std::vector<Tie> ReadTies(const QORBaseUnknown_var& object) {
  std::vector<Tie> ties;
  QORDocument* document = QORDocument::Of(object);
  QORICompoundContainer_var all = document ? document->GetCompoundContainer() : nullptr;
  QORIContainer_var container = all ? all->GetContainer("Mechanisms") : nullptr;
  if (!container || areLoose) return ties;
  for (const QORISiMechanism_var mechanism : container->ListMembers(QORISiMechanism::ClassName()))
    for (const QORISiJoint_var& joint : mechanism->GetJointList()) {
      if (joint->GetType() != QORSiKiRigid) continue;
      Tie tie = ReadTie(joint);
      if (tie.components[0] && tie.components[1] && !(tie.components[0] == tie.components[1])) ties.push_back(tie);
    }
  return ties;
}

QORMathTransformation PlaceOf(const QORBaseUnknown_var& part) { return QORIMovable_var(part)->WorldPlace(); }

bool LiesAt(const QORBaseUnknown_var& part, const QORMathTransformation& place) {
  constexpr double still = 1e-9;
  double wanted[12], now[12];
  place.GetCoef(wanted, 12);
  PlaceOf(part).GetCoef(now, 12);
  return std::ranges::equal(wanted, now, [](double a, double b) { return std::abs(a - b) <= still; });
}

bool IsKept(const Tie& tie) {
  return !tie.kept || LiesAt(tie.parts[1], PlaceOf(tie.parts[0]) * qor::ReadTransformation(tie.kept)) ||
         std::ranges::all_of(tie.components, IsFixedComponent);  // nobody can move these
}

// Leads the other component of the tie to where the joint keeps its part, unless that component is fixed as well.
void Lead(const Tie& tie, const QORBaseUnknown_var& from) {
  bool fromFirst = from == tie.components[0];
  const QORBaseUnknown_var &led = tie.components[fromFirst], &part = tie.parts[fromFirst];
  if (!tie.kept || IsFixedComponent(led)) return;
  QORMathTransformation second = qor::ReadTransformation(tie.kept);
  QORMathTransformation place = PlaceOf(tie.parts[!fromFirst]) * (fromFirst ? second : second.Inverse());
  int status = 0;
  if (!LiesAt(part, place)) QORIMovable_var(led)->MoveBy(place * PlaceOf(part).Inverse(), nullptr, status, 1);
}

// Visits each component that the ties reach from this one, with the tie and the component that lead there.
template <class Visit>
void Follow(const std::vector<Tie>& ties, const QORBaseUnknown_var& start, QORListValQORBaseUnknown_var& reached,
            Visit&& visit) {
  reached.Append(start);
  for (int i = reached.Size(); i <= reached.Size(); ++i)
    for (const Tie& tie : ties) {
      if (!tie.Holds(reached[i])) continue;
      const QORBaseUnknown_var& other = tie.components[reached[i] == tie.components[0]];
      if (reached.Locate(other)) continue;
      visit(tie, reached[i]);
      reached.Append(other);
    }
}
}  // namespace

bool HasPlace(const QORISpecObject_var& joint) { return bool(ReadTie(joint).kept); }

void KeepPresentPlace(const QORISpecObject_var& joint) {
  Tie tie = ReadTie(joint);
  if (!tie.parts[0] || !tie.parts[1]) return;
  qor::WriteTransformation(tie.kept ? tie.kept : joint->AddAttribute(Place, tk_list, tk_double, sp_NEUTRAL),
                           PlaceOf(tie.parts[0]).Inverse() * PlaceOf(tie.parts[1]));
}

QORListValQORBaseUnknown_var ListTiedTo(const QORBaseUnknown_var& component) {
  QORListValQORBaseUnknown_var reached;
  Follow(ReadTies(component), component, reached, [](auto&...) {});
  reached.RemovePosition(1);
  return reached;
}

bool AreTogether(const QORIProduct_var& reference) { return std::ranges::all_of(ReadTies(reference), IsKept); }

static QORUnicodeString ListNames(const std::vector<Tie>& ties) {
  QORUnicodeString names;
  for (const Tie& tie : ties) {
    const QORISpecObject_var mechanism = tie.joint->GetFather()->GetFather();  // the joint stands in a list of it
    names = names + (names.IsEmpty() ? "" : ", ") + qor::AliasOf(tie.joint) + " of " + qor::AliasOf(mechanism);
  }
  return names;
}

void RefuseIfApart(const QORIProduct_var& reference) {
  std::vector<Tie> apart = ReadTies(reference);
  std::erase_if(apart, [&](const Tie& tie) {
    return IsKept(tie) || !(QORIProduct_var(tie.components[0])->FatherOf() == reference);
  });
  if (!apart.empty())
    neighbours::Refuse("Others keep the components apart that these joints tie: " + ListNames(apart) + ".");
}

std::vector<Body> PutTogether(const QORIProduct_var& reference, const QORListValQORBaseUnknown_var& leading) {
  const std::vector<Tie> ties = ReadTies(reference);
  std::vector<Body> bodies;
  QORListValQORBaseUnknown_var settled;
  auto lead = [&](const QORBaseUnknown_var& component) {
    if (settled.Locate(component)) return;
    bodies.push_back({{component, nullptr}});
    Follow(ties, component, settled, [&](const Tie& next, const QORBaseUnknown_var& from) {
      Lead(next, from);
      bodies.back().push_back({next.components[from == next.components[0]], from});
    });
  };
  for (const Tie& tie : ties)
    for (const QORBaseUnknown_var& component : tie.components)
      if (IsFixedComponent(component)) lead(component);
  for (const QORBaseUnknown_var& component : leading) lead(component);
  for (const Tie& tie : ties)
    for (const QORBaseUnknown_var& component : tie.components) lead(component);
  return bodies;
}

Loose::Loose(const QORIProduct_var& reference) {
  for (const Tie& tie : ReadTies(reference))
    if (IsKept(tie)) held.Append(tie.joint);
  areLoose = true;
}

Loose::~Loose() { areLoose = false; }

void Loose::KeepNewPlaces() const {
  for (const QORISiJoint_var joint : held)
    if (!IsKept(ReadTie(joint))) KeepPresentPlace(joint);
}

QORUnicodeString Loose::ListBroken() const {
  std::vector<Tie> broken;
  for (const QORISiJoint_var joint : held)
    if (Tie tie = ReadTie(joint); !IsKept(tie)) broken.push_back(tie);
  return ListNames(broken);
}
}  // namespace kinematics
