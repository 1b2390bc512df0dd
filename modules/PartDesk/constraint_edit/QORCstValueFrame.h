#pragma once
// The first frame of the panel in which people edit a constraint: its value, whether it drives or measures, its type
// and state. A radius can be typed as a diameter too. Editors write the value by themselves; the rest follows the
// protocol of QORCstFrame.
#include "PartDesk/constraint_edit/QORCstFrame.h"
#include "PartDesk/constraint_edit/constraint_status.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmPublisher.h"

class QORCkeParamFrame;
class QORDlgCheckButton;
class QORDlgCombo;
class QORDlgLabel;

class QORCstValueFrame : public QORCstFrame {
 public:
  QORCstValueFrame(QORDialog* parent, const QORICst_var& constraint, QORCommand* command, int withMoreButton);
  QORCstValueFrame(const QORCstValueFrame&) = delete;
  ~QORCstValueFrame() override;
  void AcceptConstraintModification() override;

 protected:
  void Build() override;

 private:
  bool HasDimension() const { return !dimension.IsEmpty(); }

  bool ShowsDiameter() const;
  bool IsDrivingForbidden() const;

  void BuildValue();
  void BuildDiameter(const QORIParmPublisher_var& publisher);
  void BuildTypeName();
  void BuildDrivenButton();
  void BuildTypeIcon();
  void BuildStatus();
  void BuildRadiusFrame();
  void BuildMoreButton();

  void PlaceEditors();
  void ShowMode();
  void ApplySensitivity();
  int ComputeCkeSensitivity() const;
  void SetStatus(QORPrtCstStatus status);
  void AcceptMode();

  void OnDrivenButton(QORCommand*, QORNotification*, void*);
  void OnRadiusDimCombo(QORCommand*, QORNotification*, void*);
  void OnValueChanged(const char*, void*, QORNotification*, void*, long);
  void OnDiameterChanged(const char*, void*, QORNotification*, void*, long);

  int withMoreButton;
  QORUnicodeString dimension, mode;
  bool dimensionChanged = false, modeChanged = false;
  QORICkeParm_var value, diameter;  // the diameter is never stored
  QORCkeParamFrame *valueEditor = nullptr, *diameterEditor = nullptr;
  QORDlgCheckButton* driven = nullptr;
  QORDlgLabel* statusLight = nullptr;
  QORDlgCombo* dimensionCombo = nullptr;
  int synchronising = 0;
};
