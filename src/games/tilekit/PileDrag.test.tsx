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

test('a palm that stirs elsewhere on the table does not pull at the tile', async () => {
  await touch('Grant', 0);
  await touch('Move', 300, 1);
  await touch('Move', 80);
  await touch('Move', 310, 1);
  expect(heard).toEqual(['start', 'move 80']);
});

test('a tile that hangs on the finger when the clock draws is gone at once, and letting go means nothing', async () => {
  await touch('Grant', 0);
  await touch('Move', 80);
  expect(heard.splice(0)).toEqual(['start', 'move 80']);
  await act(async () => pile.update(<Pile enabled={false} />));
  expect(heard.splice(0)).toEqual(['cancel']);
  await touch('Move', 120);
  await touch('Release', 120);
  expect(heard).toEqual([]);

  // What the player draws also ends the right to draw.
  await act(async () => pile.update(<Pile enabled />));
  await touch('Grant', 0);
  await touch('Move', 80);
  await touch('Release', 80);
  await act(async () => pile.update(<Pile enabled={false} />));
  expect(heard).toEqual(['start', 'move 80', 'drop']);
});

test('"back" leaves the table when nothing can be drawn here, not when the phone takes a drawn tile for it', async () => {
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
