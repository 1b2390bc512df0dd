#include "commands/agents/QORPathElementAgent.h"

#include <algorithm>

#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathVector.h"
#include "commands/agents/QORIndicatePathElement.h"
#include "commands/agents/QORSelectPathAgent.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/followed.h"
#include "features/QORISpecObject.h"

QOR_REGISTER(QORAcquisitionAgent, Implementation, "DialogEngine")
QOR_REGISTER(QORPathElementAgent, Implementation, "DialogEngine")
QOR_REGISTER(QORSelectPathAgent, Implementation, "DialogEngine")
QOR_REGISTER(QORIndicatePathElement, Implementation, "DialogEngine")

QORAcquisitionAgent::QORAcquisitionAgent(const QORString& name, unsigned long long behavior)
    : QORDialogAgent(name, behavior) {}

int QORAcquisitionAgent::DecodeNotification(QORCommand* from, QORNotification* notification) {
  if (auto* input = dynamic_cast<QORInteractiveNotification*>(notification)) value.modifier = input->GetModifier();
  return QORDialogAgent::DecodeNotification(from, notification);
}

QORPathElementAgent::QORPathElementAgent(const QORString& name, const char* elementType, unsigned long long behavior)
    : QORAcquisitionAgent(name, behavior) {
  if (elementType) SetElementType(elementType);
}

QORPathElementAgent::~QORPathElementAgent() { RemoveFromHSO(); }

void QORPathElementAgent::SetElementType(const char* type) { SetOrderedTypeList({type}); }

void QORPathElementAgent::AddElementType(const char* type) {
  types.push_back(type);
  ordered = false;
}

void QORPathElementAgent::SetOrderedTypeList(const std::vector<const char*>& list) {
  types.assign(list.begin(), list.end());
  ordered = true;
}

QORString QORPathElementAgent::GetElementType(int position) const {
  return position >= 1 && position <= int(types.size()) ? types[position - 1] : QORString();
}

// Several agents may share a filter: it sees the one that asks.
void QORPathElementAgent::SetFilter(QORAcquisitionFilter* given) {
  filter = nullptr;
  if (!given) return;
  given->agent = this;
  filter = [this, given] {
    given->agent = this;
    return given->GetStatus() != 0;
  };
}

QORPathElement* QORPathElementAgent::GetValue() const { return value.paths.empty() ? nullptr : value.paths.back(); }

QORBaseUnknown* QORPathElementAgent::GetElementValue() {
  QORPathElement* path = GetValue();
  if (!path) return nullptr;
  Match match = Find(path);
  return match.position ? match.object : path->GetLeafElement();  // a processed path ends with what was meant
}

QORSO* QORPathElementAgent::GetListOfValues() {
  if (value.paths.empty()) return nullptr;
  list = qor::Take(new QORSO);
  for (const auto& path : value.paths) list->AddElement(path);
  return list;
}

void QORPathElementAgent::SetValue(const QORPathElement_var& path) {
  value.paths = {path};
  value.picked = value.paths;
  SetState(Valued);
}

void QORPathElementAgent::PutIntoHSO() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return;
  for (const auto& path : value.paths)
    if (editor->GetHSO()->AddElement(path, 0)) shown.push_back(path);
  editor->GetHSO()->DispatchChange();
}

void QORPathElementAgent::RemoveFromHSO() {
  auto gone = std::exchange(shown, {});
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor || gone.empty()) return;
  for (const auto& path : gone) editor->GetHSO()->RemoveElement(path, 0);
  editor->GetHSO()->DispatchChange();
}

// ---- what the user points at

QORBaseUnknown_var QORPathElementAgent::Answer(QORBaseUnknown* object, const char* type) const {
  return object->IsAKindOf(type) ? QORBaseUnknown_var(object) : qor::Take(object->QueryInterface(type));
}

QORPathElementAgent::Match QORPathElementAgent::Find(QORPathElement* path) const {
  if (types.empty()) return {path->GetLeafElement(), 1};
  QORPathElement walk(*path);
  auto nearest = [&](auto&& typeOf) -> Match {
    walk.InitToLeafElement();
    while (QORBaseUnknown* object = walk.NextFatherElement())
      if (int position = typeOf(object)) return {object, position};
    return {};
  };
  if (!ordered)
    return nearest([&](QORBaseUnknown* object) {
      auto type = std::find_if(types.begin(), types.end(), [&](const QORString& t) { return bool(Answer(object, t)); });
      return type == types.end() ? 0 : int(type - types.begin()) + 1;
    });
  for (int position = 1; position <= int(types.size()); ++position)
    if (Match match = nearest([&](auto* object) { return Answer(object, types[position - 1]) ? position : 0; });
        match.position)
      return match;
  return {};
}

static QORPathElement CutBelow(QORPathElement path, const QORBaseUnknown* object) {
  while (path.Size() && path.GetLeafElement() != object) {
    path.InitToLeafElement();
    path.NextFatherElement();
    path.RemoveElement();
  }
  return path;
}

// The filter sees the candidate as the agent's present value, the last one of many. When it is refused, or only looked
// at, the old value returns.
bool QORPathElementAgent::Take(const QORPathElement_var& picked, int modifier, bool keep) {
  if (!picked) return false;
  Match match = Find(picked);
  QORPathElement* candidate = match.position ? CheckPath(picked, match.position) : nullptr;
  if (!candidate) return false;
  Value old = value;
  bool known = false;
  if (!(GetBehavior() & ManyValues) || !modifier) {
    value.picked.clear();
    value.paths.clear();
  }
  QORPathElement meant = CutBelow(*picked.operator->(), match.object);  // whichever of its faces was hit
  for (size_t i = value.picked.size(); i--;)
    if (CutBelow(*value.picked[i].operator->(), Find(value.picked[i]).object) == meant) {
      known = true;
      value.picked.erase(value.picked.begin() + i);
      value.paths.erase(value.paths.begin() + i);
    }
  value.picked.push_back(picked);
  value.paths.push_back(candidate);
  if (candidate != picked.Get()) candidate->Release();
  value.modifier = modifier;
  value.state = Valued;

  bool accepted = !filter || filter();
  if (accepted && keep) {
    QORPathElement* processed = ProcessPath(candidate, match.position);
    if (processed) {
      value.paths.back() = processed;
      if (processed != candidate) processed->Release();
    }
    accepted = processed != nullptr;
  }
  if (!accepted || !keep) {
    value = old;
  } else if (known && modifier > 0) {  // taken out again
    value.picked.pop_back();
    value.paths.pop_back();
  }
  return accepted;
}

int QORPathElementAgent::IsInput(const QORNotification* notification) const {
  auto is = [&](const char* kind) { return notification->IsAKindOf(kind) != 0; };
  bool right = GetBehavior() & RightPick, left = !right || (GetBehavior() & LeftPick);
  if (is(QORContext::ClassName())) return right;
  if (is(QORMove::ClassName())) return (GetBehavior() & FollowMouse) != 0;
  return left && (is(QORActivate::ClassName()) || is(QORMultiSel::ClassName()) || is(QORPreactivate::ClassName()) ||
                  is(QOREndPreactivate::ClassName()));
}

int QORPathElementAgent::DecodeNotification(QORCommand*, QORNotification* notification) {
  auto* input = dynamic_cast<QORInteractiveNotification*>(notification);
  if (!input) return 0;
  bool over = input->IsAKindOf(QORPreactivate::ClassName());
  bool follows = over || input->IsAKindOf(QOREndPreactivate::ClassName()) || input->IsAKindOf(QORMove::ClassName());
  if (follows) {
    bool accepted = over && Take(input->GetPath(), input->GetModifier(), false);
    if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor(); editor && !input->IsAKindOf(QORMove::ClassName())) {
      QORPSO& lit = *editor->GetPSO();
      accepted |= over && lit.IsMember(input->GetPath());  // by another agent that waits, too
      lit.Empty(0);
      if (accepted) lit.AddElement(input->GetPath(), 0);
      lit.DispatchChange();
    }
    if (!(GetBehavior() & FollowMouse)) return 0;
    SetState(Followed);
    return 1;
  }
  std::vector<QORPathElement_var> paths{input->GetPath()};
  if (auto* several = dynamic_cast<QORMultiSel*>(input)) paths = several->GetPaths();
  bool taken = false, many = GetBehavior() & ManyValues;
  for (const auto& path : paths) {
    if (taken && !many) break;
    taken |= Take(path, paths.size() > 1 ? -1 : input->GetModifier(), true);
  }
  if (!taken) return 0;
  for (const auto& path : value.paths) qor::Follow(path);
  if (auto* context = dynamic_cast<QORContext*>(input)) menu = context->GetContextualMenu();
  if (GetBehavior() & ShowValue) {
    HideFromHSO();
    ShowInHSO();
  }
  SetState(Valued);
  return 1;
}

// ---- geometry

static QORSelectPathAgent::GeometryReader geometryOf = nullptr;
static QORSelectPathAgent::GeometryPlacer placed = nullptr;

void QORSelectPathAgent::SetGeometryReader(GeometryReader reader) { geometryOf = reader; }

void QORSelectPathAgent::SetGeometryPlacer(GeometryPlacer placer) { placed = placer; }

QORPathElementAgent::Match QORSelectPathAgent::Find(QORPathElement* path) const {
  Match match = QORPathElementAgent::Find(path);
  for (int position = 1; !match.position && !GetElementType(position).IsNull(); ++position)
    if (QORBaseUnknown_var beside = qor::Take(path->SearchObject(GetElementType(position))))
      match = {beside->GetImpl(), position};  // the path keeps it
  return match;
}

QORBaseUnknown_var QORSelectPathAgent::Answer(QORBaseUnknown* object, const char* type) const {
  if (QORBaseUnknown_var direct = QORPathElementAgent::Answer(object, type)) return direct;
  QORBaseUnknown_var geometry = geometryOf ? geometryOf(object) : nullptr;
  return geometry ? QORPathElementAgent::Answer(geometry, type) : nullptr;
}

QORBaseUnknown_var QORSelectPathAgent::DecodeValue() {
  QORBaseUnknown* element = GetElementValue();
  if (!element) return nullptr;
  for (int position = 1; !GetElementType(position).IsNull(); ++position)
    if (QORBaseUnknown_var answer = Answer(element, GetElementType(position)))
      return placed ? placed(answer, GetValue()) : answer;
  return GetElementType(1).IsNull() ? QORBaseUnknown_var(element) : nullptr;
}

// ---- points

QORIndicatePathElement::QORIndicatePathElement(const QORString& name, unsigned long long behavior)
    : QORPathElementAgent(name, nullptr, behavior) {}

QORIndicatePathElement::~QORIndicatePathElement() = default;

void QORIndicatePathElement::SetMathPlane(const QORMathPlane& given) { plane = std::make_unique<QORMathPlane>(given); }

void QORIndicatePathElement::GetCoordinates(double (&coordinates)[3]) const {
  std::copy_n(value.point, 3, coordinates);
}

QORMathPoint QORIndicatePathElement::GetMathPoint() const {
  return QORMathPoint(value.point[0], value.point[1], value.point[2]);
}

// Moves along the sight onto the plane; without one, the point lies on the plane of the view already.
int QORIndicatePathElement::DecodeNotification(QORCommand*, QORNotification* notification) {
  auto* input = dynamic_cast<QORInteractiveNotification*>(notification);
  bool click = input && input->IsAKindOf(QORActivate::ClassName());
  if (!input || (!click && !(GetBehavior() & FollowMouse))) return 0;
  if (input->HasPoint()) {
    const double *p = input->GetPoint(), *s = input->GetSight();
    QORMathPoint point(p[0], p[1], p[2]);
    QORMathVector sight(s[0], s[1], s[2]);
    if (plane) {
      QORMathVector normal = plane->GetNormal();
      double across = sight * normal;
      if (across != 0) point = point + ((plane->GetOrigin() - point) * normal / across) * sight;
    }
    value.point[0] = point.GetX();
    value.point[1] = point.GetY();
    value.point[2] = point.GetZ();
  }
  if (input->GetPath()) {
    value.paths = {input->GetPath()};
    value.picked = value.paths;
  }
  value.modifier = input->GetModifier();
  SetState(click ? Valued : Followed);
  return 1;
}
