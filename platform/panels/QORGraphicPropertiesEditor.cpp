// The property page "Graphic": colour, opacity, and whether the object is shown. It stands for all that is selected and
// shows the values of the first one that can have them; only what the user changes is written, since a value that is
// written no longer follows that of the father.
#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORIPiece.h"
#include "commands/selection/QORISelectShow.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORILineicGraphicProperties.h"
#include "features/QORIMeshGraphicProperties.h"
#include "features/QORIModelEvents.h"
#include "features/QORIPointGraphicProperties.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/documents/as_stored.h"
#include "features/notices/notices.h"
#include "features/paths/QORPathElement.h"
#include "panels/QORComboColor.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgFrame.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgSpinner.h"
#include "panels/QOREditor.h"
#include "panels/QOREditorFactory.h"
#include "products/QORIProduct.h"
#include "system/catalogs.h"

static constexpr char GraphicTexts[] = "QORGraphicPropertiesEditor";

namespace {
struct GraphicValues {
  int red = 255, green = 255, blue = 255, opacity = 255, shown = 1;

  bool HasColorOf(const GraphicValues& other) const {
    return red == other.red && green == other.green && blue == other.blue;
  }
};

// Knows which entries the user has touched. He may choose for all what the first one has already.
class GraphicFrame : public QORDlgFrame {
 public:
  explicit GraphicFrame(QORDialog* page) : QORDlgFrame(page, "Graphic") {}

  void Follow(QORDialog* entry) {
    AddAnalyseNotificationCB(entry, QORDlgModifyNotification::ClassName(), &GraphicFrame::OnEntry);
  }

  bool IsTouched(QORCommand* entry) const { return touched.count(entry); }

  void Forget() { touched.clear(); }

 private:
  void OnEntry(QORCommand* entry, QORNotification*, void*) { touched.insert(entry); }

  std::set<QORCommand*> touched;
};

// Tells that people typed into it, also when they typed what it showed.
class OpacityEntry : public QORDlgSpinner {
 public:
  using QORDlgSpinner::QORDlgSpinner;

 protected:
  int TakeText(const QORUnicodeString& entry) override {
    const int done = QORDlgSpinner::TakeText(entry);
    if (done && GetFault().IsEmpty()) Tell<QORDlgModifyNotification>();
    return done;
  }
};

// How much of the page an object can use.
enum Use { Nothing, Visibility, Color, Opacity };

// By late type; all others use everything. Parameters and relations are in no picture. What a set shows has colours of
// its own, and those of a dimension tell its state. What consists of lines is never transparent.
constexpr struct {
  const char* type;
  Use most;
} limits[] = {{"Literal", Nothing},        {"ParameterSet", Nothing}, {"Relation", Nothing},
              {"RelationSet", Nothing},    {"HSXTool", Visibility},   {"Constraint", Visibility},
              {"MFparameter", Visibility}, {"Sketch", Color},         {"HSXGeom", Color},
              {"AxisSystem", Color}};

// What people mean by something that they selected, found by its path.
class GraphicObject {
 public:
  explicit GraphicObject(const QORBaseUnknown_var& element)
      : path(qor::MeantBy(*dynamic_cast<QORPathElement*>(element->GetImpl()))), leaf(path.GetLeafElement()) {
    QORISelectShow_var choice = qor::Take(path.SearchObject(QORISelectShow::ClassName()));
    hidden = choice ? choice->GetSelectedObject(&path) : leaf;
  }

  bool HasProperties() const {
    return QORIMeshGraphicProperties_var(leaf) || QORILineicGraphicProperties_var(leaf) ||
           QORIPointGraphicProperties_var(leaf);
  }

  bool CanUse(Use use) const;

  GraphicValues Read() const;
  void Write(const GraphicValues& before, const GraphicValues& now) const;

 private:
  void Tell(const GUID& changed) const;
  void Show(int shown) const;

  QORPathElement path;
  QORBaseUnknown_var leaf, hidden;  // hidden: what disappears when the user hides it, perhaps the whole body
};
}  // namespace

// A component is like a set, wherever else it may stand.
bool GraphicObject::CanUse(Use use) const {
  if (QORIProduct_var(leaf)) return use <= Visibility;
  const QORISpecObject_var feature = leaf;
  return !feature || std::ranges::none_of(
                         limits, [&](auto& limit) { return use > limit.most && feature->IsSubTypeOf(limit.type); });
}

template <class Interface>
static bool ReadColor(const QORBaseUnknown_var& object, GraphicValues& values) {
  qor::Var<Interface> properties = object;
  int red = -1;
  if (properties) properties->GetColor(red, values.green, values.blue);
  if (red < 0) return false;
  values.red = red;
  if constexpr (requires { properties->GetOpacity(); }) values.opacity = properties->GetOpacity();
  return true;
}

// A face without a colour of its own tells none: it looks like what stands above it. What consists of lines looks like
// these, whatever colour surfaces would have there.
GraphicValues GraphicObject::Read() const {
  GraphicValues values;
  QORPathElement upwards(path);
  upwards.InitToLeafElement();
  while (QORBaseUnknown* object = upwards.NextFatherElement())
    if ((!CanUse(Opacity) && ReadColor<QORILineicGraphicProperties>(object, values)) ||
        ReadColor<QORIMeshGraphicProperties>(object, values) ||
        ReadColor<QORILineicGraphicProperties>(object, values) || ReadColor<QORIPointGraphicProperties>(object, values))
      break;
  if (QORIGraphicProperties_var show = hidden) values.shown = show->GetShowAttribut();
  return values;
}

// Displays hear of it through the nearest object above a face, which itself sends nothing.
void GraphicObject::Tell(const GUID& changed) const {
  QORBaseUnknown_var above = qor::Take(path.SearchObject(QORIModelEvents::ClassName()));
  if (!above) return;
  QORPathElement told(above->GetImpl());
  if (!leaf->IsEqual(above->GetImpl())) told.AddChildElement(leaf);
  QORModifyAttribut notice(above->GetImpl(), leaf, changed, 0, told);
  QORIModelEvents_var(above)->Dispatch(notice);
}

// What lies in something hidden lights up when people select it in the tree. What they hide goes with its light.
static void Deselect(const QORBaseUnknown_var& hidden) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORCSO* selected = editor ? editor->GetCSO() : nullptr;
  for (int i = selected ? selected->GetSize() : 0; i; --i) {
    auto* path = dynamic_cast<QORPathElement*>((*selected)[i]->GetImpl());
    if (path && QORPathElement(*path).FindElement(hidden)) selected->RemoveElement(path, 0);
  }
  if (selected) selected->DispatchChange();
}

void GraphicObject::Show(int shown) const {
  QORIGraphicProperties_var show = hidden;
  if (!show) return;
  show->SetShowAttribut(shown);
  QORModifyShowAttribut notice(hidden->GetImpl(), shown);
  if (QORIModelEvents_var events = hidden) events->Dispatch(notice);
  if (QORIRedrawEvent_var trees = hidden) trees->Redraw();
  if (!shown) Deselect(hidden);
}

void GraphicObject::Write(const GraphicValues& before, const GraphicValues& now) const {
  auto paint = [&](auto properties, const GUID& id) {
    if (!properties) return;
    properties->SetColor(now.red, now.green, now.blue);
    Tell(id);
  };
  if (!now.HasColorOf(before)) {
    paint(QORIMeshGraphicProperties_var(leaf), QORIMeshGraphicProperties::ClassId());
    paint(QORILineicGraphicProperties_var(leaf), QORILineicGraphicProperties::ClassId());
    paint(QORIPointGraphicProperties_var(leaf), QORIPointGraphicProperties::ClassId());
  }
  if (QORIMeshGraphicProperties_var faces = leaf; faces && now.opacity != before.opacity) {
    faces->SetOpacity(now.opacity);
    Tell(QORIMeshGraphicProperties::ClassId());
  }
  if (now.shown != before.shown) Show(now.shown);
}

// A hidden sketch is shown as long as people work in it. What they choose is whether it is shown afterwards.
static void AsChosen(const std::function<void()>& work) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORDocument* document = editor ? QORDocument::Of(editor->GetUIActiveObject().GetLeafElement()) : nullptr;
  document ? qor::AsStored(*document, work) : work();
}

class QORGraphicPropertiesEditor : public QOREditor {
  QOR_CLASS(QORGraphicPropertiesEditor, QOREditor)

  void ExtractFromSelection(QORListValQORBaseUnknown_var& extracted,
                            const QORListValQORBaseUnknown_var& selection) override {
    for (const QORBaseUnknown_var& element : selection)
      if (dynamic_cast<QORPathElement*>(element->GetImpl()))
        if (const GraphicObject object(element); object.HasProperties() && object.CanUse(Visibility))
          extracted.Append(element);
  }

  void BuildEditor(QORDialog* page) override;

  void SetPropertyValue(const QORListValQORBaseUnknown_var& extracted, int) override {
    const GraphicValues painted = Offer(color, Color, extracted);
    color->SetSelectedColor(painted.red, painted.green, painted.blue);
    opacity->SetValue(Offer(opacity, Opacity, extracted).opacity);
    AsChosen([&] {
      shown->SetState(Offer(shown, Visibility, extracted).shown ? QORDlgStateButton::On : QORDlgStateButton::Off);
    });
  }

  void CommitModification(const QORListValQORBaseUnknown_var& extracted) override {
    AsChosen([&] {
      for (const QORBaseUnknown_var& element : extracted) Change(GraphicObject(element));
    });
    frame->Forget();
  }

  QORUnicodeString GetEditorTitle() override { return QORMsgCatalog::BuildMessage(GraphicTexts, "PageTitle"); }

 private:
  void Change(const GraphicObject& object) const {
    const GraphicValues before = object.Read();
    GraphicValues now = before;
    if (frame->IsTouched(color) && object.CanUse(Color)) color->GetSelectedColor(now.red, now.green, now.blue);
    if (frame->IsTouched(opacity) && object.CanUse(Opacity))
      now.opacity = int(std::lround(opacity->GetValue()));  // as it is shown
    if (frame->IsTouched(shown)) now.shown = shown->IsOn();
    object.Write(before, now);
  }

  // The values of the first object that can use the entry. Without any it is insensitive.
  static GraphicValues Offer(QORDialog* entry, Use use, const QORListValQORBaseUnknown_var& extracted) {
    const auto user = std::ranges::find_if(extracted, [&](auto& one) { return GraphicObject(one).CanUse(use); });
    const bool isUsed = user != extracted.end();
    entry->SetSensitivity(isUsed ? QORDialog::Sensitive : QORDialog::Insensitive);
    return GraphicObject(isUsed ? *user : extracted[1]).Read();
  }

  GraphicFrame* frame = nullptr;
  QORComboColor* color = nullptr;
  QORDlgSpinner* opacity = nullptr;
  QORDlgCheckButton* shown = nullptr;
};
QOR_REGISTER(QORGraphicPropertiesEditor, Implementation, "ApplicationFrame")
QOR_ANSWERS(QORGraphicPropertiesEditor, QORIEditProperties)

void QORGraphicPropertiesEditor::BuildEditor(QORDialog* page) {
  constexpr int justification = QORDlgCell::Left | QORDlgCell::Top;
  frame = new GraphicFrame(page);
  frame->AddResourcePath(GraphicTexts, "");
  (new QORDlgLabel(frame, "ColorLabel"))->SetCell({0, 0, 1, 1, justification});
  color = new QORComboColor(frame, "Color", 0, 255, 255, 255);
  color->SetCell({0, 1, 1, 1, justification});
  (new QORDlgLabel(frame, "OpacityLabel"))->SetCell({1, 0, 1, 1, justification});
  opacity = new OpacityEntry(frame, "Opacity");
  opacity->SetRange(0, 255);
  opacity->SetFormat("%.0f");
  opacity->SetCell({1, 1, 1, 1, justification});
  shown = new QORDlgCheckButton(frame, "Shown");
  shown->SetCell({2, 0, 1, 2, justification});
  for (QORDialog* entry :
       {static_cast<QORDialog*>(color), static_cast<QORDialog*>(opacity), static_cast<QORDialog*>(shown)})
    frame->Follow(entry);
}

class QORIGraphicPropertiesEditorFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIGraphicPropertiesEditorFactory, QORIGenericFactory, "357ae5e4-f58f-4e4e-9f3b-501581d53e74",
                "ApplicationFrame")
};

class QORGraphicPropertiesEditorFactory : public qor::Answers<QOREditorFactory, QORIGraphicPropertiesEditorFactory> {
  QOR_CLASS(QORGraphicPropertiesEditorFactory, QOREditorFactory)

  QORGraphicPropertiesEditorFactory() : Answers("QORGraphicPropertiesEditor") {}
};
QOR_REGISTER(QORGraphicPropertiesEditorFactory, DataExtension, "ApplicationFrame", "QOREditorManager")
QOR_ANSWERS(QORGraphicPropertiesEditorFactory, QORIGraphicPropertiesEditorFactory)
