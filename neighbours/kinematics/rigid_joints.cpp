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
#include "neighbours/kinematics/mechanisms.h"
#include "products/QORIMovable.h"

namespace kinematics {
namespace {
constexpr const char* Place = "_place";  // the second component as the first one sees it

struct Tie {
  QORISpecObject_var joint;
  QORBaseUnknown_var components[2];

  bool Holds(const QORBaseUnknown_var& component) const {
    return component == components[0] || component == components[1];
  }
};

QORBaseUnknown_var ComponentOf(const QORISiLink_var& part) {
  QORIProduct_var product = part;
  return product ? QORBaseUnknown_var(QORAsmGetBlocOfProd(FindChildOfRoot(product))) : nullptr;
}

Tie ReadTie(const QORISiJoint_var& joint) {
  return {joint, {ComponentOf(joint->GetPart1()), ComponentOf(joint->GetPart2())}};
}

// Those of the document that holds the object.
std::vector<Tie> ReadTies(const QORBaseUnknown_var& object) {
  std::vector<Tie> ties;
  QORDocument* document = QORDocument::Of(object);
  QORICompoundContainer_var all = document ? document->GetCompoundContainer() : nullptr;
  QORIContainer_var container = all ? all->GetContainer("Mechanisms") : nullptr;
  if (!container) return ties;
  for (const QORISiMechanism_var mechanism : container->ListMembers(QORISiMechanism::ClassName()))
    for (const QORISiJoint_var& joint : mechanism->GetJointList()) {
      if (joint->GetType() != QORSiKiRigid) continue;
      Tie tie = ReadTie(joint);
      if (tie.components[0] && tie.components[1] && !(tie.components[0] == tie.components[1])) ties.push_back(tie);
    }
  return ties;
}

QORMathTransformation PlaceOf(const QORBaseUnknown_var& component) { return QORIMovable_var(component)->WorldPlace(); }

bool LiesAt(const QORBaseUnknown_var& component, const QORMathTransformation& place) {
  constexpr double still = 1e-9;
  double wanted[12], now[12];
  place.GetCoef(wanted, 12);
  PlaceOf(component).GetCoef(now, 12);
  return std::ranges::equal(wanted, now, [](double a, double b) { return std::abs(a - b) <= still; });
}

// Leads the other component of the tie to where the joint keeps it, unless that one is fixed as well.
void Lead(const Tie& tie, const QORBaseUnknown_var& from) {
  bool fromFirst = from == tie.components[0];
  QORISpecAttribute_var kept = tie.joint->GetAttribute(Place);
  if (!kept || IsFixedComponent(tie.components[fromFirst])) return;
  QORMathTransformation second = qor::ReadTransformation(kept);
  QORMathTransformation place = PlaceOf(from) * (fromFirst ? second : second.Inverse());
  const QORBaseUnknown_var& led = tie.components[fromFirst];
  if (!LiesAt(led, place)) QORIMovable_var(led)->PutAt(place, nullptr, 1);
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
  if (!tie.components[0] || !tie.components[1]) return;
  qor::WriteTransformation(joint->AddAttribute(Place, tk_list, tk_double, sp_NEUTRAL),
                           PlaceOf(tie.components[0]).Inverse() * PlaceOf(tie.components[1]));
}

QORListValQORBaseUnknown_var ListTiedTo(const QORBaseUnknown_var& component) {
  QORListValQORBaseUnknown_var reached;
  Follow(ReadTies(component), component, reached, [](auto&...) {});
  reached.RemovePosition(1);
  return reached;
}

bool AreTogether(const QORIProduct_var& reference) {
  return std::ranges::all_of(ReadTies(reference), [](const Tie& tie) {
    auto& [first, second] = tie.components;
    QORISpecAttribute_var kept = tie.joint->GetAttribute(Place);
    return !kept || LiesAt(second, PlaceOf(first) * qor::ReadTransformation(kept)) ||
           (IsFixedComponent(first) && IsFixedComponent(second));  // nobody can move these
  });
}

void PutTogether(const QORIProduct_var& reference, const QORListValQORBaseUnknown_var& leading) {
  std::vector<Tie> ties = ReadTies(reference);
  QORListValQORBaseUnknown_var settled;
  auto lead = [&](const QORBaseUnknown_var& component) {
    if (!settled.Locate(component))
      Follow(ties, component, settled, [](const Tie& next, const QORBaseUnknown_var& from) { Lead(next, from); });
  };
  for (const Tie& tie : ties)
    for (const QORBaseUnknown_var& component : tie.components)
      if (IsFixedComponent(component)) lead(component);
  for (const QORBaseUnknown_var& component : leading) lead(component);
  for (const Tie& tie : ties)
    for (const QORBaseUnknown_var& component : tie.components) lead(component);
}
}  // namespace kinematics
