# The Java native interface, as the target orbe_jni, and the Java side of the tests and the demo.
#
# Android's toolchain brings jni.h along. On the host it lies in the JDK that javac belongs to; a headless one
# will do, since nothing is linked. Without one there is no orbe_jni, and only the engines are built.

if(ANDROID)
  add_library(orbe_jni INTERFACE)
  return()
endif()

find_program(ORBE_JAVAC javac HINTS ENV JAVA_HOME PATH_SUFFIXES bin)
if(NOT ORBE_JAVAC)
  message(STATUS "No JDK is there: the library that Java loads is left out")
  return()
endif()
get_filename_component(java_bin ${ORBE_JAVAC} REALPATH)
get_filename_component(java_bin ${java_bin} DIRECTORY)
set(ORBE_JAVA ${java_bin}/java)
add_library(orbe_jni INTERFACE)
target_include_directories(orbe_jni SYSTEM INTERFACE ${java_bin}/../include ${java_bin}/../include/linux)

# orbe_java_classes(): all Java sources of the tests, the demo and bench/, compiled together into java_classes of the
# build folder.
function(orbe_java_classes)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/*.java ${PROJECT_SOURCE_DIR}/demo/*.java
                                              ${PROJECT_SOURCE_DIR}/bench/*.java)
  set(classes ${PROJECT_BINARY_DIR}/java_classes)
  add_custom_command(
    OUTPUT ${classes}.stamp
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${classes}
    COMMAND ${ORBE_JAVAC} -encoding UTF-8 -d ${classes} ${sources}
    COMMAND ${CMAKE_COMMAND} -E touch ${classes}.stamp
    DEPENDS ${sources}
    VERBATIM)
  add_custom_target(orbe_java_classes ALL DEPENDS ${classes}.stamp)
endfunction()

# orbe_java_tests(library): each *Test.java of the folder is a test that loads this library into a Java process.
function(orbe_java_tests library)
  set(checkers "")
  if(ORBE_SANITIZE)
    # Java knows nothing of the checkers, so their library must be there before it. Java has its own use for faults,
    # and it prints the name of a library that it has just unloaded.
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libasan.so OUTPUT_VARIABLE libasan
                    OUTPUT_STRIP_TRAILING_WHITESPACE)
    set(checkers LD_PRELOAD=${libasan} ASAN_OPTIONS=detect_leaks=0:handle_segv=0:check_printf=0:allocator_may_return_null=1)
  endif()
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*Test.java)
  foreach(source IN LISTS sources)
    get_filename_component(name ${source} NAME_WE)
    add_test(NAME ${name}
             COMMAND ${PROJECT_SOURCE_DIR}/tests/host/run.sh ${PROJECT_BINARY_DIR}/java_tests/${name}
                     ${CMAKE_COMMAND} -E env ${checkers}
                     ${ORBE_JAVA} -Xcheck:jni -XX:+UseSerialGC -XX:TieredStopAtLevel=1 -XX:-CreateCoredumpOnCrash
                     -XX:+ErrorFileToStdout -cp ${PROJECT_BINARY_DIR}/java_classes -Dfile.encoding=UTF-8
                     -Dorbe.library=$<TARGET_FILE:${library}> -Dorbe.tools=${PROJECT_BINARY_DIR}/tools
                     -Dorbe.source=${PROJECT_SOURCE_DIR} ${name})
    set_tests_properties(${name} PROPERTIES TIMEOUT 300 FAIL_REGULAR_EXPRESSION "in native method")
  endforeach()
endfunction()
