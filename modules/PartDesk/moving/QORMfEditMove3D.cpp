#include "PartDesk/moving/QORMfEditMove3D.h"

#include <memory>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathDirection.h"
#include "PartDesk/moving/CmdMoveGeom.h"
#include "PartDesk/moving/MoveGroup.h"
#include "PartDesk/moving/movability.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUINotify.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/updating.h"
#include "PartKernel/interfaces/QORIDatumFactory.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartKernel/interfaces/QORIPrtContCCPManagement.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/selection/QORPSO.h"
#include "features/QORIAlias.h"
#include "features/QORIModelEvents.h"
#include "features/QORIPathAccess.h"
#include "features/QORIProperty.h"
#include "features/notices/notices.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORTransfoManager.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORISketch.h"
#include "panels/main_window.h"
#include "products/QORIMove.h"
#include "scene/QORI3DCompass.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORI3DMoveConfiguration.h"
#include "system/catalogs.h"
#include "system/errors.h"

QOR_REGISTER(QORMfEditMove3D, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D", "MechanicalTool", "Sketch")
QOR_ANSWERS_IF(QORMfEditMove3D, QORISelectMove3D, QORMfSelectMove3DPreCond)

QOR_REGISTER(BagForMove3D, Implementation, "RidadudovaZavuzazUI", "QORNull")
QOR_DISPLAYS(BagForMove3D, QORI3DGeoVisu)

using Objects = QORListValQORBaseUnknown_var;

static QORUnicodeString Text(const char* key) { return QORMsgCatalog::BuildMessage("QORMfEditMove3D", key); }

static QORUnicodeString ListedNames(const Objects& elements) {
  QORUnicodeString lines;
  for (const QORIAlias_var element : elements)
    if (element) lines = lines + "    - " + element->GetAlias() + "\n";
  return lines;
}

// OK answers yes.
static bool Agrees(const char* box, const QORUnicodeString& text) {
  constexpr unsigned long style = QORDlgNotify::Question | QORDlgNotify::OKCancel | 0x200;
  return qor::ShowBox(box, style, text, Text("Title")) == QORDlgNotify::Agreed;
}

// Motions come in the frame of the viewer; the part may be edited where it stands in a product.
static QORMathTransformation InPart(const QORMathTransformation& motion) {
  QORMathTransformation place = QORMMUIServices::UIActivePlace();
  return place.Inverse() * motion * place;
}

static QORI3DCompass* Compass() {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  return editor ? editor->GetCompass() : nullptr;
}

static void Tell(QORBaseUnknown* element, QORModelNotification&& notice) {
  if (QORIModelEvents_var events = QORBaseUnknown_var(element)) events->Dispatch(notice);
}

// ---- the compass comes and goes

int QORMfEditMove3D::Init(QORBaseUnknown* configuration) {
  uiTrace("QORMfEditMove3D::Init");
  question = ToAsk;
  QORMathPoint origin, low, high;
  QORMathDirection first(1, 0, 0), second(0, 1, 0), third(0, 0, 1);
  QORError* error = qor::Guard([&] {
    QORIGeometricalElement_var element = GetImpl();
    if (!element) return;
    element->GetCharacteristicPoints(origin, low, high);
    element->GetCharacteristicDirections(first, second, third);
  });
  if (error) {
    first = QORMathDirection(1, 0, 0);
    second = QORMathDirection(0, 1, 0);
    third = QORMathDirection(0, 0, 1);
    origin = QORMathPoint();
  }
  Flush(error);
  if (QORI3DMoveConfiguration_var compass = QORBaseUnknown_var(configuration))
    compass->SetAxisSystem(QORMMUIServices::UIActivePlace() * QORMathAxis(origin, first, second, third));
  if (!AreBodiesMoved()) return 0;
  if (QORI3DCompass* compass = Compass(); compass && !compass->IsInDefaultState()) FollowGlider(compass);
  MoveGroup::Get().Join(GetImpl());
  return 0;
}

int QORMfEditMove3D::End() {
  uiTrace("QORMfEditMove3D::End");
  if (AreBodiesMoved()) Reset();
  question = ToAsk;
  return 0;
}

void QORMfEditMove3D::Reset() {
  if (QORFrmEditor* editor = QORMMUIServices::Editor()) editor->GetPSO()->Empty();
  bag = nullptr;
  LeaveGlider();
  if (QORI3DCompass* compass = Compass()) compass->SetValue(0);
  question = ToAsk;
  MoveGroup::Get().Clear();
}

// The compass stays with the element for the rest of the drag.
int QORMfEditMove3D::Refuse(QORMathTransformation& motion) {
  isRefused = true;
  motion = {};
  return 0;
}

// ---- a drag
//
// BeginMove, many times Move, then EndMove. Either each element moves for itself, in a picture of its own (bag), or all
// that the compass holds moves as one group of bodies (MoveGroup). Only the picture follows the mouse; EndMove moves
// the elements, or makes a copy, and shows that in the place of the picture.
//
// A drag can be refused: as it begins, when something is fixed or the user does not want to move elements on which
// others depend, and as it ends, when sketches would have to leave their planes. A refused drag goes on without moving
// anything. The question about dependent elements comes once until the compass leaves: whoever declined and drags again
// means it.

void QORMfEditMove3D::BeginElementMove() {
  if (bag) return;
  QORI3DGeoVisu_var display = GetImpl();
  auto* rep = display ? dynamic_cast<QOR3DRep*>(display->GiveRep()) : nullptr;
  if (!rep) return;
  bag = qor::Take(new BagForMove3D(rep));
  Tell(GetImpl(), QORCreate(bag, QORMMUIServices(GetImpl()).Part()));
}

// Tells the user why nothing can move.
bool QORMfEditMove3D::IsHindered() {
  const bool isCopied = Compass() && Compass()->GetDuplicateMode();
  if (isCopied && !IsMovable(GetImpl())) {
    Reset();
    new QORMMUINotify(Text("CannotDuplicate"), Text("Title"), QORDlgNotify::Information);
    return true;
  }
  const Objects& fixed = MoveGroup::Get().Fixed();
  if (!fixed.Size() && (isCopied || MoveGroup::Get().HasMoving())) return false;
  QORUnicodeString text = Text("ImpossibleMove");
  if (fixed.Size())
    text = QORUnicodeString("\n") + text + "\n" + Text("FixedElement") + "\n\n" + ListedNames(fixed) +
           Text("FixedElement.Advice");
  Reset();
  new QORMMUINotify(text, Text("Title.Error"), QORDlgNotify::Information);
  return true;
}

bool QORMfEditMove3D::AsksAboutChildren() {
  const Objects& children = MoveGroup::Get().ExternalChildren();
  if (!children.Size()) return true;
  if (question == ToAsk &&
      !Agrees("MMUIInfoNotify", Text("ExtChild") + "\n" + ListedNames(children) + "\n" + Text("ExtChild.Question"))) {
    question = Declined;
    return false;
  }
  question = Settled;
  return true;
}

int QORMfEditMove3D::BeginMove(QORMathTransformation& motion) {
  uiTrace("QORMfEditMove3D::BeginMove");
  isRefused = false;
  if (!AreBodiesMoved()) {
    BeginElementMove();
    return Move(motion);
  }
  MoveGroup& group = MoveGroup::Get();
  group.Join(GetImpl());
  group.Collect();
  if (IsHindered() || !AsksAboutChildren()) return Refuse(motion);
  if (group.TakeStep()) group.Display();
  return Move(motion);
}

int QORMfEditMove3D::Move(QORMathTransformation& motion) {
  uiTrace("QORMfEditMove3D::Move");
  if (isRefused) {
    motion = {};
    return 0;
  }
  BagForMove3D_var shown = AreBodiesMoved() ? MoveGroup::Get().bag : bag;
  if (shown) shown->SetMatrix(QOR4x4Matrix(InPart(motion)));
  return 0;
}

int QORMfEditMove3D::EndMove(QORMathTransformation& motion) {
  uiTrace("QORMfEditMove3D::EndMove");
  if (question == Declined) question = Settled;
  if (isRefused) return Refuse(motion);
  QORMathTransformation own = InPart(motion);
  bool isCopied = Compass() && Compass()->GetDuplicateMode();
  if (isCopied) {
    QORISpecObject_var copy = MakeMovedCopy(own);
    ShowResult(GetImpl(), AreBodiesMoved() ? MoveGroup::Get().bag : bag, copy);
    MoveGroup::Get().bag = nullptr;
    if (QORIMMNotifier_var notifier = copy) notifier->NotifyCreate();
  } else if (!AreBodiesMoved()) {
    if (QORIMove_var element = GetImpl()) element->Move(own);
    ShowResult(GetImpl(), bag, nullptr);
  } else if (!MoveGroupBy(own)) {
    return Refuse(motion);
  }
  UpdateAfterChange(GetImpl());
  return 0;
}

// ---- what it does to the part

void QORMfEditMove3D::FreeSketches(const Objects& sketches) {
  for (const QORISketch_var sketch : sketches)
    if (sketch && sketch->GetSupport() != QORBaseUnknown_var(sketch->GetAxis())) sketch->SetSupport(nullptr);
}

// 0: the user rather keeps the sketches in their planes.
bool QORMfEditMove3D::MoveGroupBy(const QORMathTransformation& motion) {
  MoveGroup& group = MoveGroup::Get();
  Objects left = group.SketchesLeftBy(motion);
  bool isWanted = !left.Size() || Agrees("Move Warning", Text("FreeSketch") + "\n" + ListedNames(left) + "\n" +
                                                             Text("FreeSketch.Question"));
  if (isWanted) FreeSketches(left);
  if (!group.TakeStep()) return isWanted;
  if (isWanted) group.Move(motion);
  for (const QORBaseUnknown_var& element : group.Elements()) ShowResult(element, group.bag, nullptr);
  group.bag = nullptr;
  return isWanted;
}

// The preview goes, and the result is selected in the place of the element.
void QORMfEditMove3D::ShowResult(QORBaseUnknown* element, BagForMove3D* shown, const QORISpecObject_var& result) {
  if (shown) Tell(element, QORDelete(shown));
  int redraw = NodeEvent::ModifyNow;
  if (QORIMMNotifier_var notifier = QORBaseUnknown_var(element)) notifier->SendEvent(&redraw);
  bag = nullptr;
  if (QORCommandHeader* header = QORCommandHeader::GetHeaderFromList("EditTranslation")) header->HoldCommand();
  new CmdMoveGeom(element, result ? result : QORISpecObject_var(QORBaseUnknown_var(element)));
}

// It does not follow the element: it would go back to it with the next update.
QORISpecObject_var QORMfEditMove3D::MakeMovedCopy(const QORMathTransformation& motion) {
  QORISpecObject_var element = GetImpl();
  QORIProperty_var marks = element;
  if (marks && marks->is_property_defined("FromArtToShape")) return MakeMovedDatum(motion);
  QORIMfInternalImportFactory_var factory = element->GetFeatContainer();
  QORIMechanicalFeature_var feature = element;
  if (!factory || !feature) return nullptr;
  constexpr int follows = 0, withResult = 1, inserted = 1;
  QORISpecObject_var copy = factory->CreateImportFromGeometricalElement(qor::PathOf(element), follows, withResult,
                                                                        qor::PathOf(feature->GetPart()), inserted);
  if (QORIMove_var movable = copy) movable->Move(motion);
  return copy;
}

QORISpecObject_var QORMfEditMove3D::MakeMovedDatum(const QORMathTransformation& motion) {
  QORISpecObject_var element = GetImpl();
  std::unique_ptr<Objects> results(element->GetImplementationValue(QORGeometry::ClassName()));
  QORIContainer_var container = element->GetFeatContainer();
  QORIPrtContainer_var part = container;
  QORIDatumFactory_var factory = container;
  if (!results || !part || !factory) return nullptr;
  QORTransfoManager copying(motion, part->GetGeometryContainer());
  for (const QORGeometry_var result : *results) copying.Add(result);
  copying.Run();
  Objects images;
  for (const QORGeometry_var result : *results) images.Append(copying.ReadImage(result));
  QORISpecObject_var copy = factory->CreateDatum(&images);
  QORIPrtContCCPManagement_var tools = container;
  if (copy && tools) tools->AddFeatureInTool(copy);
  if (QORIProperty_var marks = copy) marks->define_properties(QORIProperty_var(element)->get_all_properties());
  return copy;
}

// ---- the mouse over the compass shows what would move

void QORMfEditMove3D::FollowGlider(QORI3DCompass* compass) {
  LeaveGlider();
  glider = compass->GetGlider();
  QORCallbackManager* events = GetDefaultCallbackManager(glider);
  AddCallback(this, events, QORGliderPreactivate::ClassName(), &QORMfEditMove3D::OnPreactivate);
  AddCallback(this, events, QORGliderEndPreactivate::ClassName(), &QORMfEditMove3D::OnEndPreactivate);
}

void QORMfEditMove3D::LeaveGlider() {
  if (glider) RemoveSubscriberCallbacks(qor::Unknown(this), GetDefaultCallbackManager(glider));
  glider = nullptr;
}

void QORMfEditMove3D::OnPreactivate(const char*, void*, QORNotification*, void*, long) {
  MoveGroup& group = MoveGroup::Get();
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor || !Compass() || Compass()->IsInDefaultState() || !group.TakeStep()) return;
  group.Collect();
  Objects shown = group.Displayed();
  shown.Append(group.Elements());
  for (const QORIMechanicalFeature_var feature : shown)
    if (QORPathElement_var path = PathInEditor(feature)) editor->GetPSO()->AddElement(path);
}

void QORMfEditMove3D::OnEndPreactivate(const char*, void*, QORNotification*, void*, long) {
  if (QORFrmEditor* editor = QORMMUIServices::Editor()) editor->GetPSO()->Empty();
}
