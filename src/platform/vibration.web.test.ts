import { vibrate } from './vibration.web';

test('a browser vibrates for the length of the pulse', () => {
  let vibratedMs = 0;
  const browser = {
    userActivation: { hasBeenActive: true },
    // Browsers read a pattern as pulse, pause, pulse and so on.
    vibrate: (pattern: number[]) => {
      vibratedMs = pattern.reduce((sum, ms, index) => (index % 2 === 0 ? sum + ms : sum), 0);
    },
  };
  Object.assign(globalThis, { navigator: browser });
  vibrate([0, 35]);
  expect(vibratedMs).toBe(35);
});
