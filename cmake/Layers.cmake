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

# The rooms of the game from the ground up: each knows those before it.
set(rooms core growth goals shop online combat ui actors enemies tower world screens)

# Everybody may ask these, and they know everybody: they build the game, lead it or show it.
set(hubs core/DataContral core/models/ core/save/ core/loading/ core/GameSupport online/SDKManager goals/Tutorial
    goals/EventPermeate ui/UIRoot actors/MainPlayer world/FreeControl screens/hud/MainPanel)

# Who else looks up, and at what.
set(known
    "world/village/.* screens/"                          # a house opens its screen
    "tower/TowerBattleController.* screens/tower/"       # so does a battle
    "ui/BaseItemUI.* screens/.*Info"                     # a cell shows what it holds
    "growth/CombatPowerCalculator.* (actors|combat)/"    # counts the hits of the animations
    "growth/WeaponForgeModel.* goals/FeatureUnlockModel"
    "goals/EnemyCollectionModel.* enemies/"              # checks the templates of foes
    "combat/CombatDamageResolver.* actors/BasePlayer"    # the hero's blows count otherwise
    "actors/PlayerAutoAttackController.* enemies/"       # he looks for foes
    "actors/BasePlayerCarry.* world/pickups/"
    "enemies/BaseEnemy.* world/pickups/")                # drops money

list(JOIN hubs "|" hubs)
list(JOIN known "|" known)
set(above ${rooms})
foreach(room ${rooms})
  list(POP_FRONT above)
  list(JOIN above "|" higher)
  file(GLOB_RECURSE files RELATIVE ${ROOT}/game ${ROOT}/game/${room}/*.h ${ROOT}/game/${room}/*.cpp)
  list(FILTER files EXCLUDE REGEX "^(${hubs})")
  foreach(file ${files})
    file(STRINGS ${ROOT}/game/${file} found REGEX "^#include \"game/(${higher})/")
    foreach(line ${found})
      string(REGEX REPLACE ".*\"game/(.*)\".*" "\\1" header ${line})
      if(NOT header MATCHES "^(${hubs})" AND NOT "${file} ${header}" MATCHES "^(${known})")
        string(REGEX MATCH "^[a-z]+" its ${header})
        message(FATAL_ERROR "game/${file} may not know game/${header}: ${room} stands below ${its}")
      endif()
    endforeach()
  endforeach()
endforeach()
