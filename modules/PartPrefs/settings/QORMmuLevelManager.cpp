#include "PartPrefs/settings/QORMmuLevelManager.h"

#include "system/environment.h"

#define QOR_SWITCH(OPERATION, VARIABLE)             \
  int QORMmuLevelManager::OPERATION() {             \
    static const int on = QORGetEnvValue(VARIABLE); \
    return on;                                      \
  }

QOR_SWITCH(OPENFEATURE_JWR3, "OPENFEATURE_JWR3")
QOR_SWITCH(REORDER_CHILDREN, "REORDER_CHILDREN")
QOR_SWITCH(AXIS_SYSTEM, "AXIS_SYSTEM")
QOR_SWITCH(COLLAPSE_GRAPH, "COLLAPSE_GRAPH")
QOR_SWITCH(ISOLATE_GEOM, "MM_ISOLATE_GEOM")
QOR_SWITCH(JWR4, "MM_JWR4")

int QORMmuLevelManager::REROUTE_AVAL() { return 1; }

int QORMmuLevelManager::PARENTCHILDREN_MULTIDOC() { return JWR4(); }
