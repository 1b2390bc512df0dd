#pragma once
// Something that computes parameters from others.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORICkeParm)

class QORICkeRelation : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeRelation, QORBaseUnknown, "be059a12-f941-58c3-b021-7ece9ab78395", "KnowledgeItf")
  virtual int IsActive() = 0;
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;           // the outputs keep their values
  virtual QORICkeParm_var Activity() = 0;  // a boolean parameter, which a relation may drive
  virtual QORListValQORBaseUnknown_var Inputs() = 0;
  virtual QORListValQORBaseUnknown_var Outputs() = 0;
  virtual void ReplaceInput(const QORICkeParm_var& input, const QORICkeParm_var& by) = 0;
  virtual void ReleaseOutput(const QORICkeParm_var& output) = 0;  // the relation goes with its last output
  virtual int UserAccess() = 0;
  virtual void SetUserAccess(int level) = 0;
};
QOR_HANDLE(QORICkeRelation)
