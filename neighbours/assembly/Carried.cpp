#include "neighbours/assembly/Carried.h"

#include <algorithm>

#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/kinematics/rigid_joints.h"
#include "products/QORIMovable.h"

namespace neighbours {
using products::Feature;

Carried::All& Carried::Current() {
  static All current;
  return current;
}

Carried::Carried(Feature& reference) {
  const Standing standing(reference);
  const QORIBloc_var assembly = QORBaseUnknown_var(&reference);
  for (Feature* component : products::ComponentsOf(reference)) {
    if (const products::DrawnOn* on = standing.FindOnlySource(component))
      drawn.push_back({component, on->source, on->place});
    const std::vector<Feature*> found = standing.ListCarriers(component);
    if (found.empty()) continue;
    QORListValQORBaseUnknown_var body;
    for (Feature* carrier : found)
      if (carrier) body.Append(carrier);  // what lies outside cannot go along
    auto movesThem = [&](const QORBaseUnknown_var& constraint) {
      return IsViolated(constraint) && !AsmConstraint(constraint).Holds(component);
    };
    if (body.Size() > 1 && std::ranges::any_of(assembly->ListCsts(), movesThem)) body.RemoveAll();
    all.emplace_back(component, body);
  }
  if (!drawn.empty())
    for (Feature* component : products::ComponentsOf(reference)) before[component] = products::OwnPlace(*component);
  std::swap(all, Current());
}

Carried::~Carried() { std::swap(all, Current()); }

bool Carried::StandsOnOthers(const QORBaseUnknown_var& component) {
  return std::ranges::any_of(Current(), [&](const auto& one) { return one.first == component; });
}

static void AddJoined(QORListValQORBaseUnknown_var& body, const QORListValQORBaseUnknown_var& components) {
  for (const QORBaseUnknown_var& one : components) {
    if (body.Locate(one)) continue;
    body.Append(one);
    body.Append(kinematics::ListJoinedTo(one));
  }
}

bool Carried::KeepDrawings() const {
  bool any = false;
  for (bool goesOn = true; std::exchange(goesOn, false);)
    for (const auto& [component, source, place] : drawn) {
      const QORMathTransformation &from = before.at(source), to = products::OwnPlace(*source);
      if (!products::GoesBack({.component = *component, .from = from, .to = to, .hasLeft = false, .isHeld = true}))
        continue;
      const QORMathTransformation asDrawn = to * from.Inverse() * place, now = products::OwnPlace(*component);
      if (!products::IsTurned(now, asDrawn)) continue;
      QORListValQORBaseUnknown_var body;
      AddJoined(body, {component});
      auto stays = [&](const QORBaseUnknown_var& one) {
        Feature* record = products::RecordOf(one);
        return !products::IsSamePlace(before.at(record), products::OwnPlace(*record)) || IsFixedComponent(one);
      };
      if (std::ranges::any_of(body, stays)) continue;
      for (const QORBaseUnknown_var& one : body)
        QORIMovable_var(one)->PutAt(asDrawn * now.Inverse() * products::OwnPlace(*products::RecordOf(one)), nullptr, 0);
      goesOn = any = true;
    }
  return any;
}

void Carried::AddTo(QORListValQORBaseUnknown_var& body) {
  for (int size = 0; size != body.Size();) {
    size = body.Size();
    for (const auto& [component, carriers] : Current()) {
      auto isIn = [&](const QORBaseUnknown_var& one) { return body.Locate(one) > 0; };
      if (isIn(component))
        AddJoined(body, carriers);
      else if (BlocSolve::dragRoot && carriers.Size() && std::ranges::all_of(carriers, isIn))
        AddJoined(body, {component});
    }
  }
}
}  // namespace neighbours
