// The red points: what can be done somewhere. Models write on the leaves, every node shows the sum of what lies below it.
//
//     RedPointTree::Inst().SetRedPointCnt(RedPointNames::Study, CanStudy());
//     RedPointTree::Inst().AddCallBack(RedPointNames::Study, Bind<&RedPoint::OnStateChange>(this));   // then read GetRedPointCnt once
//
// Nothing is saved: the models write again after each load. A path comes into being with its first use.
#pragma once

#include "engine/object/Callback.h"

#include <functional>
#include <string_view>

struct RedPointNode;

class RedPointTree : public Object {
public:
    static RedPointTree& Inst();

    void SetRedPointCnt(std::string_view path, int count);
    void SetRedPointCnt(std::string_view path, bool isOn) { SetRedPointCnt(path, isOn ? 1 : 0); }
    void ChangeRedPointCnt(std::string_view path, int delta);
    int GetRedPointCnt(std::string_view path) const;

    // Told the new sum at each change; the same one listens only once.
    void AddCallBack(std::string_view path, const Callback<int>& callback);
    void RemoveCallBack(std::string_view path, const Callback<int>& callback);

    // While closed, a branch shows 0 and passes nothing on. What was written on it waits.
    void SetOpenCondition(std::string_view path, std::function<bool()> isOpen);
    void RefreshOpenConditions();
    void DeleteNode(std::string_view path);

private:
    RedPointTree();
    ~RedPointTree() override;
    RedPointNode* Find(std::string_view path) const;
    RedPointNode* Make(std::string_view path);
    std::shared_ptr<RedPointNode> root;                  // above the first part of every path
};
