#pragma once
// Reactions to model events.
#include "system/QORInterfaceEvents.h"

class QORNotification;

class QORIMechanicalMethods : public virtual QORInterfaceEvents {
  QOR_INTERFACE(QORIMechanicalMethods, QORInterfaceEvents, "41790972-163a-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual void WhenCstCreated(const char* event, void* data, QORNotification* notification, void* subscriberData,
                              long callback) = 0;
  virtual void WhenCstDeleted(const char* event, void* data, QORNotification* notification, void* subscriberData,
                              long callback) = 0;
  virtual void WhenCstModified(const char* event, void* data, QORNotification* notification, void* subscriberData,
                               long callback) = 0;
  virtual void WhenLiteralModified(const char* event, void* data, QORNotification* notification, void* subscriberData,
                                   long callback) = 0;
  virtual void WhenVisuLiteralModified(const char* event, void* data, QORNotification* notification,
                                       void* subscriberData, long callback) = 0;
  virtual void WhenGeometryModified(const char* event, void* data, QORNotification* notification, void* subscriberData,
                                    long callback) = 0;
};
QOR_HANDLE(QORIMechanicalMethods)
