// The plugs of the members of a body's chain: "ResultIN" and "ResultOUT".
#include <memory>

#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORIShapeInOutPlugs.h"
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"

using Attributes = QORListValQORISpecAttribute_var;

static QORISpecAttribute_var Input(const QORISpecObject_var& feature) {
  return feature ? feature->GetAttribute(MaResultIN) : nullptr;
}

static QORISpecAttribute_var Output(const QORISpecObject_var& feature) { return feature->GetAttribute(MaResultOUT); }

// --- As lists, alone or in pairs ---

class QORMfInOutPlugsImpl : public qor::Answers<qor::Object, QORIShapeInOutPlugs> {
 public:
  int GetPlugsOUT(Attributes& outputs) override {
    outputs.Append(Output(GetImpl()));
    return 0;
  }

  int GetPlugsIN(Attributes& inputs) override {
    inputs.Append(Input(GetImpl()));
    return 0;
  }

  int GetPlugsWithNext(const QORISpecObject_var& next, Attributes& inputs, Attributes& outputs) override {
    if (QORISpecAttribute_var input = Input(next)) inputs.Append(input);
    if (QORISpecAttribute_var output = Output(GetImpl())) outputs.Append(output);
    return 0;
  }

  int GetPlugsINOUT(Attributes& inputs, Attributes& outputs) override {
    QORISpecAttribute_var input = Input(GetImpl()), output = Output(GetImpl());
    if (!input || !output) return 0;
    inputs.Append(input);
    outputs.Append(output);
    return 0;
  }

  int UpdatePlugs(QORISpecObject_var, QORISpecObject_var) override { return 0; }
};

class QORMfShapeInOutPlugs : public QORMfInOutPlugsImpl {
  QOR_CLASS(QORMfShapeInOutPlugs, QORBaseUnknown)
};
QOR_REGISTER(QORMfShapeInOutPlugs, CodeExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeInOutPlugs, QORIShapeInOutPlugs)

class QORMfOpenFeatureInOutPlugs : public QORMfInOutPlugsImpl {
  QOR_CLASS(QORMfOpenFeatureInOutPlugs, QORBaseUnknown)
};
QOR_REGISTER(QORMfOpenFeatureInOutPlugs, CodeExtension, "RidadudovaZavuzaz", "OpenFeature")
QOR_ANSWERS(QORMfOpenFeatureInOutPlugs, QORIShapeInOutPlugs)

// An imported solid has none: the member after it refers to the solid itself.
class QORMfSolidInOutPlugs : public qor::Answers<qor::Object, QORIShapeInOutPlugs> {
  QOR_CLASS(QORMfSolidInOutPlugs, QORBaseUnknown)

  int GetPlugsOUT(Attributes&) override { return 0; }

  int GetPlugsIN(Attributes&) override { return 0; }

  int GetPlugsWithNext(const QORISpecObject_var&, Attributes&, Attributes&) override { return 0; }

  int GetPlugsINOUT(Attributes&, Attributes&) override { return 0; }

  int UpdatePlugs(QORISpecObject_var, QORISpecObject_var) override { return 0; }
};
QOR_REGISTER(QORMfSolidInOutPlugs, DataExtension, "RidadudovaZavuzaz", "Solid")
QOR_ANSWERS(QORMfSolidInOutPlugs, QORIShapeInOutPlugs)

// --- What goes through them ---

class QORMfInOutAccessImpl : public qor::Answers<qor::Object, QORIShapeInOutAccess> {
 public:
  // The owner of the result that comes in.
  int GetPreviousShapeFeature(QORISpecObject_var& feature) override {
    QORISpecAttribute_var input = Input(GetImpl());
    QORISpecObject_var result = input ? input->GetSpecObject() : nullptr;
    feature = result ? result->GetFather() : nullptr;
    return 0;
  }

  int GetResultOUTFeature(QORBaseUnknown_var& result) override {
    result = Member()->GetResultOUT();
    return 0;
  }

  int GetBodyIN(QORBody_var& body) override { return First(Member()->GetBodyIN(QORBody::ClassName()), body); }

  int GetBodyOUT(QORBody_var& body) override { return First(Member()->GetBodyOUT(QORBody::ClassName()), body); }

  int GetResultINAttribute(QORISpecAttribute_var& attribute) override {
    attribute = Input(GetImpl());
    return 0;
  }

  int GetResultOUTAttribute(QORISpecAttribute_var& attribute) override {
    attribute = Output(GetImpl());
    return 0;
  }

  int AppendBodyINAttributes(Attributes& attributes) override {
    std::unique_ptr<Attributes> inputs(Member()->GetBodyINAttributes());
    attributes.Append(*inputs);
    return 0;
  }

  int AppendResultOUTAttribute(Attributes& attributes) override {
    if (QORISpecAttribute_var output = Output(GetImpl())) attributes.Append(output);
    return 0;
  }

 private:
  QORIShapeFeatureBody_var Member() const { return GetImpl(); }

  static int First(QORListValQORBaseUnknown_var* bodies, QORBody_var& body) {
    std::unique_ptr<QORListValQORBaseUnknown_var> owned(bodies);
    if (bodies && bodies->Size()) body = (*bodies)[1];
    return 0;
  }
};

class QORMfShapeInOutAccess : public QORMfInOutAccessImpl {
  QOR_CLASS(QORMfShapeInOutAccess, QORBaseUnknown)
};
QOR_REGISTER(QORMfShapeInOutAccess, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeInOutAccess, QORIShapeInOutAccess)

class QORMfOpenFeatureInOutAccess : public QORMfInOutAccessImpl {
  QOR_CLASS(QORMfOpenFeatureInOutAccess, QORBaseUnknown)
};
QOR_REGISTER(QORMfOpenFeatureInOutAccess, CodeExtension, "RidadudovaZavuzaz", "OpenFeature")
QOR_ANSWERS(QORMfOpenFeatureInOutAccess, QORIShapeInOutAccess)
