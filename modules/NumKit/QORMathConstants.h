#pragma once
// Numbers and tolerances that the maths and its callers share.
inline constexpr double QORPI = 3.141592653589793;
inline constexpr double QOR2PI = 6.283185307179586;
inline constexpr double QOR3PI = 9.42477796076938;
inline constexpr double QORPIBY2 = 1.5707963267948966;
inline constexpr double QOR3PIBY2 = 4.71238898038469;
inline constexpr double QORPIBY4 = 0.7853981633974483;
inline constexpr double QOR3PIBY4 = 2.356194490192345;
inline constexpr double QORINVPI = 0.3183098861837907;
inline constexpr double QORINV2PI = 0.15915494309189535;
inline constexpr double QORSQRT2 = 1.4142135623730951;
inline constexpr double QORINVSQRT2 = 0.7071067811865476;
inline constexpr double QORSQRT3 = 1.7320508075688772;
inline constexpr double QORINVSQRT3 = 0.5773502691896257;
inline constexpr double QORRadianToDegree = 57.29577951308232;
inline constexpr double QORDegreeToRadian = 0.017453292519943295;

inline constexpr double QOREpsilon = 1e-15;  // numerical zero: equality, normalisation, degeneracy
inline constexpr double QORSquareEpsilon = 1e-30;
inline constexpr double QORSqrtEpsilon = 3.162277660168379e-08;
inline constexpr double QOREpsg = 1e-12;  // geometric zero: classification, eigenvalues, intersections
inline constexpr double QORSquareEpsg = 1e-24;
inline constexpr double QORSqrtEpsg = 1e-06;

inline constexpr double QORMathInfinite = 1e12;  // a length beyond any model
inline constexpr double QORdoubleMax = 1.7976931348623157e+308;
