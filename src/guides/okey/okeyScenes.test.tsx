/*
 * Mounts a scene, reads the props of the tiles, pills and texts it rendered, and passes them to
 * the game's rule functions or compares them with its constants. The mounted renderer is kept in a
 * shared variable for the cleanup after each test, so a test should draw one scene.
 */
import type { ReactElement } from 'react';
import { act, create, type ReactTestInstance, type ReactTestRenderer } from 'react-test-renderer';
import { bestCover } from '../../games/okey/rules/cover';
import { checkFinish, OKEY_POINTS } from '../../games/okey/rules/finish';
import type { Tile as GameTile } from '../../games/tilekit/rules/tiles';
import { StillContext } from '../frame/Layer';
import { OkPill } from '../kit/okeyKit';
import { type GuideTileData, Tile, TileRow } from '../kit/okeyTiles';
import { FinishScene } from './FinishScene';
import { GroupsScene } from './GroupsScene';
import { PointsScene } from './PointsScene';

// A wrong example would teach players wrong rules, so these tests compare three scenes with the game's own rules.

const OKEY = { color: 'black', value: 1 } as const;
/**
 * The cast hides mismatches between the two tile shapes from the compiler.
 */
const asTile = (id: string, { c, n }: GuideTileData): GameTile => ({ id, color: c, value: n }) as GameTile;

let page: ReactTestRenderer;
async function draw(scene: ReactElement): Promise<ReactTestInstance> {
  await act(async () => {
    page = create(<StillContext value>{scene}</StillContext>);
  });
  return page.root;
}
afterEach(() => act(() => page.unmount()));

test('the hand in the scene finishes with its fifteenth tile', async () => {
  const scene = await draw(<FinishScene />);
  const drawn = scene.findAllByType(Tile).map(({ props }) => props as { t: GuideTileData; okey?: boolean });
  // Exactly one tile may be marked as okey, and it must be the black 1.
  expect(drawn.filter(({ okey }) => okey).map(({ t }) => t)).toEqual([{ c: OKEY.color, n: OKEY.value }]);
  // Ids come from the position, so equal tiles would stay distinct.
  const hand = drawn.map(({ t }, i) => asTile(`t${i}`, t));
  const laid = hand.find(({ color, value }) => color === 'yellow' && value === 2)!;
  expect(checkFinish(hand, laid.id, OKEY)).toMatchObject({ ok: true, kind: 'normal' });
});

test("the verdicts on runs and groups match the game's rules", async () => {
  const scene = await draw(<GroupsScene />);
  const rows = scene
    .findAllByType(TileRow)
    .map(({ props }) => (props.tiles as GuideTileData[]).map((t, i) => asTile(`${i}`, t)));
  const verdicts = scene.findAllByType(OkPill).map(({ props }) => props.ok);
  expect(verdicts).toEqual([true, false, true]);
  // An empty rest means that the whole row is covered. Rows and pills are paired by their order in
  // the scene.
  expect(rows.map((tiles) => bestCover(tiles, OKEY).rest.length === 0)).toEqual(verdicts);
});

test('shows the points that each kind of finish costs', async () => {
  const scene = await draw(<PointsScene />);
  // Matching the host type counts a text once, not again for its wrapper component.
  const texts = scene.findAll(({ type }) => (type as unknown) === 'Text').map(({ props }) => props.children);
  const { normal, okey, pairs, pairsOkey } = OKEY_POINTS;
  // The pattern wants the typographic minus and a single digit, in the order listed.
  expect(texts.filter((text) => /^−\d$/.test(text))).toEqual([normal, okey, pairs, pairsOkey].map((n) => `−${n}`));
});
