#pragma once
// The default library beside the part that is edited: what is picked here goes onto what is selected there.
#include "commands/frame/QORFrmEditor.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIPositionedMaterial.h"
#include "panels/QORFrmDialog.h"

class QORDlgCheckButton;
class QORDocument;
class QORMatLibraryFrame;

class QORMatLibraryDialog : public QORFrmDialog {
  QOR_CLASS(QORMatLibraryDialog, QORFrmDialog)
  static constexpr bool CreatedByName = false;

  explicit QORMatLibraryDialog(QORDocument* library);
  ~QORMatLibraryDialog() override;

  static QORMatLibraryDialog* GetDialog();  // the only one, made when it is asked for; null without default library
  virtual void CleanUp();                   // detaches it from everything; the next GetDialog makes a new one

  const QORCommandStack* GetHome() const override { return nullptr; }

 private:
  void Apply();
  bool IsApplied() const;
  void OfferApply();
  void FollowSelection();  // tells people why they can't apply
  void WatchSupport(QORFrmEditor* editor);
  void Leave();
  void Detach();
  void OKCB(QORCommand*, QORNotification*, void*);
  void ApplyCB(QORCommand*, QORNotification*, void*);
  void CancelCB(QORCommand*, QORNotification*, void*);
  void EditorActivatedCB(const char*, void* editor, QORNotification*, void*, long);
  void EditorDeactivatedCB(const char*, void* editor, QORNotification*, void*, long);
  void EditorClosedCB(const char*, void*, QORNotification*, void*, long);
  void MaterialCSOModifiedCB(const char*, void*, QORNotification*, void*, long);
  void SupportCSOModifiedCB(const char*, void*, QORNotification*, void*, long);
  void ModelModifiedCB(const char*, void*, QORNotification*, void*, long);

  static QORMatLibraryDialog* currentDialog;
  QORPSO_var pso = qor::Take(new QORPSO);
  QORHSO_var hso = qor::Take(new QORHSO);
  QORCSO_var cso = qor::Take(new QORCSO(hso));  // the picked material
  QORMatLibraryFrame* frame = nullptr;
  QORDlgCheckButton* link = nullptr;
  QORILibraryFeature_var root;
  QORDocument* document;
  bool supportSelected = false, materialSelected = false;
  QORIPositionedMaterial_var applied;  // by the last Apply, as long as that is still what is chosen
  int appliedAsLink = 0;
};
