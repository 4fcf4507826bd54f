/*
 * Shows a card that sums up who visited the player's profile, with a badge for those who are new.
 * While its screen has focus, the card polls the service and, along with each report, reads when
 * this player last saw the list. `countNewViewers` compares the two. `markViewersSeen` writes that
 * time and the card itself never does, so the badge goes away at the first poll after the list has
 * been marked as seen. Both sides use the service's clock, which keeps a wrong phone clock out of
 * the comparison.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Circle, Path } from 'react-native-svg';
import { parseNumber } from '../../core/lookup';
import { poll } from '../../core/service/polling';
import { serviceTime } from '../../core/service/serviceTime';
import { socialApi, type ViewersReport } from '../../core/service/socialApi';
import { useAppStore } from '../../core/store';
import { readPlayerStorage } from '../../core/store/playerStorage';
import { unencryptedStore } from '../../platform/unencryptedStore';
import { AppGradient } from '../../ui/AppGradient';
import { BlurredAvatar, LockGlyph } from '../../ui/Avatar';
import { ScalePress } from '../../ui/Buttons';
import { Text } from '../../ui/boxedText';
import { FitText } from '../../ui/FitText';
import { LineIcon } from '../../ui/LineIcon';
import { useWhileFocused } from '../../ui/screenFocus';
import { colors, spacing } from '../../ui/theme';

/**
 * `markViewersSeen` appends a colon and the player's id, so that players who share a phone don't
 * clear each other's badges.
 */
const SEEN_AT_KEY = 'viewers_seen_at';
/** Milliseconds between polls. The list shows how long ago each visit was, and the app often stays open for hours. */
export const PROFILE_VIEWERS_POLL_MS = 60_000;
const MAX_FACES = 3;
const FACE_SIZE = 36;

/** Marks all visitors up to now as seen. */
export const markViewersSeen = (): Promise<boolean> =>
  unencryptedStore.set(`${SEEN_AT_KEY}:${useAppStore.getState().user.id}`, String(serviceTime()));

/**
 * Gives 0 if nothing is stored, if the text isn't a number or if reading fails. Every dated visit
 * is later than 0, so in doubt visitors count as new. Because this never rejects, the card can
 * wait for it together with the report.
 */
const readSeenAt = (): Promise<number> =>
  readPlayerStorage(SEEN_AT_KEY, useAppStore.getState().user.id).then(
    (text) => Number(text) || 0,
    () => 0,
  );

export const EyeGlyph = ({ size = 18, color = '#FFFFFF' }: { size?: number; color?: string }) => (
  <LineIcon size={size} color={color}>
    <Path d="M2.5 12 C5.2 7.3 8.4 5 12 5 C15.6 5 18.8 7.3 21.5 12 C18.8 16.7 15.6 19 12 19 C8.4 19 5.2 16.7 2.5 12 Z" />
    <Circle cx={12} cy={12} r={3.2} fill={color} stroke="none" />
  </LineIcon>
);

/**
 * The three values come from the same poll and are replaced together. A report paired with a later
 * `at` would make its visits look more recent than they were.
 */
interface Visits {
  report: ViewersReport;
  /** When the report arrived, by the service's clock. The report says how long ago each visit was. */
  at: number;
  /**
   * When the player last saw the list, in milliseconds by the service's clock, or 0 if that isn't
   * known.
   */
  seen: number;
}

/** Returns how many visitors came after the player last saw the list. */
export function countNewViewers({ report, at, seen }: Visits): number {
  // `ago` is in seconds, the rest in milliseconds. With `at` 13:00 and `seen` 12:00, an `ago` of
  // 600 gives 12:50 and counts, while 7200 gives 11:00 and doesn't. A visit at exactly `seen`
  // isn't new. Only listed visitors are counted, so the result can be lower than the report's
  // total.
  return (report.viewers ?? []).filter(({ ago }) => at - parseNumber(ago) * 1000 > seen).length;
}

/**
 * The players who visited the profile. A placeholder reserves the card's space during the first load. If that load
 * fails, neither shows until a later one succeeds.
 */
export function ProfileViewersCard({ onOpen }: { onOpen: () => void }) {
  const [visits, setVisits] = useState<Visits>();
  // Stays true once set. That does no harm after a later success, because `visits` is checked
  // first when rendering.
  const [isMissing, setMissing] = useState(false);
  useWhileFocused(() => {
    return poll(async (isWanted) => {
      // A failed request becomes null instead of rejecting, so a failure after the first success
      // leaves the previous report on screen. The seen time is read again at each poll, since the
      // player may have opened the list in between.
      const [report, seen] = await Promise.all([socialApi.viewers().catch(() => null), readSeenAt()]);
      // Polling may have stopped while the answers were on their way, and a late one must not
      // change the state.
      if (!isWanted()) return;
      if (report) setVisits({ report, at: serviceTime(), seen });
      else setMissing(true);
    }, PROFILE_VIEWERS_POLL_MS).stop;
  }, []);
  if (!visits) return isMissing ? null : <View style={styles.toCome} />;

  const { viewers = [], total, days, today = 0, isVip = false } = visits.report;
  // A total that is missing or 0 gives way to the length of the list, so the title can't say that
  // nobody came above a row of faces.
  const visitorCount = total || viewers.length;
  // Counted from the stored arrival time, not from the current time, so rendering again doesn't
  // turn old visits into new ones.
  const newCount = countNewViewers(visits);
  const todayText = today > 0 ? ` · bugün ${today}` : '';
  return (
    <AppGradient
      colors={['#1B2A5E', '#2E2A78', '#3A2C82']}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={styles.card}
    >
      <View style={styles.row}>
        <View style={styles.eye}>
          <EyeGlyph size={19} />
        </View>
        <View style={styles.flexible}>
          <FitText minimumFontScale={0.8} style={styles.title}>
            {visitorCount > 0 ? `Profiline ${visitorCount} kişi baktı` : 'Profiline bakanlar'}
          </FitText>
          <FitText minimumFontScale={0.8} style={styles.subtitle}>
            {visitorCount > 0 ? `Son ${days} günde${todayText}` : 'Henüz kimse bakmadı'}
          </FitText>
        </View>
        {newCount > 0 ? <Text style={styles.fresh}>{`${newCount} yeni`}</Text> : null}
      </View>
      <View style={styles.row}>
        {viewers.length > 0 ? (
          <View style={[styles.faces, styles.flexible]}>
            {viewers.slice(0, MAX_FACES).map(({ avatarUrl, gender }, index) => (
              <BlurredAvatar
                key={index}
                uri={avatarUrl}
                gender={gender}
                size={FACE_SIZE}
                blur={!isVip}
                style={[styles.face, index > 0 && styles.behind]}
              />
            ))}
            {isVip ? null : (
              <View style={[styles.lock, styles.behind]}>
                <LockGlyph size={13} color="#C9D3F0" />
              </View>
            )}
          </View>
        ) : null}
        <ScalePress
          accessibilityLabel="Profiline bakanları gör"
          onPress={onOpen}
          style={[styles.button, viewers.length === 0 && styles.flexible]}
        >
          <Text style={styles.buttonText}>Kimler baktı?</Text>
          <LineIcon size={14} color={colors.primaryDark} d="M5 12 H19 M13 6 L19 12 L13 18" />
        </ScalePress>
      </View>
    </AppGradient>
  );
}

/**
 * `toCome` has to match the card's height, or the content below jumps when the report arrives: 38
 * for the upper row, 14 for the gap and 40 for the button make 92, which leaves 32 of its 124 for
 * the padding. `behind` pulls a circle 10 to the left over its neighbour, so three faces and the
 * lock take 36 + 3 * 26 = 114.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  card: { gap: 14, padding: spacing.lg, borderRadius: 22 },
  toCome: { height: 124, borderRadius: 22, backgroundColor: 'rgba(27,42,94,0.07)' },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  eye: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    backgroundColor: colors.primary,
  },
  title: { color: '#FFFFFF', fontSize: 15.5, lineHeight: 21, fontWeight: '800' },
  subtitle: { color: '#B9C4EA', fontSize: 12.5, lineHeight: 17 },
  fresh: {
    paddingHorizontal: 10,
    borderRadius: 12,
    overflow: 'hidden',
    color: '#FFFFFF',
    fontSize: 11.5,
    lineHeight: 24,
    fontWeight: '800',
    backgroundColor: colors.primary,
  },
  faces: { flexDirection: 'row' },
  face: { borderRadius: FACE_SIZE / 2, borderWidth: 0 },
  behind: { marginLeft: -10 },
  lock: {
    width: FACE_SIZE,
    height: FACE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: FACE_SIZE / 2,
    borderWidth: 2,
    borderColor: '#2E2A78',
    backgroundColor: '#1A2350',
  },
  button: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 14,
    borderRadius: 14,
    backgroundColor: '#FFFFFF',
  },
  buttonText: { color: colors.primaryDark, fontSize: 13, fontWeight: '800' },
});
