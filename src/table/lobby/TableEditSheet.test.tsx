/*
 * Renders the edit sheet for an owner with 4.000 chips, moves the fee away from the current one
 * and back, and checks which fees are selected or disabled.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn, fakeTable } from '../../core/service/fakePlayer';
import { useAppStore } from '../../core/store';
import { EditSheet } from './TableEditSheet';

jest.mock('../../platform/secretStore');

test.each([
  ['10.000', 10_000],
  ['7.000, which is no longer offered', 7000],
])('lets an owner left with 4.000 chips return to the current fee of %s', (_fee, stake) => {
  fakeSignIn({ id: 'u1', chips: 4000 });
  useAppStore.getState().restoreLobby(fakeTable({ id: 't1', gameType: 'pisti', stake, ownerId: 'u1' }));
  const look = { main: '#000000', accent: '#000000' };
  let sheet!: ReactTestRenderer;
  act(() => {
    sheet = create(<EditSheet visible game="pisti" look={look} humans={1} onClose={() => {}} />);
  });
  // The prop is looked up again on each call, because the props change after every press. `find`
  // throws unless exactly one element matches, and the text is right just for whole thousands:
  // 3000 gives "3.000".
  const fee = (chips: number) => {
    const spokenText = `Masa ücreti ${chips / 1000}.000 çip`;
    return sheet.root.find(({ props }) => props.spokenText === spokenText).props;
  };
  act(() => fee(3000).onPress());
  act(() => fee(stake).onPress());
  expect([3000, 5000, stake].map((chips) => [fee(chips).selected, fee(chips).disabled])).toEqual([
    [false, false],
    [false, true],
    [true, false],
  ]);
  act(() => sheet.unmount());
});
