// Signatures (Ed25519) tell whose a file is: whoever holds the private key signs it, and everybody who knows
// the public one can tell that it was signed so and that no byte has changed since. The signature is the end
// of the file itself, so that neither comes without the other; archives can still be read.
//
// Keys are texts. A private one never leaves the machine of whoever signs.
#pragma once

#include <string>
#include <string_view>

std::string nova_chave_privada();
std::string chave_publica_de(std::string_view privada);  // empty for a text that is no key

bool assinar_arquivo(const std::string& arquivo, std::string_view privada);
bool assinatura_vale(const std::string& arquivo, std::string_view publica);
