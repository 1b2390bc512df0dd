// Inserts a body, a geometrical set or an open feature where work goes on in the part, and goes on in it.
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/updating.h"
#include "PartDesk/workshop/QORMmuWorkshopServices.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/ZALVOBodies.h"
#include "PartFacets/interfaces/ZALVOBody.h"
#include "PartFacets/interfaces/ZALVOHybridBodies.h"
#include "PartFacets/interfaces/ZALVOHybridBody.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "commands/workshops/factory.h"
#include "features/QORIDescendants.h"
#include "scripting/QORIExecLogEnv.h"

class QORPrtDefFeat : public QORCommand {
 public:
  // "PRTTool", "HSXTool" or "OpenFeature".
  explicit QORPrtDefFeat(QORString* argument)
      : QORCommand(nullptr, "QORPrtDefFeat", QORCommandExclusive), kind(argument ? *argument : QORString()) {}

  int Activate(QORCommand*, QORNotification*) override;

 private:
  void Insert(const QORIPrtPart_var& part);

  QORString kind;
};
QOR_COMMAND(QORPrtDefFeat, QORString*)

// As people see it. Behind the bodies of a part stand its properties and axis systems, which are shown elsewhere.
static bool StandsAtEnd(const QORISpecObject_var& made) {
  const QORListValQORISpecObject_var siblings = qor::ChildrenOf(made->GetFather());
  const bool isInPart = !!QORIPrtPart_var(made->GetFather());
  for (int i = siblings.Size(); i > 0 && !(siblings[i] == made); --i)
    if (QORIBasicTool_var(siblings[i]) || (!isInPart && QORIGeometricalElement_var(siblings[i]))) return false;
  return true;
}

// As a call on the collection of the owner; nothing when scripts see none there, or would put it elsewhere: they add at
// the end.
template <class Collection, class Member>
static void RecordAdd(const QORBaseUnknown_var& owner, const QORISpecObject_var& made) {
  QORICallTrac2* call = QORIExecLogEnv::QueryActiveLog2();
  if (!call || !StandsAtEnd(made)) return;
  qor::Var<Collection> collection = owner;
  qor::Var<Member> member = made;
  if (!collection || !member) return;
  call->SetMethod("Add", 1);
  call->SetInterface(Collection::ClassName());
  call->SetReceiver(collection);
  call->SetObject(1, member, 0);
  QORIExecLogEnv::InsertLogItem(call);
}

int QORPrtDefFeat::Activate(QORCommand*, QORNotification*) {
  uiTrace("QORPrtDefFeat::Activate ", kind);
  RequestDelayedDestruction();
  QORIPrtPart_var part = qor::Take(QORMMUIServices::UIActivePath().Search(QORIPrtPart::ClassId()));
  if (part) Insert(part);
  UpdateAfterChange(nullptr);
  return 0;
}

// Bodies do not stand in bodies: there the new one goes to the end of the part.
void QORPrtDefFeat::Insert(const QORIPrtPart_var& part) {
  QORISpecObject_var current = part->GetCurrentFeature(), father = current ? current->GetFather() : nullptr, made;
  QORIMechanicalRootFactory_var factory = QORMMUIServices(part).Container();
  if (!father || !factory) return;
  bool inPart = !!QORIPrtPart_var(father), inSet = !!QORIHSXTool_var(father), inBody = !!QORIMechanicalTool_var(father);
  if (kind == "HSXTool" && (inPart || inBody || inSet)) {
    made = factory->CreateHSXToolAfter("", current);
    RecordAdd<ZALVOHybridBodies, ZALVOHybridBody>(father, made);
  }
  if (kind == "PRTTool") {
    bool besideCurrent = inPart || inSet;
    made = besideCurrent ? factory->CreateToolAfter("", current) : factory->InsertTool("", part, 0);
    RecordAdd<ZALVOBodies, ZALVOBody>(besideCurrent ? father : QORISpecObject_var(part), made);
  }
  if (kind == "OpenFeature" && inBody) made = factory->CreateOpenFeature("", father, current);
  if (!made) return;
  QORIPrtManagement_var(part)->SetCurrentFeature(made);
  QORMmuWorkshopServices::SetWorkbenchFromObject(made);
}
