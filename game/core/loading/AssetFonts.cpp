// The fonts of AssetPackageManager: letters that the baked fonts lack are drawn from the whole ones when a text needs them.
#include "engine/base/Log.h"
#include "engine/time/Time.h"
#include "engine/ui/Font.h"
#include "engine/ui/Graphics.h"
#include "game/core/loading/AssetPackageManager.h"
#include "game/core/loading/LogText.h"

// Fonts are prepared in turn. One that is ready is skipped, so a repeated start resumes at the one
// that failed; a failure ends the routine without trying the next.
Routine AssetPackageManager::PrepareStartupFonts() {
    for (StartupFont& font : fonts) {
        if (font.fallback) continue;
        co_await InitializeFontSource(font);
        if (!font.fallback) co_return;
    }
}

void AssetPackageManager::ReportFontProgress(StartupFont& font, float progress) {
    font.progress = Clamp01(progress);
    // Each font is worth half: with one at 0.9 and the other at 0 the total is 0.45.
    fontProgress = (fonts[0].progress + fonts[1].progress) / 2;
}

// Failures are logged, not raised. The caller recognises them by the fallback that is still empty.
Routine AssetPackageManager::InitializeFontSource(StartupFont& font) {
    const std::string name = font.name, address = std::string("；地址=") + font.address;
    if (!isPackageReady) {
        Log::Error("[资源][字体][失败] 资源包尚未就绪，停止准备字体：" + name + address);
        co_return;
    }
    const std::shared_ptr<FontAsset> local = FontAsset::Find(font.asset);
    // The baked font must be static and carry no source of its own, since the missing letters are
    // to come from the fallback added below.
    if (!local || local->mode != FontAsset::Mode::Static || local->source) {
        Log::Error("[资源][字体][失败] " + name + " 配置错误：必须绑定无运行时源字库的静态字体" + address);
        co_return;
    }
    const double began = Time::RealNow();
    Log::Info("[资源][字体][开始] 开始加载源字库：" + name + address + "；类型=Font；来源=" + source);
    font.source = package->Load(font.address, AssetType::Font);
    // Loading fills only nine tenths; the last tenth comes when the fallback is in place.
    for (; !font.source.IsDone(); co_await NextFrame()) ReportFontProgress(font, 0.9f * font.source.Progress());
    // Success alone isn't enough: the result must also hold an asset, and of the right type.
    const bool hasArrived = font.source.HasSucceeded() && !font.source.Assets().empty();
    const auto letters = hasArrived ? font.source.Assets()[0].Get<std::shared_ptr<SourceFont>>() : nullptr;
    if (!letters) {
        Log::Error("[资源][字体][失败] 源字库加载失败，启动已停止：" + name + address + "；状态=" + (font.source.HasSucceeded() ? "Succeeded" : "Failed") +
            "；对象为空=True；耗时=" + SecondsText(Time::RealNow() - began, 2) + "；原因=" + font.source.Error());
        font.source.Release();
        co_return;
    }
    // Takes size, padding and render mode from the baked font, so that added letters match the
    // others.
    const auto fallback = FontAsset::CreateDynamic(letters, local->pointSize, local->padding, local->renderMode, 2048, 2048, true);
    if (!fallback) {
        Log::Error("[资源][字体][失败] " + name + " 动态备用字体创建失败，启动已停止" + address);
        font.source.Release();
        co_return;
    }
    fallback->name = name + " 运行时补字";
    local->fallbacks.push_back(fallback);
    // Set last, as the sign of readiness that PrepareStartupFonts, BindBoldFont and BoldSourceFont
    // go by.
    font.fallback = fallback;
    ReportFontProgress(font, 1);
    Log::Info(fmt::format("[资源][字体][完成] 名称={0}；动态备用字体={1}；注册目标={2}；耗时={3}",
        name, fallback->name, local->name, SecondsText(Time::RealNow() - began, 2)));
}

void AssetPackageManager::BindBoldFont(Label& label) const {
    if (!fonts[1].fallback) throw InvalidOperation("黑体尚未准备完成。");
    label.font = FontAsset::Find(fonts[1].asset);
}

// Reads from the source handle, which therefore stays held after the fallback has been made.
std::shared_ptr<SourceFont> AssetPackageManager::BoldSourceFont() const {
    if (!fonts[1].fallback) throw InvalidOperation("黑体源字库尚未准备完成。");
    return fonts[1].source.Assets().at(0).Get<std::shared_ptr<SourceFont>>();
}

void AssetPackageManager::ReleaseFonts() {
    for (StartupFont& font : fonts) {
        // A fallback exists only if the baked font was found, so the search is expected to succeed
        // again. The fallback is detached before its source is released.
        if (font.fallback) {
            const std::shared_ptr<FontAsset> local = FontAsset::Find(font.asset);
            std::erase(local->fallbacks, font.fallback);
            local->ReadDefinition();
        }
        font.fallback = nullptr;
        font.source.Release();
    }
}
