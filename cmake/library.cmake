# One function declares a library from its folder, so that a new file needs no edit here.
#
#   library(NAME LINKS other libraries… PRIVATE_INCLUDES dirs… HIDDEN outside libraries…)
#
# makes lib/lib<NAME>.so from all sources below the folder, <NAME>_tests from tests/, <NAME>_bench from bench/,
# <NAME>_testing from testing/, and puts the files of resources/ where the program finds them.

# A library links only what stands on an earlier line, or earlier on its own line.
set(LINK_ORDER
  system solver movies
  NumKit features geometry naming scripting knowledge products
  commands panels scene tree window
  PartFacets PartVerbsInterfaces PartKernel FrameSet PartVerbs
  neighbours
  PartPrefs PartScript DeskScript PartDesk BondDesk FrameSetDesk ShiftDesk TolSurf
  FinishModel FinishView FinishControl FinishShop ProjectOps RevolveOps TagCore TagLink
  SceneModel KinBar LinkageSim ForeignPrefs CellImport ReelCore FrameGrab PipeComm
  Recording host)
set(MODEL_SIDE system solver movies NumKit features geometry naming scripting knowledge products
  PartFacets PartVerbsInterfaces PartKernel FrameSet)
set(INTERACTIVE_SIDE commands panels scene tree window)

function(library NAME)
  cmake_parse_arguments(ARG "" "" "LINKS;HIDDEN;PRIVATE_INCLUDES" ${ARGN})
  set(here ${CMAKE_CURRENT_SOURCE_DIR})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${here}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "^${here}/(.*/)?(tests|testing|bench)/")
  file(GLOB inner CONFIGURE_DEPENDS ${here}/*/CMakeLists.txt)  # folders that are libraries of their own
  foreach(file ${inner})
    cmake_path(GET file PARENT_PATH folder)
    list(FILTER sources EXCLUDE REGEX "^${folder}/")
  endforeach()
  add_library(${NAME} SHARED ${sources})
  join_sources(${NAME} "${sources}")
  target_include_directories(${NAME} PUBLIC ${PROJECT_SOURCE_DIR}/platform ${PROJECT_SOURCE_DIR}/modules ${PROJECT_SOURCE_DIR})
  target_include_directories(${NAME} SYSTEM PRIVATE ${ARG_PRIVATE_INCLUDES})
  target_link_libraries(${NAME} PUBLIC ${ARG_LINKS} PRIVATE ${ARG_HIDDEN} Threads::Threads ${CMAKE_DL_LIBS})
  set_property(GLOBAL APPEND PROPERTY DECLARED ${NAME})
  set_property(GLOBAL PROPERTY LINKS_OF_${NAME} "${ARG_LINKS}")
  if(NOT NAME STREQUAL system)
    write_index(${NAME})
  endif()
  add_resources(${here})
  add_checks(${NAME} tests GTest::gtest_main GTest::gmock)
  add_checks(${NAME} bench benchmark::benchmark_main)
  add_testing(${NAME})
  if(TARGET ${NAME}_tests)
    add_test(NAME ${NAME} COMMAND ${NAME}_tests)
    set_tests_properties(${NAME} PROPERTIES TIMEOUT $<IF:$<BOOL:${SANITIZE}>,1800,600>)  # much slower with sanitizers
  endif()
endfunction()

# Compiles the sources of a folder together, a dozen at a time: most of the time goes into the headers that they share.
# So names that are local to a file must be unique within its folder.
function(join_sources TARGET SOURCES)
  set_target_properties(${TARGET} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  # Classes of a file may stand on its local ones: nobody else includes the file.
  target_compile_options(${TARGET} PRIVATE $<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>)
  foreach(file ${SOURCES})
    cmake_path(GET file PARENT_PATH folder)
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR})
    string(MAKE_C_IDENTIFIER "${folder}" group)
    list(APPEND joined_${group} ${file})
    list(LENGTH joined_${group} count)
    math(EXPR unit "(${count} - 1) / 12")
    set_source_files_properties(${file} PROPERTIES UNITY_GROUP ${group}_${unit})
  endforeach()
endfunction()

# Writes <NAME>.dic beside the library: what it answers, so that programs load it when they need it.
function(write_index NAME)
  add_custom_command(TARGET ${NAME} POST_BUILD COMMAND write_index $<TARGET_FILE:${NAME}>)
  add_dependencies(${NAME} write_index)
endfunction()

# Libraries that an earlier build made, and that now have another name or folder, would still answer.
function(drop_former_indexes)
  file(GLOB indexes ${CMAKE_LIBRARY_OUTPUT_DIRECTORY}/*.dic)
  foreach(index ${indexes})
    cmake_path(GET index STEM name)
    set(folder "")
    if(TARGET ${name})
      get_target_property(folder ${name} LIBRARY_OUTPUT_DIRECTORY)
    endif()
    if(NOT folder STREQUAL CMAKE_LIBRARY_OUTPUT_DIRECTORY)
      file(REMOVE ${index})
    endif()
  endforeach()
endfunction()

# A program of a library: its tests or its benchmarks.
function(add_checks NAME KIND)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${KIND}/*.cpp)
  list(FILTER files EXCLUDE REGEX "/plugins/")
  if(files)
    add_executable(${NAME}_${KIND} ${files})
    target_link_libraries(${NAME}_${KIND} PRIVATE ${NAME} ${ARGN} Threads::Threads own_user outside_leaks)
    if(KIND STREQUAL tests)
      use_test_headers(${NAME}_tests)
    else()
      target_link_libraries(${NAME}_bench PRIVATE kept_memory)  # as the program does
    endif()
    if(NOT NAME STREQUAL system)
      target_link_libraries(${NAME}_${KIND} PRIVATE linked_only)
    endif()
  endif()
endfunction()

# Tests are compiled fast, not to run fast: without optimisation, and with the headers that all of them use compiled once.
function(use_test_headers TARGET)
  target_compile_options(${TARGET} PRIVATE -O0 -fPIC)  # the same options for all, as Qt asks for the second
  if(NOT TARGET test_headers)
    file(WRITE ${CMAKE_BINARY_DIR}/test_headers.cpp "")
    add_library(test_headers OBJECT ${CMAKE_BINARY_DIR}/test_headers.cpp)
    target_compile_options(test_headers PRIVATE -O0 -fPIC)
    target_include_directories(test_headers PRIVATE ${PROJECT_SOURCE_DIR}/platform)
    target_link_libraries(test_headers PRIVATE GTest::gmock)
    set(system ${PROJECT_SOURCE_DIR}/platform/system)
    target_precompile_headers(test_headers PRIVATE <gtest/gtest.h> <gmock/gmock.h>
                              ${system}/component.h ${system}/lists.h ${system}/text.h)
  endif()
  target_precompile_headers(${TARGET} REUSE_FROM test_headers)
endfunction()

# What tests of other libraries start from too stands in testing/ and makes <NAME>_testing. Its objects go only into
# programs that link it by name: those of the library itself, and others by a line in their own CMakeLists.txt.
function(add_testing NAME)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/testing/*.cpp)
  if(files)
    add_library(${NAME}_testing OBJECT ${files})
    target_link_libraries(${NAME}_testing PUBLIC ${NAME} GTest::gtest)
    use_test_headers(${NAME}_testing)
    target_link_libraries(${NAME}_tests PRIVATE ${NAME}_testing)
  endif()
endfunction()

function(add_resources FOLDER)
  file(GLOB texts CONFIGURE_DEPENDS ${FOLDER}/resources/*)
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/resources)
  foreach(file ${texts})
    get_filename_component(name ${file} NAME)
    file(CREATE_LINK ${file} ${CMAKE_BINARY_DIR}/resources/${name} SYMBOLIC)
  endforeach()
endfunction()

# Links go one way: from a later library to an earlier one, and never from the model to the interactive side.
function(check_links)
  get_property(declared GLOBAL PROPERTY DECLARED)
  foreach(name ${declared})
    list(FIND LINK_ORDER ${name} place)
    if(place EQUAL -1)
      message(FATAL_ERROR "${name} has no place in LINK_ORDER (cmake/library.cmake)")
    endif()
    get_property(links GLOBAL PROPERTY LINKS_OF_${name})
    foreach(used ${links})
      list(FIND LINK_ORDER ${used} used_place)
      if(NOT used_place LESS place)
        message(FATAL_ERROR "${name} may not link ${used}: it comes later in LINK_ORDER (cmake/library.cmake)")
      endif()
      if(name IN_LIST MODEL_SIDE AND used IN_LIST INTERACTIVE_SIDE)
        message(FATAL_ERROR "${name} belongs to the model and may not link ${used}, which is interactive")
      endif()
    endforeach()
  endforeach()
endfunction()
