#pragma once
// Codes and masks of B-Rep features.

// How a selection becomes a B-Rep feature.
inline constexpr unsigned long MfNoDuplicateFeature = 0x1, MfDuplicateFeature = 0x2, MfTemporaryBody = 0x4,
                               MfPermanentBody = 0x8, MfInitialFeatureSupport = 0x10, MfSelectingFeatureSupport = 0x20,
                               MfLastFeatureSupport = 0x40, MfWithBuildError = 0x80, MfNoFeatureSupport = 0x100,
                               MfDefaultFeatureSupport = 0x200, MfWithoutBuildError = 0x400,
                               MfNoFeaturization = 0x100000, MfFunctionalFeaturization = 0x200000,
                               MfRelimitedFeaturization = 0x400000, MfBorderFeaturization = 0x800000,
                               MfWireFeaturization = 0x1000000;

// What finds the cells of a multi-cell selection besides its initial cells.
using QORMfResolution = int;

namespace ResolveBy {
inline constexpr QORMfResolution Everything = 0, Nothing = 1, EverythingToo = 2, PropagationAndInits = 3, Fallbacks = 4;
}

using QORMfBRepType = int;

namespace BRepType {
inline constexpr QORMfBRepType Functional = 0, Relimited = 1, Border = 2, Wire = 3, NoType = 4;
}

using QORMfBRepBuildType = int;

namespace BodyMode {
inline constexpr QORMfBRepBuildType Temporary = 0, Permanent = 1, WithoutBody = 2;
}

using QORMfBRepBuildError = int;

namespace BuildError {  // what Build does with an error
inline constexpr QORMfBRepBuildError Raised = 0, Stored = 1;
}

using QORMfBRepSupportType = int;

namespace SupportMode {  // the feature whose result holds the cells; ByKind: the one that suits the kind of selection
inline constexpr QORMfBRepSupportType InitialFeature = 0, LastFeature = 1, SelectingFeature = 2, ByKind = 3,
                                      NoFeature = 4;
}

// Kinds of multi-cell selections.
inline constexpr unsigned long MfSimpleBRep = 0x1, MfSuperBRep = 0x2, MfSBWithoutSecoursInit = 0x4,
                               MfSBWithAutomaticSecoursInits = 0x8, MfSBWithMonoBody = 0x10, MfSBWithMultiBody = 0x20,
                               MfSBWithSecondaryInits = 0x40, MfSBWithoutSecondaryInit = 0x80,
                               MfIntersectionBRep = 0x100;

// How a B-Rep feature is made, in one number.
inline constexpr unsigned long MfBRepFlag_Functional = 0x20, MfBRepFlag_Relimited = 0x40, MfBRepFlag_Border = 0x80,
                               MfBRepFlag_Wire = 0x100, MfBRepFlag_WithTemporaryBody = 0x200,
                               MfBRepFlag_WithPermanentBody = 0x400, MfBRepFlag_WithoutBody = 0x800,
                               MfBRepFlag_WithBuildError = 0x1000, MfBRepFlag_WithoutBuildError = 0x2000,
                               MfBRepFlag_SBWithoutSecoursInit = 0x4000,
                               MfBRepFlag_SBWithAutomaticSecoursInits = 0x8000, MfBRepFlag_SBWithMonoBody = 0x10000,
                               MfBRepFlag_SBWithMultiBody = 0x20000, MfBRepFlag_SBWithSecondaryInits = 0x40000,
                               MfBRepFlag_Intersection = 0x80000, MfBRepFlag_InitialFeatureSupport = 0x100000,
                               MfBRepFlag_SelectingFeatureSupport = 0x200000, MfBRepFlag_LastFeatureSupport = 0x400000,
                               MfBRepFlag_NoFeatureSupport = 0x800000, MfBRepFlag_DefaultFeatureSupport = 0x1000000;

inline constexpr double MFBRepVersion_JWR2 = 2.0, MFBRepVersion_JWR3 = 3.0, MFBRepVersion_JWR3_SP2 = 3.2;
