# The Java native interface, as the target orbe_jni, and the programs of the JDK.
#
# Android's toolchain brings jni.h along. On the host it lies in the JDK that javac belongs to; a headless one
# will do, since nothing is linked.

add_library(orbe_jni INTERFACE)
if(NOT ANDROID)
  find_program(ORBE_JAVAC javac HINTS ENV JAVA_HOME PATH_SUFFIXES bin REQUIRED)
  get_filename_component(ORBE_JAVA_BIN ${ORBE_JAVAC} REALPATH)
  get_filename_component(ORBE_JAVA_BIN ${ORBE_JAVA_BIN} DIRECTORY)
  target_include_directories(orbe_jni SYSTEM INTERFACE ${ORBE_JAVA_BIN}/../include ${ORBE_JAVA_BIN}/../include/linux)
endif()
