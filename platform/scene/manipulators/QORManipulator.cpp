#include "scene/manipulators/QORManipulator.h"

#include <algorithm>

#include "commands/history/turn.h"
#include "scene/QOR2DIndication.h"
#include "scene/QOR2DIndicator.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QORSelector.h"
#include "scene/viewers/QORViewer.h"

QOR_REGISTER(QORManipulator, Implementation, "Visualization")
QOR_REGISTER(QORSelector, Implementation, "Visualization")
QOR_REGISTER(QOR2DIndicator, Implementation, "Visualization")
QOR_REGISTER(QOR2DIndication, Implementation, "Visualization")

// One object of each class stands for it.
#define GETTER(N)                             \
  QORNotification* QORManipulator::Get##N() { \
    static auto* example = new N(nullptr, 0); \
    return example;                           \
  }
GETTER(QORPreactivate)
GETTER(QOREndPreactivate)
GETTER(QORMove)
GETTER(QORActivate)
GETTER(QOREndActivate)
GETTER(QOREdition)
GETTER(QOREndEdition)
GETTER(QORContext)
GETTER(QOREndContext)
#define OWN(N) QOR_REGISTER(N, Implementation, "Visualization") GETTER(N)
OWN(QORBeginManipulate)
OWN(QORManipulate)
OWN(QOREndManipulate)
OWN(QORBeginPreDrop)
OWN(QORPreDrop)
OWN(QOREndPreDrop)
OWN(QORDrop)

static std::vector<QORManipulator*>& All() {
  static std::vector<QORManipulator*> all;
  return all;
}

QORManipulator::QORManipulator(QORCommand* father, const QORString& name)
    : QORCommand(father, name), home(&qor::CurrentCommands()) {
  All().push_back(this);
}

QORManipulator::~QORManipulator() { std::erase(All(), this); }

void QORManipulator::AttachTo(QORBaseUnknown* one) {
  if (one && !std::count(held.begin(), held.end(), one->GetImpl())) held.push_back(one->GetImpl());
}

void QORManipulator::DetachFrom(QORBaseUnknown* one) {
  if (one) std::erase(held, one->GetImpl());
}

QORManipulator* QORManipulator::Find(const std::string& name) {
  auto found = std::find_if(All().rbegin(), All().rend(), [&](auto* one) {
    return one->home == &qor::CurrentCommands() && one->GetName() == name.c_str();
  });
  return found == All().rend() ? nullptr : *found;
}

QORManipulator* QORManipulator::FindOf(const QORRep& rep) {
  for (auto* one : All())
    for (const QORBaseUnknown* known : one->held)
      if (known == &rep || known == rep.GetModelIdentificator().GetObject()) return one;
  return nullptr;
}

QORManipulator* QORManipulator::Find(const qor::Picked& picked) {
  if (!picked.reps) return nullptr;
  QORRepPath reps(*picked.reps.operator->());
  reps.InitToLeafRep();
  while (QORRep* rep = reps.NextFatherRep())
    if (QORManipulator* one = FindOf(*rep)) return one;
  return nullptr;
}

bool QORManipulator::IsHandle(const QORRep& rep) {
  const QORManipulator* one = FindOf(rep);
  return one && !one->TakesDrops();
}

void QORManipulator::GiveUp(const qor::Picked& start) {
  givenUp = true;
  MoveTo(start);
  End(start);
  givenUp = false;
}

QORBaseUnknown* QORManipulator::SendCommandSpecificObject(const char* className, QORNotification* notification) {
  auto give = [](QORBaseUnknown* object) {
    if (object) object->AddRef();
    return object;
  };
  std::string wanted = className;
  if (wanted == QORPathElement::ClassName()) return give(under.path);
  if (wanted == QORRepPath::ClassName()) return give(under.reps);
  if (wanted == QOR2DIndication::ClassName()) {
    // In a plane the ray through a pixel stands on it.
    QORMathPoint2Df position(float(under.eye.GetX()), float(under.eye.GetY()));
    return qor::Unknown(new QOR2DIndication(position, {under.x, under.y}));
  }
  return QORCommand::SendCommandSpecificObject(className, notification);
}

void QORManipulator::Send(QORInteractiveNotification* notification) {
  notification->SetModifier(under.modifier);
  if (under.viewpoint) {
    const double point[3] = {under.eye.GetX(), under.eye.GetY(), under.eye.GetZ()};
    const double sight[3] = {under.sight.GetX(), under.sight.GetY(), under.sight.GetZ()};
    notification->SetPoint(point, sight);
  }
  SendNotification(this, notification);
}

QOR2DIndicator::QOR2DIndicator(QORCommand* father, const QORString& name, QOR2DViewpoint* viewpoint, int, int)
    : QORManipulator(father, name), viewpoint(viewpoint) {}

QOR2DIndicator::~QOR2DIndicator() {
  QORViewer* viewer = viewpoint ? viewpoint->GetViewer() : nullptr;
  for (int placement : {QORViewer::Background, QORViewer::Foreground})
    if (viewer && viewer->GetIndicator(placement) == this) viewer->SetIndicator(nullptr, placement);
}
