#pragma once
// Edits what is only a dimension: a parameter that is shown as one, for example.
#include "PartDesk/constraint_edit/QORComEditGenericConstraint.h"
#include "PartFacets/interfaces/QORIDimCst.h"

class QORComEditDimConstraint : public QORComEditGenericConstraint {
 public:
  QORComEditDimConstraint(const QORIDimCst_var& dimension, const QORString& name, QORCommandMode mode)
      : QORComEditGenericConstraint(name, mode, dimension, QORIDimCst::ClassId()), dimension(dimension) {}

  QORComEditDimConstraint() : QORComEditDimConstraint(nullptr, "QORComEditDimConstraint", QORCommandBeside) {}

  void BuildGraph() override;
  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;

  int IsEditable(void*) override { return bool(dimension); }

  int Initialize() override;
  int ConfigureBehavior() override;
  int SetPanel(void*) override;
  int Clean() override;

 private:
  QORIDimCst_var dimension;
};
