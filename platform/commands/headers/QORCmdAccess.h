#pragma once
// A node of what the frame offers: workshops, workbenches, toolbars and menus with their starters. Plain nodes.
#include <memory>
#include <vector>

#include "system/text.h"

class QORCommand;
class QORCommandHeader;

class QORCmdAccess {
 public:
  explicit QORCmdAccess(const QORString& name, int persistence = 1) : name(name), persistence(persistence) {}

  QORCmdAccess(const QORCmdAccess&) = delete;
  virtual ~QORCmdAccess() = default;  // of this node alone, unless a container holds it

  const QORString& GetName() const { return name; }

  int GetPersistence() const { return persistence; }

  QORCmdAccess* GetNext() const { return next; }

  void SetNext(QORCmdAccess* access) { Change(next, access); }

  void SetCustomerName(const QORString& given) { customerName = given; }

  const QORString& GetCustomerName() const { return customerName; }

  void SetTitle(const QORUnicodeString& given, int = 0) { Change(title, given); }

  const QORUnicodeString& GetTitle() const { return title; }

  void SetMnemonic(char given, int = 0) { Change(mnemonic, given); }

  char GetMnemonic() const { return mnemonic; }

  void SetIconName(const QORString& given, int = 0) { Change(icon, given); }

  const QORString& GetIconName() const { return icon; }

  // Grows with each change of any node, and whenever else menus may look different; a window then builds them anew.
  static long GetLastRevision() { return lastRevision; }

  static void Touch() { ++lastRevision; }

 protected:
  template <class T, class V>
  static void Change(T& value, const V& given) {
    value = given;
    Touch();
  }

 private:
  static inline long lastRevision = 0;
  QORString name, customerName, icon;
  QORUnicodeString title;
  int persistence;
  char mnemonic = 0;
  QORCmdAccess* next = nullptr;
};
