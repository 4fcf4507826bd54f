/*
 * Shows the league board with up to `LEAGUE_MAX` places, and a bar fixed over the bottom edge of
 * the screen. One `useLeague` call in `LeagueScreen` supplies the card and the bar, so a change of
 * period reaches both together. The bar holds the player's own row, or a hint on how to get one.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { column } from '../../ui/column';
import { useAppSafeArea } from '../../ui/insets';
import { goBackOrToMain, type PageHeaderNavigationProp } from '../../ui/PageHeader';
import { useBottomInset } from '../../ui/pillInset';
import { colors, shadows, spacing } from '../../ui/theme';
import { CentredHeader } from '../kit/CentredHeader';
import {
  LeagueBoard,
  LeagueHead,
  type LeagueNavigation,
  LeagueRow,
  LeagueRule,
  leagueStyles,
  useOpenLeagueEntry,
} from './LeagueBoard';
import { LEAGUE_MAX } from './localLeaderboard';
import { type LeagueState, useLeague } from './useLeague';

type LeagueScreenNavigation = PageHeaderNavigationProp & LeagueNavigation;

/** Lists the best players of the league. The player's own place, if they have one, stays visible at the bottom. */
export function LeagueScreen({ navigation }: { navigation: LeagueScreenNavigation }) {
  const league = useLeague();
  const end = useBottomInset();
  // The bar is absolutely positioned and covers the end of the list, so its presence also decides
  // the padding below the content. With an inset of 20, that is 116 with the bar and 44 without
  // it.
  const hasBar = league.status === 'ready' && league.items.length > 0;
  return (
    <View style={styles.screen}>
      <CentredHeader title="Lig sıralaması" onBack={() => goBackOrToMain(navigation)} />
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingBottom: end + (hasBar ? 96 : 24) }]}
      >
        <View style={leagueStyles.card}>
          <LeagueHead league={league} />
          <LeagueBoard league={league} navigation={navigation} limit={LEAGUE_MAX} inlineMe={false} />
          <LeagueRule league={league} />
        </View>
      </ScrollView>
      {hasBar ? <OwnPlace league={league} navigation={navigation} /> : null}
    </View>
  );
}

/**
 * A signed-in player without a place gets a hint that depends on the period, because a weekly
 * place takes a match in that week. For someone who isn't signed in, the bar stays but has no
 * content.
 */
function OwnPlace({ league, navigation }: { league: LeagueState; navigation: LeagueScreenNavigation }) {
  const { mine, weekly, rankLp, authed } = league;
  const { bottom } = useAppSafeArea();
  const open = useOpenLeagueEntry(navigation);
  return (
    <View style={[styles.bar, { paddingBottom: bottom + 10 }]}>
      {mine ? (
        <View style={styles.column}>
          <Text style={styles.yours}>SENİN SIRAN</Text>
          <LeagueRow entry={mine} lp={rankLp(mine)} weekly={weekly} onPress={open} />
        </View>
      ) : authed ? (
        <Text style={styles.hint}>
          {weekly ? 'Bu hafta maç oynayınca sen de listede yer alırsın.' : 'İlk maçından sonra sıralamaya girersin.'}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * In `bar`, `shadowOffset` has to follow the `shadows.card` spread to override its offset. The
 * negative height casts the shadow upwards, onto the list.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#F1F3F8' },
  content: { ...column, paddingTop: 4, paddingHorizontal: spacing.lg },
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    paddingTop: 8,
    paddingHorizontal: 12,
    borderTopLeftRadius: 20,
    borderTopRightRadius: 20,
    backgroundColor: '#FFFFFF',
    ...shadows.card,
    shadowOffset: { width: 0, height: -4 },
  },
  column: { width: '100%', maxWidth: 616 },
  yours: { marginLeft: 8, color: colors.textMuted, fontSize: 10, lineHeight: 14, fontWeight: '800', letterSpacing: 1 },
  hint: { paddingVertical: 10, color: colors.textMuted, fontSize: 13, lineHeight: 18, textAlign: 'center' },
});
