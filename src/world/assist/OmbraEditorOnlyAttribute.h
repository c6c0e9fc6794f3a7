#pragma once

namespace OmbraAssist {

// Marks a member that only an authoring tool uses.
class OmbraEditorOnlyAttribute {};

} // namespace OmbraAssist
