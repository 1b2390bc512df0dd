#pragma once
// A header whose availability follows the state of the part. It belongs to the editor that was current when it was
// made: the manager of that editor keeps it up to date.
#include "PartDesk/workshop/QORMMUIModifyModel.h"
#include "commands/headers/QORCommandHeader.h"

class QORIMMUICmdHeaderManager;

class QORMMUIModelHeader : public QORCommandHeader {
  QOR_CLASS(QORMMUIModelHeader, QORCommandHeader)

  // What the command needs. All other modes are always available.
  enum Mode {
    NeedsBody = 0,
    NeedsSketch = 1,
    NeedsSolid = 2,
    NeedsSketchAndPlace = 3,  // the first shape of the main body must bring material
    NeedsSolidInMainBody = 4,
    NeedsAnySolid = 6,
    NeedsSketchAndSolid = 10,
    NeedsFoldplate = 40,
    NeedsMainBody = 41
  };

  QORMMUIModelHeader(const QORString& identifier, const QORString& deliverable, const QORString& commandClass,
                     void* argument, int mode);
  QORMMUIModelHeader(const QORMMUIModelHeader&) = delete;
  ~QORMMUIModelHeader() override;

  void Update(const QORMMUIModifyModel& model);

  void SetManager(QORIMMUICmdHeaderManager* given) { manager = given; }  // told by the manager; null when that is gone

 private:
  int mode;
  QORIMMUICmdHeaderManager* manager = nullptr;
};
