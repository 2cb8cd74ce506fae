#include "mail/smtp_client.h"

#include "mail/postvane.h"

int testmail()
{
    CSmtpConnection connection;
    if (!smtp_connect(connection, "localhost"))
        return 0;
    connection.sender_name = "Postvane";
    connection.sender_address = "postvane@localhost";
    connection.to = {{"postmaster@localhost", ""}};
    connection.subject = "Testnachricht";
    connection.body = "Diese Nachricht prueft den Versand.\r\n";
    const bool sent = smtp_send_message(connection);
    smtp_quit(connection);
    return sent;
}

void zor_test() {}
