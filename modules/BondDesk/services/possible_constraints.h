#pragma once
// What the analysis of a part proposes between elements, and what can be held there. Whoever asks owns the proposals.
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"

// False when the analysis refuses the elements; any other error is raised.
bool ProposeConstraints(const QORICstAnalyse_var& analysis, const QORBaseUnknown_var& element1,
                        const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3,
                        const QORListValQORICstData_var& types, QORListPtrQORMfPossibleCst& proposals);
void DeleteProposals(QORListPtrQORMfPossibleCst& proposals);
bool IsTrueOrFalse(const QORMfPossibleCst& proposal);  // and not hindered by an attribute or a value

int TypeOfConstraints(const QORICstData_var& data);  // 0 without data
bool HaveValue(const QORICstData_var& data);
