# Who may include whom. The engine knows nothing of the game, and what a player owns knows nothing of how it is shown.
function(forbid what pattern)
  foreach(file ${ARGN})
    file(STRINGS ${file} found REGEX "^#include \"${pattern}")
    if(found)
      message(FATAL_ERROR "${file}: ${what}: ${found}")
    endif()
  endforeach()
endfunction()

file(GLOB_RECURSE engine ${ROOT}/engine/*.h ${ROOT}/engine/*.cpp)
forbid("the engine may not include from the game" "game/" ${engine})

file(GLOB_RECURSE models ${ROOT}/game/*Model.h ${ROOT}/game/*Model.cpp ${ROOT}/game/*Info.h ${ROOT}/game/*Info.cpp ${ROOT}/game/core/save/*)
forbid("models and records may not include screens" "game/(ui|screens)/" ${models})
