// Takes the colours and styles away that the user gave to the selected feature, if he wants also those of all below it.
#include "PartDesk/interfaces/QORI3DVisuAttribute.h"
#include "PartDesk/interfaces/QORIPrtProperties.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/hierarchies.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/history/turn.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgLabel.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

static QORTrace propertiesPanelTrace("Properties_UI", "Properties dialog", 0, "STDERR", 1024);
static int childrenOption = 0;  // kept until the program ends

// Asks whether the features below are meant too.
class QORPanelResetPrtProperties : public QORDlgDialog {
 public:
  QORPanelResetPrtProperties(QORDialog* parent, QORCommand* command, const QORString& name,
                             const QORISpecObject_var& feature)
      : QORDlgDialog(parent, name, 0x1601c00), feature(feature) {
    SetFather(command);  // and ends with it
  }

  void Build();

  int GetChildrenOption() const { return childrenOption; }

 private:
  void OnChildren(QORCommand*, QORNotification*, void*) { childrenOption = children->IsOn(); }

  QORISpecObject_var feature;
  QORDlgCheckButton* children = nullptr;
};

void QORPanelResetPrtProperties::Build() {
  propertiesPanelTrace.Put("QORPanelResetPrtProperties::Build");
  AddResourcePath("QORPrtProperties", "QORPrtProperties.PanelResetPrtProperties");
  auto* frame = new QORDlgFrame(this, "MainFrame", 0xc0001);
  AttachFourSides(frame);
  auto* prompt = new QORDlgLabel(frame, "");
  prompt->SetTitle(GetResourceFromKey("TypePrompt.Title", "Reset graphic properties of ") + qor::AliasOf(feature));
  prompt->SetCell({0, 0, 1, 1, QORDlgCell::Across});
  children = new QORDlgCheckButton(frame, "Children");
  children->SetCell({1, 0, 1, 1, QORDlgCell::Left});
  children->SetState(childrenOption ? QORDlgCheckButton::On : QORDlgCheckButton::Off);
  AddAnalyseNotificationCB(children, children->GetModifyNotification(), &QORPanelResetPrtProperties::OnChildren);
}

class QORComResetPrtProperties : public QORStateCommand {
 public:
  QORComResetPrtProperties();

  ~QORComResetPrtProperties() override { Note("Clean"); }

  void BuildGraph() override;

  int Activate(QORCommand*, QORNotification*) override { return Note("Activate"); }

  int Desactivate(QORCommand*, QORNotification*) override { return Note("Desactivate"); }

  int Cancel(QORCommand*, QORNotification*) override { return Note("Cancel"); }

  const char* GetResourceFilename(int level) override {
    return level ? QORStateCommand::GetResourceFilename(level - 1) : "QORPrtProperties";
  }

  const char* GetResourceClass(int level) override {
    return level ? QORStateCommand::GetResourceClass(level - 1) : "QORComResetPrtProperties";
  }

  int IsOtherResourceFile(int level) override { return level ? QORStateCommand::IsOtherResourceFile(level - 1) : 1; }

 private:
  static int Note(const char* method) {
    propertiesPanelTrace.Put((std::string("QORComResetPrtProperties::") + method).c_str());
    return 0;
  }

  int SetPanel(void*);
  int ExitOnOk(void*);

  int ExitOnCancel(void*) { return !Note("ExitOnCancel"); }

  int UpdateGeometry(void*) { return !Note("UpdateGeometry"); }

  QORISpecObject_var feature;
  QORDialogAgent *ok = nullptr, *cancel = nullptr, *close = nullptr;
  qor::Weak<QORPanelResetPrtProperties> panel;
};
QOR_COMMAND(QORComResetPrtProperties)

QORComResetPrtProperties::QORComResetPrtProperties()
    : QORStateCommand("QORComResetPrtProperties"), feature(QORMMUICSOAnalyse::CSOSearch(QORISpecObject::ClassId())) {
  Note("QORComResetPrtProperties");
}

void QORComResetPrtProperties::BuildGraph() {
  Note("BuildGraph");
  auto make = [this](const char* suffix) { return new QORDialogAgent(GetName() + suffix, 0, QORCommandBeside); };
  ok = make("_OKAgent");
  cancel = make("_CancelAgent");
  close = make("_CloseAgent");
  QORDialogState* initial = GetInitialState();
  QORDialogState* reset = AddDialogState(
      QORMsgCatalog::BuildMessage("QORPrtProperties", "QORPrtProperties.QORComResetPrtProperties.ResetState.Message",
                                  nullptr, 0, "Reset the feature graphic properties"));
  for (QORDialogAgent* agent : {ok, cancel, close}) reset->AddDialogAgent(agent);
  AddTransition(initial, reset, nullptr, Action(&QORComResetPrtProperties::SetPanel));
  AddTransition(reset, nullptr, IsOutputSetCondition(ok), Action(&QORComResetPrtProperties::ExitOnOk));
  AddTransition(reset, GetCancelState(), OrCondition(IsOutputSetCondition(cancel), IsOutputSetCondition(close)),
                Action(&QORComResetPrtProperties::ExitOnCancel));
}

int QORComResetPrtProperties::SetPanel(void*) {
  Note("SetPanel");
  auto* made = new QORPanelResetPrtProperties(qor::MainWindow(), this, "PanelResetPrtProperties", feature);
  panel = made;
  made->SetVisibility(QORDialog::Shown);
  made->SetPowerInputLink(1);
  ok->AcceptOnNotify(made, made->GetOKNotification());
  cancel->AcceptOnNotify(made, made->GetCancelNotification());
  close->AcceptOnNotify(made, made->GetWindowCloseNotification());
  made->Build();
  return 1;
}

// The body or set that shows the feature; for a body that an operation takes in, the one that shows the operation.
// Empty above all of them.
static QORBaseUnknown_var FindRedrawTarget(QORISpecObject_var object) {
  QORListValQORBaseUnknown_var passed;
  while (object && !passed.Locate(object)) {
    passed.Append(object);
    if (QORIMechanicalTool_var body = object) {
      QORISpecObject_var operation = body->GetBooleanOperation();
      if (!operation) return object;
      object = operation;
    } else if (QORIBasicTool_var(object)) {
      return object;
    } else {
      object = GetVisuFather(object);
    }
  }
  return {};
}

int QORComResetPrtProperties::ExitOnOk(void*) {
  Note("ExitOnOk");
  if (!feature) qor::TellUser(QORMsgCatalog::BuildMessage("QORPrtProperties", "QORPrtProperties.NothingSelected"));
  if (QORIPrtProperties_var properties = feature) properties->DeleteMeshProperty(panel->GetChildrenOption());
  if (QORI3DVisuAttribute_var display = FindRedrawTarget(feature)) display->SetGraphicAttribut();
  return UpdateGeometry(nullptr);
}
