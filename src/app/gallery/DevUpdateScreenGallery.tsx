/*
 * Renders the update screen once for each sample state, each in a box the size of a phone. The
 * states are built in layers: `release` goes into `found`, and each entry of `STATES` overrides
 * only what its phase needs. The actions do nothing, so a press can't change what is shown.
 */
import { StyleSheet, View } from 'react-native';
import type { Release } from '../../settings/update/release';
import { UpdateScreen } from '../../settings/update/UpdateScreen';
import { initialUpdateState, type UpdateState } from '../../settings/update/updateState';

const MB = 1_048_576;
const release: Release = {
  versionCode: 41,
  versionName: '2.4.0',
  url: '',
  sha256: '',
  size: 24.5 * MB,
  notes: 'Tavlada zarlar daha hızlı.\nGece Köyü’ne iki yeni rol geldi.\nMasada sesli sohbet artık daha net.',
  mandatory: false,
};
/**
 * `total` repeats the release's size, so that progress can be measured against it: 9.4 of 24.5 MB
 * is about 38 %.
 */
const found: UpdateState = { ...initialUpdateState, phase: 'available', release, total: release.size };

/**
 * The list is constant, which makes the index a stable key when it is rendered.
 */
const STATES: UpdateState[] = [
  { ...found, metered: true },
  { ...found, release: { ...release, notes: '', mandatory: true } },
  { ...found, phase: 'downloading', received: 9.4 * MB },
  { ...found, phase: 'ready', path: 'app.apk' },
  { ...found, phase: 'permission', path: 'app.apk' },
  { ...found, phase: 'error', error: 'Telefonda yeterli boş yer yok. Biraz yer açıp tekrar deneyin.' },
];

const doNothing = () => {};
const actions = {
  onDownload: doNothing,
  onInstall: doNothing,
  onOpenSettings: doNothing,
  onRetry: doNothing,
  onSnooze: doNothing,
};

/** The update prompt in several phases. Without this gallery, it would never appear in a browser. */
export const DevUpdateScreenGallery = () =>
  STATES.map((state, index) => (
    <View key={index} style={styles.phone}>
      <UpdateScreen state={state} {...actions} />
    </View>
  ));

const styles = StyleSheet.create({ phone: { width: 360, height: 640, overflow: 'hidden' } });
