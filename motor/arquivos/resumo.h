// Digests, base64 and random bytes.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

std::string md5_hexa(std::string_view bytes);
std::string sha1(std::string_view bytes);  // 20 raw bytes
std::string sha256_hexa(std::string_view bytes);
// Of a file, or of its beginning, read in pieces; empty when it cannot be read.
std::string sha256_de_arquivo(const std::string& arquivo, uint64_t bytes = UINT64_MAX);

std::string em_hexa(std::string_view bytes);
std::string em_base64(std::string_view bytes);
std::optional<std::string> de_base64(std::string_view texto);

// Slow on purpose: keys made from passwords. For worker threads.
std::string pbkdf2_sha256(std::string_view senha, std::string_view sal, int voltas);  // 32 raw bytes
// Empty for parameters that make no sense or want more than half a gigabyte.
std::string scrypt(std::string_view senha, std::string_view sal, uint64_t n, uint64_t r, uint64_t p,
                   size_t tamanho);

// From the system's secure source.
std::string bytes_aleatorios(size_t quantos);
// In a time that does not depend on where two secrets differ.
bool iguais_em_tempo_fixo(std::string_view a, std::string_view b);
