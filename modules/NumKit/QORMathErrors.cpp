#include "NumKit/QORMathErrors.h"

QOR_ERROR_TABLE(QORMathInputError, "Mathematics",
                QOR_ERROR_TEXT(NulDeterminant, "NulDeterminant", "Nul Determinant", "Matrix is not invertable."),
                QOR_ERROR_TEXT(BadTransformationType, "BadTransformationType", "Bad Transformation Type",
                               "The transformation is of the wrong type."),
                QOR_ERROR_TEXT(ColinearDirections, "ColinearDirections", "Colinear Directions",
                               "Colinear directions : cannot build a plane or an axis."),
                QOR_ERROR_TEXT(NulValue, "NulValue", "Nul Value",
                               "A nul value cannot be used there, since some functions may divide by this value."),
                QOR_ERROR_TEXT(SingularPoint, "SingularPoint", "Singular Point",
                               "The funtion requested cannot be calculated at a singular point."),
                QOR_ERROR_TEXT(InvalidDimension, "InvalidDimension", "Invalid Dimension",
                               "The dimension of {s1} should be {s2} in the method {s3}."),
                QOR_ERROR_TEXT(InvalidIndex, "InvalidIndex", "Invalid index in a Get method.",
                               "The {s1} method should be called with an index in the interval {s2}."),
                QOR_ERROR_TEXT(InvalidGetUse, "InvalidGetUse", "Invalid use of a Get method.",
                               "The {s1} method should be tested before calling the {s2} method."),
                QOR_ERROR_TEXT(InvalidFunctionCall, "InvalidFunctionCall", "Invalid function or method call.",
                               "{s1} should be called {s2}."),
                QOR_ERROR_TEXT(InvalidStartingPoint, "InvalidStartingPoint", "Invalid Starting Point",
                               "The funtion is not null at the starting point."),
                QOR_ERROR_TEXT(InvalidDomain, "InvalidDomain", "Invalid Domain", "The domain is empty."),
                QOR_ERROR_TEXT(InvalidPoint, "InvalidPoint", "Invalid Point", "The point is not in the domain."),
                QOR_ERROR_TEXT(IllConditionnedSystem, "IllConditionnedSystem", "Ill Conditionned System",
                               "The system is ill-conditionned."),
                QOR_ERROR_TEXT(IdenticalPoints, "IdenticalPoints", "Identical Points",
                               "Two points are identical. The tangents cannot be computed."))

QOR_ERROR_TABLE(QORMathInternalError, "Mathematics",
                QOR_ERROR_TEXT(GetLimitEmptyBox, "GetLimitEmptyBox", "An empty box has no limits.",
                               "The method {s1} on an empty {s2} has no mean."),
                QOR_ERROR_TEXT(GetAffineSpace, "GetAffineSpace",
                               "No result was found when computing the affine space of the QORMathSetOfPoints",
                               "The eigen values of the matrix are = {s1} , {s2}, {s3}."),
                QOR_ERROR_TEXT(EigenVectors, "EigenVectors", " The eigenValues are not in order",
                               " First eigen value = {s1}, Second eigen value = {s2}, Third eigen value = {s3} . "))

// The plain errors have no texts of their own; an array cannot be empty.
QOR_REGISTER(QORMathInError, Implementation, "Mathematics")
const QORErrDsc QORMathInError::errorTable[1] = {};
const unsigned QORMathInError::errorTableLength = 0;
QOR_REGISTER(QORMathIntError, Implementation, "Mathematics")
const QORErrDsc QORMathIntError::errorTable[1] = {};
const unsigned QORMathIntError::errorTableLength = 0;
