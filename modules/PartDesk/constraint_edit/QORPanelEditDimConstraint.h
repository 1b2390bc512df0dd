#pragma once
// The panel in which people edit what is only a dimension: an editor for each of its values.
#include "PartFacets/interfaces/QORIDimCst.h"
#include "panels/QORFrmDialog.h"

class QORPanelEditDimConstraint : public QORFrmDialog {
 public:
  // Neither the command nor the number is read.
  QORPanelEditDimConstraint(QORDialog* parent, QORCommand*, const QORString& name, int,
                            const QORIDimCst_var& dimension);
  void Build();

 private:
  QORIDimCst_var dimension;
};
