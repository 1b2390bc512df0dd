#pragma once
// The state of a part, as far as commands depend on it. A field is -1 until it was worked out.
#include "system/events.h"

class QORMMUIModifyModel : public QORNotification {
  QOR_CLASS(QORMMUIModifyModel, QORNotification)

  struct State {
    int mainBodyCurrent = -1;
    int currentBodyHasResult = -1;
    int anyBodyHasResult = -1;  // of the part
    int sketchCount = -1;       // in bodies; 2 stands for more
    int currentIsBody = -1;
    int foldplatePart = -1;     // sheet metal
    int foldplateCaution = -1;  // which asks for care now
    bool operator==(const State&) const = default;
  };

  QORMMUIModifyModel() = default;

  explicit QORMMUIModifyModel(const State& state) : state(state) {}

  const State& GetState() const { return state; }

 private:
  State state;
};
