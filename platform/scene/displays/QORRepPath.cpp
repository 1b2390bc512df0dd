#include "scene/displays/QORRepPath.h"

#include <algorithm>

#include "scene/QORViewpoint.h"

QOR_REGISTER(QORRepPath, Implementation, "Visualization")

void QORRepPath::AddRep(QORRep* rep, int subElement) {
  if (!rep) return;
  if (GetLeafRep() != rep) {
    reps.push_back(rep);
    subElements.clear();
    if (subElement) subElements.insert(subElement);
  } else if (!subElement) {
    subElements.clear();
  } else if (!subElements.empty()) {  // else all of it is named already
    subElements.insert(subElement);
  }
}

void QORRepPath::RemoveRep(QORRep* rep) {
  if (GetLeafRep() == rep) subElements.clear();
  std::erase_if(reps, [&](const QORRep_var& one) { return (QORRep*)one == rep; });
}

void QORRepPath::Clear() {
  reps.clear();
  subElements.clear();
  cursor = -1;
}

// What is drawn here may be held elsewhere, too: by an assembly in another window, say.
void QORRepPath::CompleteToRoot() {
  while (!reps.empty()) {
    auto& parents = reps.front()->GetParents();
    auto shown = std::ranges::find_if(parents, [&](auto* one) { return one->LiesIn(viewpoint->GetRoot()); });
    if (shown == parents.end()) return;
    reps.insert(reps.begin(), *shown);
  }
}

void QORRepPath::SetSubElement(int number) {
  subElements.clear();
  if (number) subElements.insert(number);
}

QORRep* QORRepPath::NextChildRep() {
  if (cursor < GetSize()) ++cursor;
  return At(cursor);
}

QORRep* QORRepPath::NextFatherRep() {
  if (cursor >= 0) --cursor;
  return At(cursor);
}
