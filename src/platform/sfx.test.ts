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
  const listen = jest.spyOn(AppState, 'addEventListener');
  const comeBack = () => {
    // The library resumes everything that it has paused itself.
    mockMusic.play();
    for (const [, listener] of listen.mock.calls) listener('active');
  };
  GameSfx.startMusic(0.06);
  comeBack();
  expect(mockMusic.playing).toBe(true);
  GameSfx.stopMusic();
  comeBack();
  expect(mockMusic.playing).toBe(false);
});
