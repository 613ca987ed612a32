// Achados is the list of what is wrong with a game package: each finding belongs to a rule, and only the
// first few of a rule are shown, so that one mistake in a series does not hide all others.
#pragma once

#include <map>
#include <string>

class Achados {
  public:
    void falha(const std::string& regra, const std::string& onde);
    // Prints how many there were of each rule, or that all is well. True when nothing was found.
    bool concluir() const;

  private:
    static constexpr int MOSTRADOS = 12;
    std::map<std::string, int> regras_;
};
