#pragma once
// A formula: its body is kept with its inputs as a1, a2 …, and read when it is first computed.
#include "knowledge/QORCkeRelation.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/expression.h"

class QORCkeFormula : public qor::Answers<QORCkeRelation, QORICkeRelationExp> {
  QOR_CLASS(QORCkeFormula, QORCkeRelation)
  QORUnicodeString Body() override;
  void SetBody(const QORUnicodeString& body, const QORListValQORBaseUnknown_var& inputs,
               const QORIParmPublisher_var& publisher) override;

  // What SetBody keeps. Throws a QORCkeError.
  struct Definition {
    std::string body;
    QORListValQORBaseUnknown_var inputs;
  };

  static Definition Define(const QORUnicodeString& body, const QORListValQORBaseUnknown_var& inputs,
                           const QORIParmPublisher_var& publisher, const QORICkeParm_var& output);
  void Keep(const Definition&);

 protected:
  void Compute() override;

 private:
  std::string StoredBody();

  std::string readBody;  // what "whole" was made from
  std::vector<const void*> readInputs;
  cke::Node whole;
};
