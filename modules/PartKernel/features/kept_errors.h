#pragma once
// Update errors end with whoever catches them, and features forget them then. Those kept here stay as long as their
// feature carries them: people look them up long after the update, also when they open the part on another day.
#include "PartKernel/errors/QORMfErrUpdate.h"

namespace KeptErrors {
void Keep(QORMfErrUpdate* error);  // takes over the caller's reference; an error that no feature carries ends
void Store(QORMfErrUpdate* error, const QORISpecObject_var& feature);              // on the feature, and keeps it
[[noreturn]] void Raise(QORMfErrUpdate* error, const QORISpecObject_var& feature,  // stores it first
                        std::source_location at = std::source_location::current());
void Drop(QORMfErrUpdate* error);                 // its feature no longer carries it; others, also null, are left alone
void Restore(const QORISpecObject_var& feature);  // what it was saved with; for parts that are opened
}  // namespace KeptErrors
