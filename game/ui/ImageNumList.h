// A whole number drawn with pictures of digits.
#pragma once

#include "engine/ui/Graphics.h"

class ImageNumList : public Component {
    COMPONENT(ImageNumList, Component, digitTemplate, digitSprites, initialNumber)
public:
    Ref<Node> digitTemplate;                             // the first digit; the others are its copies
    std::vector<SpriteRef> digitSprites;                 // 0 to 9
    int initialNumber = 0;

    void SetNumber(int number);                          // nothing below 0
    void OnCreate() override { if (digitImages.empty()) SetNumber(initialNumber); }

private:
    bool TryInitialize();
    void EnsureDigitCount(size_t count);
    std::vector<Ref<Image>> digitImages;                 // the first one first
};
