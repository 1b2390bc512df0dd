#pragma once
// A part as what carries a material. The positioned material is a component of the part, and its label the value of a
// parameter of the part: whoever changes one of them changes the other.
#include "FinishModel/support/QORMatSupportExt.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParm.h"

class QORDocument;
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIMaterialFeature)

class QORMatPartSupport : public QORMatSupportExt {
  QOR_CLASS(QORMatPartSupport, QORMatSupportExt)
  static constexpr bool CreatedByName = true;
  QORMatPartSupport();
  ~QORMatPartSupport() override;

  int SetMaterial(QORIPositionedMaterial* material) override;
  QORIPositionedMaterial* GetMaterial() override;

  bool IsDriven() override;

  int IsLocked() override { return IsLiteralLocked(); }

 protected:
  void MaterialChanged() override;

  // The parameter, in part_parameter.cpp.
  QORICkeParm* GetLiteral();  // with a reference for the caller, or null
  void CreateLiteral();       // or follows the one that there is
  void UpdateLiteral();       // after the material changed
  int IsLiteralLocked();      // 1: a formula says what lies here, and the user knows
  void LiteralModifiedCB(const char*, void*, QORNotification* notification, void*, long);
  void LiteralDeletedCB(const char*, void*, QORNotification* notification, void*, long);

 private:
  void RestoreConnections(const QORIPositionedMaterial_var& positioned);
  void UpdatePointingSupports(const QORBaseUnknown_var& material);
  void Subscribe();
  void BeforeUndoRedoCB(const char*, void*, QORNotification* notification, void*, long);
  void UndoRedoCB(const char*, void*, QORNotification* notification, void*, long);
  void PasteCB(const char*, void*, QORNotification* notification, void*, long);
  void LinkModifCB(const char*, void*, QORNotification* notification, void*, long);
  void DeleteCB(const char*, void*, QORNotification* notification, void*, long);

  QORUnicodeString ExpectedValue();
  void FollowLiteral(const QORICkeParm_var& parameter);
  bool ResumeLiteral();                                // true when it was away
  void PutExpected(const QORICkeParm_var& parameter);  // without hearing of it
  QORISpecObject_var ParameterSet();
  void ApplyNamed(const QORUnicodeString& label);
  void Apply(const QORIMaterialFeature_var& material);

  long beforeUndoRedo = 0, undoRedo = 0, linkChange = 0, paste = 0, partDeletion = 0;  // subscriptions
  long parameterModified = 0, parameterDeleted = 0;
  int partDeleting = 0;  // the parameter went with the part: it is left alone
  QORDocument* document = nullptr;
  materials::Lifetime ofPart{"QORMatPartSupport"};
};
