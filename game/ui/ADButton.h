// Watch an advert: lit while one is ready and the owner allows it.
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Component.h"

#include <string>

class ADButton : public Component {
    COMPONENT(ADButton, Component)
public:
    void SetBusinessInteractable(bool interactable);     // the owner's gate
    void ChackBtnState();
    // `completed` hears whether it was watched to its end, and nothing at all when none could be shown.
    void ShowRewardAD(const std::string& evtName, Callback<bool> completed);
    bool IsReady() const;
    static bool IsAnswerDue();                           // one shows, or its answer is still on its way

    void OnStart() override;
    void OnEnable() override { ChackBtnState(); }

private:
    bool BusinessInteractable = true;
};
