#pragma once
#include "NumKit/QORMathTransformation.h"
#include "geometry/operators/QORGeoOperator.h"

// A moved copy of a body.
class QORBodyTransformation : public QORTopOperator {
 public:
  QORBodyTransformation(const QORGeoFactory_var& factory, const QORBody_var& body, QORZRKJournalList* journal)
      : QORTopOperator(factory, journal), body(body) {}

  void setTransformation(const QORMathTransformation& value) { transformation = value; }

 protected:
  void perform() override;

 private:
  QORBody_var body;
  QORMathTransformation transformation;
};

QORBodyTransformation* QORDynCreateTransformation(const QORGeoFactory_var& factory, const QORBody_var& body,
                                                  QORZRKJournalList* journal = nullptr);
