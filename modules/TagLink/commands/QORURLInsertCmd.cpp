// Edits the hyperlinks of an object in a panel. What the user adds and removes there is done at OK.
#include <filesystem>
#include <sstream>

#include "TagCore/interfaces/QORI3DMarker.h"
#include "TagCore/model/catalog.h"
#include "TagLink/commands/HyperlinkCommand.h"
#include "TagLink/commands/QORURLFilePopup.h"
#include "TagLink/commands/QORURLInsertDialog.h"
#include "TagLink/display/room.h"
#include "TagLink/links/QORURLLink.h"
#include "TagLink/model/model_events.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/QORIProperty.h"
#include "features/QORIRedrawEvent.h"
#include "features/documents/QORDocument.h"
#include "features/notices/graphic_properties.h"
#include "panels/main_window.h"
#include "products/services.h"
#include "scene/QORGraphicElementIntersection.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORIVMKGeoVisu.h"
#include "scene/representations/QORRep.h"
#include "system/catalogs.h"

class QORURLInsertCmd : public HyperlinkCommand {
  QOR_CLASS(QORURLInsertCmd, QORStateCommand)
  QORURLInsertCmd();
  ~QORURLInsertCmd() override;
  void BuildGraph() override;

 private:
  int SetDialogFromObject(void*);
  int TheOKEnd(void*);
  int TheCancelEnd(void*);
  int TestLink(void*);
  int RemoveLink(void*);
  int SelectLink(void*);
  int AliasModification(void*);
  int EditorModification(void*);
  int GetURLFromFSB(void*);
  int ShowFSB(void*);
  int HideFSB(void*);

  void Add(const QORUnicodeString& address);
  void MakeHyperlink();
  QORMathPoint FindAnchor() const;

  qor::Weak<QORURLInsertDialog> dialog;
  qor::Weak<QORURLFilePopup> files;
  QORIURLLinkable_var selected;
  QORIVMKURLLink_var hyperlink;
  QORListValQORUnicodeString additions, removals;
  QORUnicodeString friendlyName;
  bool renamed = false;
};
QOR_REGISTER(QORURLInsertCmd, Implementation, "Marker")
QOR_COMMAND(QORURLInsertCmd)

QORURLInsertCmd::QORURLInsertCmd() : HyperlinkCommand("QORURLInsertCmd") {
  QORMarkerInitCatalog();
  if (document) document->GetUrlContainer();  // it is there before anything else
}

QORURLInsertCmd::~QORURLInsertCmd() {
  if (files) files->RequestDelayedDestruction();
  if (dialog) dialog->RequestDelayedDestruction();
}

void QORURLInsertCmd::BuildGraph() {
  if (!document) return RequestDelayedDestruction();
  dialog = new QORURLInsertDialog;
  dialog->SetVisibility(QORDialog::Hidden);
  files = new QORURLFilePopup(qor::MainWindow());
  files->SetVisibility(QORDialog::Hidden);

  QORDialogState *pick = GetInitialState("State0"), *edit = AddDialogState("State1"),
                 *browse = AddDialogState("State2");
  pick->AddDialogAgent(MakeElementAgent());
  pick->SetEnterAction(Action(&QORURLInsertCmd::HideFSB));
  edit->SetEnterAction(Action(&QORURLInsertCmd::HideFSB));
  browse->SetEnterAction(Action(&QORURLInsertCmd::ShowFSB));
  browse->SetLeaveAction(Action(&QORURLInsertCmd::HideFSB));
  AddWarning(pick, edit, IsOutputSetCondition(element), Action(&QORURLInsertCmd::SetDialogFromObject));

  using Step = int (QORURLInsertCmd::*)(void*);

  const struct {
    const char* name;
    QORURLInteractor input;
    QORDialogState *from, *to;
    Step step;
  } transitions[] = {
      {"Browse", dialog->GetBrowseInteractor(), edit, browse, nullptr},
      {"Cancel", dialog->GetCancelInteractor(), edit, nullptr, &QORURLInsertCmd::TheCancelEnd},
      {"OK", dialog->GetOkInteractor(), edit, nullptr, &QORURLInsertCmd::TheOKEnd},
      {"Close", dialog->GetCloseInteractor(), edit, nullptr, &QORURLInsertCmd::TheCancelEnd},
      {"Remove", dialog->GetRemoveInteractor(), edit, edit, &QORURLInsertCmd::RemoveLink},
      {"Test", dialog->GetTestInteractor(), edit, edit, &QORURLInsertCmd::TestLink},
      {"ListDoubleClick", dialog->GetActivateInteractor(), edit, edit, &QORURLInsertCmd::TestLink},
      {"ListSelection", dialog->GetSelectInteractor(), edit, edit, &QORURLInsertCmd::SelectLink},
      {"AliasModified", dialog->GetAliasInteractor(), edit, edit, &QORURLInsertCmd::AliasModification},
      {"URLModified", dialog->GetUrlInteractor(), edit, edit, &QORURLInsertCmd::EditorModification},
      {"Ok_FSB", files->GetOkInteractor(), browse, edit, &QORURLInsertCmd::GetURLFromFSB},
      {"Cancel_FSB", files->GetCancelInteractor(), browse, edit, nullptr},
  };

  for (auto& [name, input, from, to, step] : transitions) {
    QORDialogAgent* agent = Await(name, input);
    from->AddDialogAgent(agent);
    AddTransition(from, to, IsOutputSetCondition(agent), step ? Action(step) : nullptr);
  }
}

// Texts in space are known by what they say, as in the tree.
static QORUnicodeString NameOf(const QORBaseUnknown_var& object) {
  QORI3DMarker_var marker = object;
  return marker && marker->GetMarkerType() == QORI3DMarker::Text ? marker->GetText() : qor::AliasOf(object);
}

int QORURLInsertCmd::SetDialogFromObject(void*) {
  selected = ObjectOf(GetGiven());
  QORIAlias_var named = selected;
  friendlyName = named ? QORMsgCatalog::BuildMessage("QORVMKUrl", "URLNAME.Text") + NameOf(selected)
                       : QORMsgCatalog::BuildMessage("QORVMKUrl", "URLNONAME.Text");
  if (document->GetUrlLinkSize(selected)) {
    hyperlink = document->GetUrl(selected);
    friendlyName = hyperlink->GetAlias();
  } else if (QORUnicodeString address = selected->GetOldLinks(1); !address.IsEmpty()) {
    // What an earlier version stored moves at once, and stays so however the command ends.
    MakeHyperlink();
    if (hyperlink) {
      hyperlink->Add(address);
      selected->GetOldLinks(0);
    }
  }
  std::unique_ptr<QORListValQORUnicodeString> addresses(hyperlink ? hyperlink->List() : nullptr);
  dialog->SetLines(addresses ? *addresses : QORListValQORUnicodeString());
  dialog->SetAliasText(friendlyName);
  dialog->SetVisibility(QORDialog::Shown);
  return 1;
}

// ---- in the panel

void QORURLInsertCmd::Add(const QORUnicodeString& address) {
  if (address.Strip().IsEmpty()) return;
  additions.Append(address);
  dialog->AppendLine(address);
}

// Each line of the entry is an address.
int QORURLInsertCmd::EditorModification(void*) {
  std::istringstream lines(dialog->GetUrlText().ToUtf8());
  for (std::string line; std::getline(lines, line);) Add(line);
  dialog->EmptyUrlText();
  return 1;
}

// The document is the one that keeps the hyperlink, not that of a part that it is put on.
int QORURLInsertCmd::GetURLFromFSB(void*) {
  if (!files->GetSelectionCount()) return 1;
  QORDocument* keeper = QORDocument::Of(document);
  Add(keeper ? keeper->NameFromHere(files->GetSelection().ToUtf8()) : files->GetSelection());
  return 1;
}

int QORURLInsertCmd::AliasModification(void*) {
  renamed = true;
  friendlyName = dialog->GetAliasText();
  return 1;
}

int QORURLInsertCmd::SelectLink(void*) {
  dialog->SetButtonSensitivity(1);
  return 1;
}

int QORURLInsertCmd::TestLink(void*) {
  for (const auto& address : dialog->GetSelectedTexts()) Navigate(address);
  return 1;
}

int QORURLInsertCmd::RemoveLink(void*) {
  removals.Append(dialog->GetSelectedTexts());
  dialog->DeleteSelectedLines();
  dialog->ClearSelection();
  dialog->SetButtonSensitivity(0);
  dialog->SetVisibility(QORDialog::Shown);
  return 1;
}

int QORURLInsertCmd::ShowFSB(void*) {
  files->SetVisibility(QORDialog::Shown);
  return 1;
}

int QORURLInsertCmd::HideFSB(void*) {
  files->SetVisibility(QORDialog::Hidden);
  return 1;
}

// ---- the end

// Texts of a navigator's window have their picture in a family of its own.
static QORMathBox BoxOf(const QORBaseUnknown_var& object) {
  for (const GUID& family : {QORI3DGeoVisu::ClassId(), QORIVMKGeoVisu::ClassId()}) {
    QORIVisu* display = qor::FindDisplay(object, family);
    QORRep* shown = display ? display->GetRep() : nullptr;
    if (QORMathBox room = shown ? RoomOf(*shown) : QORMathBox(); !room.IsEmpty()) return room;
  }
  return {};
}

// Where the user clicked on the object, else its middle.
QORMathPoint QORURLInsertCmd::FindAnchor() const {
  if (QORPathElement* picked = element->GetPicked()) {
    QORGraphicElementIntersection_var place = qor::Take(picked->Search(QORGraphicElementIntersection::ClassId()));
    if (place) return place->GetIntersection();
  }
  QORMathBox room = BoxOf(selected);
  if (room.IsEmpty()) return {};
  QORPathElement above(*element->GetValue());  // its picture is placed in what holds it
  if (above.FindElement(selected)) above.RemoveElement();
  return ComputeTransfo(above) * ((room.GetStartPoint() + room.GetEndPoint()) / 2);
}

void QORURLInsertCmd::MakeHyperlink() {
  if (!element->GetValue()) return;
  const QORMathPoint anchor = FindAnchor();
  QORRawColldouble position{anchor.GetX(), anchor.GetY(), anchor.GetZ()};
  QORIProduct_var component = qor::Take(element->GetValue()->SearchObject(QORIProduct::ClassName()));
  if (component && component->FatherOf()) {
    const QORMathPoint within = QORIMovable_var(component)->WorldPlace().Inverse() * anchor;
    for (double one : {within.GetX(), within.GetY(), within.GetZ()}) position.Append(one);
  }
  hyperlink = document->GetUrl(selected);
  if (!hyperlink) return;
  hyperlink->SetPosition(position);
  hyperlink->SetAlias(friendlyName);
  if (QORIProperty_var properties = hyperlink) {
    properties->define_property("LineicVisuAttr", QORLineicGraphicAttribut().GetValue());
    properties->define_property(QORIVMKURLLink::Way, PrdDescribeWay(component));
  }
  QORURLCreateModelEvent(hyperlink, nullptr);
  QORURLModifSpecEvent(QORISpecObject_var(hyperlink)->GetFeatContainer());
}

int QORURLInsertCmd::TheOKEnd(void*) {
  if (!selected) return 0;
  if (additions.Size()) {
    if (!document->GetUrlLinkSize(selected)) MakeHyperlink();
    for (const auto& address : additions)
      if (hyperlink) hyperlink->Add(address);
  }
  bool empty = false;
  for (const auto& address : removals)
    if (hyperlink) empty |= hyperlink->Remove(address) != 0;
  if (empty) {
    document->RemoveUrl(hyperlink);
    hyperlink = nullptr;
  }
  if (renamed && hyperlink) {
    hyperlink->SetAlias(friendlyName);
    QORURLModifyModelEvent(hyperlink, nullptr);
    if (QORIRedrawEvent_var trees = hyperlink) trees->Redraw();
  }
  dialog->SetVisibility(QORDialog::Hidden);
  dialog->ClearSelection();
  return 1;
}

int QORURLInsertCmd::TheCancelEnd(void*) {
  dialog->SetVisibility(QORDialog::Hidden);
  return 1;
}
