#pragma once
// Makes and deletes constraints of the sketch that people work in.
#include "BondDesk/panels/ConstraintListener.h"
#include "knowledge/outside/QORI2DConstraintFactory.h"
#include "knowledge/outside/QORISketch.h"

class QOR2DCstBtnListener : public ConstraintListener {
 public:
  using ConstraintListener::ConstraintListener;

 protected:
  void Initialize() override;
  QORICst_var Create(const QORChangeCstData& data) override;
  void Delete(QORChangeCstData& data) override;
  void AfterDeletion() override;

 private:
  QORISketch_var sketch;
  QORI2DConstraintFactory_var factory;
};
