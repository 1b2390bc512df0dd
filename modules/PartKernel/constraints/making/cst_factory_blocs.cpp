// Blocs of constraints: what moves as one with each element, and the bloc in which both sides can move.
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/constraints/making/QORMfCstFactory.h"
#include "PartKernel/constraints/making/element_dimension.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIMove.h"

QORIBloc_var QORMfCstFactory::BuildBloc(QORBaseUnknown_var element) {
  TracedCall call("BuildBloc", element);
  QORIMove_var move = element;
  if (!move) return nullptr;
  QORListValQORBaseUnknown_var movable = move->GetMovable();
  return call.Answer(QORIBloc_var(movable.Size() ? movable[1] : element));
}

// Blocs of the three pairs of elements must agree about what lies right below the root.
static bool Contradict(const QORIBloc_var& a, const QORIBloc_var& b) { return a && b && !(a == b); }

QORIBloc_var QORMfCstFactory::BuildBlocs(int type, QORBaseUnknown_var element1, QORBaseUnknown_var element2,
                                         QORBaseUnknown_var element3, QORIBloc_var& bloc1, QORIBloc_var& bloc2,
                                         QORIBloc_var& bloc3) {
  TracedCall call("BuildBlocs", element1, element2, element3);
  for (QORIBloc_var* bloc : {&bloc1, &bloc2, &bloc3}) *bloc = nullptr;
  if (!element1 || (element3 && !element2)) return nullptr;
  bool inSketch = GetCstDim(element1, element2) == CstDimension_Sketch;
  auto blocOf = [&](const QORBaseUnknown_var& element) {
    return inSketch ? QORIBloc_var(element) : BuildBloc(element);
  };
  auto refuse = [&](int reason) {
    call.End("NULL_var (" + QORUnicodeString(std::to_string(reason)) + ")");
    return QORIBloc_var();
  };

  QORIBloc_var a = blocOf(element1);
  if (!element2) {
    LinkBlocs(a, nullptr);
    bloc1 = a;
    bool needsRoom = type == CstType_Reference || type == CstType_ParallelAxis || type == CstType_PerpendAxis;
    return call.Answer(needsRoom && a ? a->GetFatherBloc() : a);
  }

  QORIBloc_var b = blocOf(element2);
  LinkBlocs(a, b);
  if (!element3) {
    QORIBloc_var root = FindRootBloc(a, b, bloc1, bloc2);
    return bloc1 && bloc2 ? call.Answer(root) : refuse(1);
  }

  QORIBloc_var c = blocOf(element3);
  LinkBlocs(a, c);
  QORIBloc_var a13, c13, b23, c23;
  QORIBloc_var root = FindRootBloc(a, b, bloc1, bloc2);
  FindRootBloc(a, c, a13, c13);
  FindRootBloc(b, c, b23, c23);
  bloc3 = c13 ? c13 : c23;
  if (!bloc1 || !bloc2 || !bloc3) return refuse(2);
  if (Contradict(a13, bloc1) || Contradict(b23, bloc2) || Contradict(c13, c23)) return refuse(3);
  return call.Answer(root);
}

// The sketch or part that holds the feature, or that it is.
static QORIBloc_var HoldingBloc(QORIMechanicalFeature_var feature) {
  while (feature && !QORISketch_var(feature) && !QORIPrtPart_var(feature)) feature = feature->GetMechanicalFather();
  QORIBloc_var bloc = feature;
  if (!bloc) qor::Raise(new QORMfErrInternalError("No root bloc found"));
  return bloc;
}

void QORMfCstFactory::LinkBlocs(const QORIBloc_var& a, const QORIBloc_var& b) {
  TracedCall call("LinkBlocs", a, b);
  if (a && b) {
    QORIBloc_var belowA, belowB;
    if (FindRootBloc(a, b, belowA, belowB) || !QORIMechanicalFeature_var(a) || !QORIMechanicalFeature_var(b)) return;
    int dimension = GetCstDim(a, b);
    QORIBloc_var root = HoldingBloc(QORFFindRootFather(QORFFindMovable(a, dimension), QORFFindMovable(b, dimension)));
    root->AddBloc(a);
    root->AddBloc(b);
    return;
  }
  QORIBloc_var single = a ? a : b;
  QORIMechanicalFeature_var feature = single;
  if (!feature || single->GetFatherBloc()) return;
  if (QORISketch_var(feature)) feature = feature->GetMechanicalFather();
  HoldingBloc(feature)->AddBloc(single);
}

QORIBloc_var QORMfCstFactory::BuildBlocAncestry(QORBaseUnknown_var object) {
  TracedCall call("BuildBlocAncestry", object);
  QORIBloc_var bloc = object;
  QORIAncestry_var positioned = object;
  if (!bloc || !positioned) return call.Answer(bloc);
  for (const QORBaseUnknown_var& ancestor : positioned->GetAncestry()) {
    if (!QORISketch_var(ancestor)) {
      QORIBloc_var above = BuildBloc(ancestor);
      if (above && !bloc->ListFatherBlocs().Locate(above)) bloc->AddBloc(above);
      continue;
    }
    QORIAncestry_var ofSketch = ancestor;
    if (!ofSketch) continue;
    for (const QORBaseUnknown_var& element : ofSketch->GetAncestry())
      if (QORIBloc_var above = BuildBloc(element)) bloc->AddBloc(above);
  }
  return call.Answer(bloc);
}
