#pragma once
// Decides which elements can place a joint. All agents of a joint command share one filter. Their prompts, "line2" for
// example, tell what is being picked; it must go with what the others hold, that is with what was picked before.
#include <map>
#include <string>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "commands/agents/QORSelectPathAgent.h"
#include "products/QORIProduct.h"

class QORSiKinFilter : public QORAcquisitionFilter {
 public:
  QORSiKinFilter();

  int GetStatus() override;

  static int LineInPlane(const QORMathLine& line, const QORMathPlane& plane);

 private:
  struct Pick {
    QORIProduct_var product;  // empty as long as nothing was picked
    QORMathLine line;
    QORMathPlane plane;
  };

  Pick PickOf(const std::string& prompt) const;
  int TestOtherComponent(const Pick& first, const Pick& second) const;
  int TestPlane(const std::string& joint, int number) const;

  std::map<std::string, qor::Weak<QORSelectPathAgent>> agents;  // by prompt
};
