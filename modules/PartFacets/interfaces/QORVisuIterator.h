#pragma once
// Walks display children or fathers.

class QORBaseUnknown;

class QORVisuIterator {
 public:
  virtual ~QORVisuIterator() = default;
  virtual QORBaseUnknown* Next() = 0;  // uncounted; null after the last
};
