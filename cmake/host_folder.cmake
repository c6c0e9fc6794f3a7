# host_folder(FOLDER NEEDS... [TESTS NEEDS...]): makes src/FOLDER a library of its own, tests/FOLDER its test program
# and bench/FOLDER its benchmark. NEEDS are other folders, or targets of installed libraries.
function(host_folder folder)
  string(REPLACE "/" "_" name ${folder})
  string(REPLACE "/" "_" needs "${ARGN}")
  cmake_parse_arguments(needs "" "" TESTS ${needs})
  if(folder MATCHES "^bindings/")
    set_property(GLOBAL APPEND PROPERTY HOST_MODULES ${name})
  endif()
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
  add_library(${name} ${sources})
  target_link_libraries(${name} PUBLIC ${needs_UNPARSED_ARGUMENTS})

  file(GLOB tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
  file(GLOB benches CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${folder}/*.cpp)
  if(HOST_TESTS AND tests)
    host_tests(${name} ${folder} "${tests}" ${needs_TESTS})
  elseif(NOT HOST_TESTS AND benches)
    add_executable(bench_${name} ${benches})
    target_link_libraries(bench_${name} PRIVATE ${name} ${needs_TESTS} benchmark::benchmark_main)
  endif()
endfunction()

function(host_tests name folder sources)
  # Under the thread sanitizer only what uses threads is built and run: the suites named *Threads*.
  if(HOST_SANITIZE STREQUAL "thread")
    set(filter --gtest_filter=*Threads*)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${sources})
    foreach(source IN LISTS sources)
      file(STRINGS ${source} suites REGEX "^TEST.*Threads")
      if(NOT suites)
        list(REMOVE_ITEM sources ${source})
      endif()
    endforeach()
  endif()
  if(NOT sources)
    return()
  endif()

  add_executable(test_${name} ${sources})
  target_compile_options(test_${name} PRIVATE -O0) # a third less to compile, hardly more to run
  target_link_libraries(test_${name} PRIVATE ${name} ${ARGN} GTest::gtest_main)
  # A folder of its own for each test program: several may run at once, here and in other checkouts.
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/tmp/${name})
  add_test(NAME ${folder} COMMAND test_${name} ${filter})
  set_tests_properties(${folder} PROPERTIES WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} TIMEOUT 600
                       ENVIRONMENT TEST_TMPDIR=${CMAKE_BINARY_DIR}/tmp/${name})
endfunction()
