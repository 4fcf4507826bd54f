/*
 * Checks how AppRecovery swaps a failing app for a card and starts it again. The crash reporter is
 * mocked: its listeners land in a set that the second test calls directly, and its reports go to a
 * mock function. FragileApp supplies the render error, and showApp returns helpers that read the
 * texts on screen and press the button there.
 */
import { useState } from 'react';
import { Pressable, Text } from 'react-native';
import { act, create } from 'react-test-renderer';
import { AppRecovery } from './AppRecovery';

const mockListeners = new Set<(message: string) => void>();
/**
 * Jest lifts `jest.mock` above the imports, so the factory runs before this constant is set. The
 * arrow function around it delays the read until a report is made.
 */
const mockReport = jest.fn();
jest.mock('../core/start/crashReporter', () => ({
  reportNow: (...report: unknown[]) => mockReport(...report),
  onRecoverableError: (listener: (message: string) => void) => {
    mockListeners.add(listener);
    return () => mockListeners.delete(listener);
  },
}));

/** An app with one button, whose third press crashes the screen. */
function FragileApp() {
  const [presses, setPresses] = useState(0);
  if (presses > 2) throw new Error('üçüncü basış');
  return (
    <Pressable onPress={() => setPresses(presses + 1)}>
      <Text>{`basıldı: ${presses}`}</Text>
    </Pressable>
  );
}

function showApp() {
  let app!: ReturnType<typeof create>;
  act(() => {
    app = create(
      <AppRecovery>
        <FragileApp />
      </AppRecovery>,
    );
  });
  return {
    texts: () => app.root.findAllByType(Text).map((text) => text.props.children),
    // Searches again on each press, so the same helper presses the app's button or the card's,
    // whichever is mounted.
    press: () => act(() => app.root.findAll(({ props }) => Boolean(props.onPress))[0].props.onPress()),
  };
}

beforeEach(() => jest.spyOn(console, 'error').mockImplementation(() => undefined));

test('replaces a crashed screen with a card, and remounts the app when the player continues', () => {
  const { texts, press } = showApp();
  press();
  press();
  expect(texts()).toEqual(['basıldı: 2']);
  press();
  expect(texts()).toContain('Bir sorun oldu');
  expect(mockReport).toHaveBeenCalledWith('render', expect.any(Error), expect.stringContaining('FragileApp'));
  // Continuing changes the fragment's key from 0 to 1, so FragileApp mounts afresh and counts from
  // 0.
  press();
  expect(texts()).toEqual(['basıldı: 0']);
});

test('shows the card once for several errors that the app survived', () => {
  const { texts, press } = showApp();
  act(() => {
    for (const listener of mockListeners) listener('bir');
    for (const listener of mockListeners) listener('iki');
  });
  expect(texts()).toContain('Bir sorun oldu');
  // The second message only overwrote the first, so one press is enough.
  press();
  expect(texts()).toEqual(['basıldı: 0']);
});
