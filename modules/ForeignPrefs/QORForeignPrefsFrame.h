#pragma once
// The option page for files of other systems. What a person changes is written at once; Cancel takes it back.
#include <functional>
#include <map>

#include "ForeignPrefs/foreign_settings.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgFile.h"
#include "panels/QORDlgFrame.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgSpinner.h"

class QORForeignPrefsFrame : public QORDlgFrame {
 public:
  static constexpr const char* sRepositoryName = foreign::RepositoryName;

  QORForeignPrefsFrame(QORDialog* parent, const QORString& name);

  void Build();
  void SetUserSettingsValue();  // shows what is set
  static void ResetUserSettingsValue();
  const char* GetResourceFilename(int level) override;

 private:
  // Where converters put their output. A converter that works within its document needs none.
  struct OutputPath {
    QORDlgEditor* editor;
    QORDlgPushButton* browse;
    const char* setting;
    const char* chooser;
  };

  QORDlgFrame* AddSection(const char* name, const char* title = nullptr);  // titled by its name
  QORDlgLabel* AddSpinner(QORDlgFrame* section, int row, const char* label, const char* name, const char* setting,
                          double low, double high, int steps);
  void AddSwitch(QORDlgFrame* section, int row, const char* name, const char* setting);
  void AddOutputPath(QORDlgFrame* section, int row, const std::string& converter, const char* setting,
                     const char* mode);
  void AddAxis(QORDlgFrame* section, int row, const char* label, const char* name, const char* setting);

  void OnChange(QORCommand* from, QORNotification*, void*);
  void OnBrowse(QORCommand* from, QORNotification*, void*);
  void OnBrowseEnd(QORCommand* from, QORNotification*, void*);
  void ShowOutputPath(const std::string& mode);

  int sections = 0;
  std::map<QORCommand*, const char*> settingOf;
  std::map<std::string, OutputPath> outputPaths;  // by the switch that makes them needless
};
