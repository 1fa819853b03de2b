#include "base/Utf8.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/text/TextLayout.h"
#include "support/Painting.h"

namespace zk {
namespace {

constexpr float Size18 = 18;

class TextLines : public PlayerTest {
protected:
    // The text with a bar where each line ends. Every character is a link, so that its place can be read.
    static std::string broken(std::string_view text, float signs) {
        std::vector<TextRun> runs;
        for (std::size_t at = 0; at < text.size(); at += utf8::length(text, at)) {
            std::string sign(text.substr(at, utf8::length(text, at)));
            runs.push_back({.text = sign, .link = sign});
        }
        TextLayout layout;
        layout.set(runs, {.width = signs * Size18});
        std::string lines;
        float y = 0;
        for (const TextLayout::Link& link : layout.links()) {
            // A new height means a new line. The first sign is left out because its own height may
            // differ from the starting 0.
            if (!lines.empty() && link.boxes[0].y != y) lines += "|";
            y = link.boxes[0].y;
            lines += link.target;
            // One pixel is allowed for rounding. A blank at the end of a line may hang over by a
            // whole sign, as after "abc " in the cases below, where it stays behind instead of
            // opening the next line.
            EXPECT_LE(link.boxes[0].right(), signs * Size18 + 1 + (link.target == " " ? Size18 : 0)) << lines;
        }
        return lines;
    }
};

TEST_F(TextLines, BreakWhereReadersExpectIt) {
    // In the second case three signs would fit, but the comma would then open the next line, so 三
    // moves down with it and the break comes after two.
    struct {
        std::string_view text;
        float signs;
        std::string_view lines;
    } cases[] = {
        {"一二三四五", 3, "一二三|四五"},
        {"一二三，四五", 3, "一二|三，四|五"},        // no closing sign begins a line
        {"一二（三）四", 3, "一二|（三）|四"},        // no opening sign ends one
        {"等级abc def", 4, "等级abc |def"},           // words stay whole
        {"攻击1,234点", 3.5, "攻击|1,234点"},         // and numbers
        {"，，，，，", 3, "，，，|，，"},             // where nothing else helps, anywhere
        {"一二\xE4\xB8三四", 3, "一二\xE4|\xB8三四"}, // broken bytes are signs of their own
        {"一二三", 0, "一二三"},
    };
    for (auto& [text, signs, lines] : cases) {
        // The case without a width can't go through broken, which would hold each box against a
        // right edge of 1, so a Label that was never wrapped stands in for it.
        if (signs > 0) EXPECT_EQ(broken(text, signs), lines);
        else EXPECT_EQ(Label(text, Size18).lines(), 1);
    }
    Label word("abcdefghijklmnopqrstuvwxyzabcdefghijklmnopqrstuvwxyz", Size18);
    word.wrap(100);
    EXPECT_GT(word.lines(), 3) << "a word wider than the line is cut";
    EXPECT_LE(word.width(), 100);
}

TEST_F(TextLines, HaveTheirSizeAtOnce) {
    // Each call builds a new label, so changes don't add up, and reads the size right after the
    // change without a frame in between.
    auto size = [](auto change) {
        Label label("需要：12", Size18);
        change(label);
        return label.size();
    };
    Size plain = size([](Label&) {});
    EXPECT_FLOAT_EQ(plain.width, textWidth("需要：12", Size18));
    EXPECT_EQ(size([](Label& l) { l.outline({0, 0, 0, 255}, 2)->shadow({0, 0, 0, 255}); }), plain);
    // Five signs have four gaps between them, so a spacing of 4 adds 16.
    EXPECT_FLOAT_EQ(size([](Label& l) { l.letterSpacing(4); }).width, plain.width + 4 * 4);
    EXPECT_FLOAT_EQ(size([](Label& l) { l.text("需要\n需要")->lineSpacing(5); }).height, 2 * plain.height + 5);
    EXPECT_FLOAT_EQ(size([](Label& l) { l.text(""); }).height, plain.height) << "an empty line is a line";
    EXPECT_FLOAT_EQ(size([](Label& l) { l.text("ab\n")->upright(); }).height, 2 * plain.height);
    EXPECT_GT(size([](Label& l) { l.text("需要：12 "); }).width, plain.width)
        << "the next text stands behind the blank";

    // The box is 60 wide and takes three signs of 18 in a line. Nine signs would need three lines,
    // 64.8 high, but 50 leaves room for two.
    Label box("一二三四五六七八九", Size18);
    box.box(60, 50)->align(Align::Right);
    EXPECT_EQ(box.size(), (Size{60, 50}));
    EXPECT_EQ(box.lines(), 2) << "only what fits is kept";
}

TEST_F(TextLines, AreCutToAWidth) {
    EXPECT_EQ(textByWidth("云中客来", 2 * Size18, Size18), "云中");
    EXPECT_EQ(textByWidth("云中客来", 2 * Size18 - 1, Size18), "云");
    EXPECT_EQ(textByWidth("云中", 1000, Size18), "云中");
    EXPECT_EQ(textByWidth("云中", 0, Size18), "");
}

class TextMarks : public PlayerTest {};

TEST_F(TextMarks, ChangeWhatFollows) {
    // Writes each run as its look in brackets followed by its text: the colour, then "/" and the
    // size, then "@" and the link. A part is left out when it isn't set, which for a colour means
    // an alpha of 0.
    auto told = [](std::string_view text) {
        std::string all;
        for (const TextRun& run : RichText::parse(text)) {
            char look[40] = "";
            if (run.color.a) std::snprintf(look, sizeof look, "%02x%02x%02x", run.color.r, run.color.g, run.color.b);
            all += "[" + std::string(look) + (run.size > 0 ? "/" + std::to_string(int(run.size)) : "") +
                   (run.link.empty() ? "" : "@" + run.link) + "]" + run.text;
        }
        return all;
    };
    // A mark that isn't complete stays in the text, like "<fs>" without a number or "#12345" with
    // five digits. A link covers just the run behind it and ends at the next colour or size. Its
    // target stays text, so the long number keeps all its digits.
    std::pair<std::string_view, std::string_view> cases[] = {
        {"#e06a00材料#4E6070不足", "[e06a00]材料[4e6070]不足"},
        {"#fffa6800-00-00", "[fffa68]00-00-00"}, // the seventh character is text
        {"#12 #xyzxyz #12345", "[]#12 #xyzxyz #12345"},
        {"大<fs24>更大<fs>小<fs1e9><fs24", "[]大[/24]更大<fs>小<fs1e9><fs24"},
        {"#03b234<line:role>提示#ffffff完", "[03b234@role]提示[ffffff]完"},
        {"<line:9007199254740993>来<fs20>去", "[@9007199254740993]来[/20]去"},
        {"<line:>灵气", "[]灵气"},
        {"a<line:b\n>", "[]a<line:b\n>"},
        {"", ""},
        {"一\\n二\n三", "[]一\n二\n三"},
    };
    for (auto& [text, runs] : cases) EXPECT_EQ(told(text), runs);
}

TEST_F(TextMarks, HaveBothSizesBeforeTheyAreDrawn) {
    RichText text("#e06a00一二三四<fs30>五六", Size18);
    // sizeAt measures for another width without wrapping the text itself, so size still gives the
    // single line until wrap is called.
    Size line = text.size(), wrapped = text.sizeAt(80);
    EXPECT_FLOAT_EQ(line.width, 4 * Size18 + 2 * 30);
    EXPECT_LE(wrapped.width, 80);
    EXPECT_GT(wrapped.height, line.height);
    text.wrap(80);
    EXPECT_EQ(text.size(), wrapped);
    EXPECT_EQ(text.sizeAt(0), line);
}

TEST_F(TextMarks, RunsHoldPicturesBreaksAndWhatTheirCallersKeep) {
    RichText text;
    text.set({{.text = "获得", .data = std::string("bag")},
              {.picture = "#main2plist/icon_131.png", .scale = .5f},
              {.size = 30, .breaks = true},
              {.text = "完"}});
    EXPECT_EQ(text.lines(), 2);
    EXPECT_GT(text.width(), 2 * Size18 + 10) << "the picture stands in the line";
    EXPECT_EQ(text.runs()[0].data.as<std::string>(), "bag");
}

// Behind the text lies a node that takes every touch.
class TextLinks : public PlayerTest {
protected:
    TextLinks() {
        the<Scene>().root()->add<Node>()->size(1280, 720)->onTap({holder.get(), [this] { ++below; }});
        text = the<Scene>().root()->add<RichText>("一二三四<line:77>五六七八九<line:88>十", Size18)->wrap(4 * Size18);
        text->anchor(0, 1)->pos(100, 500);
    }
    void tapSign(int line, int column) {
        tapAt({100 + (float(column) + .5f) * Size18, 500 - (float(line) + .5f) * 21.6f});
    }

    struct Holder : Object {};
    Ref<Holder> holder = new Holder;
    RichText* text;
    std::string followed;
    int below = 0;
};

TEST_F(TextLinks, AreAllThatTakesTouches) {
    tapSign(1, 1);
    EXPECT_EQ(below, 1) << "without a handler nothing is a link";
    text->onLink({holder.get(), [this](const LinkEvent& event) { followed += event.target + " "; }});
    tapSign(0, 1);
    EXPECT_EQ(below, 2) << "plain text lets touches through";
    tapSign(1, 1);
    tapSign(2, 0); // the same one, in its second line
    tapSign(2, 1);
    EXPECT_EQ(followed, "77 77 88 ");
    EXPECT_EQ(below, 2);
}

class TextDrawing : public Painting {
protected:
    Pixels paintAt(float x, float y) {
        TextRun run{.text = "字a", .size = 30, .outline = 1, .outlineColor = {255, 0, 0, 255}};
        TextLayout layout;
        layout.set({&run, 1}, {});
        return paint([&] { layout.draw(canvas, {1, 0, 0, 1, x, y}, {}); });
    }
};

// Labels in the middle of something often begin between two pixels, and must be as crisp there.
TEST_F(TextDrawing, IsSharpWhereverItStands) {
    Pixels even = paintAt(20, 30);
    // Both places round to (20, 30), so the bytes must be equal. The next check moves by a whole
    // pixel and shows that a real shift does change them.
    EXPECT_EQ(paintAt(20.4f, 29.7f).rgba, even.rgba);
    EXPECT_NE(paintAt(21, 30).rgba, even.rgba);
    int white = 0, red = 0;
    for (std::size_t i = 0; i < even.rgba.size(); i += 4) {
        white += even.rgba[i + 1] > 250;
        red += even.rgba[i] > 150 && even.rgba[i + 1] < 5;
    }
    EXPECT_GT(white, 50);
    EXPECT_GT(red, 50);
}

} // namespace
} // namespace zk
