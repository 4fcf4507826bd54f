/*
 * Draws one seat of a lobby with voice: an avatar with a microphone badge, a name plate and a
 * state line, or a dashed circle when nobody sits there. The outer component runs the sound and
 * tap hooks, then chooses the taken or the empty drawing by whether the view holds a player. For a
 * taken seat, voice state and the player's identity are reduced to one microphone state, which
 * decides the rings, the badge colours and the wording. Both drawings place themselves from the
 * avatar's centre and share the same label block, which also passes its text scale down through
 * context.
 */
import { type ReactNode, useContext, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { User } from '../../core/store/records';
import { sameData } from '../../core/store/sameData';
import { WaveBars } from '../../ui/loops';
import { memoWithStableCallbacks } from '../../ui/memoWithStableCallbacks';
import { VipBadge } from '../../ui/Vip';
import { useTableVoice } from '../../voice/tableSession';
import { useSeatSpeaking } from '../../voice/tableVoice';
import type { LobbySeat } from './lobbyFacts';
import { HostCrown, MicIcon, PlusIcon } from './lobbyIcons';
import { abs, type LobbyRoom, RING_ME, round } from './lobbyLooks';
import { ExpandRing } from './lobbyMotion';
import { HideInSmallLobbyScene, LobbySceneScaleContext, ScenePlayerName, SceneText } from './sceneParts';
import { AccessibleSeat, ReadyBadge, RingAvatar, SeatButton, useGuardedSeatTap, useSeatSounds } from './seatParts';

interface VoiceSeatProps {
  /** The centre of the avatar. */
  cx: number;
  /**
   * The centre of the avatar, not of the whole column. The labels hang below it, so the seat
   * reaches further down than up from this point.
   */
  cy: number;
  view: LobbySeat;
  room: LobbyRoom;
  /**
   * Without an id, the player's own microphone counts as off, unless they are reported as
   * speaking.
   */
  tableId?: string;
  /** At an empty seat, lets the player invite somebody or move there. At a taken seat, opens the report sheet. */
  onTap?: () => void;
  /**
   * Extra scale for the labels only; the avatar keeps its size. Counts as 1 if missing.
   */
  textScale?: number;
}

const FACE_SIZE = 46;
/**
 * Width of the seat's box. Half of it is subtracted from `cx`, so the avatar, centred in the
 * column, ends up on the given point.
 */
const COLUMN_W = 72;
/** Height of the name and state under the avatar. */
const LABELS_H = 34;

/**
 * The hooks run here and not in the two drawings, because those are different component types:
 * React unmounts one and mounts the other when somebody sits down or leaves, and hook state inside
 * them would be lost at that moment.
 */
export const VoiceSeat = memoWithStableCallbacks(function VoiceSeat(props: VoiceSeatProps) {
  const { player, ready, me } = props.view;
  useSeatSounds(player?.id, ready, me);
  // Replaces the tap handler from the props. Below, `onTap` has to come after the spread props,
  // otherwise the drawings would get the unguarded one.
  const onTap = useGuardedSeatTap(player?.id, props.onTap);
  return player ? <TakenVoiceSeat {...props} {...{ player, onTap }} /> : <EmptyVoiceSeat {...props} onTap={onTap} />;
}, sameData);

/**
 * “speaking” outranks the other two. A player who has the microphone on but is silent is “on”.
 */
type MicState = 'speaking' | 'on' | 'off';

/**
 * Merges two sources. Speaking comes from the per-player hook for everybody; whether a silent
 * microphone is on comes from the voice session for this player, and from the “listening” state
 * for others.
 */
function useMicState(playerId: string, me: boolean, tableId: string | undefined): MicState {
  const voiceState = useSeatSpeaking(playerId);
  // True only if the session belongs to this very table, is connected in talk mode and has the
  // microphone on. A session at another table therefore leaves the badge off. The hook is called
  // for other players' seats too, because hooks can't be conditional; the result is then ignored.
  const isMyMicOn = useTableVoice((voice) =>
    Boolean(tableId && voice.tableId === tableId && voice.status === 'on' && voice.mode === 'talk' && voice.micOn),
  );
  if (voiceState === 'speaking') return 'speaking';
  // Example: for another player, “listening” gives “on” even if this player's own microphone is
  // off. For this player, “listening” alone gives “off”.
  return (me ? isMyMicOn : voiceState === 'listening') ? 'on' : 'off';
}

/**
 * With `cx` 100 and `cy` 80, the box starts at 64, 57 and measures 72 by 80, so the 46 wide avatar
 * is centred on the point. The rings keep that centre: 56 is 46 plus 5 on both sides, and 54 is 46
 * plus 4.
 */
function TakenVoiceSeat({ cx, cy, view, room, tableId, textScale, player, onTap }: VoiceSeatProps & { player: User }) {
  const { me, owner, ready, vip } = view;
  const name = me ? 'Sen' : player.name;
  const mic = useMicState(player.id, me, tableId);
  const speaking = mic === 'speaking';
  // While speaking, background and edge share the talk colour, so the icon needs its own
  // contrasting colour, which depends on whether the room is dark.
  const micColors = useMemo(() => {
    if (mic === 'speaking') return { bg: room.talk, edge: room.talk, color: room.dark ? '#121C33' : '#0B2A18' };
    return mic === 'on' ? room.mic : room.micOff;
  }, [mic, room]);
  const talkingText = me ? 'konuşuyorsun' : 'konuşuyor';
  // Speaking hides readiness in the text, but the ready badge stays. This text goes into the
  // accessibility label, so the state can still be read out where a small scene leaves out the
  // visible line.
  const state = speaking ? talkingText : ready ? 'hazır' : 'bekliyor';
  return (
    <AccessibleSeat
      says={`${name}${owner ? ', ev sahibi' : ''}, ${state}`}
      style={[styles.column, abs(cx - COLUMN_W / 2, cy - FACE_SIZE / 2, COLUMN_W, FACE_SIZE + LABELS_H)]}
    >
      <View style={[styles.through, styles.column]}>
        <View style={round(FACE_SIZE)}>
          {speaking ? (
            <>
              <ExpandRing size={56} color={room.talk} style={abs(-5, -5)} />
              <ExpandRing size={56} color={room.talk} delay={700} style={abs(-5, -5)} />
              <View
                style={[
                  abs(-4, -4),
                  round(54),
                  styles.talkRing,
                  { borderColor: room.talk, boxShadow: `0 0 10px ${room.talk}` },
                ]}
              />
            </>
          ) : null}
          <RingAvatar
            size={FACE_SIZE}
            ring={me ? RING_ME : room.idle}
            inner={room.inner}
            photo={view.avatarUrl}
            shadow={speaking ? room.talk : null}
          />
          <View style={[styles.centred, styles.mic, { backgroundColor: micColors.bg, borderColor: micColors.edge }]}>
            <MicIcon size={11} color={micColors.color} off={mic === 'off'} />
          </View>
          {vip ? <VipBadge size="xs" style={styles.vip} /> : null}
          {ready ? <ReadyBadge size={19} edge={room.badgeEdge} style={styles.corner} /> : null}
        </View>
        <Labels
          name={name}
          look={me ? room.me : { pill: room.pill, edge: room.pillEdge, text: room.name }}
          owner={owner}
          textScale={textScale}
        >
          <HideInSmallLobbyScene>
            {speaking ? (
              <View style={styles.talk}>
                <WaveBars color={room.talk} count={4} height={8} />
                <SceneText style={[styles.state, { color: room.talkText }]}> {talkingText}</SceneText>
              </View>
            ) : (
              <SceneText style={[styles.state, { color: ready ? room.ready : room.wait }]}>
                {ready ? 'Hazır' : 'Bekliyor'}
              </SceneText>
            )}
          </HideInSmallLobbyScene>
        </Labels>
      </View>
      {onTap ? <SeatButton says={`Şikayet et: ${name}`} onPress={onTap} style={StyleSheet.absoluteFill} /> : null}
    </AccessibleSeat>
  );
}

/**
 * Maximum width of the plate with the name. It may be wider than the seat's column, because neighbouring seats are
 * further apart than this, or at different heights.
 */
const PLATE_W = 82;
/**
 * Subtracted twice from the plate's width to limit the name: 82 − 6 leaves 76, and 63 beside the
 * host's crown.
 */
const PLATE_PADDING = 3;
/** Width of the host's crown beside the name, including the gap between them. */
const CROWN_W = 13;

interface LabelsProps {
  name: string;
  /**
   * Borrows the shape of the room's own-player colours. Callers build the same three fields for
   * other players and for empty seats.
   */
  look: LobbyRoom['me'];
  owner?: boolean;
  textScale?: number;
  /** The state, shown under the name. */
  children: ReactNode;
}

/**
 * The scale is applied twice on purpose: the transform resizes the block, and the context tells
 * descendants the resulting scale. Inside a scene scaled to 0.8, a `textScale` of 1.25 gives them
 * 1.
 */
const Labels = ({ name, look, owner = false, textScale = 1, children }: LabelsProps) => (
  <LobbySceneScaleContext value={useContext(LobbySceneScaleContext) * textScale}>
    <View style={[styles.labels, { transform: [{ scale: textScale }] }]}>
      <View style={[styles.name, { backgroundColor: look.pill, borderColor: look.edge }]}>
        {owner ? <HostCrown size={11} /> : null}
        <ScenePlayerName
          name={name}
          maxWidth={PLATE_W - 2 * PLATE_PADDING - (owner ? CROWN_W : 0)}
          style={[styles.nameText, { color: look.text }]}
        />
      </View>
      {children}
    </View>
  </LobbySceneScaleContext>
);

/**
 * A missing handler disables the button and changes both the spoken and the visible text, so the
 * seat doesn't offer an invitation that can't be made.
 */
function EmptyVoiceSeat({ cx, cy, room: { empty }, textScale, onTap }: VoiceSeatProps) {
  return (
    <SeatButton
      says={onTap ? 'Boş koltuk, davet et' : 'Boş koltuk'}
      disabled={!onTap}
      hitSlop={4}
      onPress={onTap}
      style={[styles.column, abs(cx - COLUMN_W / 2, cy - FACE_SIZE / 2, COLUMN_W)]}
    >
      <View
        style={[
          styles.centred,
          styles.vacant,
          round(FACE_SIZE),
          { borderColor: empty.edge, backgroundColor: empty.bg },
        ]}
      >
        <PlusIcon size={20} color={empty.plus} />
      </View>
      <Labels
        name={onTap ? 'Davet et' : 'Bekleniyor'}
        look={{ pill: empty.pill, edge: empty.pillEdge, text: empty.pillText }}
        textScale={textScale}
      >
        <HideInSmallLobbyScene>
          <SceneText style={[styles.state, { color: empty.sub }]}>boş koltuk</SceneText>
        </HideInSmallLobbyScene>
      </Labels>
    </SeatButton>
  );
}

/**
 * `through` lets touches pass the drawing of a taken seat, which leaves them to the button laid
 * over it. `transformOrigin: 'top'` keeps the labels' upper edge in place, so enlarged text grows
 * downwards and not into the avatar.
 */
const styles = StyleSheet.create({
  through: { pointerEvents: 'none' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  labels: { width: PLATE_W, alignItems: 'center', marginTop: 4, transformOrigin: 'top' },
  vip: { position: 'absolute', left: -5, bottom: -2 },
  corner: { position: 'absolute', right: -5, bottom: -4 },
  column: { alignItems: 'center' },
  talkRing: { borderWidth: 2 },
  mic: { position: 'absolute', left: -6, top: -3, width: 18, height: 18, borderRadius: 9, borderWidth: 1 },
  name: {
    maxWidth: PLATE_W,
    height: 15,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: PLATE_PADDING,
    borderRadius: 8,
    borderWidth: 1,
  },
  nameText: { flexShrink: 1, fontSize: 9, fontWeight: '800' },
  state: { fontSize: 8, fontWeight: '700' },
  talk: { flexDirection: 'row', alignItems: 'center' },
  vacant: { borderWidth: 1.5, borderStyle: 'dashed' },
});
