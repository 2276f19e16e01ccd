// The ways to draw from a box once more: once or ten times, for jade or for keys, or for an advert. A box's card in the shop
// has these buttons, and so has the result of a draw. The model pays; what was drawn is shown in ShopExtractCardsPanel.
#pragma once

#include "game/core/EvtDispatcher.h"
#include "game/shop/ShopBoxModel.h"

#include <array>

class ADButton;
class BaseBuyButton;
class Node;

enum class ShopDrawType { Single, Ten, Advertisement };

class DrawButtons : public Object {
public:
    std::function<bool(ShopDrawType)> IsOffered = [](ShopDrawType) { return true; };         // now
    bool AdvertWaitsForCountdown = false;                // else it is enough that draws are left

    // `draws` has Once, KeyOnce, Ten and KeyTen, `adverts` has AD, ADScale and RefreshBG.
    void Find(Node& draws, Node& adverts);
    void Init(ShopBoxModel& box);                        // may be another one each time
    void Refresh();
    void OnFrame();

private:
    struct Count {
        int Draws;
        ShopDrawType Type;
        Ref<BaseBuyButton> Jade, Key;                    // the key shows as soon as there are enough
    };
    bool IsKeyPurchaseBlocked() const;
    bool MayDraw(ShopDrawType type) const;
    void Draw(const Count& count, bool withKeys);
    void ADBtnCB();
    void Show(ShopDrawType type, const ShopBoxModel::Displays& rewards) const;
    void OnCurrencyChange(const EvtArgs& args);

    Ref<ShopBoxModel> box;
    std::array<Count, 2> counts{{{1, ShopDrawType::Single, {}, {}}, {10, ShopDrawType::Ten, {}, {}}}};
    Ref<Node> adverts;
    Ref<ADButton> advert;
    bool keyPurchaseBlocked = false;                     // as it shows
    double nextRefresh = 0;                              // of the countdown, in real time
};
