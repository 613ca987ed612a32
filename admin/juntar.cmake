# Makes the administration page one file, as the server serves it.
#   cmake -DSAIDA=<file> -P admin/juntar.cmake
file(READ ${CMAKE_CURRENT_LIST_DIR}/index.html pagina)
string(REGEX MATCHALL "<script src=\"[^\"]+\"></script>|<link rel=\"stylesheet\" href=\"[^\"]+\">" partes "${pagina}")
foreach(parte IN LISTS partes)
  string(REGEX REPLACE ".*(src|href)=\"([^\"]+)\".*" "\\2" arquivo "${parte}")
  file(READ ${CMAKE_CURRENT_LIST_DIR}/${arquivo} texto)
  if(arquivo MATCHES "\\.css$")
    string(REPLACE "${parte}" "<style>\n${texto}</style>" pagina "${pagina}")
  else()
    string(REPLACE "${parte}" "<script>\n${texto}</script>" pagina "${pagina}")
  endif()
endforeach()
file(WRITE ${SAIDA} "${pagina}")
