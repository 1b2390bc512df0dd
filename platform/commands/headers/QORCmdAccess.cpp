#include "commands/headers/QORCmdAccess.h"

#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCmdWorkshop.h"
#include "commands/headers/QORCommandHeader.h"

QORCommandHeader* QORCmdStarter::GetHeader() const {
  return QORCommandHeader::GetHeaderFromList(header.IsNull() ? GetName() : header);
}

static void DeleteChain(QORCmdAccess* first) {
  while (first) {
    QORCmdAccess* next = first->GetNext();
    delete first;
    first = next;
  }
}

QORCmdContainer::~QORCmdContainer() { DeleteChain(child); }

void QORCmdContainer::AddChild(QORCmdAccess* access, const QORString& beside) {
  if (!access) return;
  QORCmdAccess* before = beside.IsNull() ? nullptr : GetChild(beside);
  if (!before)
    for (before = child; before && before->GetNext();) before = before->GetNext();
  if (!before) return SetChild(access);
  access->SetNext(before->GetNext());
  before->SetNext(access);
}

QORCmdAccess* QORCmdContainer::GetChild(const QORString& name) const {
  QORCmdAccess* access = child;
  while (access && !(access->GetName() == name)) access = access->GetNext();
  return access;
}

void QORCmdContainer::RemoveChild(const QORString& name) {
  QORCmdAccess* gone = GetChild(name);
  if (!gone) return;
  if (gone == child) {
    SetChild(gone->GetNext());
  } else {
    QORCmdAccess* before = child;
    while (before->GetNext() != gone) before = before->GetNext();
    before->SetNext(gone->GetNext());
  }
  delete gone;
}

void QORCmdContainer::AddView(int shown, int side) {
  Change(view, 1);
  visible = shown;
  position = side;
}

QORCmdWorkshop::~QORCmdWorkshop() {
  delete menu;
  DeleteChain(workbenches);
}

void QORCmdWorkshop::AddWorkbench(QORCmdWorkbench* workbench) {
  QORCmdWorkbench* last = workbenches;
  while (last && last->GetNextWorkbench()) last = last->GetNextWorkbench();
  if (last)
    last->SetNext(workbench);
  else
    workbenches = workbench;
}

QORCmdWorkbench* QORCmdWorkshop::GetWorkbench(const QORString& name) const {
  QORCmdWorkbench* workbench = workbenches;
  while (workbench && !(workbench->GetName() == name)) workbench = workbench->GetNextWorkbench();
  return workbench;
}
