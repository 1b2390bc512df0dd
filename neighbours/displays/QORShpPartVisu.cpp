// Shows the solids of a part: the result of each body that no other body takes in. It is drawn anew after each update.
#include <memory>

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "commands/history/turn.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"
#include "features/QORSpecRoot.h"
#include "features/notices/notices.h"
#include "geometry/QORBody.h"
#include "scene/QOR3DBagRep.h"
#include "scene/displays/QORExtIVisu.h"
#include "system/events.h"

class QORShpPartVisu : public QORExtIVisu {
  QOR_CLASS(QORShpPartVisu, QORExtIVisu)

  QORShpPartVisu() { AddCallback(this, GetImpl(), QORSpecRoot::UpdateEvent, &QORShpPartVisu::OnUpdate); }

  QORRep* BuildRep() override;

 private:
  void OnUpdate(const char*, void*, QORNotification*, void*, long);
};
QOR_REGISTER(QORShpPartVisu, DataExtension, "QORShapeDesign", "MechanicalPart")
QOR_DISPLAYS(QORShpPartVisu, QORI3DGeoVisu)

using Attributes = std::unique_ptr<QORListValQORISpecAttribute_var>;
using Objects = std::unique_ptr<QORListValQORBaseUnknown_var>;

// Null for a body that is empty or taken in by another.
static QORBody_var ResultOf(const QORISpecObject_var& body) {
  QORISpecAttribute_var output = body->GetAttribute("ResultOUT");
  if (!output || Attributes(output->InverseAttrLink(QORIPrtBooleanOperation::ClassName(), ""))->Size()) return nullptr;
  QORISpecObject_var solid = output->GetSpecObject();
  Objects bodies(solid ? solid->GetImplementationValue(QORBody::ClassName()) : nullptr);
  return bodies && bodies->Size() ? (*bodies)[1] : nullptr;
}

QORRep* QORShpPartVisu::BuildRep() {
  QORIPrtPart_var part(GetImpl());
  QORListValQORISpecObject_var bodies = part->ListTools();
  if (QORISpecObject_var main = part->GetMainTool(); main && !bodies.Locate(main)) bodies.Append(main);
  auto* bag = new QOR3DBagRep;
  for (const QORISpecObject_var& body : bodies)
    // A solid that cannot be drawn is told and left out: the others are shown, and after the next change it is tried
    // again.
    if (QORBody_var result = ResultOf(body)) qor::Guarded([&] { bag->AddChild(GetDisplayOf(result)->GetRep()); });
  return bag;
}

void QORShpPartVisu::OnUpdate(const char*, void*, QORNotification*, void*, long) {
  QORModify change(GetImpl(), QORModify::ClassId());
  QORIModelEvents_var(GetImpl())->Dispatch(change);
}
