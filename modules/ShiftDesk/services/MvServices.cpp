#include "ShiftDesk/services/MvServices.h"

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "commands/frame/QORFrmEditor.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "products/QORAsmCout.h"
#include "products/services.h"
#include "system/at_load.h"
#include "system/settings.h"

static constexpr char Trace[] = "MvServices";
static constexpr double AngularTolerance = QORRadianToDegree * 1e-6;  // degrees

// ---- translations

static QORMathLine LineOf(const QORLine_var& line) { return {line->GetOrigin(), QORMathVector(line->GetDirection())}; }

static QORMathPoint Start(const QORLine_var& line, const QORMathPoint* given) {
  return given ? *given : line->GetOrigin();
}

static QORMathPoint Start(const QORPlane_var& plane, const QORMathPoint* given) {
  return given ? *given : plane->GetMathPlane().GetOrigin();
}

static QORMathVector ToLine(const QORMathPoint& from, const QORLine_var& line) {
  return Projection(from, LineOf(line)) - from;
}

static QORMathVector ToPlane(const QORMathPoint& from, const QORPlane_var& plane) {
  return Projection(from, plane->GetMathPlane()) - from;
}

QORMathVector ComputePtPtTranslation(const QORPoint_var& point, const QORPoint_var& target) {
  QORAsmCout trace(Trace, "ComputePtPtTranslation");
  return target->GetPoint() - point->GetPoint();
}

QORMathVector ComputePtLnTranslation(const QORPoint_var& point, const QORLine_var& target) {
  QORAsmCout trace(Trace, "ComputePtLnTranslation");
  return ToLine(point->GetPoint(), target);
}

QORMathVector ComputePtPlTranslation(const QORPoint_var& point, const QORPlane_var& target) {
  QORAsmCout trace(Trace, "ComputePtPlTranslation");
  return ToPlane(point->GetPoint(), target);
}

QORMathVector ComputeLnLnTranslation(const QORLine_var& line, const QORLine_var& target, const QORMathPoint* from) {
  QORAsmCout trace(Trace, "ComputeLnLnTranslation");
  return ToLine(Start(line, from), target);
}

QORMathVector ComputeLnPlTranslation(const QORLine_var& line, const QORPlane_var& target, const QORMathPoint* from) {
  QORAsmCout trace(Trace, "ComputeLnPlTranslation");
  return ToPlane(Start(line, from), target);
}

QORMathVector ComputePlPlTranslation(const QORPlane_var& plane, const QORPlane_var& target, const QORMathPoint* from) {
  QORAsmCout trace(Trace, "ComputePlPlTranslation");
  return ToPlane(Start(plane, from), target);
}

// ---- rotations

// Turns the first direction onto the second, or onto its opposite when that is nearer.
static QORMathTransformation Turn(const QORMathPoint& about, const QORMathVector& from, const QORMathVector& to,
                                  QORAsmCout* trace = nullptr) {
  double angle = from.AngleTo(to);
  if (angle <= AngularTolerance || std::abs(angle - 180) <= AngularTolerance) return {};
  if (angle > 90) angle -= 180;
  if (trace) *trace << "Angle apres recalcul eventuel = " << angle;
  return {QORMathLine(about, from ^ to), angle};
}

QORMathTransformation ComputeLnLnRotation(const QORLine_var& line, const QORLine_var& target,
                                          const QORMathPoint* about) {
  QORAsmCout trace(Trace, "ComputeLnLnRotation");
  return Turn(Start(line, about), QORMathVector(line->GetDirection()), QORMathVector(target->GetDirection()));
}

QORMathTransformation ComputeLnPlRotation(const QORLine_var& line, const QORPlane_var& target,
                                          const QORMathPoint* about) {
  QORAsmCout trace(Trace, "ComputeLnPlRotation");
  constexpr double shortest = 0.001;  // of the line's shadow; below it the line stands upright
  QORMathPlane plane = target->GetMathPlane();
  QORMathVector direction(line->GetDirection());
  QORMathPoint start = Start(line, about);
  QORMathVector shadow = Projection(start + direction, plane) - Projection(start, plane);
  if (shadow.Norm() > shortest) return Turn(start, direction, shadow);
  // Both ways down are as near, and rounding must not choose between them.
  QORMathVector first(plane.GetFirstDirection());
  return {QORMathLine(start, direction ^ first), direction.AngleTo(first)};
}

QORMathTransformation ComputePlPlRotation(const QORPlane_var& plane, const QORPlane_var& target,
                                          const QORMathPoint* about) {
  QORAsmCout trace(Trace, "ComputePlPlRotation");
  return Turn(Start(plane, about), QORMathVector(plane->GetMathPlane().GetNormal()),
              QORMathVector(target->GetMathPlane().GetNormal()), &trace);
}

// ---- what is worked in, and what is fixed

void GetRelativePosition(QORMathTransformation& active, QORMathTransformation& inverse) {
  QORAsmCout trace(Trace, "GetRelativePosition");
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return;
  active = ComputeTransfo(editor->GetUIActiveObject());
  inverse = active.Inverse();
  auto put = [&](const char* label, const QORMathVector& vector) {
    trace << label << vector.GetX() << " " << vector.GetY() << " " << vector.GetZ();
  };
  put("1ere col mvt:", active.GetMatrix().GetFirstColumn());
  put("2eme col mvt:", active.GetMatrix().GetSecondColumn());
  put("3eme col mvt:", active.GetMatrix().GetThirdColumn());
  put("Vector   mvt:", active.GetVector());
}

int QORMvGetWarningWhenMovingFixT() {
  int wanted = 0;
  QORSettingRepository::GetRepository("Assembly")->ReadSetting("WarningWhenMovingFixT", &wanted, 1);
  return wanted;
}

bool QORMvCheckFixT(const QORIProduct_var& product) {
  QORAsmCout trace(Trace, "QORMvCheckFixT");
  if (!product || !QORMvGetWarningWhenMovingFixT()) return false;
  QORIBloc_var fixed;
  return QORAsmGetActiveFatherFixT(product, fixed) > 0;
}

// People are warned until they say otherwise.
QOR_AT_LOAD {
  int wanted = 1;
  auto* settings = QORSettingRepository::GetRepository("Assembly");
  if (settings->ReadSetting("WarningWhenMovingFixT", &wanted, 1)) return;
  settings->WriteSetting("WarningWhenMovingFixT", &wanted, 1);
  settings->Commit();
};
