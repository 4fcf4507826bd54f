/*
 * Shows a full-screen modal with the rank journey, the achievements and a closing trophy card. All
 * of it is derived from the user record on each render: the progression helpers supply match
 * figures and league progress, and the rank hooks supply labels and positions. Since nothing is
 * copied into state, a changed user shows up without any reset. The progress hook is exported so
 * that other components can show the same figures.
 */
import { ScrollView, StatusBar, StyleSheet, Text, View } from 'react-native';
import type { League } from '../../core/contentDefaults';
import { leagueProgress, matchStats } from '../../core/progression';
import type { User } from '../../core/store/records';
import { AppGradient } from '../../ui/AppGradient';
import { AppModal } from '../../ui/AppModal';
import { column } from '../../ui/column';
import { FitText } from '../../ui/FitText';
import { useAppSafeArea } from '../../ui/insets';
import { MotionPressable } from '../../ui/motion';
import { useRankList, useRankMeta } from '../../ui/rankList';
import { colors, shadows, spacing } from '../../ui/theme';
import { PIcon, type ProfileIconName, ProfileMedal } from './profileArt';
import { RankJourney } from './RankJourney';

/**
 * The `Record<League, string>` type demands a text for each league, so a league added without one
 * here fails to compile. The keys have to match the rank codes, because the journey looks notes up
 * by code.
 */
const RANK_NOTES: Record<League, string> = {
  BRONZ: 'Başlangıç rütbesi',
  GUMUS: 'Bronzdan sonraki rütbe',
  ALTIN: 'Orta lig',
  ELMAS: 'Üst lig',
  EFSANE: 'En yüksek rütbe',
};

/**
 * In display order from left to right, which puts the winner in the middle. The steps are aligned
 * at the bottom, so the heights alone form the podium.
 */
const PODIUM = [
  { place: 2, height: 30 },
  { place: 1, height: 46 },
  { place: 3, height: 23 },
];

/**
 * The player's data for the “Profil” tab and this page, without the balance. That changes often, and the tab's header
 * reads it from the store itself.
 */
export type UserWithoutChips = Omit<User, 'chips'>;

/** Returns the player's rank and their progress to the next one. */
export function useRankProgress(user: UserWithoutChips) {
  const { label, index } = useRankMeta(user.rank);
  // Undefined when the player's rank is the last in the list.
  const next = useRankList()[index + 1];
  const { lp, left, pct } = leagueProgress(user);
  // With no next rank, `pct` is ignored and progress is 1, so the journey hides the bar in the
  // current step. Callers should check `next` to recognise the highest rank, since `pct` alone
  // doesn't tell them.
  return { label, index, next, lp, left, progress: next ? pct : 1 };
}

interface RankSheetProps {
  visible: boolean;
  user: UserWithoutChips;
  /**
   * Called by the close button and by the modal's back action. The sheet doesn't hide itself: the
   * owner has to set `visible` to false.
   */
  onClose: () => void;
}

/** A full-screen page with all ranks and the player's achievements. */
export function RankSheet({ visible, user, onClose }: RankSheetProps) {
  return (
    <AppModal visible={visible} transparent={false} animationType="slide" onBack={onClose}>
      <StatusBar barStyle="dark-content" />
      <Page user={user} onClose={onClose} />
    </AppModal>
  );
}

function Page({ user, onClose }: Omit<RankSheetProps, 'visible'>) {
  // The top inset pads the whole page, which keeps the header clear of the status bar. The bottom
  // inset pads the scrolled content instead, so cards can pass through that area while the last
  // one can still be scrolled above it.
  const { top, bottom } = useAppSafeArea();
  const { progress } = useRankProgress(user);
  const { games, winRate } = matchStats(user);
  // The header sits outside the scroll view, so the close button stays within reach at any scroll
  // position.
  return (
    <View accessibilityViewIsModal style={[styles.page, { paddingTop: top }]}>
      <View style={styles.head}>
        <View style={styles.flexible}>
          <FitText accessibilityRole="header" style={styles.title}>
            Lig yolculuğun
          </FitText>
          <FitText style={styles.muted}>Tüm rütbeler, tek sayfada</FitText>
        </View>
        <MotionPressable accessibilityLabel="Rütbeleri kapat" hitSlop={8} onPress={onClose} style={styles.close}>
          <Text style={styles.cross}>✕</Text>
        </MotionPressable>
      </View>
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingBottom: bottom + spacing.lg }]}
      >
        <RankJourney rank={user.rank} progress={progress} gamesPlayed={games} winRate={winRate} notes={RANK_NOTES} />
        <Achievements user={user} />
        <AppGradient colors={['#FFF5D9', '#FFE8B3']} style={styles.finale}>
          <PIcon name="trophy" size={46} color="#AA7425" />
          <Text style={styles.finaleTitle}>Hedef: Ligin zirvesi</Text>
          <Text style={styles.finaleText}>Her yeni rütbe, kupaya giden yolda bir adım daha.</Text>
          <View style={styles.podium}>
            {PODIUM.map(({ place, height }) => (
              <View key={place} style={[styles.podiumStep, { height }, place === 1 && styles.first]}>
                <Text style={styles.podiumText}>{place}</Text>
              </View>
            ))}
          </View>
        </AppGradient>
      </ScrollView>
    </View>
  );
}

/**
 * Works the medals out from the current figures and stores nothing. A medal can therefore turn
 * grey again, for example the social one when both follow counts drop to 0.
 */
function Achievements({ user }: { user: UserWithoutChips }) {
  const { games, wins } = matchStats(user);
  // Position of the rank, counted from 0, so 1 or more means the player is above the first rank.
  const { index } = useRankMeta(user.rank);
  // A player with 5 games, 2 wins, no follows in either direction and rank index 1 has earned
  // `first` and `league`, and the header shows “2/4”. A new entry needs a unique `id`, which
  // serves as its key; the total follows from the length of the list.
  const list: { id: string; title: string; icon: ProfileIconName; earned: boolean }[] = [
    { id: 'first', title: 'İlk Masa', icon: 'star', earned: games >= 1 },
    { id: 'wins', title: '3 Galibiyet', icon: 'trophy', earned: wins >= 3 },
    { id: 'social', title: 'Sosyal', icon: 'chat', earned: user.followers + user.following > 0 },
    { id: 'league', title: 'Lig Atlama', icon: 'up', earned: index >= 1 },
  ];
  // Each medal is a single accessible element whose label includes its state. Otherwise only the
  // colours would tell whether it has been earned.
  return (
    <View style={styles.card}>
      <View style={styles.cardHead}>
        <Text accessibilityRole="header" style={styles.cardTitle}>
          Başarılar
        </Text>
        <Text style={styles.count}>{`${list.filter(({ earned }) => earned).length}/${list.length}`}</Text>
      </View>
      <View style={styles.medals}>
        {list.map(({ id, title, icon, earned }) => (
          <View
            key={id}
            accessible
            accessibilityLabel={`${title}: ${earned ? 'kazanıldı' : 'henüz kazanılmadı'}`}
            style={styles.medal}
          >
            <ProfileMedal icon={icon} size={58} muted={!earned} />
            <FitText minimumFontScale={0.75} style={[styles.medalText, !earned && styles.locked]}>
              {title}
            </FitText>
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * `finale` has no bottom padding, so the podium stands directly on the card's lower edge. Each
 * `medal` has `flex: 1`, which divides the row into equal columns whatever the length of the
 * titles.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  page: { flex: 1, backgroundColor: colors.bg },
  head: {
    ...column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingVertical: 10,
    paddingHorizontal: spacing.lg,
  },
  title: { color: colors.text, fontSize: 22, lineHeight: 28, fontWeight: '800' },
  muted: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  close: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  cross: { color: colors.text, fontSize: 16, lineHeight: 20, fontWeight: '700' },
  content: { ...column, gap: spacing.lg, padding: spacing.lg, paddingTop: spacing.sm },
  card: { gap: spacing.md, padding: spacing.lg, borderRadius: 22, backgroundColor: colors.surface, ...shadows.soft },
  cardHead: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  cardTitle: { color: colors.text, fontSize: 17, lineHeight: 22, fontWeight: '800' },
  count: { color: colors.textMuted, fontSize: 14, fontWeight: '800' },
  medals: { flexDirection: 'row', gap: 6 },
  medal: { flex: 1, alignItems: 'center', gap: 6 },
  medalText: { color: colors.text, fontSize: 11.5, lineHeight: 16, fontWeight: '700' },
  locked: { color: colors.textLight },
  finale: { alignItems: 'center', gap: 4, padding: spacing.xl, paddingBottom: 0, borderRadius: 22 },
  finaleTitle: { color: '#5E3C0B', fontSize: 17, lineHeight: 23, fontWeight: '800' },
  finaleText: { color: '#8A6220', fontSize: 13, lineHeight: 18, textAlign: 'center' },
  podium: { flexDirection: 'row', alignItems: 'flex-end', gap: 4, marginTop: spacing.lg },
  podiumStep: {
    width: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: '#E9BE62',
  },
  first: { backgroundColor: '#C98F2C' },
  podiumText: { color: '#FFFFFF', fontSize: 14, lineHeight: 18, fontWeight: '900' },
});
