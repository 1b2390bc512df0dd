#pragma once
// Takes elements of other parts of the assembly too: they are imported into the edited part when they are clicked.
#include "BondDesk/agents/QORFeatureAgent.h"

class QORFeatureImportAgent : public QORFeatureAgent {
  QOR_CLASS(QORFeatureImportAgent, QORFeatureAgent)
  static constexpr bool CreatedByName = false;
  using QORFeatureAgent::QORFeatureAgent;

  // While the mouse is over it, and after the click.
  unsigned char ElementToBeImported() { return ElementInContext() != 0; }

 protected:
  QORPathElement* ExtraProcessPath(QORPathElement* path, int position, const QORBaseUnknown_var& element) override;
  bool IsAdmitted(QORPathElement* path) override;
  QORPathElement_var Bring(const QORPathElement_var& path, int position, QORBaseUnknown_var& element) override;

  // Whether the element lies in another part; the status is then 0 when it may be imported.
  bool IsAnElementInQORProductContext(QORPathElement* path, QORMathTransformation& transformation, int& status);

 private:
  QORPathElement_var SeenFromContext(const QORPathElement_var& path) const;
  QORBaseUnknown_var ChooseElement(const QORISpecObject_var& copy, int position) const;
  void ShowImportError();

  int contextLevel = 0;  // of IsValidElemForCtx, for the pick checked last
};
