#include <gtest/gtest.h>

#include "mail/mime_codecs.h"
#include "mail/mime_fields.h"
#include "mail/mime_message.h"

struct Pair {
    std::string plain, encoded;
};

TEST(Mime, QuotedPrintable)
{
    const std::string letters(100, 'a');
    const Pair cases[] = {
        {"Gr\xFC\xDF"
         "e = 3",
         "Gr=FC=DFe =3D 3"},
        {"blank \r\nlast\t", "blank=20\r\nlast=09"},
        {"a\r\n.\r\nb", "a\r\n=2E\r\nb"},
        {letters, letters.substr(0, 75) + "=\r\n" + letters.substr(75)},
        {std::string(50, 'a') + " " + std::string(40, 'b'), std::string(50, 'a') + " =\r\n" + std::string(40, 'b')},
        {"x " + std::string(73, 'a') + "\xE9y", "x =\r\n" + std::string(73, 'a') + "=\r\n=E9y"},
    };
    for (const Pair& example : cases) {
        EXPECT_EQ(mime_qp_encode(example.plain), example.encoded);
        EXPECT_EQ(mime_qp_decode(example.encoded), example.plain);
    }
    EXPECT_EQ(mime_qp_encode("a\r\nb", true), "a=0D=0Ab");
    EXPECT_EQ(mime_qp_decode("=e4=zz=4"), "\xE4zz") << "what others write is read as far as it goes";
}

TEST(Mime, Base64)
{
    const Pair cases[] = {{"", ""},
                          {"a", "YQ==\r\n"},
                          {"ab", "YWI=\r\n"},
                          {"abc", "YWJj\r\n"},
                          {std::string(57, '\0'), std::string(76, 'A') + "\r\n"}};
    for (const Pair& example : cases) {
        EXPECT_EQ(mime_base64_encode(example.plain), example.encoded);
        EXPECT_EQ(mime_base64_decode(example.encoded), example.plain);
    }
    EXPECT_EQ(mime_base64_decode("Y W\r\n*Jj=YWJj"), "abc");
}

TEST(Mime, EncodedWords)
{
    const struct {
        const char *value, *text, *charset;
    } cases[] = {
        {"plain text", "plain text", ""},
        {"=?utf-8?Q?a_b=5F?= =?iso-8859-1?b?YWJj?=", "a b_abc", "utf-8"},
        {"=?utf-8?Q?a?= and =?utf-8?Q?b?=", "a and b", "utf-8"},
        {"=?utf-8?X?a?=", "=?utf-8?X?a?=", ""},
        {"=?utf-8?Q?a?= =?no word", "a =?no word", "utf-8"},
        {"=?a\r\nBcc: b?Q?c?=", "=?a\r\nBcc: b?Q?c?=", ""},
        {"=?utf-8?Q?cut", "cut", "utf-8"},
        {"=?=?=?", "=?=?=?", ""},
    };
    for (const auto& example : cases) {
        const DecodedText decoded = mime_word_decode(example.value);
        EXPECT_EQ(decoded.text, example.text);
        EXPECT_EQ(decoded.charset, example.charset) << example.value;
    }
}

TEST(Mime, FieldsEncodeOnlyWhatNeedsIt)
{
    const struct {
        const char *field, *value, *encoded;
    } cases[] = {
        {"To", "\"J\xF6rg M\" <j@a.de>,  b@a.de", "\"=?iso-8859-1?Q?J=F6rg=20M?=\" <j@a.de>,\r\n\tb@a.de"},
        {"From", "J\xF6rg M\xFCller <j@a.de>", "=?iso-8859-1?Q?J=F6rg=20M=FCller?= <j@a.de>"},
        {"Content-Type", "image/png; name=\"\xE4.png\"", "image/png;\r\n\tname=\"=?iso-8859-1?Q?=E4.png?=\""},
        {"Subject", "\xE4\xF6\xFC\xDF", "=?iso-8859-1?B?5Pb83w==?="},
        {"X-Other", "at zw\xF6lve", "at =?iso-8859-1?Q?zw=F6lve?="},
    };
    for (const auto& example : cases)
        EXPECT_EQ(mime_field_encode(mime_create_field_codec(example.field), example.value, "iso-8859-1"),
                  example.encoded);

    std::string long_text;
    for (int i = 0; i < 60; ++i)
        long_text += "\xC3\xA4-";
    const std::string words = mime_word_encode(long_text, "utf-8", 'Q');
    EXPECT_EQ(mime_word_decode(words).text, long_text);
    for (size_t start = 0, end; start < words.size(); start = end + 1) {
        end = std::min(words.find(' ', start), words.size());
        EXPECT_LE(end - start, 75u);
        const std::string word = mime_word_decode(words.substr(start, end - start)).text;
        EXPECT_NE(static_cast<unsigned char>(word.front()), 0xA4) << "half a letter";
    }
}

TEST(Mime, FoldsLongLinesWhenToldTo)
{
    std::string value;
    for (int i = 0; i < 30; ++i)
        value += "word" + std::to_string(i) + " ";
    mime_field_settings.fold_lines = true;
    const std::string folded = mime_field_encode(mime_create_field_codec("Subject"), value, "");
    EXPECT_NE(folded.find("\r\n\t"), std::string::npos);
    EXPECT_EQ(mime_field_decode(folded).text, value);
    mime_field_settings = {};
}

static CMimeField type_field(const char* value) { return {"Content-Type", value, ""}; }

TEST(Mime, ParametersAndTypes)
{
    const struct {
        const char *value, *parameter;
        std::optional<std::string> found;
    } parameters[] = {
        {"image/png; filename=a.png; name=\"b c.png\"", "name", "b c.png"},
        {"image/png; name=\"5\\\" breit; neu.png\"; x=y", "name", "5\" breit; neu.png"},
        {"image/png; name=\"ein langer\r\n Name.png\"", "name", "ein langer Name.png"},
        {"image/png; name=\"ein langer\r\n\tName.png\"", "name", "ein langer Name.png"},
        {"image/png; name=\"C:\\neu\\a.png\"", "name", "C:\\neu\\a.png"},
        {"image/png; name=a b", "NAME", "a"},
        {"image/png; flag; Name = x;y", "name", "x"},
        {"image/png; name=\"open", "name", ""},
        {"image/png; name*=utf-8'de'%C3%84%20%22A4%22.png", "name", "\xC3\x84 \"A4\".png"},
        {"image/png; name*1=\"alle Karten\"; name*2*=%2Epng; name*0*=''F%FCr%20", "name", "F\xFCr alle Karten.png"},
        {"image/png; name", "name", std::nullopt},
        {"name=a", "name", std::nullopt},
    };
    for (const auto& example : parameters)
        EXPECT_EQ(mime_field_get_parameter(type_field(example.value), example.parameter), example.found)
            << example.value;

    const std::pair<const char*, MimeMediaType> types[] = {{"TEXT/HTML", MimeMediaType::text},
                                                           {"video/mpeg", MimeMediaType::video},
                                                           {"x-world/x-vrml", MimeMediaType::other},
                                                           {"", MimeMediaType::other}};
    for (const auto& [value, type] : types)
        EXPECT_EQ(mime_body_get_media_type({{{type_field(value)}}, "", {}}), type) << value;
    EXPECT_EQ(mime_body_get_media_type({}), MimeMediaType::text);
}

TEST(Mime, PartsOfOddMails)
{
    CMimeMessage mail;
    EXPECT_TRUE(mime_body_load(mail,
                               "Subject: a\r\n folded\r\nno colon\r\nContent-Type: multipart/mixed; boundary=b\r\n\r\n"
                               "--b\r\n\r\nfirst\r\n--b2\r\nstill first\r\n--b  \r\n--b\r\nX: y\r\n\r\nlast"));
    EXPECT_EQ(mime_header_find_field(mail, "subject")->value, "a\r\n folded");
    EXPECT_EQ(mail.fields.at(1).value, "no colon");
    EXPECT_EQ(mail.content, "");
    ASSERT_EQ(mail.parts.size(), 3u);
    EXPECT_EQ(mail.parts[0].content, "first\r\n--b2\r\nstill first");
    EXPECT_EQ(mail.parts[1].content, "");
    EXPECT_EQ(mail.parts[2].content, "last");

    CMimeMessage cut;
    EXPECT_FALSE(mime_body_load(cut, "Subject: a\r\nFrom: b"));
    EXPECT_EQ(cut.fields.size(), 1u);
}

// Small mails that want a lot of memory or stack.
TEST(Mime, HostileMailsStayHarmless)
{
    std::string nested, many = "Content-Type: multipart/mixed; boundary=b\r\n\r\n";
    for (int i = 0; i < 5000; ++i) {
        const std::string boundary = "b" + std::to_string(i) + "-";
        nested += "Content-Type: multipart/mixed; boundary=" + boundary + "\r\n\r\n--" + boundary + "\r\n";
    }
    for (int i = 0; i < 100000; ++i)
        many += "--b\r\n";
    for (const std::string& text : {nested, many}) {
        CMimeMessage mail;
        mime_body_load(mail, text);
        EXPECT_LE(mail.parts.size(), 2000u);
        mime_body_collect_leaves(mail);
    }
}

TEST(Mime, StoredFieldsStayInTheirLine)
{
    const auto store = [](const char* value) { return mime_body_store({{{{"Subject", value, ""}}}, "text", {}}); };
    EXPECT_EQ(store("a\r\n b"), "Subject: a\r\n b\r\n\r\ntext");
    for (const char* value : {"a\r\nBcc: b", "a\nBcc: b", "a\r\n\r\nb", "a\r\n"})
        EXPECT_EQ(store(value), std::nullopt);
    EXPECT_EQ(mime_body_store({{{type_field("multipart/mixed")}}, "", {CMimeBody()}}), std::nullopt) << "no boundary";
}
