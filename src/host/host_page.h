#pragma once

namespace morvo {

// Lets a person try everything the host does, one button each. Returns when it is closed.
void ShowHostPage();

}  // namespace morvo
