/*
 * Clears the price and takes the sibling index that SaveKey appends.
 */
#include "game/world/village/Unlcok_TelFactory.h"

#include "engine/object/Node.h"

COMPONENT_TYPE(Unlcok_TelFactory)

void Unlcok_TelFactory::OnCreate() {
    Unlock::OnCreate();
    ConsumeNum = 0;
    index = GetNode().SiblingIndex();
}
