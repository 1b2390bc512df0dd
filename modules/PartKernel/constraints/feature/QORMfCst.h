#pragma once
// What every constraint feature does, however it keeps its elements and blocs: its type, mode, values and named
// attributes, whether it holds and what it measures, and who hears of its changes.
#include "PartKernel/features/QORMfMechanicalFeature.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "knowledge/QORIParmRestore.h"

QOR_DECLARE(QORICstData)
QOR_DECLARE(QORISpecAttrAccess)
QOR_DECLARE(QORISpecAttrKey)

// Whether elements with this validity may be joined by a driving constraint, or else by a measuring one.
inline bool Allows(QORCstElemValidity validity, bool driving) {
  return validity & (driving ? ConstrainedOnly : MeasuredOnly);
}

class QORMfCst : public qor::Answers<QORMfMechanicalFeature, QORICst, QORIDump, QORIParmRestore> {
  QOR_CLASS(QORMfCst, QORMfMechanicalFeature)
  int Build() override;  // writes down what a measured constraint measures
  void remove(int closing) override;
  void Dump(int full) override;
  void Restore() override;  // after loading

  // --- Type, attributes and mode ---
  int GetCstType() const override;
  QORBaseUnknown_var GetCstObjectType() const override;

  QORListValQORBaseUnknown_var ListCstAttr() const override;
  QORICkeParm_var GetCstAttr(const QORUnicodeString& name) const override;
  QORUnicodeString GetCstAttrValue(const QORUnicodeString& name) const override;
  double GetCstAttrRealValue(const QORUnicodeString& name) const override;
  void SetCstAttrValue(const QORUnicodeString& name, const QORUnicodeString& value, int notify) override;
  void SetCstAttrRealValue(const QORUnicodeString& name, double value, int notify) override;

  QORUnicodeString GetCstMode() const override;
  void SetCstMode(QORUnicodeString mode) override;

  // --- Blocs of the elements ---
  void GetBlocs(QORListValQORBaseUnknown_var& blocs1, QORListValQORBaseUnknown_var& blocs2,
                QORListValQORBaseUnknown_var& blocs3) const override;
  QORListValQORBaseUnknown_var GetBloc(const int& index) const override;

  // --- Values ---
  QORICkeParm_var GetValue(int index) const override;

  QORICkeParm_var GetValue() const override { return GetValue(1); }

  QORListValQORBaseUnknown_var GetValues() const override;
  double GetRealValue(int index) const override;

  double GetRealValue() const override { return GetRealValue(1); }

  QORRawColldouble GetRealValues() const override;
  void SetValue(int index, const QORICkeParm_var& value) override;

  void SetValue(const QORICkeParm_var& value) override { SetValue(1, value); }

  void SetRealValue(int index, double value) override;

  void SetRealValue(double value) override { SetRealValue(1, value); }

  double GetSolverValue() const;  // the main value, as the solver counts angles
  void SetSolverValue(double value);

  // --- What the geometry says ---
  // The status and the distance or angle at present; -1 when nothing was measured.
  void ReadStatusAndDistanceOrAngle(QORCstStatus& status, double& distanceOrAngle) const;
  QORCstStatus ReadStatus() const override;
  double ReadDistance(int index) const override;
  double ReadDistance() const override;
  double ReadAngle(int index) const override;
  double ReadAngle() const override;

  void ChangeSector(int sector) override;
  int ReadSector() const override;

  // --- Who hears of changes ---
  void Subscribe() override;
  void UnSubscribe() override;
  void SetQuickMode(int quick);     // 0: what was read no longer counts
  void DispatchModify(int notify);  // 1: also tells container and display
  void DispatchDelete();
  virtual void UpdateDYSConstraint();  // a value of a constraint in a sketch changed: the sketch sees to it itself

 protected:
  // Asks the geometry. Constraints in a sketch have a class that asks the sketch instead.
  virtual void Measure(QORCstStatus& status, double& distanceOrAngle) const;

  QORICstData_var TypeData() const;  // an error for a constraint without type
  bool IsInSketch() const;
  QORISpecAttrAccess_var Attributes() const;
  virtual void DumpElementsAndBlocs() const;
  void DumpObjects(const char* kind, const QORListValQORBaseUnknown_var& objects) const;

 private:
  QORUnicodeString TextWithName(const char* after) const;  // "Constraint Distance.1 without mode"
  QORISpecAttrKey_var NeedFeatureAttribute(const QORUnicodeString& name);
  void StorePosition(bool absolute);
  void AttachValues(bool driving);
  void SubscribeToValue(const QORICkeParm_var& value);
  void SubscribeToGeometry();
  double ReadChamfer(int index, bool distance) const;

  // What was read holds until something in the model changes, noticed here or not: supports are rebuilt, products
  // move and changes are undone without a word to the constraint.
  mutable int _quickMode = 0;
  mutable QORCstStatus _quickStatus = CstStatus_ERROR;
  mutable double _quickDistanceOrAngle = -1;
  mutable std::uint64_t changesThen = 0;
  bool wasMeasured = true;  // at the last update, as displays show it
};

QORMfCst* CstOf(const QORBaseUnknown_var& constraint);  // null for other objects
