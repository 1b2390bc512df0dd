#pragma once
// Errors of the maths: raised with qor::Raise(new QORMathInputError(QORMathInputError::NulValue)).
#include "system/errors.h"

class QORMathInputError : public QORInputError {
  QOR_ERROR(QORMathInputError, QORInputError)
  using QORInputError::QORInputError;

  enum Number : unsigned {
    NulDeterminant = 0x20001,
    BadTransformationType,
    ColinearDirections,
    NulValue,
    SingularPoint,
    InvalidDimension,
    InvalidIndex,
    InvalidGetUse,
    InvalidFunctionCall,
    InvalidStartingPoint,
    InvalidDomain,
    InvalidPoint,
    IllConditionnedSystem,
    IdenticalPoints
  };
};

class QORMathInternalError : public QORInternalError {
  QOR_ERROR(QORMathInternalError, QORInternalError)
  using QORInternalError::QORInternalError;

  enum Number : unsigned { GetLimitEmptyBox = 0x20001, GetAffineSpace, EigenVectors };
};

// Plain errors, with a bare number or a message of a catalog.
class QORMathInError : public QORInputError {
  QOR_ERROR(QORMathInError, QORInputError)
  using QORInputError::QORInputError;
};

class QORMathIntError : public QORInternalError {
  QOR_ERROR(QORMathIntError, QORInternalError)
  using QORInternalError::QORInternalError;
};
