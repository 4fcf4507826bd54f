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

test('keeps music silent when the player returns if it was stopped while the app was in the background', () => {
  const addEventListener = jest.spyOn(AppState, 'addEventListener');
  const returnToApp = () => {
    // The library resumes everything that it has paused itself.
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
