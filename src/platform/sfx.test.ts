/*
 * Plays music through a fake player and returns to the app twice, once with the music on and once
 * after `stopMusic`.
 */
import { AppState } from 'react-native';
import { GameSfx } from './sfx';

const mockMusic = {
  playing: false,
  play() {
    this.playing = true;
  },
  pause() {
    this.playing = false;
  },
};
jest.mock('expo-audio', () => ({ setAudioModeAsync: async () => {}, createAudioPlayer: () => mockMusic }));

test("doesn't resume music when the player returns to the app if it was stopped in the meantime", () => {
  // The spy must be in place before `startMusic`, because the listener is registered when the
  // music player is first created.
  const addEventListener = jest.spyOn(AppState, 'addEventListener');
  const returnToApp = () => {
    // The library resumes everything that it paused when the player left the app.
    mockMusic.play();
    for (const [, listener] of addEventListener.mock.calls) listener('active');
  };
  GameSfx.startMusic(0.06);
  returnToApp();
  expect(mockMusic.playing).toBe(true);
  GameSfx.stopMusic();
  returnToApp();
  expect(mockMusic.playing).toBe(false);
});
