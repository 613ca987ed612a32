// Passwords are never stored, only what can tell whether one is right: a text that names its own method,
//   pbkdf2-sha256$rounds$salt$key
// or, from an older server, scrypt$N$r$p$salt$key. Both take their time: call these on a worker thread.
#pragma once

#include <string>
#include <string_view>

namespace senha {

std::string hash(std::string_view senha, int voltas);
bool confere(std::string_view senha, std::string_view guardado);
bool antiga(std::string_view guardado);  // to be stored anew when its owner has logged in

}  // namespace senha
