# Writes the palette that colour menus show: 16 columns, the first of greys, the others of one hue each, and 16 rows from
# the lightest to the darkest. Steps are even to the eye (in the Oklch colour space), and as strong as a screen can show.
#
#     palette.py OUTPUT
import math
import sys

ROWS = COLUMNS = 16


def to_rgb(lightness, chroma, hue):
    a, b = chroma * math.cos(hue), chroma * math.sin(hue)
    l = (lightness + 0.3963377774 * a + 0.2158037573 * b) ** 3
    m = (lightness - 0.1055613458 * a - 0.0638541728 * b) ** 3
    s = (lightness - 0.0894841775 * a - 1.2914855480 * b) ** 3
    return (4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
            -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
            -0.0041960863 * l - 0.7034186147 * m + 1.7076147010 * s)


def strongest(lightness, hue):
    low, high = 0.0, 0.4
    for _ in range(20):
        chroma = (low + high) / 2
        shows = all(-0.0001 <= part <= 1.0001 for part in to_rgb(lightness, chroma, hue))
        low, high = (chroma, high) if shows else (low, chroma)
    return to_rgb(lightness, low, hue)


def to_byte(part):
    part = min(max(part, 0), 1)
    return round(255 * (12.92 * part if part <= 0.0031308 else 1.055 * part ** (1 / 2.4) - 0.055))


def color(row, column):
    if column == 0:
        return [255 - row * 17] * 3
    hue = math.radians(29 + (column - 1) * 360 / (COLUMNS - 1))  # the first is red
    return [to_byte(part) for part in strongest(0.96 - row * 0.05, hue)]


with open(sys.argv[1], 'w') as output:
    output.write("'pltt' 9000\n    word 256 zeros 14\n")
    for row in range(ROWS):
        for column in range(COLUMNS):
            output.write('    hex ' + ' '.join(f'{part:02X}{part:02X}' for part in color(row, column)) + ' zeros 10\n')
