#include "mail/pop3_session.h"

#include <gtest/gtest.h>

#include <atomic>

#include "mail/fake_server.h"

static void accept_login(FakeServer& server)
{
    server.send("+OK ready <17.4@muster.de>\r\n");
    server.answer("+OK\r\n");
    server.answer("+OK\r\n");
}

static bool log_in(CPop3Session& session, const FakeServer& server)
{
    return pop3_connect(session, "127.0.0.1", server.port()) && pop3_login(session, "max", "geheim", false);
}

TEST(Pop3Session, TalksAsTheProtocolWants)
{
    FakeServer server([](FakeServer& server) {
        accept_login(server);
        server.answer("+OK 2 messages\r\n1 120\r\n2 200\r\n.\r\n");
        server.answer("+OK 2 200\r\n");
        server.answer("+OK\r\nSubject: a\r\n\r\n.\r\n");
        server.answer("+OK\r\n");
        server.next_line();
    });
    CPop3Session session;
    ASSERT_TRUE(log_in(session, server));
    EXPECT_EQ(session.apop_timestamp, "<17.4@muster.de>");
    EXPECT_EQ(pop3_list_messages(session), (std::vector<std::string>{"1 120", "2 200"}));
    EXPECT_EQ(pop3_get_size(session, 2), 200);
    EXPECT_EQ(pop3_get_header(session, 2), "+OK\r\nSubject: a\r\n\r\n.\r\n");
    EXPECT_TRUE(pop3_delete_message(session, 2));
    pop3_disconnect(session);
    server.join();
    EXPECT_EQ(server.lines, "user max\npass geheim\nlist\nlist 2\ntop 2 12\ndele 2\nquit\n");
}

// The network cuts a reply anywhere; only its last line ends it.
TEST(Pop3Session, FindsTheEndOfCutReplies)
{
    const std::vector<std::vector<std::string>> replies = {
        {"+OK\r\n\r\nA sentence.\r\n", "Another one.\r\n.\r\n"},
        {"+OK\r\n\r\nText\r\n-ERR is no error here\r\n", "-ERR nor here\r\n", ".\r\n"},
        {"+OK\r\n\r\nText\r\n.", "\r\n"},
        {"+O", "K\r\n\r\nText\r", "\n", ".\r", "\n"},
        {"+OK\r\n\r\n" + std::string(16384 - 7, 'x'), "\r\n.\r\n"},  // just fills the buffer
        {"-ERR no such message\r\n"},
    };
    FakeServer server([&](FakeServer& server) {
        accept_login(server);
        for (const auto& reply : replies) {
            server.next_line();
            for (const std::string& piece : reply)
                server.send(piece);
        }
    });
    CPop3Session session;
    ASSERT_TRUE(log_in(session, server));
    for (const auto& reply : replies) {
        std::string whole;
        for (const std::string& piece : reply)
            whole += piece;
        const auto received = pop3_retrieve(session, 1);
        if (whole.starts_with('-'))
            EXPECT_EQ(received, std::nullopt);
        else
            EXPECT_EQ(received, whole);
    }
    EXPECT_EQ(pop3_last_text(session), "Get Mail error!");
}

TEST(Pop3Session, HandsOverWhatCameBeforeTheServerDied)
{
    FakeServer server([](FakeServer& server) {
        accept_login(server);
        server.answer("+OK\r\nSubject: half a ma");
    });
    CPop3Session session;
    ASSERT_TRUE(log_in(session, server));
    EXPECT_EQ(pop3_retrieve(session, 1), "+OK\r\nSubject: half a ma");
    EXPECT_EQ(pop3_retrieve(session, 1), std::nullopt);
    EXPECT_EQ(pop3_last_text(session), "Socket not Create!");
}

TEST(Pop3Session, RefusedPasswordCanBeTriedAgain)
{
    FakeServer server([](FakeServer& server) {
        server.send("+OK\r\n");
        server.answer("+OK\r\n");
        server.answer("-ERR wrong\r\n");
        server.answer("+OK\r\n");
        server.answer("+OK\r\n");
    });
    CPop3Session session;
    EXPECT_FALSE(log_in(session, server));
    EXPECT_EQ(pop3_last_text(session), "User or Password error!");
    EXPECT_EQ(pop3_list_messages(session), std::nullopt);
    EXPECT_EQ(pop3_last_text(session), "Not Connected!");
    EXPECT_FALSE(pop3_login(session, "max\r\ndele 1", "geheim", false));
    EXPECT_TRUE(pop3_login(session, "max", "geheim", false));
    server.join();
    EXPECT_EQ(server.lines, "user max\npass geheim\nuser max\npass geheim\n");
}

TEST(Pop3Session, GivesUpOnSilenceNotOnSlowness)
{
    FakeServer server([](FakeServer& server) {
        accept_login(server);
        server.next_line();
        server.send("+OK\r\n");
        for (int i = 0; i < 6; ++i) {
            Sleep(250);
            server.send("slow\r\n");
        }
        server.send(".\r\n");
        server.next_line();  // no answer
        server.next_line();
    });
    CPop3Session session;
    ASSERT_TRUE(log_in(session, server));
    session.reply_timeout_ms = 1000;
    EXPECT_TRUE(pop3_retrieve(session, 1));
    EXPECT_FALSE(pop3_retrieve(session, 2));
    EXPECT_EQ(pop3_last_text(session), "Connection TimeOut!");
    EXPECT_FALSE(pop3_retrieve(session, 3)) << "would get the late answer";
    pop3_disconnect(session);
}

TEST(Pop3Session, EndsAReplyThatComesByteByByte)
{
    std::atomic<bool> is_over = false;
    FakeServer server([&](FakeServer& server) {
        accept_login(server);
        server.next_line();
        for (int i = 0; i < 200 && !is_over; ++i)
            server.send("+");
    });
    CPop3Session session;
    ASSERT_TRUE(log_in(session, server));
    session.reply_timeout_ms = 200;
    EXPECT_FALSE(pop3_retrieve(session, 1));
    EXPECT_EQ(pop3_last_text(session), "Connection TimeOut!");
    is_over = true;
}

// ---- The caller's windows live while a command waits

static void fall_silent_after_login(FakeServer& server)
{
    accept_login(server);
    server.next_line();
    server.next_line();
}

static CPop3Session* waiting_session;
static std::string nested_result;

TEST(Pop3Session, WindowsMayCancelAWaitingCommand)
{
    FakeServer server(fall_silent_after_login);
    CPop3Session session;
    ASSERT_TRUE(log_in(session, server));
    waiting_session = &session;
    const UINT_PTR timer = SetTimer(nullptr, 0, 50, [](HWND, UINT, UINT_PTR timer, DWORD) CALLBACK -> void {
        KillTimer(nullptr, timer);
        pop3_login(*waiting_session, "erika", "x", false);  // refused, and who is logged in stays so
        if (!pop3_retrieve(*waiting_session, 2))
            nested_result = pop3_last_text(*waiting_session);
        pop3_disconnect(*waiting_session);
    });
    EXPECT_TRUE(timer);
    EXPECT_FALSE(pop3_retrieve(session, 1));
    EXPECT_EQ(nested_result, "Another Command is waiting!");
}

TEST(Pop3Session, EndOfTheProgramReachesItsOwnLoop)
{
    FakeServer server(fall_silent_after_login);
    CPop3Session session;
    ASSERT_TRUE(log_in(session, server));
    PostQuitMessage(5);
    EXPECT_FALSE(pop3_retrieve(session, 1));
    pop3_disconnect(session);
    MSG message;
    ASSERT_TRUE(PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE));
    EXPECT_EQ(message.message, WM_QUIT);
    EXPECT_EQ(message.wParam, 5u);
}

TEST(Pop3Session, ApopSendsADigest)
{
    FakeServer server([](FakeServer& server) {
        server.send("+OK POP3 server ready <1896.697170952@dbc.mtview.ca.us>\r\n");
        server.answer("+OK\r\n");
    });
    CPop3Session session;
    ASSERT_TRUE(pop3_connect(session, "localhost", server.port()));
    EXPECT_TRUE(pop3_login(session, "mrose", "tanstaaf", true));
    server.join();
    EXPECT_EQ(server.lines, "apop mrose c4c9334bac560ecc979e58001b3e22fb\n");  // the example of RFC 1939
}

TEST(Pop3Session, TellsWhyItCannotConnect)
{
    CPop3Session session;
    EXPECT_FALSE(pop3_connect(session, "no such host", 110));
    EXPECT_EQ(pop3_last_text(session), "Hostname Error!");
    EXPECT_FALSE(pop3_connect(session, "127.0.0.1", 1));
    EXPECT_EQ(pop3_last_text(session), "Connect POP3 Server Fail!");
    FakeServer server([](FakeServer& server) { server.send("-ERR too busy\r\n"); });
    EXPECT_FALSE(pop3_connect(session, "127.0.0.1", server.port()));
}
