/**
 * Checks how launch constants, slow frames and the player's choice decide whether a phone counts
 * as low-end. The device module reads its constants once, while loading, and keeps the mode in
 * variables, so `startOn` loads a fresh copy for each case, with a fake native module that records
 * calls.
 */
type Device = typeof import('./device');

/** Loads the module on a phone that reports these constants. */
function startOn(constants: object) {
  const module = { getConstants: () => constants, setMode: jest.fn(), markSlow: jest.fn() };
  let device!: Device;
  // The mock has to be in place before `require`, which already reads the constants. Unlike
  // `jest.mock`, `doMock` isn't hoisted, so it can use `module`.
  jest.isolateModules(() => {
    jest.doMock('../platform/deviceProfile', () => ({ DeviceProfile: module }));
    device = require('./device');
  });
  return { device, module };
}

test('slow frames mark a phone as low-end until the player chooses a mode', () => {
  const { device, module } = startOn({ ramLowEnd: false, maxRefreshRate: 0 });
  expect([device.isLowEnd(), device.isFrameWatchOn(), device.deviceProfile.maxRefreshRate]).toEqual([false, true, 60]);
  device.noteSlowFrames();
  expect([device.isLowEnd(), device.isFrameWatchOn()]).toEqual([true, false]);
  expect(module.markSlow).toHaveBeenCalledTimes(1);
  device.setPerfMode('full');
  expect(device.isLowEnd()).toBe(false);
  device.noteSlowFrames();
  expect(device.isLowEnd()).toBe(false);
  // This resets `autoLowEnd` to `ramLowEnd`, which is false here, so the earlier slow frames no
  // longer count.
  device.setPerfMode('auto');
  expect(device.isLowEnd()).toBe(false);
  expect(device.LOW_END_AT_BOOT).toBe(false);
});

test("choosing the current mode again doesn't save it", () => {
  const { device, module } = startOn({ mode: 'lite' });
  expect(device.isLowEnd()).toBe(true);
  device.setPerfMode('lite');
  expect(module.setMode).not.toHaveBeenCalled();
  // An unknown mode becomes "auto", which differs from "lite" and is therefore saved.
  device.setPerfMode('something' as never);
  expect(device.getPerfMode()).toBe('auto');
  expect(module.setMode).toHaveBeenCalledWith('auto');
});

test('reads `lowEnd` if `autoLowEnd` is missing, and survives a broken module', () => {
  expect(startOn({ lowEnd: true }).device.isLowEnd()).toBe(true);
  const { device, module } = startOn(null as never);
  module.setMode.mockImplementation(() => {
    throw new Error('gone');
  });
  device.setPerfMode('lite');
  expect(device.isLowEnd()).toBe(true);
});
