/*
 * Adds the command buffer rows to a class table in place. Each row goes from the script's object
 * through buffersOf to its CommandBuffers and then to the member that does the work.
 */
#pragma once

#include "bindings/Via.h"
#include "engine/rendering/CommandBuffer.h"
#include "host/lua/Class.h"

namespace Bindings {

// Returns a reference, so the rows change the owner's own buffers; T needs a member named
// commandBuffers.
template <class T> OmbraEngine::CommandBuffers& buffersOf(T& owner) { return owner.commandBuffers; }

// The lines that cameras and lights have in common.
template <class T> void addCommandBuffers(LuaInterface::EngineClass<T>& table) {
    using OmbraEngine::CommandBuffers;
    table.template method<via<&buffersOf<T>, &CommandBuffers::add>>("AddCommandBuffer")
        .template method<via<&buffersOf<T>, &CommandBuffers::remove>>("RemoveCommandBuffer")
        .template method<via<&buffersOf<T>, &CommandBuffers::removeAt>>("RemoveCommandBuffers")
        .template method<via<&buffersOf<T>, &CommandBuffers::clear>>("RemoveAllCommandBuffers")
        .template method<via<&buffersOf<T>, &CommandBuffers::at>>("GetCommandBuffers")
        .template property<via<&buffersOf<T>, &CommandBuffers::count>>("commandBufferCount");
}

} // namespace Bindings
