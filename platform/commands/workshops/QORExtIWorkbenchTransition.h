#pragma once
// Base of transitions between workbenches. Leaves the switch to the frame.
#include "commands/workshops/QORIWorkbenchTransition.h"

class QORExtIWorkbenchTransition : public qor::Answers<qor::Object, QORIWorkbenchTransition> {
  QOR_CLASS(QORExtIWorkbenchTransition, QORBaseUnknown)
  int DoTransition(const QORString& fromWorkshop, const QORString& fromWorkbench, const QORString& toWorkshop,
                   const QORString& toWorkbench) override;

 protected:
  QORString documentType;  // type of the documents that the workshop edits
};
