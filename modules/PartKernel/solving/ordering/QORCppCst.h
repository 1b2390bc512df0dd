#pragma once
// Constraints that exist only while something is solved or tried. They belong to no document and store nothing: most
// answers are fixed.
#include <array>

#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "features/LifeCycleObject.h"
#include "knowledge/QORICkeParm.h"

QOR_DECLARE(QORIMechanicalImport)

class QORCppCst : public qor::Answers<qor::Object, QORICst, LifeCycleObject> {
  QOR_CLASS(QORCppCst, QORBaseUnknown)
  using Objects = QORListValQORBaseUnknown_var;

  QORCppCst() = default;

  explicit QORCppCst(int type, const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2 = nullptr,
                     const QORBaseUnknown_var& element3 = nullptr)
      : elements{element1, element2, element3}, type(type) {}

  void remove(int) override { Release(); }

  QORIBloc_var GetRootBloc() const override { return nullptr; }

  void UnsetRootBloc() override {}

  int GetCstType() const override { return type; }

  QORBaseUnknown_var GetCstObjectType() const override { return nullptr; }

  Objects ListCstAttr() const override { return {}; }

  QORICkeParm_var GetCstAttr(const QORUnicodeString&) const override { return nullptr; }

  QORUnicodeString GetCstAttrValue(const QORUnicodeString&) const override { return {}; }

  double GetCstAttrRealValue(const QORUnicodeString&) const override { return 0; }

  void SetCstAttrValue(const QORUnicodeString&, const QORUnicodeString&, int) override {}

  void SetCstAttrRealValue(const QORUnicodeString&, double, int) override {}

  QORUnicodeString GetCstMode() const override;

  void SetCstMode(QORUnicodeString) override {}

  // In place of an import, the first element is what the import leads to.
  QORBaseUnknown_var GetElement1() const override;

  QORBaseUnknown_var GetElement2() const override { return elements[1]; }

  QORBaseUnknown_var GetElement3() const override { return elements[2]; }

  QORBaseUnknown_var GetElement(int index) const override;
  Objects GetElements() const override;
  void GetElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                   QORBaseUnknown_var& element3) const override;
  void SetElement(int index, const QORBaseUnknown_var& element) override;

  Objects GetBloc1() const override { return {}; }

  Objects GetBloc2() const override { return {}; }

  void GetBlocs(Objects& blocs1, Objects& blocs2, Objects& blocs3) const override;
  Objects GetBloc(const int& index) const override;

  void SetBloc1(QORIBloc_var) override {}

  void SetBloc2(QORIBloc_var) override {}

  QORICkeParm_var GetValue(int) const override { return nullptr; }

  QORICkeParm_var GetValue() const override { return nullptr; }

  Objects GetValues() const override { return {}; }

  double GetRealValue(int) const override { return 0; }

  double GetRealValue() const override { return 0; }

  QORRawColldouble GetRealValues() const override { return {}; }

  void SetValue(int, const QORICkeParm_var&) override {}

  void SetValue(const QORICkeParm_var&) override {}

  void SetRealValue(int, double) override {}

  void SetRealValue(double) override {}

  QORCstStatus ReadStatus() const override { return CstStatus_True; }

  double ReadDistance(int) const override { return 0; }

  double ReadDistance() const override { return 0; }

  double ReadAngle(int) const override { return 0; }

  double ReadAngle() const override { return 0; }

  void ChangeSector(int) override {}

  int ReadSector() const override { return 0; }

  void Subscribe() override {}

  void UnSubscribe() override {}

 protected:
  QORIMechanicalImport_var Import() const;  // that the first element is or lies on

  std::array<QORBaseUnknown_var, 3> elements;  // as given

 private:
  int type = 0;
};

// Two elements that would be joined. It knows from the start what would move on either side.
class QORCppCstToValid : public QORCppCst {
  QOR_CLASS(QORCppCstToValid, QORCppCst)
  QORCppCstToValid() = default;
  QORCppCstToValid(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                   const QORBaseUnknown_var& element3);

  Objects GetBloc1() const override { return blocs1; }

  Objects GetBloc2() const override { return blocs2; }

 private:
  void FindBlocs();

  Objects blocs1, blocs2;
};
