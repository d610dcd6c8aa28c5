/*
 * Builds the card object, binds it to its data and runs its movement, look and glow from frame to
 * frame. BuildCard puts the components together; Initialize then binds the data, hooks up touch
 * and asks for the 2D twin. PositionCard hands in functions that compute the targets, and OnFrame
 * calls them anew each frame and eases the body and its collider towards the answers, as long as
 * isTransitioning is false. Materials go to the static and the animated model alike, so that the
 * card keeps its look when one replaces the other.
 */
#include "table/cards/card.h"

#include "engine/motion/idle.h"
#include "engine/ui/image.h"
#include "table/atlas_setter.h"
#include "table/cards/touch_input_object.h"
#include "table/game_hearts_manager.h"
#include "table/so_controller.h"
#include "table/view2d/card_2d.h"
#include "table/view2d/card_animation.h"

namespace {

constexpr float kMinGlowScale = 1, kGlowShrinkSpeed = 1;
constexpr float kInPositionDistance = 0.001f;

const GlobalGameValue& Switches() { return SOController::inst().globalGameValue; }
const CardMaterials& Materials() { return SOController::inst().styleCards.cardMaterials; }

// The choice goes by address, so the suit has to be one of the objects inside Materials(). An
// equal copy of redMaterial would fall through to bronze.
const Material& DarkenedVariant(const Material& suit) {
    const CardMaterials& all = Materials();
    if (&suit == &all.redMaterial) return all.redDarkenedMaterial;
    if (&suit == &all.blackMaterial) return all.blackDarkenedMaterial;
    return &suit == &all.goldMaterial ? all.goldDarkenedMaterial : all.bronzeDarkenedMaterial;
}

}  // namespace

// The collider is added before the touch object, which takes it. Glow and overlay start switched
// off, until EnableGlow and SetDarkened switch them on.
void BuildCard(SceneObject& root) {
    auto& card = root.Add<Card>();
    card.cardAnimation = root.Add<CardAnimation>();
    card.boxCollider = root.Add<BoxCollider>();
    card.boxCollider->size = {Card::Width(), 0.01f, Card::Height()};
    card.inputObject = root.Add<TouchInputObject>(card.boxCollider);
    card.inputObject->EnableTouch(true);
    card.meshRendererAtlasSetter = root.AddChild("StaticModel").Add<MeshRendererAtlasSetter>();
    card.skinnedMeshRendererAtlasSetter = root.AddChild("AnimatedModel").Add<SkinnedMeshRendererAtlasSetter>();
    card.glowSprite = root.AddChild("Glow").Add<GlowSprite>();
    card.glowSprite->Object().SetActive(false);
    card.darkenedCard = root.AddChild("Darkened");
    card.darkenedCard->SetActive(false);
}

const Template unseenCardTemplate("Game/Card3DFake", BuildCard);
// Animate gets the two models by name, so BuildCard has to add them first.
const Template cardTemplate("Game/Card", [](SceneObject& root) {
    BuildCard(root);
    root.Get<CardAnimation>()->Animate(*root.FindChild("StaticModel"), *root.FindChild("AnimatedModel"));
});

void Card::Initialize(const ::CardData& data) {
    cardData = &data;
    inputObject->onUp.Add(this, &Card::OnUp);
    inputObject->onDown.Add(this, &Card::OnDown);
    inputObject->onStay.Add(this, &Card::OnStay);
    cardAnimation->Initialize(this);
    meshRendererAtlasSetter->Initialize(data);
    skinnedMeshRendererAtlasSetter->Initialize(data);
    SetToStatic();
    if (Switches().show3dCards) {
        SetColourSuit();
        // Kept here, before FollowTargets begins to change the collider's size.
        defaultColliderSize = boxCollider->size;
    }
    Initialize2D();
}

// May be called again: with a twin already there, or without a GameHeartsManager, it does nothing.
// Setup is given *cardData, so the data has to be set first.
void Card::Initialize2D() {
    const Ref<GameHeartsManager> sceneRoot = GameHeartsManager::Instance();
    if (card2D || !sceneRoot) return;
    card2D = sceneRoot->GetCard2D();
    if (card2D) card2D->Setup(*cardData, *this);
}

void Card::OnFrame() {
    if (!isTransitioning && Switches().show3dCards) FollowTargets();
    UpdateGlow();
}

void Card::FollowTargets() {
    const auto follow = [this](Vec3 current, const auto& getTarget, Vec3& velocity) {
        // An empty callback gives a zero way, so the goal is the current value. The limit is 15 *
        // 0.1 = 1.5: a target 6 away is treated as one 1.5 away in the same direction.
        Vec3 way = getTarget ? getTarget(*this) - current : Vec3();
        // A spring that is never stretched further than this keeps to the top speed.
        if (const float longest = maxSpeed * smoothTime; way.Length() > longest) way = way.Normalized() * longest;
        return SmoothDamp(current, current + way, velocity, smoothTime, Clock::DeltaTime() * moveMultiplier);
    };
    Object().SetLocalPosition(follow(Object().LocalPosition(), currentCardTargetPosition, positionVelocity));
    // The rotation isn't eased; it takes its target value at once.
    if (currentCardTargetRotation) Object().SetLocalRotation(currentCardTargetRotation(*this));
    boxCollider->center = follow(boxCollider->center, currentCardTargetColliderCenter, colliderCenterVelocity);
    boxCollider->size = follow(boxCollider->size, currentCardTargetColliderSize, colliderSizeVelocity);
}

void Card::UpdateGlow() {
    SceneObject& halo = glowSprite->Object();
    if (!halo.ActiveSelf()) return;
    if (isGlowing) {
        // Brings the sine from -1..1 to 0..1, so the scale swings between 1 + MinSize and 1 +
        // MaxSize. A PulseSpeed of 2 gives one full swing per unit of Idle::Time().
        const float pulse = (1 + std::sin(kPi * glowStyle.PulseSpeed * Idle::Time())) / 2;
        halo.SetScale(kMinGlowScale + Lerp(glowStyle.MinSize, glowStyle.MaxSize, pulse));
    } else {
        // After DisableGlow the halo shrinks at a steady rate and goes out at scale 1: from 1.3
        // that takes 0.3 of clock time.
        halo.SetScale(halo.LocalScale().x - kGlowShrinkSpeed * Clock::DeltaTime());
        if (halo.LocalScale().x <= kMinGlowScale) halo.SetActive(false);
    }
    if (!card2D) return;
    SceneObject& seen = *card2D->Object().FindChild("Body")->FindChild("Halo");
    // Copied after the halo's own update, so the twin's halo goes out in the same frame. Later
    // frames return at the top and wouldn't reach it.
    seen.SetActive(halo.ActiveSelf());
    seen.SetScale(halo.LocalScale().x);
    seen.Get<Image>()->color = glowSprite->color;
}

void Card::EnableGlow(const GlowStyle& style) {
    glowStyle = style;
    isGlowing = true;
    glowSprite->color = style.Color;
    glowSprite->Object().SetActive(true);
}

bool Card::IsRed() const { return StyleCards::ConvertSiutToColor(Suit().Name()) == ColorType::red; }

void Card::ShowAnimatedModel(bool animated) {
    meshRendererAtlasSetter->Object().SetActive(!animated);
    skinnedMeshRendererAtlasSetter->Object().SetActive(animated);
}

void Card::ApplyMaterials(const Material& base, const Material& suit) {
    meshRendererAtlasSetter->SetColourMaterial(base, suit);
    skinnedMeshRendererAtlasSetter->SetColourMaterial(base, suit);
}

void Card::SetColourSuit() {
    const CardMaterials& all = Materials();
    // Either of the two means that the suit colours are already on, because the card keeps its
    // suit.
    if (currentMaterial == &all.redMaterial || currentMaterial == &all.blackMaterial) return;
    currentMaterial = IsRed() ? &all.redMaterial : &all.blackMaterial;
    ApplyMaterials(all.normalMaterial, *currentMaterial);
    meshRendererAtlasSetter->SetUVOffsetNormal();
    skinnedMeshRendererAtlasSetter->SetUVOffsetNormal();
}

void Card::SetColourGold() {
    const CardMaterials& all = Materials();
    if (currentMaterial == &all.goldMaterial || currentMaterial == &all.bronzeMaterial) return;
    currentMaterial = IsRed() ? &all.goldMaterial : &all.bronzeMaterial;
    ApplyMaterials(all.normalMaterial, *currentMaterial);
    meshRendererAtlasSetter->SetUVOffsetGold();
    skinnedMeshRendererAtlasSetter->SetUVOffsetGold();
}

// With useKXCardStyle the overlay and a recolouring of the static model do the darkening;
// otherwise the materials are swapped. currentMaterial keeps the undarkened suit material, which
// is how the way back is found.
void Card::SetDarkened(bool darkened) {
    if (card2D) card2D->SetDarkened(darkened);
    const bool byOverlay = Switches().useKXCardStyle;
    darkenedCard->SetActive(byOverlay && darkened);
    if (byOverlay) {
        meshRendererAtlasSetter->SetColorForMaterial(darkened);
    } else if (currentMaterial && darkened) {
        ApplyMaterials(Materials().normalDarkenedMaterial, DarkenedVariant(*currentMaterial));
    } else if (currentMaterial) {
        ApplyMaterials(Materials().normalMaterial, *currentMaterial);
    }
}

void Card::ClearTouchEvents() {
    onTouchObjectUp.Clear();
    onTouchObjectDown.Clear();
    onTouchObjectStay.Clear();
}

void Card::PositionCard(GetCardTargetPosition position, GetCardTargetRotation rotation,
                        GetCardTargetColliderCenter colliderCenter, GetCardTargetColliderSize colliderSize) {
    currentCardTargetPosition = std::move(position);
    currentCardTargetRotation = std::move(rotation);
    currentCardTargetColliderCenter = std::move(colliderCenter);
    currentCardTargetColliderSize = std::move(colliderSize);
}

// Looks at the position alone, not at rotation or collider. Easing closes in on the target
// gradually, hence the small tolerance; a card without a target counts as arrived.
bool Card::IsCardInPosition() const {
    return !currentCardTargetPosition ||
           (currentCardTargetPosition(*this) - Object().LocalPosition()).Length() <= kInPositionDistance;
}

std::vector<std::string> CardIDs(const CardList& cards) {
    std::vector<std::string> ids;
    std::ranges::transform(cards, std::back_inserter(ids), &Card::CardID);
    return ids;
}
