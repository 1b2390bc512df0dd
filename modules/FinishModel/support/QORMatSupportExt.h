#pragma once
// What can carry a material: keeps the positioned material that lies on it, and follows what happens to that.
#include "FinishModel/shared/trace.h"
#include "knowledge/outside/QORIMaterialSupport.h"
#include "knowledge/outside/QORIPositionedMaterial.h"
#include "system/events.h"

class QORMatSupportExt : public qor::Answers<QOREventSubscriber, QORIMaterialSupport> {
  QOR_CLASS(QORMatSupportExt, QOREventSubscriber)
  static constexpr bool CreatedByName = false;
  ~QORMatSupportExt() override;

  int SetMaterial(QORIPositionedMaterial* material) override;
  QORIPositionedMaterial* GetMaterial() override;

  // Whether a formula says what lies here: it stays. Ask before anything is made or removed, since what is turned back
  // is still a step for undo.
  virtual bool IsDriven() { return false; }

  virtual int IsLocked() { return 0; }  // the same, and the user is told why

  static QORMatSupportExt* Of(const QORIMaterialSupport_var& support) {
    return dynamic_cast<QORMatSupportExt*>(static_cast<QORIMaterialSupport*>(support));
  }

  static bool IsLocked(const QORIMaterialSupport_var& support) { return Of(support) && Of(support)->IsLocked(); }

 protected:
  int SetAttribute(const QORIPositionedMaterial_var& material);  // 1 when it is another one
  virtual void MaterialChanged();                                // what lies here is another one inside

  QORIPositionedMaterial_var _positionedMaterial;

 private:
  void MaterialModifiedCB(const char*, void*, QORNotification* notification, void*, long);
  void Follow(bool follow);

  int pendingRemoval = 0;  // the material is being deleted: it leaves when that is over
  materials::Lifetime lifetime{"QORMatSupportExt"};
};
