#include "mail/smtp_client.h"

#include <gtest/gtest.h>

#include <atomic>

#include "mail/fake_server.h"
#include "support/clock.h"

static CSmtpConnection& with_message(CSmtpConnection& connection)
{
    connection.sender_address = "a@b.de";
    connection.to = {{"c@d.de", "Carla"}, {"e@f.de", ""}};
    connection.subject = "Test";
    connection.body = "eins\n.\n";
    return connection;
}

TEST(SmtpClient, ReadsRepliesOfSeveralLines)
{
    FakeServer server([](FakeServer& server) {
        server.send("220-welcome\r\n220 ");
        server.send("ready\r\n");
        server.answer("250-hello\r\n250 again\r\n");
        server.answer("250 OK\r\n");
        server.answer("250 OK\r\n");
        server.answer("251 forwarded\r\n");
        server.answer("354 go on\r\n");
        while (server.next_line() != ".") {
        }
        server.send("250 taken\r\n");
        server.answer("221 bye\r\n");
    });
    CSmtpConnection connection;
    ASSERT_TRUE(smtp_connect(connection, "127.0.0.1", server.port()));
    EXPECT_TRUE(smtp_send_message(with_message(connection)));
    EXPECT_TRUE(smtp_quit(connection));
    server.join();
    EXPECT_NE(server.lines.find("MAIL FROM: <a@b.de>\nRCPT TO: <c@d.de>\nRCPT TO: <e@f.de>\nDATA\nDATE: "),
              std::string::npos);
    EXPECT_NE(server.lines.find("\nTo: Carla<c@d.de>,<e@f.de>\nCc: \nSubject: Test\n"), std::string::npos);
    EXPECT_NE(server.lines.find("\n\neins\n..\n\n.\nQUIT\n"), std::string::npos);
}

TEST(SmtpClient, RefusesLineBreaksInCommandsAndHeaders)
{
    CSmtpConnection connection;
    const std::string evil = "x@y.de\r\nRCPT TO: <z@y.de>";
    EXPECT_TRUE(smtp_format_header(with_message(connection)));
    connection.subject = evil;
    EXPECT_FALSE(smtp_format_header(connection));

    FakeServer server([](FakeServer& server) {
        server.send("220\r\n");
        server.answer("250\r\n");
        server.answer("250\r\n");
        server.next_line();
    });
    ASSERT_TRUE(smtp_connect(connection, "127.0.0.1", server.port()));
    connection.subject.clear();
    connection.bcc = {{evil, ""}};
    connection.to = {{"a@b.de", ""}};
    EXPECT_FALSE(smtp_send_message(connection));
    connection.socket.reset();
    connection.connected = false;
}

TEST(SmtpClient, EndsAReplyThatComesByteByByte)
{
    std::atomic<bool> is_over = false;
    FakeServer server([&](FakeServer& server) {
        for (int i = 0; i < 200 && !is_over; ++i)
            server.send("2");
    });
    CSmtpConnection connection;
    connection.patience_ms = 500;
    const uint64_t before = clock_ms();
    EXPECT_FALSE(smtp_connect(connection, "127.0.0.1", server.port()));
    EXPECT_LT(clock_ms() - before, 3000u);
    is_over = true;
}

TEST(SmtpClient, FailsWhenTheServerDies)
{
    FakeServer server([](FakeServer& server) {
        server.send("220 ready\r\n");
        server.answer("250-half a rep");
    });
    CSmtpConnection connection;
    EXPECT_FALSE(smtp_connect(connection, "127.0.0.1", server.port()));
    EXPECT_FALSE(smtp_quit(connection));
}
