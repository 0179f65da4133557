#pragma once

namespace morvo {
class JarInflater;
}

namespace game {

// The texts of all tables in another language. What play has changed stays, and each record its
// place. From the first loading of the tables on this happens with every change of the language.
void LoadTableTexts(const morvo::JarInflater& jar);

}  // namespace game
