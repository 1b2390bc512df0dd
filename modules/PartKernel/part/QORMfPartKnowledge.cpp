// Shows the parameters and objects of a part to the knowledge language: they are the children of its features.
#include "features/QORIDescendants.h"
#include "knowledge/QORIKWFactRetriever.h"
#include "knowledge/QORIParmPublisher.h"

#define SHOWN_TYPES                                                                                                   \
  "MechanicalRoot", "MechanicalContextualFeature", "MechanicalInternalFeature", "MechanicalShapeFeature",             \
      "Constraint", "WireframeFeature", "Geometrical2DWireFrame", "Geometrical3DWireFrame",                           \
      "MechanicalPartProperties", "GeometricalElement3D", "GeometricalSubElement", "FeatureAXIS", "FeatureEXTREMITY", \
      "FeaturePOINTONEDGE", "FeaturePropagation", "FeatureSuperBRep"

class QORMfPartParmPublisherExt : public qor::Answers<qor::Object, QORIParmPublisher> {
  QOR_CLASS(QORMfPartParmPublisherExt, QORBaseUnknown)

  void Append(const QORISpecObject_var& child) override { QORIDescendants_var(GetImpl())->AppendChild(child); }

  void RemoveChild(const QORISpecObject_var& child) override { QORIDescendants_var(GetImpl())->RemoveChild(child); }

  void GetDirectChildren(const char* interfaceName, QORListValQORISpecObject_var& children) override {
    QORIDescendants_var(GetImpl())->GetDirectChildren(interfaceName, children);
  }

  void GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) override {
    for (const QORISpecObject_var& child : qor::ChildrenOf(GetImpl())) {
      if (qor::Take(child->QueryInterface(interfaceName))) children.Append(child);
      if (QORIParmPublisher_var below = child) below->GetAllChildren(interfaceName, children);
    }
  }
};
QOR_REGISTER(QORMfPartParmPublisherExt, DataExtension, "RidadudovaZavuzaz", SHOWN_TYPES)
QOR_ANSWERS(QORMfPartParmPublisherExt, QORIParmPublisher)

class QORMfPartKWFactRetriever : public qor::Answers<qor::Object, QORIKWFactRetriever> {
  QOR_CLASS(QORMfPartKWFactRetriever, QORBaseUnknown)

  void RetrieveFacts(QORKWFactFilter filter, void* data, QORListValQORBaseUnknown_var& facts) override {
    for (const QORISpecObject_var& child : qor::ChildrenOf(GetImpl())) {
      if (filter(child, data)) facts.InsertAt(1, child);
      if (QORIKWFactRetriever_var below = child) below->RetrieveFacts(filter, data, facts);
    }
  }
};
QOR_REGISTER(QORMfPartKWFactRetriever, DataExtension, "RidadudovaZavuzaz", SHOWN_TYPES)
QOR_ANSWERS(QORMfPartKWFactRetriever, QORIKWFactRetriever)
