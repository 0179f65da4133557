#pragma once

namespace morvo {

// Shows a page with a button for each function of the host, for tests by hand. Returns when the
// page is closed.
void ShowHostPage();

}  // namespace morvo
