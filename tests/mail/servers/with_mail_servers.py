#!/usr/bin/env python3
"""Runs a program while a POP3 and an SMTP server serve mailboxes on a loopback address of their own.

with_mail_servers.py PROGRAM ARGUMENTS...
The program finds the address in MAIL_HOST; the ports are the usual ones, the password of all users is "geheim". The
mailbox of "muster" holds the messages of messages(), that of "neu" gets what is sent to anybody but "niemand".
"""
import os
import random
import signal
import socket
import subprocess
import sys
import tempfile
import time
from email.message import EmailMessage
from email.utils import format_datetime
from datetime import datetime, timezone

DOVECOT = """
protocols = pop3
listen = {host}
base_dir = {folder}/run
state_dir = {folder}/run
log_path = {folder}/dovecot.log
ssl = no
disable_plaintext_auth = no
first_valid_uid = 1
mail_location = maildir:{folder}/mail/%u
passdb {{
  driver = static
  args = password=geheim
}}
userdb {{
  driver = static
  args = uid=Debian-exim gid=Debian-exim home={folder}/mail/%u allow_all_users=yes
}}
"""

EXIM = """
primary_hostname = localhost
spool_directory = {folder}/exim
log_file_path = {folder}/exim/%slog
pid_file_path = {folder}/exim/pid
keep_environment =
deliver_drop_privilege
host_lookup =
rfc1413_query_timeout = 0s
acl_smtp_rcpt = check_recipient
begin acl
check_recipient:
  deny local_parts = niemand
  accept
begin routers
everybody:
  driver = accept
  transport = mailbox
begin transports
mailbox:
  driver = appendfile
  directory = {folder}/mail/neu
  maildir_format
"""


def messages():
    """What the mailbox "muster" holds, oldest first."""
    plain = EmailMessage()
    plain['Subject'] = 'Punkte'
    plain.set_content('Ein Satz.\n.\n..zwei Punkte\nEnde.\n')

    photos = EmailMessage()
    photos['Subject'] = 'Bilder'
    photos.set_content('Zwei Bilder\n')
    for colour in (b'rot', b'blau'):
        photos.add_attachment(colour * 1000, 'image', 'png', params={'name': '../bild.png'})
    photos.add_attachment(b'gelb' * 1000, 'image', 'png', filename='Maße "groß", für alle Karten des Vereins.png')

    large = EmailMessage()
    large['Subject'] = 'Viel'
    large.set_content('Zeile mit Punkt am Ende.\n' * 40000)

    for message in (plain, photos, large):
        message['From'] = 'Max Muster <max@muster.de>'
        message['To'] = 'muster@localhost'
        message['Date'] = format_datetime(datetime(2024, 5, 17, 8, 30, tzinfo=timezone.utc))
        yield message


def make_folders(folder):
    for part in ('cur', 'new', 'tmp'):
        os.makedirs(f'{folder}/mail/muster/{part}')
    os.mkdir(f'{folder}/exim')
    for number, message in enumerate(messages()):
        with open(f'{folder}/mail/muster/new/{number}.muster', 'wb') as file:
            file.write(message.as_bytes())
    subprocess.run(['chown', '-R', 'Debian-exim:Debian-exim', f'{folder}/mail', f'{folder}/exim'], check=True)


def free_address():
    while True:
        host = '127.' + '.'.join(str(random.randint(1, 254)) for _ in range(3))
        try:
            for port in (25, 110):
                with socket.socket() as probe:
                    probe.bind((host, port))
            return host
        except OSError as error:
            if isinstance(error, PermissionError):
                raise


def start(*command):
    return subprocess.Popen(command, start_new_session=True)


def wait_for(host, port, server):
    for _ in range(300):
        try:
            socket.create_connection((host, port), 1).close()
            return
        except OSError:
            if server.poll() is not None:
                break
            time.sleep(0.1)
    sys.exit(f'no server at {host}:{port}')


def main(command):
    host = free_address()
    with tempfile.TemporaryDirectory() as folder:
        os.chmod(folder, 0o755)
        make_folders(folder)
        for name, text in (('dovecot.conf', DOVECOT), ('exim.conf', EXIM)):
            with open(f'{folder}/{name}', 'w') as file:
                file.write(text.format(folder=folder, host=host))
        servers = [start('dovecot', '-F', '-c', f'{folder}/dovecot.conf'),
                   start('exim4', '-bdf', '-C', f'{folder}/exim.conf', '-oX', f'<; {host}.25')]
        try:
            wait_for(host, 110, servers[0])
            wait_for(host, 25, servers[1])
            return subprocess.run(command, env=dict(os.environ, MAIL_HOST=host)).returncode
        finally:
            for server in servers:
                os.killpg(server.pid, signal.SIGKILL)  # with its helpers, for which it would wait seconds
                server.wait()


sys.exit(main(sys.argv[1:]))
