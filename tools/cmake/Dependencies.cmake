# Every library from outside, under one name for both builds: deps::<name>.
# Natively they come from Debian's packages (tools/setup), for the browser from the
# same sources compiled to WebAssembly (tools/setup-web, which sets WEB_DEPS).

function(dependency name)
  cmake_parse_arguments(arg "" "" "INCLUDE;DEFINE;LINK;OPTIONS" ${ARGN})
  add_library(deps::${name} INTERFACE IMPORTED)
  set_target_properties(deps::${name} PROPERTIES
    INTERFACE_INCLUDE_DIRECTORIES "${arg_INCLUDE}"
    INTERFACE_COMPILE_DEFINITIONS "${arg_DEFINE}"
    INTERFACE_LINK_LIBRARIES "${arg_LINK}"
    INTERFACE_LINK_OPTIONS "${arg_OPTIONS}")
endfunction()

if(EMSCRIPTEN)
  set(lib ${WEB_DEPS}/lib)
  set(include ${WEB_DEPS}/include)
endif()
# Compiled once from its headers, the same way for both builds.
add_library(format-code STATIC EXCLUDE_FROM_ALL ${CMAKE_CURRENT_LIST_DIR}/format-code.cpp)
target_include_directories(format-code SYSTEM PRIVATE ${include})
dependency(fmt INCLUDE ${include} LINK format-code)
dependency(json INCLUDE ${include})

if(EMSCRIPTEN)
  dependency(gles OPTIONS -sMIN_WEBGL_VERSION=2 -sMAX_WEBGL_VERSION=2)
  dependency(zlib INCLUDE ${include} LINK ${lib}/libz.a)
  dependency(png INCLUDE ${include} LINK ${lib}/libpng.a deps::zlib)
  dependency(jpeg INCLUDE ${include} LINK ${lib}/libjpeg.a)
  dependency(webp INCLUDE ${include} LINK ${lib}/libwebp.a)
  dependency(freetype INCLUDE ${include}/freetype2 LINK ${lib}/libfreetype.a deps::zlib)
  dependency(pugixml INCLUDE ${include} LINK ${lib}/libpugixml.a)
  dependency(mp3 INCLUDE ${include} LINK ${lib}/libmpg123.a)
  # Calls from the page's script, and as much memory as a program natively has.
  dependency(browser OPTIONS -sALLOW_MEMORY_GROWTH -sEXPORTED_RUNTIME_METHODS=ccall)
  return()
endif()

find_package(PkgConfig REQUIRED)
find_package(ZLIB REQUIRED)
find_package(PNG REQUIRED)
find_package(JPEG REQUIRED)
find_package(Freetype REQUIRED)
find_package(pugixml REQUIRED)
find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(SQLite3 REQUIRED)
find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(GLES REQUIRED IMPORTED_TARGET glesv2 egl)
pkg_check_modules(WEBP REQUIRED IMPORTED_TARGET libwebp)
pkg_check_modules(BROTLI REQUIRED IMPORTED_TARGET libbrotlienc)
pkg_check_modules(MPG123 REQUIRED IMPORTED_TARGET libmpg123)

dependency(sdl DEFINE SDL_MAIN_HANDLED LINK PkgConfig::SDL2)
dependency(gles LINK PkgConfig::GLES)
dependency(zlib LINK ZLIB::ZLIB)
dependency(png LINK PNG::PNG)
dependency(jpeg LINK JPEG::JPEG)
dependency(webp LINK PkgConfig::WEBP)
dependency(brotli LINK PkgConfig::BROTLI)
dependency(freetype LINK Freetype::Freetype)
dependency(pugixml LINK pugixml::pugixml)
dependency(mp3 LINK PkgConfig::MPG123)
dependency(lame LINK mp3lame)
dependency(curl LINK CURL::libcurl)
dependency(openssl LINK OpenSSL::SSL OpenSSL::Crypto)
dependency(sqlite LINK SQLite::SQLite3)
dependency(gtest LINK GTest::gmock GTest::gtest_main)

# Boost's network code compiled once instead of in every file that includes it.
add_library(network-code STATIC EXCLUDE_FROM_ALL ${CMAKE_CURRENT_LIST_DIR}/network-code.cpp)
target_compile_definitions(network-code PUBLIC BOOST_ASIO_SEPARATE_COMPILATION BOOST_BEAST_SEPARATE_COMPILATION)
target_link_libraries(network-code PUBLIC Threads::Threads)
dependency(beast LINK network-code)
