#pragma once
// What an attribute of an early feature holds. A value tells its kind by a name, by which its factory is found.
#include "system/component.h"
#include "system/text.h"

class QOREarlySpecAttr;

struct QOREarlyAttribute {
  QORUnicodeString name;
};

class QOREarlyData {
 public:
  virtual const char* GetName() const = 0;
  virtual int GetSizeInBytes() const = 0;
  virtual void Erase() = 0;  // deletes the value
  // Copies for an attribute of the owner. Mode 0 copies features that the value leads to as well, 3 only those that it
  // refers to and no component; 1 shares all of them; 2 shares them and leaves out the components, since whoever copies
  // a feature copies those himself.
  virtual QOREarlyData* Copy(QOREarlySpecAttr* owner, QOREarlyAttribute* attribute, int mode) = 0;

  int flag = 0;  // of which copies take over the lowest bit

 protected:
  virtual ~QOREarlyData() = default;
};

class QOREarlyDataFactory : public qor::Object {
  QOR_CLASS(QOREarlyDataFactory, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  virtual QOREarlyData* CreateData() { return nullptr; }

  // A new value by the name of its kind, after loading the library that has it; null when there is none.
  static QOREarlyData* Make(const std::string& valueName);
};

inline int RealMemCost(int size) { return (size + 7) / 8 * 8; }  // memory comes in pieces of eight bytes
