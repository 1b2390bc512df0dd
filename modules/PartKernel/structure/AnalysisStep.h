#pragma once
// What a feature does in an analysis of the structure, the same for all kinds of features:
//   AnalysisStep step(GetImpl(), interfaceName, found, toChildren, directOnly);
//   if (step.Begin())
//     step.Follow(whatever it uses);
//   else
//     step.RefuseCycle();
#include "PartKernel/structure/QORIMfAnalysisManager.h"
#include "PartKernel/structure/QORIMfInOutCycle.h"
#include "PartKernel/traces/TraceLines.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"

class AnalysisStep {
 public:
  AnalysisStep(QORBaseUnknown* feature, const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
               int& directOnly);

  bool Begin();        // false: it was analysed already. An error when its last update found a cycle.
  void RefuseCycle();  // an error when the way to the feature comes from itself

  // Appends a feature and, unless only the first level is wanted, what that one uses (or what uses that one).
  void Follow(const QORISpecObject_var& target);
  void FollowUnlessBelowRoot(const QORISpecObject_var& target);  // what lies inside of the root is not appended itself
  void Descend(const QORISpecObject_var& target);
  void Append(const QORISpecObject_var& target);

  // All that the attributes tell: components, and what is referred to; for children also what points here.
  void FollowAttributes();

  enum Place { SameContainer, AnyContainer };

  void FollowPointing(Place place);

  // The features that an attribute refers to, and the attributes (of a name) that refer to a feature.
  static QORListValQORISpecObject_var Values(const QORISpecAttrAccess_var& attributes, const QORISpecAttrKey_var& key);
  static QORListValQORISpecAttribute_var LinksTo(const QORISpecObject_var& target, const QORUnicodeString& name = {});

  static auto Indent(const QORISpecObject_var& feature) {
    return [&feature] {
      QORIMfInOutCycle_var path = feature;
      return QORUnicodeString(std::string(path ? path->GetLevel() : 0, ' '));
    };
  }

  // A line of the trace, indented by the depth of the feature.
  template <class... Piece>
  void Trace(const Piece&... pieces) const {
    trace(Indent(feature), pieces...);
  }

  // What the trace tells when the analysis of another feature is over. Attributes have their own words.
  const char* ending = " -> analyse terminee  ";

  static void DumpList(const char* action, const QORISpecObject_var& feature, const QORListValQORBaseUnknown_var& list);
  static TraceLines trace;

 private:
  // The component uses (for children: gives out) something for the feature.
  bool IsComponentToKeep(const QORISpecObject_var& component) const;
  void FollowComponents(const QORListValQORISpecAttrKey_var& keys);
  void FollowReferences(const QORListValQORISpecAttrKey_var& keys);
  QORISpecObject_var TargetOf(const QORISpecAttrKey_var& key) const;

  QORISpecObject_var feature;
  QORISpecAttrAccess_var attributes = feature;
  QORIMfInOutCycle_var path = feature;
  QORIMfAnalysisManager_var manager = feature->GetFeatContainer();
  const char* const interfaceName;
  QORListValQORBaseUnknown_var& found;
  int &toChildren, &directOnly;
  QORListValQORISpecObject_var components;  // seen already
};
