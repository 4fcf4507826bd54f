import { BackHandler, DeviceEventEmitter, View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { DraggableSource } from './PileDrag';

const heard: string[] = [];
const note = (name: string) => () => void heard.push(name);
const Pile = ({ enabled }: { enabled: boolean }) => (
  <DraggableSource
    label="İstifte 21 taş"
    enabled={enabled}
    onTap={note('tap')}
    onStart={note('start')}
    onMove={(_x, y) => void heard.push(`move ${y}`)}
    onDrop={() => heard.push('drop') > 0}
    onCancel={note('cancel')}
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
  heard.length = 0;
  await act(async () => {
    pile = create(<Pile enabled />);
  });
});

test('ignores a palm that moves elsewhere on the table', async () => {
  await touch('Grant', 0);
  await touch('Move', 300, 1);
  await touch('Move', 80);
  await touch('Move', 310, 1);
  expect(heard).toEqual(['start', 'move 80']);
});

test('ends a drag at once when the clock draws for the player, and ignores the release', async () => {
  await touch('Grant', 0);
  await touch('Move', 80);
  expect(heard.splice(0)).toEqual(['start', 'move 80']);
  await act(async () => pile.update(<Pile enabled={false} />));
  expect(heard.splice(0)).toEqual(['cancel']);
  await touch('Move', 120);
  await touch('Release', 120);
  expect(heard).toEqual([]);

  // A draw by the player disables the pile too, but doesn't cancel the drag.
  await act(async () => pile.update(<Pile enabled />));
  await touch('Grant', 0);
  await touch('Move', 80);
  await touch('Release', 80);
  await act(async () => pile.update(<Pile enabled={false} />));
  expect(heard).toEqual(['start', 'move 80', 'drop']);
});

test('"back" leaves the table if nothing can be drawn, but not if the system took a draw for a back gesture', async () => {
  const { remove } = BackHandler.addEventListener('hardwareBackPress', () => heard.push('back') > 0);
  for (const enabled of [true, false]) {
    await act(async () => pile.update(<Pile enabled={enabled} />));
    await touch('Grant', 0);
    await touch('Terminate', 0);
    DeviceEventEmitter.emit('hardwareBackPress');
  }
  expect(heard).toEqual(['cancel', 'cancel', 'back']);
  remove();
});
