/*
 * Checks that text still fits its box at the largest font scale. Each case is rendered to a JSON
 * tree, and `cutLines` walks that tree, comparing the scaled height of one line with the nearest
 * fixed height around it. It works from styles and props alone, since the test renderer does no
 * layout.
 */
import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { act, create, type ReactTestRenderer, type ReactTestRendererJSON } from 'react-test-renderer';
import { installFakeService } from '../core/service/fakeService';
import { initialGameSession, useGameSession } from '../core/service/gameSession';
import { mapTable } from '../core/store/records';
import { TurnClock } from '../games/tilekit/turnClock';
import { RoomCard } from '../table/joining/RoomCard';
import { CreateBanner } from '../table/joining/TablesHeader';
import { GameFrame } from '../table/match/GameFrame';
import { VipBadge } from '../ui/Vip';

/** The largest font scale that a player can set on Android. */
const MAX_FONT_SCALE = 2;

/** Returns the texts whose lines are higher than the box around them. */
function cutLines(json: ReactTestRendererJSON, maxHeight = Number.POSITIVE_INFINITY): unknown[] {
  // Without a style, a line counts as 1.2 * 14 = 16.8 high.
  const { height, fontSize = 14, lineHeight = 1.2 * fontSize } = StyleSheet.flatten(json.props.style) ?? {};
  if (json.type === 'Text') {
    // An own `maxFontSizeMultiplier` replaces the limit of 2, and `allowFontScaling={false}` turns
    // scaling off. A 16.8 line grows to 33.6 and is too high for a box of 24, but with a
    // multiplier of 1.2 it is 20.16 and fits.
    const { allowFontScaling = true, maxFontSizeMultiplier = MAX_FONT_SCALE, children } = json.props;
    const line = lineHeight * (allowFontScaling ? maxFontSizeMultiplier : 1);
    return line > maxHeight ? [json.children ?? children] : [];
  }
  // Bare strings have no style to measure.
  const inside = (json.children ?? []).filter((child) => typeof child !== 'string');
  // Only a numeric height sets a new limit. For a percentage or no height, the limit of the outer
  // box still applies.
  return inside.flatMap((child) => cutLines(child, typeof height === 'number' ? height : maxHeight));
}

const frame = { x: 0, y: 0, w: 120, h: 24 };
const clock = { statusFrame: frame, secondsFrame: frame, barFrame: frame };

test.each<[string, ReactElement]>([
  ['a badge', <VipBadge key="" size="xs" />],
  [
    'a table in the list',
    <RoomCard key="" item={mapTable({ id: 't1', name: 'Çınaraltı' })} onJoin={() => {}} animate={false} busy={false} />,
  ],
  ['the banner for a new table', <CreateBanner key="" onCreate={() => {}} />],
  [
    'the header of a table',
    <GameFrame key="" game="pisti" pot={4000} rules={[]} onMinimize={() => {}} onLeave={() => {}} onBack={() => {}}>
      {null}
    </GameFrame>,
  ],
  [
    'the turn clock',
    <TurnClock key="" {...clock} active turnKey="" deadline={0} label="TAŞ AT" onTimeout={() => {}} />,
  ],
])("doesn't cut off large text in %s", async (_what, drawing) => {
  installFakeService({});
  // `true` replaces the whole state instead of merging, so nothing from an earlier case remains.
  useGameSession.setState({ ...initialGameSession(), tableId: 'dev-1', tableName: 'Çınaraltı' }, true);
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(drawing);
  });
  // `toJSON` returns null, one node or an array, so wrapping and flattening gives a plain list in
  // each case.
  const drawn = [page.toJSON()].flat().filter((json) => json !== null);
  await act(async () => page.unmount());
  // Comparing with an empty list makes a failure print the texts that were cut.
  expect(drawn.flatMap((json) => cutLines(json))).toEqual([]);
});
