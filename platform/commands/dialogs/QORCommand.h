#pragma once
// A command: what the user starts, and every dialog, agent, manipulator and selector, all in one tree of fathers.
#include <memory>
#include <vector>

#include "system/events.h"
#include "system/text.h"

// What a command does to the one that runs when it starts.
enum QORCommandMode {
  QORCommandExclusive = 0,  // ends it
  QORCommandShared = 1,     // suspends it
  QORCommandBeside = 3      // nothing; such a command starts only when it asks for it
};

namespace qor {
class Delivery;
using CommandMethod = std::function<void(QORCommand*, QORNotification*, void*)>;

// Which notifications are meant: all of a class and of those derived from it, told by its name or by any object of it.
// A plain QORNotification stands for itself alone.
class Kind {
 public:
  Kind(std::nullptr_t = nullptr) {}  // all

  Kind(const char* className) : className(className) {}

  Kind(const QORNotification*);
  bool Fits(const QORNotification*) const;
  bool operator==(const Kind&) const = default;

 private:
  std::string className;
  const QORNotification* itself = nullptr;
};

// Knows whether a command still lives, without keeping it alive.
template <class C>
class Weak {
 public:
  Weak(C* command = nullptr) : command(command), life(command ? command->Life() : nullptr) {}

  C* Get() const { return life && *life ? command : nullptr; }

  operator C*() const { return Get(); }

  C* operator->() const { return Get(); }

 private:
  C* command;
  std::shared_ptr<const bool> life;
};
}  // namespace qor

class QORCommand : public QOREventSubscriber {
  QOR_CLASS(QORCommand, QOREventSubscriber)
  static constexpr bool CreatedByName = false;

  explicit QORCommand(QORCommand* father = nullptr, const QORString& name = "", QORCommandMode = QORCommandBeside);
  QORCommand(const QORCommand&);  // a sister: same father, name and mode

  QORCommand& operator=(const QORCommand&) { return *this; }

  ~QORCommand() override;  // deletes its children

  // Called by the frame when the command starts or resumes, is suspended, and ends; 0 = done.
  virtual int Activate(QORCommand* from, QORNotification*);
  virtual int Desactivate(QORCommand* from, QORNotification*);
  virtual int Cancel(QORCommand* from, QORNotification*);

  void RequestStatusChange(int message);  // asks for activation in this turn, whatever the message
  void RequestDelayedDestruction();       // lives until the end of the turn; may be asked again

  QORCommand* GetFather() const { return father; }

  void SetFather(QORCommand*);  // null detaches

  const QORString& GetName() const { return name; }

  QORCommandMode GetMode() const { return mode; }

  // The notification climbs from the receiver to father after father until a callback or an agent takes it. Without a
  // receiver it goes to the selector of the current editor. A widget tells its own events to itself.
  void SendNotification(QORCommand* receiver, QORNotification*);
  // What a receiver does when neither a callback nor an agent took the notification; the base sends it to the father.
  virtual int AnalyseNotification(QORCommand* from, QORNotification*);

  // Subscribes a method (command, notification, data) of this command to what another sends.
  template <class T>
  long AddAnalyseNotificationCB(QORCommand* sender, const qor::Kind& kind,
                                void (T::*method)(QORCommand*, QORNotification*, void*), void* data = nullptr) {
    T* self = static_cast<T*>(this);
    return Hear(
        sender, kind,
        [self, method](QORCommand* from, QORNotification* sent, void* own) { (self->*method)(from, sent, own); }, data);
  }

  long Hear(QORCommand* sender, const qor::Kind&, qor::CommandMethod, void* data = nullptr);
  void RemoveAnalyseNotificationCB(QORCommand* sender,
                                   const qor::Kind& = nullptr);  // without a kind: all of that sender
  void RemoveAnalyseNotificationCB(long identifier);

  // The object of that class that goes with a notification of this command, such as the path under the mouse or the
  // transformation of a manipulator; one reference for the caller, or null.
  virtual QORBaseUnknown* SendCommandSpecificObject(const char* className, QORNotification*);

  // A dialog shows itself while the state command that holds it in a state is in that state, and hides afterwards.
  virtual void Present(int /*shown*/) {}

  // Name of the file that holds the texts of the class: level 0 the own one, above it those of the bases.
  virtual const char* GetResourceFilename(int level);

  // Somebody listens from now on when this command sends such a notification.
  virtual void Awaited(const qor::Kind&) {}

  // 0: somebody else deletes it, as a panel its widgets, whatever their fathers.
  virtual int BelongsToFather() const { return 1; }

  const std::vector<QORCommand*>& GetChildren() const { return children; }

  const std::shared_ptr<bool>& Life() const { return life; }

 protected:
  void SetName(const QORString& given) { name = given; }

 private:
  friend class qor::Delivery;
  struct Heard;
  template <class Fits>
  void EndHearing(Fits&&);

  QORCommand* father = nullptr;
  QORString name;
  QORCommandMode mode;
  std::vector<QORCommand*> children;          // in the order they came
  std::vector<std::shared_ptr<Heard>> heard;  // callbacks, in the order of subscription
  std::shared_ptr<bool> life = std::make_shared<bool>(true);
};
QOR_DECLARE(QORCommand)
