// Times as people read them: for players in Brasília's time, in the log and in names of files in UTC.
#pragma once

#include <string>

// "19/07 às 03:47", with the year when it is another one.
std::string data_para_jogador(double ms);
std::string data_utc(double ms, const char* formato = "%Y-%m-%d %H:%M:%S");
