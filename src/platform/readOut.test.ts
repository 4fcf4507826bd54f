/*
 * Switches `AppState.currentState` by hand to show that a text announced in the background is
 * dropped, not kept for the player's return.
 */
import { AccessibilityInfo, AppState } from 'react-native';
import { readOut } from './readOut';

test('announces nothing while another app is in the foreground', () => {
  const announceForAccessibility = jest.mocked(AccessibilityInfo.announceForAccessibility);
  AppState.currentState = 'background';
  readOut('Sıra sende');
  AppState.currentState = 'active';
  readOut('Çektin: Sarı 3');
  expect(announceForAccessibility.mock.calls).toEqual([['Çektin: Sarı 3']]);
});
