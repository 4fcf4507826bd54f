/**
 * Checks how `./perf` decides whether a phone is a weak one, from what the phone reports, from
 * slow frames and from the mode that the player chose. Each call of `startOn` loads a fresh copy
 * of the module with its own fake phone module, so no mode or mark is left over from an earlier
 * start.
 */
type Perf = typeof import('./perf');

/** The module as it starts on a phone that says this of itself. */
function startOn(constants: object) {
  const module = { getConstants: () => constants, setMode: jest.fn(), markSlow: jest.fn() };
  let perf!: Perf;
  // `doMock` isn't hoisted, so it can use the local `module`, but it has to run before `require`
  // loads `./perf`.
  jest.isolateModules(() => {
    jest.doMock('../platform/deviceProfile', () => ({ DeviceProfile: module }));
    perf = require('./perf');
  });
  return { perf, module };
}

test('slow frames make a phone a weak one until the player chooses again', () => {
  const { perf, module } = startOn({ ramLowEnd: false, maxRefreshRate: 0 });
  // A reported refresh rate of 0 is replaced by 60.
  expect([perf.isLowEnd(), perf.isFrameWatchOn(), perf.deviceProfile.maxRefreshRate]).toEqual([false, true, 60]);
  perf.noteSlowFrames();
  expect([perf.isLowEnd(), perf.isFrameWatchOn()]).toEqual([true, false]);
  expect(module.markSlow).toHaveBeenCalledTimes(1);
  perf.setPerfMode('full');
  expect(perf.isLowEnd()).toBe(false);
  perf.noteSlowFrames();
  expect(perf.isLowEnd()).toBe(false);
  // Going back to `auto` doesn't bring back the earlier verdict from slow frames.
  perf.setPerfMode('auto');
  expect(perf.isLowEnd()).toBe(false);
  expect(perf.LOW_END_AT_BOOT).toBe(false);
});

test('choosing the present mode again tells nobody', () => {
  const { perf, module } = startOn({ mode: 'lite' });
  expect(perf.isLowEnd()).toBe(true);
  perf.setPerfMode('lite');
  expect(module.setMode).not.toHaveBeenCalled();
  // An unknown mode ends up as `auto`, and the phone is told so.
  perf.setPerfMode('something' as never);
  expect(perf.getPerfMode()).toBe('auto');
  expect(module.setMode).toHaveBeenCalledWith('auto');
});

test('an older phone module counts, and a broken one does no harm', () => {
  expect(startOn({ lowEnd: true }).perf.isLowEnd()).toBe(true);
  const { perf, module } = startOn(null as never);
  module.setMode.mockImplementation(() => {
    throw new Error('gone');
  });
  // The choice has to take effect even though telling the phone throws.
  perf.setPerfMode('lite');
  expect(perf.isLowEnd()).toBe(true);
});
