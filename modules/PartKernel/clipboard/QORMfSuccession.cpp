// Features of a part that are moved in it: whoever refers to them refers to their copies from then on.
#include <algorithm>
#include <memory>
#include <unordered_set>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/clipboard/QORMf3DGeometricalElementCCP.h"
#include "PartKernel/clipboard/QORMfShapeFeatureCCP.h"
#include "PartKernel/clipboard/copied_formulas.h"
#include "PartKernel/clipboard/moved_rims.h"
#include "PartKernel/clipboard/refuse_for.h"
#include "PartKernel/clipboard/visible_shapes.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/brep_labels.h"
#include "PartKernel/selection/moved_sketches.h"
#include "PartKernel/structure/favorite_sketches.h"
#include "PartKernel/structure/meetings.h"
#include "PartKernel/structure/shape_order.h"
#include "features/QORIDescendants.h"
#include "features/QORIFederate.h"
#include "features/QORIFollower.h"
#include "features/QORINamingContext.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISuccession.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/stored_values.h"
#include "geometry/QORBody.h"
#include "geometry/extent.h"
#include "knowledge/outside/QORISketch.h"
#include "system/errors.h"

namespace {
// One move. It lives no longer than that: features hold their container, which would hold them for ever.
class Handover {
 public:
  using Objects = QORListValQORBaseUnknown_var;
  using Feature = QORISpecObject_var;

  Handover(const Objects& originals, const Objects& copies);
  void Confirm();

 private:
  bool IsMoved(Feature feature) const;
  QORListValQORISpecAttribute_var LinksFromOutside(const Feature& original) const;
  void Follow(const Feature& owner);
  Feature SuccessorOf(const Feature& original) const;
  void LeadSupport(const QORIMfBRep_var& selection) const;
  void LeadLookUps(const Feature& original, const Feature& copy);
  void AddSketches(const Feature& original, const Feature& copy);
  void RemoveLeftSketches() const;

  Objects leaving, staying;                         // originals and their copies
  std::unordered_set<const QORBaseUnknown*> moved;  // both
  Objects followers;                    // as people know them; those that had failed before are not asked to follow
  QORListValQORISpecObject_var picked;  // faces, edges and vertices that they use
  Objects constraints;                  // among them
  Objects sketches;                     // of the moved shapes
  Objects bereft;                       // names of faces, edges and vertices that went with a shape to another part
};
}  // namespace

class QORMfSuccession : public qor::Answers<qor::Object, QORISuccession> {
  QOR_CLASS(QORMfSuccession, QORBaseUnknown)

  std::function<void()> LeadOver(const QORListValQORBaseUnknown_var& originals,
                                 const QORListValQORBaseUnknown_var& copies) override {
    return [handover = std::make_shared<Handover>(originals, copies)] { handover->Confirm(); };
  }
};
QOR_REGISTER(QORMfSuccession, DataExtension, "RidadudovaZavuzaz", "QORPrtCont")
QOR_ANSWERS(QORMfSuccession, QORISuccession)

// Holders only list their members, and the order in a body is that of its chain.
static bool IsMembership(const QORISpecAttribute_var& link) {
  QORISpecObject_var owner = link->GetOwner();
  TCKind kind = link->GetType() == tk_list ? link->GetElementType() : link->GetType();
  return kind != tk_specobject || QORIFederate_var(owner) ||
         (QORIShapeFeatureBody_var(owner) && link->GetName() == MaResultIN);
}

static bool IsLookUp(const QORISpecAttribute_var& link) {
  return link->GetName() == MaSupport && QORIMfBRep_var(link->GetOwner());
}

static void Replace(const QORISpecAttribute_var& link, const QORISpecObject_var& old, const QORBaseUnknown_var& made) {
  if (link->GetType() != tk_list) return void(link->SetSpecObject(made));
  for (int i = 1; i <= link->Size(); ++i)
    if (link->GetSpecObject(i) == old) link->SetSpecObject(made, i);  // positions count: labels name features by them
}

bool Handover::IsMoved(Feature feature) const {
  for (; feature; feature = feature->GetFather())
    if (moved.count(feature->GetImpl())) return true;
  return false;
}

QORListValQORISpecAttribute_var Handover::LinksFromOutside(const Feature& original) const {
  QORListValQORISpecAttribute_var links;
  for (const QORISpecAttribute_var& link : qor::LinksTo(original, QORISpecObject::ClassName())) {
    Feature owner = link->GetOwner();
    if (!IsMoved(owner) && !qor::IsInClipboard(owner) && !IsMembership(link) && !IsLookUp(link)) links.Append(link);
  }
  return links;
}

// A sketch stays for whatever else is made from it. Its elements are led over only where they name what its shape made
// from them.
static bool OutlivesItsShape(QORISpecObject_var feature) {
  while (feature && !QORISketch_var(feature)) feature = feature->GetFather();
  return feature && QORIShapeFeatureBody_var(feature->GetFather());
}

void Handover::Follow(const Feature& owner) {
  Feature known = owner;
  for (Feature step = owner; step && !QORIBasicTool_var(step) && !QORIPrtPart_var(step); step = step->GetFather()) {
    if (QORIMfBRep_var(step)) picked.AppendOnce(step);
    if (QORICst_var(step)) constraints.AppendOnce(step);
    known = step;
  }
  QORIUpdateError_var errors = known;
  if (!errors || !errors->TestExistingUpdateError()) followers.AppendOnce(known);
}

QORISpecObject_var Handover::SuccessorOf(const Feature& original) const {
  int position = original ? leaving.Locate(original) : 0;
  return position ? staying[position] : nullptr;
}

// That is a shape, or what it gives out at present.
void Handover::LeadSupport(const QORIMfBRep_var& selection) const {
  QORISpecAttribute_var result = Feature(selection)->GetAttribute(MaSupport)->GetReferred();
  Feature copy = SuccessorOf(result ? Feature(result->GetOwner()) : selection->GetSupport());
  if (copy && result)
    selection->SetSupport(QORBaseUnknown_var(copy->GetAttribute(result->GetName())));
  else if (copy)
    selection->SetSupport(copy);
}

// Selections are looked up on the result of a shape, whatever they are named by. Shapes before this one select on it,
// too, when it is the last one: they find their faces without it.
void Handover::LeadLookUps(const Feature& original, const Feature& copy) {
  QORIShapeFeatureBody_var shape = original;
  if (!shape) return;
  QORListPtrQORBaseUnknown selections;
  QORMfBRepAnalyseImpact(QORISpecAttrAccess_var(original), selections);
  QORListValQORISpecObject_var before = shape->ListPreviousShapeFeatures();
  for (QORBaseUnknown* given : selections) {
    QORIMfBRep_var selection = qor::Take(given);
    auto holds = [&](const QORBaseUnknown_var& one) { return qor::IsWithin(selection, one); };
    if (!selection || IsMoved(selection) || std::ranges::any_of(before, holds)) continue;
    Follow(selection);
    Feature body = original->GetFather();
    bool takesPlace = copy->GetFather() == body || IsMoved(body) || QORICst_var(Feature(selection)->GetFather());
    if (takesPlace) LeadSupport(selection);
  }
}

// How many of the shapes that the face or edge is named by are moving: all, some or none. It may be looked up on any
// other that still has it.
enum class Share { None, Some, All };

static Share ShareOf(const QORListValQORBaseUnknown_var& moving, const QORIMfBRep_var& selection) {
  QORListValQORISpecObject_var makers;
  Flush(qor::Guard([&] {
    QORINamingContext_var names = QORISpecObject_var(selection)->GetFeatContainer();
    makers = QORMfGetNecessaryFeatures(selection->GetExtendedLabel(), names);
  }));
  auto isMoving = [&](const QORISpecObject_var& maker) {
    return !OnlyEnds(maker, selection) &&
           std::ranges::any_of(moving, [&](const auto& shape) { return qor::IsWithin(maker, shape); });
  };
  const auto count = std::ranges::count_if(makers, isMoving);
  return !count ? Share::None : count == makers.Size() ? Share::All : Share::Some;
}

// Whether a shape stands on moving ones, and goes along as a whole. A chamfer may change an edge that they have with
// the face below. All else has to stand on them alone, or it would change something at its old place behind what was
// made there later.
static Share ShareGoingAlong(const QORListValQORBaseUnknown_var& moving, const QORISpecObject_var& shape) {
  const Share least = shape->IsSubTypeOf("MechanicalContextualFeature") ? Share::Some : Share::All;
  int related = 0, fitting = 0;
  const QORListValQORISpecObject_var selections = qor::DescendantsOf(shape, QORIMfBRep::ClassName());
  for (const QORISpecObject_var& selection : selections) {
    const Share share = ShareOf(moving, selection);
    related += share != Share::None;
    fitting += share >= least;
  }
  return !related ? Share::None : fitting == selections.Size() ? Share::All : Share::Some;
}

// On a face that a later shape made, the copy has to stay behind that. What stands on the original comes there as well,
// in its order. Answers the last of these shapes.
static QORISpecObject_var TakeUsersBehind(const QORISpecObject_var& original, const QORISpecObject_var& copy) {
  QORListValQORBaseUnknown_var moving{original};
  for (QORIShapeFeatureBody_var shape = original; (shape = shape->GetNextShape()) && !(shape == copy);) {
    const Share share = ShareGoingAlong(moving, shape);
    if (share == Share::Some) RefuseFor("CannotFollow", shape);
    if (share == Share::All) moving.Append(shape);
  }
  QORISpecObject_var last = copy;
  for (int i = 2; i <= moving.Size(); ++i) {
    QORIPrtProceduralView_var(moving[i])->Reorder(last);
    last = moving[i];
  }
  return last;
}

// A main body cannot do without its first shape.
static bool MustBeFirst(const QORISpecObject_var& shape) {
  QORIPrtPart_var part = qor::PartOf(shape);
  QORIMechanicalTool_var main = part ? part->GetMainTool() : nullptr;
  return main && main->GetFirstShapeFeature() == shape;
}

// Carries the plane z = 0 onto that of the sketch.
static QORMathTransformation FrameOf(const QORISketch_var& sketch) {
  QORMathPoint origin;
  QORMathDirection h, v;
  sketch->GetPosition(origin, h, v);
  return {QORMath3x3Matrix(h, v, h ^ v), origin - QORMathO};
}

static constexpr double SamePlane = 1e-3;  // in millimetres

// People dragged it a little along its plane, or dimensions brought it back: it still covers a part of its old place.
static bool HardlyMoved(const QORISpecObject_var& original, const QORISpecObject_var& copy) {
  if (!QORMfShapeFeatureCCP::WasPutOnPlace(copy)) return false;
  const QORISketch_var sketch = FavoriteSketches(original).First(), moved = FavoriteSketches(copy).First();
  const QORIGeometricalElement_var drawn = sketch;
  const QORBody_var drawing = drawn ? drawn->GetBodyResult() : nullptr;
  if (!drawing || !moved) return false;
  bool covers = false;
  Flush(qor::Guard([&] {  // it may have lost its plane
    const QORMathTransformation before = FrameOf(sketch), after = FrameOf(moved);
    const QORMathBox place = qor::ExtentOf(drawing, before);
    covers = place.IsIntersecting(qor::ExtentOf(drawing, before * after.Inverse() * before), SamePlane);
  }));
  return covers;
}

// What is built on a shape stays behind it, and what was made there later, such as a hole through it, still changes it
// when it hardly moves. One that is dropped on a face comes to the end of its body, and then goes back to its former
// turn.
static void TakeTurnOf(const QORISpecObject_var& original, const QORISpecObject_var& copy) {
  QORIMechanicalTool_var body = original->GetFather();
  QORIShapeFeatureBody_var shape = copy;
  QORIPrtPart_var part = qor::PartOf(copy);
  if (!QORIShapeFeatureBody_var(original) || !shape || !part || !body || !(copy->GetFather() == body)) return;
  QORISpecObject_var current = part->GetCurrentFeature(), before = shape->GetPreviousShape();
  if (!before) return;
  if (!MustBeFirst(original) && !ShapeOrder(original).FindUserUpTo(before) && !HardlyMoved(original, copy)) return;
  // On a body that was taken in later it has to stay behind that, where what is built on it cannot follow.
  if (IsBuiltOnTakenIn(copy, original) && !IsBuiltOnTakenIn(original, original)) return;
  if (ShapeOrder(copy).FindParentBehind(original)) {
    QORISpecObject_var last = TakeUsersBehind(original, copy);
    return QORIPrtManagement_var(part)->SetCurrentFeature(current == copy ? last : current);
  }
  if (current == copy) current = before;
  if (!(before == original)) QORIPrtProceduralView_var(copy)->Reorder(original);
  ShowBeside(current, copy);
}

static bool IsElsewhere(const QORISpecObject_var& original, const QORISpecObject_var& copy) {
  return !(QORBaseUnknown_var(original->GetFeatContainer()) == QORBaseUnknown_var(copy->GetFeatContainer()));
}

// A shape may be made from the sketch of another one, which stays where it is.
void Handover::AddSketches(const Feature& original, const Feature& copy) {
  QORListValQORISpecObject_var left = FavoriteSketches(original), taken = FavoriteSketches(copy);
  for (int i = 1; i <= std::min(left.Size(), taken.Size()); ++i) {
    if (leaving.Locate(left[i])) continue;
    leaving.Append(left[i]);
    staying.Append(taken[i]);
  }
}

Handover::Handover(const Objects& originals, const Objects& copies) : leaving(originals), staying(copies) {
  for (int i = 1; i <= originals.Size(); ++i) AddSketches(originals[i], copies[i]);
  for (const Objects* list : {&leaving, &staying})
    for (const QORBaseUnknown_var& feature : *list) moved.insert(feature->GetImpl());
  for (const Feature original : originals)
    if (QORISketch_var(original) && OutlivesItsShape(original)) sketches.Append(original);
  for (int i = 1; i <= originals.Size(); ++i)
    if (IsElsewhere(originals[i], copies[i]) && !OutlivesItsShape(originals[i]))
      for (const QORISpecAttribute_var& link : LinksFromOutside(originals[i])) bereft.Append(link->GetOwner());
  for (int i = 1; i <= originals.Size(); ++i) TakeTurnOf(originals[i], copies[i]);
  for (int i = 1; i <= originals.Size(); ++i)
    if (!IsElsewhere(originals[i], copies[i])) DropCopiedFormula(copies[i]);
  for (int i = 1; i <= originals.Size(); ++i)
    if (!IsElsewhere(originals[i], copies[i])) GetTurnUsers()(originals[i], copies[i]);
  std::unordered_set<const QORBaseUnknown*> led;
  for (bool outlives : {false, true})
    for (int i = 1; i <= leaving.Size(); ++i) {
      const bool isAdded = i > originals.Size();
      if (IsElsewhere(leaving[i], staying[i]) || (isAdded || OutlivesItsShape(leaving[i])) != outlives) continue;
      for (const QORISpecAttribute_var& link : LinksFromOutside(leaving[i])) {
        Feature owner = link->GetOwner();
        if (outlives && !led.count(owner->GetImpl())) continue;
        led.insert(owner->GetImpl());
        Follow(owner);
        Replace(link, leaving[i], staying[i]);
      }
    }
  for (int i = 1; i <= originals.Size(); ++i)
    if (!IsElsewhere(originals[i], copies[i])) LeadLookUps(originals[i], copies[i]);
  if (!followers.Size()) return;
  for (int i = 1; i <= leaving.Size(); ++i)
    if (QORISketch_var(leaving[i]) && !IsElsewhere(leaving[i], staying[i])) GetLeadRims()(leaving[i], staying[i]);
}

// Who deletes a shape may keep its sketch. One that moved has it with it, and leaves none behind unless others need
// that.
void Handover::RemoveLeftSketches() const {
  for (const Feature sketch : sketches) {
    auto isUsed = [this](const Feature& element) {
      return std::ranges::any_of(LinksFromOutside(element), [this](const QORISpecAttribute_var& link) {
        return !bereft.Locate(link->GetOwner());
      });
    };
    if (!sketch || isUsed(sketch)) continue;
    if (std::ranges::any_of(qor::DescendantsOf(sketch, QORISpecObject::ClassName()), isUsed)) continue;
    qor::DeleteFeature(sketch);
  }
}

// Where a shape went to another body, a face that was picked on it has nothing left to be found on. It would stay as it
// was without an error.
static bool CanFollow(const QORISpecObject_var& follower, const QORListValQORISpecObject_var& selections) {
  auto isLeft = [&](const QORISpecObject_var& selection) {
    return selection && qor::IsLost(selection->GetAttribute(MaSupport)) && qor::IsWithin(selection, follower);
  };
  if (std::ranges::any_of(selections, isLeft)) return false;
  QORError* error = qor::Guard([&] { follower->Update(nullptr); });
  Flush(error);
  return !error;
}

// The naming graph knows results by the number of their feature. Shapes are built anew, but nothing builds a plane
// again: it takes its result along.
static void TakePlace(const QORISpecObject_var& copy, const QORISpecObject_var& original) {
  if (IsElsewhere(original, copy)) return;
  QORIGeometricalElement_var datum = IsDatum(copy) ? copy : nullptr;
  QORListValQORBaseUnknown_var results;
  if (datum) results = qor::ResultsOf(copy, QORGeometry::ClassName());
  if (results.Size()) datum->DeleteScope();
  qor::TakePlace(copy, original);
  if (results.Size()) datum->CreateScopeAndNodes(&results);
}

void Handover::Confirm() {
  RemoveLeftSketches();
  for (const QORIMfBRep_var selection : picked) {
    if (!selection) continue;
    selection->RetargetSupport();
    Feature(selection)->MarkForRebuild();
  }
  // Before anything is built: results name the features that they come from.
  for (int i = 1; i <= leaving.Size(); ++i) {
    TakePlace(staying[i], leaving[i]);
    for (const QORIFollower_var& follower : qor::FollowersOf(leaving[i])) follower->Follow(staying[i]);
    if (QORIRedrawEvent_var tree = staying[i]) tree->Redraw();
    if (QORISketch_var(leaving[i]) && !IsElsewhere(leaving[i], staying[i])) RememberOriginal(staying[i], leaving[i]);
  }
  for (const Feature follower : followers) {
    if (!follower || CanFollow(follower, picked)) continue;
    RefuseFor("CannotFollow", follower);
  }
  for (const QORICst_var constraint : constraints)  // looks anew for what it is to move
    if (constraint) constraint->SetCstMode(constraint->GetCstMode());
}
