import { BackHandler, DeviceEventEmitter, View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { DraggableSource } from './PileDrag';

const events: string[] = [];
const record = (name: string) => () => void events.push(name);
const Pile = ({ enabled }: { enabled: boolean }) => (
  <DraggableSource
    label="İstifte 21 taş"
    enabled={enabled}
    onTap={record('tap')}
    onStart={record('start')}
    onMove={(_x, y) => void events.push(`move ${y}`)}
    onDrop={() => events.push('drop') > 0}
    onCancel={record('cancel')}
  >
    {null}
  </DraggableSource>
);

let pile!: ReactTestRenderer;
const touch = (what: 'Grant' | 'Move' | 'Release' | 'Terminate', pageY: number, identifier = 0) => {
  const finger = { identifier, pageX: 0, pageY };
  const nativeEvent = { ...finger, changedTouches: [finger] };
  return act(async () => pile.root.findAllByType(View)[0].props[`onResponder${what}`]({ nativeEvent }));
};
beforeEach(async () => {
  events.length = 0;
  await act(async () => {
    pile = create(<Pile enabled />);
  });
});

test('ignores a palm that moves elsewhere on the table', async () => {
  await touch('Grant', 0);
  await touch('Move', 300, 1);
  await touch('Move', 80);
  await touch('Move', 310, 1);
  expect(events).toEqual(['start', 'move 80']);
});

test('ends a drag when time runs out and a tile is drawn for the player, and ignores the release', async () => {
  await touch('Grant', 0);
  await touch('Move', 80);
  expect(events.splice(0)).toEqual(['start', 'move 80']);
  await act(async () => pile.update(<Pile enabled={false} />));
  expect(events.splice(0)).toEqual(['cancel']);
  await touch('Move', 120);
  await touch('Release', 120);
  expect(events).toEqual([]);

  // The pile is also disabled after the player has drawn. The drop has ended that drag, so it isn't cancelled.
  await act(async () => pile.update(<Pile enabled />));
  await touch('Grant', 0);
  await touch('Move', 80);
  await touch('Release', 80);
  await act(async () => pile.update(<Pile enabled={false} />));
  expect(events).toEqual(['start', 'move 80', 'drop']);
});

test('ignores "back" if the system mistook a draw for a back gesture, but not if nothing could be drawn', async () => {
  const { remove } = BackHandler.addEventListener('hardwareBackPress', () => events.push('back') > 0);
  for (const enabled of [true, false]) {
    await act(async () => pile.update(<Pile enabled={enabled} />));
    await touch('Grant', 0);
    await touch('Terminate', 0);
    DeviceEventEmitter.emit('hardwareBackPress');
  }
  expect(events).toEqual(['cancel', 'cancel', 'back']);
  remove();
});
