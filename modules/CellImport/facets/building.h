#pragma once
// With these functions a converter in a library of its own builds a representation piece by piece: it finds them by
// their bare names. All work on one present state; each answers 0 when done, unless told otherwise. Colours are red,
// green and blue; places are a rotation row by row and a translation in metres.

class QOR3DBagRep;

extern "C" {
int BeginFGR();  // nothing is present
int CreateBagRep();
int SetRootNode(QOR3DBagRep* bag);
QOR3DBagRep* getBagRepfromSO();  // the present bag, borrowed
int PushBagRepToStack();
int PopBagRepFromStack();
int AddCurrentRepToParent();  // the present bag, to the one on the stack
int SetMatrixOfBagRep(const double place[12]);

int CreateSurfacicRep(int);
int CreateCustomRep(int);
int CreateSurfCustomRep();
int CreateVolSurfacicRepWithGeomSag(int, float sag);
int CreateSurfacicRepWithGeomSag(int, float sag, unsigned type);
int Create3DFaceGP(const float* vertices, int vertexFloats, const float* normals, int normalFloats,
                   const int* triangles, int triangleCount, const int* strips, int stripCount, const int* stripLengths,
                   const int* fans, int fanCount, const int* fanLengths, const int* color);
int Create3DPlanarFaceGP(const float* vertices, int vertexFloats, const float* normal, int, const int* triangles,
                         int triangleCount, const int* strips, int stripCount, const int* stripLengths, const int* fans,
                         int fanCount, const int* fanLengths, const int* color);
// 1 when done.
int Create3DFaceGPWithStripsAndFansGeneration(const float* vertices, int vertexFloats, const float* normals,
                                              int normalFloats, const int* triangles, int triangleCount,
                                              const int* color, int planar);
void CreateLODs();

int Create3DCustomRep();                                                              // for texts
int CreateWireframeCustomRep();                                                       // for lines
int Create3DLineGP(const float* points, int pointCount, int kind, const int* color);  // 1: joined
int Create3DLineRep(const float* data);
int Create3DAxisRep(const float* first, const float* second, const float* third, const float* fourth, const int* color);
int Create3DAnnotationTextGP(const float position[3], const char* text, unsigned anchor, const float* size, int mode,
                             const int* color);

int ProcessIFF(const char* path, double unit, const double* place);  // adds a file to the present bag
int SLPToBagRep(const char* path, double unit, int* color);          // 1 when the file cannot be read
int WriteFGR(char* path);
int EndFGR();
}
