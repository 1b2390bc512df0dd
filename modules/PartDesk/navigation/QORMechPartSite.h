#pragma once
// Remembers which sketch the user left the part for, until he is back.
#include "commands/frame/QORExtInPlaceSite.h"
#include "knowledge/outside/QORISketch.h"

class QORMechPartSite : public QORExtInPlaceSite {
  QOR_CLASS(QORMechPartSite, QORExtInPlaceSite)
  int OnUIDeactivate() override;

  const QORISketch_var& GetSketch() const { return editedSketch; }

  void ResetSketch() { editedSketch = nullptr; }

 private:
  QORISketch_var editedSketch;
};
