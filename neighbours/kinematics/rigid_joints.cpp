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

bool isAdjusting = false;  // one component alone moves: joints tie nothing

// Those of the document that holds the object.
std::vector<Tie> ReadTies(const QORBaseUnknown_var& object) {
  std::vector<Tie> ties;
  QORDocument* document = QORDocument::Of(object);
  QORICompoundContainer_var all = document ? document->GetCompoundContainer() : nullptr;
  QORIContainer_var container = all ? all->GetContainer("Mechanisms") : nullptr;
  if (!container || isAdjusting) return ties;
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

void RefuseIfApart(const QORIProduct_var& reference) {
  QORUnicodeString names;
  for (const Tie& tie : ReadTies(reference)) {
    if (IsKept(tie) || !(QORIProduct_var(tie.components[0])->FatherOf() == reference)) continue;
    QORISpecObject_var mechanism = tie.joint->GetFather()->GetFather();  // the joint stands in a list of it
    names = names + (names.IsEmpty() ? "" : ", ") + qor::AliasOf(tie.joint) + " of " + qor::AliasOf(mechanism);
  }
  if (!names.IsEmpty()) neighbours::Refuse("Others keep the components apart that these joints tie: " + names + ".");
}

void PutTogether(const QORIProduct_var& reference, const QORListValQORBaseUnknown_var& leading, const Adjust& adjust) {
  std::vector<Tie> ties = ReadTies(reference);
  QORListValQORBaseUnknown_var settled;
  bool isAnyAnew = false;
  auto settle = [&](const Tie& next, const QORBaseUnknown_var& from) {
    Lead(next, from);
    const QORBaseUnknown_var& led = next.components[from == next.components[0]];
    if (!adjust || IsFixedComponent(led)) return;
    isAdjusting = true;
    const bool hold = adjust(led, from, true);
    isAdjusting = false;
    if (!hold || IsKept(next)) return;
    KeepPresentPlace(next.joint);
    isAnyAnew = true;
  };
  auto lead = [&](const QORBaseUnknown_var& component) {
    if (!settled.Locate(component)) Follow(ties, component, settled, settle);
  };
  for (const Tie& tie : ties)
    for (const QORBaseUnknown_var& component : tie.components)
      if (IsFixedComponent(component)) lead(component);
  for (const QORBaseUnknown_var& component : leading) lead(component);
  for (const Tie& tie : ties)
    for (const QORBaseUnknown_var& component : tie.components) lead(component);
  for (const Tie& tie : ties)  // that close a ring, as in a frame
    if (isAnyAnew && !IsKept(tie) && adjust(tie.components[0], tie.components[1], false)) KeepPresentPlace(tie.joint);
}
}  // namespace kinematics
