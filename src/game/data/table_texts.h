#pragma once

namespace morvo {
class JarInflater;
}

namespace game {

// Loads the texts of all tables in another language. Changed values and the addresses of the
// records stay the same. After the tables were loaded once, every change of the language calls this
// automatically.
void LoadTableTexts(const morvo::JarInflater& jar);

}  // namespace game
