#pragma once

// What checks and dumps of names answer.

enum QORMfCheckCode : int {
  CheckOK,
  CheckKO,       // something missing or wrong
  CheckSuspect,  // only warnings
  // Of dumps:
  CheckGraphNull,
  CheckScopeNull,
  CheckScopeNoFeature,  // an active scope whose feature is gone
  CheckScopeNoNode,
  CheckScopeKO,       // it does not name its body well
  CheckScopeNotFound  // a feature that must have a scope has none
};
