#pragma once

// How much of a foe the player could see: what nobody sees is neither drawn nor fully animated.
enum class EnemyVisibilityTier : int { Visible, NearOffscreen, FarOffscreen };
