// Times as people read them: in refusals, in the log, in names of files. Always UTC.
#pragma once

#include <string>

std::string data_utc(double ms, const char* formato = "%Y-%m-%d %H:%M:%S");
