// How hyperlinks look in the viewer: a symbol beside their object, with or without their name.
#include <algorithm>
#include <array>
#include <memory>
#include <utility>

#include "TagLink/display/QORVMKURLGP.h"
#include "TagLink/display/room.h"
#include "TagLink/interfaces/QORIVMKURLLink.h"
#include "commands/history/turn.h"
#include "features/QORIContainer.h"
#include "features/QORIDocEvents.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "products/QORIMovable.h"
#include "products/services.h"
#include "scene/QOR3DAnnotationTextGP.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QOR3DCustomRep.h"
#include "scene/QOR3DMarkerGP.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/displays/QORRepPath.h"
#include "scene/render/BoxRender.h"
#include "scene/render/RayRender.h"
#include "system/settings.h"

QOR_REGISTER(QORVMKURLGP, Implementation, "Marker", "QORNull")

void QORVMKURLGP::ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) {
  float step = render.GetMMFromModelRatio(anchor) * Size;
  for (float steps : {3.0f, 2.0f, 1.0f})
    render.DrawMarker(anchor - (objectRadius + steps * step) * viewpoint.GetSightDirection(), QOR3DMarkerGP::Rings);
}

namespace {
// Before the object, too, and beside the symbol.
class HyperlinkName : public QOR3DAnnotationTextGP {
 public:
  HyperlinkName(const QORMathPointf& at, const QORUnicodeString& name, float objectRadius)
      : QOR3DAnnotationTextGP(at, name, 3), name(name), objectRadius(objectRadius) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override {
    float aside = render.GetMMFromModelRatio(GetPosition()) * QORVMKURLGP::Size;
    QORMathPointf before = GetPosition() - objectRadius * viewpoint.GetSightDirection();
    render.DrawText(before + aside * viewpoint.GetHorizontalDirection(), name.Characters(), GetAnchor());
  }

 private:
  QORUnicodeString name;
  float objectRadius;
};
}  // namespace

static int ReadSetting(const char* key, int otherwise) {
  QORSettingRepository::GetRepository("Sceneroam")->ReadSetting(key, &otherwise);
  return otherwise;
}

// Objects also come and go in assemblies further down, perhaps in windows of their own.
static QORDocument::Documents ListSeen(const QORExtIVisu& display) {
  features::Ref<QORDocument> home = QORDocument::Of(display.GetImpl());
  QORDocument::Documents documents = home->ListShown();
  documents.push_back(home);
  return documents;
}

template <class Display>
static void Follow(Display* display, const QORDocument::Documents& documents,
                   void (Display::*onChange)(const char*, void*, QORNotification*, void*, long)) {
  for (QORDocument* one : documents) {
    QORBaseUnknown_var document(one);
    QORIDocEvents_var events = document;
    if (!events || IsSubscribed(display, document, events->GetPasteEvent())) continue;
    for (const char* event :
         {events->GetAfterUndoRedoEvent(), events->GetCutDeleteEvent(), events->GetPasteEvent(), QORDocument::Closed})
      AddCallback(display, document, event, onChange);
  }
}

class QORVMKURLExtI3DGeoVisu : public QORExtIVisu {
  QOR_CLASS(QORVMKURLExtI3DGeoVisu, QORExtIVisu)

  // Whoever draws it anew gets it as it is now: its object may have moved, gone or come back meanwhile.
  QORRep* GetRep() override {
    UnreferenceRep();
    return QORExtIVisu::GetRep();
  }

  // The symbol is where it was put as long as the object is there, else in the middle of the object.
  QORRep* BuildRep() override {
    bool symbol = ReadSetting("NumUrlSymbol", 1) == 1, name = ReadSetting("NumUrlName", 0) == 1;
    QORIVMKURLLink_var hyperlink(GetImpl());
    QORBaseUnknown_var object = hyperlink ? qor::Take(hyperlink->GetElement()) : nullptr;
    std::unique_ptr<QORRawColldouble> position(object ? hyperlink->GetPosition() : nullptr);
    if (!position || position->Size() < 3 || !(symbol || name)) return nullptr;

    if (!IsUnder(place, GetRoot())) place = FindPlace(object, *position);
    QOR3DRep* shown = place ? PictureOf(object, place) : nullptr;
    if (!shown || IsUnseen(object, place)) return nullptr;
    QORMathPoint at = WherePut(*position, place);
    const QORMathBox faces = RoomOfFaces(object, place);
    const QORMathBox room = faces.IsEmpty() ? RoomOf(*shown) : faces;  // bounding elements of bodies are infinite
    const QORMathPoint within = FrameOf(object, place).Inverse() * at;
    bool isAway = room.IsEmpty() ? !IsOn(at, object, place) : room.DistanceTo(within) > Nearby, isOnFace = false;
    if (room.IsEmpty() && isAway) return nullptr;  // a shape that could not be built has no middle
    if (!room.IsEmpty()) {
      const QORMathPoint middle = FrameOf(object, place) * ((room.GetStartPoint() + room.GetEndPoint()) / 2);
      if (isAway) at = middle;
      isOnFace = at.DistanceTo(middle) > Nearby && IsOnFace(at, object, place);
    }
    QORMathPointf anchor(at);
    float radius = room.IsEmpty() ? 0 : float(room.GetStartPoint().DistanceTo(room.GetEndPoint()) / 2);
    float before = isOnFace ? 0 : radius;
    auto* bag = new QOR3DBagRep(GetImpl());
    if (symbol) Add(*bag, new QORVMKURLGP(anchor, before), 0xF7014600);
    Add(*bag, new HyperlinkName(anchor, name ? hyperlink->GetAlias() : "", before), 0xF6014000);
    bag->SetBoundingElement({anchor, radius});
    bag->SetShowMode(0);
    return bag;
  }

 protected:
  // Both are drawn as lines; other kinds of properties do not matter.
  void SetGraphicAttribut(QORRep*, int, QORVisPropertyType type, QORVisPropertiesValues& look) override {
    if (type != QORVisLineic || !rep) return;
    for (QORRep* child : rep->GetChildren())
      if (auto* custom = dynamic_cast<QOR3DCustomRep*>(child))
        for (int i = custom->GetGPNumber(); i >= 1; --i) Apply(look, custom->GetGPAttributeSet(i));
  }

 private:
  static constexpr double Nearby = 0.01;  // users click on the surface, and numbers are rounded

  // Another place may have its object by now, or have it again.
  void ForgetPlace(const char*, void*, QORNotification*, void*, long) { place = nullptr; }

  QORIProduct_var GetRoot() const { return VMKGiveDocRootProduct(QORDocument::Of(GetImpl())); }

  static bool IsUnder(const QORIProduct_var& product, const QORIProduct_var& root) {
    for (QORIProduct_var step = product; step && !step->IsNull(); step = step->FatherOf())
      if (step == root) return true;
    return false;
  }

  static QORMathPoint PointIn(const QORRawColldouble& position, int first) {
    return {position[first], position[first + 1], position[first + 2]};
  }

  // The symbol moves with its component. Documents of earlier versions only tell where it was in space.
  static QORMathPoint WherePut(const QORRawColldouble& position, const QORIProduct_var& there) {
    return position.Size() < 6 ? PointIn(position, 1) : QORIMovable_var(there)->WorldPlace() * PointIn(position, 4);
  }

  // Of all places where the product has the object, the one that was clicked. Without that, the nearest to the symbol
  // as it was put. Large products take a while to search, so it is kept while things move.
  QORIProduct_var FindPlace(const QORBaseUnknown_var& object, const QORRawColldouble& position) {
    Follow(this, ListSeen(*this), &QORVMKURLExtI3DGeoVisu::ForgetPlace);
    QORIProduct_var root = GetRoot(), component = object, nearest;
    QORIProduct_var holder = component ? component : VMKGiveDocRootProduct(QORDocument::Of(object));
    if (!root || !holder || holder->ReferenceOf() == root->ReferenceOf()) return root;
    QORIProperty_var properties(GetImpl());
    const QORUnicodeString way = properties ? properties->get_property_value(QORIVMKURLLink::Way).GetText() : "";
    const QORMathPoint at = PointIn(position, 1);
    std::pair<bool, double> least;  // the same shape of a neighbour may be nearer to a wall that goes on
    for (const QORIProduct_var instance : QORProdListAllVisualizableInstances(holder)) {
      if (!IsUnder(instance, root)) continue;
      if (component && !(instance->ComponentIn(component->FatherOf()) == component)) continue;
      if (PrdDescribeWay(instance) == way) return instance;
      std::pair distance(!IsOn(at, object, instance), DistanceTo(at, object, instance));
      if (nearest && distance >= least) continue;
      nearest = instance;
      least = distance;
    }
    return nearest;
  }

  // People click on walls that later shapes continue: the body tells whether there is still something. The part would
  // not, as its planes are large.
  static QORBaseUnknown_var BodyOf(const QORBaseUnknown_var& object) {
    QORISpecObject_var body = object;
    if (!body || QORIProduct_var(object)) return object;
    while (body->GetFather() && body->GetFather()->GetFather()) body = body->GetFather();
    return body;
  }

  // Those that a shape has in its body: what it shows itself may be all that the body was after it.
  QORMathBox RoomOfFaces(const QORBaseUnknown_var& object, const QORIProduct_var& there) const {
    const QORBaseUnknown_var body = BodyOf(object);
    if (body == object || !PictureOf(body, there)) return {};
    QORPathElement path(body);
    path.AddChildElement(object);
    path.FindElement(body);
    QORRepPath faces;
    GetDisplayOf(body)->BuildHighlightLook(path, faces);
    const QOR3DViewpoint anywhere;
    qor::BoxRender room(anywhere);
    if (!faces.GetSubElements().empty()) room.DrawPath(faces);
    return room.box;
  }

  // Switched off or hidden, perhaps with what holds it: a shape with its body, a component with its assembly.
  static bool IsUnseen(const QORISpecObject_var& object, const QORIProduct_var& there) {
    auto isUnseen = [](const QORISpecObject_var& step) {
      QORIGraphicProperties_var look = step;
      return step->IsInactive() || (look && !look->GetShowAttribut());
    };
    for (QORISpecObject_var step = object; step && !QORIProduct_var(step); step = step->GetFather())
      if (isUnseen(step)) return true;
    for (QORIProduct_var step = there; step && !step->IsNull(); step = step->FatherOf())
      if (isUnseen(step)) return true;
    return false;
  }

  // What holds the picture of the object there.
  static QORMathTransformation FrameOf(const QORBaseUnknown_var& object, const QORIProduct_var& there) {
    QORIMovable_var frame = QORIProduct_var(object) ? there->FatherOf() : there;
    return frame ? frame->WorldPlace() : QORMathTransformation();
  }

  bool IsOn(const QORMathPoint& point, const QORBaseUnknown_var& object, const QORIProduct_var& there) const {
    return DistanceTo(point, BodyOf(object), there) <= Nearby;
  }

  // There it is seen from before, and hidden from behind. In the middle of the object, or where a wall was that has
  // moved, it has to stand before all of that.
  bool IsOnFace(const QORMathPoint& point, const QORBaseUnknown_var& object, const QORIProduct_var& there) const {
    QOR3DRep* shown = PictureOf(BodyOf(object), there);
    if (!shown) return false;
    const QORMathPoint at = FrameOf(object, there).Inverse() * point;
    const QOR3DViewpoint anywhere;
    return std::ranges::any_of(std::array<QORMathVector, 3>{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}}, [&](const auto& axis) {
      qor::RayRender ray(anywhere, QORMathPointf(at - Nearby * axis), QORMathVectorf(axis));
      ray.facesOnly = true;
      ray.DrawRep(*shown);
      return ray.met && (ray.point - QORMathPointf(at)).Norm() <= Nearby;
    });
  }

  double DistanceTo(const QORMathPoint& point, const QORBaseUnknown_var& object, const QORIProduct_var& there) const {
    QOR3DRep* shown = PictureOf(object, there);
    const QORMathBox room = shown ? RoomOf(*shown) : QORMathBox();
    return room.IsEmpty() ? 0 : room.DistanceTo(FrameOf(object, there).Inverse() * point);
  }

  // A shape that others follow is not drawn until somebody asks. Pictures of the own document may hold this one, and
  // cannot be made for it.
  QOR3DRep* PictureOf(const QORBaseUnknown_var& object, const QORIProduct_var& there) const {
    QORBaseUnknown_var shown = QORIProduct_var(object) ? QORBaseUnknown_var(there) : object;
    QORIVisu* display = GetDisplayOf(shown);
    if (!display) return nullptr;
    bool isOwn = QORDocument::Of(shown) == QORDocument::Of(GetImpl());
    return dynamic_cast<QOR3DRep*>(isOwn ? display->GiveRep() : display->GetRep());
  }

  static void Add(QOR3DBagRep& bag, QORGraphicPrimitive* primitive, unsigned attributes) {
    bag.AddChild(qor::Take<QORRep>(new QOR3DCustomRep(qor::Take(primitive), {attributes, 255})));
  }

  // White is what nobody chose: the colours of symbol and name stay.
  static void Apply(const QORVisPropertiesValues& look, QORGraphicAttributeSet& set) {
    if (look.red != 255 || look.green != 255 || look.blue != 255)
      set.SetColorRGBA(look.red, look.green, look.blue, 255);
    set.SetLineType(look.lineType);
    set.SetThickness(look.thickness);
    set.SetShowMode(!look.shown);
  }

  QORIProduct_var place;  // the component with the object
};
QOR_REGISTER(QORVMKURLExtI3DGeoVisu, DataExtension, "Marker", "QORVMKUrlFeat")
QOR_DISPLAYS(QORVMKURLExtI3DGeoVisu, QORI3DGeoVisu)

// All hyperlinks of a document. Nobody tells them when their objects move, change or are deleted, or when an undo
// brings some of them back. However much changes at once, they are drawn anew for the next picture alone.
class QORVMKURLContainerVisuExt : public QORExtIVisu {
  QOR_CLASS(QORVMKURLContainerVisuExt, QORExtIVisu)

  QORRep* BuildRep() override {
    QORIContainer_var container(GetImpl());
    if (!container) return nullptr;
    const QORDocument::Documents documents = ListSeen(*this);  // it takes a while in a large assembly
    Follow(this, documents, &QORVMKURLContainerVisuExt::OnChange);
    FollowProducts(documents);
    auto* bag = new QOR3DBagRep(GetImpl());
    for (const auto& member : container->ListMembers(QORI3DGeoVisu::ClassName()))
      if (QORIVisu* display = GetDisplayOf(member))
        if (QORRep* shown = display->GetRep()) bag->AddChild(shown);
    if (!std::exchange(isDrawn, true))
      qor::Turn::Get().Soon([this, all = QORBaseUnknown_var(GetImpl())] { DrawAnew(); });
    return bag;
  }

 private:
  void DrawAnew() {
    if (GiveRep() && !GetImpl()->IsNull()) GiveRep()->Destroy();
  }

  void FollowProducts(const QORDocument::Documents& documents) {
    const char* event = QORNotificationDispatcher::GetConnexion();
    for (QORDocument* document : documents) {
      QORIModelEvents_var product = VMKGiveDocRootProduct(document);
      if (product && !IsSubscribed(this, product->GetDispatcher(), event))
        AddCallback(this, product->GetDispatcher(), event, &QORVMKURLContainerVisuExt::OnChange);
    }
  }

  void OnChange(const char*, void*, QORNotification*, void*, long) { DrawAnew(); }

  // In a document that is opened, the picture of the whole product is made around this one: a hyperlink of all of it
  // finds it afterwards.
  bool isDrawn = false;
};
QOR_REGISTER(QORVMKURLContainerVisuExt, DataExtension, "Marker", "VMKUrlContainer")
QOR_DISPLAYS(QORVMKURLContainerVisuExt, QORI3DGeoVisu)
