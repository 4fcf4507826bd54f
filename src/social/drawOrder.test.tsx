/*
 * Renders three pieces of the app and looks for views that Android would paint beneath an earlier
 * sibling. Nothing is really drawn: `coveredStyles` walks the JSON tree of the test renderer and
 * compares `position` and `elevation` among siblings. It returns the styles it objects to, so a
 * failing test prints what is covered.
 */
import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { act, create, type ReactTestRenderer, type ReactTestRendererJSON } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { mapUser } from '../core/store/records';
import { LeagueHead } from './league/LeagueBoard';
import type { LeagueState } from './league/useLeague';
import { PlayerHeading } from './player/PlayerHeading';
import { ProfileScreen } from './profile/ProfileScreen';

jest.mock('../platform/secretStore');
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

type Json = ReactTestRendererJSON | string | null | Json[];
/**
 * Texts, nulls and arrays have no style of their own and count as an empty one, as does a view
 * without a style.
 */
const styleOf = (view: Json) =>
  view === null || typeof view === 'string' || Array.isArray(view) ? {} : (StyleSheet.flatten(view.props.style) ?? {});

/**
 * Returns the styles of the views that may overlap an earlier sibling with a higher elevation. Android draws that
 * sibling on top; a browser doesn't.
 */
function coveredStyles(view: Json): object[] {
  if (view === null || typeof view === 'string') return [];
  // The root may be an array if a component renders several views side by side. They are then
  // compared as siblings.
  const children = (Array.isArray(view) ? view : (view.children ?? [])) as Json[];
  const styles = children.map(styleOf);
  const covered = styles.filter((above, index) =>
    styles.slice(0, index).some((below) => {
      // Siblings in the normal flow are laid out next to each other, so at least one of a pair has
      // to be absolute. A missing elevation counts as 0: an absolute view without one, after a
      // sibling with 3, is reported because 3 > 0.
      const overlap = above.position === 'absolute' || below.position === 'absolute';
      return overlap && (below.elevation ?? 0) > (above.elevation ?? 0);
    }),
  );
  return [...covered, ...children.flatMap(coveredStyles)];
}

const player = mapUser({ id: 'a1', name: 'Ayşe', rank: 'GUMUS' });
/**
 * Holds what `LeagueHead` reads, apart from `view`, which it can do without. `legacy` must be
 * false, or the period switch under test isn't rendered.
 */
const league = { weekly: true, legacy: false, period: 'week', setPeriod: () => {} } as unknown as LeagueState;
const navigation = { navigate: () => {}, isFocused: () => true, addListener: () => () => {} } as never;

test.each<[string, () => ReactElement]>([
  ["the medal on a player's photo", () => <PlayerHeading player={player} isFullyLoaded onPreview={() => {}} />],
  ["the camera on the player's own photo", () => <ProfileScreen navigation={navigation} />],
  ['the name of the chosen period', () => <LeagueHead league={league} />],
])('nothing covers %s on Android', async (_what, Drawing) => {
  fakeSignIn({ id: 'me' });
  installFakeService({});
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Drawing />);
  });
  expect(coveredStyles(page.toJSON())).toEqual([]);
  await act(async () => page.unmount());
});
