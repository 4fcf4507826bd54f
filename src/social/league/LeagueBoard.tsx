/*
 * Draws the league board: a head with the period switch, a podium for the first three places, rows
 * for the rest and a rule line with the points per result. The data and the loading come in as one
 * `league` object; the components here keep no more than the measured width and the position of
 * the switch. `LeagueBoard` chooses between skeleton, error, empty board and list, and hands
 * entries to `PodiumSlot` and `LeagueRow`, which share their texts through `useEntryTexts`.
 * Pressing an entry goes through `useOpenLeagueEntry` to a profile.
 */
import { memo, useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import type { LeagueEntry, LeaguePeriod } from '../../core/service/socialApi';
import { groupDigits } from '../../core/turkish';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { PrimaryButton, ScalePress } from '../../ui/Buttons';
import { Text } from '../../ui/boxedText';
import { FitText } from '../../ui/FitText';
import { Pressable } from '../../ui/Pressable';
import { RankEmblem } from '../../ui/Rank';
import { useRankMeta } from '../../ui/rankList';
import { rankTones } from '../../ui/rankTones';
import { useDecorReduced } from '../../ui/reducedMotion';
import { aboveShadowsStyle, colors, radii, shadows, spacing } from '../../ui/theme';
import { VipBadge, VipCrown } from '../../ui/Vip';
import { cacheProfilePreview } from '../kit/cachedProfilePreview';
import type { LeagueState } from './useLeague';

/**
 * Two overloads, so that the compiler demands a `userId` for another player's profile and none for
 * the player's own.
 */
export interface LeagueNavigation {
  navigate(route: 'Profil'): void;
  navigate(route: 'UserProfile', params: { userId: string }): void;
}

/** Returns a function that opens the profile of a player on the board. */
export function useOpenLeagueEntry(navigation: LeagueNavigation) {
  // Keeps its identity while `navigation` does. The memoised slots and rows receive it as a prop
  // and would otherwise render again with every render of the board.
  return useCallback(
    (entry: LeagueEntry) => {
      if (entry.isMe) return navigation.navigate('Profil');
      // Must come before `navigate`, so that the profile finds the preview on its first render.
      cacheProfilePreview(entry);
      navigation.navigate('UserProfile', { userId: entry.id });
    },
    [navigation],
  );
}

/**
 * The sign depends on the rounded number: -0.4 rounds to zero and gets no minus.
 */
const formatPoints = (points: number) => `${Math.round(points) < 0 ? '-' : ''}${groupDigits(points)}`;
/**
 * Adds a plus to gains. A loss already has its minus from `formatPoints`, and zero has no sign.
 */
const formatSigned = (points: number) => `${Math.round(points) > 0 ? '+' : ''}${formatPoints(points)}`;

/** Returns the texts that the podium and the rows share. */
function useEntryTexts({ name, isMe, points, rank, pos }: LeagueEntry, lp: number | undefined) {
  // Calls a hook, so this function must itself be called unconditionally while a component
  // renders.
  const { label } = useRankMeta(rank);
  const shownName = isMe ? 'Sen' : name;
  // Without `lp`, the entry's own points take its place with a sign: 30 points read “+30 LP”. With
  // an `lp` of 450 the text is “450 LP”, and the components show the week's points separately.
  return {
    name: shownName,
    rank: label,
    points: `${lp === undefined ? formatSigned(points) : formatPoints(lp)} LP`,
    spokenText: `${pos}. ${shownName}, ${label}${lp === undefined ? '' : ` ${formatPoints(lp)} LP`}`,
  };
}

function resetText(seconds: number | null | undefined): string {
  // Covers a missing time as well as zero and negative ones. The text then names the day of the
  // reset instead of a remaining time.
  if (!seconds || seconds <= 0) return 'Pazartesi sıfırlanır';
  const days = Math.floor(seconds / 86_400);
  // Hours left over after the full days. 183,600 seconds are 2 days and 10,800 seconds, thus 3
  // hours: “2 gün 3 saat sonra sıfırlanır”.
  const hours = Math.floor((seconds % 86_400) / 3600);
  // Parts that are zero become `false` and are filtered out, so 7,200 seconds read “2 saat”
  // without “0 gün”.
  const left = [days > 0 && `${days} gün`, hours > 0 && `${hours} saat`].filter(Boolean).join(' ');
  // Nothing is left if less than an hour remains: 1,800 seconds give neither days nor hours.
  return left ? `${left} sonra sıfırlanır` : 'Bu gece sıfırlanır';
}

interface LeagueProps {
  league: LeagueState;
}

export function LeagueHead({ league }: LeagueProps) {
  // `view` is missing until the board has loaded. The head is drawn all the same, and `resetText`
  // copes with the missing time.
  const { weekly, legacy, view, period, setPeriod } = league;
  return (
    <View style={styles.headBox}>
      <View style={styles.head}>
        <AppGradient colors={['#FFE9A8', '#F5B83D']} style={styles.trophyTile}>
          <Text style={styles.trophy}>🏆</Text>
        </AppGradient>
        <View style={styles.flexible}>
          <Text numberOfLines={1} style={styles.title}>
            {weekly ? 'Haftanın yıldızları' : 'Genel sıralama'}
          </Text>
          <FitText minimumFontScale={0.8} style={styles.muted}>
            {weekly ? `Haftalık lig puanı · ${resetText(view?.resetsIn)}` : 'Rütbe ve lig puanına göre'}
          </FitText>
        </View>
      </View>
      {legacy ? null : <PeriodSwitch period={period} onChange={setPeriod} />}
    </View>
  );
}

/**
 * The order must match the positions in `PeriodSwitch`, where the thumb stands on the left for
 * “week” and on the right otherwise. Its width also assumes two tabs.
 */
const PERIODS: [LeaguePeriod, string][] = [
  ['week', 'Bu hafta'],
  ['all', 'Genel'],
];

function PeriodSwitch({ period, onChange }: { period: LeaguePeriod; onChange: (period: LeaguePeriod) => void }) {
  const reduced = useDecorReduced();
  // Unknown until the first layout. Until then the thumb has no width and stays unseen.
  const [width, setWidth] = useState(0);
  const to = period === 'week' ? 0 : 1;
  // Starts at the chosen period, so the thumb doesn't slide when the switch first appears.
  const position = useSharedValue(to);
  useEffect(() => {
    position.value = reduced ? to : withTiming(to, { duration: 260, easing: Easing.out(Easing.cubic) });
  }, [to, reduced, position]);
  // The 8 is the padding of the track, 4 on either side: a track of 328 gives a thumb of 160.
  // Before the layout the result would be -4, hence the lower limit.
  const half = Math.max(0, (width - 8) / 2);
  // The shared value runs from 0 to 1 and not in points, so a change of width, as when the phone
  // is turned, moves the thumb to the right place without an animation.
  const moved = useAnimatedStyle(() => ({ transform: [{ translateX: position.value * half }] }));
  return (
    <View
      accessibilityRole="tablist"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.track}
    >
      <Animated.View style={[styles.thumb, { width: half }, moved]} />
      {PERIODS.map(([id, label]) => (
        <Pressable
          key={id}
          accessibilityRole="tab"
          aria-selected={id === period}
          hitSlop={6}
          onPress={() => onChange(id)}
          style={styles.tab}
        >
          <Text style={[styles.tabText, id === period && styles.tabOn]}>{label}</Text>
        </Pressable>
      ))}
    </View>
  );
}

interface LeagueBoardProps extends LeagueProps {
  navigation: LeagueNavigation;
  /** Maximum number of places to show. */
  limit: number;
  /** Whether to show the player's own place below the others if it isn't among them. */
  inlineMe?: boolean;
}

/**
 * Indexes into the shown entries, from left to right: second place, winner in the middle, third
 * place.
 */
const PODIUM_ORDER = [1, 0, 2];
/**
 * A space at which a line isn't broken.
 */
const NO_BREAK = '\u00A0';

export function LeagueBoard({ league, navigation, limit, inlineMe = true }: LeagueBoardProps) {
  const { status, view, items, mine, weekly, rankLp, authed, period, load } = league;
  const open = useOpenLeagueEntry(navigation);
  // A board that is already there stays visible when a later load fails. The error takes its place
  // only if there is nothing to show.
  if (!view) {
    // Any status other than an error counts as loading here, including the moment before the first
    // request.
    if (status !== 'error') return <LeagueSkeleton />;
    return (
      <View style={styles.state}>
        <Text style={styles.stateTitle}>Sıralama yüklenemedi</Text>
        <Text style={styles.stateText}>Bağlantını kontrol edip yeniden dene.</Text>
        <PrimaryButton title="Tekrar dene" variant="muted" onPress={() => void load(period, true)} />
      </View>
    );
  }
  // The board has loaded but nobody is on it. This differs from a missing `view`, so it offers no
  // retry.
  if (items.length === 0) {
    return (
      <View style={styles.state}>
        <Text style={styles.flag}>🏁</Text>
        <Text style={styles.stateTitle}>{weekly ? 'Bu hafta henüz maç yok' : 'Henüz sıralama yok'}</Text>
        <Text style={styles.stateText}>İlk galibiyetini al, listenin zirvesine sen yerleş.</Text>
      </View>
    );
  }
  const shown = items.slice(0, limit);
  // Compared with the shown entries and not with `items`: with a limit of 10, a player in 15th
  // place is in the list but still gets the extra row below.
  const isShown = mine && shown.some(({ id }) => id === mine.id);
  // Used for the places from the fourth on and for the player's own row, so both look and behave
  // alike.
  const row = (entry: LeagueEntry) => (
    <LeagueRow key={entry.id} entry={entry} lp={rankLp(entry)} weekly={weekly} onPress={open} />
  );
  return (
    <View>
      <AppGradient colors={['#24306B', '#101A33']} style={styles.podium}>
        {PODIUM_ORDER.map((place) => {
          // Undefined if the board has fewer than three players or `limit` is below 3.
          const entry = shown[place];
          // An empty box of equal width keeps the winner in the middle when a neighbour is
          // missing.
          if (!entry) return <View key={place} style={styles.flexible} />;
          return (
            <PodiumSlot key={place} entry={entry} place={place} lp={rankLp(entry)} weekly={weekly} onPress={open} />
          );
        })}
      </AppGradient>
      {shown.slice(3).map(row)}
      {inlineMe && mine && !isShown ? (
        <>
          <View style={styles.divider}>
            <View style={styles.line} />
            <Text style={styles.yours}>SENİN SIRAN</Text>
            <View style={styles.line} />
          </View>
          {row(mine)}
        </>
      ) : null}
      {inlineMe && !mine && authed ? (
        <Text style={styles.hint}>
          {weekly ? 'Bu hafta maç oynayınca sen de listede yer alırsın.' : 'İlk maçından sonra sıralamaya girersin.'}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * Indexed by place, starting with 0 for the winner. The podium aligns its slots at the bottom, so
 * the falling heights of the bases form its steps.
 */
const MEDALS = [
  { ring: '#F2C04F', base: ['#FFE08A', '#F0B23A'], ink: '#7A4A0C', height: 50 },
  { ring: '#B8C4D6', base: ['#E8EEF6', '#B4C0D2'], ink: '#42526B', height: 36 },
  { ring: '#D79A68', base: ['#F3CBA6', '#CB8A55'], ink: '#6B3B17', height: 28 },
] as const;

interface EntryProps {
  entry: LeagueEntry;
  /**
   * Absent if there is no such number for the entry; `points` is then shown in its place.
   */
  lp?: number;
  weekly: boolean;
  onPress: (entry: LeagueEntry) => void;
}

/**
 * `place` counts from 0 and must be below 3, as there are no further medals; the number on the
 * base is `place + 1`. Slots without a crown or a weekly gain keep an empty box or a blank line
 * there, so the parts of neighbouring slots line up above their bases.
 */
const PodiumSlot = memo(function PodiumSlot({ entry, place, lp, weekly, onPress }: EntryProps & { place: number }) {
  const texts = useEntryTexts(entry, lp);
  const { ring, base, ink, height } = MEDALS[place];
  // The ring is 8 larger than the photo, which leaves a coloured rim of 4 all round: 64 around 56
  // for the winner, 54 around 46 for the others.
  const size = place === 0 ? 56 : 46;
  return (
    <ScalePress accessibilityLabel={texts.spokenText} onPress={() => onPress(entry)} style={styles.slot}>
      <View style={styles.crown}>{place === 0 ? <VipCrown size={26} /> : null}</View>
      <View style={[styles.ring, { width: size + 8, height: size + 8, backgroundColor: ring }]}>
        <Avatar uri={entry.avatarUrl} size={size} />
        {entry.isVip ? <VipBadge size="xs" style={styles.vip} /> : null}
      </View>
      <Text numberOfLines={1} style={[styles.slotName, entry.isMe && styles.meOnStage]}>
        {texts.name}
      </Text>
      <View style={styles.rankLine}>
        <RankEmblem rank={entry.rank} size={15} />
        <FitText minimumFontScale={0.75} style={[styles.rankText, { color: rankTones(entry.rank).light }]}>
          {texts.rank}
        </FitText>
      </View>
      <View style={styles.pill}>
        <FitText minimumFontScale={0.75} style={styles.pillText}>
          {texts.points}
        </FitText>
      </View>
      <FitText minimumFontScale={0.75} style={styles.gained}>
        {weekly && lp !== undefined ? `${formatSigned(entry.points)} bu hafta` : ' '}
      </FitText>
      <AppGradient colors={base} style={[styles.base, { height }]}>
        <Text style={[styles.number, { color: ink }]}>{place + 1}</Text>
      </AppGradient>
    </ScalePress>
  );
});

/** A row of the board, for a player below the podium or for the player's own place. */
export const LeagueRow = memo(function LeagueRow({ entry, lp, weekly, onPress }: EntryProps) {
  const texts = useEntryTexts(entry, lp);
  // Shown just when `points` isn't already the main number on the right. The line break puts the
  // gain on a line of its own, and the text below has room for two.
  const gained = weekly && lp !== undefined ? `${formatSigned(entry.points)} LP bu hafta\n` : '';
  // For 3 wins in 5 games this gives “3 galibiyet · 5 maç”. When it is drawn, the spaces become
  // unbreakable except the one before the dot, so a narrow row wraps there and not between a
  // number and its unit.
  const counts = `${gained}${entry.wins} galibiyet · ${entry.games} maç`;
  return (
    <ScalePress
      activeScale={0.98}
      accessibilityLabel={texts.spokenText}
      onPress={() => onPress(entry)}
      style={[styles.row, entry.isMe && styles.myRow]}
    >
      <View style={[styles.place, entry.isMe && styles.myPlace]}>
        <FitText style={[styles.placeText, entry.isMe && styles.myPlaceText]}>{entry.pos}</FitText>
      </View>
      <Avatar uri={entry.avatarUrl} size={38} />
      <View style={styles.flexible}>
        <View style={styles.nameLine}>
          <Text numberOfLines={1} style={[styles.name, entry.isMe && styles.me]}>
            {texts.name}
          </Text>
          {entry.isVip ? <VipBadge size="xs" /> : null}
        </View>
        <Text numberOfLines={2} style={styles.muted}>
          {/* Keeps each number on the same line as its unit. */}
          {counts.replace(/ (?!·)/g, NO_BREAK)}
        </Text>
      </View>
      <View style={styles.right}>
        <View style={styles.rankLine}>
          <RankEmblem rank={entry.rank} size={16} />
          <Text style={[styles.rankText, { color: rankTones(entry.rank).dark }]}>{texts.rank}</Text>
        </View>
        <Text style={styles.points}>{texts.points}</Text>
      </View>
    </ScalePress>
  );
});

/** About as tall as a short board, so that the content below moves less when the board has loaded. */
const LeagueSkeleton = () => (
  <View accessible accessibilityLabel="Sıralama yükleniyor">
    <View style={styles.greyPodium} />
    {[0, 1, 2].map((row) => (
      <View key={row} style={styles.greyRow} />
    ))}
  </View>
);

/**
 * Wins and draws get their plus here, but `lose` is printed as it comes and has to bring its own
 * minus: -10 reads “Mağlubiyet -10”.
 */
export const LeagueRule = ({ league: { pts } }: LeagueProps) => (
  <FitText minimumFontScale={0.7} style={styles.rule}>
    {`Galibiyet +${pts.win} · Beraberlik +${pts.draw} · Mağlubiyet ${pts.lose} lig puanı`}
  </FitText>
);

/** The style of the card around a board. */
export const leagueStyles = StyleSheet.create({
  card: {
    padding: spacing.md,
    borderRadius: radii.xl,
    borderWidth: 1,
    borderColor: '#EDF0F6',
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
});

/**
 * The offsets of `thumb` repeat the padding of `track`, and `PeriodSwitch` subtracts the same
 * padding from the width, so these numbers must change together. The thumb has a shadow and comes
 * before the tabs; `aboveShadowsStyle` on `tab` keeps Android from drawing it over their labels.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  headBox: { gap: spacing.md, paddingBottom: spacing.md },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  trophyTile: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 13 },
  trophy: { fontSize: 20, lineHeight: 26 },
  title: { color: colors.text, fontSize: 16, lineHeight: 21, fontWeight: '800' },
  muted: { color: colors.textMuted, fontSize: 12, lineHeight: 16 },
  track: { flexDirection: 'row', height: 40, padding: 4, borderRadius: 14, backgroundColor: colors.bgMint },
  thumb: {
    position: 'absolute',
    left: 4,
    top: 4,
    bottom: 4,
    borderRadius: 10,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  tab: { flex: 1, alignItems: 'center', justifyContent: 'center', ...aboveShadowsStyle },
  tabText: { color: colors.textMuted, fontSize: 13, fontWeight: '700' },
  tabOn: { color: colors.text },
  state: { alignItems: 'center', gap: 6, paddingVertical: spacing.xl, paddingHorizontal: spacing.md },
  flag: { fontSize: 30, lineHeight: 38 },
  stateTitle: { color: colors.text, fontSize: 15, fontWeight: '800', textAlign: 'center' },
  stateText: { marginBottom: 6, color: colors.textMuted, fontSize: 13, lineHeight: 18, textAlign: 'center' },
  podium: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: 6,
    overflow: 'hidden',
    marginBottom: spacing.sm,
    paddingTop: spacing.sm,
    paddingHorizontal: spacing.sm,
    borderWidth: 0,
    borderRadius: radii.lg,
  },
  slot: { flex: 1, alignItems: 'center' },
  crown: { height: 20, justifyContent: 'flex-end' },
  ring: { alignItems: 'center', justifyContent: 'center', borderRadius: 999 },
  vip: { position: 'absolute', bottom: -4 },
  slotName: { maxWidth: '100%', marginTop: 7, color: '#FFFFFF', fontSize: 13, lineHeight: 17, fontWeight: '800' },
  me: { color: colors.primary },
  meOnStage: { color: '#FFB3A6' },
  rankLine: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 3 },
  rankText: { fontSize: 11, lineHeight: 16, fontWeight: '700' },
  pill: {
    maxWidth: '100%',
    marginTop: 4,
    paddingVertical: 2,
    paddingHorizontal: 8,
    borderRadius: 999,
    backgroundColor: 'rgba(255,255,255,0.16)',
  },
  pillText: { color: '#FFFFFF', fontSize: 11, lineHeight: 15, fontWeight: '800', fontVariant: ['tabular-nums'] },
  gained: { maxWidth: '100%', marginVertical: 3, color: '#B9C4EA', fontSize: 10.5, lineHeight: 14 },
  base: {
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
  },
  number: { fontSize: 18, lineHeight: 23, fontWeight: '900' },
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 7,
    paddingHorizontal: spacing.sm,
    borderRadius: radii.md,
  },
  myRow: { backgroundColor: colors.chipFree },
  place: {
    minWidth: 26,
    height: 26,
    paddingHorizontal: 5,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    backgroundColor: colors.bgMint,
  },
  myPlace: { backgroundColor: colors.primary },
  placeText: { color: colors.textMuted, fontSize: 12, fontWeight: '800', fontVariant: ['tabular-nums'] },
  myPlaceText: { color: '#FFFFFF' },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  name: { flexShrink: 1, color: colors.text, fontSize: 14, lineHeight: 19, fontWeight: '700' },
  right: { alignItems: 'flex-end' },
  points: { color: colors.text, fontSize: 13, lineHeight: 18, fontWeight: '800', fontVariant: ['tabular-nums'] },
  divider: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, marginVertical: 6 },
  line: { flex: 1, height: StyleSheet.hairlineWidth, backgroundColor: colors.border },
  yours: { color: colors.textMuted, fontSize: 10, fontWeight: '800', letterSpacing: 1 },
  hint: { paddingVertical: spacing.sm, color: colors.textMuted, fontSize: 12.5, lineHeight: 17, textAlign: 'center' },
  greyPodium: { height: 205, marginBottom: spacing.sm, borderRadius: radii.lg, backgroundColor: colors.bgMint },
  greyRow: { height: 44, marginVertical: 5, borderRadius: radii.md, backgroundColor: colors.bgMint },
  rule: { marginTop: spacing.sm, color: colors.textMuted, fontSize: 11.5, lineHeight: 16, textAlign: 'center' },
});
