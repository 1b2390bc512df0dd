#pragma once
// Builds editors for the parameter that answers it.
#include "system/component.h"
#include "system/text.h"

class QORCkeParamFrame;
class QORDialog;
QOR_DECLARE(QORIParmPublisher)

enum QORCkeParamOption {
  QORCkeWithSpinner = 1,
  QORCkeNoFormula = 2,
  QORCkeNoLabel = 4,
  QORCkeNoJournaling = 8  // the changes are not recorded as calls on the parameter
};

class QORICkeParamFrame : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeParamFrame, QORBaseUnknown, "b2fad107-74af-5dc6-888d-66e95f649406", "KnowledgeItf")
  // The editor belongs to the parent and bears the label as its name. Formulas use the names below the publisher. The
  // first widget in the editor is the one that shows the value.
  virtual QORCkeParamFrame* BuildEditor(QORDialog* parent, const QORIParmPublisher_var& publisher, int options,
                                        const QORUnicodeString& label) = 0;
};
QOR_HANDLE(QORICkeParamFrame)
