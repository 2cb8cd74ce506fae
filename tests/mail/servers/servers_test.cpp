// Against a real POP3 and SMTP server; with_mail_servers.py starts them and tells what the mailboxes hold.
#include <gtest/gtest.h>

#include <cstdlib>

#include "mail/postvane.h"
#include "mail/smtp_client.h"
#include "support/files.h"
#include "support/handles.h"
#include "support/paths.h"

static const char* host() { return getenv("MAIL_HOST"); }

class Mailbox {
public:
    explicit Mailbox(const char* user)
    {
        EXPECT_EQ(pop3_create(host(), error), 1) << error;
        EXPECT_EQ(pop3_connent(user, "geheim", error), 1) << error;
    }
    ~Mailbox() { pop3_close(); }

    char error[34];
};

struct Mail {
    explicit Mail(int number)
    {
        int length = 0;
        EXPECT_EQ(pop3_getmail(number, nullptr, nullptr, &length), 2);
        std::string text_buffer(length, 'x'), names_buffer(length, '\0');
        EXPECT_EQ(pop3_getmail(number, text_buffer.data(), names_buffer.data(), &length), 1);
        text = text_buffer.c_str();
        names = names_buffer.c_str();
    }
    std::string text, names;
};

static std::string content_of(const std::string& path)
{
    const Bytes bytes = read_file(path).value_or(Bytes());
    return std::string(bytes.begin(), bytes.end());
}

TEST(MailServers, ListReadSaveDelete)
{
    const std::string folder = with_backslash(testing::TempDir()) + "attachments\\";
    delete_folder(folder);
    create_folders(folder);
    {
        Mailbox mailbox("muster");
        EXPECT_EQ(pop3_list(), 3);

        char from[256], subject[256], date[256];
        int size = 0, has_attachment = 0;
        EXPECT_EQ(pop3_header(2, from, subject, date, &size, &has_attachment), 1);
        EXPECT_STREQ(from, "Max Muster <max@muster.de>");
        EXPECT_STREQ(subject, "Bilder");
        EXPECT_STREQ(date, "Fri, 17 May 2024 08:30:00 +0000");
        EXPECT_GT(size, 7000);
        EXPECT_EQ(has_attachment, 1);

        EXPECT_EQ(Mail(1).text, "Ein Satz.\r\n.\r\n..zwei Punkte\r\nEnde.\r\n\r\n");
        std::string long_text;
        for (int i = 0; i < 40000; ++i)
            long_text += "Zeile mit Punkt am Ende.\r\n";
        EXPECT_TRUE(Mail(3).text == long_text + "\r\n");

        const Mail photos(2);
        EXPECT_EQ(photos.text, "Zwei Bilder\r\n\r\n");
        EXPECT_EQ(photos.names, "../bild.png,../bild.png,Maße \"groß\", für alle Karten des Vereins.png");
        EXPECT_EQ(pop3_save_attatch(folder.c_str()), 1);
        EXPECT_TRUE(content_of(folder + "bild.png").starts_with("rotrot"));
        EXPECT_TRUE(content_of(folder + "bild (2).png").starts_with("blaublau"));
        EXPECT_TRUE(content_of(folder + "Maße _groß_, für alle Karten des Vereins.png").starts_with("gelbgelb"));

        EXPECT_EQ(pop3_delete(1, mailbox.error), 1);
        EXPECT_EQ(pop3_delete(9, mailbox.error), 0);
        EXPECT_STREQ(mailbox.error, "Delete Mail error!");
    }
    Mailbox mailbox("muster");
    EXPECT_EQ(pop3_list(), 2);
}

TEST(MailServers, SentMessageArrivesWhole)
{
    CSmtpConnection connection;
    ASSERT_TRUE(smtp_connect(connection, host()));
    connection.sender_address = "max@muster.de";
    connection.sender_name = "Max Muster ";
    connection.subject = "Zwei Empfaenger";
    connection.body = "Erste Zeile\r\n.\r\n.zwei\nletzte.";
    connection.to = {{"neu@localhost", ""}, {"andere@localhost", "Andere "}};
    EXPECT_TRUE(smtp_send_message(connection));

    connection.bcc = {{"niemand@localhost", ""}};
    EXPECT_FALSE(smtp_send_message(connection)) << "the server refuses this recipient";
    EXPECT_TRUE(smtp_quit(connection));

    int messages = 0;  // one for each recipient, delivered after the reply
    for (int attempt = 0; attempt < 100 && messages < 2; ++attempt) {
        Sleep(100);
        Mailbox mailbox("neu");
        messages = pop3_list();
    }
    ASSERT_EQ(messages, 2);
    Mailbox mailbox("neu");
    EXPECT_EQ(Mail(1).text, "Erste Zeile\r\n.\r\n.zwei\r\nletzte.\r\n\r\n");
}

// Other programs load the library, know its functions by number and may let it go at any moment.
TEST(MailServers, LibraryMayGoWhileConnected)
{
    UniqueLibrary library(LoadLibraryA("Postvane.dll"));
    ASSERT_TRUE(library);
    const char* names[] = {"zor_test",     "PostvaneBrowseDialog", "io_dlg_anhang", "zor_Sende_mail", "pop3_close",
                           "pop3_connent", "pop3_create",          "pop3_delete",   "pop3_getmail",   "pop3_header",
                           "pop3_list",    "pop3_save_attatch",    "testmail",      "xemail"};
    for (int number = 1; number <= 14; ++number) {
        const FARPROC function = GetProcAddress(library.get(), MAKEINTRESOURCEA(number));
        EXPECT_TRUE(function);
        EXPECT_EQ(function, GetProcAddress(library.get(), names[number - 1])) << names[number - 1];
    }

    auto create = reinterpret_cast<decltype(&pop3_create)>(GetProcAddress(library.get(), "pop3_create"));
    char error[34];
    EXPECT_EQ(create(host(), error), 1) << error;
    library.reset();
    Sleep(200);  // the reader thread would crash in here
}
