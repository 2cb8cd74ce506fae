#include "picture/picture_saving.h"

#include <algorithm>
#include <regex>

#include "open_label.h"
#include "support/files.h"
#include "support/paths.h"

struct SaveChoice {
    std::string path;
    int type = 0, shown_type = 0;
    std::string path_then = {};  // when the dialog comes again
    std::vector<std::string> types = {};
};

// The user takes a line of the list of kinds, by its number from 1, and types a name without extension.
class SavePicture : public OpenLabel {
protected:
    SavePicture()
    {
        next_ = {.path = folder / "picture"};
        run_save_dialog = [](OPENFILENAMEW& dialog) -> BOOL {
            next_.shown_type = static_cast<int>(dialog.nFilterIndex);
            next_.types.clear();
            for (const wchar_t* text = dialog.lpstrFilter; *text; text += wcslen(text) + 1) {
                next_.types.push_back(from_wide(text));
                text += wcslen(text) + 1;  // the pattern
            }
            lstrcpyW(dialog.lpstrFile, to_wide(next_.path).c_str());
            if (!next_.path_then.empty())
                next_.path = std::exchange(next_.path_then, "");
            dialog.nFilterIndex = next_.type ? next_.type : dialog.nFilterIndex;
            return TRUE;
        };
    }
    static inline SaveChoice next_;
};

static int depth_in(const std::string& type)  // "OS/2 BMP 8 (*.bmp)"
{
    std::smatch found;
    return std::regex_search(type, found, std::regex(" ([0-9]{1,2}) \\(")) ? std::stoi(found[1])
           : type.starts_with("CCITT")                                     ? 1
                                                                           : 24;
}

TEST_F(SavePicture, EveryOfferedKindIsWrittenAndReadAgain)
{
    DibDraft draft(32, 20, 24);
    for (int x = 0; x < 32; x++)
        draft.set(x, 10, 0xFFFFFF);
    const Dib picture = draft.finish();
    ASSERT_TRUE(pic_save_as_dialog(nullptr, picture));
    EXPECT_EQ(next_.types[next_.shown_type - 1], "JFIF 4:4:4 (*.jpg)");
    EXPECT_NE(std::ranges::find(next_.types, "CompuServe PNG 24 (*.png)"), next_.types.end());
    for (const std::string& type : std::vector(next_.types)) {
        SCOPED_TRACE(type);
        next_.type++;
        const auto path = pic_save_as_dialog(nullptr, picture);
        ASSERT_TRUE(path);
        EXPECT_TRUE(type.ends_with("(*" + file_extension(*path) + ")"));
        const bool has_own_depth = type.starts_with("WMF");
        const LoadedPicture loaded = load_picture_file(*path);
        ASSERT_TRUE(loaded);
        EXPECT_GT(GetGValue(loaded.dib.color(loaded.dib.width() / 2, loaded.dib.height() / 2)), 240);
        const int expected = has_own_depth ? loaded.bits_per_pixel : depth_in(type);
        EXPECT_EQ(loaded.bits_per_pixel, expected);
    }
    next_.type = 0;
    pic_save_as_dialog(nullptr, picture);
    EXPECT_EQ(next_.shown_type, static_cast<int>(next_.types.size()));
}

TEST_F(SavePicture, ATypedExtensionDecidesWhatIsWritten)
{
    const Dib picture = DibDraft(8, 8, 24).finish();
    const std::pair<const char*, std::string_view> cases[] = {
        {"typed.png", "\x89PNG"}, {"typed.TIFF", "II*"}, {"typed.pict", ""}, {"typed.jfif", "\xFF\xD8"}};
    for (const auto& [name, begin] : cases) {
        next_ = {.path = folder / name, .type = 55};  // Windows BMP 24
        ASSERT_EQ(pic_save_as_dialog(nullptr, picture), folder / name);
        const Bytes file = read_file(folder / name).value_or(Bytes());
        EXPECT_TRUE(std::ranges::equal(begin, std::span(file).first(begin.size()), {}, {}, [](uint8_t byte) {
            return static_cast<char>(byte);
        })) << name;
        EXPECT_EQ(load_picture_file(folder / name).bits_per_pixel, 24);
    }
    next_ = {.path = folder / "few colours.png", .type = 32};  // PCX 4
    ASSERT_EQ(pic_save_as_dialog(nullptr, picture), next_.path);
    EXPECT_EQ(load_picture_file(next_.path).bits_per_pixel, 8) << "black and white would lose them";
}

TEST_F(SavePicture, AsksAgainWhenThePictureIsNotStored)
{
    const Dib picture = DibDraft(8, 8, 24).finish();
    next_ = {.path = folder / "no\\folder\\picture", .type = 11, .path_then = folder / "old"};
    EXPECT_EQ(pic_save_as_dialog(nullptr, picture), folder / "old.cal");
    EXPECT_NE(user.last().find("kann nicht geschrieben werden"), std::string::npos);

    user.questions = {Answer::no};  // a file that the added extension makes an existing one
    next_.path_then = folder / "new 2.5";
    EXPECT_EQ(pic_save_as_dialog(nullptr, picture), folder / "new 2.5.cal");
}
