import { type ReactNode, useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useGameSession } from '../../core/service/gameSession';
import { Countdown } from '../../table/match/countdown';
import { AppGradient } from '../../ui/AppGradient';
import { useReadOut } from '../../ui/useReadOut';
import { ActionBar, type ActionBarButton } from '../social/ActionBar';
import { ChatButton, ChatOverlay, ChatPanel, type ChatPanelProps } from '../social/ChatPanel';
import { EyeIcon, PinIcon, QuestionIcon, SearchIcon, VoteIcon } from '../social/icons';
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
import { LIGHT_TONE as TONE } from '../social/tones';
import { usePrivateMarks } from '../social/usePrivateMarks';
import { MicButton, MuteOthersButton, PttModeSwitch } from '../social/VoiceControls';
import { CasusCard } from './CasusCard';
import { AskArrow, CasusCenter, MAX_QUESTION_CARD_WIDTHS } from './CasusCenter';
import { CasusPlaces } from './CasusPlaces';
import { GuessSheet } from './GuessSheet';
import { CASUS_STEP_MS } from './rules/limits';
import type { CasusView } from './rules/view';
import { casusClock } from './sounds';
import { useCasusMoves, useCentreMessage, usePlaceGuessSheet } from './useCasusMoves';
import {
  getActionBarTexts,
  getSpokenSeatLabel,
  getSuggestedQuestion,
  isActiveSeat,
  phaseTag,
  phaseTitle,
  phaseTotalMs,
  seatAction,
  seatSub,
  voteLeaders,
} from './viewTexts';

/**
 * Heights of the card, the list of places and the microphone button, at scale 1. Each row is for tables that are at
 * least `from` high without the bottom inset. On a low table these parts shrink, because the players take priority.
 */
const HEIGHTS = [
  { from: 780, card: 104, places: 142, mic: 68 },
  { from: 560, card: 84, places: 108, mic: 68 },
  { from: 500, card: 72, places: 72, mic: 54 },
  { from: 0, card: 56, places: 48, mic: 54 },
];
/** Height of the microphone's strip in addition to the button */
const VOICE_H = 28;
const KEYBOARD_GAP = 8;
const MUTED_TEXT = 'Oyundan çıktın, dinliyorsun';

/** The table as one seat sees it. The portrait layout has a single column, and the landscape layout has three. */
export function CasusTable({ view }: { view: CasusView }) {
  const { root, landscape, ...frame } = useTableViewport();
  const table = useTable(view, landscape, frame.keyboard.open);
  const { sheet, own } = table;
  const players = usePlayersWithDistinctNames(view.players);
  const named = useMemo(() => ({ ...view, players }), [view, players]);
  const Layout = landscape ? Landscape : Portrait;
  return (
    <View {...root} style={styles.fill}>
      <Layout {...frame} table={table} view={named} />
      <Countdown deadline={sheet.isOpen && sheet.caught ? view.deadline : null} serverNow={view.serverNow}>
        {(left) => (
          <GuessSheet
            visible={sheet.isOpen}
            places={view.places}
            crossed={own.crossed}
            lastChance={sheet.caught}
            leftMs={left}
            onGuess={sheet.guess}
            onClose={sheet.close}
          />
        )}
      </Countdown>
    </View>
  );
}

function useTable(view: CasusView, landscape: boolean, typing: boolean) {
  const { players, mySeat, myRole, matchOver } = view;
  const tableId = useGameSession((session) => session.tableId) || view.tableId;
  const canTalk = myRole !== null && (matchOver || isActiveSeat(view, mySeat));
  const voice = useSocialVoice(tableId, canTalk);
  const moves = useCasusMoves(view);
  // `turnKey` is set while the player may ask, answer or vote, and for a caught spy's last guess. In portrait, the chat
  // covers the buttons for answering and guessing, and on a small phone also some seats. So while the key is set, the
  // chat makes way, unless the player is typing or reopens it. The key contains the deadline, so that the chat makes
  // way again if one vote follows another.
  const [next] = moves.legal;
  const turnKey = next && next.type !== 'callVote' ? `${next.type} ${view.deadline}` : undefined;
  const { chatOpen, wasOpened, gaveWay, toggleChat, closeChat, giveWay } = useChatPanel(false, turnKey, typing);
  const [tip, setTip] = useState(0);
  const readsChat = chatOpen || landscape;
  const chat = useSocialChat(tableId, players, readsChat);
  const write = (text: string) => {
    chat.write(text);
    // The message was probably the question or the answer that the table is waiting for. So a chat or a keyboard that
    // covers the table makes way for the player's next step. After other messages, the player can keep typing.
    if ((typing || !landscape) && (next?.type === 'ask' || next?.type === 'answered')) giveWay();
  };
  return {
    ...moves,
    sheet: usePlaceGuessSheet(view, moves.mayGuess),
    own: usePrivateMarks(),
    canTalk,
    voice,
    chat,
    words: useCentreMessage(view, chat),
    write,
    chatOpen,
    wasOpened,
    gaveWay,
    toggleChat,
    closeChat,
    tip,
    nextTip: () => setTip(tip + 1),
  };
}

type Table = ReturnType<typeof useTable>;

interface LayoutProps extends Omit<TableViewport, 'root' | 'landscape'> {
  view: CasusView;
  table: Table;
}

function Portrait({ view, table, area, insets, keyboard }: LayoutProps) {
  const { voice, chat, chatOpen, toggleChat } = table;
  const s = portraitTableScale(area);
  const r = portraitSeatScale(s, area);
  const { card, places, mic } = HEIGHTS.find(({ from }) => area.h - insets.bottom >= from) ?? HEIGHTS[0];
  const bottom = (mic + VOICE_H) * s + insets.bottom;
  // The keyboard covers the table. Only the chat moves up.
  const chatBottom = keyboard.open ? keyboard.overlap + KEYBOARD_GAP : bottom + 6 * s;
  const side = 12 * s;
  return (
    <>
      <View style={[styles.column, area.area ? { height: area.h } : styles.fill]}>
        <View style={{ paddingHorizontal: side, gap: 8 * s }}>
          <Header view={view} scale={s} isCovered={chatOpen} />
          <Card view={view} table={table} scale={s} width={area.w - 2 * side} height={card * s} />
        </View>
        <Ring view={view} table={table} scale={r} avatar={50 * r} maxRx={164 * r} maxRy={120 * r} />
        <View style={{ paddingHorizontal: side, gap: 8 * s, paddingBottom: 4 * s }}>
          <Places view={view} table={table} scale={s} height={places * s} columns={4} />
          <Bar view={view} table={table} scale={s} />
        </View>
        <View style={{ height: bottom }}>
          <AppGradient
            colors={['rgba(243,245,249,0)', 'rgba(243,245,249,0.96)', 'rgba(243,245,249,0.96)']}
            locations={[0, 0.4, 1]}
            style={StyleSheet.absoluteFill}
          />
          <View style={[styles.spot, { left: 16 * s, top: 14 * s }]}>
            <MuteOthersButton voice={table.voice} tone={TONE} scale={s} />
          </View>
          <View style={[styles.spot, { left: 66 * s, top: 10 * s }]}>
            <PttModeSwitch voice={table.voice} tone={TONE} scale={s} stacked />
          </View>
          <View style={[styles.mic, { top: 4 * s }]}>
            <MicButton voice={voice} tone={TONE} size={mic * s} scale={s} mutedLabel={MUTED_TEXT} noteWidth={170 * s} />
          </View>
          <View style={[styles.spot, { right: 16 * s, top: 14 * s }]}>
            <ChatButton tone={TONE} scale={s} open={chatOpen} unread={chat.unread} onPress={toggleChat} />
          </View>
        </View>
      </View>
      <ChatOverlay open={chatOpen} gaveWay={table.gaveWay} style={{ left: side, right: side, bottom: chatBottom }}>
        <Chat table={table} scale={s} onClose={table.closeChat} wasOpened={table.wasOpened} />
      </ChatOverlay>
    </>
  );
}

const HEADER_H = 48;
const LANDSCAPE_GAP = 6;
const MIN_LIST_H = 60;
/** The list of places has two columns instead of three if its cells would otherwise be narrower than this. */
const MIN_CELL_W = 62;

function Landscape({ view, table, area, insets }: LayoutProps) {
  const { w, h, visibleH } = area;
  const boxes = useMemo(
    () => socialLandscapeLayout({ width: w, height: h, visibleH, insets, bar: true }),
    [w, h, visibleH, insets],
  );
  const { s, r, left, ring } = boxes;
  const cardH = Math.max(64, Math.min(96, left.h - HEADER_H - 2 * LANDSCAPE_GAP - 112));
  const listH = Math.max(MIN_LIST_H, left.h - HEADER_H * s - cardH - 2 * LANDSCAPE_GAP);
  return (
    <>
      <View style={frameStyle(ring)}>
        <Ring view={view} table={table} scale={r} avatar={48 * r} />
      </View>
      <View style={[frameStyle(left), { gap: LANDSCAPE_GAP }]}>
        <Header view={view} scale={s} compact />
        <Card view={view} table={table} scale={s} width={left.w} height={cardH} />
        <Places view={view} table={table} scale={s} height={listH} columns={(left.w - 32) / 3 < MIN_CELL_W ? 2 : 3} />
      </View>
      <SideColumn
        boxes={boxes}
        tone={TONE}
        voice={table.voice}
        mutedLabel={MUTED_TEXT}
        bar={<Bar view={view} table={table} scale={s} narrow />}
        chat={<Chat table={table} scale={s} fill={boxes.chat.h} />}
      />
    </>
  );
}

interface PartProps {
  view: CasusView;
  scale: number;
}

interface TablePartProps {
  table: Table;
  scale: number;
}

const BADGE_COLORS = ['#818CF8', '#4338CA'];

function phaseIcon({ phase }: CasusView, size: number): ReactNode {
  switch (phase) {
    case 'card':
      return <EyeIcon size={size} />;
    case 'questions':
      return <QuestionIcon size={size} />;
    case 'vote':
      return <VoteIcon size={size} />;
    case 'lastChance':
      return <PinIcon size={size} color="#FFFFFF" />;
    default:
      return <SearchIcon size={size} />;
  }
}

interface HeaderProps extends PartProps {
  compact?: boolean;
  /**
   * Whether the chat is open. While the player types, it covers the middle of the table, which shows how long they have
   * to ask or answer. So the header shows that time instead.
   */
  isCovered?: boolean;
}

function Header({ view, scale, compact, isCovered }: HeaderProps) {
  const options = useGameSession((session) => session.options);
  const { phase, questionsEnd, deadline, serverNow } = view;
  const asking = phase === 'questions';
  const step = asking && isCovered ? casusClock(view) : null;
  const end = phase === 'over' ? null : (step?.deadline ?? (asking ? questionsEnd : deadline));
  return (
    <Countdown deadline={end} serverNow={serverNow} everyMs={asking ? 500 : 250}>
      {(left) => (
        <PhaseHeader
          tone={TONE}
          scale={scale}
          compact={compact}
          icon={phaseIcon(view, 18 * scale)}
          iconColors={BADGE_COLORS}
          tag={phaseTag(view)}
          title={phaseTitle(view, compact ? 22 : 48)}
          leftMs={left}
          totalMs={step ? CASUS_STEP_MS : phaseTotalMs(view, options)}
        />
      )}
    </Countdown>
  );
}

interface SizedPartProps extends PartProps {
  table: Table;
  height: number;
}

function Card({ view, table, ...size }: SizedPartProps & { width: number }) {
  const { myRole, phase, place } = view;
  if (!myRole) return null;
  const spy = myRole === 'spy';
  return (
    <CasusCard
      {...size}
      spy={spy}
      place={place?.name}
      hidden={table.own.isCovered}
      onToggle={table.own.toggleCover}
      onGuess={spy && phase !== 'lastChance' && table.mayGuess ? table.sheet.open : undefined}
    />
  );
}

function Places({ view, table, ...size }: SizedPartProps & { columns: 2 | 3 | 4 }) {
  const { places, place, myRole, phase, result } = view;
  const { crossed, toggle, isCovered } = table.own;
  const wrong = useMemo(() => result?.guesses.filter(({ correct }) => !correct).map((guess) => guess.place), [result]);
  // Until the match is over, a covered card makes the list of places look the same for everybody. Otherwise, the list
  // would give a spy away.
  const hidesRole = isCovered && phase !== 'over';
  return (
    <CasusPlaces
      {...size}
      places={places}
      mine={hidesRole ? null : (result?.place ?? place)?.id}
      spy={myRole === 'spy' && phase !== 'over' && !hidesRole}
      crossed={hidesRole ? NONE_CROSSED : crossed}
      onCross={toggle}
      wrong={wrong}
    />
  );
}

const NONE_CROSSED: string[] = [];

interface RingProps extends PartProps {
  table: Table;
  avatar: number;
  maxRx?: number;
  maxRy?: number;
}

/** Heights of the card in the middle, normally and with little space, at scale 1 */
const CENTER_H = 84;
const LOW_CENTER_H = 62;
const SIDE_GAP = 3;
/** How far the card may shrink and still be readable, as a fraction of its size */
const MIN_CENTER_SCALE = 0.82;

function Ring({ view, table, scale, ...sizes }: RingProps) {
  const { legal, pick, press, words, tip, nextTip } = table;
  const { phase, asker, target } = view;
  const seats = useMemo(() => seatsOf(view, legal, pick), [view, legal, pick]);
  const arrow = useCallback(
    (ring: RingGeometry) =>
      phase === 'questions' && asker !== null && target !== null ? (
        <AskArrow ring={ring} from={asker} to={target} />
      ) : null,
    [phase, asker, target],
  );
  const centre = (ring: RingGeometry) => {
    const middleH = (ring.middle.to - ring.middle.from) / scale;
    const widthFor = (height: number) => maxRingContentWidth(ring, scale, height * scale) / scale - 2 * SIDE_GAP;
    // Choose the low card if there is too little height, or if only a low card fits between the players at the sides.
    const low =
      middleH < CENTER_H ||
      (widthFor(CENTER_H) < MAX_QUESTION_CARD_WIDTHS.high && widthFor(LOW_CENTER_H) >= MAX_QUESTION_CARD_WIDTHS.low);
    const height = low ? LOW_CENTER_H : CENTER_H;
    const fit = Math.min(1, Math.max(MIN_CENTER_SCALE, middleH / height));
    const y = computeRingContentCentreY(ring, scale, fit * height * scale);
    return (
      <View style={[styles.centre, { top: y - ring.h / 2, width: ring.w, height: ring.h }]}>
        <CasusCenter
          view={view}
          scale={fit * scale}
          low={low}
          room={low ? Infinity : widthFor(CENTER_H)}
          words={words}
          tip={tip}
          onTip={nextTip}
        />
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
      middleH={LOW_CENTER_H * scale}
      middleW={MAX_QUESTION_CARD_WIDTHS.low * scale}
      phase={phase}
      onPressSeat={press}
      // Rendered below the seats: in a narrow window the card may overlap the players at the sides, who must stay
      // tappable.
      renderBehind={(ring) => (
        <>
          {arrow(ring)}
          {centre(ring)}
        </>
      )}
    />
  );
}

const SPEAKING_TEXTS = { asker: 'soruyor', target: 'cevaplıyor' };

function seatsOf(view: CasusView, legal: Table['legal'], pick: number | null): SocialSeatData[] {
  const { mySeat, asker, target } = view;
  const leaders = voteLeaders(view);
  return view.players.map(({ id, name, avatarUrl, left, out, votes }, seat) => {
    const selectable = seatAction(legal, seat) !== null;
    const { sub, color } = seatSub(view, seat, pick);
    return {
      seat,
      id,
      name,
      avatarUrl,
      me: seat === mySeat,
      dead: left || out,
      votes,
      myPick: pick === seat,
      selectable,
      lead: leaders.includes(seat),
      target: target === seat,
      sub,
      subColor: color,
      speakText: seat === asker ? SPEAKING_TEXTS.asker : seat === target ? SPEAKING_TEXTS.target : undefined,
      aria: getSpokenSeatLabel(view, seat, selectable),
    };
  });
}

function Bar({ view, table, scale, narrow }: PartProps & { table: Table; narrow?: boolean }) {
  const { button, ...barTexts } = getActionBarTexts(view, table.pick);
  const { voteRequests, voteNeed, asker, mySeat } = view;
  useReadOut(asker === mySeat && !table.words && `Öneri: ${getSuggestedQuestion(view, table.tip)}`);
  // If only the title fits, the number of players who want a vote is the most useful text.
  const showsRequests = narrow && voteRequests > 0 && (button === 'call' || button === 'takeBack');
  const callVote = (on: boolean) => () => sendActionForCurrentStep({ type: 'callVote', on });
  const buttons: Record<NonNullable<typeof button>, ActionBarButton> = {
    answered: { label: 'Cevapladım', onPress: () => sendActionForCurrentStep({ type: 'answered' }) },
    call: { label: 'Casusu oyla', icon: <SearchIcon size={15 * scale} />, onPress: callVote(true) },
    takeBack: { label: 'Vazgeç', kind: 'ghost', aria: 'Oylama isteğini geri al', onPress: callVote(false) },
    guess: { label: 'Yeri tahmin et', icon: <PinIcon size={15 * scale} color="#FFFFFF" />, onPress: table.sheet.open },
  };
  return (
    <ActionBar
      tone={TONE}
      scale={scale}
      {...barTexts}
      {...(showsRequests && { title: `${voteRequests}/${voteNeed} kişi oylamaya hazır` })}
      button={button ? buttons[button] : null}
      narrow={narrow}
    />
  );
}

const Chat = ({ table, scale, ...rest }: TablePartProps & Pick<ChatPanelProps, 'onClose' | 'wasOpened' | 'fill'>) => (
  <ChatPanel
    tone={TONE}
    scale={scale}
    lines={table.chat.lines}
    onSend={table.write}
    draft={table.chat.draft}
    canWrite={table.canTalk}
    lockedText="Oyundan çıktın; yalnız okuyabilirsin"
    {...rest}
  />
);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { width: '100%' },
  spot: { position: 'absolute' },
  mic: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none' },
  centre: { position: 'absolute', left: 0, alignItems: 'center', justifyContent: 'center', pointerEvents: 'box-none' },
});
