// Products as what constraints move. A reference is the bloc in which its components are placed; a component is rigid
// there. Deeper products are no blocs of their own: each belongs to the reference that holds it.
#include <algorithm>
#include <map>
#include <optional>
#include <unordered_set>
#include <utility>
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/constraints/feature/QORMfCstPRT.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/errors/QORMfUpdateError.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/solving/blocs/QORMfMFBlocPRT.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/ordering/QORMfMFBlocExt.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORIFollower.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/records/Session.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "features/records/copy.h"
#include "features/stored_values.h"
#include "neighbours/assembly/QORAsmCstCxtMenu.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/assembly/joined.h"
#include "neighbours/assembly/left_behind.h"
#include "neighbours/kinematics/QORISiJoint.h"
#include "neighbours/kinematics/rigid_joints.h"
#include "panels/main_window.h"
#include "products/QORIAProduct.h"
#include "products/QORIConnector.h"
#include "products/QORIMovable.h"
#include "products/QORIMove.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIProduct.h"
#include "products/drawn_on.h"
#include "products/services.h"
#include "scripting/ExecutionLog.h"
#include "system/at_load.h"
#include "system/catalogs.h"

using features::Feature, neighbours::AsmTie, neighbours::IsViolated;

namespace {
// On each component: where it was when all constraints held last. People may lay it aside today and update tomorrow.
constexpr char HeldPlace[] = "HeldPlace";

bool Turns(const QORMathTransformation& motion) {
  return !products::IsSamePlace(QORMathTransformation(motion.GetMatrix(), {}), {});
}

// Who stands on others, while constraints are solved: one body with these. Components that constraints have yet to move
// against each other are no body.
class Carried {
 public:
  Carried(Feature& reference, const QORListValQORBaseUnknown_var& constraints) {
    const neighbours::Standing standing(reference);
    for (Feature* component : products::ComponentsOf(reference)) {
      if (const products::DrawnOn* on = standing.FindOnlySource(component))
        drawn.push_back({component, on->source, on->place});
      const std::vector<Feature*> found = standing.ListCarriers(component);
      if (found.empty()) continue;
      QORListValQORBaseUnknown_var body;
      for (Feature* carrier : found)
        if (carrier) body.Append(carrier);  // what lies outside cannot go along
      auto movesThem = [&](const QORBaseUnknown_var& constraint) {
        return IsViolated(constraint) && !AsmTie(constraint).Holds(component);
      };
      if (body.Size() > 1 && std::ranges::any_of(constraints, movesThem)) body.RemoveAll();
      all.emplace_back(component, body);
    }
    std::swap(all, Current());
  }

  Carried(const Carried&) = delete;

  ~Carried() { std::swap(all, Current()); }

  static bool StandsOnOthers(const QORBaseUnknown_var& component) {
    return std::ranges::any_of(Current(), [&](const auto& one) { return one.first == component; });
  }

  // Who stands on one that constraints turned goes where it stands to that as it was drawn: else its drawing would
  // turn, wherever else it is used. Where others only shift, the drawing follows them. True: somebody went.
  bool KeepDrawings(const std::map<Feature*, QORMathTransformation>& before) const {
    bool any = false;
    const auto motionOf = [&](const QORBaseUnknown_var& one) {
      Feature* record = products::RecordOf(one);
      return products::OwnPlace(*record) * before.at(record).Inverse();
    };
    for (bool goesOn = true; std::exchange(goesOn, false);)
      for (const auto& [component, source, place] : drawn) {
        const QORMathTransformation motion = motionOf(source);
        if (!Turns(motion)) continue;
        const QORMathTransformation way = motion * place * products::OwnPlace(*component).Inverse();
        if (!Turns(way)) continue;
        QORListValQORBaseUnknown_var body;
        AddTied(body, {component});
        auto stays = [&](const QORBaseUnknown_var& one) {
          return !products::IsSamePlace(motionOf(one), {}) || IsFixedComponent(one);
        };
        if (std::ranges::any_of(body, stays)) continue;
        for (const QORBaseUnknown_var& one : body)
          QORIMovable_var(one)->PutAt(way * products::OwnPlace(*products::RecordOf(one)), nullptr, 0);
        goesOn = any = true;
      }
    return any;
  }

  // Whoever is dragged also takes along what is drawn on nothing else.
  static void AddTo(QORListValQORBaseUnknown_var& body) {
    for (int size = 0; size != body.Size();) {
      size = body.Size();
      for (const auto& [component, carriers] : Current()) {
        auto isIn = [&](const QORBaseUnknown_var& one) { return body.Locate(one) > 0; };
        if (isIn(component))
          AddTied(body, carriers);
        else if (BlocSolve::dragRoot && carriers.Size() && std::ranges::all_of(carriers, isIn))
          AddTied(body, {component});
      }
    }
  }

 private:
  using All = std::vector<std::pair<QORBaseUnknown_var, QORListValQORBaseUnknown_var>>;

  static All& Current() {
    static All current;
    return current;
  }

  static void AddTied(QORListValQORBaseUnknown_var& body, const QORListValQORBaseUnknown_var& components) {
    for (const QORBaseUnknown_var& one : components) {
      if (body.Locate(one)) continue;
      body.Append(one);
      body.Append(kinematics::ListTiedTo(one));
    }
  }

  struct Drawn {
    Feature *component, *source;
    QORMathTransformation place;  // as it was drawn on the source, where that stood before
  };

  All all;
  std::vector<Drawn> drawn;
};

Feature* ComponentIn(const Feature& reference, Feature& product) {
  Feature* step = &product;
  while (step->father != &reference) step = products::FatherOf(*step);
  return step;
}

bool IsTurned(Feature* component, const products::DrawnOn& on) {
  return Turns(on.place * products::OwnPlace(*component).Inverse());
}

std::uint64_t LastMove(const Feature& component) {
  for (const features::Slot& slot : component.slots)
    if (slot.name == products::Attribute().place) return slot.changed;
  return 0;
}

// Somebody moved one of several copies, and not what it is drawn on.
bool IsMovedAway(Feature* component, const products::DrawnOn& on) {
  if (!on.source || products::IsSamePlace(on.place, products::OwnPlace(*component)) ||
      LastMove(*component) < LastMove(*on.source))
    return false;
  return std::ranges::any_of(products::ComponentsOf(*component->father), [&](Feature* other) {
    return other != component && &products::ReferenceOf(*other) == &products::ReferenceOf(*component);
  });
}

// Constraints join a part to the one that it is drawn on, and somebody turned it against that as far as they leave it
// free. It goes back, for its drawing must not turn in it, nor shift where others show it, too.
std::vector<products::DrawnOn> ListTakenAway(Feature& reference) {
  std::vector<products::DrawnOn> away;
  const std::vector<Feature*> components = products::ComponentsOf(reference);
  const auto mayBeAway = [](Feature* component) {
    return products::IsDrawnHere(*component) && std::ranges::any_of(products::ListDrawnOn(*component), [&](auto& on) {
             return IsTurned(component, on) || IsMovedAway(component, on);
           });
  };
  if (std::ranges::none_of(components, mayBeAway)) return away;  // mostly, and what all stand on takes long to find
  const neighbours::Standing standing(reference);
  for (Feature* component : components) {
    const products::DrawnOn* on = standing.FindAgreeing(component);
    if (!on || IsFixedComponent(QORBaseUnknown_var(component)) || kinematics::ListTiedTo(component).Size()) continue;
    const bool areJoined = standing.AreJoined(component, on->source);
    if (areJoined ? IsTurned(component, *on) : IsMovedAway(component, *on))
      away.push_back(*on);
  }
  return away;
}

// What stands on others that moved in this copy of their assembly, and can go where these lie as drawn: nothing else
// holds it. What others only shape stays. Parts that were drawn here as well stay: each of the two assemblies would
// move them on for the other.
std::vector<products::DrawnOn> ListToFollow(Feature& reference) {
  std::map<Feature*, std::vector<products::DrawnOn>> drawn;
  for (const auto& one : products::ListDrawnElsewhere(reference))
    if (one.part->father == &reference && !products::IsDrawnHere(*one.part)) drawn[one.part].push_back(one);
  for (Feature* component : products::ComponentsOf(reference))
    if (!products::IsDrawnHere(*component))
      for (const products::DrawnOn& on : products::ListCopiedOn(*component))
        drawn[component].push_back(on);
  std::vector<products::DrawnOn> following = ListTakenAway(reference);
  if (drawn.empty()) return following;
  const std::vector<AsmTie> ties = neighbours::ListInForce(reference);
  for (auto& [part, all] : drawn) {
    const std::set<const Feature*> ground = neighbours::ListGround(*part);
    std::erase_if(all, [&](const auto& one) {
      return !ground.contains(one.connector) || AreTied(one.part, ComponentIn(reference, *one.source), ties);
    });
    if (all.empty()) continue;
    const QORMathTransformation& place = all.front().place;
    if (products::IsSamePlace(place, products::OwnPlace(*part)) ||
        !std::ranges::all_of(all, [&](const auto& one) { return products::IsSamePlace(one.place, place); }) ||
        IsFixedComponent(QORBaseUnknown_var(part)) || kinematics::ListTiedTo(part).Size())
      continue;
    following.push_back(all.front());
  }
  return following;
}
}  // namespace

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
    if (IsReference() && !QORIExtBloc_var(GetImpl())->GetLoaded()) carried.emplace(Record(), ListCsts());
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
    if (!kinematics::AreTogether(GetImpl()) || !ListToFollow(Record()).empty()) return 0;
    const Objects constraints = ListCsts();
    if (!constraints.Size()) return 1;
    if (!QORSpecObjectExt::IsUpToDate(domain)) return 0;
    for (const QORBaseUnknown_var& constraint : constraints)
      if (AsmTie(constraint).changed > std::max(solved, looked) &&
          (!QORISpecObject_var(constraint)->IsUpToDate(domain) || IsViolated(constraint)))
        return 0;
    looked = now;
    NoteHeld();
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
      neighbours::AdjustJoined(Record(), kinematics::PutTogether(GetImpl()),
                               [&](auto& holding, auto& component) { return SolveAlone(holding, {component}); });
      for (const products::DrawnOn& on : ListToFollow(Record())) {
        const QORBaseUnknown_var moved = on.part;
        qor::ExecutionLog::Silence silence(moved);  // whoever plays the journal updates as well
        QORIMovable_var(moved)->PutAt(on.place, nullptr, 0);
      }
      SolveChanged(domain);
      kinematics::RefuseIfApart(GetImpl());
    }
    return QORSpecObjectExt::Update(domain);
  }

 private:
  std::vector<AsmTie> ListTies() {
    const Objects constraints = ListCsts();
    return std::vector<AsmTie>(constraints.begin(), constraints.end());
  }

  // All that did not change since it was solved holds. Mostly it is enough that one component gives way: then what does
  // not tie it need not be loaded.
  void SolveChanged(const QORIDomain_var& domain, int rounds = 3) {
    const std::uint64_t before = std::exchange(solved, 0);  // after a failure nothing is known
    const std::vector<AsmTie> ties = ListTies();
    std::vector<const AsmTie*> changed;
    for (const AsmTie& tie : ties)
      if (tie.changed > before) changed.push_back(&tie);
    Objects concerned;
    std::optional<Carried> carried;
    std::map<Feature*, QORMathTransformation> places;
    if (!changed.empty()) {
      carried.emplace(Record(), ListCsts());
      for (Feature* component : products::ComponentsOf(Record())) places[component] = products::OwnPlace(*component);
      Feature* mover = changed.size() < ties.size() ? FindMover(ties, changed) : nullptr;
      for (const AsmTie& tie : ties)
        if (tie.changed > before || tie.Holds(mover)) concerned.Append(tie.constraint);
      if (!mover || kinematics::ListTiedTo(mover).Size() || !SolveAlone(concerned, {mover})) {
        SolveAll(domain);
        concerned = ListCsts();
      }
    }
    const std::uint64_t now = features::Session::Get().changes;
    for (const QORISpecObject_var constraint : concerned) constraint->Update(domain);
    solved = now;
    NoteHeld();
    if (!carried || !rounds || !carried->KeepDrawings(places)) return;
    carried.reset();
    SolveChanged(domain, rounds - 1);  // constraints may hold others to what went along
  }

  // A part that is drawn on others gets its new size once these lie where they belong. Until then its own constraints
  // may keep them from going there, so they go without it first. False: that changes nothing.
  bool SolveWithoutDrawn(const Objects& components) {
    const std::vector<AsmTie> ties = ListTies();
    Objects others;
    for (const AsmTie& tie : ties)
      if (std::ranges::none_of(tie.elements,
                               [](const Feature* element) { return products::IsDrawn(*element->father); }))
        others.Append(tie.constraint);
    return others.Size() < int(ties.size()) && std::ranges::any_of(others, IsViolated) &&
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
    if (std::ranges::none_of(components, [](auto& one) { return kinematics::ListTiedTo(one).Size(); }))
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
  Feature* FindMover(const std::vector<AsmTie>& ties, std::vector<const AsmTie*> changed) {
    std::erase_if(changed, [](const AsmTie* tie) { return !IsViolated(tie->constraint); });
    std::unordered_set<const Feature*> known;
    Feature* last = nullptr;
    for (const AsmTie& tie : ties)
      for (Feature* element : tie.elements) {
        Feature* component = element->father;
        const auto holds = [&](const AsmTie* violated) { return violated->Holds(component); };
        if (!known.insert(component).second || GivesWayLast(component)) continue;
        const bool canGiveWay = std::ranges::any_of(changed, holds) && !IsFixedComponent(QORBaseUnknown_var(component));
        if (canGiveWay || changed.empty()) last = std::ranges::all_of(changed, holds) ? component : nullptr;
      }
    return last;
  }

  // A part that is drawn on others follows them wherever constraints put it, so whatever is put on it comes to it. One
  // that constraints place on what it is drawn on is no more than any other.
  bool GivesWayLast(const QORBaseUnknown_var& bloc) override { return Carried::StandsOnOthers(bloc); }

  // Not a step of its own, and nothing to save a document for. Failures leave it as it is.
  void NoteHeld() {
    static const features::Name held = features::NameOf(HeldPlace);
    features::Session::Quiet quiet;
    for (Feature* component : products::ComponentsOf(Record())) {
      if (!component->Declared(held)) component->Declare({held, tk_list, tk_double, sp_NEUTRAL, {}});
      features::Doubles numbers(12);
      products::OwnPlace(*component).GetCoef(numbers.data(), 12);
      component->Write(held, std::move(numbers));
    }
  }

  bool IsLaidAside(const QORBaseUnknown_var& bloc, double* wayBack) override {
    Feature* component = products::RecordOf(bloc);
    if (!component) return false;
    const QORMathTransformation now = products::OwnPlace(*component);
    const QORISpecAttribute_var place = QORISpecObject_var(component)->GetAttribute(HeldPlace);
    const QORMathTransformation before = place ? qor::ReadTransformation(place) : now;
    if (place && products::IsSamePlace(before, now)) return false;
    const QORMathTransformation back = before * now.Inverse();
    const bool isMotion = products::IsPlace(back) && PrdIsRigid(back);  // a file may hold anything
    (isMotion ? back : QORMathTransformation()).GetCoef(wayBack, 12);
    return true;
  }

  QORIProduct_var Product() const { return GetImpl(); }

  bool IsReference() const { return Product()->ReferenceOf() == GetImpl(); }

  // Until which change of the session all constraints were solved, and until which they were seen to hold.
  std::uint64_t solved = 0, looked = 0;
};
QOR_REGISTER(QORAsmBloc, DataExtension, "QORAssembly", "ASMPRODUCT")
QOR_ANSWERS(QORAsmBloc, QORIBloc)
QOR_ANSWERS(QORAsmBloc, QORIDump)
QOR_ANSWERS(QORAsmBloc, QORIMove)
QOR_ANSWERS(QORAsmBloc, QORISpecObject)

// What one action took along, and whom it leaves incomplete, is told together once that is over. After a failure all is
// there again.
namespace {
struct Losses {
  struct Lost {
    QORISpecObject_var constraint;
    QORUnicodeString name;
    bool isAlong;  // with its component
    QORListValQORBaseUnknown_var joints;
  };

  static void Note(const QORISpecObject_var& constraint, bool isAlong) {
    static std::vector<Lost> all;
    auto known = std::ranges::find(all, constraint, &Lost::constraint);
    if (known != all.end()) return;
    if (all.empty()) qor::Turn::Get().AtEnd([] { Tell(std::exchange(all, {})); });
    Lost lost{constraint, qor::AliasOf(constraint), isAlong, {}};
    for (const auto& link : qor::LinksTo(constraint, QORISiJoint::ClassName(), "_constraints"))
      lost.joints.Append(link->GetOwner());
    all.push_back(lost);
  }

 private:
  static void Tell(const std::vector<Lost>& all) {
    QORListValQORBaseUnknown_var joints;
    QORUnicodeString along, incomplete, text;
    auto add = [](QORUnicodeString& names, const QORUnicodeString& name) {
      names = names + (names.IsEmpty() ? "" : ", ") + name;
    };
    for (const Lost& lost : all) {
      if (LifeCycleObject_var(lost.constraint)) continue;
      if (lost.isAlong) add(along, lost.name);
      for (const auto& joint : lost.joints)
        if (!joint->IsNull()) joints.AppendOnce(joint);
    }
    for (const QORISpecObject_var joint : joints)  // in the list of its mechanism
      add(incomplete, qor::AliasOf(joint) + " of " + qor::AliasOf(joint->GetFather()->GetFather()));
    for (auto [key, names] : {std::pair("Gone", along), std::pair("Incomplete", incomplete)})
      if (!names.IsEmpty())
        text = text + (text.IsEmpty() ? "" : ". ") + QORMsgCatalog::BuildMessage("PRDWorkshop", key, &names, 1);
    if (!text.IsEmpty()) qor::TellUser(text);
  }
};
}  // namespace

// Constraints of products are those of parts, with connectors as their elements. A joint that loses one is incomplete.
class QORAsmCst : public QORMfCstPRT {
  QOR_CLASS(QORAsmCst, QORMfCstPRT)

  ~QORAsmCst() override { std::erase(Broken(), this); }

  void remove(int closing) override {
    const bool hasFailed = !closing && QORIUpdateError_var(GetImpl())->TestExistingUpdateError();
    const QORIBloc_var assembly = GetFather();
    if (!closing) Losses::Note(GetImpl(), false);
    QORMfCstPRT::remove(closing);
    if (hasFailed) qor::Turn::Get().Soon([assembly] { EndFailure(assembly); });
  }

  void Restore() override {
    QORMfCstPRT::Restore();
    KeptErrors::Restore(GetImpl());
  }

  void SetCstAttrValue(const QORUnicodeString& name, const QORUnicodeString& value, int notify) override {
    if (name == QORCstAttr_Orientation) ForgetGuess(GetImpl());
    QORMfCstPRT::SetCstAttrValue(name, value, notify);
  }

  // Who deletes the constraint that contradicted others leaves nothing to update.
  static void EndFailure(const QORIBloc_var& assembly) {
    if (!assembly || assembly->IsNull() || std::ranges::any_of(assembly->ListCsts(), IsViolated)) return;
    qor::Guarded([&] { QORISpecObject_var(assembly)->Update(nullptr); });
  }

  QORCstStatus ReadStatus() const override {
    QORCstStatus status = QORMfCstPRT::ReadStatus();
    const bool isBroken = status == CstStatus_False_Broken;
    if (isBroken == (std::ranges::count(Broken(), this) > 0)) return status;
    isNews = isBroken;
    isBroken ? Broken().push_back(this) : (void)std::erase(Broken(), this);
    if (QORIRedrawEvent_var trees = GetImpl()) trees->Redraw();  // what it holds may lie in another document
    return status;
  }

  static std::vector<const QORAsmCst*>& Broken() {  // when their status was read last
    static auto* broken = new std::vector<const QORAsmCst*>;
    return *broken;
  }

  friend QORUnicodeString TakeNewlyBroken(const QORIProduct_var& product);
  mutable bool isNews = false;  // people have not heard of it yet
};
QOR_REGISTER(QORAsmCst, DataExtension, "QORAssembly", "ConstraintASM")
QOR_ANSWERS(QORAsmCst, QORISpecObject)
QOR_ANSWERS(QORAsmCst, LifeCycleObject)
QOR_ANSWERS(QORAsmCst, QORICst)
QOR_ANSWERS(QORAsmCst, QORIDump)
QOR_ANSWERS(QORAsmCst, QORIParmRestore)

// What it holds comes back with a file that is missing. People are told of that.
static bool WaitsForFile(const QORICst_var& constraint) {
  for (const QORBaseUnknown_var& element : constraint->GetElements()) {
    Feature& connector = *features::FeatureOf(element);
    for (int i = 1, count = features::Size(connector, products::Attribute().path); i <= count; ++i)
      if (Feature* step = features::ReadExternal(connector, products::Attribute().path, i);
          step && !products::MissingFileOf(*step).empty())
        return true;
  }
  return false;
}

QORUnicodeString TakeNewlyBroken(const QORIProduct_var& product) {
  QORUnicodeString names;
  bool areNews = false;
  for (const QORAsmCst* constraint : QORAsmCst::Broken()) {
    const QORISpecObject_var feature = constraint->GetImpl();
    if (!feature || qor::IsInactive(feature) || !PrdTestCycle(product, feature->GetFather(), 1)) continue;
    if (WaitsForFile(feature)) continue;
    areNews |= std::exchange(constraint->isNews, false);
    names += (names.IsEmpty() ? "" : ", ") + qor::AliasOf(feature);
  }
  return areNews ? names : "";
}

// A component takes the constraints along that join it to others, also when it moves to another assembly. Parts that
// were drawn as that component go on following their sources.
class QORAsmRemoval : public QORSpecObjectExt {
  QOR_CLASS(QORAsmRemoval, QORSpecObjectExt)

  void remove(int closing) override {
    if (Feature* record = closing ? nullptr : products::RecordOf(GetImpl())) {
      QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
      products::NoteDeletion(*record, editor ? editor->GetDocument() : nullptr);
      products::FindStandIns(*record, neighbours::ListHeldAlike);
    }
    QORIBloc_var component = GetImpl(), reference = closing || !component ? nullptr : component->GetFatherBloc();
    for (const QORICst_var constraint : reference ? reference->ListCsts() : QORListValQORBaseUnknown_var())
      if (constraint && Joins(constraint, component)) {
        Losses::Note(constraint, true);
        RemoveFromAssembly(constraint);
      }
    QORSpecObjectExt::remove(closing);
  }

 private:
  static bool Joins(const QORICst_var& constraint, const QORBaseUnknown_var& component) {
    for (const QORBaseUnknown_var& element : constraint->GetElements())
      if (qor::MovablesOf(element).Locate(component)) return true;
    return false;
  }
};
QOR_REGISTER(QORAsmRemoval, DataExtension, "QORAssembly", "ASMPRODUCT")
QOR_ANSWERS(QORAsmRemoval, LifeCycleObject)

// Constraints and joints that lead to the component, from wherever it is shown.
static QORListValQORBaseUnknown_var ListHolding(const QORISpecObject_var& component) {
  QORListValQORBaseUnknown_var holding;
  for (const auto& way : qor::LinksTo(component, QORIConnector::ClassName(), "Path"))
    for (const char* kind : {QORICst::ClassName(), QORISiJoint::ClassName()})
      for (const auto& link : qor::LinksTo(way->GetOwner(), kind)) holding.AppendOnce(link->GetOwner());
  return holding;
}

// What loses the other end when such a way is broken: parts that are drawn on the component, or what it was drawn on.
static QORListValQORBaseUnknown_var ListBehind(Feature& way) {
  QORListValQORBaseUnknown_var behind;
  for (const auto& link : qor::LinksTo(QORISpecObject_var(&way), QORIPrdContextInput::ClassName()))
    behind.AppendOnce(link->GetOwner()->GetFather()->GetFather());
  for (Feature* input : features::Components(way))
    if (Feature* connector = features::ReadExternal(*input, products::Attribute().connector, 0))
      if (Feature* source = products::ReadPath(*connector)) behind.AppendOnce(&products::Behind(*source));
  return behind;
}

// Hyperlinks follow a component as far as their own product shows it, and what is drawn on others as far as an assembly
// has both.
static QORListValQORBaseUnknown_var ListLeftBehind(const QORIProduct_var& component, const QORIProduct_var& holder) {
  QORListValQORBaseUnknown_var left;
  for (const auto& link : qor::LinksTo(QORISpecObject_var(QORAsmGetBlocOfProd(component)), "QORIVMKURLLink"))
    if (!PrdTestCycle(VMKGiveDocRootProduct(QORDocument::Of(link->GetOwner())), holder, 1))
      left.AppendOnce(link->GetOwner());
  for (Feature* way : products::ListWaysLost(*products::RecordOf(component), *products::RecordOf(holder)))
    left.Append(ListBehind(*way));
  return left;
}

// The product that a drop would put the component into: parts have none, and nothing lies in itself.
static QORIProduct_var FindHolder(QORPathElement destination, const QORIProduct_var& component) {
  destination.InitToLeafElement();
  while (const QORBaseUnknown_var step = destination.NextFatherElement())
    if (QORIProduct_var product = step; product && !product->ContentOf(0) && !PrdTestCycle(component, product, 1))
      return product;
  return nullptr;
}

// A component that is dragged into another product is a copy there. Who cuts or deletes it expects that it leaves
// others; who moves it is asked, and loses nothing by dropping it where it is.
static bool AgreesToLoosen(const QORListValQORBaseUnknown_var& selected, const QORPathElement* destination) {
  QORListValQORBaseUnknown_var holding;
  for (const QORBaseUnknown_var& one : selected) {
    auto* path = dynamic_cast<QORPathElement*>(one->GetImpl());
    QORIProduct_var product = path ? QORBaseUnknown_var(path->GetLeafElement()) : one;
    QORIProduct_var holder = destination && product ? FindHolder(*destination, product) : nullptr;
    if (!holder) continue;
    QORIProduct_var father = product->FatherOf();
    if (father && father->ReferenceOf() == holder->ReferenceOf()) {  // also where that is shown once more
      qor::TellUser(QORMsgCatalog::BuildMessage("PRDWorkshop", "Move.Already"));
      return false;
    }
    holding.Append(ListHolding(QORAsmGetBlocOfProd(product)));
    holding.Append(ListLeftBehind(product, holder));
  }
  holding.RemoveDuplicates();  // one constraint can join two that move
  const QORUnicodeString names = neighbours::ListNames(holding);
  return names.IsEmpty() ||
         qor::ShowBox("MoveQuestion", QORDlgNotify::Question | QORDlgNotify::YesNo,
                      QORMsgCatalog::BuildMessage("PRDWorkshop", "Move.Question", &names, 1),
                      QORMsgCatalog::BuildMessage("PRDWorkshop", "Move.Title")) == QORDlgNotify::Agreed;
}

QOR_AT_LOAD { QORCCP_Actor::AddCutCheck(AgreesToLoosen); };

class QORAsmWay : public qor::Answers<qor::Object, QORIFollower> {
  QOR_CLASS(QORAsmWay, QORBaseUnknown)

  void Follow(const QORBaseUnknown_var& copy) override {
    Feature &way = *static_cast<Feature*>(GetImpl()), *component = products::RecordOf(copy);
    if (!component) return;  // ways follow components alone
    auto isStep = [&](const features::Link* link) { return link->owner == &way; };
    const bool follows = std::ranges::any_of(products::Behind(*component).pointing, isStep);
    if (follows || products::ReadPath(way)) return;
    neighbours::TellLost(copy, [lost = QORISpecObject_var(&way)] {
      Feature* left = lost->IsNull() ? nullptr : features::FeatureOf(lost);
      return left && !products::ReadPath(*left) ? ListBehind(*left) : QORListValQORBaseUnknown_var();
    });
  }
};
QOR_REGISTER(QORAsmWay, DataExtension, "QORAssembly", "CONNECTOR", "PRDCONTEXT")
QOR_ANSWERS(QORAsmWay, QORIFollower)

// Components that a rigid joint ties are one body to the solver, and so is a part with all that it is drawn on.
class QORAsmBlocExt : public QORMfMFBlocExt {
  QOR_CLASS(QORAsmBlocExt, QORMfMFBlocExt)

  Objects ListAncestriesToMove() override {
    Objects body{GetImpl()};
    body.Append(kinematics::ListTiedTo(GetImpl()));
    if (BlocSolve::solving) Carried::AddTo(body);
    body.RemovePosition(1);
    body.Append(QORMfMFBlocExt::ListAncestriesToMove());
    body.RemoveDuplicates();
    return body;
  }
};
QOR_REGISTER(QORAsmBlocExt, DataExtension, "QORAssembly", "ASMPRODUCT")
QOR_ANSWERS(QORAsmBlocExt, QORIExtBloc)
QOR_ANSWERS(QORAsmBlocExt, QORIMoveFamily)

// Constraints that cannot be solved are told on their product.
class QORAsmUpdateError : public QORMfUpdateError {
  QOR_CLASS(QORAsmUpdateError, QORBaseUnknown)
};
QOR_REGISTER(QORAsmUpdateError, DataExtension, "QORAssembly", "ASMPRODUCT")
QOR_ANSWERS(QORAsmUpdateError, QORIUpdateError)

QOR_REGISTER(QORAsmCstCxtMenu, DataExtension, "QORAssembly", "ConstraintASM")
QOR_ANSWERS(QORAsmCstCxtMenu, QORIContextualSubMenu)

// A container of a part counts as one of products too, but goes on making its own constraints.
QOR_AT_LOAD {
  fct_FindMetaObject("QORMfCstFactory")->SetExtensionOf("QORPrtCont");
  fct_FindMetaObject("QORMfCstAlias")->SetExtensionOf("ConstraintASM");
  fct_FindMetaObject("QORMfMFCstElement")->SetExtensionOf("CONNECTOR");
};
