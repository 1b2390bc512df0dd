#pragma once
// Makes and deletes constraints of the part that people work in.
#include "BondDesk/panels/ConstraintListener.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/interfaces/QORICstFactory.h"

class QOR3DCstBtnListener : public ConstraintListener {
 public:
  using ConstraintListener::ConstraintListener;

 protected:
  void Initialize() override;
  QORICst_var Create(const QORChangeCstData& data) override;
  void Delete(QORChangeCstData& data) override;

 private:
  QORICstFactory_var factory;
  QORICstAnalyse_var analysis;
};
