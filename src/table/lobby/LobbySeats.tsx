import { type ReactNode, useMemo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import type { User } from '../../core/records';
import { VipBadge } from '../../ui/Vip';
import { useSeatSpeaking, useTableVoice } from '../../voice/tableVoice';
import type { LobbySeat } from './lobbyControls';
import { CheckIcon, HostCrown, MicIcon, PlusIcon } from './lobbyIcons';
import { abs, type LobbyFelt, type LobbyRoom, RING_IDLE, RING_ME, RING_READY, round } from './lobbyLooks';
import { Dots, ExpandRing, Pulse, Spin, WaveBars } from './lobbyMotion';
import { SceneText } from './sceneParts';
import type { CardSlot } from './seatGeometry';
import { Glow, OwnerBadge, ReadyBadge, RingAvatar, SpeakingRing, useSeatSounds } from './seatParts';

export { TALK_GREEN } from './lobbyLooks';
export { cardSlots, roomSpots } from './seatGeometry';
export { Glow } from './seatParts';

const GOLD_TEXT = '#FCE7B0';
const READY_TEXT = '#6EE7B7';

interface CardSeatProps {
  slot: CardSlot;
  view: LobbySeat;
  look: LobbyFelt;
  /** Somebody taps the empty seat. */
  onEmpty?: () => void;
  /** Said after the player's state. */
  note?: string;
}

/** A seat at a card table. */
export function CardSeat(props: CardSeatProps) {
  const { player, ready, bot, me } = props.view;
  useSeatSounds(player?.id, ready || bot, me);
  return player ? <TakenCardSeat {...props} player={player} /> : <EmptyCardSeat {...props} />;
}

const isBig = (slot: CardSlot) => slot.size >= 52;

interface LabelsProps {
  slot: CardSlot;
  children: ReactNode;
}

/** The block with name and state on its side of the face. */
function Labels({ slot: { ax, ay, size, label }, children }: LabelsProps) {
  const big = size >= 52;
  const gap = big ? 10 : 8;
  const place = {
    right: [abs(ax + size + gap, ay + (big ? 8 : 6), 110), styles.toLeft],
    left: [abs(ax - gap - 110, ay + (big ? 6 : 4), 110), styles.toRight],
    below: [abs(ax + size / 2 - 38, ay + size + 6, 76), styles.toMiddle],
    above: [abs(ax + size / 2 - 38, ay - 35, 76), styles.toMiddle],
  }[label];
  return <View style={[styles.labels, place]}>{children}</View>;
}

function TakenCardSeat({ slot, view, look, note, player }: CardSeatProps & { player: User }) {
  const { ax, ay, size } = slot;
  const { me, owner, vip } = view;
  const name = me ? 'Sen' : player.name;
  const ready = view.ready || view.bot;
  const speaking = useSeatSpeaking(player.id) === 'speaking';
  const big = isBig(slot);
  const badge = big ? 22 : 20;
  const ring = me ? RING_ME : RING_IDLE;
  const shadow = me ? '#F5B93E' : null;
  return (
    <>
      <View
        accessible
        accessibilityLabel={`${name}, ${ready ? 'hazır' : 'bekliyor'}`}
        style={[styles.through, abs(ax, ay, size, size)]}
      >
        {me && ready ? (
          <Pulse duration={2200} style={abs(-10, -10)}>
            <Glow size={size + 20} color="#34D399" />
          </Pulse>
        ) : null}
        <RingAvatar
          size={size}
          ring={ready ? RING_READY : ring}
          inner={look.inner}
          photo={view.avatarUrl}
          shadow={ready ? '#34D399' : shadow}
        />
        {speaking ? <SpeakingRing size={size} /> : null}
        {owner ? <OwnerBadge size={badge} style={abs(-6, -6)} /> : null}
        {vip ? <VipBadge size="xs" style={styles.vip} /> : null}
        {ready ? (
          <ReadyBadge size={badge} edge={look.badgeEdge} style={styles.corner} />
        ) : (
          <View style={[styles.waiting, styles.corner, big && styles.waitingBig, { backgroundColor: look.inner }]}>
            <Dots color={me ? '#FFD35E' : '#E8F0FF'} />
          </View>
        )}
      </View>
      <Labels slot={slot}>
        <View style={[styles.name, big && styles.nameBig, { backgroundColor: look.pill }, me && styles.mine]}>
          <SceneText
            numberOfLines={1}
            style={[styles.nameText, big && styles.nameTextBig, { color: me ? GOLD_TEXT : look.name }]}
          >
            {name}
          </SceneText>
        </View>
        <View style={styles.state}>
          {ready ? <CheckIcon size={9} width={4} color={READY_TEXT} /> : null}
          <SceneText
            style={[
              styles.stateText,
              big && styles.stateTextBig,
              { color: ready ? READY_TEXT : look.name },
              !ready && styles.dim,
            ]}
          >
            {ready ? ' HAZIR' : 'BEKLİYOR'}
            {note ? ` · ${note}` : ''}
          </SceneText>
        </View>
      </Labels>
    </>
  );
}

function EmptyCardSeat({ slot, look, onEmpty }: CardSeatProps) {
  const { ax, ay, size, label } = slot;
  const big = isBig(slot);
  const beside = label === 'left' || label === 'right';
  const radius = size / 2 - 1;
  return (
    <>
      <View style={[styles.through, styles.centred, abs(ax, ay), round(size), { backgroundColor: look.pill }]}>
        <Pulse style={abs(-9, -9)}>
          <Glow size={size + 18} color={look.pale} />
        </Pulse>
        <Spin style={StyleSheet.absoluteFill}>
          <Svg width={size} height={size}>
            <Circle
              cx={size / 2}
              cy={size / 2}
              r={radius}
              fill="none"
              stroke={look.pale}
              strokeWidth={1.8}
              strokeDasharray={[4, 6]}
              strokeLinecap="round"
            />
          </Svg>
        </Spin>
        <PlusIcon size={big ? 22 : 20} color={look.pale} />
      </View>
      <Labels slot={slot}>
        {beside ? (
          <View style={[styles.name, styles.awaited, big && styles.nameBig, { backgroundColor: look.pill }]}>
            <SceneText style={[styles.awaitedText, { color: look.name }]}>Rakip bekleniyor</SceneText>
            <Dots color={look.pale} />
          </View>
        ) : null}
        {onEmpty ? (
          <View style={[styles.invite, { backgroundColor: look.invitePill, borderColor: look.inviteEdge }]}>
            <SceneText style={styles.inviteText}>Davet et</SceneText>
          </View>
        ) : null}
        {beside || onEmpty ? null : (
          <View style={[styles.name, { backgroundColor: look.pill }]}>
            <SceneText style={[styles.awaitedText, { color: look.name }]}>Bekleniyor</SceneText>
          </View>
        )}
        {beside ? null : <SceneText style={[styles.stateText, styles.dim, { color: look.name }]}>BOŞ</SceneText>}
      </Labels>
      {onEmpty ? <EmptySeatTouch slot={slot} onPress={onEmpty} /> : null}
    </>
  );
}

/** A phone gives no touches to what reaches out of its holder, so these lie beside the seat's drawing. */
function EmptySeatTouch({ slot, onPress }: { slot: CardSlot; onPress: () => void }) {
  const { ax, ay, size, label } = slot;
  const gap = isBig(slot) ? 10 : 8;
  const labels = {
    right: abs(ax + size + gap, ay, 110, size),
    left: abs(ax - gap - 110, ay, 110, size),
    below: abs(ax + size / 2 - 38, ay + size, 76, 40),
    above: abs(ax + size / 2 - 38, ay - 40, 76, 40),
  }[label];
  return (
    <>
      <Pressable accessible={false} focusable={false} importantForAccessibility="no" onPress={onPress} style={labels} />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Boş koltuk, arkadaşını davet et"
        onPress={onPress}
        style={[abs(ax - 6, ay - 6), round(size + 12)]}
      />
    </>
  );
}

interface VoiceSeatProps {
  /** The middle of the face. */
  cx: number;
  cy: number;
  view: LobbySeat;
  room: LobbyRoom;
  tableId?: string;
  onEmpty?: () => void;
}

const FACE = 46;
const COLUMN = 72;

/** A seat in a voice room. */
export function VoiceSeat(props: VoiceSeatProps) {
  const { player, ready, me } = props.view;
  useSeatSounds(player?.id, ready, me);
  return player ? <TakenVoiceSeat {...props} player={player} /> : <EmptyVoiceSeat {...props} />;
}

type MicState = 'speaking' | 'on' | 'off';

function useMicState(playerId: string, me: boolean, tableId: string | undefined): MicState {
  const heard = useSeatSpeaking(playerId);
  const myMic = useTableVoice((voice) =>
    Boolean(tableId && voice.tableId === tableId && voice.status === 'on' && voice.mode === 'talk' && voice.micOn),
  );
  if (heard === 'speaking') return 'speaking';
  return (me ? myMic : heard === 'listening') ? 'on' : 'off';
}

function TakenVoiceSeat({ cx, cy, view, room, tableId, player }: VoiceSeatProps & { player: User }) {
  const { me, owner, ready, vip } = view;
  const name = me ? 'Sen' : player.name;
  const mic = useMicState(player.id, me, tableId);
  const speaking = mic === 'speaking';
  const badge = useMemo(() => {
    if (mic === 'speaking') return { bg: room.talk, edge: room.talk, color: room.dark ? '#121C33' : '#0B2A18' };
    return mic === 'on' ? room.mic : room.micOff;
  }, [mic, room]);
  const state = speaking ? 'konuşuyor' : ready ? 'hazır' : 'bekliyor';
  return (
    <View
      accessible
      accessibilityLabel={`${name}${owner ? ', ev sahibi' : ''}, ${state}`}
      style={[styles.through, styles.column, abs(cx - COLUMN / 2, cy - FACE / 2, COLUMN)]}
    >
      <View style={round(FACE)}>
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
          size={FACE}
          ring={me ? RING_ME : room.idle}
          inner={room.inner}
          photo={view.avatarUrl}
          shadow={speaking ? room.talk : null}
        />
        <View style={[styles.centred, styles.mic, { backgroundColor: badge.bg, borderColor: badge.edge }]}>
          <MicIcon size={11} color={badge.color} off={mic === 'off'} />
        </View>
        {vip ? <VipBadge size="xs" style={styles.vip} /> : null}
        {ready ? <ReadyBadge size={19} edge={room.badgeEdge} style={styles.corner} /> : null}
      </View>
      <View
        style={[
          styles.voiceName,
          { backgroundColor: me ? room.me.pill : room.pill, borderColor: me ? room.me.edge : room.pillEdge },
        ]}
      >
        {owner ? <HostCrown size={11} /> : null}
        <SceneText numberOfLines={1} style={[styles.voiceNameText, { color: me ? room.me.text : room.name }]}>
          {name}
        </SceneText>
      </View>
      {speaking ? (
        <View style={styles.talk}>
          <WaveBars color={room.talk} count={4} height={8} />
          <SceneText style={[styles.voiceState, { color: room.talkText }]}> konuşuyor</SceneText>
        </View>
      ) : (
        <SceneText style={[styles.voiceState, { color: ready ? room.ready : room.wait }]}>
          {ready ? 'Hazır' : 'Bekliyor'}
        </SceneText>
      )}
    </View>
  );
}

function EmptyVoiceSeat({ cx, cy, room: { empty }, onEmpty }: VoiceSeatProps) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={onEmpty ? 'Boş koltuk, davet et' : 'Boş koltuk'}
      disabled={!onEmpty}
      hitSlop={4}
      onPress={onEmpty}
      style={[styles.column, abs(cx - COLUMN / 2, cy - FACE / 2, COLUMN)]}
    >
      <View
        style={[styles.centred, styles.vacant, round(FACE), { borderColor: empty.edge, backgroundColor: empty.bg }]}
      >
        <PlusIcon size={20} color={empty.plus} />
      </View>
      <View style={[styles.voiceName, { backgroundColor: empty.pill, borderColor: empty.pillEdge }]}>
        <SceneText style={[styles.voiceNameText, { color: empty.pillText }]}>
          {onEmpty ? 'Davet et' : 'Bekleniyor'}
        </SceneText>
      </View>
      <SceneText style={[styles.voiceState, { color: empty.sub }]}>boş koltuk</SceneText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  through: { pointerEvents: 'none' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  labels: { gap: 3, pointerEvents: 'none' },
  toLeft: { alignItems: 'flex-start' },
  toRight: { alignItems: 'flex-end' },
  toMiddle: { alignItems: 'center' },
  name: { height: 18, maxWidth: 110, justifyContent: 'center', paddingHorizontal: 8, borderRadius: 10 },
  nameBig: { height: 20 },
  mine: { backgroundColor: 'rgba(245,197,66,0.24)' },
  nameText: { fontSize: 10.5, fontWeight: '800' },
  nameTextBig: { fontSize: 11.5 },
  state: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 2 },
  stateText: { fontSize: 8.5, fontWeight: '900', letterSpacing: 0.5 },
  stateTextBig: { fontSize: 9.5 },
  dim: { opacity: 0.7 },
  vip: { position: 'absolute', left: -5, bottom: -2 },
  corner: { position: 'absolute', right: -5, bottom: -4 },
  waiting: { width: 24, height: 16, alignItems: 'center', justifyContent: 'center', borderRadius: 8 },
  waitingBig: { width: 26, height: 17, borderRadius: 9 },
  awaited: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: 7 },
  awaitedText: { fontSize: 9.5, fontWeight: '700' },
  invite: { height: 18, justifyContent: 'center', paddingHorizontal: 10, borderRadius: 9, borderWidth: 1 },
  inviteText: { color: '#FFFFFF', fontSize: 9.5, fontWeight: '900' },
  column: { alignItems: 'center' },
  talkRing: { borderWidth: 2 },
  mic: { position: 'absolute', left: -6, top: -3, width: 18, height: 18, borderRadius: 9, borderWidth: 1 },
  voiceName: {
    maxWidth: 70,
    height: 15,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    marginTop: 4,
    paddingHorizontal: 6,
    borderRadius: 8,
    borderWidth: 1,
  },
  voiceNameText: { flexShrink: 1, fontSize: 9, fontWeight: '800' },
  voiceState: { fontSize: 8, fontWeight: '700' },
  talk: { flexDirection: 'row', alignItems: 'center' },
  vacant: { borderWidth: 1.5, borderStyle: 'dashed' },
});
