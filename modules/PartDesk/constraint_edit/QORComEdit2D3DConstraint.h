#pragma once
// Edits a constraint: of a part, of a sketch or of an assembly. While the panel is open, one of its elements can be
// replaced by another that the user picks.
#include <memory>

#include "PartDesk/constraint_edit/QORComEditGenericConstraint.h"
#include "PartKernel/interfaces/QORICst.h"
#include "commands/agents/QORPathElementAgent.h"
#include "knowledge/outside/QORISketch.h"

class QORCstIdentityFrame;

class QORComEdit2D3DConstraint : public QORComEditGenericConstraint {
 public:
  enum LaunchContext { FromPart = 0, FromShape = 1, FromHeader = 3 };

  QORComEdit2D3DConstraint(const QORICst_var& constraint, QORPathElement* path, int launchContext)
      : QORComEdit2D3DConstraint("QORComEdit2D3DConstraint", constraint, path, launchContext) {}

  QORComEdit2D3DConstraint() : QORComEdit2D3DConstraint(nullptr, nullptr, FromHeader) {}

  ~QORComEdit2D3DConstraint() override;

  void BuildGraph() override;
  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;
  int AnalyseNotification(QORCommand* from, QORNotification*) override;

  int IsEditable(void*) override { return bool(constraint); }  // one that a header made has none

  int Initialize() override;
  int ConfigureBehavior() override;
  int SetPanel(void*) override;
  int Clean() override;

 protected:
  QORComEdit2D3DConstraint(const QORString& name, const QORICst_var& constraint, QORPathElement* path,
                           int launchContext);

  QORICst_var constraint;

 private:
  bool LeadsOn(QORPathElement& picked) const;
  void BuildTransitions(QORDialogState* edition, QORDialogState* selection);
  void ListenToIdentity();
  int ApplyCstModif(void*);
  int OnReconnect(void*);
  int ExitReconnect(void*);
  int OnNewElement(void*);

  QORPathElement_var path;  // of the constraint
  int launchContext;
  QORDialogAgent *closeAgent = nullptr, *reconnectAgent = nullptr, *exitReconnectAgent = nullptr, *applyAgent = nullptr;
  qor::Weak<QORPathElementAgent> elementAgent;  // null when the constraint's elements cannot be replaced
  std::unique_ptr<QORAcquisitionFilter> reconnectFilter;
  QORCstIdentityFrame* identity = nullptr;  // belongs to the panel
};

// A sketch is open while one of its constraints is edited.
class QORComEdit2DConstraint : public QORComEdit2D3DConstraint {
 public:
  QORComEdit2DConstraint(const QORICst_var& constraint, QORPathElement* path, int launchContext)
      : QORComEdit2D3DConstraint("QORComEdit2DConstraint", constraint, path, launchContext) {}

  QORComEdit2DConstraint() : QORComEdit2DConstraint(nullptr, nullptr, FromHeader) {}

  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;
  virtual QORListValQORUnicodeString GetAttrList(const QORICst_var& constraint);

 private:
  void LeaveSketchAtEnd();

  QORISketch_var sketch;
  int wasOpen = 1;
};

// The part follows each change.
class QORComEdit3DConstraint : public QORComEdit2D3DConstraint {
 public:
  QORComEdit3DConstraint(const QORICst_var& constraint, QORPathElement* path, int launchContext)
      : QORComEdit2D3DConstraint("QORComEdit3DConstraint", constraint, path, launchContext) {}

  QORComEdit3DConstraint() : QORComEdit3DConstraint(nullptr, nullptr, FromHeader) {}

  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;
  int UpdateGeometry() override;
};

class QORComEditASMConstraint : public QORComEdit2D3DConstraint {
 public:
  QORComEditASMConstraint(const QORICst_var& constraint, QORPathElement* path, int launchContext)
      : QORComEdit2D3DConstraint("QORComEditASMConstraint", constraint, path, launchContext) {}

  QORComEditASMConstraint() : QORComEditASMConstraint(nullptr, nullptr, FromHeader) {}

  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;
};
