#pragma once
// A small model for the tests: a part with sets, shapes that are built from their parameters, and constraints that
// measure.
#include <gtest/gtest.h>

#include "features/QORIContainer.h"
#include "features/QORISpecAttrAccess.h"
#include "features/documents/QORDocument.h"
#include "features/records/QORSpecObjectExt.h"
#include "knowledge/QORCkeError.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORICkeRelationFactory.h"
#include "knowledge/QORICkeUnit.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORIParmTolerance.h"
#include "knowledge/QORKweServices.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/QORUpdateKnowledgeSolver.h"

// A feature of type "TestShape" counts its builds. Its parameters stand in the attributes "Length", which it is built
// from, and "Measure", which it only writes.
class TestShape : public QORSpecObjectExt {
  QOR_CLASS(TestShape, QORSpecObjectExt)
  int Build() override;
};

struct Model : testing::Test {
  Model();

  ~Model() override { document->Close(); }

  QORISpecObject_var Instance(const char* type, const char* name);
  QORISpecObject_var Shape(const char* name, const QORICkeParm_var& length = nullptr);
  static void Set(const QORISpecObject_var& feature, const char* attribute, const QORBaseUnknown_var& value);

  static int Builds(const QORISpecObject_var& shape) { return shape->GetAttribute("Builds")->GetInteger(); }

  QORICkeParm_var Length(const char* name, double value) { return Published(factory->MakeLength(name, value)); }

  QORICkeParm_var Published(const QORICkeParm_var& parameter) {
    publisher->Append(parameter);
    return parameter;
  }

  // A formula of the part, written with names.
  QORICkeRelationExp_var Formula(const QORICkeParm_var& output, const char* body);

  void Send() { QORUpdateKnowledgeSolver::Send(part); }

  static double Value(const QORICkeParm_var& parameter) { return parameter->Value()->AsReal(); }

  QORDocument* document = QORDocument::Create("knowledge", "QORPart");
  QORBaseUnknown_var container;
  QORICkeParmFactory_var factory;
  QORISpecObject_var part;
  QORIParmPublisher_var publisher;  // of the part
};
