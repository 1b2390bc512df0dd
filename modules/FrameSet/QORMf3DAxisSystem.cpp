#include "FrameSet/QORMf3DAxisSystem.h"

#include <algorithm>
#include <sstream>

#include "FrameSet/QORKeySetAxisSystem.h"
#include "FrameSet/QORMf3DAxisSystemMove.h"
#include "FrameSet/QORMf3DAxisSystemUpdater.h"
#include "FrameSet/coordinates.h"
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "FrameSet/trace.h"
#include "NumKit/QORMath3x3Matrix.h"
#include "NumKit/QORMathAxis.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/selection/lost_elements.h"
#include "features/QORILineicGraphicProperties.h"
#include "features/QORIModelEvents.h"
#include "features/QORINewDescendants.h"
#include "features/QORISpecAttrAccess.h"
#include "features/notices/local_axis_system.h"
#include "features/notices/notices.h"
#include "features/stored_rules.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "knowledge/QORIParmAsStored.h"
#include "system/at_load.h"
#include "system/catalogs.h"

// The dictionary asks extensions in the order in which they enter, and this one inherits another way to move.
QOR_AT_LOAD { QORMf3DAxisSystemMove::MetaObject(); };

QOR_REGISTER(QORMf3DAxisSystem, DataExtension, "RidadudovaZavuzaz", "AxisSystem")
QOR_ANSWERS(QORMf3DAxisSystem, QORIMf3DAxisSystem)
QOR_ANSWERS(QORMf3DAxisSystem, QORISpecObject)
QOR_ANSWERS(QORMf3DAxisSystem, LifeCycleObject)

static constexpr HRESULT E_UNEXPECTED = HRESULT(0x8000FFFF);

// Bits of "_Mode". Those from HasElement on belong to the element or axis of a number.
enum Bit { Current = 0, OriginByCoordinates = 1, HasElement = 1, IsOpposite = 5, AxisByCoordinates = 8 };

static constexpr int Axes = 3, OriginPoint = 4, Elements = 4;

// --- Coordinates ---

HRESULT QORMf3DAxisSystem::SetParm(const QORICkeParm_var parameters[4][3]) {
  QORISpecAttrAccess_var access = GetImpl();
  auto* key = QORKeySetAxisSystem::GetKeyAxisSystem_Coord(access);
  if (access->TestAttributeValue(key)) access->Unset(key);
  for (int i = 0; i < frames::Rows * frames::Columns; ++i)
    access->Append(key, parameters[i / frames::Columns][i % frames::Columns]);
  return S_OK;
}

HRESULT QORMf3DAxisSystem::GetParm(QORICkeParm_var parameters[4][3]) {
  QORISpecAttrAccess_var access = GetImpl();
  auto* key = QORKeySetAxisSystem::GetKeyAxisSystem_Coord(access);
  for (int i = 0; i < frames::Rows * frames::Columns; ++i)
    parameters[i / frames::Columns][i % frames::Columns] = access->GetSpecObject(key, i + 1);
  return S_OK;
}

static const qor::StoredRule rule("AxisSystem", [](const QORISpecObject_var& system) {
  auto coordinates = qor::FeaturesIn(system->GetAttribute("_Coord"));
  return coordinates.Size() == frames::Rows * frames::Columns &&
         std::ranges::all_of(coordinates, [](const QORIParmAsStored_var& number) { return !!number; });
});

HRESULT QORMf3DAxisSystem::SetAllTypesToCoordinates() {
  for (int axis = 1; axis <= Axes; ++axis)
    if (HRESULT status = SetAxisType(axis, QORAxisSystemCoordinatesDirection)) return status;
  return S_OK;
}

HRESULT QORMf3DAxisSystem::SetOrigin(const QORMathPoint& origin) {
  QORICkeParm_var parameters[4][3];
  GetParm(parameters);
  frames::Write(parameters[0], origin);
  return SetOriginType(QORAxisSystemCoordinatesPoint);
}

HRESULT QORMf3DAxisSystem::GetOrigin(QORMathPoint& origin) {
  QORICkeParm_var parameters[4][3];
  GetParm(parameters);
  origin = frames::ReadPoint(parameters[0]);
  return S_OK;
}

HRESULT QORMf3DAxisSystem::SetVectors(const QORMathVector& x, const QORMathVector& y) {
  if (!x.IsOrthogonal(y)) return E_INVALIDARG;
  QORMathVector z = x ^ y;
  z.Normalize();
  QORICkeParm_var parameters[4][3];
  GetParm(parameters);
  frames::Write(parameters[1], x);
  frames::Write(parameters[2], y);
  frames::Write(parameters[3], z);
  return SetAllTypesToCoordinates();
}

HRESULT QORMf3DAxisSystem::GetVectors(QORMathVector& x, QORMathVector& y) {
  QORICkeParm_var parameters[4][3];
  GetParm(parameters);
  x = frames::Read(parameters[1]);
  y = frames::Read(parameters[2]);
  return S_OK;
}

HRESULT QORMf3DAxisSystem::SetMathAxis(const QORMathAxis& axis) {
  QORICkeParm_var parameters[4][3];
  GetParm(parameters);
  frames::Write(parameters, axis);
  HRESULT status = SetAllTypesToCoordinates();
  return status ? status : SetOriginType(QORAxisSystemCoordinatesPoint);
}

HRESULT QORMf3DAxisSystem::GetMathAxis(QORMathAxis& axis) {
  QORICkeParm_var parameters[4][3];
  GetParm(parameters);
  axis.SetOrigin(frames::ReadPoint(parameters[0]));
  axis.SetDirections(frames::Read(parameters[1]), frames::Read(parameters[2]), frames::Read(parameters[3]));
  return S_OK;
}

HRESULT QORMf3DAxisSystem::IsDirect(int& direct) {
  QORICkeParm_var parameters[4][3];
  GetParm(parameters);
  QORMathVector x = frames::Read(parameters[1]), y = frames::Read(parameters[2]), z = frames::Read(parameters[3]);
  bool spansSpace = x.Norm() > 0 && y.Norm() > 0 && z.Norm() > 0;
  if (spansSpace && x.IsOrthogonal(y) && x.IsOrthogonal(z) && y.IsOrthogonal(z))
    direct = QORMath3x3Matrix(x, y, z).Determinant() > 0;
  else
    direct = QORAxisSystemNotOrthogonal;
  return S_OK;
}

// --- How origin and axes are given ---

HRESULT QORMf3DAxisSystem::SetMode(int bit, int value) {
  QORISpecAttrAccess_var access = GetImpl();
  auto* key = QORKeySetAxisSystem::GetKeyAxisSystem_Mode(access);
  axisSystemTrace("SetMode ", bit, " : ", value);
  access->SetInteger(key, (access->GetInteger(key) & ~(1 << bit)) + value * (1 << bit));
  return S_OK;
}

HRESULT QORMf3DAxisSystem::GetMode(int bit, int& value) {
  QORISpecAttrAccess_var access = GetImpl();
  value = access->GetInteger(QORKeySetAxisSystem::GetKeyAxisSystem_Mode(access)) >> bit & 1;
  return S_OK;
}

bool QORMf3DAxisSystem::Has(int bit) {
  int value;
  GetMode(bit, value);
  return value;
}

HRESULT QORMf3DAxisSystem::SetOriginType(int type) {
  bool byCoordinates = type == QORAxisSystemCoordinatesPoint;
  SetMode(OriginByCoordinates, byCoordinates);
  return byCoordinates ? SetDefinitionElement(OriginPoint, nullptr) : S_OK;
}

HRESULT QORMf3DAxisSystem::GetOriginType(int& type) {
  type = Has(OriginByCoordinates) ? QORAxisSystemCoordinatesPoint : QORAxisSystemElementPoint;
  return S_OK;
}

HRESULT QORMf3DAxisSystem::CheckAxisNumber(int axis) { return axis >= 1 && axis <= Axes ? S_OK : E_INVALIDARG; }

HRESULT QORMf3DAxisSystem::SetAxisType(int axis, QORAxisSystemDirectionType type) {
  if (HRESULT status = CheckAxisNumber(axis)) return status;
  SetMode(IsOpposite + axis, type == QORAxisSystemOppositeDirection);
  SetMode(AxisByCoordinates + axis, type == QORAxisSystemCoordinatesDirection);
  return type == QORAxisSystemCoordinatesDirection ? SetDefinitionElement(axis, nullptr) : S_OK;
}

HRESULT QORMf3DAxisSystem::GetAxisType(int axis, QORAxisSystemDirectionType& type) {
  if (HRESULT status = CheckAxisNumber(axis)) return status;
  type = Has(AxisByCoordinates + axis) ? QORAxisSystemCoordinatesDirection
         : Has(IsOpposite + axis)      ? QORAxisSystemOppositeDirection
                                       : QORAxisSystemElementDirection;
  return S_OK;
}

// --- Elements ---

HRESULT QORMf3DAxisSystem::DefEltsBeforeElt(int number, int& count) {
  QORISpecAttrAccess_var access = GetImpl();
  if (access->Size(QORKeySetAxisSystem::GetKeyAxisSystem_Elts(access)) > Elements) return E_UNEXPECTED;
  count = 0;
  for (int other = 1; other < number; ++other) count += Has(HasElement + other);
  return S_OK;
}

HRESULT QORMf3DAxisSystem::GetDefinitionElement(int number, QORBaseUnknown_var& element) {
  element = nullptr;
  int before = 0;
  if (HRESULT status = DefEltsBeforeElt(number, before)) return status;
  if (!Has(HasElement + number)) return S_OK;
  QORISpecAttrAccess_var access = GetImpl();
  element = access->GetSpecObject(QORKeySetAxisSystem::GetKeyAxisSystem_Elts(access), before + 1);
  return S_OK;
}

// Features that stand for a selected face, edge or vertex live as long as the axis system uses them.
void QORMf3DAxisSystem::Own(const QORBaseUnknown_var& element) {
  if (QORIMfBRep_var(element)) QORINewDescendants_var(GetImpl())->AppendChild(element);
}

void QORMf3DAxisSystem::Discard(const QORBaseUnknown_var& element) {
  if (QORIMfBRep_var(element)) QORINewDescendants_var(GetImpl())->RemoveChild(element);
}

HRESULT QORMf3DAxisSystem::SetDefinitionElement(int number, const QORBaseUnknown_var& element) {
  axisSystemTrace("SetDefinitionElement ", number, " : ", QORISpecObject_var(element));
  int before = 0;
  if (HRESULT status = DefEltsBeforeElt(number, before)) return status;
  QORISpecAttrAccess_var access = GetImpl();
  auto* key = QORKeySetAxisSystem::GetKeyAxisSystem_Elts(access);
  int position = before + 1;
  bool replaces = Has(HasElement + number);
  QORBaseUnknown_var old = replaces ? access->GetSpecObject(key, position) : nullptr;

  if (!element) {
    if (!replaces) return S_OK;
    access->RemovePosition(key, position);
    Discard(old);
    return SetMode(HasElement + number, 0);
  }
  if (access->Locate(key, element)) return old == element ? S_OK : E_INVALIDARG;  // it has one role only

  HRESULT status = replaces ? access->SetSpecObject(key, element, position) : access->InsertAt(key, element, position);
  if (status) return status;
  if (replaces) {
    Discard(old);
  } else {
    SetMode(HasElement + number, 1);
    if (number <= Axes) SetMode(AxisByCoordinates + number, 0);
  }
  Own(element);
  return S_OK;
}

HRESULT QORMf3DAxisSystem::SetOriginPoint(const QORBaseUnknown_var& point) {
  if (point && !QORPoint_var(point)) return E_INVALIDARG;
  HRESULT status = SetDefinitionElement(OriginPoint, point);
  return point && !status ? SetOriginType(QORAxisSystemElementPoint) : status;
}

HRESULT QORMf3DAxisSystem::GetOriginPoint(QORBaseUnknown_var& point) {
  return GetDefinitionElement(OriginPoint, point);
}

HRESULT QORMf3DAxisSystem::SetAxisDirection(int axis, const QORBaseUnknown_var& element) {
  if (HRESULT status = CheckAxisNumber(axis)) return status;
  if (element && !QORPlane_var(element) && !QORLine_var(element) && !QORPoint_var(element)) return E_INVALIDARG;
  return SetDefinitionElement(axis, element);
}

HRESULT QORMf3DAxisSystem::GetAxisDirection(int axis, QORBaseUnknown_var& element) {
  element = nullptr;
  HRESULT status = CheckAxisNumber(axis);
  return status ? status : GetDefinitionElement(axis, element);
}

// --- Questions ---

HRESULT QORMf3DAxisSystem::GetOriginPointBRepAccess(QORIBRepAccess_var& selection) {
  selection = nullptr;
  return S_OK;
}

HRESULT QORMf3DAxisSystem::GetAxisBRepAccess(int axis, QORIBRepAccess_var& selection) {
  if (HRESULT status = CheckAxisNumber(axis)) return status;
  selection = nullptr;
  return S_OK;
}

HRESULT QORMf3DAxisSystem::GetPlaneBRepAccess(int axis, QORIBRepAccess_var& selection) {
  selection = nullptr;
  return CheckAxisNumber(axis);
}

HRESULT QORMf3DAxisSystem::IsIsolated(bool& isolated) {
  isolated = false;
  QORISpecAttrAccess_var access = GetImpl();
  if (access->Size(QORKeySetAxisSystem::GetKeyAxisSystem_Elts(access)) || !Has(OriginByCoordinates)) return S_OK;
  for (int axis = 1; axis <= Axes; ++axis)
    if (!Has(AxisByCoordinates + axis)) return S_OK;
  QORICkeParm_var parameters[4][3];
  GetParm(parameters);
  for (auto& row : parameters)
    for (auto& parameter : row)
      if (parameter && parameter->Driver()) return S_OK;
  isolated = true;
  return S_OK;
}

HRESULT QORMf3DAxisSystem::IsCurrent(bool& current) {
  current = Has(Current);
  return S_OK;
}

HRESULT QORMf3DAxisSystem::SetCurrent(bool current) {
  constexpr int Solid = 1, Dashed = 3;
  if (QORILineicGraphicProperties_var lines = GetImpl()) lines->SetLineType(current ? Solid : Dashed);
  return SetMode(Current, current);
}

// --- Life ---

static bool AreUpToDate(const QORBaseUnknown_var elements[4], const QORICkeParm_var parameters[4][3]) {
  auto isUpToDate = [](const QORISpecObject_var& input) { return !input || input->IsUpToDate(nullptr); };
  for (int row = 0; row < frames::Rows; ++row)
    if (!isUpToDate(elements[row]) || !std::all_of(parameters[row], parameters[row] + frames::Columns, isUpToDate))
      return false;
  return true;
}

static QORUnicodeString TextOfRows(const QORICkeParm_var parameters[4][3]) {
  std::ostringstream text;
  for (int row = 0; row < frames::Rows; ++row) text << " " << frames::Read(parameters[row]);
  return text.str();
}

// What nobody gave follows the current axis system; in the current one itself it stays as it was.
QORMathAxis QORMf3DAxisSystem::GetReference() {
  QORIMf3DAxisSystem_var current = As<QORIMf3DAxisSystem>();
  if (!Has(Current)) {
    current = nullptr;
    if (QORIMf3DAxisSystemManager_var manager = GetFeatContainer()) manager->GetCurrentAxisSystem(current);
  }
  QORMathAxis reference;
  if (current) current->GetMathAxis(reference);
  return reference;
}

// Without that an element says nothing about origin and axes: they stay where it left them.
static bool HasGeometry(const QORBaseUnknown_var& element) {
  return QORPoint_var(element) || QORPlane_var(element) || QORLine_var(element);
}

static QORUnicodeString TextOfLost(const QORISpecObject_var& element) {
  if (QORIMfBRep_var selection = element) return qor::TellLost(selection).c_str();
  return element->GetName() + " has no geometry.";
}

int QORMf3DAxisSystem::Build() {
  axisSystemTrace("Build ", QORISpecObject_var(GetImpl()));
  QORICkeParm_var parameters[4][3];
  GetParm(parameters);
  int types[4];
  QORBaseUnknown_var elements[4];
  GetOriginType(types[0]);
  if (types[0] != QORAxisSystemCoordinatesPoint) GetOriginPoint(elements[0]);
  for (int axis = 1; axis <= Axes; ++axis) {
    QORAxisSystemDirectionType type;
    GetAxisType(axis, type);
    types[axis] = type;
    if (type != QORAxisSystemCoordinatesDirection) GetAxisDirection(axis, elements[axis]);
  }
  for (auto& element : elements)
    if (element && !HasGeometry(element)) Fail(TextOfLost(element));
  bool inputsUpToDate = AreUpToDate(elements, parameters);
  QORMathAxis reference = GetReference();
  const QORMathVector former[] = {frames::Read(parameters[1]), frames::Read(parameters[2]),
                                  frames::Read(parameters[3])};

  using Updater = QORMf3DAxisSystemUpdater;
  Updater::UpdateLiteralsFromGeometry(elements[0], QORAxisSystemElementDirection, parameters[0], 0, 0, 0);
  Updater::BuildImplicitOrigin(types, elements, reference, parameters);
  QORMathPoint origin = frames::ReadPoint(parameters[0]);
  for (int axis = 1; axis <= Axes; ++axis)
    Updater::UpdateLiteralsFromGeometry(elements[axis], QORAxisSystemDirectionType(types[axis]), parameters[axis],
                                        origin.GetX(), origin.GetY(), origin.GetZ());
  int isDirect;
  Updater::BuildOrthogonalAxisSystem(types, elements, reference, parameters, isDirect);
  if (isDirect == QORAxisSystemNotOrthogonal && !holdsTyped) Updater::TurnAlong(elements, former, parameters, isDirect);
  axisSystemTrace("Build ends : direct ", isDirect, [&] { return TextOfRows(parameters); });
  if (isDirect == QORAxisSystemNotOrthogonal)
    Fail(QORMsgCatalog::BuildMessage("AxisSystemNLS", "UpdateErrorNotOrthogonal"));

  if (QORIUpdateError_var errors = GetImpl()) errors->UnsetUpdateError();
  SetUpToDate(inputsUpToDate);
  if (Has(Current)) {
    QORMathAxis axis;
    GetMathAxis(axis);
    qor::SetLocalAxisSystem(axis);
  }
  TellDisplays();
  return 0;
}

void QORMf3DAxisSystem::Fail(const QORUnicodeString& diagnostic) {
  auto* error = new QORMfErrUpdate;
  error->SetDiagnostic(1, diagnostic);
  if (QORIUpdateError_var errors = GetImpl()) {
    errors->UnsetUpdateError();  // else the new error would repeat the text of the old one
    errors->SetUpdateError(error);
    error->AddRef();  // for whoever catches it
    KeptErrors::Keep(error);
  }
  qor::Raise(error);
}

void QORMf3DAxisSystem::TellDisplays() {
  QORIModelEvents_var events = GetPart();
  if (!events) return;
  QORModify modified(GetImpl(), QORModify::ClassId());
  events->Dispatch(modified);
}

void QORMf3DAxisSystem::remove(int closing) {
  if (!closing && Has(Current)) qor::SetLocalAxisSystem(QORMathAxis());
  QORMf3DGeometricalElement::remove(closing);
}
