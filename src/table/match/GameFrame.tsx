import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, StatusBar, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useCallConfig } from '../../core/callConfig';
import { GAMES, type GameKey } from '../../core/catalog';
import { type GameSessionState, hasSeatInThisWindow, useGameSession } from '../../core/service/gameSession';
import type { TurnBasedSeatView } from '../../games/engine';
import { readOut } from '../../platform/readOut';
import { CLIPPED } from '../../ui/clipped';
import { FitText } from '../../ui/FitText';
import { formatChips } from '../../ui/format';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { colors } from '../../ui/theme';
import { useReadOut } from '../../ui/useReadOut';
import { MINIMIZED_CALL_BAR_HALF_W } from '../../voice/BelowCallBar';
import { TableVoiceButton } from '../../voice/TableVoiceButton';
import { restoreVoiceOnReconnect } from '../../voice/tableVoice';
import { holdTableVoice } from '../../voice/tableVoiceHolds';
import { GAME_THEME } from '../gameLooks';
import { type RuleGroupData, RulesModal } from './RulesModal';
import { ConnectionLostNotice, TableBarNotice, YouWereAwayNotice } from './TableBarNotice';
import { TableSocial } from './TableSocial';
import { waitingText } from './waitingText';

export interface GameFrameProps {
  game: GameKey;
  rules: readonly RuleGroupData[];
  onMinimize: () => void;
  onLeave: () => void;
  /** Called by the button below the message that the match can't continue here. */
  onBack: () => void;
  /** The prize, unless the service reports another one. If neither is known, the sum of all stakes is shown. */
  pot?: number;
  children: ReactNode;
  dark?: boolean;
  /** Whether the player is out of the game while the match continues. */
  isOut?: boolean;
  /** Shown in the bar, after the title. */
  right?: ReactNode;
  /** Rendered behind the bar and the table. */
  background?: ReactNode;
}

const BUTTON_SIZE = 36;
const barPad = (landscape: boolean) => (landscape ? 4 : 6);

/** Returns the distance from the top of the window to the table. */
export function useTopBarBottom() {
  const { width, height } = useWindowDimensions();
  const { top } = useAppSafeArea();
  return top + 2 * barPad(width > height) + 2 + BUTTON_SIZE;
}

const LOOKS = {
  dark: { ink: '#FFFFFF', faint: 'rgba(255,255,255,0.7)', button: 'rgba(255,255,255,0.12)' },
  light: { ink: colors.primaryDark, faint: colors.textMuted, button: '#FFFFFF' },
};
type Look = (typeof LOOKS)['dark'];

/** The screen of a game that runs only on the service, around the table that the game renders. */
export function GameFrame(props: GameFrameProps) {
  const { game, rules, onMinimize, onLeave, onBack, pot, children, dark = true, isOut, right, background } = props;
  const { width, height } = useWindowDimensions();
  const insets = useAppSafeArea();
  const [showsRules, setShowsRules] = useState(false);
  const hasSeat = useGameSession(hasSeatInThisWindow);
  useVoiceOfTheTable(game, hasSeat);

  const landscape = width > height;
  const pad = barPad(landscape);
  const barBottom = useTopBarBottom();
  const look = LOOKS[dark ? 'dark' : 'light'];
  // Whether the prize fits beside the word "Ödül". On a small phone, the bar's buttons leave too little space. Voice
  // games have fewer buttons, so it fits there too, unless the game adds something to the bar (`right`).
  const hasRoom = width >= 360 || (GAMES[game].voice && !right);
  const barPadding = {
    paddingTop: insets.top + pad,
    paddingBottom: pad + 2,
    paddingLeft: 12 + insets.left,
    paddingRight: 12 + insets.right,
  };
  const button = [styles.button, { backgroundColor: look.button }];

  const renderBar = (social: ReactNode) => (
    <View style={[styles.bar, barPadding]}>
      <BarButton label="Masayı küçült" style={button} onPress={onMinimize}>
        <GameIcon name="back" color={look.ink} strokeWidth={2.4} />
      </BarButton>
      <Title game={game} pot={pot} look={look} hasRoom={hasRoom} />
      {right}
      {social}
      {GAMES[game].voice || !hasSeat ? null : <TableVoice />}
      <BarButton label="Kurallar" style={button} onPress={() => setShowsRules(true)}>
        <Text allowFontScaling={false} style={[styles.question, { color: look.ink }]}>
          ?
        </Text>
      </BarButton>
      <BarButton label="Masadan ayrıl" style={[styles.button, styles.leave]} onPress={onLeave}>
        <DoorIcon />
      </BarButton>
      <Notice
        place={{
          top: barPadding.paddingTop,
          left: barPadding.paddingLeft + BUTTON_SIZE + 4,
          right: landscape ? width / 2 + MINIMIZED_CALL_BAR_HALF_W : barPadding.paddingRight + BUTTON_SIZE + 4,
        }}
      />
    </View>
  );

  return (
    <View style={[styles.frame, { backgroundColor: dark ? GAME_THEME[game].bg : colors.bg }]}>
      <StatusBar barStyle={dark ? 'light-content' : 'dark-content'} />
      {background ? <View style={styles.background}>{background}</View> : null}
      <TableSocial game={game} dark={dark} isOut={isOut} topOffset={barBottom} renderButtons={renderBar}>
        <Body game={game} look={look} onBack={onBack}>
          {children}
        </Body>
      </TableSocial>
      <RefusalToast place={landscape ? { top: barBottom + 8 } : { bottom: insets.bottom + 90 }} />
      <RulesModal
        visible={showsRules}
        title={`${GAMES[game].name} kuralları`}
        rules={rules}
        onClose={() => setShowsRules(false)}
      />
    </View>
  );
}

interface BarButtonProps {
  label: string;
  style: object;
  onPress: () => void;
  children: ReactNode;
}

const BarButton = ({ label, style, onPress, children }: BarButtonProps) => (
  <MultiTouchButton
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={4}
    onPress={onPress}
    style={({ pressed }) => [style, pressed && styles.pressed]}
  >
    {children}
  </MultiTouchButton>
);

const DoorIcon = () => (
  <Svg width={20} height={20} viewBox="0 0 24 24" fill="none">
    <Path
      d="M13 4H6v16h7M10.5 12H20m-3.5-3.5L20 12l-3.5 3.5"
      stroke="#FFFFFF"
      strokeWidth={2.2}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

interface TitleProps {
  game: GameKey;
  pot?: number;
  look: Look;
  hasRoom: boolean;
}

function Title({ game, pot, look, hasRoom }: TitleProps) {
  const tableName = useGameSession((state) => state.tableName);
  const stake = useGameSession((state) => state.stake);
  const seats = useGameSession(({ view, roster }) => view?.connected?.length ?? Object.keys(roster).length);
  const reportedPot = useGameSession((state) => state.view?.pot);
  const prize = reportedPot ?? pot ?? stake * seats;
  const prizeText = `Ödül ${formatChips(prize)}`;
  return (
    <View style={styles.titles}>
      <FitText allowFontScaling={false} style={[styles.title, { color: look.ink }]}>
        {GAMES[game].name}
      </FitText>
      <View style={styles.tableRow}>
        {prize > 0 ? (
          <Text
            accessibilityLabel={prizeText}
            allowFontScaling={false}
            numberOfLines={1}
            style={[styles.table, { color: look.faint }]}
          >
            {hasRoom ? prizeText : formatChips(prize)}
          </Text>
        ) : null}
        <View style={styles.tableName}>
          {prize > 0 ? (
            <Text allowFontScaling={false} style={[styles.table, { color: look.faint }]}>
              ·
            </Text>
          ) : null}
          <Text allowFontScaling={false} numberOfLines={1} style={[styles.table, { color: look.ink }]}>
            {tableName || 'Masa'}
          </Text>
        </View>
      </View>
    </View>
  );
}

const TableVoice = () => <TableVoiceButton tableId={useGameSession((state) => state.tableId)} size={BUTTON_SIZE} />;

/** In a voice game, keeps the table's voice chat alive while the table is mounted and the player has the seat. */
function useVoiceOfTheTable(game: GameKey, hasSeat: boolean) {
  const tableId = useGameSession((state) => state.tableId);
  const isAvailable = useCallConfig((config) => config.table.ready);
  const usesVoice = GAMES[game].voice && hasSeat && isAvailable && Boolean(tableId);
  useEffect(() => {
    if (!usesVoice) return;
    const stops = [holdTableVoice(tableId), restoreVoiceOnReconnect(tableId)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [usesVoice, tableId]);
}

/**
 * Shows one notice at a time. It doesn't cover the buttons that minimize or leave the table. A lost connection comes
 * first, because players can confirm that they are back only while they are connected.
 */
function Notice({ place }: { place: object }) {
  const isLost = useGameSession(isConnectionLost);
  const isAway = useGameSession(isMarkedAway);
  const info = useGameSession((state) => state.info);
  return (
    <TableBarNotice place={place}>
      {isLost ? (
        <ConnectionLostNotice text={info || 'Bağlantı yeniden kuruluyor…'} />
      ) : isAway ? (
        <YouWereAwayNotice />
      ) : null}
    </TableBarNotice>
  );
}

const isConnectionLost = ({ view, status }: GameSessionState) =>
  view !== null && (status === 'reconnecting' || status === 'connecting');

const isMarkedAway = ({ view }: GameSessionState) => {
  const { afk, mySeat, matchOver } = (view ?? {}) as Partial<TurnBasedSeatView>;
  return Array.isArray(afk) && typeof mySeat === 'number' && Boolean(afk[mySeat]) && !matchOver;
};

interface BodyProps {
  game: GameKey;
  look: Look;
  onBack: () => void;
  children: ReactNode;
}

function Body({ game, look, onBack, children }: BodyProps) {
  const hasView = useGameSession((state) => state.view !== null);
  const status = useGameSession((state) => state.status);
  const info = useGameSession((state) => state.info);
  const hasEnd = useGameSession((state) => state.end !== null);

  const hasFailed = status === 'error' && !hasEnd;
  const statusText = waitingText(status, info, `${GAMES[game].name} masası hazırlanıyor…`);
  useReadOut((hasFailed || !hasView) && statusText);

  if (hasFailed) {
    const errorContent = (
      <>
        <Text style={[styles.state, { color: hasView ? colors.text : look.ink }]}>{statusText}</Text>
        <MultiTouchButton
          accessibilityRole="button"
          onPress={onBack}
          style={({ pressed }) => [styles.giveUp, pressed && styles.pressed]}
        >
          <Text style={styles.giveUpText}>Geri dön</Text>
        </MultiTouchButton>
      </>
    );
    if (!hasView) return <View style={styles.middle}>{errorContent}</View>;
    return (
      <>
        {children}
        <View style={[styles.middle, styles.over]}>
          <View style={styles.card}>{errorContent}</View>
        </View>
      </>
    );
  }
  if (hasView) return children;
  return (
    <View style={styles.middle}>
      <ActivityIndicator color={look.ink} size="large" />
      <Text style={[styles.state, { color: look.ink }]}>{statusText}</Text>
    </View>
  );
}

const REFUSAL_MS = 2600;

/** Shows why a move wasn't accepted. */
function RefusalToast({ place }: { place: object }) {
  const latestRefusal = useGameSession((state) => state.rejected);
  // Don't show a refusal that the session already has at the first render. It is about a move that the player made
  // before minimizing the table.
  const [readRefusal] = useState(latestRefusal);
  const newRefusal = latestRefusal === readRefusal ? null : latestRefusal;
  const [shown, setShown] = useState(newRefusal);

  useEffect(() => {
    setShown(newRefusal);
    if (!newRefusal) return;
    readOut(newRefusal.reason);
    const timer = setTimeout(() => setShown(null), REFUSAL_MS);
    return () => clearTimeout(timer);
  }, [newRefusal]);

  if (!shown) return null;
  return (
    <View style={[styles.toast, place]}>
      <Text style={styles.toastText}>{shown.reason}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  // Cards and lights extend beyond the edge. Unclipped, they would widen the page in a browser.
  frame: { flex: 1, ...CLIPPED },
  background: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  button: {
    width: BUTTON_SIZE,
    height: BUTTON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BUTTON_SIZE / 2,
  },
  leave: { backgroundColor: 'rgba(232,93,76,0.92)' },
  pressed: { opacity: 0.75 },
  question: { fontSize: 18, lineHeight: 22, fontWeight: '800', textAlign: 'center' },
  titles: { flex: 1, minWidth: 0 },
  title: { fontSize: 15, lineHeight: 19, fontWeight: '800' },
  // A name that doesn't fit beside the prize wraps to a second line, which is hidden. No name is better than a single
  // letter.
  tableRow: { height: 16, flexDirection: 'row', flexWrap: 'wrap', gap: 4, overflow: 'hidden' },
  tableName: { maxWidth: '100%', flexDirection: 'row', gap: 4 },
  table: { flexShrink: 1, fontSize: 12, lineHeight: 16, fontWeight: '600' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 18, padding: 24 },
  // Covers a table where no move is possible.
  over: { ...StyleSheet.absoluteFill, zIndex: 60, elevation: 17, backgroundColor: 'rgba(9,16,32,0.6)' },
  card: {
    width: '100%',
    maxWidth: 340,
    alignItems: 'center',
    gap: 18,
    padding: 22,
    borderRadius: 22,
    backgroundColor: colors.surface,
  },
  state: { fontSize: 16, lineHeight: 22, fontWeight: '700', textAlign: 'center' },
  giveUp: {
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: 28,
    borderRadius: 24,
    backgroundColor: colors.primary,
  },
  giveUpText: { color: '#FFFFFF', fontSize: 16, fontWeight: '800' },
  toast: {
    position: 'absolute',
    zIndex: 70,
    elevation: 18,
    alignSelf: 'center',
    maxWidth: '86%',
    paddingVertical: 10,
    paddingHorizontal: 16,
    borderRadius: 16,
    backgroundColor: 'rgba(18,28,51,0.92)',
    pointerEvents: 'none',
  },
  toastText: { color: '#FFFFFF', fontSize: 14, fontWeight: '600', textAlign: 'center' },
});
