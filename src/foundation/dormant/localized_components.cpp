#include "foundation/dormant/localized_components.h"

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "foundation/localisation/localization_manager.h"

void LocalizedComponent::OnActivated() {
    LocalizationManager::OnLocaleChanged->Add(this, &LocalizedComponent::Localize);
    Localize();
}

void LocalizedComponent::OnDeactivated() { LocalizationManager::OnLocaleChanged->RemoveOwner(this); }

void LocalizedComponent::SetKey(const std::string& newKey) {
    if (std::exchange(key, newKey) != newKey) Localize();
}

void LocalizedText::OnActivated() {
    if (!textLabel) textLabel = Object().Get<Label>();
    if (textLabel && key.empty()) key = textLabel->Text();
    LocalizedComponent::OnActivated();
}

void LocalizedText::Localize() {
    if (textLabel) textLabel->SetText(LocalizationManager::GetLocalizedString(key));
}

void LocalizedImage::OnActivated() {
    if (!Image) Image = Object().Get<engine::Image>();
    LocalizedComponent::OnActivated();
}

void LocalizedImage::Localize() {
    if (!Image) return;
    if (const Sprite sprite = LocalizationManager::GetLocalizedAsset(key)) Image->sprite = sprite;
}
