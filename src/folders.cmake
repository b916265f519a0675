# Every folder of src is one library. These two stand alone, and so do their tests.
folder(engine)
folder(foundation NEEDS engine)

# The others know each other: controllers ask each other, and steps and views all of them.
file(GLOB others RELATIVE ${CMAKE_CURRENT_LIST_DIR} CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/*)
list(REMOVE_ITEM others engine foundation app folders.cmake)
if(NOT CMAKE_BUILD_TYPE STREQUAL Debug)
  list(REMOVE_ITEM others trials)  # players get none of what developers try
endif()
foreach(name ${others})
  folder(${name} NEEDS engine foundation ${others})
endforeach()
