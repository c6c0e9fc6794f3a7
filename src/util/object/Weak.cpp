#include "util/object/Weak.h"

WeakLink* weakLinkOf(Object& object) {
    if (!object.m_weak) object.m_weak = new WeakLink{&object, 0};
    return object.m_weak;
}

namespace {
thread_local CloneScope* innermostClone = nullptr;
}

CloneScope::CloneScope() : m_outer(innermostClone) { innermostClone = this; }
CloneScope::~CloneScope() { innermostClone = m_outer; }

Object* CloneScope::copyOf(Object* original) {
    if (!innermostClone || !original) return original;
    const auto found = innermostClone->m_copies.find(original);
    return found == innermostClone->m_copies.end() ? original : found->second;
}
