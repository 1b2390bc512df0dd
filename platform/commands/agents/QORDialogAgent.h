#pragma once
// An agent waits for the user in a state of a state command and keeps what he gave.
#include "commands/dialogs/QORCommand.h"
#include "features/paths/QORPathElement.h"

class QORDialogState;
class QORStateCommand;

namespace qor {
class Passage;
class StateEngine;
}  // namespace qor

class QORDialogAgent : public QORCommand {
  QOR_CLASS(QORDialogAgent, QORCommand)

  // Bits of the behaviour; all others are stored without effect.
  static constexpr unsigned long long ShowValue = 0x800;     // in the highlighted set, until the next value or the end
  static constexpr unsigned long long FollowMouse = 0x8000;  // moves count as input
  static constexpr unsigned long long ManyValues = 0x40000;
  static constexpr unsigned long long LeftPick = 0x800000;  // with preselection
  static constexpr unsigned long long RightPick = 0x4000000;
  static constexpr unsigned long long PickAndShow = LeftPick | ShowValue;  // what most commands want

  explicit QORDialogAgent(const QORString& name = "", unsigned long long behavior = 0,
                          QORCommandMode mode = QORCommandBeside);

  // Listens from now on when that command (null: any) sends such a notification; may be called again and late.
  void AcceptOnNotify(QORCommand* sender, const qor::Kind&);

  // Makes the present value count as new input. On an agent of a busy command it does so when the command waits.
  void SetValuation();
  virtual void InitializeAcquisition();  // forgets the value; the highlighted set stays

  void SetBehavior(unsigned long long given) { behavior = given; }

  unsigned long long GetBehavior() const { return behavior; }

  void SetRepeatMode(int on) { repeat = on; }  // a command in repeat mode starts over at its end

  int GetRepeatMode() const { return repeat; }

  enum State { Empty = 0, Followed = 2, Valued = 3 };

  int GetValuationState() const { return value.state; }

  int IsFresh() const { return fresh; }  // given since the command last left a state that holds this agent

  virtual int IsOutputSet() const { return fresh && value.state == Valued; }

  // Takes a notification that the agent accepted; 0 when it gives no value.
  virtual int DecodeNotification(QORCommand* from, QORNotification*);

  QORNotification* GetNotification() const { return notification; }  // the one being taken, else null

 protected:
  // Listened to without AcceptOnNotify, as picks are by the agents for them.
  virtual int IsInput(const QORNotification*) const { return 0; }

  virtual void ShowInHSO() {}

  virtual void HideFromHSO() {}

  void SetState(int state);  // of the value just taken, which is new input

  struct Value {
    int state = Empty;
    std::vector<QORPathElement_var> picked, paths;  // as they came, and as the agent keeps them
    int modifier = 0;
    double point[3] = {};
  };

  Value value;

 private:
  friend class qor::StateEngine;

  struct Accepted {
    bool any;  // sender
    qor::Weak<QORCommand> sender;
    qor::Kind kind;
  };

  struct Keep {  // what an undone step brings back
    Value value;
    bool fresh;
  };

  bool Accepts(const qor::Passage&, bool named) const;

  Keep GetKeep() const { return {value, fresh}; }

  void SetKeep(const Keep&);

  std::vector<Accepted> accepted;
  unsigned long long behavior;
  int repeat = 0;
  bool fresh = false;
  QORNotification* notification = nullptr;
};
QOR_DECLARE(QORDialogAgent)
