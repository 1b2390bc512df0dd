#pragma once
// A constraint that is proposed, or was made: its type, elements and mode. Panels and menus pass it around.
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/interfaces/QORICst.h"
#include "knowledge/outside/sketch_codes.h"
#include "system/lists.h"

class QORChangeCstData {
 public:
  explicit QORChangeCstData(const QORICst_var& constraint = nullptr) : constraint(constraint) {}

  QORChangeCstData(const QORICst_var& constraint, const QORUnicodeString& type) : constraint(constraint), type(type) {}

  QORChangeCstData(const QORICst_var& constraint, QOR2DCstType type) : constraint(constraint), type2D(type) {}

  QORChangeCstData(const QORICst_var& constraint, QORMfPossibleCst* owned) : constraint(constraint), possible(owned) {}

  QORChangeCstData(const QORICst_var& constraint, const QORUnicodeString& attribute, const QORUnicodeString& value)
      : constraint(constraint), attribute(attribute), value(value) {}

  QORChangeCstData(const QORChangeCstData&) = delete;
  QORChangeCstData& operator=(const QORChangeCstData&) = delete;
  // Without a constraint, selections that were made for the proposal alone are deleted.
  ~QORChangeCstData();

  void SetCst(const QORICst_var& given) { constraint = given; }

  QORICst_var GetCst() const { return constraint; }

  void SetCstType(const QORUnicodeString& given) { type = given; }

  QORUnicodeString GetCstType() const;  // as it is stored; else that of the possible constraint

  void Set2DCstType(QOR2DCstType given) { type2D = given; }

  QOR2DCstType Get2DCstType() const { return type2D; }

  void SetAttrData(const QORUnicodeString& name, const QORUnicodeString& given);
  void GetAttrData(QORUnicodeString& name, QORUnicodeString& given) const;

  void SetCstMode(const QORUnicodeString& given) { mode = given; }

  QORUnicodeString GetCstMode() const { return mode; }

  // Elements count from 1 to 3; other numbers do nothing, or give an empty handle.
  void SetElement(int number, const QORBaseUnknown_var& element);
  QORBaseUnknown_var GetElement(int number) const;

  void SetElement1(const QORBaseUnknown_var& element) { SetElement(1, element); }

  void SetElement2(const QORBaseUnknown_var& element) { SetElement(2, element); }

  void SetElement3(const QORBaseUnknown_var& element) { SetElement(3, element); }

  QORBaseUnknown_var GetElement1() const { return GetElement(1); }

  QORBaseUnknown_var GetElement2() const { return GetElement(2); }

  QORBaseUnknown_var GetElement3() const { return GetElement(3); }

  void SetElements(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                   const QORBaseUnknown_var& element3);
  void GetElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2, QORBaseUnknown_var& element3) const;

  void SetPossibleCst(QORMfPossibleCst* owned) { possible = owned; }  // the former one is not deleted

  QORMfPossibleCst* GetPossibleCst() const { return possible; }

 private:
  QORICst_var constraint;
  QORUnicodeString attribute, value, type, mode;
  QOR2DCstType type2D = QOR2DCstType_None;
  QORBaseUnknown_var elements[3];
  QORMfPossibleCst* possible = nullptr;
};

using QORListPtrQORChangeCstData = QORListPtr<QORChangeCstData*>;  // does not own them
