// What people can choose as a symbol sticker, by category. "name=icon" names the Tabler icon; without one, the icon has
// the symbol's own name with dashes. What symbols.mjs draws
// already is only listed.
import { full, isThere, line } from './icons.mjs';
import { symbols } from './symbols.mjs';

// Tabler fills these too, but with the same strokes or another picture.
const neverFilled = ['plus', 'x', 'chevron-down', 'chevron-right', 'link', 'list', 'world', 'circle-arrow-down'];

const categories = {
  Nature: `leaf lotus=plant-2 flower tree trees cactus clover mushroom feather pawprint=paw fish butterfly cat dog
    bat spider ladybug pig horse deer egg=egg-cracked carrot apple cherries=cherry melon lemon=lemon-2 wind campfire
    mountain.2=mountain drop=droplet snail globe snowflake`,
  ObjectsTools: `folder hammer wrench=tool scissors paperclip pencil key lightbulb=bulb umbrella anchor compass flag
    tent backpack book.closed=book binoculars bell gift tag trash tray=inbox archivebox=archive shippingbox doc
    doc.text=file-text clipboard calendar bookmark book=book-2 newspaper=news graduationcap=school ruler=ruler-2
    paintbrush=brush screwdriver=tools briefcase suitcase=luggage puzzlepiece=puzzle lamp.desk=lamp candle
    wineglass=glass-full cup.and.saucer=coffee mug fork.knife=tools-kitchen-2 pizza burger cookie ice.cream bottle
    beer birthday.cake=cake balloon party.popper=confetti crown diamond trophy medal rosette=award
    eyeglasses=eyeglass theatermasks=masks-theater magnet lasso paperplane envelope.open=mail-opened hourglass pin
    mappin=map-pin tshirt=shirt shoe bag=shopping-bag`,
  Weather: `sun.max sun.min sunrise sunset moon moon.stars  cloud cloud.sun cloud.rain
    cloud.snow cloud.bolt=cloud-storm cloud.fog wind snowflake tornado thermometer humidity=droplets umbrella bolt
    rainbow haze hurricane=storm temperature.sun temperature.snow sunglasses sparkles drop=droplet`,
  Communication: `text.bubble bubble.left.and.bubble.right ellipsis.bubble exclamationmark.bubble checkmark.bubble
    heart.text=message-heart phone phone.down=phone-off phone.arrow.up.right=phone-outgoing envelope=mail
    envelope.open=mail-opened paperplane at hashtag=hash megaphone bell quote.bubble=message-2
    star.bubble=message-star plus.bubble=message-plus questionmark.bubble=message-question video captions.bubble
    mic=microphone speaker.wave.2=volume share=share-3 link quote.opening=quote rectangle.stack=box-multiple`,
  Maps: `map mappin=map-pin mappin.circle=map-2 location location.north=navigation compass flag globe house
    building.2=building-skyscraper building.columns=building-bank tent mountain.2=mountain beach.umbrella=beach
    road.lanes=road figure.walk=walk figure.run bicycle=bike car bus train.side.front.car=train airplane=plane
    ferry=ship fuelpump=gas-station parkingsign=parking fork.knife=tools-kitchen-2 cup.and.saucer=coffee
    bed.double=bed cart cross storefront=building-store route`,
  Devices: `iphone desktopcomputer laptopcomputer=device-laptop tablet=device-tablet watch=device-watch tv=device-tv
    headphones gamecontroller keyboard computermouse=mouse printer camera video hifispeaker=device-speaker cpu
    memorychip=cpu-2 display=device-imac battery.100=battery-4 battery.50=battery-2 battery.0=battery powerplug=plug
    sdcard=device-sd-card simcard=device-sim server.rack=server externaldrive=device-floppy radio phone
    flashlight=bulb`,
  CameraPhotos: `camera photo photo.on.rectangle.angled camera.aperture=aperture camera.rotate
    camera.badge.plus=camera-plus photo.badge.plus=photo-plus video film=movie movieclapper=movie flash=bolt
    bolt.slash=bolt-off timer viewfinder=focus-2 grid=grid-dots crop.rotate aspectratio wand.and.stars
    circle.righthalf.filled sun.max moon person.crop.square=user-square camera.filters=color-filter
    eyedropper=color-picker`,
  Gaming: `gamecontroller dpad=device-gamepad joystick=device-gamepad-3 die.face.1=dice-1 die.face.2=dice-2
    die.face.3=dice-3 die.face.4=dice-4 die.face.5=dice-5 die.face.6=dice-6 puzzlepiece=puzzle suit.heart
    suit.spade=spade suit.club=clubs suit.diamond=diamonds crown chess.king chess.queen chess.rook chess.bishop
    chess.knight chess.pawn=chess trophy target flag.checkered=flag-3 bolt shield sword wand ghost=ghost-2 alien
    pacman`,
  Connectivity: `antenna.radiowaves.left.and.right wifi wifi.slash=wifi-off bluetooth link network globe
    airplane=plane dot.radiowaves.right=broadcast access.point arrow.up.arrow.down cloud cloud.upload cloud.download
    cellularbars=antenna-bars-5 qrcode barcode satellite router`,
  Transportation: `car bus train.side.front.car=train airplane=plane airplane.departure=plane-departure
    airplane.arrival=plane-arrival ferry=ship sailboat bicycle=bike scooter motorcycle=motorbike truck.box=truck
    helicopter rocket figure.walk=walk balloon.hot.air=air-balloon fuelpump=gas-station parkingsign=parking
    steeringwheel anchor caravan tractor submarine cablecar=aerial-lift`,
  Human: `person=user person.2 person.3=users-group person.crop.circle person.badge.plus=user-plus
    person.fill.checkmark=user-check figure.stand=man figure.dress=woman figure.walk=walk figure.run figure.yoga=yoga
    figure.swim=swimming figure.wave=friends baby=baby-carriage hand.raised=hand-stop hand.thumbsup=thumb-up
    hand.thumbsdown=thumb-down hand.point.up=hand-finger hand.draw hand.peace=hand-two-fingers
    hand.love=hand-love-you face.smiling face.happy=mood-happy face.wink=mood-wink face.laugh=mood-tongue
    face.sad=mood-sad face.cry=mood-cry face.surprised=mood-surprised face.nerd=mood-nerd eye ear footprints=shoe
    brain`,
  Home: `house sofa bed.double=bed bathtub=bath lamp.floor=lamp lightbulb=bulb door.left.hand.closed=door key lock
    window.vertical.closed=window fan=propeller refrigerator=fridge washer=wash-machine oven=microwave
    fork.knife=tools-kitchen-2 toilet=toilet-paper shower=droplets plant chair.lounge=armchair stairs fence shovel
    bucket spray candle`,
  Fitness: `figure.run figure.walk=walk figure.yoga=yoga figure.swim=swimming dumbbell=barbell
    soccerball=ball-football basketball=ball-basketball tennisball=ball-tennis baseball=ball-baseball
    volleyball=ball-volleyball football=ball-american-football bowling=ball-bowling skateboard ski=ski-jumping
    snowboard=snowboarding bicycle=bike trophy medal stopwatch heart.rate=heartbeat flame shoe golf karate weight
    scale=scale-outline jump.rope kayak`,
  Health: `heart heart.rate=heartbeat cross.case=first-aid-kit cross pills=pill stethoscope bandage syringe=vaccine
    brain lungs ear eye facemask=face-mask thermometer drop=droplet waveform.path=activity microbe=virus dna=dna-2
    bone tooth=dental apple bed.double=bed ambulance wheelchair=disabled hospital=building-hospital`,
  Time: `clock alarm timer stopwatch hourglass calendar calendar.badge.clock calendar.badge.plus
    clock.badge.checkmark clock.arrow.circlepath=history sunrise sunset moon sun.max watch=device-watch
    deskclock=clock-hour-4 24.hours=hours-24 12.hours=hours-12`,
  Commerce: `cart bag=shopping-bag basket creditcard wallet.pass=wallet banknote=cash dollarsign=currency-dollar
    eurosign=currency-euro sterlingsign=currency-pound yensign=currency-yen rublesign=currency-ruble
    bitcoinsign=currency-bitcoin percent=percentage tag gift storefront=building-store shippingbox truck.box=truck
    barcode qrcode receipt chart.bar chart.pie chart.line.uptrend=trending-up coins piggybank=pig-money
    scalemass=scale briefcase building.columns=building-bank`,
  Media: `play pause playpause stop=player-stop record.circle=player-record backward forward
    backward.end=player-skip-back forward.end=player-skip-forward repeat shuffle speaker=volume-3
    speaker.wave.1=volume-2 speaker.wave.2=volume speaker.slash=volume-off music.note=music music.note.list=playlist
    headphones mic=microphone mic.slash=microphone-off waveform guitars=guitar-pick piano vinyl disc radio
    tv=device-tv film=movie ticket theatermasks=masks-theater metronome cast`,
  Editing: `slider.horizontal.3 slider.vertical.3=adjustments scissors pencil eraser crop.rotate wand.and.stars
    paintbrush.pointed paintpalette eyedropper=color-picker trash doc.on.doc doc.on.clipboard arrow.uturn.backward
    arrow.uturn.forward magnifyingglass plus.magnifyingglass minus.magnifyingglass lasso square.and.pencil=edit
    highlighter=highlight pencil.and.ruler=pencil-plus bandage circle.righthalf.filled square.stack.3d.up
    blend=blend-mode ruler=ruler-2 contrast=contrast-2 droplet.half=droplet-half-2`,
  Drawing: `pencil.tip scribble pencil paintbrush.pointed paintpalette eraser highlighter=highlight ruler=ruler-2
    ruler.measure spray paint.bucket=bucket-droplet signature lineweight curve=vector-spline bezier=vector-bezier-2
    chalkboard writing`,
  TextFormatting: `textformat textformat.abc textformat.size bold italic underline strikethrough superscript
    subscript text.alignleft text.aligncenter text.alignright text.justify list.bullet=list list.number checklist
    increase.indent=indent-increase decrease.indent=indent-decrease quote.opening=quote paragraph=pilcrow
    textformat.case=letter-case character.cursor.ibeam line.height letter.spacing highlighter=highlight link omega
    textbox=forms tablecells=table`,
  Keyboard: `keyboard command shift=arrow-big-up return=corner-down-left delete.left=backspace
    capslock=arrow-big-up-line space arrow.up arrow.down arrow.left arrow.right
    tab=arrow-bar-to-right globe power at hashtag=hash asterisk`,
  PrivacySecurity: `lock lock.open key shield shield.checkmark=shield-check shield.slash=shield-off shield.lock eye
    eye.slash hand.raised=hand-stop face.scan=face-id fingerprint checkmark.seal exclamationmark.triangle
    exclamationmark.octagon=alert-octagon person.badge.key person.crop.lock=user-shield password bell nosign spy`,
  Accessibility: `accessibility=accessible wheelchair=disabled ear ear.slash=ear-off eye eye.slash braille
    hand.raised=hand-stop hand.point.up=hand-finger captions.bubble text.bubble figure.walk.circle textformat.size
    circle.righthalf.filled speaker.wave.2=volume magnifyingglass keyboard lifepreserver=lifebuoy questionmark.circle
    info.circle`,
  Automotive: `car steeringwheel engine fuelpump=gas-station ev.charger=charging-pile battery.100=battery-4 key gauge
    speedometer road.lanes=road parkingsign=parking traffic.light=traffic-lights traffic.cone car.crash car.turbine
    wrench=tool manual.gearbox garage=car-garage tire=wheel`,
  Shapes: `circle circle.dotted circle.dashed square square.rounded square.dashed rectangle rectangle.portrait
    triangle triangle.inverted righttriangle diamond.shape=square-rotated pentagon hexagon hexagons octagon
    oval=oval-vertical oval.portrait=oval capsule=capsule-horizontal star heart seal cross moon bolt drop=droplet cloud cube sphere
    pyramid cylinder cone square.on.circle circle.square infinity spiral wave=wave-sine plus xmark checkmark`,
  Arrows: `arrow.up arrow.down arrow.left arrow.right arrow.up.left arrow.up.right arrow.down.left arrow.down.right
    chevron.up chevron.down chevron.left chevron.right chevron.up.2=chevrons-up chevron.down.2=chevrons-down
    chevron.left.2=chevrons-left chevron.right.2=chevrons-right arrow.clockwise arrow.counterclockwise=rotate
    arrow.triangle.2.circlepath arrow.uturn.backward arrow.uturn.forward arrow.left.arrow.right arrow.up.arrow.down
    arrow.up.and.down=arrows-vertical arrow.left.and.right=arrows-horizontal arrow.up.left.and.arrow.down.right
    arrow.down.right.and.arrow.up.left arrow.2.squarepath shuffle arrow.up.circle=circle-arrow-up arrow.down.circle
    arrow.left.circle=circle-arrow-left arrow.right.circle=circle-arrow-right arrow.turn.up.right=corner-up-right
    arrow.turn.down.right=corner-down-right arrow.turn.up.left=corner-up-left arrow.turn.down.left=corner-down-left
    arrowshape.right=arrow-big-right arrowshape.left=arrow-big-left arrowshape.up=arrow-big-up
    arrowshape.down=arrow-big-down arrowshape.turn.up.left arrowshape.turn.up.right arrow.branch=arrows-split
    arrow.merge=arrows-join arrow.swirl=arrow-loop-right arrow.wave=arrow-wave-right-up arrow.zigzag=arrow-zig-zag
    target`,
  Math: `plus minus multiply=x divide equal notequal=equal-not plusminus=plus-minus percent=percentage x.squareroot
    sum function=math-function pi=math-pi infinity lessthan=math-lower greaterthan=math-greater angle number=hash
    fraction=math-x-divide-y variable calculator abacus chart.xyaxis.line`,
  Indices: ['circle', 'square'].flatMap(frame => [...'0123456789abcdefghijklmnopqrstuvwxyz'].map(sign => `${sign}.${frame}`)).join(' '),
};

/** The symbols that are only there to be chosen; filled twins where the icon has one. */
export const pickerSymbols = {};
/** Category → names: first the outlines, then what is filled. */
export const catalogue = {};
for (const [category, text] of Object.entries(categories)) {
  const filled = [], entries = [...new Set(text.split(/\s+/))].map(entry => {
    const [name, icon = name.replaceAll('.', '-')] = entry.split('=');
    return { name, icon };
  });
  for (const { name, icon } of entries) {
    if (!symbols[name]) pickerSymbols[name] = line(icon);
    const twin = name + '.fill';
    if (!symbols[twin] && !pickerSymbols[twin] && !neverFilled.includes(icon) && isThere('filled/' + icon)) pickerSymbols[twin] = full(icon);
    const [outline, solid] = [name, twin].map(n => JSON.stringify(symbols[n] ?? pickerSymbols[n]));
    if (solid && solid !== outline) filled.push(twin);
  }
  catalogue['viewer.symbolCategory' + category] = [...entries.map(entry => entry.name), ...filled];
}
