# Tests that are no programs of this build: the rules for the sources, a short run of each
# fuzz program (built by the preset "fuzz"), and the game in a real browser ("web").
# Registered where the sanitizers are, so that ./test has everything in one summary.
add_test(NAME includes COMMAND ${CMAKE_SOURCE_DIR}/tools/check-includes)
add_test(NAME format COMMAND ${CMAKE_SOURCE_DIR}/tools/check-format)
add_test(NAME play COMMAND ${CMAKE_SOURCE_DIR}/tests/play check)
add_test(NAME friends COMMAND ${CMAKE_SOURCE_DIR}/tests/friends check)
set_tests_properties(includes format play friends PROPERTIES TIMEOUT 1200)
set_tests_properties(friends PROPERTIES SKIP_RETURN_CODE 77)
# Alone: it brings the programs and the content up to date, which the other tests use.
set_tests_properties(play PROPERTIES RUN_SERIAL TRUE)
set(browser ${CMAKE_SOURCE_DIR}/web/tests/run ${CMAKE_SOURCE_DIR}/build/web ${CMAKE_BINARY_DIR})
add_test(NAME browser COMMAND ${browser})
# First, since it takes long and several cores.
set_tests_properties(browser PROPERTIES PROCESSORS 3 COST 2000 TIMEOUT 1800)
add_test(NAME browser-platform COMMAND ${browser} ${CMAKE_SOURCE_DIR}/tests/platform/browser)
# Alone: it measures how long a browser takes to answer.
set_tests_properties(browser-platform PROPERTIES RUN_SERIAL TRUE TIMEOUT 600)

file(GLOB_RECURSE fuzzers CONFIGURE_DEPENDS src/*_fuzz.cpp server/*_fuzz.cpp content/*_fuzz.cpp)
foreach(source ${fuzzers})
  cmake_path(GET source STEM program)
  string(REPLACE "_" "-" program ${program})
  set(inputs ${CMAKE_SOURCE_DIR}/build/fuzz/inputs/${program})
  file(MAKE_DIRECTORY ${inputs})
  add_test(NAME ${program}
    COMMAND ${CMAKE_SOURCE_DIR}/build/fuzz/${program} -seed=1 -max_total_time=15 -timeout=10 -rss_limit_mb=2000
      -print_final_stats=1 -artifact_prefix=${CMAKE_SOURCE_DIR}/build/fuzz/failed- ${inputs})
  set_tests_properties(${program} PROPERTIES TIMEOUT 300)
endforeach()
