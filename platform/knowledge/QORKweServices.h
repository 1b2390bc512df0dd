#pragma once
#include "system/component.h"

QOR_DECLARE(QORICkeMagnitude)
QOR_DECLARE(QORICkeRelation)
QOR_DECLARE(QORIParmPublisher)

class QORKweServices {
 public:
  // Appends the relation to the publisher's relation set, which is made when missing.
  static HRESULT AddToCurrentRelationSet(const QORICkeRelation_var& relation, const QORIParmPublisher_var& publisher);
  static double MKSToModel(double value, const QORICkeMagnitude_var& magnitude);
  static double ModelToMKS(double value, const QORICkeMagnitude_var& magnitude);
};
