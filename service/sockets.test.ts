import { once } from 'node:events';
import WebSocket from 'ws';
import { openTestService, type TestService } from './testing';

let server: TestService;
let socket: WebSocket;
let player: { token: string };
beforeEach(async () => {
  server = await openTestService();
  player = await server.guest();
  socket = new WebSocket(`${server.address.replace('http', 'ws')}/ws/og`);
  await once(socket, 'open');
});
afterEach(async () => {
  jest.useRealTimers();
  socket.terminate();
  await server.close();
});

const send = (message: object) => socket.send(JSON.stringify(message));
const pause = (ms: number) => new Promise((done) => setTimeout(done, ms));

test("a client that sends too much at once gets all its responses, but doesn't delay others", async () => {
  let answerCount = 0;
  socket.on('message', () => {
    answerCount += 1;
  });
  // The service limits the messages per second. With fake timers, the test decides when the next second begins.
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] });
  const nextTurn = () => new Promise((done) => setImmediate(done));
  const waitForAnswers = async (count: number) => {
    while (answerCount < count) await nextTurn();
  };
  // Many of these messages arrive in the same packet.
  for (let time = 0; time < 350; time += 1) send({ type: 'og_hello', token: player.token });
  await waitForAnswers(200);
  // Leave enough time for responses to many other clients. The service still doesn't handle the remaining 150 messages.
  for (let turns = 0; turns < 2000; turns += 1) await nextTurn();
  expect(answerCount).toBe(200);
  jest.advanceTimersByTime(1000);
  await waitForAnswers(350);
});

test('a phone that never reads its responses is disconnected before they fill the memory', async () => {
  let isOpen = true;
  socket.on('close', () => {
    isOpen = false;
  });
  send({ type: 'og_hello', token: player.token });
  socket.pause();
  for (let rid = 0; isOpen; rid += 1) {
    send({ type: 'og_action', rid: `${rid}${'x'.repeat(60_000)}` });
    await pause(2);
  }
});
