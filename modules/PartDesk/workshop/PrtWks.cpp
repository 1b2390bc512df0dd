// The workshop of parts: all commands that are offered while a part is edited.
#include <map>

#include "PartDesk/interfaces/QORIPrtWksAddin.h"
#include "PartDesk/interfaces/QORIPrtWksConfiguration.h"
#include "PartDesk/interfaces/QORIPrtWksWorkshopFactory.h"
#include "PartDesk/workshop/QORMMUICmdHeaderManager.h"
#include "PartDesk/workshop/QORMMUpdateHeader.h"
#include "PartDesk/workshop/QORMmuWorkshopServices.h"
#include "PartDesk/workshop/QORPrtHeaderEditComponent.h"
#include "PartDesk/workshop/headers.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIParentChildrenList.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIIsolate.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "commands/clipboard/QORCCPEditHeader.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCmdWorkshop.h"
#include "commands/workshops/QORIWorkshop.h"
#include "commands/workshops/WorkshopFactory.h"
#include "system/environment.h"

class PrtWks : public qor::Answers<QOREventSubscriber, QORIWorkshop> {
  QOR_CLASS(PrtWks, QOREventSubscriber)
  ~PrtWks() override;

  void CreateCommands() override;
  QORCmdWorkshop* CreateWorkshop() override;

  const char* ConfigurationInterfaceName() override { return QORIPrtWksConfiguration::ClassName(); }

  const char* AddinInterfaceName() override { return QORIPrtWksAddin::ClassName(); }

 private:
  void OnWindowActivated(const char*, void*, QORNotification*, void*, long);
};
QOR_REGISTER(PrtWks, Implementation, "RidadudovaZavuzazUI")
QOR_ANSWERS(PrtWks, QORIWorkshop)

class PrtWksFactory : public qor::WorkshopFactory<PrtWks, QORIPrtWksWorkshopFactory> {
  QOR_CLASS(PrtWksFactory, QORBaseUnknown)

  PrtWksFactory() : WorkshopFactory("PrtWks") {}
};
QOR_REGISTER(PrtWksFactory, DataExtension, "RidadudovaZavuzazUI", "QORApplicationFrame")
QOR_ANSWERS(PrtWksFactory, QORIPrtWksWorkshopFactory)

// ---- headers

namespace {
struct Declared {
  const char *identifier, *deliverable, *commandClass;
  const char* argument;  // kept as long as the header
  void (*make)(const Declared&, void* argument);
  int (*when)() = nullptr;  // always without it
};
}  // namespace

template <class Header>
static void Always(const Declared& row, void* argument) {
  new Header(row.identifier, row.deliverable, row.commandClass, argument, 1);
}

template <class Header, class Interface>
static void OnOne(const Declared& row, void* argument) {
  new Header(row.identifier, row.deliverable, row.commandClass, argument, Interface::MetaObject()->id, 0);
}

static void Isolating(const Declared& row, void* argument) {
  QORMuiInterfaceFilter filter;
  filter.AddWantedInterface(QORIIsolate::ClassId());
  filter.AddWantedInterface(QORIMechanicalImport::ClassId());
  if (QORMmuLevelManager::ISOLATE_GEOM()) filter.AddWantedInterface(QORIGeometricalElement::ClassId());
  new QORPrtHeaderCSOInterface(row.identifier, row.deliverable, row.commandClass, argument, filter, 1);
}

// What the shared commands check and offer, as a mask.
static void Replacing(const Declared& row, void*) {
  static int options = 0x400;
  (new QORPrtDefaultHeader(row.identifier, row.deliverable, row.commandClass, nullptr, 1))->SetArgument(&options);
}

static void Deleting(const Declared&, void*) { QORCCPEditHeader::DeclareDelete(); }

static void Constraining(const Declared& row, void* argument) {
  new QORPrtCstHeaderWithCSO(row.identifier, row.deliverable, row.commandClass, argument,
                             QORPrtCstHeaderWithCSO::ChecksOne);
}

static void Leaving(const Declared& row, void* argument) {
  auto* header = new QORPrtDefaultHeader(row.identifier, row.deliverable, row.commandClass, argument, 1);
  if (auto* manager = QORMMUICmdHeaderManager::Of(QORFrmEditor::GetCurrentEditor())) manager->SetExitHeader(header);
}

static int IsOldWorkshop() { return QORGetEnvValue("OLD_PRT_WORKSHOP"); }

static int IsNewWorkshop() { return !IsOldWorkshop(); }

static constexpr auto Default = Always<QORPrtDefaultHeader>;
using Levels = QORMmuLevelManager;

// In the order in which the frame lists them. "EditParmFeature" stands here twice: the first is the one that is found.
static const Declared declared[] = {
    {"UpdateHeader", "PartDesk", "QORPrtUpdateCom", "PartUpdate", Always<QORMMUpdateHeader>},
    {"UpdateCSOHeader", "PartDesk", "QORPrtUpdateCom", "FeatureUpdate", Default},
    {"UpdateLink", "PartDesk", "QORUpdateLinkCom", nullptr, Default},
    {"UpdateAllLink", "PartDesk", "QORUpdateAllLinkCom", nullptr, Default},
    {"Force", "PartKernelDebug", "QORPrtForceUpdateCom", nullptr, Default},
    {"SetCurrentFeatureCSO", "PartDesk", "QORPrtSetFeat", "Quick", OnOne<QORPrtCSOHeader, QORIMechanicalFeature>},
    {"SetCurrentFeature", "PartDesk", "QORPrtSetFeat", nullptr, Default},
    {"SetMainTool", "PartDesk", "QORMMUISetMainTool", nullptr, OnOne<QORPrtHeaderCSOInterface, QORIBasicTool>},
    {"PrtInactive", "PartDesk", "QORPrtActiveDlg", "Inactive", Default},
    {"PrtActive", "PartDesk", "QORPrtActiveDlg", "Active", Default},
    {"PrtSwapActive", "PartDesk", "QORPrtActiveDlg", "NULL", Default},
    {"PrtResetProp", "PartDesk", "QORComResetPrtProperties", nullptr, Default},
    {"Replace", "PartVerbs", "QORMcoReplaceCmd", nullptr, Replacing},
    {"Delete", "PartVerbs", "QORMcoDeleteCmd", nullptr, Deleting},
    {"EditFormula", "QORLiteralsEditor", "QOREquEditorCmd", nullptr, Default},
    {"RenameParm", "QORLiteralsEditor", "QORCkeRenameCmd", nullptr, Default},
    {"CalculatorHeader", "QORLiteralsEditor", "QORParamEditorCmd", "PartContext", Default},
    {"MMUIIsolate", "PartDesk", "QORMMUIIsolateCom", nullptr, Isolating},
    {"ReorderFeature", "PartDesk", "QORReorderCom", nullptr, OnOne<QORPrtCSOHeader, QORIMechanicalFeature>},
    {"EditParmFeature", "PartDesk", "QOREditParmCom", nullptr, OnOne<QORPrtHeaderCSOInterface, QORIMechanicalFeature>},
    {"EditParmFeature", "PartDesk", "QOREditParmCom", nullptr, Always<QORPrtBidonHeaderCSOInterface>},
    {"EditComponent", "PartDesk", "QORPrtCmdEditComponent", nullptr, Always<QORPrtHeaderEditComponent>},
    {"NormalViewHeader", "ZALVOApplicationFrame", "QORNormalViewCmd", nullptr, Default},
    {"EditParm", "PartDesk", "QOREditParmCom", nullptr, Always<QORCommandHeader>},
    {"ParentChildren", "PartDesk", "QORParentChildGraph", nullptr,
     OnOne<QORPrtHeaderCSOInterface, QORIParentChildrenList>},
    {"MMUICollapseLevel1", "PartDesk", "QORMuiCollapseCmd", "Level1", Default, Levels::COLLAPSE_GRAPH},
    {"MMUICollapseLevel2", "PartDesk", "QORMuiCollapseCmd", "Level2", Default, Levels::COLLAPSE_GRAPH},
    {"DefineFeature", "PartDesk", "QORPrtDefFeat", "PRTTool", Default},
    {"QORCreateHSXBody", "PartDesk", "QORPrtDefFeat", "HSXTool", Default},
    {"QORCreateOpenFeature", "PartDesk", "QORPrtDefFeat", "OpenFeature", Default, Levels::OPENFEATURE_JWR3},
    {"QORExitWorkbench", "PartDesk", "QORMmuExitWorkbenchCom", nullptr, Leaving, Levels::OPENFEATURE_JWR3},
    {"CreateConstraint", "BondDesk", "QORCom3DConstraint", "NULL", Default},
    {"ConstraintWithPanel", "BondDesk", "QORCom3DConstraintPanel", "NULL", Constraining},
    {"FilterConstraint", "PartDesk", "QORCstFilterWindow", nullptr, Default},
    {"Create3DAxisSystem", "FrameSetDesk", "QORCom3DAxisSystem", nullptr, Default, Levels::AXIS_SYSTEM},
    {"SetCurrent3DAxisSystem", "FrameSetDesk", "QORCom3DAxisSystemSetCurrent", "Current", Default, Levels::AXIS_SYSTEM},
    {"SetNotCurrent3DAxisSystem", "FrameSetDesk", "QORCom3DAxisSystemSetCurrent", "NotCurrent", Default,
     Levels::AXIS_SYSTEM},
    {"SketchHeader", "QORSkuBase", "QORComDYSInitForPRT", nullptr, Default},
    {"ChangeSketchSupport", "BondDesk", "QORComChangeSketchSupport", nullptr, Default},
    {"WF3DPlaneOffsetHeader", "QOROldWF3Commands", "QORCom3DPlaneOffset", nullptr, Default, IsOldWorkshop},
    {"PlaneAngleHeader", "QOROldWF3Commands", "QORCom3DPlaneAngle", nullptr, Default, IsOldWorkshop},
    {"WF3DPointHeader", "QOROldWF3Commands", "QORCom3DPoint", nullptr, Default, IsOldWorkshop},
    {"WF3DLineHeader", "QOROldWF3Commands", "QORCom3DLine", nullptr, Default, IsOldWorkshop},
    {"WF3DPlaneHeader", "QOROldWF3Commands", "QORCom3DPlane", nullptr, Default, IsOldWorkshop},
    {"MeasureBetween", "QORGscMeasure", "QORSiLaMeasureBetwCmd", nullptr, Default, IsNewWorkshop},
    {"MeasureItem", "QORGscMeasure", "QORSiLaMeasureEdgeCmd", nullptr, Default, IsNewWorkshop},
    {"ApplyMaterial", "FinishControl", "QORMatApplyMaterialCmd", nullptr, Default},
};

// The headers hold them for good.
static QORString* ArgumentOf(const Declared& row) {
  static std::map<std::string, QORString> all;
  return row.argument ? &all.try_emplace(row.argument, row.argument).first->second : nullptr;
}

void PrtWks::CreateCommands() {
  for (const Declared& row : declared)
    if (!row.when || row.when()) row.make(row, ArgumentOf(row));
}

// ---- toolbars

static QORCmdContainer* Palette(const char* name, std::initializer_list<const char*> starters) {
  auto* palette = new QORCmdContainer(name, 1);
  palette->SetCustomerName(name);
  palette->AddView(0, 1);
  for (const char* header : starters) {
    auto* starter = new QORCmdStarter(header, 1);
    starter->SetCustomerName(header);
    starter->SetCommand(header, 0);
    palette->AddChild(starter);
  }
  return palette;
}

QORCmdWorkshop* PrtWks::CreateWorkshop() {
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  if (layout && Levels::OPENFEATURE_JWR3())
    AddCallback(layout->GetCallbackManager(), QORFrmWindow::WINDOW_ACTIVATED, &PrtWks::OnWindowActivated);
  auto* workshop = new QORCmdWorkshop("PrtWks", 1);
  workshop->AddChild(Palette("MaterialPalette", {"ApplyMaterial"}));
  if (IsNewWorkshop()) workshop->AddChild(Palette("GapscopePalette", {"MeasureBetween", "MeasureItem"}));
  return workshop;
}

PrtWks::~PrtWks() {
  if (QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout()) RemoveSubscriberCallbacks(layout->GetCallbackManager());
}

// Each editor goes on in its own workbench, and knows whether there is one to go back to.
void PrtWks::OnWindowActivated(const char*, void*, QORNotification*, void*, long) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (auto* manager = QORMMUICmdHeaderManager::Of(editor))
    manager->SetExitHeader(QORCommandHeader::GetHeaderFromList("QORExitWorkbench"));
  QORString associated;
  QORMmuWorkshopServices(editor).GetAssociatedWorkbench(associated);
  QORMmuWorkshopServices::SetCurrentWorkbench(associated);
}
