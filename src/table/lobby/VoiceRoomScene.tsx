/*
 * Lays out the lobby of a voice game as a rounded room with wall art, a scaled drawing, tappable
 * seats and, while counting down, a ring and a frame. `VoiceRoom` gets the walls and the drawing
 * as components, so one layout serves several games, and the three wall sets here are ready-made
 * backgrounds for it. The drawing and the seats share one canvas in unscaled scene coordinates,
 * which is shrunk or enlarged as a whole. Layer order matters: walls, vignette, drawing, seats,
 * countdown, then the frame line.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppGradient } from '../../ui/AppGradient';
import { WaveBars } from '../../ui/loops';
import { LobbyCountdownFrame, type LobbySceneProps } from './CardTableScene';
import { COUNTDOWN_SIZE, CountdownRing } from './CountdownRing';
import { abs, angle, TALK_GREEN } from './lobbyLooks';
import {
  DotGrid,
  HideInSmallLobbyScene,
  LineGrid,
  LobbySceneScaleContext,
  Radial,
  ROOM_SCENE_H,
  ROOM_SCENE_W,
  type RoomSceneProps,
  SceneText,
  smallTextScale,
  voiceRoomOverhang,
} from './sceneParts';
import { roomSpots } from './seatGeometry';
import { seatTapAction } from './seatParts';
import { VoiceSeat } from './VoiceSeat';

interface VoiceRoomProps extends LobbySceneProps {
  /** The game's drawing, behind the seats. */
  Scene: (props: RoomSceneProps) => ReactNode;
  /**
   * Rendered as a component, so pass a stable reference; a function created on each render would
   * make React mount the walls anew each time.
   */
  Walls: () => ReactNode;
  /** The shade near the walls of a dark room. */
  vignette?: readonly [color: string, opacity: number];
}

/** The waiting room of the voice games. */
export function VoiceRoom({ c, look, width, k, Scene, Walls, vignette }: VoiceRoomProps) {
  const { room } = look;
  // A look without a room renders nothing, and the code below relies on `room` being set.
  if (!room) return null;
  const height = Math.round(ROOM_SCENE_H * k);
  // Goes to both `roomSpots` and `Scene`, so that the seats and the drawing are laid out for the
  // same extra width.
  const overhang = voiceRoomOverhang(width, k);
  // `spots` is read by the index of `c.around`, so it needs an entry for each view there; a
  // missing one would throw while rendering.
  const spots = roomSpots(c.game, c.total, overhang);
  // The canvas keeps its full scene size and is centred with offsets that can be negative, then
  // scaled about its own centre. At a `k` of 0.5 it therefore shrinks in place and stays in the
  // middle of the room.
  return (
    <View style={{ width, height }}>
      <View style={[styles.body, room.dark ? styles.dark : styles.light]} />
      <View style={styles.room}>
        <Walls />
        {vignette ? <Vignette color={vignette[0]} opacity={vignette[1]} /> : null}
        <View
          style={[
            styles.canvas,
            abs((width - ROOM_SCENE_W) / 2, (height - ROOM_SCENE_H) / 2, ROOM_SCENE_W, ROOM_SCENE_H),
            { transform: [{ scale: k }] },
          ]}
        >
          <LobbySceneScaleContext value={k}>
            <View style={[styles.scene, c.counting && styles.behind]}>
              <Scene filled={c.filled} n={c.total} ready={c.readyCount} overhang={overhang} />
              {room.dark ? (
                <HideInSmallLobbyScene>
                  <VoiceTag />
                </HideInSmallLobbyScene>
              ) : null}
            </View>
            {c.around.map((view, index) => (
              <VoiceSeat
                key={view.seat}
                cx={spots[index][0]}
                cy={spots[index][1]}
                view={view}
                room={room}
                tableId={c.tableId}
                textScale={smallTextScale(k)}
                onTap={seatTapAction(c, view)}
              />
            ))}
            {c.counting ? <CountdownRing style={styles.countdown} /> : null}
          </LobbySceneScaleContext>
        </View>
        <View style={[styles.frame, { borderColor: room.frame }]} />
      </View>
      {c.counting ? <LobbyCountdownFrame radius={28} /> : null}
    </View>
  );
}

/**
 * Colours and locations pair up by index, so both lists need the same length, with the locations
 * rising from 0 to 1.
 */
const NIGHT = { colors: ['#0A1030', '#131839', '#33122F', '#5E1226'], locations: [0, 0.38, 0.72, 1] };
const MINT = { colors: ['#F3FDFB', '#E4F8F3', '#CDF0E8'], locations: [0, 0.55, 1] };
const INDIGO = { colors: ['#312E81', '#211E55', '#110F2E'], locations: [0, 0.45, 1], ...angle(165) };

/**
 * Each stop is an offset, a colour and an opacity. The last one has opacity 0, so the glow ends
 * without a visible edge against the gradient.
 */
export const GeceWalls = () => (
  <>
    <AppGradient {...NIGHT} style={StyleSheet.absoluteFill} />
    <Radial
      cy={0.53}
      rx={0.46}
      ry={0.34}
      stops={[
        [0, '#F97316', 0.3],
        [0.5, '#E11D48', 0.14],
        [1, '#E11D48', 0],
      ]}
    />
  </>
);

/**
 * The white glow comes after the dots and covers them at 0.85 in its centre, so the pattern fades
 * behind the drawing and shows towards the walls.
 */
export const CizWalls = () => (
  <>
    <AppGradient {...MINT} style={StyleSheet.absoluteFill} />
    <DotGrid gap={16} r={1} color="rgba(13,148,136,0.16)" />
    <Radial
      rx={0.58}
      ry={0.46}
      stops={[
        [0, '#FFFFFF', 0.85],
        [1, '#FFFFFF', 0],
      ]}
    />
  </>
);

/**
 * The grid lies under the glow, which tints its lines and fades out to nothing.
 */
export const CasusWalls = () => (
  <>
    <AppGradient {...INDIGO} style={StyleSheet.absoluteFill} />
    <LineGrid gap={22} color="rgba(165,180,252,0.08)" />
    <Radial
      cy={0.46}
      rx={0.48}
      ry={0.38}
      stops={[
        [0, '#6366F1', 0.42],
        [1, '#6366F1', 0],
      ]}
    />
  </>
);

/**
 * Clear up to 60% of the radius, then rising evenly to `opacity` at the edge: with 0.5, the shade
 * at 80% is 0.25.
 */
function Vignette({ color, opacity }: { color: string; opacity: number }) {
  return (
    <Radial
      rx={0.85}
      ry={0.8}
      stops={[
        [0.6, color, 0],
        [1, color, opacity],
      ]}
    />
  );
}

/**
 * Shown just in dark rooms, whose colours its pale text and dark background suit.
 */
const VoiceTag = () => (
  <View style={styles.tag}>
    <WaveBars color={TALK_GREEN} />
    <SceneText style={styles.tagText}>SESLİ ODA</SceneText>
  </View>
);

/**
 * `body` carries the shadow outside `room`, because `room` clips its content to the rounded
 * corners and would cut the shadow off. `scene` and `frame` ignore touches, and `canvas` passes on
 * those that miss its children; the frame lies over the seats, so without this it would block
 * their taps. `countdown` subtracts half its size to centre the ring on (183, 160) in scene
 * coordinates.
 */
const styles = StyleSheet.create({
  body: { ...StyleSheet.absoluteFill, borderRadius: 24 },
  dark: { backgroundColor: '#0E1430', boxShadow: '0 14px 15px rgba(30,27,75,0.26)' },
  light: { backgroundColor: '#E4F8F3', boxShadow: '0 14px 15px rgba(13,148,136,0.26)' },
  room: { ...StyleSheet.absoluteFill, overflow: 'hidden', borderRadius: 24 },
  canvas: { pointerEvents: 'box-none' },
  scene: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  frame: { ...StyleSheet.absoluteFill, borderRadius: 24, borderWidth: 1, pointerEvents: 'none' },
  // Dims the drawing under the countdown, but not the seats.
  behind: { opacity: 0.4 },
  countdown: abs(183 - COUNTDOWN_SIZE / 2, 160 - COUNTDOWN_SIZE / 2),
  tag: {
    ...abs(10, 10),
    height: 20,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 8,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: 'rgba(61,220,132,0.4)',
    backgroundColor: 'rgba(4,8,24,0.55)',
  },
  tagText: { color: '#BBF7D0', fontSize: 8.5, fontWeight: '900', letterSpacing: 0.7 },
});
