# Folders of src as libraries, and programs that link them with all that they need.
# They are object libraries: a view that only a template names must not be dropped by the linker.

find_package(Boost 1.81 REQUIRED)
find_package(CURL REQUIRED)
find_package(ICU REQUIRED COMPONENTS uc i18n)
find_package(OpenSSL REQUIRED)
find_package(Threads REQUIRED)
find_package(ZLIB REQUIRED)
find_package(fmt REQUIRED)
find_package(pugixml REQUIRED)
find_package(SDL2 REQUIRED)
find_package(muparser REQUIRED)
find_package(DBus1 REQUIRED)

# The compiler runs in the build folder, and by names that don't hold it the cache serves every checkout.
function(include_relative target scope folder)
  file(RELATIVE_PATH way ${CMAKE_BINARY_DIR} ${CMAKE_SOURCE_DIR}/${folder})
  target_compile_options(${target} ${scope} -I${way})
endfunction()

# What every target is compiled with.
add_library(common INTERFACE)
include_relative(common INTERFACE src)
target_compile_options(common INTERFACE
  -pthread -Wall -Wextra -Wno-unused-parameter -Wno-deprecated-declarations
  -Wno-missing-designated-field-initializers -Wno-missing-field-initializers -fno-strict-aliasing
  "SHELL:-Xclang -fno-pch-timestamp")
target_link_libraries(common INTERFACE fmt::fmt Threads::Threads)
target_link_options(common INTERFACE -fuse-ld=lld)
if(PAWNMERE_SANITIZE)
  target_compile_options(common INTERFACE -fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  target_link_options(common INTERFACE -fsanitize=address,undefined)
endif()

# The libraries behind src/engine; no other folder includes their headers.
add_library(outside INTERFACE)
target_link_libraries(outside INTERFACE Boost::headers CURL::libcurl ICU::i18n ICU::uc OpenSSL::SSL OpenSSL::Crypto
  pugixml::pugixml SDL2::SDL2 SDL2_image SDL2_ttf SDL2_mixer muparser::muparser ZLIB::ZLIB dbus-1)

# Only what reads the assets knows their folder: an absolute path on every command line would keep checkouts from sharing
# their objects.
function(knows_assets)
  set_source_files_properties(${ARGN} PROPERTIES COMPILE_DEFINITIONS PAWNMERE_ASSETS="${CMAKE_SOURCE_DIR}/assets")
endfunction()
knows_assets(src/engine/Assets.cpp tools/sounds.cpp)

# Makes a precompiled header of all that the given headers hold, a target for use_precompiled().
function(precompile name)
  cmake_parse_arguments(ARG "" "" "HEADERS;LIBRARIES" ${ARGN})
  set(text)
  foreach(header ${ARG_HEADERS})
    set_property(DIRECTORY ${CMAKE_SOURCE_DIR} APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header})
    file(READ ${header} one)
    string(APPEND text "${one}")
  endforeach()
  set(source ${CMAKE_CURRENT_BINARY_DIR}/precompiled/${name}.cpp)
  file(CONFIGURE OUTPUT ${source} CONTENT "${text}" @ONLY)
  add_library(${name} OBJECT ${source})
  set_target_properties(${name} PROPERTIES CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/precompile.sh)
  target_link_libraries(${name} PRIVATE common ${ARG_LIBRARIES})
  target_compile_options(${name} PRIVATE "SHELL:-x c++-header" -fpch-instantiate-templates)
  file(RELATIVE_PATH folder ${CMAKE_BINARY_DIR} ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles)
  set_property(GLOBAL PROPERTY PAWNMERE_PRECOMPILED_${name} ${folder}/${name}.dir/precompiled/${name}.cpp.o)
endfunction()

function(use_precompiled target name)
  get_property(file GLOBAL PROPERTY PAWNMERE_PRECOMPILED_${name})
  target_compile_options(${target} PRIVATE "SHELL:-include-pch ${file}")
  get_target_property(sources ${target} SOURCES)
  set_source_files_properties(${sources} PROPERTIES OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/${file})
  add_dependencies(${target} ${name})
endfunction()

# The standard library and fmt; and with it what nearly every file of the game reads.
set(game_headers ${CMAKE_SOURCE_DIR}/cmake/pch.h ${CMAKE_SOURCE_DIR}/cmake/pch_game.h)
precompile(pch HEADERS ${CMAKE_SOURCE_DIR}/cmake/pch.h)
precompile(game_pch HEADERS ${game_headers})

# Tests spend most of their time in the engine: optimized, it halves that, and it is seldom compiled.
add_library(quick INTERFACE)
target_compile_options(quick INTERFACE $<$<CONFIG:Debug>:-O1>)
precompile(quick_pch HEADERS ${CMAKE_SOURCE_DIR}/cmake/pch.h LIBRARIES quick)

# Many sources are compiled as one, which takes a quarter of the time. So what stands in unnamed namespaces has a name
# of its own in its folder; a build with 1 finds who uses what is his neighbour's. Sources that open a whole enum or
# namespace for themselves, or have definitions, stay alone. CMake's own UNITY_BUILD includes them by absolute paths,
# with which the compiler's cache can't serve other checkouts.
set(PAWNMERE_MERGED_SOURCES 15 CACHE STRING "How many sources of a folder are compiled as one")
function(merge_sources target out)
  set(result)
  set(merged)
  foreach(source ${ARGN})
    file(STRINGS ${source} opened REGEX "^using (enum|namespace) " LIMIT_COUNT 1)
    get_source_file_property(own_definitions ${source} COMPILE_DEFINITIONS)
    if(opened OR own_definitions OR NOT source MATCHES "^${CMAKE_SOURCE_DIR}/src/")
      list(APPEND result ${source})
    else()
      list(APPEND merged ${source})
    endif()
  endforeach()
  set(number 0)
  while(merged)
    list(SUBLIST merged 0 ${PAWNMERE_MERGED_SOURCES} some)
    list(REMOVE_ITEM merged ${some})
    # By names that are the same in each checkout, so that the compiler's cache serves them all
    list(TRANSFORM some REPLACE "^${CMAKE_SOURCE_DIR}/src/(.*)" "#include \"\\1\"\n")
    string(CONCAT text ${some})
    set(source ${CMAKE_CURRENT_BINARY_DIR}/merged/${target}_${number}.cpp)
    file(CONFIGURE OUTPUT ${source} CONTENT "${text}" @ONLY)
    list(APPEND result ${source})
    math(EXPR number "${number} + 1")
  endwhile()
  set(${out} ${result} PARENT_SCOPE)
endfunction()

# All files of src/NAME, or those that are given.
function(folder name)
  cmake_parse_arguments(ARG "" "" "FILES;NEEDS" ${ARGN})
  set(sources ${ARG_FILES})
  if(NOT sources)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  endif()
  if(NOT sources)
    set(sources ${CMAKE_BINARY_DIR}/empty.cpp)
    file(CONFIGURE OUTPUT ${sources} CONTENT "")
  endif()
  merge_sources(${name} sources ${sources})
  add_library(${name} OBJECT ${sources})
  target_link_libraries(${name} PRIVATE common)
  if(name STREQUAL engine)
    target_link_libraries(engine PRIVATE outside quick)
    use_precompiled(engine quick_pch)
  elseif(name STREQUAL foundation)
    use_precompiled(foundation pch)
  else()
    use_precompiled(${name} game_pch)
  endif()
  set_property(GLOBAL APPEND PROPERTY PAWNMERE_FOLDERS ${name})
  set_property(GLOBAL PROPERTY PAWNMERE_NEEDS_${name} ${ARG_NEEDS})
endfunction()

# Works out, for each folder, all folders that it needs through others.
function(finish_folders)
  get_property(folders GLOBAL PROPERTY PAWNMERE_FOLDERS)
  foreach(name ${folders})
    set(all ${name})
    set(open ${name})
    while(open)
      list(POP_FRONT open next)
      get_property(needs GLOBAL PROPERTY PAWNMERE_NEEDS_${next})
      foreach(need ${needs})
        if(NOT need IN_LIST all)
          list(APPEND all ${need})
          list(APPEND open ${need})
        endif()
      endforeach()
    endwhile()
    set_property(GLOBAL PROPERTY PAWNMERE_ALL_${name} ${all})
  endforeach()
endfunction()

# Tests say which precompiled header they use.
function(link_folders program)
  cmake_parse_arguments(ARG "" "PCH" "" ${ARGN})
  if(NOT ARG_PCH)
    set(ARG_PCH game_pch)
  endif()
  set(all)
  foreach(name ${ARG_UNPARSED_ARGUMENTS})
    get_property(needs GLOBAL PROPERTY PAWNMERE_ALL_${name})
    list(APPEND all ${needs})
  endforeach()
  list(REMOVE_DUPLICATES all)
  target_link_libraries(${program} PRIVATE common ${all} outside)
  use_precompiled(${program} ${ARG_PCH})
endfunction()
