import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { type GameKey, normalizeGameKey } from '../core/catalog';
import { GUIDES } from './guides';
import { type HowToNavigationProp, HowToScreen } from './HowToScreen';
import { type IntroNavigation, IntroSheet } from './IntroSheet';

interface GuideRouteProps<Navigation> {
  navigation: Navigation;
  route: { params?: { game?: unknown } };
}

// Both screens are in one file, so that one chunk contains them and the code that they share. If they were in two
// chunks, the shared code would move into the bundle that every lazily loaded screen needs.

interface IntroRouteNavigation extends IntroNavigation {
  replace(route: 'GameHowTo', params: { game: GameKey }): void;
}

/** Shows a game's introduction, or goes on to its how-to if there is none. */
export function GameIntroScreen({ navigation, route }: GuideRouteProps<IntroRouteNavigation>) {
  const game = normalizeGameKey(route.params?.game);
  const { howto, intro } = GUIDES[game];
  useEffect(() => {
    if (!intro) navigation.replace('GameHowTo', { game });
  }, [intro, navigation, game]);
  if (!intro) return <View style={StyleSheet.absoluteFill} />;
  return <IntroSheet navigation={navigation} gameKey={game} game={howto} intro={intro} />;
}

export function GameHowToScreen({ navigation, route }: GuideRouteProps<HowToNavigationProp>) {
  const game = normalizeGameKey(route.params?.game);
  return <HowToScreen navigation={navigation} gameKey={game} game={GUIDES[game].howto} />;
}
