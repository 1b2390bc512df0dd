// Products as what constraints move. A reference is the bloc in which its components are placed; a component is rigid
// there. Deeper products are no blocs of their own: each belongs to the reference that holds it.
#include <algorithm>
#include <optional>
#include <unordered_set>
#include <utility>
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/solving/blocs/QORMfMFBlocPRT.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/records/Session.h"
#include "features/update/Spread.h"
#include "neighbours/assembly/Carried.h"
#include "neighbours/assembly/MovesTold.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/assembly/following.h"
#include "neighbours/assembly/held_places.h"
#include "neighbours/assembly/joined.h"
#include "neighbours/kinematics/rigid_joints.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/QORIMove.h"
#include "products/drawn_on.h"
#include "scripting/ExecutionLog.h"
#include "system/errors.h"

using features::Feature, neighbours::AsmConstraint, neighbours::Carried, neighbours::IsViolated;

class QORAsmBloc : public qor::Answers<QORMfMFBlocPRT, QORIMove> {
  QOR_CLASS(QORAsmBloc, QORMfMFBlocPRT)

  Objects ListBlocs() override { return IsReference() ? QORIAProduct_var(GetImpl())->ListProducts() : Objects(); }

  QORIBloc_var GetFatherBloc() override { return Product()->FatherOf(); }

  // The tree of products tells what lies in what.
  void AddBloc(QORIBloc_var) override {}

  void UnsetFatherBloc() override {}

  QORBlocRigid IsRigid() override { return QORBlocRigid_Rigid; }

  Objects ListExternalCsts(Objects& outsideElements, QORBaseUnknown_var element) override {
    return QORMfMFBloc::ListExternalCsts(outsideElements, element);
  }

  int Solve(QORListValQORICst_var& constraints, QORIDomain_var domain) override {
    std::optional<Carried> carried;
    if (IsReference() && !QORIExtBloc_var(GetImpl())->GetLoaded() && IsAnybodyDrawn()) carried.emplace(Record());
    return QORMfMFBlocPRT::Solve(constraints, domain);
  }

  void Move(const QORMathTransformation& motion) override {
    TracedCall call("Move", GetImpl());
    int status = 0;
    QORIMovable_var(GetImpl())->MoveBy(motion, nullptr, status, 1);
  }

  Objects GetMovable() override { return {GetImpl()}; }

  // Only constraints, rigid joints and what follows others make work for an update. They are asked, as what they hold
  // may have changed.
  int IsUpToDate(QORIDomain_var domain) override {
    if (!IsReference()) return 1;
    const std::uint64_t now = features::Session::Get().changes;
    if (looked == now) return QORSpecObjectExt::IsUpToDate(domain);  // nothing changed since all of them held
    if (!kinematics::AreTogether(GetImpl()) || !ListToFollow().empty()) return 0;
    if (!neighbours::CountConstraints(Record())) return 1;
    if (!QORSpecObjectExt::IsUpToDate(domain)) return 0;
    for (const AsmConstraint& constraint : neighbours::ListChanged(Record(), std::max(solved, looked)))
      if (!QORISpecObject_var(constraint.feature)->IsUpToDate(domain) || IsViolated(constraint.feature)) return 0;
    looked = now;
    return 1;
  }

  // Assemblies inside are put in order first: here each counts as one body. Parts are left alone, for their own update
  // ends with that of their product.
  int Update(QORIDomain_var domain) override {
    TracedCall call("Update", GetImpl());
    if (IsReference()) {
      Objects inside;
      std::unordered_set<const Feature*> known;
      for (Feature* component : products::ComponentsOf(Record()))
        if (Feature& reference = products::ReferenceOf(*component); known.insert(&reference).second)
          inside.Append(&reference);
      for (const QORISpecObject_var reference : inside)
        if (reference) reference->Update(domain);  // none of a component whose file is gone
      neighbours::MovesTold moves(Record());
      neighbours::AdjustJoined(Record(), kinematics::PutTogether(GetImpl()),
                               [&](auto& holding, auto& component) { return SolveAlone(holding, {component}); });
      moves.Tell("Joints hold");
      for (const products::DrawnOn& on : ListToFollow()) {
        const QORBaseUnknown_var moved = on.part;
        qor::ExecutionLog::Silence silence(moved);  // whoever plays the log updates as well
        QORIMovable_var(moved)->PutAt(on.place, nullptr, 0);
      }
      moves.Tell("Components go back to what they are drawn on");
      SolveChanged(domain);
      moves.Tell("Constraints hold");
      kinematics::RefuseIfApart(GetImpl());
    }
    return QORSpecObjectExt::Update(domain);
  }

 private:
  // Mostly nobody is drawn on others. Then only products that changed since have to be asked.
  bool IsAnybodyDrawn() {
    const std::uint64_t now = features::Session::Get().changes;
    const auto changed = features::ListChanged(*Record().container, undrawn);
    const auto isDrawn = [&](Feature* one) {
      return one != &Record() && one->IsAKindOf("ASMPRODUCT") && products::MayBeDrawn(*one);
    };
    const bool isAnybodyDrawn = undrawn && changed ? std::ranges::any_of(*changed, isDrawn)
                                                   : std::ranges::any_of(products::ComponentsOf(Record()), isDrawn);
    undrawn = isAnybodyDrawn ? 0 : now;
    return isAnybodyDrawn;
  }

  std::vector<products::DrawnOn> ListToFollow() {
    return IsAnybodyDrawn() ? neighbours::ListToFollow(Record()) : std::vector<products::DrawnOn>();
  }

  // Each once, in the order in which they are solved.
  static std::vector<AsmConstraint> Read(const Objects& constraints) {
    std::vector<AsmConstraint> read(constraints.begin(), constraints.end());
    std::ranges::sort(read, {}, &AsmConstraint::order);
    const auto repeated = std::ranges::unique(read, {}, &AsmConstraint::order);
    read.erase(repeated.begin(), repeated.end());
    return read;
  }

  // All that did not change since it was solved holds. Mostly it is enough that one component gives way: then what does
  // not tie it need not be loaded.
  void SolveChanged(const QORIDomain_var& domain, int rounds = 3) {
    const std::uint64_t before = std::exchange(solved, 0);  // after a failure nothing is known
    const std::vector<AsmConstraint> changed = neighbours::ListChanged(Record(), before);
    Objects concerned;
    std::optional<Carried> carried;
    if (!changed.empty()) {
      if (IsAnybodyDrawn()) carried.emplace(Record());
      Feature* mover = neighbours::HaveAllChanged(Record(), before) ? nullptr : FindMover(changed);
      Objects tying = mover ? neighbours::ListConstraintsOn(*mover) : Objects();
      for (const AsmConstraint& constraint : changed) tying.Append(constraint.feature);
      for (const AsmConstraint& constraint : Read(tying)) concerned.Append(constraint.feature);
      if (!mover || kinematics::ListJoinedTo(mover).Size() || !SolveAlone(concerned, {mover})) {
        SolveAll(domain);
        concerned = ListCsts();
      }
    }
    const std::uint64_t now = features::Session::Get().changes;
    for (const QORISpecObject_var constraint : concerned) constraint->Update(domain);
    solved = now;
    neighbours::NoteHeldPlaces(Record());
    if (!carried || !rounds || !carried->KeepDrawings()) return;
    carried.reset();
    SolveChanged(domain, rounds - 1);  // constraints may hold others to what went along
  }

  // A part that is drawn on others gets its new size once these lie where they belong. Until then its own constraints
  // may keep them from going there, so they go without it first. False: that changes nothing.
  bool SolveWithoutDrawn(const Objects& components) {
    const std::vector<AsmConstraint> constraints = Read(ListCsts());
    Objects others;
    for (const AsmConstraint& constraint : constraints)
      if (std::ranges::none_of(constraint.elements,
                               [](const Feature* element) { return products::IsDrawn(*element->father); }))
        others.Append(constraint.feature);
    return others.Size() < int(constraints.size()) && std::ranges::any_of(others, IsViolated) &&
           SolveAlone(others, components);
  }

  // People look for a contradiction among constraints, and would not think of joints.
  void SolveAll(const QORIDomain_var& domain) {
    const auto solve = [&] { QORIBloc_var(GetImpl())->Solve(domain); };
    QORError* error = qor::Guard(solve);
    if (!error) return;
    Objects components;
    for (Feature* component : products::ComponentsOf(Record())) components.Append(component);
    if (SolveWithoutDrawn(components)) {
      Flush(error);
      error = qor::Guard(solve);
      if (!error) return;
    }
    if (std::ranges::none_of(components, [](auto& one) { return kinematics::ListJoinedTo(one).Size(); }))
      qor::Raise(error);
    Flush(error);
    const QORUnicodeString joints =
        neighbours::ListJointsInTheWay(Record(), [&] { return SolveAlone(ListCsts(), components); });
    error = qor::Guard(solve);  // leaves on each constraint once more what is wrong
    auto* told = dynamic_cast<QORMfErrUpdate*>(error);
    if (told && !joints.IsEmpty()) told->SetDiagnostic(1, "They would hold without these joints: " + joints + ".");
    if (error) qor::Raise(error);
  }

  // Of those that all violated constraints tie, the component that came last: the solver makes the same choice. Empty
  // when there is none, or when later ones are to follow it.
  Feature* FindMover(std::vector<AsmConstraint> changed) {
    std::erase_if(changed, [](const AsmConstraint& constraint) { return !IsViolated(constraint.feature); });
    Objects around;  // all that tell which of these components came last
    for (const AsmConstraint& violated : changed)
      for (const Feature* element : violated.elements)
        if (element->father) around.Append(neighbours::ListConstraintsOn(*element->father));
    std::unordered_set<const Feature*> known;
    Feature* last = nullptr;
    for (const AsmConstraint& constraint : Read(changed.empty() ? ListCsts() : around))
      for (Feature* element : constraint.elements) {
        Feature* component = element->father;
        const auto holds = [&](const AsmConstraint& violated) { return violated.Holds(component); };
        if (!changed.empty() && std::ranges::none_of(changed, holds)) continue;
        if (!known.insert(component).second || GivesWayLast(component)) continue;
        const bool canGiveWay = changed.empty() || !IsFixedComponent(QORBaseUnknown_var(component));
        if (canGiveWay) last = std::ranges::all_of(changed, holds) ? component : nullptr;
      }
    return last;
  }

  // A part that is drawn on others follows them wherever constraints put it, so whatever is put on it comes to it. One
  // that constraints place on what it is drawn on is no more than any other.
  bool GivesWayLast(const QORBaseUnknown_var& bloc) override { return Carried::StandsOnOthers(bloc); }

  bool IsLaidAside(const QORBaseUnknown_var& bloc, double* wayBack) override {
    Feature* component = products::RecordOf(bloc);
    const std::optional<QORMathTransformation> back = component ? neighbours::FindWayBack(*component) : std::nullopt;
    if (back) back->GetCoef(wayBack, 12);
    return back.has_value();
  }

  QORIProduct_var Product() const { return GetImpl(); }

  bool IsReference() const { return Product()->ReferenceOf() == GetImpl(); }

  // Until which change of the session all constraints were solved, and until which they were seen to hold.
  std::uint64_t solved = 0, looked = 0;
  std::uint64_t undrawn = 0;  // until which nobody was drawn on others; 0 when somebody was
};
QOR_REGISTER(QORAsmBloc, DataExtension, "QORAssembly", "ASMPRODUCT")
QOR_ANSWERS(QORAsmBloc, QORIBloc)
QOR_ANSWERS(QORAsmBloc, QORIDump)
QOR_ANSWERS(QORAsmBloc, QORIMove)
QOR_ANSWERS(QORAsmBloc, QORISpecObject)
