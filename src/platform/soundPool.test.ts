/*
 * Drives the pool with a fake clock and with players that record which sounds they loaded and how
 * often they started.
 */
import { createSoundPool } from './soundPool';

function makePool() {
  let now = 1000;
  const players: { sounds: string[]; starts: number }[] = [];
  const pool = createSoundPool(
    (name) => {
      const player = { sounds: [name], starts: 0 };
      players.push(player);
      return {
        load: (next) => player.sounds.push(next),
        start: () => {
          player.starts += 1;
        },
      };
    },
    () => now,
  );
  return { pool, players, wait: (ms: number) => (now += ms) };
}

test('overlaps a sound that is repeated soon, and reuses its player later', () => {
  const { pool, players, wait } = makePool();
  pool.play('tap', 1, 1);
  wait(50);
  pool.play('tap', 1, 1);
  expect(players.map(({ starts }) => starts)).toEqual([1, 1]);
  // Now both players have been idle for longer than 350 ms, and the one started at 1000 is chosen
  // over the one started at 1050.
  wait(1000);
  pool.play('tap', 1, 1);
  expect(players.map(({ starts }) => starts)).toEqual([2, 1]);
});

test('plays a hundred different sounds with a few players', () => {
  const { pool, players, wait } = makePool();
  pool.prepare(['tap', 'pop']);
  // The first eight sounds get new players beside the two prepared ones. From `sound8` on, each
  // sound takes over the player started longest ago, beginning with the prepared ones, which
  // haven't been started yet.
  for (let count = 0; count < 100; count += 1) {
    pool.play(`sound${count}`, 1, 1);
    wait(20);
  }
  expect(players.length).toBeLessThanOrEqual(10);
  expect(players.reduce((sum, { starts }) => sum + starts, 0)).toBe(100);
  expect(players.some(({ sounds }) => sounds.at(-1) === 'sound99')).toBe(true);
});
