// The gallery's own pages: the stock pieces, which belong to no template. All fit a screen 1440 wide.

#include "engine/motion/stock_motion.h"
#include "game/rules/card_data.h"
#include "ui/house/card_picture.h"
#include "ui/house/controls.h"
#include "ui/house/house.h"

namespace {

using namespace house;

void Note(SceneObject& sheet, std::string text, Vec2 position) {
    AddText(sheet, std::move(text), type::Body(28).Colored(color::OnNightSoft), {{}, position});
}

// The upper block has a column for each kind and a row for each state: at rest, pressed and
// disabled. Column centres run from -528 to 528 in steps of 352, so buttons 326 wide leave gaps of
// 26 and end at 691, inside the 720 of half a narrow screen. Below come single buttons in the
// stock heights.
const Sample buttons("sheet/buttons", [](SceneObject& sheet) {
    const std::pair<ButtonKind, const char*> kinds[] = {{ButtonKind::Go, "GO ON"},
                                                        {ButtonKind::Paper, "OTHER"},
                                                        {ButtonKind::Danger, "GIVE UP"},
                                                        {ButtonKind::Gold, "240"}};
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 3; ++row) {
            const auto& [kind, text] = kinds[column];
            auto& button = AddButton(sheet, kind, text, {{326, 116}, Vec2(column * 352 - 528, 440 - row * 148)});
            if (kind == ButtonKind::Gold) button.SetIcon("gem");
            // No release follows, so the button stays pressed.
            if (row == 1) button.OnPointerDown({});
            if (row == 2) button.SetInteractable(false);
        }
    }
    AddButton(sheet, ButtonKind::Go, "PLAY", {{640, kMainButton}, {-370, -50}}).Sparkling();
    AddButton(sheet, ButtonKind::Go, "PASS 3/3", {{600, 134}, {370, -50}})
        .Sparkling()
        .SetSymbol("arrow_pass", {112, 70});
    AddButton(sheet, ButtonKind::Paper, "A RATHER LONG WORD", {{404, kButton}, {-488, -250}});
    AddButton(sheet, ButtonKind::Paper, "ON A TILE", {{300, kTileButton}, {-90, -250}});
    AddButton(sheet, ButtonKind::Gold, "80", {{180, kBarButton}, {200, -250}}).SetIcon("gem");
    AddSymbolButton(sheet, ButtonKind::Night, "menu", {{96, 96}, {-642, -420}});
    AddBadge(AddSymbolButton(sheet, ButtonKind::Night, "gear", {{96, 96}, {-510, -420}}).Object(), "3");
    AddSymbolButton(sheet, ButtonKind::Paper, "close", {{88, 88}, {-380, -420}});
    AddSymbolButton(sheet, ButtonKind::Paper, "arrow_back", {{104, 104}, {-250, -420}});
    AddSymbolButton(sheet, ButtonKind::Gold, "plus", {{64, 64}, {-130, -420}});
});

const Sample kit("sheet/kit", [](SceneObject& sheet) {
    SceneObject& board = AddLacePanel(sheet, {{420, 270}, {-450, 220}}).Object();
    AddText(board, "Title", type::Title(76), Box::Band(80, 100));
    AddText(board, "Body text", type::Body(), Box::Band(50, 172));
    AddRibbon(sheet, "RIBBON", {{460, 128}, {70, 310}});
    AddPlaque(sheet, "CONTINUE", {{224, 60}, {-50, 170}});
    AddSpinner(sheet, {{88, 88}, {190, 170}});
    SceneObject& tile = AddPaperPanel(sheet, {{344, 270}, {520, 220}}).Object();
    AddText(tile, "CHALLENGE", type::Title(46), Box::Band(60, 68, 32));
    AddText(tile, "Win 2 games", type::Body(32), Box::Band(40, 122));
    // AddBar returns the filling, not the bar. The label goes to its parent, the whole bar, so
    // that it is centred there and keeps clear of what fillAmount does to the filling.
    Image& fill = AddBar(tile, {{264, 42}, {0, -54}});
    fill.fillAmount = 0.5f;
    AddText(*fill.Object().Parent(), "1/2", type::OnBar(34));

    // The player's own row and somebody else's, which differ in look through the last argument.
    // They are 137 apart and 125 high, which leaves 12 between them.
    for (const bool own : {true, false}) {
        SceneObject& row = AddRow(sheet, {{760, 125}, Vec2(-310, own ? -40 : -177)}, own).Object();
        AddAvatar(row, {{98, 98}, {80, -4}, anchor::Left}, own ? "avatar_fox" : "avatar_hare",
                  own ? "frame_rose" : "frame_plain");
        AddText(row, own ? "You" : "Clementine", type::Name().Aligned(anchor::Left),
                {{360, 60}, {340, 0}, anchor::Left});
        AddText(row, type::OutOf(own ? 12 : 17, 50, 76), type::Number(), {{220, 90}, {-130, 0}, anchor::Right});
    }
    AddTip(sheet, "Tap a card to play it", {{420, 104}, {400, -30}});
    AddTip(sheet, "The lowest score wins", {{420, 104}, {400, -180}}, anchor::Left);
    AddToast(sheet, "Challenge completed", "toast_icon", 560);

    // exchange hands out the old x and moves on by 230: the avatars stand at -570, -340 and -110,
    // with gaps of 50 between their 180.
    float x = -570;
    for (const char* name : {"avatar_default", "avatar_owl", "avatar_badger"})
        AddAvatar(sheet, {{180, 180}, {std::exchange(x, x + 230), -400}}, name);
    SceneObject& plaque = AddNightPanel(sheet, {{232, 94}, {300, -460}}).Object();
    AddText(plaque, "Barnaby", type::Name(31).Colored(color::OnNight), Box::Band(34, 32, 12));
    AddText(plaque, type::OutOf(29, 50, 38, color::OnNightSoft), type::Number(38).Colored(color::Gold),
            Box::Band(40, 66));
    // The avatar reaches down to -369 - 61 = -430 and the plaque up to -460 + 47 = -413, so they
    // overlap by 17. Added later, the avatar lies on top.
    AddAvatar(sheet, {{122, 122}, {300, -369}}, "avatar_owl");
});

const Sample controls("sheet/controls", [](SceneObject& sheet) {
    SceneObject& board = AddPaperPanel(sheet, {{1220, 760}, {0, -30}}).Object();
    AddTabs(board, {"TODAY", "WEEK", "ALL TIME"});
    // Three states side by side: off, on and disabled.
    AddSwitch(board, {-480, 270});
    AddSwitch(board, {-330, 270}).SetOn(true);
    AddSwitch(board, {-180, 270}).SetInteractable(false);
    AddSlider(board, {{500, 40}, {-290, 170}}).SetValue(0.6f);
    // One field is left empty to show its prompt, the other is filled.
    AddTextField(board, "Your name", {{500, 88}, {-290, -10}});
    AddTextField(board, "", {{500, 88}, {-290, -120}}).SetText("Rowan");
    AddDropdown(board, {{500, 88}, {-290, -230}}).AddOptions({"Quick game", "Full game", "Tournament"});

    ScrollView& list = AddScrollList(board, {{520, 620}, {270, 4}});
    AddScrollbar(list);
    // Twelve rows of 96 come to 1152, far more than the 620 of the list, so there is something to
    // scroll. The rows go into the list's content, not the list itself, and the third is marked as
    // the player's own.
    for (int i = 1; i <= 12; ++i)
        AddText(AddRow(*list.Content(), {{0, 96}}, i == 3).Object(), Format("Row {0}", i), type::Name());
});

const Sample board("sheet/board", [](SceneObject& sheet) {
    SceneObject::Build("Board", sheet, [](SceneObject& root) {
        // At 1500 the board is wider than the 1440 of the narrowest shape, so that is where it has
        // to shrink.
        DialogPanel panel(root, {1500, 786}, {.endEvent = ""});
        panel.Ribbon("ROUND 3");
        panel.Text("A board that is wider than the screen shrinks as a whole.", 70);
        AddRow(panel.Content(), Box::Fill({0, 8}));
        panel.CloseButton();
        panel.Buttons().Primary("CONTINUE");
    });
});

// Places each card by its numbers, whatever the order of the catalogue: the rank gives the column
// and the suit the row. Rank 6 stands in the middle, so ranks 0 to 12 reach from -600 to 600;
// suits 0 to 3 go down from 396 to -396. Rows are 264 apart, which leaves 20 between cards 244
// high.
const Sample deck("sheet/deck", [](SceneObject& sheet) {
    for (const CardData& card : CardCatalog::Cards())
        AddCard(sheet, &card, 244, Vec2((card.Rank().Number() - 6) * 100, 396 - card.Suit().Number() * 264));
});

const Sample cards("sheet/cards", [](SceneObject& sheet) {
    const auto add = [&](const char* id, float height, Vec2 position) -> CardPicture& {
        return AddCard(sheet, CardCatalog::Find(id), height, position);
    };
    add("QH", 480, {-500, 250});
    add("", 328, {-170, 250});
    add("QS", 328, {90, 250}).color = color::MoonShadow;
    add("KH", 328, {350, 250}).rim = 1;
    add("10D", 80, {560, 330});
    add("JC", 80, {560, 220});

    // A hand of 13 fanned about its middle card, place 0. The drop grows with the square of the
    // place and the turn in proportion to it: the first card, at -6, stands at x -552 and y -240 -
    // 36 * 2.4 = -326.4, turned by 10.8. With another number of cards the start must change too,
    // or the fan is lopsided.
    int place = -6;
    for (const char* id : {"KD", "10D", "4D", "QC", "9C", "5C", "KH", "JH", "8H", "3H", "AS", "QS", "7S"}) {
        add(id, 302, Vec2(place * 92, -240 - place * place * 2.4f)).Object().SetAngle(place * -1.8f);
        ++place;
    }
});

const Sample text("sheet/text", [](SceneObject& sheet) {
    SceneObject& paper = AddPaperPanel(sheet, {{1360, 1000}}).Object();
    float down = 0;
    // Stacks lines from the top of the paper, starting 50 down. A band is placed by its middle,
    // hence half the height: the first line, 200 high, is centred at 150, and the next, 80 high,
    // at 50 + 200 + 40 = 290. The lines end at 746, above the rows at the foot, which begin at
    // 815.
    const auto line = [&](std::string words, const TextStyle& style, float height = 64) {
        AddText(paper, std::move(words), style, Box::Band(height, 50 + down + height / 2, 60));
        down += height;
    };
    line("<size=76>SELECT 3 CARDS</size>\nTO PASS <color=#C21E40>LEFT</color>", type::Title(), 200);
    line("AVATAR To Way 0123456789", type::Title(66), 80);
    // Tags three deep must each give back the style around them when they close, and the single <
    // near the end has to appear as a character.
    line(
        "Plain, <b>bold</b>, <color=green>named, <size=60>larger <color=#8350DB>nested</color></size></color> and 1 < "
        "2",
        type::Body(), 80);
    // These names need glyphs far beyond Latin, two of them mix scripts, and the Arabic one runs
    // from right to left.
    for (const char* name :
         {"Zoë Łukasiewicz", "Наталья Ёлкина", "Αλέξανδρος", "王小明 さくら", "ليلى عبد الله", "Ольга 李"})
        line(name, type::Name(), 56);

    // Three equal rows with ever longer text, so the same box shows how words fit, shrink or
    // break.
    float x = -430;
    for (const char* words : {"It fits", "This one has to shrink", "And this one is broken, never cut"})
        AddText(AddRow(paper, {{400, 110}, {std::exchange(x, x + 430), -370}}).Object(), words, type::Name(),
                Box::Fill({16, 0}));
});

// Each stock clip at five moments, and playing.
const Sample motion("sheet/motion", [](SceneObject& sheet) {
    // Each entry is a function that makes a clip for one object, so the six tokens in a row each
    // get a clip of their own.
    const std::pair<const char*, Clip (*)(Ref<SceneObject>)> clips[] = {
        {"PopIn", PopIn},     {"PopOut", PopOut},     {"FadeIn", FadeIn},      {"FadeOut", FadeOut},
        {"StampIn", StampIn}, {"StampOut", StampOut}, {"Heartbeat", Heartbeat}};
    // Seven rows, 146 apart, run from 438 to -438 and so stay centred.
    float y = 438;
    for (const auto& [name, make] : clips) {
        Note(sheet, name, {-590, y});
        const auto token = [&](float x) -> SceneObject& {
            return AddPicture(sheet, "heart_token", {{88, 88}, {x, y}}).Object();
        };
        for (int i = 0; i < 5; ++i) {
            const Clip clip = make(token(i * 170 - 380));
            // Sets the token to 0, 1/4, 1/2, 3/4 and the whole of the clip's length. Nothing plays
            // these clips, so the tokens keep their poses.
            clip.Pose(clip.Length() * i / 4);
        }
        // make comes from a structured binding, which some compilers won't capture through a plain
        // [&], hence the capture with an initializer. The same 1.1 for each clip keeps the seven
        // loops in step.
        SceneObject::Build(name, sheet, [&, make = make](SceneObject& player) {
            player.Add<Animator>().AddState("Play", make(token(560)).Lasting(1.1f).Looping());
        });
        y -= 146;
    }
});

// Adds nothing: the garden is the backdrop that the gallery puts behind each page, and here it can
// be seen alone.
const Sample garden("sheet/garden", [](SceneObject&) {});

}  // namespace
