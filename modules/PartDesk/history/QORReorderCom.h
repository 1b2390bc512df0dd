#pragma once
// Moves a shape feature to another place in the order in which the part is built: the user picks it, then the feature
// behind which it is to come, and presses OK. Places before what the feature is built on, or behind what is built on
// it, are marked in the specification tree and refused.
#include <optional>

#include "PartDesk/services/CurrentForNow.h"
#include "PartDesk/updates/QORMMUIForHL.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORStateCommand.h"
#include "features/QORISpecObject.h"

class QORFrmNotify;
class QORPrtMergFeat;

class QORReorderCom : public QORStateCommand {
 public:
  QORReorderCom();

  void BuildGraph() override;
  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;

  int IsUndoneByCancel() const override { return 1; }

  const char* GetResourceFilename(int level) override;

 private:
  using Features = QORListValQORISpecObject_var;

  bool Init(void*);
  bool ActLocFeat(void*);
  bool WarningHide(void*);
  bool CheckChildren(void*);
  bool Reorder(void*);

  const char* ReasonToStay() const;  // key of a text; null for a feature that can move

  // The places where the feature cannot go: before what limits its position, and where its kind does not belong.
  void ConstructionDeLocList(const Features& parents);
  void ConstructionDeLocListPol(bool isLimited);
  void ForbidOtherBodies();
  void ForbidOtherTurns();
  bool BreaksFirstShape() const;
  void MarkForbidden();

  void BuildWarning(const QORUnicodeString& first, const QORUnicodeString& second, const char* key);
  void OfferChildren();
  Features ListChildrenToMove() const;
  void KeepLastInWork();

  Features LocList, children;  // forbidden places; what moves along
  QORIPrtPart_var part;
  QORISpecObject_var feature, location, inWork;  // the last one as it is without the command
  std::optional<CurrentForNow> tried;            // the place, which people see meanwhile
  QORMMUIForHL childrenHighlight, forbiddenMarks;

  // They belong to the command, as its children.
  QORPrtMergFeat* panel;
  QORFrmNotify* warning;
  QORPathElementAgent *shapeAgent = nullptr, *locationAgent = nullptr;
  QORDialogAgent *okAgent = nullptr, *cancelAgent = nullptr, *warningAgent = nullptr, *childrenAgent = nullptr;
};
