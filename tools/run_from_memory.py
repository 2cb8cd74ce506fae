#!/usr/bin/env python3
"""Marks programs that start from a file server: Windows then reads them whole, and a lost connection does not end them.

run_from_memory.py PROGRAM...
"""
import struct
import sys

NET_RUN_FROM_SWAP = 0x0800

for path in sys.argv[1:]:
    with open(path, 'r+b') as file:
        file.seek(0x3C)
        header, = struct.unpack('<I', file.read(4))
        file.seek(header + 22)
        flags, = struct.unpack('<H', file.read(2))
        file.seek(header + 22)
        file.write(struct.pack('<H', flags | NET_RUN_FROM_SWAP))
