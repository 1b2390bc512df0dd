// Deletes what is selected, through the clipboard's own way to cut.
#include <algorithm>
#include <utility>
#include <vector>

#include "PartKernel/clipboard/selected_paths.h"
#include "PartKernel/constraints/feature/holding_nothing.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartVerbs/interfaces/QORICCPable.h"
#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"
#include "PartVerbs/relations/going.h"
#include "PartVerbs/services/QORMcoCCPServices.h"
#include "PartVerbs/services/QORMcoNotify.h"
#include "PartVerbs/services/QORMcoPathTools.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/all_or_nothing.h"
#include "commands/history/turn.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORISketch.h"
#include "panels/main_window.h"
#include "system/at_load.h"
#include "system/catalogs.h"
#include "system/errors.h"

using Objects = QORListValQORBaseUnknown_var;

static void ShowAndEnd(QORError* error) {
  new QORMcoNotify(error);
  Flush(error);
}

static Objects SelectedFeatures(const QORCSO& cso) {
  Objects features;
  for (int i = cso.GetSize(); i >= 1; --i)
    if (QORISpecObject_var feature = cso.Search(i, QORISpecObject::ClassName())) features.Append(feature->GetImpl());
  return features;
}

static void SelectParents(QORCSO& cso) {
  Objects features = SelectedFeatures(cso), parents, paths;
  if (QORError* error = qor::Guard([&] {
        QORMcoRelationsAnalyse::ComputeUnsharedParents(features, parents, QORMcoRelationsAnalyse::AllLevels);
      })) {
    parents.RemoveAll();
    ShowAndEnd(error);
  }
  QORMcoPathTools::BuildPaths(parents, nullptr, paths);
  for (const QORBaseUnknown_var& path : paths) cso.AddElement(path, 0);
}

static QORUnicodeString NamesOf(const Objects& features) {
  constexpr int shown = 5;
  QORUnicodeString names;
  for (int i = 1; i <= std::min(features.Size(), shown); ++i) qor::AddToList(names, qor::AliasOf(features[i]));
  return features.Size() > shown ? names + ", ..." : names;
}

// What was deleted itself misses nothing.
static Objects ListLeft(const Objects& features) {
  Objects left;
  for (const QORISpecObject_var feature : features)
    if (feature) left.Append(feature->GetImpl());
  return left;
}

// Walls that another sketch draws in the same place hold what they held, as is seen once they are built.
static Objects WithoutFace(const Objects& constraints) {
  Objects broken;
  for (const QORICst_var constraint : constraints)
    if (constraint && constraint->ReadStatus() == CstStatus_False_Broken) broken.Append(constraint->GetImpl());
  return broken;
}

static QORUnicodeString DescribeLosses(const Objects& computed, const Objects& holding) {
  const QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  const QORDocument* shown = editor ? editor->GetDocument() : nullptr;
  QORUnicodeString text;
  for (const auto& [key, names] :
       {std::pair("Delete.FormulasOff", NamesOf(ListLeft(computed))),
        std::pair("Delete.HoldingNothing", qor::NameConstraints(WithoutFace(ListLeft(holding)), shown))})
    if (!names.IsEmpty())
      text += (text.IsEmpty() ? "" : ". ") + QORMsgCatalog::BuildMessage("PartVerbs", key, &names, 1);
  return text;
}

long QORMcoCCPServices::DeleteElemInCSO(unsigned int flags) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (editor && flags & (WithParents | SelectionChanged)) {
    if (flags & WithParents) SelectParents(*editor->GetCSO());
    editor->GetCSO()->DispatchChange();
  }

  // What lies below another selected object is named, too: a sketch outlives its shape.
  constexpr int all = 0;
  Objects computed, holding, selected;
  for (int i = 1; editor && i <= editor->GetCSO()->GetSize(); ++i) selected.Append((*editor->GetCSO())[i]);
  if (editor)
    Flush(qor::Guard([&] {
      Objects features = SelectedFeatures(*editor->GetCSO());
      computed = QORMcoListComputed(features);
      holding = QORMcoListHolding(features);
    }));
  QORCCP_Actor actor;
  bool tried = false, done = false;
  QORError* error = qor::AllOrNothing([&] {
    if (!actor.Initialization() || !actor.ReadCSO(all) || !actor.CanCut()) return;
    tried = true;
    done = actor.Cut();
    actor.UpgradeCSO();
  });
  if (error)
    ShowAndEnd(error);
  else if (tried && !done)
    new QORMcoNotify(QORMsgCatalog::BuildMessage("PartVerbs", "Delete.NotDelete"));
  if (error || !done) return 1;
  for (const QORBaseUnknown_var& path : selected) editor->GetCSO()->RemoveElement(path);
  qor::TellTogether([=] { return DescribeLosses(computed, holding); });
  return 0;
}

// ---- what the command "Cut" may take

static QORICCPable_var RightsOf(const QORBaseUnknown_var& selected) {
  auto* path = dynamic_cast<QORPathElement*>(selected->GetImpl());
  return path ? qor::Take(path->Search(QORISpecObject::ClassId())) : selected;
}

// What is cut leaves others without what they were made from, and takes constraints along that hold others, too: the
// user is asked. Within its container they follow it.
static bool AgreesToLeaveBehind(const Objects& features) {
  Objects left;
  Flush(qor::Guard([&] {
    Objects going = QORMcoListGoing(features), content = QORMcoWithContent(features);
    left = QORMcoListBereft(features, going);
    left.Append(QORMcoListComputed(features));
    left.Append(QORMcoListHolding(features));
    for (const QORBaseUnknown_var& one : going)
      if (QORICst_var(one) && !content.Locate(one)) left.Append(one);
    left.RemoveDuplicates();
  }));
  if (!left.Size()) return true;
  QORUnicodeString names = NamesOf(left);
  return qor::ShowBox("CutQuestion", QORDlgNotify::Question | QORDlgNotify::YesNo,
                      QORMsgCatalog::BuildMessage("PartVerbs", "Cut.Question", &names, 1),
                      QORMsgCatalog::BuildMessage("PartVerbs", "PartVerbs.Warning")) == QORDlgNotify::Agreed;
}

static QORISpecObject_var FeatureOn(const QORPathElement* path) {
  return path ? qor::Take(QORPathElement(*path).Search(QORISpecObject::ClassId())) : nullptr;
}

static Objects FeaturesElsewhere(const Objects& selected, const QORPathElement* destination) {
  Objects features;
  QORISpecObject_var there = FeatureOn(destination);
  QORBaseUnknown_var container = there ? QORBaseUnknown_var(there->GetFeatContainer()) : nullptr;
  for (const QORBaseUnknown_var& one : selected) {
    auto* path = dynamic_cast<QORPathElement*>(one->GetImpl());
    QORISpecObject_var feature = path ? FeatureOn(path) : one;
    if (feature && !(QORBaseUnknown_var(feature->GetFeatContainer()) == container)) features.Append(feature->GetImpl());
  }
  return features;
}

// What has to stay may still be copied to where it is dragged.
static bool Refuse(const QORUnicodeString& reason, const QORPathElement* destination) {
  const char* known = destination ? "Delete.NotMove" : "Delete.NotDelete";
  new QORMcoNotify(reason.IsEmpty() ? QORMsgCatalog::BuildMessage("PartVerbs", known) : reason);
  return false;
}

// The shapes of a body are built on its first one, which cannot be deleted before them. To another plane of its part it
// takes them along.
static bool TakesOthersAlong(const QORISpecObject_var& shape, const QORISpecObject_var& plane) {
  return QORIShapeFeatureBody_var(shape) && QORPlane_var(plane) &&
         QORBaseUnknown_var(shape->GetFeatContainer()) == QORBaseUnknown_var(plane->GetFeatContainer());
}

// Sketches, and shapes that are made from them, are refused there when they are pasted.
static bool FindNoPlane(const Objects& features, const QORPathElement* destination) {
  return PointsAtCurvedFace(destination) && std::ranges::all_of(features, [](const QORISpecObject_var& feature) {
           return QORISketch_var(feature) || feature->IsSubTypeOf("MechanicalFormFeature");
         });
}

static bool MayBeCut(const Objects& selected, const QORPathElement* destination) {
  for (const QORBaseUnknown_var& one : selected) {
    QORICCPable_var rights = RightsOf(one);
    int ok = 1;
    QORUnicodeString reason;
    if (rights) rights->CanBeDeleted({}, ok, reason);
    if (ok || TakesOthersAlong(rights, FeatureOn(destination))) continue;
    return Refuse(reason, destination);
  }
  Objects features = FeaturesElsewhere(selected, destination);
  if (!QORMcoCanAllGo(features)) return Refuse("", destination);
  return FindNoPlane(features, destination) || AgreesToLeaveBehind(features);
}

QOR_AT_LOAD { QORCCP_Actor::AddCutCheck(MayBeCut); };
