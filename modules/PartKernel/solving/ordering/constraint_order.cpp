// Puts the constraints of a bloc in order. Each pair is compared by what carries the blocs of both; the graph turns the
// answers into levels. Constraints that cannot be ordered are an error on all that take part.
#include <algorithm>
#include <map>
#include <span>
#include <utility>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/constraints/blocs/QORMfCstExt.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/ordering/QORMfMFBlocExt.h"
#include "PartKernel/solving/ordering/QORMfMixedGraph.h"
#include "PartKernel/solving/ordering/order_trace.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/QORISpecObject.h"
#include "products/QORIMove.h"
#include "system/catalogs.h"

using Objects = QORListValQORBaseUnknown_var;
using Constraints = QORListValQORICst_var;

static bool ShareOne(const Objects& a, const Objects& b) {
  return std::ranges::any_of(a, [&](const QORBaseUnknown_var& object) { return b.Locate(object) != 0; });
}

// --- Two blocs ---

namespace {
// How the first of two stands to the second.
enum Relation { Conflict = -2, Later = -1, SameLevel = 0, Earlier = 1, Unrelated = 2, NotCompared = 10 };

// A bloc with what carries it, read once for all comparisons. Objects are compared by their addresses.
struct CarriedBloc {
  using Key = const QORBaseUnknown*;

  explicit CarriedBloc(const QORIExtBloc_var& extension) : extension(extension), key(extension->GetImpl()) {
    for (const QORBaseUnknown_var& ancestry : extension->ListMovableAncestries())
      carriers.push_back(ancestry->GetImpl());
    std::ranges::sort(carriers);
    // A bloc that nothing else carries stands in its own list, which means nothing.
    carriesItself = carriers.size() > 1 && IsCarriedBy(key);
  }

  bool IsCarriedBy(Key object) const { return std::ranges::binary_search(carriers, object); }

  bool SharesCarrier(const CarriedBloc& other) const {
    return std::ranges::any_of(carriers, [&](Key object) { return other.IsCarriedBy(object); });
  }

  QORIExtBloc_var extension;
  Key key;
  std::vector<Key> carriers;
  bool carriesItself;
};
}  // namespace

static Relation CompareBlocs(const CarriedBloc* x, const CarriedBloc* y, bool deep) {
  if (!x || !y) return Unrelated;
  if (x->carriesItself || y->carriesItself) return Conflict;
  if (x == y) return SameLevel;
  bool xCarries = y->IsCarriedBy(x->key), yCarries = x->IsCarriedBy(y->key);
  if ((xCarries && yCarries) || (deep && x->SharesCarrier(*y))) return Conflict;
  return xCarries ? Earlier : yCarries ? Later : Unrelated;
}

// --- Constraints ---

namespace {
// The relation of each constraint to those before it.
class Comparison {
 public:
  Comparison(const Constraints& constraints, int given)
      : constraints(constraints),
        given(given),
        size(constraints.Size()),
        blocs(std::size_t(size)),
        relations(std::size_t(size), std::vector(std::size_t(size), NotCompared)) {
    for (int i = 1; i <= size; ++i) ReadBlocs(i);
    int left = size * size;  // what was moved to another bloc is compared again, which ends some day
    for (int i = 2; i <= size; ++i)
      for (int j = 1; j < i; ++j) {
        if (At(i, j) != NotCompared) continue;
        bool movesFirst = false, movesSecond = false;
        At(i, j) = Compare(i, j, movesFirst, movesSecond);
        if ((!movesFirst && !movesSecond) || --left < 0) continue;
        if (movesFirst) Forget(i);
        if (movesSecond) Forget(j);
        i = movesSecond ? j : i;
        j = 0;
      }
  }

  void AddArcs(QORMfMixedGraph& graph) {
    for (int i = 2; i <= size; ++i)
      for (int j = 1; j < i; ++j) {
        Relation relation = At(i, j);
        if (relation == SameLevel) graph.AddNonOrientedArc(i, j);
        if (relation == Earlier || relation == Conflict) graph.AddOrientedArc(i, j);
        if (relation == Later || relation == Conflict) graph.AddOrientedArc(j, i);
      }
  }

 private:
  using Positions = std::vector<std::pair<int, int>>;  // of a bloc in its own constraint, and of one that it carries

  Relation& At(int i, int j) { return relations[std::size_t(i) - 1][std::size_t(j) - 1]; }

  std::vector<const CarriedBloc*>& BlocsOf(int constraint) { return blocs[std::size_t(constraint) - 1]; }

  void ReadBlocs(int constraint) {
    BlocsOf(constraint).clear();
    for (const QORIExtBloc_var& extension : QORIExtCst_var(constraints[constraint])->ListExtBlocs()) {
      const CarriedBloc* bloc = nullptr;
      if (extension) bloc = &known.try_emplace(extension->GetImpl(), extension).first->second;
      BlocsOf(constraint).push_back(bloc);
    }
    std::size_t first = 0;
    for (int element : {1, 2, 3}) {
      auto end = first + std::size_t(QORIExtCst_var(constraints[constraint])->ListElementExtBlocs(element).Size());
      LeaveOutCarried(std::span(BlocsOf(constraint)).subspan(first, end - first));
      first = end;
    }
  }

  // The edge of a chamfer belongs to the chamfer and to the pad that carries it. Only the pad has a say where it is.
  static void LeaveOutCarried(std::span<const CarriedBloc*> ofElement) {
    const std::vector<const CarriedBloc*> all(ofElement.begin(), ofElement.end());
    for (const CarriedBloc*& bloc : ofElement)
      if (std::ranges::any_of(
              all, [&](auto* other) { return other && bloc && bloc != other && bloc->IsCarriedBy(other->key); }))
        bloc = nullptr;
  }

  void Forget(int constraint) {
    for (int j = 1; j < constraint; ++j) At(constraint, j) = NotCompared;
    for (int i = constraint + 1; i <= size; ++i) At(i, constraint) = NotCompared;
  }

  Relation Compare(int p, int q, bool& movesP, bool& movesQ) {
    const auto &blocsP = BlocsOf(p), &blocsQ = BlocsOf(q);
    Positions carryingQ, carryingP;
    Relation result = Unrelated;
    for (int i = 0; i < int(blocsP.size()); ++i)
      for (int j = 0; j < int(blocsQ.size()); ++j) {
        Relation relation = CompareBlocs(blocsP[std::size_t(i)], blocsQ[std::size_t(j)], false);
        if (relation == Earlier) carryingQ.push_back({i, j});
        if (relation == Later) carryingP.push_back({j, i});
        if (relation == Unrelated) continue;
        if (relation == Conflict || relation * result == -1)
          result = Conflict;
        else if (result == Unrelated || result == SameLevel)
          result = relation;
      }
    if (result != Conflict) return result;
    movesP = Reattach(p, q, carryingQ);
    movesQ = Reattach(q, p, carryingP);
    return result;
  }

  // Gives blocs of one constraint up for those of the other that they carry, where nothing else ties the two together.
  // One that the ordering made keeps the bloc of its second element.
  bool Reattach(int constraint, int other, const Positions& carrying) {
    const auto own = BlocsOf(constraint), others = BlocsOf(other);
    bool moves = false;
    for (auto [position, carried] : carrying) {
      const CarriedBloc* target = others[std::size_t(carried)];
      bool stays = constraint > given && position == 1;
      for (int i = 0; i < int(own.size()) && !stays; ++i)
        stays = i != position && CompareBlocs(own[std::size_t(i)], target, true) != Unrelated;
      if (stays) continue;
      QORIExtCst_var(constraints[constraint])->ModifyBloc(position + 1, target->extension);
      moves = true;
    }
    if (moves) ReadBlocs(constraint);
    return moves;
  }

  const Constraints& constraints;
  int given, size;
  std::map<const QORBaseUnknown*, CarriedBloc> known;
  std::vector<std::vector<const CarriedBloc*>> blocs;
  std::vector<std::vector<Relation>> relations;
};
}  // namespace

static Objects BlocsOfElement(const QORICst_var& constraint, int element) {
  return QORIExtCst_var(constraint)->ListElementBlocs(element);
}

static Objects AncestriesOf(const Objects& blocs) {
  Objects ancestries;
  for (const QORIExtBloc_var bloc : blocs)
    if (bloc) ancestries.Append(bloc->ListMovableAncestries());
  return ancestries;
}

// Something carries the bloc that lies in another tree of blocs than the bloc.
static bool IsTornApart(const QORICst_var& constraint, int element) {
  Objects blocs = BlocsOfElement(constraint, element);
  QORIBloc_var bloc = blocs.First();
  QORIBloc_var father = bloc ? bloc->GetFatherBloc() : nullptr;
  if (!father) return false;
  for (const QORIBloc_var ancestry : AncestriesOf({bloc})) {
    Objects fathers = ancestry ? ancestry->ListFatherBlocs() : Objects();
    if (fathers.Size() && !fathers.Locate(father)) return true;
  }
  return false;
}

static bool TiesBlocToItself(const QORICst_var& constraint) {
  Objects blocs1 = BlocsOfElement(constraint, 1), blocs2 = BlocsOfElement(constraint, 2);
  Objects ancestries1 = AncestriesOf(blocs1), ancestries2 = AncestriesOf(blocs2);
  return ShareOne(blocs1, blocs2) || ShareOne(ancestries1, ancestries2) || ShareOne(blocs1, ancestries2) ||
         ShareOne(blocs2, ancestries1);
}

static int CountElements(const QORICst_var& constraint) {
  QORBaseUnknown_var elements[3];
  QORIExtCst_var(constraint)->GetCachedElements(elements[0], elements[1], elements[2]);
  return int(std::count_if(std::begin(elements), std::end(elements), [](auto& element) { return bool(element); }));
}

bool QORMfMFBlocExt::EnterCst(const QORICst_var& constraint, QORMfMixedGraph& graph, Objects& blocs) {
  int count = CountElements(constraint);
  bool isReference = constraint->GetCstType() == CstType_Reference;
  if (isReference) PlaceReference(constraint);
  for (int element = 1; element <= count; ++element) {
    bool fixes = isReference;
    for (const QORBaseUnknown_var& bloc : Objects(BlocsOfElement(constraint, element))) {
      QORIExtBloc_var extension = bloc;
      if (extension) extension->StoreMovableAncestries(bloc, AncestryMode::ForSolve, fixes, 0);
      if (extension && !blocs.Locate(bloc)) blocs.Append(bloc);
      fixes = false;
    }
  }
  int vertex = graph.AddVertex(constraint);
  if (count < 2) return true;
  if (IsTornApart(constraint, 1) || IsTornApart(constraint, 2)) return false;
  if (TiesBlocToItself(constraint)) graph.AddOrientedArc(vertex, vertex);
  return true;
}

// --- Trace ---

// An object by its name; parts of an imported object by the name of the whole and where they stand.
static std::string TracedName(const QORBaseUnknown_var& object) {
  QORIPartition_var partition = QORISpecObject_var(object) ? nullptr : object;
  QORIBloc_var source;
  QORBaseUnknown_var whole;
  if (!partition || !partition->IsAPartition(source, whole) || !whole) return OrderTrace::NameOf(object);
  QORListValQORIBloc_var blocs;
  if (QORIPartition_var split = whole) split->GetPartition(whole, blocs);
  std::string name = OrderTrace::NameOf(whole);
  if (blocs.Locate(object) == 1) return name + "_NCT";
  QORIAncestry_var carried = object;
  Objects ancestry = carried ? carried->GetAncestry() : Objects();
  return name + "_C->S" + (ancestry.Size() == 1 ? OrderTrace::NameOf(ancestry[1]) : "");
}

static void TraceInfluences(OrderTrace& out, int element, const Objects& blocs) {
  for (const QORBaseUnknown_var& bloc : blocs) {
    out.Write("     --> Influence " + std::to_string(element) + " : " + TracedName(bloc) + "\n");
    QORIExtBloc_var extension = bloc;
    if (!extension) continue;
    out.Write("        --> Ancetres : \n");
    for (const QORBaseUnknown_var& ancestry : extension->ListMovableAncestries())
      out.Write(std::string(23, ' ') + TracedName(ancestry) + "\n");
  }
}

static void TraceOrder(const Constraints& ordered, const QORRawCollint& levelSizes) {
  if (!OrderTrace::IsOn()) return;
  OrderTrace out("orderedcst", "_cst");
  out.Write("\n************************ Ordonnancement *************************\n");
  int position = 0;
  for (int level = 1; level <= levelSizes.Size(); ++level) {
    out.Write("NIVEAU " + std::to_string(level) + "\n");
    for (int i = 0; i < levelSizes[level]; ++i) {
      const QORICst_var& constraint = ordered[++position];
      QORBaseUnknown_var elements[3];
      QORIExtCst_var(constraint)->GetCachedElements(elements[0], elements[1], elements[2]);
      out.Write("  . " + TracedName(constraint) + "\n     --> Pattes : " + TracedName(elements[0]) + " , " +
                TracedName(elements[1]) + " , " + TracedName(elements[2]) + "\n");
      for (int element = 1; element <= 3; ++element) {
        QORIMove_var move = elements[element - 1];
        if (element == 1 || move)
          TraceInfluences(out, element, element < 3 ? BlocsOfElement(constraint, element) : move->GetMovable());
      }
    }
  }
}

// --- Ordering ---

bool QORMfMFBlocExt::Order(const Constraints& given, Constraints& ordered, QORRawCollint& levelSizes, Objects& blocs) {
  TracedCall call("Order", GetImpl());
  BlocSolve::ordered = GetImpl();
  QORMfMixedGraph graph;
  Constraints all = given;
  // Those that are made on the way come behind the given ones, and may make others.
  for (int i = 1; i <= all.Size(); ++i) {
    if (!EnterCst(all[i], graph, blocs)) {
      ordered = {all[i]};
      return false;
    }
    if (i == all.Size()) all.Append(ListSolveCsts(all.Size() - given.Size()));
  }
  Comparison(all, given.Size()).AddArcs(graph);

  QORRawCollint cycle;
  graph.LinkGraph();
  graph.Trace(1);
  if (!graph.AnyCycle(cycle)) {
    graph.NumberAndEvtReduceGraph(1);
    graph.LinkGraph();
    graph.AnyCycle(cycle);
  }
  if (cycle.Size()) {
    ordered = all;
    TraceOrder(all, {all.Size()});
    return false;
  }

  graph.NumberAndEvtReduceGraph(0);
  ordered.RemoveAll();
  for (int level = 1; ordered.Size() < all.Size(); ++level) {
    int before = ordered.Size();
    for (int i = 1; i <= all.Size(); ++i)
      if (graph.GetVertexNumber(i) == level) ordered.Append(all[i]);
    levelSizes.Append(ordered.Size() - before);
  }
  BlocSolve::ordered = nullptr;
  TraceOrder(ordered, levelSizes);
  graph.Trace(2);
  return true;
}

void QORMfMFBlocExt::OrderCsts(const Constraints& constraints, Constraints& ordered, QORRawCollint& levelSizes,
                               Objects& blocs) {
  TracedCall call("OrderCsts", GetImpl());
  ForgetBlame();
  bool done = Order(constraints, ordered, levelSizes, blocs);
  BlocSolve::ordered = nullptr;
  if (!done) RaiseDisorder(ordered);
}

// --- Constraints that cannot be ordered ---

static QORMfErrUpdate* NewDisorder() {
  auto* error = new QORMfErrUpdate;
  error->SetDiagnostic(1, QORMsgCatalog::BuildMessage("MechModError", "StrError5"));
  return error;
}

void QORMfMFBlocExt::Blame(const QORBaseUnknown_var& object, QORMfErrUpdate& summary) {
  summary.AddSickFeature(object);
  QORIUpdateError_var errors = object;
  if (!errors || object == GetImpl()) return;
  auto* error = NewDisorder();
  blamed.push_back({object, error});
  KeptErrors::Store(error, object);
}

// Nothing is left of the last ordering, also on blocs that no constraint concerns any more.
void QORMfMFBlocExt::ForgetBlame() {
  for (auto& [object, error] : std::exchange(blamed, {}))
    if (QORIUpdateError_var errors = object; errors && errors->GetUpdateError() == error) errors->UnsetUpdateError();
}

void QORMfMFBlocExt::RaiseDisorder(const Constraints& constraints) {
  if (!QORIUpdateError_var(GetImpl())) qor::Raise(new QORMfErrCstConfig("<GEOMETRIE INCOHERENTE> OU <SUR-CONTRAINT>"));
  auto* summary = NewDisorder();
  Objects sick;
  for (const QORICst_var& constraint : constraints) {
    if (!QORIUpdateError_var(constraint)) continue;
    sick.Append(constraint);
    for (int element : {1, 2}) sick.Append(BlocsOfElement(constraint, element));
  }
  for (QORBaseUnknown_var& object : sick) {
    QORIPartition_var partition = QORIUpdateError_var(object) ? nullptr : object;
    QORIBloc_var source;
    QORBaseUnknown_var whole;
    if (partition && partition->IsAPartition(source, whole)) object = whole;
  }
  sick.RemoveDuplicates();
  for (const QORBaseUnknown_var& object : sick) Blame(object, *summary);
  KeptErrors::Raise(summary, GetImpl());
}

// --- Test ---

int QORMfMFBlocExt::TestOrderCsts(Objects elements, QORRawCollint groupSizes) {
  TracedCall call("TestOrderCsts", elements);
  QORICstFactory_var factory = qor::MovablesOf(elements.First()).First();
  if (!factory) {
    QORMfStatic::TraceCst(" CstFact = NULL_var ", 0);
    return call.Answer(E_FAIL);
  }

  Constraints tried, ordered;
  int position = 0;
  for (int size : groupSizes) {
    QORBaseUnknown_var group[3];
    for (int i = 0; i < size; ++i) group[i] = elements[++position];
    tried.Append(factory->CreateStdConstraint(CstType_On, group[0], group[1], group[2], 0, QORCstVal_Mode_Constrained));
  }
  QORRawCollint levelSizes;
  Objects blocs;
  bool done = false;
  int before = std::exchange(QORMfMovableAncestryFlag, 1);
  QORError* error = qor::Guard([&] { done = Order(tried, ordered, levelSizes, blocs); });
  BlocSolve::ordered = nullptr;
  ReleaseSolveCsts(nullptr);
  QORMfMovableAncestryFlag = before;
  for (const QORIExtBloc_var bloc : blocs) bloc->CleanMoveData();
  for (const QORIExtCst_var data : ordered) data->ResetSolverData();
  if (error) qor::Raise(error);
  return call.Answer(done ? 0 : E_FAIL);
}
