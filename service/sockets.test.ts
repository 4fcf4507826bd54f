import { once } from 'node:events';
import WebSocket from 'ws';
import { openTestService, type TestService } from './testing';

let hall: TestService;
let socket: WebSocket;
let player: { token: string };
beforeEach(async () => {
  hall = await openTestService();
  player = await hall.guest();
  socket = new WebSocket(`${hall.address.replace('http', 'ws')}/ws/og`);
  await once(socket, 'open');
});
afterEach(async () => {
  jest.useRealTimers();
  socket.terminate();
  await hall.close();
});

const say = (message: object) => socket.send(JSON.stringify(message));
const pause = (ms: number) => new Promise((done) => setTimeout(done, ms));

test('whoever says too much at once is heard to the end, but not before the others', async () => {
  let answers = 0;
  socket.on('message', () => {
    answers += 1;
  });
  // The second that they have used up ends when the test says so.
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] });
  const turn = () => new Promise((done) => setImmediate(done));
  const hear = async (count: number) => {
    while (answers < count) await turn();
  };
  // Many of them share a packet.
  for (let time = 0; time < 350; time += 1) say({ type: 'og_hello', token: player.token });
  await hear(200);
  // More than enough for the others.
  for (let turns = 0; turns < 2000; turns += 1) await turn();
  expect(answers).toBe(200);
  jest.advanceTimersByTime(1000);
  await hear(350);
});

test('a phone that asks and never reads the answers is let go before they fill the memory', async () => {
  let isOpen = true;
  socket.on('close', () => {
    isOpen = false;
  });
  say({ type: 'og_hello', token: player.token });
  socket.pause();
  for (let rid = 0; isOpen; rid += 1) {
    say({ type: 'og_action', rid: `${rid}${'x'.repeat(60_000)}` });
    await pause(2);
  }
});
