#pragma once
// How selectors are asked what they stand for in a scope.
#include <memory>

#include "PartKernel/selection/resolution_trace.h"
#include "naming/QORReportErrors.h"
#include "naming/QORReportSelect.h"

// Raises an error unless the scope belongs to a graph.
QORBrpGraph* GraphOf(QORBrpScope* scope);

// False when the selection is lost; any other error goes on.
template <class Question>
bool IsFound(Question&& question) {
  QORError* error = qor::Guard(question);
  if (error && !error->IsAKindOf(QORReportConnexityError::ClassName())) qor::Raise(error);
  Flush(error);
  return !error;
}

// The same, where developers see the question and any other error.
template <class Question>
bool IsAnswered(const char* asked, QORReportSelect* selector, QORBrpScope* scope, Question&& question) {
  TraceResolution(asked, selector, scope);
  QORError* error = qor::Guard(question);
  if (!error) return true;
  if (!error->IsAKindOf(QORReportConnexityError::ClassName())) FailResolution(error, selector, scope);
  Flush(error);
  return false;
}

// The same where a lost selection is an error, too.
template <class Question>
void Ask(const char* asked, QORReportSelect* selector, QORBrpScope* scope, Question&& question) {
  TraceResolution(asked, selector, scope);
  if (QORError* error = qor::Guard(question)) FailResolution(error, selector, scope);
}

// The cells that a selector finds, none when the scope has no cells at all. The first is for use within a question.
QORListValQORBaseUnknown_var FindCells(QORReportSelect* selector, QORBrpScope* scope);
QORListValQORBaseUnknown_var AskForCells(QORReportSelect* selector, QORBrpScope* scope);

// The nodes that a selector finds, and how they are grouped: a face has one node, an edge those of the faces on its two
// sides, a vertex those of all faces around it. First come the first nodes of all elements, then all second ones.
struct SelectedNodes {
  std::unique_ptr<QORListPtrQORBrpObject> nodes;  // null when the scope has no cells at all
  std::unique_ptr<QORRawCollint> cards;           // as many numbers as an element has nodes, each that of the elements

  void Find(QORReportSelect* selector, QORBrpScope* scope);
  // These raise an error when the answer contradicts itself.
  const QORRawCollint& Cards() const;
  int CountElements() const;
  QORListPtrQORBrpObject Around(int element) const;  // from 1
};

SelectedNodes AskForNodes(QORReportSelect* selector, QORBrpScope* scope);
