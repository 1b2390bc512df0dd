#pragma once
// A translation or a rotation as numbers. They are kept for the next time.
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

  // What OK still has to do: numbers that were typed, or taken from picked elements, since the last move by them. On
  // the page in front also those that stood there already, as nothing tells whether somebody typed the same.
  bool HasNewTranslation() const { return IsWaiting(0); }

  bool HasNewRotation() const { return IsWaiting(1); }

  void OfferAgain();  // to other components

  void UncheckRotationAxis();
  void SetTranslation(const QORMathVector& vector);
  QORMathTransformation GetTranslation();
  double GetDistance() const;

  void SetRotation(const QORMathLine& axis);
  QORMathTransformation GetRotation();

  bool GetMoveLeafProductChoice() const { return leafChoice->IsOn(); }

 private:
  Page MakePage(QORDlgTabPage* page, const std::string& prefix, int firstRow, int lastRow);
  void BuildTranslation();
  void BuildRotation();
  void SetEditorsSensitive(int sensitivity);
  QORMathVector ReadVector() const;
  bool IsWaiting(std::size_t page) const;
  void TypedCB(QORCommand*, QORNotification*, void* typed);
  void OkCB(QORCommand*, QORNotification*, void*);

  QORCkeUnitFrame* coordinates[3];
  QORDlgRadioButton* axes[3];
  QORCkeUnitFrame* angle;
  QORMathLine rotationLine;
  QORICkeMagnitude_var lengths, angles;
  QORICkeUnit_var millimetre, degree;

  enum Numbers { Remembered, New, Applied } numbers[2] = {};  // of the translation, of the rotation
};
