#include "scene/displays/QORExtIVisu.h"

#include "features/QORISpecObject.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/graphic_properties.h"
#include "features/notices/notices.h"
#include "features/notices/representation.h"
#include "features/paths/QORPathElement.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/displays/QORRepPath.h"
#include "scene/displays/QORVisManager.h"
#include "scene/representations/QORRep.h"
#include "system/at_load.h"
#include "system/errors.h"

QOR_REGISTER(QORExtIVisu, Implementation, "Visualization")

QORExtIVisu::~QORExtIVisu() {
  if (rep) rep->LeaveParents();
}

QORIVisu* qor::FindDisplay(QORBaseUnknown* object, const GUID& interfaceId) {
  void* found = nullptr;
  if (!object || object->IsNull() || object->QueryInterface(interfaceId, &found) != S_OK) return nullptr;
  return dynamic_cast<QORIVisu*>(Take(static_cast<QORBaseUnknown*>(found)).Get());
}

// What stands for an object can be copied as such.
QOR_AT_LOAD {
  qor::EnterRepresentations([](const QORBaseUnknown_var& object) -> QORBaseUnknown_var {
    QORIVisu* display = qor::FindDisplay(object, QORI3DGeoVisu::ClassId());
    return display ? qor::Unknown(display->GetRep()) : nullptr;
  });
};

// ---- the representation

QORRep* QORExtIVisu::GetRep() {
  if (QORRep* held = GiveRep()) return held;
  rep = qor::Take(BuildRep());
  if (!rep) return nullptr;
  rep->Revive();
  rep->SetDisplay(life);
  rep->SetModelIdentificator(GetImpl());
  for (QORRep* child : rep->GetChildren()) Connect(*child);
  SetGraphicAttribut();
  return rep;
}

void QORExtIVisu::UnreferenceRep() { rep = nullptr; }

// Notices climb from child to father. Mechanical features find the way up by themselves; for all others the display,
// which knows who shows whom, lays it out.
void QORExtIVisu::Connect(QORRep& child) {
  QORBaseUnknown* shown = child.GetModelIdentificator().GetObject();
  if (!shown || shown == GetImpl()) return;
  QORIModelEvents_var own(GetImpl()), theirs(shown);
  auto isPlain = [](const QORIModelEvents_var& events) {
    return dynamic_cast<QORExtIModelEvents*>(events.Get()) != nullptr;
  };
  if (own && theirs && (isPlain(own) || isPlain(theirs))) own->ConnectTo(shown);
}

void QORExtIVisu::Renew() {
  QORRep_var former = rep;
  UnreferenceRep();
  QORError* error = qor::Guard([&] { GetRep(); });
  if (GiveRep() != former) former->LeaveParents(GiveRep());
  QORVisManager::GetVisManager()->OutdateOverlays();
  if (error) throw error;
}

// ---- notices

static QORVisPropertiesValues Read(auto& properties) {
  QORVisPropertiesValues values;
  properties->GetColor(values.red, values.green, values.blue);
  if constexpr (requires { properties->GetOpacity(); }) values.opacity = properties->GetOpacity();
  if constexpr (requires { properties->GetLineType(); }) {
    values.lineType = properties->GetLineType();
    values.thickness = properties->GetThickness();
  }
  values.shown = properties->GetShowMode();
  values.pickable = properties->GetPickMode();
  return values;
}

namespace {
struct Property {
  QORVisPropertyType type;
  const GUID& id;
  bool (*read)(const QORBaseUnknown_var& source, QORVisPropertiesValues&);
};

template <class I>
bool ReadAs(const QORBaseUnknown_var& source, QORVisPropertiesValues& values) {
  qor::Var<I> properties(source);
  if (!properties) return false;
  values = Read(properties);
  return true;
}

const Property properties[] = {
    {QORVisMesh, IID_QORIMeshGraphicProperties, ReadAs<QORIMeshGraphicProperties>},
    {QORVisEdge, IID_QORIEdgeGraphicProperties, ReadAs<QORIEdgeGraphicProperties>},
    {QORVisLineic, IID_QORILineicGraphicProperties, ReadAs<QORILineicGraphicProperties>},
    {QORVisPoint, IID_QORIPointGraphicProperties, ReadAs<QORIPointGraphicProperties>},
};

const Property* FindProperty(const GUID& id) {
  for (auto& property : properties)
    if (property.id == id) return &property;
  return nullptr;
}
}  // namespace

int QORExtIVisu::ModifyRep(const QORNotification& notice) {
  auto* about = dynamic_cast<const QORModelEntityNotification*>(&notice);
  if (!about || !GiveRep()) return 0;
  if (auto* creation = dynamic_cast<const QORCreate*>(about)) {
    QORIVisu* child = GetDisplayOf(creation->GetObject());
    QORRep* added = child ? child->GetRep() : nullptr;
    if (!added || !rep->AddChild(added)) return 0;
    Connect(*added);
    return 1;
  }
  if (dynamic_cast<const QORDelete*>(about)) {
    if (!about->GetObject()->IsEqual(GetImpl())) return 0;
    GiveRep()->Destroy();
    return 1;
  }
  auto* modification = dynamic_cast<const QORModify*>(about);
  if (!modification || dynamic_cast<const QORModifyUpdate*>(about)) return 0;
  if (dynamic_cast<const QORModifyShowAttribut*>(about)) {
    GiveRep()->SetShowMode(!modification->GetValue());
    return 1;
  }
  if (auto* attributes = dynamic_cast<const QORModifyAttribut*>(about)) {
    const Property* property = FindProperty(attributes->GetInterfaceIID());
    QORVisPropertiesValues values;
    if (!property || !property->read(attributes->GetAttributeSource(), values)) return 0;
    QORRepPath changed;
    QORPathElement path(*attributes->GetPathElement());
    if (!path.Size()) {
      changed.AddRep(GiveRep());
    } else {
      if (!path.FindElement(GetImpl())) path.InitToTopElement();
      BuildRepPath(path, changed);
    }
    if (!changed.GetLeafRep()) return 0;
    std::set<int> elements = changed.GetSubElements();
    if (elements.empty()) elements.insert(0);
    for (int element : elements) SetGraphicAttribut(changed.GetLeafRep(), element, property->type, values);
    return 1;
  }
  Renew();
  return 1;
}

// ---- attributes

void QORExtIVisu::SetGraphicAttribut() {
  if (!rep) return;
  QORBaseUnknown_var object(GetImpl());
  for (auto& property : properties) {
    // White edges, which an object without edge properties answers, could not be told from its faces.
    if (property.type == QORVisEdge && !IsEdgePropertyDefined(object)) continue;
    QORVisPropertiesValues values;
    if (property.read(object, values)) SetGraphicAttribut(rep, 0, property.type, values);
  }
  if (QORIGraphicProperties_var show(object); show) rep->SetShowMode(!show->GetShowAttribut());
}

void QORExtIVisu::SetGraphicAttribut(QORRep* changed, int element, QORVisPropertyType type,
                                     QORVisPropertiesValues& values) {
  changed->ChangeAttributes(type, element, [&](QORGraphicAttributeSet& set) {
    set.SetColorRGBA(values.red, values.green, values.blue, values.opacity);
    set.SetLineType(values.lineType);
    set.SetThickness(values.thickness);
    set.SetShowMode(!values.shown);
    set.SetPickMode(!values.pickable);
  });
  for (QORRep* child : changed->GetChildren()) {
    QORVisPropertiesValues own;
    QORBaseUnknown* shown = child->GetModelIdentificator().GetObject();
    if (!shown || shown == GetImpl() || !properties[type].read(shown, own))
      SetGraphicAttribut(child, element, type, values);
  }
}

// ---- paths

// Objects in between may have no display. A display that is an object of its own, such as a preview, has nobody else
// who would ask for its representation.
int QORExtIVisu::StepDown(QORPathElement& path, QORRepPath& reps,
                          int (QORIVisu::*build)(QORPathElement&, QORRepPath&)) {
  reps.AddRep(GetImpl() == this ? GetRep() : GiveRep());
  while (QORBaseUnknown* next = path.NextChildElement())
    if (QORIVisu* display = GetDisplayOf(next)) return (display->*build)(path, reps);
  return 0;
}

int QORExtIVisu::BuildRepPath(QORPathElement& path, QORRepPath& reps) {
  return StepDown(path, reps, &QORIVisu::BuildRepPath);
}

int QORExtIVisu::BuildHighlightLook(QORPathElement& path, QORRepPath& reps) {
  return StepDown(path, reps, &QORIVisu::BuildHighlightLook);
}

int QORExtIVisu::BuildLookWithin(QORPathElement& path, QORRepPath& reps) {
  int built = QORExtIVisu::BuildHighlightLook(path, reps);
  if (reps.GetLeafRep() == GiveRep() && path.GetLeafElement() != GetImpl()) reps.Clear();
  return built;
}

int QORExtIVisu::DecodeGraphic(QORRepPath& picked, QORPathElement& path) {
  path.AddChildElement(GetImpl());
  while (QORRep* next = picked.NextChildRep()) {
    QORBaseUnknown* shown = next->GetModelIdentificator().GetObject();
    QORIVisu* display = shown && shown != GetImpl() ? GetDisplayOf(shown) : nullptr;
    if (display) return display->DecodeGraphic(picked, path);
  }
  return 0;
}
