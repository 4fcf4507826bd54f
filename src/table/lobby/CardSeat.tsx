import { type ReactNode, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import type { User } from '../../core/store/records';
import { sameData } from '../../core/store/sameData';
import { Spin } from '../../ui/loops';
import { memoWithStableCallbacks } from '../../ui/memoWithStableCallbacks';
import { VipBadge } from '../../ui/Vip';
import { useSeatSpeaking } from '../../voice/tableVoice';
import type { LobbySeat } from './lobbyFacts';
import { CheckIcon, PlusIcon } from './lobbyIcons';
import { abs, type LobbyFelt, RING_IDLE, RING_ME, RING_READY, round } from './lobbyLooks';
import { Dots, Pulse } from './lobbyMotion';
import {
  HideInSmallLobbyScene,
  LobbySceneScaleContext,
  ScenePlayerName,
  SceneText,
  useIsSmallLobbyScene,
} from './sceneParts';
import type { CardSeatPosition } from './seatGeometry';
import {
  AccessibleSeat,
  Glow,
  OwnerBadge,
  ReadyBadge,
  RingAvatar,
  SeatButton,
  SpeakingRing,
  useGuardedSeatTap,
  useSeatSounds,
} from './seatParts';

const GOLD_TEXT = '#FCE7B0';
const READY_TEXT = '#6EE7B7';

interface CardSeatProps {
  slot: CardSeatPosition;
  view: LobbySeat;
  look: LobbyFelt;
  /** At an empty seat, lets the player invite somebody or move there. At a taken seat, opens the report sheet. */
  onTap?: () => void;
  /** Whether this is the seat of the player's partner. */
  isPartner: boolean;
  /** Factor that enlarges the name and state in small drawings. */
  textScale?: number;
}

export const CardSeat = memoWithStableCallbacks(function CardSeat(props: CardSeatProps) {
  const { player, ready, bot, me } = props.view;
  useSeatSounds(player?.id, bot || ready, me);
  const onTap = useGuardedSeatTap(player?.id, props.onTap);
  return player ? <TakenCardSeat {...props} {...{ player, onTap }} /> : <EmptyCardSeat {...props} onTap={onTap} />;
}, sameData);

const isBig = (slot: CardSeatPosition) => slot.size >= 52;
/** Width of the column with the name and state if they are above or below the avatar. */
const LABELS_W = 90;
/** Width of the column with the name and state if they are beside the avatar. */
const SIDE_LABELS_W = 110;
const NAME_PADDING = 4;

const isBeside = ({ label }: CardSeatPosition) => label === 'left' || label === 'right';

/** Margin around the avatar that still accepts taps. */
const TAP_MARGIN = 6;
/** Size of the tap area around the name and state if they are above or below the avatar. */
const LABELS_TAP_W = 76;
const LABELS_TAP_H = 40;

/** Returns the area where a seat accepts taps: around the avatar, its name and its state. */
function seatBox(slot: CardSeatPosition) {
  const { ax, ay, size, label } = slot;
  if (isBeside(slot)) {
    const width = size + SIDE_LABELS_W + 2 * TAP_MARGIN;
    return abs(
      label === 'right' ? ax - TAP_MARGIN : ax + size + TAP_MARGIN - width,
      ay - TAP_MARGIN,
      width,
      size + 2 * TAP_MARGIN,
    );
  }
  const top = ay - (label === 'below' ? TAP_MARGIN : LABELS_TAP_H);
  return abs(ax + (size - LABELS_TAP_W) / 2, top, LABELS_TAP_W, size + LABELS_TAP_H + TAP_MARGIN);
}

interface LabelsProps {
  slot: CardSeatPosition;
  textScale?: number;
  children: ReactNode;
}

/** Places the name and state on their side of the avatar. */
function Labels({ slot, textScale = 1, children }: LabelsProps) {
  const { ax, ay, size, label } = slot;
  const big = isBig(slot);
  const gap = big ? 10 : 8;
  const position = {
    right: [abs(ax + size + gap, ay + (big ? 8 : 6), SIDE_LABELS_W), styles.toLeft],
    left: [abs(ax - gap - SIDE_LABELS_W, ay + (big ? 6 : 4), SIDE_LABELS_W), styles.toRight],
    below: [abs(ax + (size - LABELS_W) / 2, ay + size + 6, LABELS_W), styles.toMiddle],
    above: [abs(ax + (size - LABELS_W) / 2, ay - 35, LABELS_W, 29), styles.toMiddle, styles.toFace],
  }[label];
  // Keep the edge next to the avatar in place, so that enlarged labels don't cover the avatar.
  const transformOrigin = { right: 'left', left: 'right', below: 'top', above: 'bottom' }[label];
  return (
    <LobbySceneScaleContext value={useContext(LobbySceneScaleContext) * textScale}>
      <View aria-hidden style={[styles.labels, position, { transformOrigin, transform: [{ scale: textScale }] }]}>
        {children}
      </View>
    </LobbySceneScaleContext>
  );
}

function TakenCardSeat({ slot, view, look, isPartner, textScale, player, onTap }: CardSeatProps & { player: User }) {
  const { ax, ay, size } = slot;
  const { me, owner, vip } = view;
  const name = me ? 'Sen' : player.name;
  const ready = view.ready || view.bot;
  const speaking = useSeatSpeaking(player.id) === 'speaking';
  const big = isBig(slot);
  // In a small drawing, leave out the word for the state above and below avatars. There is little space for it, and the
  // avatar's badge shows the state too.
  const isShort = useIsSmallLobbyScene() && !isBeside(slot);
  const nameWidth = (isBeside(slot) ? SIDE_LABELS_W : LABELS_W) - 2 * NAME_PADDING;
  const badge = big ? 22 : 20;
  const ring = me ? RING_ME : RING_IDLE;
  const shadow = me ? '#F5B93E' : null;
  return (
    <>
      <View aria-hidden style={[styles.through, abs(ax, ay, size, size)]}>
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
      <Labels slot={slot} textScale={textScale}>
        <View style={[styles.name, big && styles.nameBig, { backgroundColor: look.pill }, me && styles.mine]}>
          <ScenePlayerName
            name={name}
            maxWidth={nameWidth}
            style={[styles.nameText, big && styles.nameTextBig, { color: me ? GOLD_TEXT : look.name }]}
          />
        </View>
        <SeatState slot={slot} ready={ready} isPartner={isPartner} color={look.name} isShort={isShort} />
      </Labels>
      <AccessibleSeat
        says={[name, isPartner && 'eşin', ready ? 'hazır' : 'bekliyor'].filter(Boolean).join(', ')}
        style={seatBox(slot)}
      >
        {onTap ? <SeatButton says={`Şikayet et: ${name}`} onPress={onTap} style={StyleSheet.absoluteFill} /> : null}
      </AccessibleSeat>
    </>
  );
}

interface SeatStateProps {
  slot: CardSeatPosition;
  ready: boolean;
  isPartner: boolean;
  color: string;
  /** Leaves out the word for the state. */
  isShort: boolean;
}

function SeatState({ slot, ready, isPartner, color, isShort }: SeatStateProps) {
  if (isShort && !isPartner) return null;
  const label = isShort ? '' : ready ? ' HAZIR' : 'BEKLİYOR';
  return (
    <View style={[styles.state, !isBeside(slot) && styles.wide]}>
      {ready && !isShort ? <CheckIcon size={9} width={4} color={READY_TEXT} /> : null}
      <SceneText
        style={[
          styles.stateText,
          isBig(slot) && styles.stateTextBig,
          { color: ready ? READY_TEXT : color },
          !ready && styles.dim,
        ]}
      >
        {[label, isPartner && 'EŞİN'].filter(Boolean).join(' · ')}
      </SceneText>
    </View>
  );
}

function EmptyCardSeat({ slot, look, isPartner, textScale, onTap }: CardSeatProps) {
  const { ax, ay, size } = slot;
  const big = isBig(slot);
  const isSmall = useIsSmallLobbyScene();
  const beside = isBeside(slot);
  const radius = size / 2 - 1;
  const spokenText = isPartner ? 'Eşinin koltuğu boş' : 'Boş koltuk';
  // Whether to show the text "Rakip bekleniyor" or "Eşin bekleniyor". A small drawing has no space for both this text
  // and the invite button.
  const hasAwaitedText = beside && !(onTap && isSmall);
  return (
    <>
      <View style={[styles.through, styles.centred, abs(ax, ay), round(size), { backgroundColor: look.pill }]}>
        <Pulse style={abs(-9, -9)}>
          <Glow size={size + 18} color={look.pale} style={styles.faint} />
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
      <Labels slot={slot} textScale={textScale}>
        {hasAwaitedText ? (
          <View style={[styles.name, styles.awaited, big && styles.nameBig, { backgroundColor: look.pill }]}>
            <SceneText style={[styles.awaitedText, { color: look.name }]}>
              {`${isPartner ? 'Eşin' : 'Rakip'} bekleniyor`}
            </SceneText>
            <Dots color={look.pale} />
          </View>
        ) : null}
        {onTap ? (
          <View style={[styles.invite, { backgroundColor: look.invitePill, borderColor: look.inviteEdge }]}>
            <SceneText style={styles.inviteText}>Davet et</SceneText>
          </View>
        ) : null}
        {beside || onTap ? null : (
          <View style={[styles.name, { backgroundColor: look.pill }]}>
            <SceneText style={[styles.awaitedText, { color: look.name }]}>Bekleniyor</SceneText>
          </View>
        )}
        {beside ? null : (
          <HideInSmallLobbyScene>
            <SceneText style={[styles.stateText, styles.dim, { color: look.name }]}>BOŞ</SceneText>
          </HideInSmallLobbyScene>
        )}
      </Labels>
      {onTap ? (
        <SeatButton says={`${spokenText}, arkadaşını davet et`} onPress={onTap} style={seatBox(slot)} />
      ) : (
        <AccessibleSeat says={spokenText} style={seatBox(slot)} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  through: { pointerEvents: 'none' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  faint: { opacity: 0.65 },
  labels: { gap: 1, pointerEvents: 'none' },
  toLeft: { alignItems: 'flex-start' },
  toRight: { alignItems: 'flex-end' },
  toMiddle: { alignItems: 'center' },
  toFace: { justifyContent: 'flex-end' },
  name: { height: 18, maxWidth: '100%', justifyContent: 'center', paddingHorizontal: NAME_PADDING, borderRadius: 10 },
  nameBig: { height: 20 },
  mine: { backgroundColor: 'rgba(245,197,66,0.24)' },
  nameText: { fontSize: 10.5, fontWeight: '800' },
  nameTextBig: { fontSize: 11.5 },
  state: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 2 },
  // The state of a partner also contains the word "EŞİN", so it can be wider than the space under an avatar.
  wide: { marginHorizontal: -20 },
  stateText: { fontSize: 8.5, lineHeight: 10, fontWeight: '900', letterSpacing: 0.5 },
  stateTextBig: { fontSize: 9.5, lineHeight: 12 },
  dim: { opacity: 0.7 },
  vip: { position: 'absolute', left: -5, bottom: -2 },
  corner: { position: 'absolute', right: -5, bottom: -4 },
  waiting: { width: 24, height: 16, alignItems: 'center', justifyContent: 'center', borderRadius: 8 },
  waitingBig: { width: 26, height: 17, borderRadius: 9 },
  awaited: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: 7 },
  awaitedText: { fontSize: 9.5, fontWeight: '700' },
  invite: { height: 18, justifyContent: 'center', paddingHorizontal: 10, borderRadius: 9, borderWidth: 1 },
  inviteText: { color: '#FFFFFF', fontSize: 9.5, fontWeight: '900' },
});
