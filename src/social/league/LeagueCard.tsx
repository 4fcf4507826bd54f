/*
 * Draws a shortened league board under a section heading that can link to the full one. A single
 * `useLeague` call feeds the head, the board and the rule, so they agree on period and status.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { SectionHead } from '../../ui/SectionHead';
import { LeagueBoard, LeagueHead, type LeagueNavigation, LeagueRule, leagueStyles } from './LeagueBoard';
import { useLeague } from './useLeague';

const HOME_SHOW = 5;

interface LeagueCardProps {
  navigation: LeagueNavigation & { navigate(route: 'League'): void };
}

/** The best players of the league, and the player's own place. */
export const LeagueCard = memo(function LeagueCard({ navigation }: LeagueCardProps) {
  const league = useLeague();
  // A board that is loading, failed or empty gets no link title.
  const hasMore = league.status === 'ready' && league.items.length > 0;
  return (
    <View>
      <SectionHead
        title="Lig sıralaması"
        link={hasMore ? 'Tümünü gör' : undefined}
        onLink={() => navigation.navigate('League')}
      />
      <View style={leagueStyles.card}>
        <LeagueHead league={league} />
        <LeagueBoard league={league} navigation={navigation} limit={HOME_SHOW} />
        <LeagueRule league={league} />
      </View>
    </View>
  );
});
