#include "PartDesk/dimensions/drawing/QORCstDimRep.h"

#include <set>

#include "PartDesk/dimensions/drawing/model_changes.h"

QOR_REGISTER(QORCstDimRep, Implementation, "RidadudovaZavuzazUI")

static std::set<const QORRep*>& AllDimensions() {
  static auto* all = new std::set<const QORRep*>;
  return *all;
}

QORCstDimRep::QORCstDimRep() { AllDimensions().insert(this); }

QORCstDimRep::~QORCstDimRep() { AllDimensions().erase(this); }

QORCstDimRep* QORCstDimRep::SafeCast(QORRep* rep) { return dynamic_cast<QORCstDimRep*>(rep); }

QORCstDimRep* QORCstDimRep::Build(const QORIDimCst_var& constraint) { return Build(constraint, Draggable | Filtered); }

// What is told can end some of them.
void QORCstDimRep::TouchAll() {
  qor::DimensionBatch batch;
  std::vector<QORRep_var> present;
  for (const QORRep* one : AllDimensions()) present.emplace_back(const_cast<QORRep*>(one));
  for (const QORRep_var& one : present) SafeCast(one)->Touch();
}

bool QORCstDimRep::IsBatch() { return qor::DimensionBatch::IsOn(); }
