#include "mail/smtp_client.h"

#include "mail/library.h"
#include "mail/postvane.h"
#include "strings_postvane.h"

int testmail()
{
    CSmtpConnection connection;
    if (!smtp_connect(connection, "localhost"))
        return 0;
    connection.sender_name = "Postvane";
    connection.sender_address = "postvane@localhost";
    connection.to = {{"postmaster@localhost", ""}};
    connection.subject = "Testnachricht";
    connection.body = mail_string(mail_txt::diese_nachricht_prueft_den_versand) + "\r\n";
    const bool sent = smtp_send_message(connection);
    smtp_quit(connection);
    return sent;
}

void zor_test() {}
