#include "ShiftDesk/placing/QORMvTransfoPanel.h"

#include <algorithm>

#include "knowledge/QORParmDictionary.h"
#include "panels/QORDlgLabel.h"
#include "products/QORAsmCout.h"

QOR_REGISTER(QORMvTransfoPanel, Implementation, "MoveUI")

static constexpr char TransfoPanelTrace[] = "MvTransfoPanel";

namespace {
// For the next panel, in millimetres and degrees.
struct Remembered {
  double coordinates[3] = {}, distance = 0, angle = 0;
  int axis = 0;
  bool movesLeaves = false;
} remembered;
}  // namespace

void QORAsmGetMagnitude(QORICkeMagnitude_var& length, QORICkeUnit_var& lengthUnit, QORICkeMagnitude_var& angle,
                        QORICkeUnit_var& angleUnit) {
  length = QORParmDictionary::LengthType();
  lengthUnit = length ? length->Unit() : nullptr;
  angle = QORParmDictionary::AngleType();
  angleUnit = angle ? angle->Unit() : nullptr;
}

// ---- editors hold their numbers in the units of the magnitude

static double Read(const QORCkeUnitFrame* editor, const QORICkeUnit_var& unit) {
  return unit ? unit->FromMKS(editor->GetValue()) : editor->GetValue();
}

static void Write(QORCkeUnitFrame* editor, const QORICkeUnit_var& unit, double value) {
  editor->SetValue(unit ? unit->ToMKS(value) : value);
}

static QORCkeUnitFrame* MakeEditor(QORDialog* page, const char* label, const char* name, int row,
                                   const QORICkeMagnitude_var& magnitude, int width) {
  (new QORDlgLabel(page, label))->SetCell({row, 0});
  auto* editor = new QORCkeUnitFrame(page, name, magnitude);
  editor->SetVisibleTextWidth(width);
  editor->SetMaximumTextLength(width);
  editor->SetCell({row, 1});
  return editor;
}

namespace {
// Takes the numbers of its page.
class ApplyButton : public QORDlgPushButton {
 public:
  using QORDlgPushButton::QORDlgPushButton;

 protected:
  int TakePress() override { return qor::TellFault(*GetParent()) || QORDlgPushButton::TakePress(); }
};
}  // namespace

// ---- the panel

QORMvTransfoPanel::QORMvTransfoPanel(QORDialog* parent, const QORString& name, unsigned long style,
                                     bool showsLeafChoice)
    : QORFrmDialog(parent, name, style | WithOK | WithCancel) {
  AddResourcePath("QORMvTransfoPanel", "QORMvTransfoPanel");
  QORAsmGetMagnitude(lengths, millimetre, angles, degree);
  SetDefaultButton(0);
  SetRectPosition(6, 6);
  SetDefaultOrientation(0);
  pages = new QORDlgTabContainer(this, "containerPages");
  pages->SetCell({0, 0});
  BuildTranslation();
  BuildRotation();
  leafChoice = new QORDlgCheckButton(this, "UICompOrLeafChoice");
  leafChoice->SetCell({1, 0});
  if (remembered.movesLeaves) leafChoice->SetState(QORDlgStateButton::On);
  leafChoice->SetVisibility(showsLeafChoice ? Shown : Hidden);
  for (QORCkeUnitFrame* entry : ListEntries())
    AddAnalyseNotificationCB(entry->GetEditor(), QORDlgTypeNotification::Example(), &QORMvTransfoPanel::TypeCB);
  AddAnalyseNotificationCB(this, GetOKNotification(), &QORMvTransfoPanel::OkCB);
}

QORMvTransfoPanel::Page QORMvTransfoPanel::MakePage(QORDlgTabPage* page, const std::string& prefix, int selectRow,
                                                    int lastRow) {
  auto name = [&](const char* kind) { return QORString((prefix + kind + "Button").c_str()); };
  auto place = [](QORDlgPushButton* button, QORDlgCell cell, int sensitivity) {
    button->SetCell(cell);
    button->SetSensitivity(sensitivity);
    return button;
  };
  return {place(new ApplyButton(page, name("Apply")), {lastRow, 0}, Insensitive),
          place(new QORDlgPushButton(page, name("Sel")), {selectRow, 2}, Sensitive),
          place(new QORDlgPushButton(page, name("Invert")), {lastRow, 1}, Insensitive)};
}

void QORMvTransfoPanel::BuildTranslation() {
  auto* page = new QORDlgTabPage(pages, "transPage");
  static constexpr const char *labels[] = {"labelDX", "labelDY", "labelDZ"},
                              *names[] = {"saisieDX", "saisieDY", "saisieDZ"};
  for (int i = 0; i < 3; ++i) {
    coordinates[i] = MakeEditor(page, labels[i], names[i], i, lengths, 8);
    Write(coordinates[i], millimetre, remembered.coordinates[i]);
  }
  distance = MakeEditor(page, "labelDistance", "saisieDistance", 3, lengths, 8);
  distance->SetSensitivity(Insensitive);
  Write(distance, millimetre, remembered.distance);
  translation = MakePage(page, "trans", 1, 4);
}

void QORMvTransfoPanel::BuildRotation() {
  auto* page = new QORDlgTabPage(pages, "rotPage");
  static constexpr const char* names[] = {"CheckButtonX", "CheckButtonY", "CheckButtonZ"};
  for (int i = 0; i < 3; ++i) {
    axes[i] = new QORDlgRadioButton(page, names[i]);
    axes[i]->SetCell({i, 0});
    AddAnalyseNotificationCB(axes[i], axes[i]->GetModifyNotification(), &QORMvTransfoPanel::AxisCB);
  }
  axes[remembered.axis]->SetState(QORDlgStateButton::On);
  angle = MakeEditor(page, "labelAngle", "saisieAngle", 3, angles, 12);
  angle->SetPrecision(12);
  Write(angle, degree, remembered.angle);
  rotation = MakePage(page, "rot", 1, 4);
}

// The distance has a sensitivity of its own.
void QORMvTransfoPanel::SetEditorsSensitive(int sensitivity) {
  for (QORCkeUnitFrame* editor : coordinates) editor->SetSensitivity(sensitivity);
  for (QORDlgRadioButton* axis : axes) axis->SetSensitivity(sensitivity);
  if (sensitivity == Insensitive) distance->SetSensitivity(Insensitive);
}

void QORMvTransfoPanel::UncheckRotationAxis() {
  for (QORDlgRadioButton* axis : axes) axis->SetState(QORDlgStateButton::Off);
}

// ---- numbers of the last time

std::vector<QORCkeUnitFrame*> QORMvTransfoPanel::ListEntries() const {
  return {coordinates[0], coordinates[1], coordinates[2], distance, angle};
}

void QORMvTransfoPanel::DropLast(const QORCommand* kept) {
  for (QORCkeUnitFrame* entry : ListEntries())
    if (showsLast && entry->GetEditor() != kept) entry->SetValue(0);
}

// Whoever gives one number means that alone.
void QORMvTransfoPanel::TypeCB(QORCommand* editor, QORNotification*, void*) {
  DropLast(editor);
  showsLast = false;
}

// OK turns by the angle that is shown, be it of the last time.
void QORMvTransfoPanel::TakeAxis() {
  DropLast(angle->GetEditor());
  isRotationNew = true;
}

// It has been used: OK does not move by it again, unless it is typed once more.
static void Settle(QORCkeUnitFrame* entry) { entry->SetValue(entry->GetValue()); }

// ---- translations

static void TraceVector(const QORMathVector& vector) {
  QORAsmCout trace(TransfoPanelTrace, "Translation");
  trace << "dx = " << vector.GetX() << "dy = " << vector.GetY() << "dz = " << vector.GetZ()
        << "distance = " << vector.Norm();
}

QORMathVector QORMvTransfoPanel::ReadVector() const {
  QORMathVector vector(Read(coordinates[0], millimetre), Read(coordinates[1], millimetre),
                       Read(coordinates[2], millimetre));
  TraceVector(vector);
  return vector;
}

void QORMvTransfoPanel::SetTranslation(const QORMathVector& vector) {
  DropLast();
  showsLast = false;
  const double values[] = {vector.GetX(), vector.GetY(), vector.GetZ()};
  for (int i = 0; i < 3; ++i) Write(coordinates[i], millimetre, values[i]);
  Write(distance, millimetre, vector.Norm());
  TraceVector(vector);
  isTranslationNew = true;
}

bool QORMvTransfoPanel::HasNewTranslation() const {
  return isTranslationNew || std::ranges::any_of(coordinates, [](auto* one) { return one->GetEditor()->IsTyped(); });
}

QORMathTransformation QORMvTransfoPanel::GetTranslation() {
  lastVector = ReadVector();
  for (QORCkeUnitFrame* coordinate : coordinates) Settle(coordinate);
  Write(distance, millimetre, lastVector.Norm());
  isTranslationNew = false;
  return QORMathTransformation(lastVector);
}

QORMathTransformation QORMvTransfoPanel::GetOppositeTranslation() const {
  return QORMathTransformation(-2. * lastVector);
}

double QORMvTransfoPanel::GetDistance() const {
  double keyed = Read(distance, millimetre);
  QORAsmCout(TransfoPanelTrace, "GetDistance") << "distance = " << keyed;
  return keyed;
}

// ---- rotations

void QORMvTransfoPanel::SetRotation(const QORMathLine& axis) {
  rotationLine = axis;
  TakeAxis();
}

QORMathTransformation QORMvTransfoPanel::GetRotation() {
  for (int i = 0; i < 3; ++i)
    if (axes[i]->IsOn())
      rotationLine = QORMathLine(QORMathPoint(), QORMathVector(double(i == 0), double(i == 1), double(i == 2)));
  lastAxis = rotationLine;
  lastAngle = Read(angle, degree);
  Settle(angle);
  QORAsmCout(TransfoPanelTrace, "Rotation") << "angle = " << lastAngle;
  isRotationNew = false;
  return {lastAxis, lastAngle};
}

QORMathTransformation QORMvTransfoPanel::GetOppositeRotation() const { return {lastAxis, -2 * lastAngle}; }

// ---- the end

void QORMvTransfoPanel::OkCB(QORCommand*, QORNotification*, void*) {
  remembered = {};
  for (int i = 0; i < 3; ++i) {
    remembered.coordinates[i] = Read(coordinates[i], millimetre);
    if (axes[i]->IsOn()) remembered.axis = i;
  }
  remembered.distance = GetDistance();
  remembered.angle = Read(angle, degree);
  remembered.movesLeaves = leafChoice->IsOn();
  SendNotification(GetFather(), GetOKNotification());
}
