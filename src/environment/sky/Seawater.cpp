/*
 * Registers the node's mesh renderer with the game's Sea when it becomes visible, and takes it out
 * when it becomes invisible.
 */
#include "environment/sky/Seawater.h"

#include "engine/SceneNode.h"
#include "engine/rendering/MeshRenderer.h"
#include "environment/sky/Sea.h"

using namespace OmbraEngine;

constinit TypeInfo Seawater::Type{describe<Seawater, ScriptBehaviour>("Seawater")};

void Seawater::OnBecameVisible() { Sea::current().add(sceneNode()->GetComponent<MeshRenderer>()); }
void Seawater::OnBecameInvisible() { Sea::current().remove(sceneNode()->GetComponent<MeshRenderer>()); }
