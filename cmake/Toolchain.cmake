# Compiler settings, and the small functions that the other CMake files share.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR})
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")
set(CMAKE_CXX_FLAGS_DEV "-g1 -D_GLIBCXX_ASSERTIONS")

# Every player of a match must compute the same numbers: no fused multiply-add, and integers wrap.
add_compile_options(-ffp-contract=off -fwrapv -fno-math-errno)
add_compile_options(-Wall -Wextra -Wsuggest-override -Wno-missing-field-initializers -Wno-sign-compare)
# Reflection takes the offsets of fields and stores methods under one pointer type.
add_compile_options(-Wno-invalid-offsetof -Wno-cast-function-type)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  # These give false alarms inside the standard library with g++ 12.
  add_compile_options(-Wno-restrict -Wno-maybe-uninitialized -Wno-array-bounds -Wno-stringop-overflow)
  # Some libraries ask for this, and a precompiled header serves only those that agree with it.
  add_compile_options(-pthread)
else()
  # The standard library's stable sort uses a function that it has itself deprecated.
  add_compile_options(-Wno-deprecated-declarations)
endif()
add_compile_definitions(GLM_FORCE_CTOR_INIT GLM_FORCE_LEFT_HANDED)

if(GALLEONIX_WERROR)
  add_compile_options(-Werror)
endif()
if(GALLEONIX_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=vptr -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()
if(GALLEONIX_FUZZ)
  add_compile_options(-O1 -fsanitize=fuzzer-no-link -fsanitize-coverage-ignorelist=${CMAKE_CURRENT_LIST_DIR}/unguided.txt)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # Without this leeway ccache gives up on every file that uses a precompiled header.
  # Paths within the project count as relative, so that clones and worktrees share what they compile. The inode cache
  # spares it from reading the whole precompiled header again for each file, which took longer than most compilations.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_INODECACHE=1
      CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  # Debuggers would open the sources of whichever clone has compiled a file, so they are told its name within the project.
  add_compile_options($<$<CONFIG:Dev>:-ffile-prefix-map=${PROJECT_SOURCE_DIR}/=>)
  if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
  endif()
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()
add_link_options(-Wl,--as-needed)

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

# Every source file in and below the given folders.
function(galleonix_sources result)
  list(TRANSFORM ARGN APPEND /*.cpp)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS ${ARGN})
  set(${result} ${found} PARENT_SCOPE)
endfunction()

# Links system libraries by their pkg-config names. Their headers stay private to the target.
function(galleonix_use target)
  foreach(library ${ARGN})
    pkg_check_modules(pc_${library} REQUIRED QUIET IMPORTED_TARGET GLOBAL ${library})
    target_link_libraries(${target} PRIVATE PkgConfig::pc_${library})
  endforeach()
endfunction()

# For code that is too slow to use unoptimised, even while developing.
function(galleonix_always_optimise target)
  target_compile_options(${target} PRIVATE $<$<CONFIG:Dev>:-O1>)
endfunction()
