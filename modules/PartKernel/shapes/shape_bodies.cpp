// How the members of a body's chain know their input, their output and their neighbours. Nothing is stored: the input
// plug of a member refers to the output of the one before.
#include <memory>
#include <set>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMfTool.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/shapes/Activity.h"
#include "PartKernel/shapes/result_solid.h"
#include "PartKernel/traces/TraceLines.h"
#include "features/QORIContainer.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"

static TraceLines bodyTrace("MMShape", "QORMfShape trace");

using Objects = QORListValQORBaseUnknown_var;
using Attributes = QORListValQORISpecAttribute_var;

// Follows the chain one way; a loop ends it.
static QORListValQORISpecObject_var Follow(QORIShapeFeatureBody_var member,
                                           QORIShapeFeatureBody_var (QORIShapeFeatureBody::*step)()) {
  QORListValQORISpecObject_var met;
  std::set<QORBaseUnknown*> known{member->GetImpl()};
  while ((member = (member->*step)()) && known.insert(member->GetImpl()).second) met.Append(member);
  return met;
}

// The owner of the first attribute that leads to a member and belongs to another one.
static QORIShapeFeatureBody_var FirstOwner(Attributes* links) {
  std::unique_ptr<Attributes> owned(links);
  return links->Size() ? (*links)[1]->GetOwner() : nullptr;
}

static void TraceNeighbour(const QORISpecObject_var& member, const QORISpecObject_var& neighbour, const char* found,
                           const char* none) {
  if (neighbour)
    bodyTrace(member, found, neighbour);
  else
    bodyTrace(member, none);
}

// --- Shape features and open features ---

class QORMfShapeBodyImpl : public qor::Answers<qor::Object, QORIShapeFeatureBody> {
 public:
  QORISpecObject_var GetResultOUT() override { return Plugs()->GetSpecObject(GetResultOutKey()); }

  Objects* GetBodyOUT(const char* type) override { return Values(GetResultOUT(), type); }

  Objects* GetBodyIN(const char* type) override { return Values(Plugs()->GetSpecObject(GetResultInKey()), type); }

  Objects* GetShape(const char* type) override { return Values(Self(), type); }

  Attributes* GetBodyOUTAttributes() override { return new Attributes{Self()->GetAttribute(MaResultOUT)}; }

  Attributes* GetBodyINAttributes() override {
    QORISpecAttribute_var input = Self()->GetAttribute(MaResultIN);
    return input ? new Attributes{input} : new Attributes;
  }

  int SetBodyOUT(QORBaseUnknown_var) override { return 0; }

  int SetBodyOUT(Objects*) override { return 0; }

  int SetShape(QORBaseUnknown_var body) override {
    Objects bodies{body};
    return body ? SetShape(&bodies) : 0;
  }

  int SetShape(Objects* bodies) override {
    Self()->SetImplementationValue(bodies);
    return 0;
  }

  int SetBodyIN(QORISpecObject_var feature) override;
  int SetBodyIN(QORISpecAttribute_var attribute) override;

  QORIShapeFeatureBody_var GetNextShape() override;
  QORIShapeFeatureBody_var GetPreviousShape() override;

  QORListValQORISpecObject_var ListPreviousShapeFeatures() override {
    return Follow(GetImpl(), &QORIShapeFeatureBody::GetPreviousShape);
  }

  QORListValQORISpecObject_var ListNextShapeFeatures() override {
    return Follow(GetImpl(), &QORIShapeFeatureBody::GetNextShape);
  }

 protected:
  QORISpecObject_var Self() const { return GetImpl(); }

  QORISpecAttrAccess_var Plugs() const { return GetImpl(); }

  virtual QORISpecAttrKey* GetResultInKey() const = 0;
  virtual QORISpecAttrKey* GetResultOutKey() const = 0;

 private:
  static Objects* Values(const QORISpecObject_var& feature, const char* type) {
    return feature ? feature->GetImplementationValue(type) : nullptr;
  }
};

int QORMfShapeBodyImpl::SetBodyIN(QORISpecObject_var feature) {
  QORISpecAttrAccess_var other = feature;
  QORISpecAttrKey_var output = other ? other->GetKey(MaResultOUT) : nullptr;
  if (output)
    Plugs()->Refer(GetResultInKey(), output, other);
  else
    Plugs()->SetSpecObject(GetResultInKey(), feature);
  return 0;
}

int QORMfShapeBodyImpl::SetBodyIN(QORISpecAttribute_var attribute) {
  if (!attribute || !(attribute->GetName() == MaResultOUT)) bodyTrace(" Attribut invalide ");
  if (!attribute) return 0;
  QORISpecAttrAccess_var owner = attribute->GetOwner();
  Plugs()->Refer(GetResultInKey(), owner->GetKey(attribute->GetName()), owner);
  return 0;
}

QORIShapeFeatureBody_var QORMfShapeBodyImpl::GetPreviousShape() {
  QORISpecObject_var previous;
  if (!Plugs()->GetReferred(GetResultInKey(), previous)) previous = Plugs()->GetSpecObject(GetResultInKey());
  TraceNeighbour(Self(), previous, " a pour feature precedent : ", " n a pas de feature precedent ");
  return previous;
}

QORIShapeFeatureBody_var QORMfShapeBodyImpl::GetNextShape() {
  QORISpecAttribute_var output = Self()->GetAttribute(MaResultOUT);
  QORIShapeFeatureBody_var next;
  if (output) next = FirstOwner(output->InverseAttrLink(QORIShapeFeatureBody::ClassName(), ""));
  TraceNeighbour(Self(), next, " a pour feature suivant : ", " n a pas de feature suivant ");
  return next;
}

class QORMfShapeBody : public QORMfShapeBodyImpl {
  QOR_CLASS(QORMfShapeBody, QORBaseUnknown)
  using QORMfShapeBodyImpl::SetBodyOUT;

  // An inactive shape gives out what comes in, also when that is nothing.
  QORISpecObject_var GetResultOUT() override {
    QORISpecObject_var result = QORMfShapeBodyImpl::GetResultOUT(), other;
    bool isOwn = !Plugs()->GetReferred(GetResultOutKey(), other);
    return result || !isOwn ? result : MakeResultSolid(Self());
  }

  int SetBodyOUT(Objects* bodies) override;

 private:
  QORISpecAttrKey* GetResultInKey() const override {
    return QORKeySetMechMod::GetKeyMechanicalShapeFeatureResultIN(Plugs());
  }

  QORISpecAttrKey* GetResultOutKey() const override {
    return QORKeySetMechMod::GetKeyMechanicalShapeFeatureResultOUT(Plugs());
  }
};
QOR_REGISTER(QORMfShapeBody, CodeExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeBody, QORIShapeFeatureBody)

// No list changes nothing, an empty one takes the body away.
int QORMfShapeBody::SetBodyOUT(Objects* bodies) {
  if (!bodies) return 0;
  if (QORISpecObject_var held = QORMfShapeBodyImpl::GetResultOUT()) {
    QORIModelEvents_var part = qor::PartOf(Self());
    if (part) part->ConnectTo(held->GetImpl());
  }
  if (QORISpecObject_var result = GetResultOUT()) result->SetImplementationValue(bodies->Size() ? bodies : nullptr);
  return 0;
}

class QORMfOpenFeatureShapeBody : public QORMfShapeBodyImpl {
  QOR_CLASS(QORMfOpenFeatureShapeBody, QORBaseUnknown)
 private:
  QORISpecAttrKey* GetResultInKey() const override { return QORKeySetMechMod::GetKeyOpenFeatureResultIN(Plugs()); }

  QORISpecAttrKey* GetResultOutKey() const override { return QORKeySetMechMod::GetKeyOpenFeatureResultOUT(Plugs()); }
};
QOR_REGISTER(QORMfOpenFeatureShapeBody, CodeExtension, "RidadudovaZavuzaz", "OpenFeature")
QOR_ANSWERS(QORMfOpenFeatureShapeBody, QORIShapeFeatureBody)

// --- Imported solids ---

// Their own result, made from nothing: always the first member, to which the next one refers directly.
class QORMfSolidShapeBody : public qor::Answers<qor::Object, QORIShapeFeatureBody, QORIPrtProceduralView> {
  QOR_CLASS(QORMfSolidShapeBody, QORBaseUnknown)

  QORISpecObject_var GetResultOUT() override { return GetImpl(); }

  Attributes* GetBodyOUTAttributes() override { return new Attributes; }

  Attributes* GetBodyINAttributes() override { return new Attributes; }

  Objects* GetBodyOUT(const char* type) override { return GetResultOUT()->GetImplementationValue(type); }

  Objects* GetShape(const char* type) override { return GetBodyOUT(type); }

  Objects* GetBodyIN(const char*) override { return nullptr; }

  int SetBodyOUT(QORBaseUnknown_var) override { return 0; }

  int SetBodyOUT(Objects*) override { return 0; }

  int SetShape(QORBaseUnknown_var) override { return 0; }

  int SetShape(Objects*) override { return 0; }

  int SetBodyIN(QORISpecObject_var) override { return 0; }

  int SetBodyIN(QORISpecAttribute_var) override { return 0; }

  QORIShapeFeatureBody_var GetPreviousShape() override { return nullptr; }

  QORIShapeFeatureBody_var GetNextShape() override {
    return FirstOwner(GetResultOUT()->InverseAttrLink(QORIShapeFeatureBody::ClassName(), ""));
  }

  QORListValQORISpecObject_var ListPreviousShapeFeatures() override { return {}; }

  QORListValQORISpecObject_var ListNextShapeFeatures() override {
    return Follow(GetImpl(), &QORIShapeFeatureBody::GetNextShape);
  }

  void Reorder(const QORISpecObject_var&) override {
    qor::Raise(new QORMfErrInternalError("Reorder an imported solid is not allowed "));
  }

  void GetLimitPositionsForReorder(QORListValQORISpecObject_var&) override {}

  void InsertInProceduralView(const QORISpecObject_var&) override {}

  void ExtractFromProceduralView() override {
    QORIShapeFeatureBody_var next = GetNextShape();
    if (!next) return;
    next->SetBodyIN(QORISpecObject_var());
    if (QORIMfTool_var body = GetResultOUT()->GetFather()) body->ConnectToolInputs(next);
    AdaptActivity(next);
  }
};
QOR_REGISTER(QORMfSolidShapeBody, CodeExtension, "RidadudovaZavuzaz", "Solid")
QOR_ANSWERS(QORMfSolidShapeBody, QORIShapeFeatureBody)
QOR_ANSWERS(QORMfSolidShapeBody, QORIPrtProceduralView)
