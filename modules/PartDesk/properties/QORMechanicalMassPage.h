#pragma once
// The property page "Mass": density, mass, volume, surface, centre of gravity and inertia of a part. It writes nothing.
#include <vector>

#include "features/QORISpecObject.h"
#include "panels/QORCkeUnitFrame.h"

class QORMechanicalMassPage : public QORDlgFrame {
 public:
  explicit QORMechanicalMassPage(QORDialog* parent);

  void SetPropertyValue(const QORListValQORBaseUnknown_var& parts);  // shows the first one
  void CommitModification(const QORListValQORBaseUnknown_var& parts);

  const char* GetResourceFilename(int level) override {
    return level ? QORDlgFrame::GetResourceFilename(level) : "QORMechanicalMassPage";
  }

 private:
  QORCkeUnitFrame* AddField(QORDialog* frame, const char* label, const char* field, const char* magnitude, int column,
                            int row);

  QORCkeUnitFrame *density, *volume, *mass, *surface;
  std::vector<QORCkeUnitFrame*> centre;
  std::vector<QORCkeUnitFrame*> inertia;  // column by column
};
