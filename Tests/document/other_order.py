"""Rewrites a document as a little-endian machine writes it:  other_order.py FROM TO

Every number is turned, chunk by chunk. What is left over in a chunk stops the program.
"""
import struct
import sys

UNICODE = 2  # how the characters of a text may be stored


class Chunk:
    def __init__(self, data):
        self.data, self.at, self.out = data, 0, bytearray()

    def take(self, form):
        """Numbers: b for a byte, h for 2, i for 4, d for 8. Answers the last one."""
        for kind in form:
            (value,) = struct.unpack_from('>' + kind, self.data, self.at)
            self.at += struct.calcsize('>' + kind)
            self.out += struct.pack('<' + kind, value)
        return value

    def raw(self, size):
        assert self.at + size <= len(self.data)
        self.out += self.data[self.at:self.at + size]
        self.at += size

    def left(self):
        return len(self.data) - self.at

    def string(self):
        length = self.take('i')
        if length == 0:
            return
        if self.take('i') == UNICODE:
            self.take('h' * (length + 1))
        else:
            self.raw(length + 1)

    def strings(self):
        for _ in range(self.take('i')):
            self.take('i')
            self.string()

    def properties(self):
        self.take('ii')
        for _ in range(2):
            self.take('i' * self.take('b'))

    def style_sheet(self):
        self.take('iibbh')
        self.properties()
        self.take('ii')
        self.raw(self.take('i'))
        self.take('ii')
        for _ in range(self.take('i')):
            self.take('ibb')
        self.string()
        self.string()

    def infos(self):
        self.take('ii' + 'hhh' * 2 + 'ii' + 'b')
        for _ in range(5):
            self.string()

    def pictures_in_page(self):
        self.take('ii')
        for _ in range(self.take('i')):
            self.take('i' * 7 + 'bbhhbh')

    def picture(self):  # begins with its order, 1 for big-endian
        self.raw(1)
        self.out[-1] = 2
        self.take('ii')
        self.raw(self.take('i'))

    def text(self, end):
        while self.at < end:
            if self.take('h') != 0:
                continue
            tag = self.take('h')
            if tag == 64:  # a tab stop: position, leader, kind
                self.take('hbb')
            elif tag < 16000:
                self.take('i')
            else:
                size = self.take('i')
                self.take('i')
                self.block(tag, self.at + size)
        assert self.at == end

    def block(self, tag, end):
        if tag == 16000:
            self.raw(end - self.at)
        elif tag == 16001:
            self.take('iiiibbh')
            self.raw(end - self.at)
        elif tag in (24002, 24003, 24004):
            self.take('h')
        else:
            reference = self.take('i')
            self.take('iibb')
            if tag in (24000, 24005):
                self.take('i' if tag == 24000 else 'h')
            else:
                self.raw(reference)
            self.text(end)

    def engine(self):
        self.take('iiiiib')
        self.text(len(self.data))


CHUNKS = {
    b'wPRM': lambda c: c.take('ii' + 'iiiih' + 'b' * 13 + 'iihiiib' + 'i' * 8 + 'bb' + 'i' * 8 + 'bbbbd'),
    b'wINF': Chunk.infos,
    b'wFNT': lambda c: (c.take('ii'), c.strings()),
    b'wPIX': Chunk.pictures_in_page,
    b'PICT': Chunk.picture,
    b'wPRT': lambda c: (c.take('ii' + 'iii' + 'hhiiiiiihhh'), c.left() and c.take('i')),
    b'wSTL': Chunk.style_sheet,
    b'wENG': Chunk.engine,
    b'wPRO': Chunk.properties,
}


def turn(data, read):
    chunk = Chunk(data)
    read(chunk)
    assert chunk.left() == 0, read
    return bytes(chunk.out)


def container(image):
    chunk = Chunk(image)
    chunk.take('ii')
    for _ in range(chunk.take('i')):
        kind = chunk.data[chunk.at + 4:chunk.at + 8]
        chunk.take('ii')
        chunk.raw(32)
        size = chunk.take('i')
        chunk.take('h')
        chunk.raw(2)
        chunk.out += turn(image[chunk.at:chunk.at + size], CHUNKS[kind])
        chunk.at += size
        chunk.raw(-size % 4)
    assert chunk.left() == 0
    return bytes(chunk.out)


def document(chunk):
    chunk.take('hhii' + 'iiiiib')
    size = chunk.take('i')
    chunk.out += container(chunk.data[chunk.at:chunk.at + size])
    chunk.at += size
    chunk.text(len(chunk.data))


with open(sys.argv[1], 'rb') as source, open(sys.argv[2], 'wb') as target:
    target.write(turn(source.read(), document))
