#include "ui/house/card_picture.h"

#include "engine/text/text_painter.h"
#include "game/rules/card_data.h"

namespace house {
namespace {

// Measures are those of the art, which is 500 x 700.
constexpr float kArtHeight = 700;
constexpr Vec2 kShadowMargin{40, 40}, kShadowOffset{-16, -32};
constexpr Vec2 kRankCentre{82, -94}, kSuitCentre{82, -257}, kSuitSize{90, 90};  // from the top left corner

constexpr const char* kSuitNames[kSuitCount] = {"clubs", "diamonds", "hearts", "spades"};
constexpr const char* kPictureNames[] = {"number", "jack", "queen", "king", "ace"};
constexpr int kTen = 8;

std::string PictureName(int suit, int picture) {
    return Format("card_{0}_{1}", kSuitNames[suit], kPictureNames[picture]);
}
std::string SuitName(int suit) { return Format("suit_{0}", kSuitNames[suit]); }

Shading IndexColors(const SuitData& suit) {
    const bool red = suit.ID() == "D" || suit.ID() == "H";
    return red ? Shading::Across(Color::Hex(0xF0405A), color::RedDeep)
               : Shading::Across(Color::Hex(0x2C5F6E), Color::Hex(0x0B2430));
}

// Wide ranks are squeezed into the index column.
float Squeeze(const RankData& rank) {
    const std::string& id = rank.ID();
    return id == "10" ? 0.65f : id == "Q" ? 0.94f : id == "A" || id == "K" ? 0.9f : 1;
}

}  // namespace

struct CardPicture::Parts {
    Sprite shadow = "card_shadow", mask = "card_mask", paper = "card_face";

    const CardData* card = nullptr;  // that the rest was made for
    Sprite picture, suit;
    TextLayout rank;
    TextPainter rankPainter;

    void MakeFor(const CardData& shown) {
        card = &shown;
        const int number = shown.Rank().Number();
        picture = PictureName(shown.Suit().Number(), std::max(0, number - kTen));
        suit = SuitName(shown.Suit().Number());
        rank.Shape(shown.Rank().ID(), type::Number(number == kTen ? 184 : 200).format);
        rank.Arrange({});
        rankPainter.Forget();
    }
};

void CardPicture::Prepare(float height) {
    const float unit = height / kArtHeight;
    for (const char* name : {"card_back", "card_face", "card_mask"}) Sprite(name).Prepare(height);
    Sprite("card_shadow").Prepare(height + 2 * kShadowMargin.y * unit);
    for (int suit = 0; suit < kSuitCount; ++suit) {
        Sprite(SuitName(suit)).Prepare(kSuitSize.y * unit);
        for (int picture = 0; picture < std::ssize(kPictureNames); ++picture)
            Sprite(PictureName(suit, picture)).Prepare(height);
    }
}

CardPicture::CardPicture(const CardData* card) : card(card) {}

CardPicture::~CardPicture() = default;

void CardPicture::Draw(Painter& painter) {
    if (!_parts) _parts = std::make_unique<Parts>();
    const Rect rect = Object().LocalRect();
    if (rect.IsEmpty()) return;
    const float unit = rect.Height() / kArtHeight;
    if (shadowDistance > 0)
        painter.Picture(_parts->shadow, Rect::Around(rect.Centre() + kShadowOffset * (unit * shadowDistance),
                                                     rect.Size() + kShadowMargin * (2 * unit)));
    if (rim > 0) painter.Picture(_parts->mask, rect.Grown(6), color::Gold.WithAlpha(rim));
    if (card && faceUp) {
        DrawFace(painter, rect);
    } else {
        painter.Picture(back, rect);
    }
}

void CardPicture::DrawFace(Painter& painter, Rect rect) {
    Parts& parts = *_parts;
    if (parts.card != card) parts.MakeFor(*card);
    const float unit = rect.Height() / kArtHeight;
    const Vec2 corner = rect.At(anchor::TopLeft);
    const Shading ink = IndexColors(card->Suit());
    painter.Picture(parts.paper, rect);
    painter.Picture(parts.picture, rect);
    painter.Picture(parts.suit, Rect::Around(corner + kSuitCentre * unit, kSuitSize * unit), ink);
    parts.rankPainter.Draw(painter, parts.rank, {.gradient = ink}, corner + kRankCentre * unit,
                           Vec2(Squeeze(card->Rank()), 1) * unit);
}

CardPicture& AddCard(SceneObject& parent, const CardData* card, float height, Vec2 position) {
    return parent.AddChild("Card").Place(CardPicture::SizeFor(height), position).Add<CardPicture>(card);
}

}  // namespace house
