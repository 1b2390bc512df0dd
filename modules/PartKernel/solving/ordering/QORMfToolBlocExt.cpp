// Bodies and geometrical sets order no constraints: they gather what carries the features that they hold.
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/solving/ordering/QORMfMFBlocExt.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORISketch.h"

class QORMfToolBlocExt : public QORMfMFBlocExt {
  QOR_CLASS(QORMfToolBlocExt, QORMfMFBlocExt)

  void SetLoaded(int) override {}

  int GetLoaded() override { return 1; }

  int GetSolved() override { return 1; }

  void SetSolved(int) override {}

  QORIExtBloc_var GetOrderedBloc() override { return nullptr; }

  int TestOrderCsts(Objects, QORRawCollint) override { return 0; }

  QORICst_var GetSketchAxisCst(QORISpecObject_var) override { return nullptr; }

  void AddSolveCst(const QORICst_var&) override {}

  void ReleaseSolveCsts(QORICst_var) override {}

  Constraints ListSolveCsts(int) override { return {}; }

  void OrderCsts(const Constraints&, Constraints&, QORRawCollint&, Objects&) override {}

  void StoreIsolatedSketch(QORISketch_var, QORISpecObject_var) override {}

  int IsIsolatedSketch(const QORISketch_var&) override { return 0; }

  int IsInIsolatedSketches(const QORISpecObject_var&) override { return 0; }

  int IsIsolatedElement(const QORBaseUnknown_var&) override { return 0; }

  void StoreIsolatedElement(const QORBaseUnknown_var&) override {}

  Objects ListSketchAncestries(QORBaseUnknown_var, int) override { return {}; }

  int StoreMovableAncestries(const QORBaseUnknown_var& element, int mode, int fixAsAncestry, int keepSupport) override;
  int HasNoExternalLinks(QORBaseUnknown_var& ancestry) override;

  int CleanPlaneAncestries(int) override { return E_FAIL; }

 private:
  Objects Children() const;
  void Gather(const QORIExtBloc_var& child);
};
QOR_REGISTER(QORMfToolBlocExt, DataExtension, "RidadudovaZavuzaz", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMfToolBlocExt, QORIExtBloc)

QORMfMFBlocExt::Objects QORMfToolBlocExt::Children() const {
  Objects children;
  QORIDescendants_var tool = GetImpl();
  for (const char* kind :
       {QORI3DGeometricalElement::ClassName(), QORISketch::ClassName(), QORIBasicTool::ClassName()}) {
    QORListValQORISpecObject_var ofKind;
    if (tool) tool->GetDirectChildren(kind, ofKind);
    for (const QORISpecObject_var& child : ofKind) children.Append(child);
  }
  // A body that one of its operations took in belongs to it.
  for (const QORIPrtBooleanOperation_var operation : Objects(children))
    if (QORIBasicTool_var taken = operation ? operation->GetSecondOperand() : nullptr) children.Append(taken);
  return children;
}

static void AppendNew(QORListValQORBaseUnknown_var& list, const QORListValQORBaseUnknown_var& objects) {
  for (const QORBaseUnknown_var& object : objects) list.AppendOnce(object);
}

void QORMfToolBlocExt::Gather(const QORIExtBloc_var& child) {
  for (int plane : {1, 2, 3}) {
    Objects sketches;
    child->ListPlaneAncestries(plane, sketches);
    Moves().onPlanes[plane - 1].Append(sketches);
  }
  Objects movable = child->ListMovableAncestries();
  for (const QORIBloc_var ancestry : movable)
    if (ancestry && ancestry->IsFixed() == Fixed) SetFixAsAncestry(1);
  AppendNew(Moves().movable, movable);
  AppendNew(Moves().toMove, child->ListAncestriesToMove());
  child->CleanMoveData();
}

int QORMfToolBlocExt::StoreMovableAncestries(const QORBaseUnknown_var&, int mode, int fixAsAncestry, int keepSupport) {
  TracedCall call("StoreMovableAncestries", GetImpl());
  if (Moves().toMove.Size()) return 0;
  for (const QORBaseUnknown_var& child : Children()) {
    if (Moves().movable.Locate(child)) continue;
    Moves().movable.Append(child);
    QORIExtBloc_var bloc = child;
    if (!bloc) continue;
    bloc->StoreMovableAncestries(child, mode, fixAsAncestry, keepSupport);
    Gather(bloc);
  }
  return 0;
}

int QORMfToolBlocExt::HasNoExternalLinks(QORBaseUnknown_var& ancestry) {
  TracedCall call("HasNoExternalLinks", GetImpl());
  Objects family = ListMovableAncestries();
  family.Append(GetImpl());
  QORBaseUnknown_var found = FindExternalLink(family, family);
  if (!found) return 0;
  ancestry = found;
  return E_FAIL;
}
