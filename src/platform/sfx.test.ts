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

test('music that was stopped while the app was away stays silent when the player comes back', () => {
  const listen = jest.spyOn(AppState, 'addEventListener');
  const comeBack = () => {
    // The library plays on what it has paused itself.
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
