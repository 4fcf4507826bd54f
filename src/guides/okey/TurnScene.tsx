/*
 * Shows one turn as a loop: a tile travels from the left neighbour's discards into a gap in the
 * rack, and another goes from the rack to the player's own discards on the right. Both tiles and
 * both taps run on beats of the same loop. Faint arrows mark the possible paths, including the one
 * from the stock, which isn't played here.
 */
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { keyframes, moveTransforms } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { SAMPLE_PLAYER_NAMES } from '../kit/Face';
import { kfTapA, kfTapB, kfThrow, LOOP_MS } from '../kit/okeyBeats';
import { Label, Tap } from '../kit/okeyKit';
import { Pile, Rack, s, TurnBadge } from '../kit/okeyTable';
import { T, Tile } from '../kit/okeyTiles';
import { at, fill } from '../kit/sceneStyles';
import { PlayerChip } from './parts';

/**
 * Offsets are measured from the tile's starting place on the left discards, not from the scene's
 * corner.
 */
const takenTile = (opacity: number, x: number, y: number, scale = 1) => ({
  opacity,
  transform: moveTransforms(x, y, { scale }),
});

/**
 * Starting at (34, 88), the offset (184, 138) ends at (218, 226), exactly the position of the
 * empty slot. The tile dips to 142, bounces to 134 and settles at 138. It jumps back between 96%
 * and 97%, while its opacity is 0, and then fades in for the next loop. Moving the slot or the
 * start means changing these offsets and the `still` pose together.
 */
const kfTakeLeft = keyframes({
  '0%, 8%': takenTile(1, 0, 0),
  '12%': takenTile(1, 0, -8, 1.06),
  '36%': takenTile(1, 184, 142),
  '40%': takenTile(1, 184, 134),
  '44%, 92%': takenTile(1, 184, 138),
  '96%': takenTile(0, 184, 138),
  '97%': takenTile(0, 0, 0),
  '100%': takenTile(1, 0, 0),
});

/**
 * Arrows from the left neighbour's discards and the stock to the rack, and from the rack to the player's own discards.
 * The last arrow ends above the right neighbour's name, so that the name doesn't cover its head.
 */
const ARROWS = (
  <Svg style={fill} width={358} height={330} fill="none" strokeWidth={2} strokeLinecap="round" strokeLinejoin="round">
    <Path d="M80 120C130 150 190 180 226 216" stroke="rgba(255, 255, 255, 0.3)" strokeDasharray="4 6" />
    <Path d="M186 134C196 170 214 192 230 214" stroke="rgba(255, 255, 255, 0.14)" strokeDasharray="4 6" />
    <Path d="M314 218C320 196 318 172 308 152" stroke="rgba(255, 255, 255, 0.3)" strokeDasharray="4 6" />
    <Path d="M219 214L227 217L226 208M302 152L308 146L313 153" stroke="rgba(255, 255, 255, 0.45)" />
  </Svg>
);

/** The player takes the left neighbour's last tile and discards another to the right. */
export const TurnScene = () => (
  <>
    <TurnBadge />
    <Label text="SOLDAN AL" x={12} y={58} w={80} />
    <Label text="İSTİF" x={139} y={46} w={80} />
    <Label text="SAĞA AT" x={266} y={58} w={80} />
    <View style={[at(28, 82, 48, 62), s.discard]} />
    <Tile t={T('b3')} shadow={null} style={[at(37, 92), OLDER]} />
    <View style={[at(282, 82, 48, 62), s.discard, s.own]} />
    {ARROWS}
    <PlayerChip name={SAMPLE_PLAYER_NAMES[0]} side="left" />
    <PlayerChip name={SAMPLE_PLAYER_NAMES[2]} side="right" />
    <Pile count={48} />
    <Rack y={226} tiles="k5 y3 b12 y8 r10 . k11">
      <View style={[at(218, 226, 36, 50), s.emptySlot]} />
      <A
        kf={kfThrow}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ transform: moveTransforms(-6, -138) }}
        style={at(294, 226)}
      >
        <Tile t={T('y12')} />
      </A>
      <A
        kf={kfTakeLeft}
        dur={LOOP_MS}
        ease="ease-out"
        still={{ transform: moveTransforms(184, 138) }}
        style={at(34, 88)}
      >
        <Tile t={T('r8')} glow="white" shadow="0 6px 6px rgba(0, 0, 0, 0.45)" />
      </A>
    </Rack>
    <Tap x={26} y={87} size={52} kf={kfTapA} />
    <Tap x={288} y={227} size={48} kf={kfTapB} />
  </>
);

/**
 * Look of the discard beneath the one being taken, dimmed and tilted so that it reads as an older
 * tile. It may be declared after `TurnScene`, because it is read only when the scene renders.
 */
const OLDER = { opacity: 0.7, transform: [{ rotate: '6deg' }] };
