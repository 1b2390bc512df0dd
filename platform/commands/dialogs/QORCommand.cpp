#include "commands/dialogs/QORCommand.h"

#include <algorithm>

#include "commands/headers/delivery.h"
#include "commands/history/turn.h"

QOR_REGISTER(QORCommand, Implementation, "CommandKit")

namespace qor {
Kind::Kind(const QORNotification* notification) {
  if (!notification) return;
  if (notification->GetMetaObject() == QORNotification::MetaObject())
    itself = notification;
  else
    className = notification->IsA();
}

bool Kind::Fits(const QORNotification* notification) const {
  if (itself) return itself == notification;
  return className.empty() || notification->IsAKindOf(className.c_str());
}
}  // namespace qor

QORCommand::QORCommand(QORCommand* father, const QORString& name, QORCommandMode mode) : name(name), mode(mode) {
  SetFather(father);
  if (mode != QORCommandBeside) qor::Turn::Get().Built(this);
}

QORCommand::QORCommand(const QORCommand& other) : QORCommand(other.father, other.name, other.mode) {}

QORCommand::~QORCommand() {
  *life = false;
  SetFather(nullptr);
  while (!children.empty()) {
    QORCommand* child = children.back();
    child->SetFather(nullptr);
    if (child->BelongsToFather()) child->Release();
  }
}

void QORCommand::SetFather(QORCommand* given) {
  if (given == father || given == this) return;  // a selector hangs below no other
  if (father) std::erase(father->children, this);
  father = given;
  if (father) father->children.push_back(this);
}

int QORCommand::Activate(QORCommand*, QORNotification*) { return 0; }

int QORCommand::Desactivate(QORCommand*, QORNotification*) { return 0; }

int QORCommand::Cancel(QORCommand*, QORNotification*) { return 0; }

void QORCommand::RequestStatusChange(int) { qor::Turn::Get().Requested(this); }

void QORCommand::RequestDelayedDestruction() { qor::Turn::Get().Destroy(this); }

void QORCommand::SendNotification(QORCommand* receiver, QORNotification* notification) {
  if (notification) qor::Delivery::Send(this, receiver, notification);
}

int QORCommand::AnalyseNotification(QORCommand*, QORNotification* notification) {
  qor::Delivery::GoOn(this, notification);
  return 0;
}

QORBaseUnknown* QORCommand::SendCommandSpecificObject(const char*, QORNotification*) { return nullptr; }

// The names of the classes, from the object's own upwards.
const char* QORCommand::GetResourceFilename(int level) {
  auto* type = GetMetaObject();
  while (level-- > 0 && type->base) type = type->base;
  return type->name.c_str();
}
