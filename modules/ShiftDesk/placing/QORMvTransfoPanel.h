#pragma once
// A translation or a rotation as numbers. They are kept for the next time, until people give others there:
// Apply and OK move by what the panel shows.
#include <vector>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathTransformation.h"
#include "knowledge/QORICkeUnit.h"
#include "panels/QORCkeUnitFrame.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgRadioButton.h"
#include "panels/QORDlgTabContainer.h"
#include "panels/QORFrmDialog.h"

void QORAsmGetMagnitude(QORICkeMagnitude_var& length, QORICkeUnit_var& lengthUnit, QORICkeMagnitude_var& angle,
                        QORICkeUnit_var& angleUnit);

class QORMvTransfoPanel : public QORFrmDialog {
  QOR_CLASS(QORMvTransfoPanel, QORFrmDialog)
  static constexpr bool CreatedByName = false;
  QORMvTransfoPanel(QORDialog* parent, const QORString& name, unsigned long style, bool showsLeafChoice);

  // Buttons of one page.
  struct Page {
    QORDlgPushButton *apply, *select, *invert;
  };

  QORDlgTabContainer* pages;
  Page translation, rotation;
  QORCkeUnitFrame* distance;
  QORDlgCheckButton* leafChoice;

  void DisableEditors() { SetEditorsSensitive(Insensitive); }

  void EnableEditors() { SetEditorsSensitive(Sensitive); }

  // What OK still has to do: numbers that were typed, or taken from picked elements, since the last move by them.
  bool HasNewTranslation() const;

  bool HasNewRotation() const { return isRotationNew || angle->GetEditor()->IsTyped(); }

  bool HasNewDistance() const { return distance->GetEditor()->IsTyped(); }

  void UncheckRotationAxis();
  void SetTranslation(const QORMathVector& vector);
  QORMathTransformation GetTranslation();
  QORMathTransformation GetOppositeTranslation() const;  // takes back the one that was read last, and goes on as far
  double GetDistance() const;

  void SetRotation(const QORMathLine& axis);
  QORMathTransformation GetRotation();
  QORMathTransformation GetOppositeRotation() const;

  bool GetMoveLeafProductChoice() const { return leafChoice->IsOn(); }

 private:
  Page MakePage(QORDlgTabPage* page, const std::string& prefix, int firstRow, int lastRow);
  void BuildTranslation();
  void BuildRotation();
  void SetEditorsSensitive(int sensitivity);
  QORMathVector ReadVector() const;
  std::vector<QORCkeUnitFrame*> ListEntries() const;
  void DropLast(const QORCommand* keptEditor = nullptr);
  void TakeAxis();

  void AxisCB(QORCommand*, QORNotification*, void*) { TakeAxis(); }

  void TypeCB(QORCommand* editor, QORNotification*, void*);
  void OkCB(QORCommand*, QORNotification*, void*);

  QORCkeUnitFrame* coordinates[3];
  QORDlgRadioButton* axes[3];
  QORCkeUnitFrame* angle;
  QORMathLine rotationLine;
  QORICkeMagnitude_var lengths, angles;
  QORICkeUnit_var millimetre, degree;
  bool isTranslationNew = false, isRotationNew = false;  // taken from elements, or another axis chosen
  bool showsLast = true;                                 // numbers of the last time are among those that it shows
  QORMathVector lastVector;
  QORMathLine lastAxis;
  double lastAngle = 0;
};
