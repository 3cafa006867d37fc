#pragma once

class UserDefaults;

// Values that the app keeps apart from its settings, such as favourites, in a file that nobody else may read. There is
// nothing secret among them: secrets belong in the Keychain.
namespace KeychainWrapper {

UserDefaults& standard();

// For tests: puts `values` in place of the standard ones and returns those it replaces. None stands for the file.
UserDefaults* replaceStandard(UserDefaults* values) noexcept;

} // namespace KeychainWrapper
