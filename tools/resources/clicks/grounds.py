"""Chooses the grounds on which things lie: grounds.py UNPACKED LIST, as `fills/photos.py` takes them."""
import re
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).parent.parent / 'fills'))
import photos

# They judge the program.
JUDGES = (r'Garden|alphamat|aloeR|building|home|Air Balloon|Bulb|Car\.|Dog|Fish|plasma-workspace-wallpapers|chelsea|china|'
          r'flower\.jpg|categorization|explore_monuments')
# There is nothing on them to click.
PLAIN = r'wood-|analogpattern|after-the-rain|cloud|fog|Blinds|GreenMeadow|Storm|Wood|brick|grass|gravel'

unpacked = Path(sys.argv[1])
found = [(name.removeprefix(str(unpacked)), picture) for name, picture in (*photos.listed(unpacked, sys.argv[2]), *photos.inside(unpacked))]
found = [k for k in found if not re.search(JUDGES, k[0])]
photos.write(found, 'grounds.raw')
photos.write([k for k in found if re.search(PLAIN, k[0])], 'surfaces.raw')
