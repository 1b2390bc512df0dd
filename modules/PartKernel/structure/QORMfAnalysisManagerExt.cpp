#include <unordered_map>
#include <unordered_set>

#include "PartKernel/features/auto_release_handles.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/structure/QORIMfAnalysisManager.h"
#include "PartKernel/structure/favorite_sketches.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"

class QORMfAnalysisManagerExt : public qor::Answers<qor::Object, QORIMfAnalysisManager> {
  QOR_CLASS(QORMfAnalysisManagerExt, QORBaseUnknown)

  void SetAnalysisCount(int value) override { count = value; }

  int GetAnalysisCount() override { return count; }

  void RecordFeature(const QORISpecObject_var& feature) override {
    if (count) recorded.emplace(feature->GetImpl(), GetRecordedCount() + 1);
  }

  int IsRecorded(const QORISpecObject_var& feature) override {
    auto at = recorded.find(feature->GetImpl());
    return count && at != recorded.end() ? at->second : 0;
  }

  int GetRecordedCount() override { return int(recorded.size()); }

  void ClearAnalysis() override {
    recorded.clear();
    belowRoot.clear();
  }

  void GetRootFeature(QORBaseUnknown_var& feature) override { feature = static_cast<QORISpecObject_var&>(root); }

  void SetRootFeature(const QORISpecObject_var& feature) override {
    root = feature;
    for (const QORISpecObject_var& descendant : qor::DescendantsOf(feature)) belowRoot.insert(descendant->GetImpl());
    for (const QORISpecObject_var& sketch : FavoriteSketches(feature)) belowRoot.erase(sketch->GetImpl());
  }

  int IsRootDescendant(const QORISpecObject_var& feature) override { return int(belowRoot.count(feature->GetImpl())); }

  // Listed when somebody wants them: that takes a look at the whole container.
  void CollectBRepFeatures() override { hasBRepFeatures = true; }

  void ClearBRepFeatures() override { hasBRepFeatures = false; }

  void AppendBRepFeatures(QORListValQORISpecObject_var& features) override {
    if (!hasBRepFeatures) return;
    for (const QORBaseUnknown_var& member : QORIContainer_var(GetImpl())->ListMembers(QORIMfBRep::ClassName()))
      features.Append(member);
  }

 private:
  int count = 0;
  std::unordered_map<QORBaseUnknown*, int> recorded;  // compared only, never asked: features may be gone
  std::unordered_set<QORBaseUnknown*> belowRoot;
  QORISpecObject_ARH root;
  bool hasBRepFeatures = false;
};
QOR_REGISTER(QORMfAnalysisManagerExt, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfAnalysisManagerExt, QORIMfAnalysisManager)
