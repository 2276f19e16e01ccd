#include "tools/bake/CheckTemplates.h"

#include "engine/base/Errors.h"
#include "engine/object/Template.h"
#include "engine/resources/Files.h"

void CheckTemplates(const std::filesystem::path&, const std::filesystem::path& out) {
    Files::SetRoot(out);
    std::string wrong;
    for (const char* folder : {"templates", "scenes"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(out / folder)) {
            if (file.path().extension() != ".tree") continue;
            try { Template::Load(std::filesystem::relative(file.path(), out / "templates").replace_extension().generic_string()); }
            catch (const std::exception& error) { wrong += std::string(error.what()) + "\n"; }
        }
    if (!wrong.empty()) throw FormatError(wrong.substr(0, wrong.size() - 1));
}
