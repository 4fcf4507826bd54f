import { memo, type ReactNode, useCallback, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { resolveAvatarUrl } from '../core/avatarAddress';
import { isNonNullish } from '../core/lookup';
import { OutdatedResponseGuard } from '../core/responseGuard';
import { poll } from '../core/service/polling';
import { refusalOf } from '../core/service/refusal';
import { sendLowPriority } from '../core/service/sendLowPriority';
import {
  type DailyQuestionEvents,
  type SameAnswerEvent,
  type SameAnswerMatch,
  socialApi,
} from '../core/service/socialApi';
import { useAppStore } from '../core/store';
import { mapUser } from '../core/store/records';
import { sameData } from '../core/store/sameData';
import { withLocative } from '../core/turkish';
import { DAILY_STATUS_POLL_MS } from '../economy/useDailyStatus';
import { AppGradient } from '../ui/AppGradient';
import { Avatar, BlurredAvatar, LockGlyph } from '../ui/Avatar';
import { ScalePress } from '../ui/Buttons';
import { useEarlyTapCheck } from '../ui/doubleTap';
import { FadeIn } from '../ui/FadeIn';
import { lazyOverlay } from '../ui/lazyScreen';
import { useWhileFocused } from '../ui/screenFocus';
import { colors, shadows, spacing } from '../ui/theme';
import { useTimeDependentValue } from '../ui/useTimeDependentValue';
import { VIP_INK } from '../ui/Vip';
import { answerPercentages, formatDailyQuestionOpeningTime, greetingForSameAnswer } from './dailyQuestion';
import { GrowBar } from './GrowBar';
import { cacheProfilePreview } from './kit/cachedProfilePreview';

/** Loaded on demand: only VIP members get matches, and only a few each day. */
const MatchModal = lazyOverlay(() => import('./MatchModal').then((file) => file.MatchModal));

export interface DailyQuestionNavigation {
  navigate(route: 'Shop', params: { section: 'subs' }): void;
  navigate(route: 'UserProfile', params: { userId: string }): void;
  navigate(route: 'Chat', params: { threadId: string; userId: string; draft: string }): void;
}

const PICK_NOTES = new Map([
  ['no_picks_left', 'Bugünlük eşleşme hakların bitti. Yarın yeni soruyla tekrar dene.'],
  ['nobody_left', 'Şimdilik seninle aynı cevabı veren başka kimse kalmadı. Biraz sonra tekrar bak.'],
  ['event_closed', 'Etkinlik şu an kapalı.'],
  ['answer_first', 'Önce soruya cevap ver.'],
]);

/** The question of the day. Players can answer once, and VIP members can meet somebody who gave the same answer. */
export const DailyQuestionCard = memo(function DailyQuestionCard({
  navigation,
}: {
  navigation: DailyQuestionNavigation;
}) {
  const signedIn = useAppStore((state) => state.isAuthenticated);
  const playerId = useAppStore((state) => state.user.id);
  return signedIn ? <Question key={playerId} navigation={navigation} /> : null;
});

/**
 * Returns the maximum length of an answer in half a row, in characters at the normal font size. A longer answer gets a
 * whole row.
 */
const halfRowLetters = (width: number) => Math.min(16, (width / 2 - 60) / 7.8);

function Question({ navigation }: { navigation: DailyQuestionNavigation }) {
  const { fontScale, width } = useWindowDimensions();
  const { event, answering, picking, match, setMatch, note, answer, pick } = useSameAnswer(navigation);
  const opens = useTimeDependentValue(() => formatDailyQuestionOpeningTime(event?.nextStart, new Date()));
  if (!event || event.enabled === false) return null;
  const { question, myAnswer } = event;
  if (!event.active || !question) {
    return opens ? (
      <FadeIn delay={60}>
        <ComingSoon title={event.title} opens={opens} />
      </FadeIn>
    ) : null;
  }
  const isAnswered = isNonNullish(myAnswer);
  const mine = question.options[myAnswer ?? -1] ?? '';
  const { isVip } = event;
  const matches = event.matches ?? [];
  return (
    <FadeIn delay={60}>
      <View style={styles.card}>
        <View style={styles.top}>
          <View style={styles.tag}>
            <View style={styles.dot} />
            <Text style={styles.tagText}>GÜNÜN SORUSU</Text>
          </View>
          <Text style={styles.joined}>{`👥 ${event.participants ?? 0} katıldı`}</Text>
        </View>
        <Text numberOfLines={isAnswered ? 1 : 2} style={isAnswered ? styles.asked : styles.question}>
          {question.text}
        </Text>
        {isAnswered ? (
          <>
            <Results event={event} mine={mine} />
            <SameRow event={event} picking={picking} onPress={pick} />
          </>
        ) : (
          <>
            <View style={styles.options}>
              {question.options.map((option, index) => (
                <ScalePress
                  key={option}
                  disabled={answering !== null}
                  onPress={() => void answer(index)}
                  style={[
                    styles.option,
                    option.length * fontScale > halfRowLetters(width) && styles.wholeRow,
                    answering !== null && answering !== index && styles.waiting,
                  ]}
                >
                  {answering === index ? <ActivityIndicator size="small" color={colors.primary} /> : null}
                  <Text numberOfLines={1} style={styles.optionText}>
                    {option}
                  </Text>
                </ScalePress>
              ))}
            </View>
            <Text style={styles.hint}>Cevapla, seninle aynı cevabı verenlerle eşleş</Text>
          </>
        )}
        {isAnswered && isVip && matches.length > 0 ? (
          <View style={styles.matches}>
            <Text style={styles.hint}>{matches.length > 1 ? 'Bugün eşleştiklerin' : 'Bugün eşleştiğin'}</Text>
            {matches.map((one) => (
              <ScalePress key={one.id} accessibilityLabel={one.name} onPress={() => setMatch(one)}>
                <Avatar uri={resolveAvatarUrl(one)} gender={one.gender} size={30} online={one.online} />
              </ScalePress>
            ))}
          </View>
        ) : null}
        {note ? <Text style={styles.note}>{note}</Text> : null}
        {match ? (
          <MatchModal
            match={match}
            question={question.text}
            answer={mine}
            onClose={() => setMatch(null)}
            onProfile={() => {
              setMatch(null);
              cacheProfilePreview(match);
              navigation.navigate('UserProfile', { userId: match.id });
            }}
            onChat={() => {
              setMatch(null);
              const threadId = useAppStore.getState().ensureThread(match.id, mapUser(match));
              navigation.navigate('Chat', { threadId, userId: match.id, draft: greetingForSameAnswer(mine) });
            }}
          />
        ) : null}
      </View>
    </FadeIn>
  );
}

/** Returns the question of the day and what the player can do with it. */
function useSameAnswer(navigation: DailyQuestionNavigation) {
  const [event, setEvent] = useState<SameAnswerEvent>();
  const [answering, setAnswering] = useState<number | null>(null);
  const [picking, setPicking] = useState(false);
  const [match, setMatch] = useState<SameAnswerMatch | null>(null);
  const [note, setNote] = useState({ about: '', text: '' });
  const [eventGuard] = useState(() => new OutdatedResponseGuard());
  const load = useCallback(async () => {
    const isNewest = eventGuard.ask();
    const { sameAnswer } = await socialApi.eventsToday().catch((): DailyQuestionEvents => ({}));
    if (sameAnswer && isNewest()) setEvent((held) => (sameData(held, sameAnswer) ? held : sameAnswer));
    return sameAnswer;
  }, [eventGuard]);
  const applyEvent = ({ sameAnswer }: DailyQuestionEvents) => {
    // Ignore the responses to earlier requests of `load`, which would undo what the player has just done.
    eventGuard.changedHere();
    if (sameAnswer) setEvent(sameAnswer);
  };
  const isFocused = useRef(false);
  useWhileFocused(() => {
    isFocused.current = true;
    // Poll for the next question, because the app often stays open overnight. Pause while `MatchModal` is open, because
    // it also shows the question, which must not change meanwhile.
    const polling = match ? null : poll(() => sendLowPriority(load, { isFirst: true }), DAILY_STATUS_POLL_MS);
    return () => {
      isFocused.current = false;
      polling?.stop();
    };
  }, [match, load]);

  const questionId = event?.question?.id ?? '';
  const showNote = (text: string) => setNote({ about: questionId, text });
  const joinVip = () => navigation.navigate('Shop', { section: 'subs' });
  const answer = async (option: number) => {
    if (answering !== null || !event?.question) return;
    setAnswering(option);
    showNote('');
    // If this fails, reload the question to show why: it may be closed, or answered on another phone.
    await socialApi.answer(event.question.id, option).then(applyEvent, load);
    setAnswering(null);
  };
  const pick = async () => {
    if (picking) return;
    if (!event?.isVip) {
      joinVip();
      return;
    }
    setPicking(true);
    showNote('');
    try {
      const met = await socialApi.pickMatch();
      applyEvent(met);
      setMatch(met.match ?? null);
    } catch (error) {
      const refusal = refusalOf(error);
      const reloaded = load();
      // If the service hasn't refused, perhaps only its response was lost. In that case, it has made a new match, which
      // counts as one of the day's picks. Find that match in the reloaded question and show it.
      const knownMatches = event.matches ?? [];
      const met = refusal
        ? null
        : (await reloaded)?.matches?.find(({ id }) => !knownMatches.some((one) => one.id === id));
      if (met) setMatch(met);
      else if (refusal?.text !== 'vip_required') {
        showNote(PICK_NOTES.get(refusal?.text ?? '') ?? 'Eşleşme şu an yapılamadı, tekrar dene.');
      } else if (isFocused.current) joinVip();
    }
    setPicking(false);
  };
  const shownNote = note.about === questionId ? note.text : '';
  return { event, answering, picking, match, setMatch, note: shownNote, answer, pick };
}

const ComingSoon = ({ title, opens }: { title?: string; opens: string }) => (
  <View style={[styles.card, styles.soon]}>
    <Text style={styles.clock}>⏰</Text>
    <View style={styles.flexible}>
      <Text style={styles.soonTitle}>{`${title ?? ''} etkinliği`.trim()}</Text>
      <Text style={styles.soonText}>Günün sorusu {withLocative(opens)} açılıyor. Aynı cevabı verenlerle tanış!</Text>
    </View>
  </View>
);

function Results({ event, mine }: { event: SameAnswerEvent; mine: string }) {
  const [isOpen, setOpen] = useState(false);
  const isEarlyTap = useEarlyTapCheck();
  const shares = answerPercentages(event);
  const share = shares[event.myAnswer ?? -1] ?? 0;
  return (
    <View style={styles.results}>
      <ScalePress
        activeScale={0.98}
        aria-expanded={isOpen}
        onPress={() => isEarlyTap() || setOpen(!isOpen)}
        style={styles.summary}
      >
        <Text numberOfLines={1} style={styles.mine}>{`✓ ${mine}`}</Text>
        <Text style={styles.share}>{`%${share}`}</Text>
        <Text style={styles.toggle}>{isOpen ? 'Gizle ▴' : 'Tüm sonuçlar ▾'}</Text>
      </ScalePress>
      {isOpen ? (
        event.question?.options.map((option, index) => (
          <ResultBar key={option} label={option} pct={shares[index]} mine={option === mine} delay={90 * index} />
        ))
      ) : (
        <GrowBar value={share / 100} colors={MINE} duration={700} style={styles.miniBar} />
      )}
    </View>
  );
}

const MINE = ['#F2917F', colors.primary] as const;
const OTHERS = ['#DCE3EF', '#CAD4E4'] as const;

interface ResultBarProps {
  label: string;
  pct: number;
  mine: boolean;
  delay: number;
}

const ResultBar = ({ label, pct, mine, delay }: ResultBarProps) => (
  <View style={styles.result}>
    <View style={styles.resultTexts}>
      <Text numberOfLines={1} style={[styles.resultText, styles.flexible, mine && styles.mineText]}>
        {`${mine ? '✓ ' : ''}${label}`}
      </Text>
      <Text style={[styles.resultText, mine && styles.mineText]}>{`%${pct}`}</Text>
    </View>
    <GrowBar value={pct / 100} colors={mine ? MINE : OTHERS} duration={700} delay={delay} style={styles.resultBar} />
  </View>
);

interface SameRowProps {
  event: SameAnswerEvent;
  picking: boolean;
  onPress: () => void;
}

/** Shows how many players gave the same answer, and lets VIP members meet one of them. */
function SameRow({ event: { same, isVip, picks }, picking, onPress }: SameRowProps) {
  const isEarlyTap = useEarlyTapCheck();
  if (!same) return null;
  if (same.count <= 0) {
    return <Text style={styles.hint}>Henüz seninle aynı cevabı veren yok. Az sonra tekrar bak!</Text>;
  }
  const { used, max } = picks ?? { used: 0, max: 0 };
  const left = Math.max(0, max - used);
  const faces = (same.preview ?? []).slice(0, 2);
  const more = same.count - faces.length;
  let pill: ReactNode;
  if (!isVip) {
    pill = (
      <AppGradient colors={['#FFE9A8', '#F0BC48']} style={styles.pill}>
        <LockGlyph size={12} color={VIP_INK} />
        <Text style={[styles.pillText, { color: VIP_INK }]}>VIP ile gör</Text>
      </AppGradient>
    );
  } else if (left > 0) {
    pill = (
      <View style={[styles.pill, styles.red]}>
        {picking ? (
          <ActivityIndicator size="small" color="#FFFFFF" />
        ) : (
          <Text style={styles.pillText}>{max > 1 ? `🎲 Eşleş · ${left} hak` : '🎲 Eşleş'}</Text>
        )}
      </View>
    );
  } else {
    pill = (
      <View style={[styles.pill, styles.grey]}>
        <Text style={[styles.pillText, styles.greyText]}>✓ Eşleştin</Text>
      </View>
    );
  }
  return (
    <ScalePress
      activeScale={0.98}
      disabled={picking || (isVip && left === 0)}
      onPress={() => isEarlyTap() || onPress()}
      style={styles.same}
    >
      <View style={styles.faces}>
        {faces.map(({ avatarUrl, gender }, index) => (
          <BlurredAvatar
            key={index}
            blur
            uri={avatarUrl}
            gender={gender}
            size={28}
            style={[{ zIndex: -index }, index > 0 && styles.behind]}
          />
        ))}
        {more > 0 ? (
          <Text allowFontScaling={false} style={[styles.more, faces.length > 0 && styles.behind]}>{`+${more}`}</Text>
        ) : null}
      </View>
      <Text numberOfLines={2} style={[styles.flexible, styles.sameText]}>
        {'Aynı cevabı veren '}
        <Text style={styles.bold}>{same.count}</Text>
        {' kişi'}
      </Text>
      {pill}
    </ScalePress>
  );
}

const styles = StyleSheet.create({
  flexible: { flex: 1 },
  card: { gap: 12, padding: spacing.lg, borderRadius: 22, backgroundColor: colors.surface, ...shadows.soft },
  top: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  tag: {
    height: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 9,
    borderRadius: 12,
    backgroundColor: colors.chipFree,
  },
  dot: { width: 7, height: 7, borderRadius: 4, backgroundColor: colors.primary },
  tagText: { color: colors.primary, fontSize: 10.5, lineHeight: 14, fontWeight: '800', letterSpacing: 0.6 },
  joined: { color: colors.textMuted, fontSize: 12, lineHeight: 17, fontWeight: '600' },
  question: { color: colors.text, fontSize: 17, lineHeight: 23, fontWeight: '800' },
  asked: { color: colors.textMuted, fontSize: 13.5, lineHeight: 19, fontWeight: '600' },
  options: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  option: {
    flexGrow: 1,
    flexBasis: '46%',
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 10,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: '#DDE4EF',
    backgroundColor: '#F7F9FC',
  },
  wholeRow: { flexBasis: '100%' },
  waiting: { opacity: 0.5 },
  optionText: { flexShrink: 1, color: colors.text, fontSize: 13.5, lineHeight: 18, fontWeight: '700' },
  hint: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17 },
  results: { gap: 8 },
  summary: { minHeight: 30, flexDirection: 'row', alignItems: 'center', gap: 8 },
  mine: { flexShrink: 1, color: colors.text, fontSize: 15, lineHeight: 20, fontWeight: '800' },
  share: { flexGrow: 1, color: colors.primary, fontSize: 15, lineHeight: 20, fontWeight: '800' },
  toggle: { color: colors.textMuted, fontSize: 12, lineHeight: 17, fontWeight: '700' },
  miniBar: { height: 6, backgroundColor: '#EDF1F7' },
  result: { gap: 4 },
  resultTexts: { flexDirection: 'row', gap: 8 },
  resultText: { color: colors.textMuted, fontSize: 13, lineHeight: 18, fontWeight: '600' },
  mineText: { color: colors.text, fontWeight: '800' },
  resultBar: { height: 8, backgroundColor: '#F1F4F9' },
  same: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 8,
    paddingHorizontal: 10,
    borderRadius: 16,
    backgroundColor: '#F4F6FB',
  },
  faces: { flexDirection: 'row', alignItems: 'center' },
  behind: { marginLeft: -8 },
  more: {
    minWidth: 28,
    height: 28,
    paddingHorizontal: 5,
    borderRadius: 14,
    overflow: 'hidden',
    color: colors.text,
    fontSize: 11,
    lineHeight: 28,
    fontWeight: '800',
    textAlign: 'center',
    backgroundColor: '#DDE4EF',
  },
  sameText: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17 },
  bold: { color: colors.text, fontWeight: '800' },
  pill: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 11,
    borderRadius: 16,
  },
  red: { backgroundColor: colors.primary },
  grey: { backgroundColor: colors.border },
  pillText: { color: '#FFFFFF', fontSize: 12, lineHeight: 16, fontWeight: '800' },
  greyText: { color: colors.textMuted },
  matches: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  note: { color: '#D2372B', fontSize: 12.5, lineHeight: 17, fontWeight: '600' },
  soon: { flexDirection: 'row', alignItems: 'center' },
  clock: { fontSize: 28, lineHeight: 36 },
  soonTitle: { color: colors.text, fontSize: 15, lineHeight: 20, fontWeight: '800' },
  soonText: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17 },
});
