# host_folder(FOLDER NEEDS... [TESTS NEEDS...]): makes src/FOLDER a library of its own, tests/FOLDER its test program
# and bench/FOLDER its benchmark. NEEDS are other folders, or targets of installed libraries; ALL stands for every
# folder so far.
function(host_folder folder)
  string(REPLACE "/" "_" name ${folder})
  string(REPLACE "/" "_" needs "${ARGN}")
  get_property(below GLOBAL PROPERTY HOST_FOLDERS)
  list(TRANSFORM needs REPLACE "^ALL$" "${below}")
  cmake_parse_arguments(needs "" "" TESTS ${needs})
  set_property(GLOBAL APPEND PROPERTY HOST_FOLDERS ${name})

  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
  file(GLOB headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.h)
  if(sources OR headers)
    host_library(${name} ${folder} "${sources}" "${headers}" ${needs_UNPARSED_ARGUMENTS})
  else()
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${needs_UNPARSED_ARGUMENTS})
  endif()

  file(GLOB tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
  file(GLOB benches CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${folder}/*.cpp)
  if(HOST_TESTS AND tests)
    host_tests(${name} ${folder} "${tests}" ${needs_TESTS})
  elseif(NOT HOST_TESTS AND benches)
    add_executable(bench_${name} ${benches})
    target_link_libraries(bench_${name} PRIVATE ${name} ${needs_TESTS} benchmark::benchmark_main)
  endif()
endfunction()

# Gives a target its sources as a few units of at most so many files, which then read their headers only once. CMake's
# own units name the files by their whole paths, so that no two checkouts could share a compiler cache.
# Headers without a source file of their name go into the last unit, since nobody may include them.
function(host_units target most sources) # HEADERS...
  list(TRANSFORM sources REPLACE "cpp$" "h" OUTPUT_VARIABLE included)
  set(headers ${ARGN})
  list(REMOVE_ITEM headers "" ${included})
  if(HOST_FILE_BY_FILE AND most GREATER 1)
    target_sources(${target} PRIVATE ${sources})
    if(headers)
      host_units(${target} 1 "${headers}")
    endif()
    return()
  endif()
  list(LENGTH sources count)
  math(EXPR units "(${count} - 1) / ${most} + 1")
  list(APPEND sources ${headers})
  string(REPLACE "${CMAKE_SOURCE_DIR}/" "#include \"" sources "${sources}")
  list(TRANSFORM sources APPEND "\"\n")
  foreach(unit RANGE 1 ${units})
    math(EXPR first "(${unit} - 1) * ${count} / ${units}")
    math(EXPR length "${unit} * ${count} / ${units} - ${first}")
    if(unit EQUAL units)
      set(length -1) # all the rest
    endif()
    list(SUBLIST sources ${first} ${length} lines)
    list(JOIN lines "" text)
    file(CONFIGURE OUTPUT units/${target}_${unit}.cpp CONTENT "${text}")
    target_sources(${target} PRIVATE ${CMAKE_BINARY_DIR}/units/${target}_${unit}.cpp)
  endforeach()
  target_compile_options(${target} PRIVATE -Wno-subobject-linkage) # it takes the included files for headers
endfunction()

function(host_library name folder sources headers)
  add_library(${name})
  target_link_libraries(${name} PUBLIC ${ARGN})
  if(folder MATCHES "^bindings/")
    host_units(${name} 8 "${sources}" ${headers})
    if(HOST_SANITIZE)
      target_compile_options(${name} PRIVATE -O0) # half as much to compile, and the tests run no slower
    endif()
  else()
    host_units(${name} 15 "${sources}" ${headers})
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

  add_executable(test_${name})
  host_units(test_${name} 7 "${sources}")
  target_compile_options(test_${name} PRIVATE -O0) # a third less to compile, hardly more to run
  target_link_libraries(test_${name} PRIVATE ${name} ${ARGN} GTest::gtest_main)
  # A folder of its own for each test program: several may run at once, here and in other checkouts.
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/tmp/${name})
  add_test(NAME ${folder} COMMAND test_${name} ${filter})
  set_tests_properties(${folder} PROPERTIES WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} TIMEOUT 600
                       ENVIRONMENT TEST_TMPDIR=${CMAKE_BINARY_DIR}/tmp/${name})
endfunction()
