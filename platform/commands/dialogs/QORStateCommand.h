#pragma once
// A command written as a graph of states: agents take what the user does, transitions react to it.
//
//   void Hole::BuildGraph() {
//     face = new QORPathElementAgent("Face", "QORPlane", QORDialogAgent::PickAndShow);
//     AddCSOClient(face);                                  // a face selected before will do
//     QORDialogState* pick = GetInitialState("PickFace");  // the name is the key of the prompt
//     pick->AddDialogAgent(face);
//     AddTransition(pick, nullptr, IsOutputSetCondition(face), Action(&Hole::Drill));
//   }
#include <memory>

#include "commands/dialogs/QORDialogTransition.h"
#include "commands/dialogs/notifications.h"

class QORStateCommand : public QORDialogAgent {
  QOR_CLASS(QORStateCommand, QORDialogAgent)

  explicit QORStateCommand(const QORString& name = "", unsigned long long behavior = 0,
                           QORCommandMode mode = QORCommandExclusive);
  explicit QORStateCommand(QORCommandMode mode);
  QORStateCommand(const QORStateCommand&);  // without the graph

  QORStateCommand& operator=(const QORStateCommand&) { return *this; }

  ~QORStateCommand() override;

  virtual void BuildGraph() {}  // called once, before anything runs

  // The graph. States belong to the command; names may repeat and may be empty.
  QORDialogState* GetInitialState(const QORString& text = "");  // made on the first call
  void SetInitialState(QORDialogState*);
  QORDialogState* AddDialogState(const QORString& text);
  QORDialogState* AddDialogState(QORDialogState*);
  QORDialogState* GetCancelState();  // leads to the end, as a cancelled command
  // Tried in the order added; the first whose condition holds fires. No target: the command ends.
  QORDialogTransition* AddTransition(QORDialogState* from, QORDialogState* to,
                                     const QORDialogCondition& condition = nullptr,
                                     const QORDialogAction& action = nullptr);
  void AddTransition(QORDialogTransition*);

  QORDialogState* GetCurrentState() const;       // null before the start and after the end
  QORNotification* GetLastNotification() const;  // the one being handled, else null
  void AddCSOClient(QORDialogAgent*);            // takes from the selection made before the command started
  // Takes back all that was done since the start, after Cancel. Whoever is sure of that asks at once: until the end, or
  // until he changes his mind, nothing of it is in files that are saved.
  void ExecuteUndoAtEnd();
  virtual unsigned char NoUndoAtEnd(void* = nullptr);  // keeps it after all

  // 1: the same when the command is cancelled, while what it completes stays.
  virtual int IsUndoneByCancel() const { return 0; }

  // Conditions. The first two hold only while the agent's value is new input.
  static QORDialogCondition IsOutputSetCondition(QORDialogAgent*);
  QORDialogCondition IsLastModifiedAgentCondition(QORDialogAgent*, const qor::Kind& = nullptr);
  static QORDialogCondition NotCondition(const QORDialogCondition&);
  static QORDialogCondition AndCondition(const QORDialogCondition&, const QORDialogCondition&);
  static QORDialogCondition OrCondition(const QORDialogCondition&, const QORDialogCondition&);

  // A method of this command that takes a void* and answers a truth value; virtual ones are called as overridden.
  template <class T, class R>
  QORDialogCondition Condition(R (T::*method)(void*), void* data = nullptr) {
    return QORDialogCondition([call = Bind(method, data)] { return bool(call()); });
  }

  // Actions: methods of the same form for the way there, for its undo and for its redo. Their answer is not used.
  template <class Do, class Undo = std::nullptr_t, class Redo = std::nullptr_t>
  QORDialogAction Action(Do run, Undo undo = nullptr, Redo redo = nullptr, void* data = nullptr) {
    return QORDialogAction(Step(run, data), Step(undo, data), Step(redo, data));
  }

  static QORDialogAction SequenceAction(const QORDialogAction&, const QORDialogAction&);

  const char* GetResourceFilename(int level) override;
  virtual const char* GetResourceClass(int level);  // prefix of the command's texts in that file
  virtual int IsOtherResourceFile(int level);       // 1 when the file serves others too

  qor::StateEngine& GetEngine() const { return *engine; }  // for the frame

 private:
  template <class T, class R>
  auto Bind(R (T::*method)(void*), void* data) {
    return [self = static_cast<T*>(this), method, data] { return (self->*method)(data); };
  }

  template <class T, class R>
  QORDialogAction::Step Step(R (T::*method)(void*), void* data) {
    return method ? QORDialogAction::Step(Bind(method, data)) : nullptr;
  }

  QORDialogAction::Step Step(std::nullptr_t, void*) { return nullptr; }

  std::unique_ptr<qor::StateEngine> engine;
};
