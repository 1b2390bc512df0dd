// The display of every product: a bag at its place in the father, with what its content and its components show.
#include <algorithm>
#include <iterator>

#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORFrmWindow.h"
#include "commands/frame/QORIRootProperties.h"
#include "commands/history/turn.h"
#include "commands/selection/QORISelectShow.h"
#include "features/QORIContainer.h"
#include "features/QORIDocEvents.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORILinkableObject.h"
#include "features/QORIPersistent.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/notices/graphic_properties.h"
#include "features/notices/notices.h"
#include "features/records/attributes.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/QORIProduct.h"
#include "products/model.h"
#include "products/occurrences.h"
#include "scene/QOR3DBagRep.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/displays/QORRepPath.h"
#include "system/errors.h"

class QORPrdVisu : public QORExtIVisu {
  QOR_CLASS(QORPrdVisu, QORExtIVisu)
  QORPrdVisu();
  QORRep* BuildRep() override;
  int ModifyRep(const QORNotification& notice) override;
  void SetGraphicAttribut() override;

  // Constraints and mechanisms stand below the product and have no picture.
  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override { return BuildLookWithin(path, reps); }

 private:
  products::Feature& Record() const { return products::Present(GetImpl()); }

  QOR4x4Matrix Place() const { return QOR4x4Matrix(products::OwnPlace(products::Behind(Record()))); }

  bool IsInUse(QORDocument& document) const;
  void ShowLookElsewhere();
  QORBaseUnknown_var OpenShape(int number) const;
  void Follow(const QORBaseUnknown_var& document);
  void OnChange(const char*, void*, QORNotification* notification, void*, long);

  // Files that are still shown here are read again for the next picture.
  void OnClosed(const char*, void*, QORNotification*, void*, long) {
    if (rep && !GetImpl()->IsNull()) rep->Destroy();
  }
};
QOR_REGISTER(QORPrdVisu, DataExtension, "Visualization", "ASMPRODUCT")
QOR_DISPLAYS(QORPrdVisu, QORI3DGeoVisu)

QORPrdVisu::QORPrdVisu() {
  QORILinkableObject_var linkable(GetImpl());
  Follow(linkable ? linkable->GetDocument() : nullptr);
}

// What is shown here may be changed, or closed, in a window of its own.
void QORPrdVisu::Follow(const QORBaseUnknown_var& document) {
  if (!document || IsSubscribed(this, document, QORDocument::Closed)) return;
  AddCallback(this, document, QORDocument::Closed, &QORPrdVisu::OnClosed);
  if (QORIDocEvents_var events = document)
    for (const char* event : {events->GetAfterUndoRedoEvent(), events->GetCutDeleteEvent(), events->GetPasteEvent()})
      AddCallback(this, document, event, &QORPrdVisu::OnChange);
}

static bool HasWindow(const QORDocument& document) {
  auto* layout = QORFrmLayout::GetCurrentLayout();
  return layout && std::ranges::any_of(layout->GetWindows(), [&](QORFrmWindow* window) {
           return window->GetEditor() && window->GetEditor()->GetDocument() == &document;
         });
}

// A mesh that nobody shows any more is read again: its file or unit may have changed.
bool QORPrdVisu::IsInUse(QORDocument& document) const {
  QORIVisu* display = GetDisplayOf(&document);
  QORRep* shown = display ? display->GiveRep() : nullptr;
  return !document.compound->containers.empty() || (shown && !shown->GetParents().empty()) || HasWindow(document);
}

// Each file is opened once for all products that it is the shape of. One of an unknown type is left to those who
// convert files; one that cannot be read is told, and not seen.
QORBaseUnknown_var QORPrdVisu::OpenShape(int number) const {
  products::Feature& reference = products::ReferenceOf(Record());
  auto path = features::Read<QORUnicodeString>(reference, products::Attribute().shapePaths, number);
  auto type = features::Read<QORUnicodeString>(reference, products::Attribute().shapeTypes, number);
  if (QORDocument* open = GetDocumentFromStorageName(path)) {
    if (IsInUse(*open)) {
      qor::Guarded([&] { open->FollowForeignFile(); });
      return open;
    }
    open->Close();
  }
  for (const QORUnicodeString& tried : {type, QORUnicodeString("xxx")}) {
    QORDocument* document = QORDocument::Create(path, tried);
    QORBaseUnknown_var opened(document);
    bool isKnown = bool(QORI3DGeoVisu_var(opened));
    QORError* error =
        isKnown ? qor::Guard([&] { QORIPersistent_var(opened)->Load(path.ConvertToChar(), 1); }) : nullptr;
    if (isKnown && !error) return opened;
    document->Close();
    if (!error) continue;
    qor::TellUser(error->GetNLSMessage());
    Flush(error);
    return nullptr;
  }
  return nullptr;
}

QORRep* QORPrdVisu::BuildRep() {
  auto* bag = new QOR3DBagRep;
  if (products::FatherOf(Record())) bag->SetMatrix(Place());
  auto add = [&](QORBaseUnknown* shown) {
    QORIVisu* display = GetDisplayOf(shown);
    if (display) qor::Guarded([&] { bag->AddChild(display->GetRep()); });  // who fails leaves the others in the picture
  };
  auto addFile = [&](QORBaseUnknown* shown) {
    Follow(QORDocument::Of(shown));
    add(shown);
  };
  Follow(QORDocument::Of(&products::ReferenceOf(Record())));
  addFile(QORIProduct_var(GetImpl())->ContentOf(0));
  for (int i = 1; i <= QORIProduct_var(GetImpl())->ListShapes().Size(); ++i) addFile(OpenShape(i));
  for (const auto& component : QORIAProduct_var(GetImpl())->ListProducts()) add(component);
  if (products::FatherOf(Record())) return bag;
  // What others attach to the objects of the document has containers of its own.
  QORIContainer_var compound = QORDocument::Of(GetImpl())->GetCompoundContainer();
  for (const auto& attached : compound->ListMembers(QORI3DGeoVisu::ClassName())) add(attached);
  return bag;
}

// Without a colour of its own a product leaves shapes theirs.
void QORPrdVisu::SetGraphicAttribut() {
  QORBaseUnknown_var product(GetImpl());
  if (IsMeshPropertyDefined(product) || IsEdgePropertyDefined(product)) return QORExtIVisu::SetGraphicAttribut();
  QORIGraphicProperties_var properties = product;
  if (rep && properties) rep->SetShowMode(!properties->GetShowAttribut());
}

// A component looks alike wherever it is shown.
void QORPrdVisu::ShowLookElsewhere() {
  products::Feature& component = products::Behind(Record());
  std::vector<products::Feature*> places{&component};
  std::ranges::copy(products::Occurrence::Of(component), std::back_inserter(places));
  for (products::Feature* place : places) {
    if (QORIRedrawEvent_var tree = QORBaseUnknown_var(place)) tree->Redraw();
    QORIVisu* display = GetDisplayOf(place);
    QORRep* shown = display ? display->GiveRep() : nullptr;
    if (shown && shown != GiveRep() && shown->GetDisplay()) shown->GetDisplay()->SetGraphicAttribut();
  }
}

int QORPrdVisu::ModifyRep(const QORNotification& notice) {
  auto* modification = dynamic_cast<const QORModify*>(&notice);
  if (dynamic_cast<const QORModifyAttribut*>(&notice) || dynamic_cast<const QORModifyShowAttribut*>(&notice))
    ShowLookElsewhere();
  auto* bag = dynamic_cast<QOR3DBagRep*>(GiveRep());
  if (!bag || !modification || modification->GetInterfaceIID() != IID_QORIMovable)
    return QORExtIVisu::ModifyRep(notice);
  bag->SetMatrix(Place());
  return 1;
}

// Whoever hides what he selected of a part in an assembly means its component.
class QORPrdSelectShow : public qor::Answers<qor::Object, QORISelectShow> {
  QOR_CLASS(QORPrdSelectShow, QORBaseUnknown)

  GUID GetIdentifier() override { return QORISelectShow::ClassId(); }

  QORBaseUnknown_var GetSelectedObject(QORPathElement* path) override {
    QORBaseUnknown_var selected = path ? path->GetLeafElement() : nullptr;
    bool isContent = selected && selected->IsEqual(QORIProduct_var(GetImpl())->ContentOf(0));
    return !selected || isContent ? QORBaseUnknown_var(GetImpl()) : selected;
  }
};
QOR_REGISTER(QORPrdSelectShow, DataExtension, "Visualization", "ASMPRODUCT")
QOR_ANSWERS(QORPrdSelectShow, QORISelectShow)

// Whether a component is shown. Constraints and mechanisms below it have no picture.
class QORPrdRootProperties : public qor::Answers<qor::Object, QORIRootProperties> {
  QOR_CLASS(QORPrdRootProperties, QORBaseUnknown)

  QORListValQORUnicodeString* GetListOfEditors() override {
    return new QORListValQORUnicodeString{"QORGraphicPropertiesEditor"};
  }

  QORBaseUnknown* GetAssociatedObject() override { return GetImpl(); }
};
QOR_REGISTER(QORPrdRootProperties, DataExtension, "Visualization", "ASMPRODUCT")
QOR_ANSWERS(QORPrdRootProperties, QORIRootProperties)

// Nobody tells of components that come or go in another place of the same product, or that come back, leave or return
// to their places in an undo.
void QORPrdVisu::OnChange(const char*, void*, QORNotification* notification, void*, long) {
  auto* told = dynamic_cast<QORSpecNotification*>(notification);
  if (!told || !GiveRep() || GetImpl()->IsNull()) return;
  for (const auto& touched : told->GivePath())
    if (touched->IsEqual(&products::Behind(Record())) || touched->IsEqual(&products::ReferenceOf(Record()))) {
      QORModify change(GetImpl(), QORModify::ClassId());
      ModifyRep(change);
      return;
    }
}
