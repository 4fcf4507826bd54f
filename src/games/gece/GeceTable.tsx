/*
 * Draws the whole table for one seat. `GeceTable` passes the incoming view through the spoiler
 * filter, and `useTable` collects moves, voice, chat and the private cover of the role card in one
 * `table` object. Either `Portrait` or `Landscape` then arranges the same parts (header, ring,
 * action bar, role card, chat) from that view and object. A press on a seat goes back through
 * `table.press`, and the ready button sends its action directly.
 */
import { type ReactNode, useCallback, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useGameSession } from '../../core/service/gameSession';
import { Countdown } from '../../table/match/countdown';
import { AppGradient } from '../../ui/AppGradient';
import { ActionBar } from '../social/ActionBar';
import {
  ChatButton,
  ChatOverlay,
  ChatPanel,
  type ChatPanelProps,
  TABLE_CHAT_PREVIEW_DIMENSIONS,
  TableChatPreview,
} from '../social/ChatPanel';
import { InfoPill } from '../social/InfoPill';
import { MoonIcon, PeopleIcon, SunIcon, VoteIcon } from '../social/icons';
import { usePlayersWithDistinctNames } from '../social/namesakes';
import { PhaseHeader } from '../social/PhaseHeader';
import { PlayerRing } from '../social/PlayerRing';
import { computeRingContentCentreY, maxRingContentWidth, type RingGeometry } from '../social/ringLayout';
import { SideColumn } from '../social/SideColumn';
import type { SocialSeatData } from '../social/SocialSeat';
import { sendActionForCurrentStep } from '../social/sendActionForCurrentStep';
import { useChatPanel, useSocialChat } from '../social/socialChat';
import {
  frameStyle,
  portraitSeatScale,
  portraitTableScale,
  socialLandscapeLayout,
  type TableViewport,
  useTableViewport,
} from '../social/socialLayout';
import { useSocialVoice } from '../social/socialVoice';
import { DARK_TONE as TONE } from '../social/tones';
import { usePrivateMarks } from '../social/usePrivateMarks';
import { MicButton, MuteOthersButton, PttModeSwitch } from '../social/VoiceControls';
import { GeceCenter } from './GeceCenter';
import { BatIcon, RoleIcon } from './RoleArt';
import { GeceRoleCard, ROLE_CARD_H, ROLE_CARD_W } from './RoleCard';
import { type GeceView, geceVampiresLeft, geceVoteLeaders } from './rules/view';
import { GeceSky, GeceVillage } from './Scenery';
import { useGeceMoves } from './useGeceMoves';
import { useSpoilerFreeView } from './useSpoilerFreeView';
import {
  briefActionBarTexts,
  getActionBarTexts,
  getSpokenSeatLabel,
  nightNews,
  phaseHint,
  phaseTag,
  phaseTitle,
  phaseTotalMs,
  seatSub,
} from './viewTexts';

/**
 * Height of the lower part of a portrait table at scale 1. The bottom inset of the screen is added
 * to it unscaled.
 */
const BOTTOM_H = 132;
const BAR_H = 56;
/**
 * Space between the keyboard and the chat in screen points. Unlike the other sizes here, it does
 * not grow with the table scale.
 */
const KEYBOARD_GAP = 8;
/**
 * Offsets from the top of the lower part of a portrait table. The first two are small, so that the edge of the screen
 * cuts off neither the role and its task nor the two lines below the microphone.
 */
const CARD_TOP = 12;
const MIC_TOP = 12;
const TOOLS_TOP = 22;

/** The table as one seat sees it, with three columns in landscape and in short windows, and otherwise a single one. */
export function GeceTable({ view: latestView }: { view: GeceView }) {
  // Everything below draws from this filtered view, not from `latestView`. A part that read the
  // latest one could show a result before the rest of the table does.
  const view = useSpoilerFreeView(latestView);
  const { root, landscape, ...frame } = useTableViewport();
  // This hook runs above the choice of layout on purpose. Turning the phone swaps one layout
  // component for the other and mounts it anew, so an open chat or a chosen seat kept inside a
  // layout would be lost.
  const table = useTable(view, landscape, frame.keyboard.open);
  const seats = usePlayersWithDistinctNames(view.seats);
  // The memo keeps one object for the same view and seats. `Ring` builds its seat list from this
  // object, so a fresh copy on every render would rebuild that list each time.
  const namedView = useMemo(() => ({ ...view, seats }), [view, seats]);
  const Layout = landscape ? Landscape : Portrait;
  return (
    <View {...root} style={styles.fill}>
      <Layout {...frame} table={table} view={namedView} />
    </View>
  );
}

/**
 * Gathers the hooks that the parts of the table share. It gets the view before the names are made
 * distinct, while the layouts draw the view with the distinct names.
 */
function useTable(view: GeceView, landscape: boolean, typing: boolean) {
  const { seats, myRole, myAlive, matchOver } = view;
  // An empty or missing id in the session falls back to the id in the view, so voice and chat use
  // the same table id.
  const tableId = useGameSession((session) => session.tableId) || view.tableId;
  // A dead player stays silent until the match is over, and then may talk again. Without a role
  // the answer is false in both cases.
  const canTalk = myRole !== null && (myAlive || matchOver);
  const voice = useSocialVoice(tableId, canTalk);
  const moves = useGeceMoves(view);
  // `sight` is what the chat has to make way for: the choice of a seat, or the card in the middle of the table.
  const hasToChoose = Boolean(moves.legal?.seats.length);
  // In 'day' with no seat to choose this is undefined. In 'reveal' it is 'reveal', and moving on
  // to 'hunter' changes the value, so the chat hook can tell one reason to make way from the next.
  const sight = CENTRE_PHASES.includes(view.phase) || hasToChoose ? view.phase : undefined;
  // This has to come before `useSocialChat`, which needs `chatOpen`.
  const { chatOpen, wasOpened, gaveWay, toggleChat, closeChat } = useChatPanel(!voice.ready, sight, typing);
  // In landscape the side column shows the chat without any button, so the chat counts as open
  // there even when `chatOpen` is false.
  const chat = useSocialChat(tableId, seats, chatOpen || landscape);
  // `lastWords` feeds the short preview inside the ring. It is empty outside 'day' and 'vote', and
  // also when the chat itself is on the screen, so the same lines do not appear twice.
  return {
    ...moves,
    voice,
    chat,
    lastWords: TALK_PHASES.includes(view.phase) && !chatOpen && !landscape ? chat.lines : [],
    chatOpen,
    wasOpened,
    gaveWay,
    toggleChat,
    closeChat,
    own: usePrivateMarks(),
  };
}

/**
 * Derived from the hook, so a field added to its result reaches the parts without a second
 * declaration.
 */
type Table = ReturnType<typeof useTable>;

/**
 * `root` and `landscape` are left out because `GeceTable` uses them itself, for the outer view and
 * for the choice of layout.
 */
interface LayoutProps extends Omit<TableViewport, 'root' | 'landscape'> {
  view: GeceView;
  table: Table;
}

function Portrait({ view, table, area, insets, keyboard }: LayoutProps) {
  const { voice, chat, chatOpen, toggleChat } = table;
  const s = portraitTableScale(area);
  // The ring has its own scale, derived from the table scale and the area, so seats and their
  // limits use `r` while the header, bar and buttons use `s`.
  const r = portraitSeatScale(s, area);
  // With `s` at 1 and a bottom inset of 34 this is 166, and the chat then sits 232 above the
  // bottom edge. With a keyboard that overlaps by 300, the chat sits at 308 instead and the rest
  // of the table stays where it is.
  const bottom = BOTTOM_H * s + insets.bottom;
  // The keyboard covers the lower part of the table, and only the chat moves above it.
  const chatBottom = keyboard.open ? keyboard.overlap + KEYBOARD_GAP : bottom + 66 * s;
  return (
    <>
      <GeceSky width={area.w} height={area.h} scale={s} night={isNight(view)} />
      <Shade height={bottom + 40 * s} />
      <View style={[styles.column, area.area ? { height: area.h } : styles.fill]}>
        <View style={{ paddingHorizontal: 12 * s, paddingTop: 4 * s, gap: 8 * s }}>
          <Header view={view} scale={s} />
          <View style={[styles.row, { gap: 6 * s }]}>
            <News view={view} scale={s} />
            <Counts view={view} scale={s} />
          </View>
        </View>
        <Ring
          view={view}
          table={table}
          scale={r}
          avatar={58 * r}
          maxRx={140 * r}
          maxRy={165 * r}
          middleH={TABLE_CHAT_PREVIEW_DIMENSIONS.height * r}
          middleW={TABLE_CHAT_PREVIEW_DIMENSIONS.width * r}
        />
        <View style={{ minHeight: BAR_H * s, marginHorizontal: 12 * s, marginBottom: 4 * s }}>
          <Bar view={view} table={table} scale={s} />
        </View>
        <View style={{ height: bottom }}>
          <View style={[styles.spot, { left: 16 * s, top: CARD_TOP * s }]}>
            <RoleCard view={view} table={table} scale={s} isPartlyHidden />
          </View>
          <View style={[styles.mic, { top: MIC_TOP * s }]}>
            <MicButton
              voice={voice}
              tone={TONE}
              size={76 * s}
              scale={s}
              noteWidth={160 * s}
              labelWidth={MIC_LABEL_W * s}
            />
          </View>
          <View style={[styles.tools, { right: 16 * s, top: TOOLS_TOP * s, width: 124 * s, gap: 10 * s }]}>
            <View style={[styles.row, { gap: 10 * s }]}>
              <ChatButton tone={TONE} scale={s} open={chatOpen} unread={chat.unread} onPress={toggleChat} />
              <MuteOthersButton voice={table.voice} tone={TONE} scale={s} />
            </View>
            <PttModeSwitch voice={table.voice} tone={TONE} scale={s} />
          </View>
        </View>
      </View>
      <ChatOverlay open={chatOpen} gaveWay={table.gaveWay} style={{ left: 12 * s, right: 12 * s, bottom: chatBottom }}>
        <Chat table={table} scale={s} onClose={table.closeChat} wasOpened={table.wasOpened} />
      </ChatOverlay>
    </>
  );
}

/**
 * Decides the night look of the sky. The village in the ring has its own, wider test: it is also
 * dimmed in 'morning', 'reveal', 'hunter' and 'over'.
 */
const isNight = ({ phase }: GeceView) => phase === 'role' || phase === 'night';

/**
 * Width of the text below the microphone. With the default width, the text could cover part of the switch beside it.
 */
const MIC_LABEL_W = 118;
/** In a narrower header, the longest phase name and the clock leave no space for an icon. */
const NARROW_HEADER_W = 230;
/** Height reserved for the header and the pills above the role card */
const INFO_H = 134;

function Landscape({ view, table, area, insets }: LayoutProps) {
  // The layout reserves space for the action bar according to this flag, so the boxes change when
  // the bar's texts come or go.
  const hasBar = getActionBarTexts(view, table.pick) !== null;
  const { w, h, visibleH } = area;
  // The dependencies are the single numbers of the area, so a new `area` object with equal sizes
  // does not compute the boxes again.
  const boxes = useMemo(
    () => socialLandscapeLayout({ width: w, height: h, visibleH, insets, bar: hasBar }),
    [w, h, visibleH, insets, hasBar],
  );
  const { s, r, left, ring, right } = boxes;
  // Height that remains for the role card below the header and the pills.
  const cardSpaceH = left.h - INFO_H * s;
  // The card shrinks to the space but does not grow beyond the table scale. Dividing by 160
  // instead of the card's 152 leaves a small margin. With `s` at 1 and 116 points of space the
  // scale is 0.725, so the card is 110.2 high and starts 2.9 below the pills. Under 80 points the
  // lower limit of 0.5 applies, and the `Math.max(0, …)` in the position keeps the card from
  // moving up over the pills.
  const cardScale = Math.max(0.5, Math.min(s, cardSpaceH / 160));
  const cardPosition = {
    left: left.x + (left.w - ROLE_CARD_W * cardScale) / 2,
    top: left.y + INFO_H * s + Math.max(0, (cardSpaceH - ROLE_CARD_H * cardScale) / 2),
  };
  // Later siblings lie on top, so the ring comes before the left column. That column lets touches
  // through its empty areas, because it may lie over seats.
  return (
    <>
      {/* The moon is beside the players, because the chat would cover its usual place. */}
      <GeceSky width={w} height={h} scale={s} night={isNight(view)} moonX={right.x - 32 * s} moonY={28 * s} />
      <Shade height={0.45 * h} />
      <View style={[frameStyle(ring)]}>
        <Ring view={view} table={table} scale={r} avatar={52 * r} />
      </View>
      <View style={[frameStyle(left), styles.through, { gap: 6 * s }]}>
        <Header view={view} scale={s} compact narrow={left.w < NARROW_HEADER_W * s} />
        <View style={[styles.row, { gap: 6 * s }]}>
          <Counts view={view} scale={s} />
        </View>
        <View style={styles.row}>
          <News view={view} scale={s} />
        </View>
      </View>
      <View style={[styles.spot, cardPosition]}>
        <RoleCard view={view} table={table} scale={cardScale} />
      </View>
      <SideColumn
        boxes={boxes}
        tone={TONE}
        voice={table.voice}
        bar={<Bar view={view} table={table} scale={s} narrow />}
        chat={<Chat table={table} scale={s} fill={boxes.chat.h} />}
      />
    </>
  );
}

interface PartProps {
  view: GeceView;
  scale: number;
}

interface TablePartProps {
  table: Table;
  scale: number;
}

/** Darkens the bottom of the table, so the texts there stay readable. */
const Shade = ({ height }: { height: number }) => (
  <AppGradient
    colors={['rgba(6,5,18,0)', 'rgba(6,5,18,0.82)', 'rgba(6,5,18,0.95)']}
    locations={[0, 0.45, 1]}
    style={[styles.shade, { height }]}
  />
);

const INDIGO = ['#818CF8', '#312E81'];
const ROSE = ['#F43F5E', '#9F1239'];
const SUNRISE = ['#FDBA74', '#F97316', '#BE123C'];

/**
 * 'day' and 'morning' reach the default case and get the sun. In 'over', a winner other than
 * 'vampires', or none, gives the villager icon.
 */
function phaseSign({ phase, winner }: GeceView, size: number): { icon: ReactNode; iconColors: string[] } {
  switch (phase) {
    case 'role':
    case 'night':
      return { icon: <MoonIcon size={size} color="#FFFFFF" />, iconColors: INDIGO };
    case 'vote':
    case 'reveal':
      return { icon: <VoteIcon size={size} />, iconColors: ROSE };
    case 'hunter':
      return { icon: <RoleIcon role="hunter" size={size} />, iconColors: ['#FDBA74', '#9A3412'] };
    case 'over':
      return winner === 'vampires'
        ? { icon: <RoleIcon role="vampire" size={size} />, iconColors: ROSE }
        : { icon: <RoleIcon role="villager" size={size} />, iconColors: ['#FBBF24', '#B45309'] };
    default:
      return { icon: <SunIcon size={1.15 * size} color="#FFFFFF" />, iconColors: SUNRISE };
  }
}

/**
 * At 'over' the countdown gets no deadline, because no further step is timed. The icon is made
 * outside the countdown's render function, so a new `left` value reuses it.
 */
function Header({ view, scale, compact = false, narrow }: PartProps & { compact?: boolean; narrow?: boolean }) {
  const sign = phaseSign(view, (compact ? 17 : 22) * scale);
  return (
    <Countdown deadline={view.phase === 'over' ? null : view.deadline} serverNow={view.serverNow}>
      {(left) => (
        <PhaseHeader
          tone={TONE}
          scale={scale}
          compact={compact}
          narrow={narrow}
          {...sign}
          tag={phaseTag(view)}
          title={phaseTitle(view)}
          hint={phaseHint(view)}
          leftMs={left}
          totalMs={phaseTotalMs(view)}
        />
      )}
    </Countdown>
  );
}

const News = ({ view, scale }: PartProps) => (
  <InfoPill flex tone={TONE} scale={scale} icon={<MoonIcon size={13 * scale} />} {...nightNews(view)} />
);

/**
 * A fragment, not a row of its own, so both pills become direct children of the caller's row and
 * take its gap. The first reads like 5/8: players alive out of all seats.
 */
const Counts = ({ view, scale }: PartProps) => (
  <>
    <InfoPill
      tone={TONE}
      scale={scale}
      icon={<PeopleIcon size={12 * scale} />}
      text={`${view.aliveCount}/${view.seats.length}`}
    />
    <InfoPill
      tone={TONE}
      scale={scale}
      icon={<BatIcon width={14 * scale} />}
      text={`${geceVampiresLeft(view)} vampir`}
      bg="rgba(159,18,57,0.5)"
      border="rgba(253,164,175,0.35)"
      color="#FFE4E6"
    />
  </>
);

/**
 * The limits are optional: portrait passes them, while landscape gives just the avatar size and
 * leaves the rest to `PlayerRing`.
 */
interface RingProps extends PartProps {
  table: Table;
  avatar: number;
  maxRx?: number;
  maxRy?: number;
  middleH?: number;
  middleW?: number;
}

/**
 * Used in two places that must agree. In these phases `Ring` puts `GeceCenter` in the middle, and
 * `useTable` makes the chat give way to it. In other phases the middle holds the chat preview,
 * which has no lines at 'night' because `TALK_PHASES` leaves that phase out.
 */
const CENTRE_PHASES = ['role', 'morning', 'reveal', 'hunter', 'over'];
const TALK_PHASES = ['day', 'vote'];

function Ring({ view, table, scale, ...sizes }: RingProps) {
  const { legal, pick, press, lastWords } = table;
  const { phase } = view;
  const seats = useMemo(() => seatsOf(view, legal, pick), [view, legal, pick]);
  // The callback depends on scale and phase alone, so a new vote or pick does not hand the ring a
  // new function for the village.
  const village = useCallback(
    ({ cx, cy, rx, ry, seatW, seatH }: RingGeometry) => {
      // Takes the smallest of the full size, the free width between the seats and the free height
      // turned into a width by 180/160, the proportions of the drawing. At scale 1 with `rx` 100,
      // `ry` 150, `seatW` 70 and `seatH` 90 the candidates are 180, 130 and 236.25, so the village
      // is 130 wide.
      const maxSize = Math.min(180 * scale, 2 * rx - seatW, ((2 * ry - seatH) * 180) / 160);
      // The lower limit wins over the free space, so in a very tight ring the village may reach
      // behind the seats instead of vanishing. A negative result is ruled out in the same way.
      const size = Math.max(80 * scale, maxSize);
      return (
        <View style={[styles.spot, { left: cx - size / 2, top: cy - (size * 80) / 180 }]}>
          <GeceVillage size={size} night={phase !== 'day' && phase !== 'vote'} />
        </View>
      );
    },
    [scale, phase],
  );
  // The box takes the full inner width and height of the ring. Its style ignores touches, so it
  // cannot block a seat that it overlaps.
  const centre = ({ cx, cy, w, h }: RingGeometry) => (
    <View style={[styles.centre, { left: cx - w / 2, top: cy - h / 2, width: w, height: h }]}>
      <GeceCenter view={view} scale={scale} />
    </View>
  );
  // The height is fixed first, because the width that fits inside the ring and the centre both
  // depend on it. If the preview wants 160 but the ring leaves 140, it becomes 140 wide and starts
  // 70 left of the centre.
  const messages = (ring: RingGeometry) => {
    const height = TABLE_CHAT_PREVIEW_DIMENSIONS.height * scale;
    const width = Math.min(TABLE_CHAT_PREVIEW_DIMENSIONS.width * scale, maxRingContentWidth(ring, scale, height));
    const top = computeRingContentCentreY(ring, scale, height) - height / 2;
    return (
      <View style={[styles.words, { left: ring.cx - width / 2, top, width, height }]}>
        <TableChatPreview tone={TONE} scale={scale} lines={lastWords} />
      </View>
    );
  };
  return (
    <PlayerRing
      seats={seats}
      mySeat={view.mySeat}
      tone={TONE}
      scale={scale}
      {...sizes}
      onPressSeat={press}
      renderBehind={village}
      renderFront={CENTRE_PHASES.includes(phase) ? centre : messages}
    />
  );
}

function seatsOf(view: GeceView, legal: Table['legal'], pick: number | null): SocialSeatData[] {
  const { phase, mySeat } = view;
  // Votes come from the running vote or from the reveal, depending on the phase. In other phases
  // there is no tally, and the seats show 0.
  const tally = phase === 'vote' ? view.vote?.tally : phase === 'reveal' ? view.reveal?.tally : null;
  const leaders = phase === 'vote' ? geceVoteLeaders(view).seats : [];
  // A pick is marked on the seat only in these two phases. `seatSub` still receives it in the
  // others, for the text below the seat.
  const showsPick = phase === 'vote' || phase === 'night';
  // `dead` is computed from `alive`, while `tomb` carries the view's own `dead` value, so the two
  // must not be swapped. Without legal moves, no seat is selectable.
  return view.seats.map(({ seat, id, name, avatarUrl, alive, dead }) => {
    const { sub, color } = seatSub(view, seat, pick);
    return {
      seat,
      id,
      name,
      avatarUrl,
      me: seat === mySeat,
      dead: !alive,
      tomb: dead,
      votes: tally?.[seat] ?? 0,
      myPick: showsPick && pick === seat,
      selectable: legal?.seats.includes(seat) ?? false,
      lead: leaders.includes(seat),
      sub,
      subColor: color,
      aria: getSpokenSeatLabel(view, legal, seat),
    };
  });
}

function Bar({ view, table, scale, narrow }: PartProps & { table: Table; narrow?: boolean }) {
  const texts = briefActionBarTexts(view, table.pick, narrow ? 40 : 60);
  if (!texts) return null;
  // `asks` only chooses the button, so it is taken out before the remaining texts are spread into
  // `ActionBar`.
  const { asks, ...barTexts } = texts;
  const sendReady = (on: boolean) => () => sendActionForCurrentStep({ type: 'ready', on });
  // `asks` has three states: undefined gives no button, true offers to go to the vote, and false
  // offers to take that wish back. The test for undefined must come first, because a plain truth
  // test would show the take-back button when there is nothing to ask.
  const button = {
    none: null,
    ask: { label: 'Oylamaya geç', icon: <VoteIcon size={16 * scale} />, onPress: sendReady(true) },
    takeBack: {
      label: 'Vazgeç',
      kind: 'ghost' as const,
      aria: 'Oylamaya geçme isteğini geri al',
      onPress: sendReady(false),
    },
  }[asks === undefined ? 'none' : asks ? 'ask' : 'takeBack'];
  return <ActionBar tone={TONE} scale={scale} {...barTexts} button={button} narrow={narrow} />;
}

interface RoleCardProps extends PartProps {
  table: Table;
  isPartlyHidden?: boolean;
}

/**
 * Draws nothing until the role is known. Whether the card is covered is kept in `table.own`, so a
 * hidden role stays hidden when the layout changes.
 */
const RoleCard = ({ view: { myRole, myAlive }, table, scale, isPartlyHidden = false }: RoleCardProps) =>
  myRole ? (
    <GeceRoleCard
      role={myRole}
      hidden={table.own.isCovered}
      onToggle={table.own.toggleCover}
      scale={scale}
      dead={!myAlive}
      isPartlyHidden={isPartlyHidden}
    />
  ) : null;

/**
 * Writing follows the same `canTalk` value as the voice. Lines and draft are passed in from the
 * table, so a panel that closes or moves to the other layout does not own them.
 */
const Chat = ({ table, scale, ...rest }: TablePartProps & Pick<ChatPanelProps, 'onClose' | 'wasOpened' | 'fill'>) => (
  <ChatPanel
    tone={TONE}
    scale={scale}
    lines={table.chat.lines}
    onSend={table.chat.write}
    draft={table.chat.draft}
    canWrite={table.voice.canTalk}
    {...rest}
  />
);

/**
 * With 'box-none' a view ignores touches itself but its children still get them, and with 'none'
 * the children ignore them too. `mic` needs the first: it spans the full width and comes after the
 * role card, so it would otherwise swallow taps on the card.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { width: '100%' },
  row: { flexDirection: 'row', alignItems: 'center' },
  through: { pointerEvents: 'box-none' },
  shade: { position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'none' },
  spot: { position: 'absolute' },
  mic: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none' },
  tools: { position: 'absolute', alignItems: 'flex-end', pointerEvents: 'box-none' },
  words: { position: 'absolute', pointerEvents: 'none' },
  centre: { position: 'absolute', alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
});
