#include "PartDesk/moving/CmdMoveGeom.h"

#include "PartDesk/moving/MoveGroup.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORCSO.h"
#include "scene/QORISelectMove3D.h"

QOR_REGISTER(CmdMoveGeom, Implementation, "RidadudovaZavuzazUI")

CmdMoveGeom::CmdMoveGeom() : CmdMoveGeom(nullptr, nullptr) {}

CmdMoveGeom::CmdMoveGeom(const QORISpecObject_var& moved, const QORISpecObject_var& replacing)
    : QORCommand(nullptr, "CmdMoveGeom", QORCommandBeside), moved(moved), replacing(replacing) {
  RequestStatusChange(0);
}

bool CmdMoveGeom::IsAbout(const QORPathElement& path) const {
  if (AreBodiesMoved()) return QORPathElement(path).FindElement(moved->GetImpl());
  QORBaseUnknown_var mover = qor::Take(path.Search(QORISelectMove3D::ClassId()));
  return mover && mover->IsEqual(moved);
}

int CmdMoveGeom::Activate(QORCommand*, QORNotification*) {
  RequestDelayedDestruction();
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor || (!moved && !replacing)) return 0;
  QORCSO* selection = editor->GetCSO();
  for (int i = selection->GetSize(); moved && i >= 1; --i) {
    QORBaseUnknown_var selected = (*selection)[i];
    auto* path = dynamic_cast<QORPathElement*>(selected->GetImpl());
    if (path && IsAbout(*path)) selection->RemoveElement(selected);
  }
  if (QORPathElement_var path = PathInEditor(replacing)) selection->AddElement(path);
  return 0;
}
