/*
 * Renders the parts of a seat and checks the level shown, the mark for a lost connection, the view
 * that gifts fly to and the ring that counts down a turn. The ring tests read the second `Circle`,
 * whose stroke gives the colour and whose dash offset gives the share of time left. The gift test
 * calls the refs from `useSeatAnchor` itself, since its `Seat` renders nothing.
 */
import type { View } from 'react-native';
import { Circle } from 'react-native-svg';
import { act, create } from 'react-test-renderer';
import { SeatPlayer, seatLevel } from '../../games/tilekit/SeatPlayer';
import { seatAnchorView, useSeatAnchor } from '../gifts/seatAnchors';
import { DisconnectedLabel } from './DisconnectedLabel';
import { SeatAvatar } from './SeatAvatar';
import { SteppedRing } from './TurnRing';

test.each([
  ['a player without a level has level 1', 'x', undefined, false, 1],
  ['a player has their own level', 'x', 12, false, 12],
  ['a bot with a level keeps it', 'x', 7, true, 7],
  ['a bot at level 1 gets a level from its id', 'abc', 1, true, 18],
  ['a bot without an id has level 4', '', undefined, true, 4],
])('%s', (_who, id, level, isBot, shown) => expect(seatLevel(id, level, isBot)).toBe(shown));

test.each([
  ['marks a player who is disconnected', false, false, 1],
  ['doesn’t mark a player who is connected', false, true, 0],
  ['doesn’t mark a bot', true, false, 0],
])('a seat at a tile table %s', async (_who, isBot, online, marks) => {
  let seat!: ReturnType<typeof create>;
  const user = { id: 'u1', name: 'Can', avatarUrl: '', online };
  const frame = { x: 0, y: 0, w: 60, h: 80 };
  await act(async () => {
    seat = create(<SeatPlayer player={{ isBot, user }} frame={frame} avatar={40} active={false} hasDrawn={false} />);
  });
  expect(seat.root.findAllByType(DisconnectedLabel)).toHaveLength(marks);
  // A component and the element it renders can both carry the label, so the test asks whether
  // there is a match, not how many.
  expect(seat.root.findAllByProps({ accessibilityLabel: 'Can, bağlantısı koptu, hediye gönder' }).length > 0).toBe(
    marks > 0,
  );
});

const refs: ((view: View | null) => void)[] = [];
function Seat({ place, id }: { place: number; id?: string }) {
  refs[place] = useSeatAnchor(id);
  return null;
}

test('gifts fly to a player’s newer seat, even after the older one is unmounted', async () => {
  await act(async () => {
    create(
      <>
        <Seat place={0} id="u1" />
        <Seat place={1} id="u1" />
        <Seat place={2} />
      </>,
    );
  });
  const [older, newer, nobody] = [{}, {}, {}] as View[];
  refs[0](older);
  refs[1](newer);
  refs[2](nobody);
  // The older seat clears its ref after the newer one has registered under the same id. This must
  // not remove the newer view.
  refs[0](null);
  expect(seatAnchorView('u1')).toBe(newer);
  refs[1](null);
  expect(seatAnchorView('u1')).toBeUndefined();
});

test('the ring around a player shows the time left in the turn, and is red at the end', async () => {
  let seat!: ReturnType<typeof create>;
  const ring = async (progress?: number) => {
    const shown = <SeatAvatar id="u1" name="Ece" active progress={progress} />;
    await act(async () => {
      if (seat) seat.update(shown);
      else seat = create(shown);
    });
    const { stroke, strokeDashoffset, strokeDasharray } = seat.root.findAllByType(Circle)[1].props;
    // The offset hides part of the dash: an offset of 0.7 dash lengths leaves 30 percent of the
    // circle visible.
    return [stroke, Math.round(100 * (1 - strokeDashoffset / strokeDasharray[0]))];
  };
  expect(await ring()).toEqual(['#F5B93E', 100]);
  expect(await ring(1.7)).toEqual(['#F5B93E', 100]);
  expect(await ring(0.3)).toEqual(['#F5B93E', 30]);
  expect(await ring(0.29)).toEqual(['#EF4444', 29]);
});

test('on a slow phone, the ring turns red for the last sixth of a turn and disappears at the end', async () => {
  jest.useFakeTimers();
  let ring!: ReturnType<typeof create>;
  await act(async () => {
    // The deadline is computed after the timers are faked, so it uses the same clock that the test
    // advances.
    ring = create(<SteppedRing size={56} duration={60_000} deadline={performance.now() + 60_000} />);
  });
  const arc = () => ring.root.findAllByType(Circle)[1]?.props.stroke;
  const colours = [arc()];
  // After 49 seconds, 11 are left and the colour stays. After 50, the remaining 10 are 60 / 6, so
  // the ring is red. After 60, the second circle is gone and `arc` returns undefined.
  for (const ms of [49_000, 1000, 10_000]) {
    await act(async () => jest.advanceTimersByTimeAsync(ms));
    colours.push(arc());
  }
  expect(colours).toEqual(['#FFD35E', '#FFD35E', '#FF5A46', undefined]);
});
