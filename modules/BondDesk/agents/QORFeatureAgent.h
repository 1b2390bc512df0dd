#pragma once
// Takes picked geometry of the part being edited and turns it into a feature that refers to it, such as a constraint
// needs. CONTRIBUTING.md tells of the other ways in which people pick.
//
// A pick passes twice: CheckPath tells whether it may be taken, also while the mouse only passes over it; ProcessPath
// makes of it what the command gets. Agents of other libraries change either step by its hook, Extra….
#include <vector>

#include "BondDesk/agents/QORFeatureImportPath.h"
#include "PartKernel/interfaces/QORIDatumFactory.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "commands/agents/QORPathElementAgent.h"
#include "features/QORISpecObject.h"

class QORFeatureAgent : public QORPathElementAgent {
  QOR_CLASS(QORFeatureAgent, QORPathElementAgent)
  static constexpr bool CreatedByName = false;

  // Flags of an agent. With any of them, each pick is decoded anew.
  static constexpr unsigned long TryAllTypes = 2;     // an import may answer another type than what was picked
  static constexpr unsigned long TakeOtherParts = 4;  // as they are, without import

  enum Error { NoError = 0, NotImported = 1, No2DConversion = 2, NoFeature = 4, NoPath = 5 };

  // The mode says how geometry becomes a feature, see brep_feature_codes.h; some ways need a reference object.
  QORFeatureAgent(const QORString& name, const char* elementType, unsigned long long behavior,
                  unsigned long featurizationMode, const QORBaseUnknown_var& referenceObject, unsigned long agentFlags);

  virtual void SetAgentBehavior(unsigned long featurizationMode, const QORBaseUnknown_var& referenceObject,
                                unsigned long agentFlags);
  void SetActiveObjectPath(const QORPathElement* path);  // of what is edited, when it is not that of the editor

  int DecodeNotification(QORCommand* from, QORNotification*) override;
  QORBaseUnknown* GetElementValue() override;  // the leaf of the value

  virtual void AgentDecodeInitialization();
  virtual int AgentError();  // an Error; none as soon as one pick was accepted
  virtual QORBaseUnknown* GetElementValue(QORPathElement* path);

  // Not 0 when the pick lies outside the edited part. Without a path: of the pick decoded last.
  virtual int ElementInContext(QORPathElement* path);
  virtual int ElementInContext();
  virtual unsigned char FeaturizedElement(QORPathElement* path);  // 1: the feature was made for this pick
  virtual unsigned char FeaturizedElement();

 protected:
  // All of these answer the path given, a new path for the caller, or null to refuse.
  QORPathElement* CheckPath(QORPathElement* path, int position) override;
  QORPathElement* ProcessPath(QORPathElement* path, int position) override;

  virtual QORPathElement* ExtraCheckPath(QORPathElement* path, int /*position*/) { return path; }

  virtual QORPathElement* ExtraProcessPath(QORPathElement* path, int position, const QORBaseUnknown_var& element);

  // The part of both steps that depends on where the pick lies: whether it can be taken at all, and what it leads to.
  virtual bool IsAdmitted(QORPathElement* path);

  virtual QORPathElement_var Bring(const QORPathElement_var& path, int /*position*/, QORBaseUnknown_var& /*element*/) {
    return path;
  }

  // The object of the path that answers the type at that position. Where it is no feature and a father is one that
  // answers too, that father is meant, and "rerouted" becomes 1.
  QORBaseUnknown_var GiveSelectedElement(const QORPathElement* path, int position, int retrieveFeature,
                                         unsigned char& rerouted);
  QORPathElement_var RemoveExtraGeometry(QORPathElement* path, int position);  // ends with that father
  bool IsAnElementInCurrentPart(QORPathElement* path);

  QORISpecObject_var FeaturizeGeometry(const QORBaseUnknown_var& element);
  QORPathElement_var PathSubstitution(const QORPathElement_var& path, const QORBaseUnknown_var& object);
  HRESULT BuildPath(const QORBaseUnknown_var& object, QORPathElement_var& path);
  QORPathElement* Featurized(QORPathElement* path, const QORBaseUnknown_var& element);

  void ShowStatusText();

  // A path as a result of the functions above: new ones are handed over with their reference.
  static QORPathElement_var Receive(QORPathElement* result, const QORPathElement* given);
  static QORPathElement* Return(const QORPathElement_var& result, const QORPathElement* given);

  unsigned long featurizationMode, agentFlags;
  int errorCode = NoError, acceptedPaths = 0, inContext = 0;
  unsigned char featurized = 0, rerouted = 0;
  QORMathTransformation contextTransformation;
  QORBaseUnknown_var referenceObject;
  QORPathElement_var activePath;
  QORUnicodeString statusText;  // why the last pick was refused
  QORIMfInternalImportFactory_var importFactory;
  QORIDatumFactory_var datumFactory;

 private:
  // The engine checks the same pick again and again, and each check can be long.
  struct Decoded {
    QORPathElement_var path;
    int status, inContext;
    QORUnicodeString statusText;
  };

  static constexpr int NewPath = -1;
  int GiveDecodeStatus(const QORPathElement& path);  // 0: accepted, NewPath, or the error
  void AddDecodeResult(const QORPathElement& path, int status);

  std::vector<Decoded> decoded;
  QORUnicodeString shownText;  // in the message area, by this agent
  QORBaseUnknown_var element;  // answered last
};
