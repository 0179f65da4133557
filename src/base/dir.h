#pragma once

namespace morvo {

// The four directions as steps in x and y; y points down.
namespace Dir {

enum { UP, RIGHT, DOWN, LEFT, END };
inline constexpr int VECTOR[END][2] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
inline constexpr const int (&CELL_OFFSET)[END][2] = VECTOR;
inline constexpr int ISOMETRIC_OFFSET[END][2] = {{2, -1}, {2, 1}, {-2, 1}, {-2, -1}};

}  // namespace Dir

}  // namespace morvo
