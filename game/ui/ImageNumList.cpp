/*
 * Draws a number with one image per digit. The first SetNumber checks the template and the ten
 * pictures; after that, images are cloned as longer numbers need them and hidden when shorter ones
 * don't.
 */
#include "game/ui/ImageNumList.h"

#include "engine/object/Template.h"
#include "game/core/EngineExtension.h"

COMPONENT_TYPE(ImageNumList)

bool ImageNumList::TryInitialize() {
    if (!digitImages.empty()) return true;
    Image* const first = digitTemplate ? digitTemplate->Get<Image>() : nullptr;
    if (!first) {
        Log::Error("ImageNumList 缺少数字图片模板。");
        return false;
    }
    if (digitSprites.size() != 10) {
        Log::Error("ImageNumList 的数字图片必须按 0-9 配置为 10 张。");
        return false;
    }
    for (size_t i = 0; i < digitSprites.size(); i++)
        if (!digitSprites[i]) {
            Log::Error(fmt::format("ImageNumList 缺少数字 {0} 对应的图片。", i));
            return false;
        }
    // Added only after all checks have passed. A filled list means ready, so a failed setup is
    // tried again with the next number.
    digitImages.push_back(first);
    return true;
}

void ImageNumList::EnsureDigitCount(size_t count) {
    while (digitImages.size() < count) {
        Node& digit = Instantiate(*digitTemplate, &GetNode());
        digit.name = fmt::format("Num_{0}", digitImages.size());
        digitImages.push_back(digit.Get<Image>());
    }
}

void ImageNumList::SetNumber(int number) {
    if (!TryInitialize()) return;
    const std::string digits = std::to_string(std::max(number, 0));
    EnsureDigitCount(digits.size());
    // Goes through all images, not just the digits: when 42 follows 305, the third image is
    // hidden. A negative number shows as a single 0.
    for (size_t i = 0; i < digitImages.size(); i++) {
        EngineExtension::SetActiveBetter(&digitImages[i]->GetNode(), i < digits.size());
        if (i < digits.size()) digitImages[i]->SetPicture(digitSprites[size_t(digits[i] - '0')]);
    }
}
