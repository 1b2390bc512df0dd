#pragma once

// Classes and kinds of tolerancing surfaces.

enum QORMmrTTRSClass : int {
  QORMmrTTRSClass_Spherical,
  QORMmrTTRSClass_Cylindrical,
  QORMmrTTRSClass_Planar,
  QORMmrTTRSClass_Prismatic,
  QORMmrTTRSClass_Revolute,
  QORMmrTTRSClass_Complex,
  QORMmrTTRSClass_None
};

enum QORMmrTTRSType : int { QORMmrSupportTTRS, QORMmrNodeTTRS };
