extern "C" int QORXcoNewDriver() { return 42; }
