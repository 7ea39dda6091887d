# What keeps builds short: a compiler cache that all checkouts share, a fast linker, and the standard
# library's headers compiled once.

find_program(ccache ccache)
if(ccache)
  # Paths below the checkout count as relative ones, and a precompiled header by its checksum file.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
    CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime)
  if(NOT EMSCRIPTEN)  # em++ calls the cache itself, see tools/setup-web
    list(APPEND CMAKE_CXX_COMPILER_LAUNCHER ${ccache})
  endif()
endif()

# The cache hands one checkout's objects to another, so messages and debuggers see paths below the checkout.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)

find_program(mold mold)
if(mold AND NOT EMSCRIPTEN)
  add_link_options(-fuse-ld=mold)
  # The libraries never leave the build folder, so they need only name their objects, and mold needs no index.
  set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcS --thin <TARGET> <OBJECTS>")
  set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qS --thin <TARGET> <OBJECTS>")
  set(CMAKE_CXX_ARCHIVE_FINISH "")
endif()

# CMake would also name the header's source, by a path that the cache can't make relative.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)

set(common_headers
  <fmt/format.h> <algorithm> <array> <chrono> <cmath> <deque> <filesystem> <functional> <map> <memory>
  <optional> <ranges> <set> <span> <string> <string_view> <unordered_map> <unordered_set> <variant> <vector>)
set(base_headers <base/clock.h> <base/log.h> <base/name.h> <base/signal.h> <base/value.h>)
set(display_headers ${base_headers} <display/engine.h> <display/frame_clip.h> <display/image.h> <display/text.h>)

# Gives a target the common headers, and those named, precompiled. Only what nearly all its files
# include belongs there. The compiled header holds the checkout's path, so the cache is given the names of
# the headers in its place; their contents it checks by itself, as for any other include.
function(precompile target)
  target_precompile_headers(${target} PRIVATE ${common_headers} ${ARGN})
  target_compile_options(${target} PRIVATE -fpch-instantiate-templates "SHELL:-Xclang -fno-pch-timestamp")
  file(CONFIGURE OUTPUT CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum CONTENT "${common_headers};${ARGN}\n" @ONLY)
endfunction()

# Replaces a list of sources by one file for each folder that includes them all. Most of a file's time goes
# into its headers, so a folder compiles in a quarter of the time that its files take one by one. The price:
# names that are private to a file must be unique in its folder.
option(BY_FOLDER "Compile the files of a folder together; off for editors and for checking single files" ON)
function(join_by_folder list)
  if(NOT BY_FOLDER)
    return()
  endif()
  list(FILTER ${list} INCLUDE REGEX "\\.cpp$")
  set(folders)
  set(joined)
  foreach(source ${${list}})
    file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${source})
    cmake_path(GET path PARENT_PATH folder)
    string(REPLACE "/" "-" folder ${folder})
    list(APPEND folders ${folder})
    string(APPEND includes_${folder} "#include \"${path}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES folders)
  foreach(folder ${folders})
    file(CONFIGURE OUTPUT folders/${folder}.cpp CONTENT "${includes_${folder}}" @ONLY)
    list(APPEND joined ${CMAKE_BINARY_DIR}/folders/${folder}.cpp)
  endforeach()
  set(${list} ${joined} PARENT_SCOPE)
endfunction()
