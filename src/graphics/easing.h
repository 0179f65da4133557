#pragma once

namespace morvo {

// Curves of movement: from v0 at frame 0 to v1 at frame `length`. After that the value stays at v1.
namespace Easing {

float CubicInOut(float v0, float v1, float length, float frame);
float SineInOut(float v0, float v1, float length, float frame);
float ElasticIn(float v0, float v1, float length, float frame);
float ElasticOut(float v0, float v1, float length, float frame);
float BackIn(float v0, float v1, float length, float frame);   // first moves a little backwards
float BackOut(float v0, float v1, float length, float frame);  // first goes beyond the end
int BackIn(int v0, int v1, int length, int frame);
int BackOut(int v0, int v1, int length, int frame);

// These two also continue before the first frame and after the last one.
int EaseOutCubic(int v0, int v1, int length, int frame);
int Parabola(int height, int length, int frame);  // 0 at both ends
float Parabola(float height, int length, int frame);

}  // namespace Easing

}  // namespace morvo
