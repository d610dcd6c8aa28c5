#include "ui/house/card_picture.h"

#include "engine/text/text_painter.h"
#include "game/rules/card_data.h"

namespace house {
namespace {

// Measures are those of the art, which is 500 x 700.
constexpr float kCardArtHeight = 700;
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
float Squeeze(std::string_view rank) {
    return rank == "10" ? 0.65f : rank == "Q" ? 0.94f : rank == "A" || rank == "K" ? 0.9f : 1;
}

CardPicture::Face FaceOf(const CardData& card) {
    const int suit = card.Suit().Number();
    const Shading ink = IndexColors(card.Suit());
    return {
        "card_face", PictureName(suit, std::max(0, card.Rank().Number() - kTen)), SuitName(suit), card.Rank().ID(), ink,
        ink};
}

}  // namespace

struct CardPicture::Parts {
    Sprite shadow = "card_shadow", mask = "card_mask";

    const CardData* card = nullptr;  // that the face was made for
    std::optional<Face> face;
    TextLayout rank;
    TextPainter rankPainter;
    bool rankIsShaped = false;
};

void CardPicture::Prepare(float height) {
    const float unit = height / kCardArtHeight;
    for (const char* name : {"card_back", "card_face", "card_mask"}) Sprite(name).Prepare(height);
    Sprite("card_shadow").Prepare(height + 2 * kShadowMargin.y * unit);
    for (int suit = 0; suit < kSuitCount; ++suit) {
        Sprite(SuitName(suit)).Prepare(kSuitSize.y * unit);
        for (int picture = 0; picture < std::ssize(kPictureNames); ++picture)
            Sprite(PictureName(suit, picture)).Prepare(height);
    }
}

CardPicture::CardPicture(const CardData* card) : card(card), _parts(std::make_unique<Parts>()) {}

CardPicture::~CardPicture() = default;

void CardPicture::SetFace(Face face) {
    _parts->face = std::move(face);
    _parts->rankIsShaped = false;
}

void CardPicture::Draw(Painter& painter) {
    if (std::exchange(_parts->card, card) != card) {
        _parts->face.reset();
        if (card) SetFace(FaceOf(*card));
    }
    const Rect rect = Object().LocalRect();
    if (rect.IsEmpty()) return;
    const float unit = rect.Height() / kCardArtHeight;
    if (shadowDistance > 0)
        painter.Picture(_parts->shadow, Rect::Around(rect.Centre() + kShadowOffset * (unit * shadowDistance),
                                                     rect.Size() + kShadowMargin * (2 * unit)));
    if (rim > 0) painter.Picture(_parts->mask, rect.Grown(6), color::Gold.WithAlpha(rim));
    if (_parts->face && faceUp) {
        DrawFace(painter, rect);
    } else {
        painter.Picture(back, rect);
    }
}

void CardPicture::DrawFace(Painter& painter, Rect rect) {
    Parts& parts = *_parts;
    const Face& face = *parts.face;
    if (!std::exchange(parts.rankIsShaped, true)) {
        parts.rank.Shape(face.rank, type::Number(face.rank == "10" ? 184 : 200).format);
        parts.rank.Arrange({});
        parts.rankPainter.Forget();
    }
    const float unit = rect.Height() / kCardArtHeight;
    const Vec2 corner = rect.At(anchor::TopLeft);
    painter.Picture(face.paper, rect);
    painter.Picture(face.picture, rect);
    painter.Picture(face.suit, Rect::Around(corner + kSuitCentre * unit, kSuitSize * unit), face.suitInk);
    parts.rankPainter.Draw(painter, parts.rank, {.gradient = face.rankInk}, corner + kRankCentre * unit,
                           Vec2(Squeeze(face.rank), 1) * unit);
}

CardPicture& AddCard(SceneObject& parent, const CardData* card, float height, Vec2 position) {
    return parent.AddChild("Card").Place(CardPicture::SizeFor(height), position).Add<CardPicture>(card);
}

}  // namespace house
