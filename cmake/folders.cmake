# One static library a folder, one executable a test file. Sources are found, not listed: a new file is built
# by being there.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_CXX_VISIBILITY_PRESET hidden)
set(CMAKE_VISIBILITY_INLINES_HIDDEN ON)
set(CMAKE_CXX_FLAGS_RELEASE "-O2")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g")
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g")  # an application's release, whose build strips the library

# Fused multiply-adds, the default on arm64, change results that are defined to the last digit.
add_compile_options(-Wall -Wextra $<$<BOOL:${ORBE_STRICT}>:-Werror> -ffp-contract=off)
if(ORBE_SANITIZE)
  set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O1 -g1")
  add_compile_options(-fsanitize=address,undefined,float-cast-overflow -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined,float-cast-overflow)
endif()

# orbe_library(NAME [library it may use...] [ROOMS room...]): the library of the folder it is called in and of its
# rooms, which are named from the ground up: a room uses itself and those before it (tests/rooms.sh sees to that), the
# folder's own files use all. Folders may use one another both ways, which CMake allows among real static libraries
# only, so a folder of headers gets an empty source. The global property ORBE_LIBRARIES lists them all.
function(orbe_library name)
  cmake_parse_arguments(folder "" "" "ROOMS" ${ARGN})
  set_property(GLOBAL APPEND PROPERTY ORBE_LIBRARIES ${name})
  list(TRANSFORM folder_ROOMS REPLACE "(.+)" "${CMAKE_CURRENT_SOURCE_DIR}/\\1/*.cpp" OUTPUT_VARIABLE rooms)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp ${rooms})
  if(NOT sources)
    set(sources ${PROJECT_SOURCE_DIR}/cmake/headers_only.cpp)
  endif()
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
  target_compile_features(${name} PUBLIC cxx_std_20)
  target_compile_options(${name} PRIVATE -fno-exceptions -fno-rtti)
  target_link_libraries(${name} PUBLIC ${folder_UNPARSED_ARGUMENTS})
endfunction()

# orbe_tests([library...]): each *_test.cpp of the folder and of the rooms below it is a test program of its own, named
# for its place: engine/alpha/database/walk_test.cpp is alpha_database_walk_test.
function(orbe_tests)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*_test.cpp)
  get_filename_component(parent ${CMAKE_CURRENT_SOURCE_DIR} DIRECTORY)
  foreach(source IN LISTS sources)
    file(RELATIVE_PATH name ${parent} ${source})
    string(REGEX REPLACE "\\.cpp$" "" name ${name})
    string(REPLACE "/" "_" name ${name})
    add_executable(${name} ${source})
    target_link_libraries(${name} PRIVATE ${ARGN} orbe_test_support GTest::gtest_main)
    add_test(NAME ${name} COMMAND ${name})
    set_tests_properties(${name} PROPERTIES TIMEOUT 300)
  endforeach()
endfunction()

# orbe_programs([library...]): each *.cpp of the folder is a program of its own.
function(orbe_programs)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  foreach(source IN LISTS sources)
    get_filename_component(name ${source} NAME_WE)
    add_executable(${name} ${source})
    target_link_libraries(${name} PRIVATE ${ARGN})
  endforeach()
endfunction()
