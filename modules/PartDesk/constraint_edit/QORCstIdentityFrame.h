#pragma once
// Name and elements of a constraint in the panel in which people edit it. An element is replaced by another that the
// user picks: its line is selected, "Reconnect" asks the command to wait for the pick, and the command stores it here.
#include <array>

#include "PartDesk/constraint_edit/reconnect_notifications.h"
#include "PartDesk/interfaces/QORICstReconnect.h"
#include "PartKernel/interfaces/QORICst.h"
#include "commands/selection/QORHSO.h"
#include "features/paths/QORPathElement.h"
#include "panels/QORDlgFrame.h"
#include "products/QORIProduct.h"

class QORDlgEditor;
class QORDlgMultiList;
class QORDlgPushButton;

class QORCstIdentityFrame : public QORDlgFrame {
 public:
  using Elements = std::array<QORBaseUnknown_var, 3>;
  using Products = std::array<QORIProduct_var, 3>;

  QORCstIdentityFrame(QORDialog* parent, const QORICst_var& constraint, QORPathElement* path, QORCommand* command);
  QORCstIdentityFrame(const QORCstIdentityFrame&) = delete;

  ~QORCstIdentityFrame() override { DehilightAll(); }

  const char* GetResourceFilename(int level) override;

  virtual void StoreThisSel(const QORBaseUnknown_var& element) = 0;  // in place of that of the selected line
  virtual void SetConnectorList(const Elements& elements, const Products& products, int count) = 0;
  virtual void OnReconnect(QORCommand*, QORNotification*, void*) = 0;
  virtual void SetElt(const QORBaseUnknown_var& element, const QORIProduct_var& product, int connected, int line,
                      int listMode) = 0;

  int GetReconnectNumber() const;  // of the selected element, from 1; 0 when none is
  void StoreNewElt(const QORBaseUnknown_var& element, const QORIProduct_var& product, int line);
  void DehilightAll();
  void HilightSelected();

  QOR2D3DCstReconnectNotification* GetCstReconnectNotification() { return &reconnection; }

  QOR2D3DCstExitReconnectNotification* GetCstExitReconnectNotification() { return &exitReconnection; }

 protected:
  enum Status { Disconnected, Connected, ToBeConnected, Unloaded };

  struct Line {
    QORBaseUnknown_var element;
    QORPathElement_var path;  // what lights up for it
    bool highlighted = false;
  };

  void Begin();  // last of the constructor of the class that answers the operations above

  QORUnicodeString Text(const char* key) const { return GetResourceValueFromKey(key); }

  QORICst_var constraint;
  QORICstReconnect_var service;  // empty when the constraint has none
  QORIProduct_var context;       // in which the constraint is shown
  QORCommand* command;
  std::array<Line, 3> lines;
  std::array<QORUnicodeString, 4> statusTexts;
  QORDlgMultiList *elementList = nullptr, *statusList = nullptr;

 private:
  void BuildHeader();
  void BuildLists();
  void ShowName();
  void OnSelect(QORCommand*, QORNotification*, void*);
  void OnCtorStusSel(QORCommand*, QORNotification*, void*);
  void OnNameChanged(QORCommand*, QORNotification*, void*);

  QOR2D3DCstReconnectNotification reconnection;
  QOR2D3DCstExitReconnectNotification exitReconnection;
  QORDlgEditor* nameEditor = nullptr;
  QORDlgPushButton* reconnectButton = nullptr;
  QORHSO_var highlighted;  // of the editor; empty without one
};

// That of constraints in a part and its sketches.
class QORCstPrtIdentityFrame : public QORCstIdentityFrame {
 public:
  QORCstPrtIdentityFrame(QORDialog* parent, const QORICst_var& constraint, QORPathElement* path, QORCommand* command)
      : QORCstIdentityFrame(parent, constraint, path, command) {
    Begin();
  }

  void StoreThisSel(const QORBaseUnknown_var& element) override;
  void SetConnectorList(const Elements& elements, const Products& products, int count) override;
  void OnReconnect(QORCommand*, QORNotification*, void*) override;
  void SetElt(const QORBaseUnknown_var& element, const QORIProduct_var& product, int connected, int line,
              int listMode) override;

 private:
  QORUnicodeString DescribeOwner(const QORBaseUnknown_var& element) const;
};
