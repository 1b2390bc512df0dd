#pragma once
// Brings a part, or one feature of it, up to date, as one step for undo. What fails is told: in the panel of failed
// features, which stays until an update succeeds, or in a box. Other commands build it to update after a change.
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORPrtUpdateCommandSelector.h"
#include "PartDesk/updates/QORUpdateUI.h"
#include "features/records/Ref.h"
#include "system/errors.h"

class QORMMUpdateSettings;
class QORMfErrUpdate;
class QORMmuProgressDlg;

class QORPrtUpdateCom : public QORCommand {
 public:
  static constexpr QORCommandMode RunsAtOnce = QORCommandMode(3);  // other modes wait for the activation

  // "PartUpdate": what the user works in; "FeatureUpdate": the selected feature. Only when updates are automatic:
  // "AutoUpdate", and "UpdatePrevUI" for what the user worked in before.
  explicit QORPrtUpdateCom(QORString* argument);
  // With automatic update 1, all that the user works in when updates are automatic.
  QORPrtUpdateCom(QORISpecObject_var feature, int automaticUpdate, int showErrorNotify, int refreshVisuModel,
                  QORCommandMode mode);
  ~QORPrtUpdateCom() override;

  int Activate(QORCommand*, QORNotification*) override;
  virtual void ErrorManagementAction();  // the update itself; errors pass

 protected:
  virtual QORListValQORISpecObject_var GetUpdatedParts();

 private:
  enum AfterFailure { Stop, TryWithout };  // what failed and is switched off now

  void FindSelector();
  void ChooseFeature(const QORString& mode);
  void UpdateCom(QORMMUpdateSettings*);
  QORError* Update(bool goesOn);  // answers an error that ended it at once
  AfterFailure TakeFailure(QORMfErrUpdate* error, bool goesOn);
  void ShowFailures(const QORListValQORISpecObject_var& failed);
  void EndPasses();
  void UpdateVisuModel();
  void UpdateVisuArbre();

  QORISpecObject_var _UIActiveObject, _FeatureToUpdate, _GivenFeature;
  QORListValQORISpecObject_var _ListInactive;  // so that the update could go on
  int _ShowErrorNotify = 0, _RefreshVisuModel = 1;
  qor::Weak<QORPrtUpdateCommandSelector> _Selector;
  qor::Weak<QORMmuProgressDlg> _ProgressDlg;
  features::Ref<QORUpdateUI> _UpdateUI = features::Own(new QORUpdateUI);
};

// Holds a caught error and lists the features that it tells of.
class QORPrtUpdateErrorList {
 public:
  explicit QORPrtUpdateErrorList(QORError* error) : error(error) {}

  int BuildList(QORListValQORISpecObject_var& features) const;

 private:
  features::Ref<QORError> error;
};
