/*
 * Sets ConsumeNum to 0 and takes index from the node's place among its siblings, once the base has
 * been created.
 */
#include "game/world/Unlcok_TelFactory.h"

#include "engine/object/Node.h"

void Unlcok_TelFactory::OnCreate() {
    Unlock::OnCreate();
    ConsumeNum = 0;
    index = GetNode().SiblingIndex();
}
