/*
 * The states that a step of KZUtility::TryMove starts and ends in.
 */
#pragma once

enum class KZObjectMoveStyle { OnGround, InSky, InWater, Jump };
