/*
 * Shows one photo or video at a time over a black page, while the owner holds the index and
 * changes it through callbacks. Each item mounts afresh, so its loading, failure, pause and
 * progress start over, whereas the sound setting outlives it. A photo's progress comes from a
 * timer here and a video's from the player component, and both fill the same bar. At the end of an
 * item, or on a tap at the side, `step` picks the next index or closes the viewer. The touch zones
 * lie under the buttons and over the picture.
 */
import { type Dispatch, type ReactNode, type SetStateAction, useCallback, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Image, StatusBar, StyleSheet, Text, View } from 'react-native';
import { findVideoComponent } from '../../platform/video';
import { AppGradient } from '../../ui/AppGradient';
import { AppModal } from '../../ui/AppModal';
import { avatarSource } from '../../ui/avatarSource';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';
import { isCallFullScreen, useCallStore } from '../../voice/callStore';

export interface MediaItem {
  /**
   * Decides who measures the time: a photo is timed by `usePhotoTime`, and a video reports its own
   * progress and end.
   */
  type: 'photo' | 'video';
  uri: string;
}

interface ProfileMediaViewerProps {
  items: readonly MediaItem[];
  /** Index of the item on the screen. With null, the viewer is closed. */
  index: number | null;
  /**
   * Receives an index within `items`. Steps beyond either end don't reach it.
   */
  onIndex: (index: number) => void;
  /**
   * Also called when the last of several items is over, not just for the close button and the back
   * action.
   */
  onClose: () => void;
  /**
   * Without it, photos have no report button. Videos don't show one in either case.
   */
  onReportPhoto?: (uri: string) => void;
}

/** Shows a player's photos and videos one after another in full screen. */
export function ProfileMediaViewer({ items, index, onIndex, onClose, onReportPhoto }: ProfileMediaViewerProps) {
  // Kept here and not in `CurrentItem`, because it also applies to the next video.
  const [muted, setMuted] = useState(false);
  // An index outside the list also gives undefined, which hides the modal just as null does.
  const item = index === null ? undefined : items[index];
  return (
    <AppModal visible={item !== undefined} transparent={false} animationType="fade" onBack={onClose}>
      <StatusBar barStyle="light-content" />
      <View accessibilityViewIsModal style={styles.page}>
        {item && index !== null ? (
          <CurrentItem
            // The list may contain the same photo twice. With the index in the key, each of them loads on its own.
            key={`${index}-${item.uri}`}
            items={items}
            index={index}
            muted={muted}
            onMute={() => setMuted(!muted)}
            onIndex={onIndex}
            onClose={onClose}
            onReportPhoto={onReportPhoto}
          />
        ) : null}
      </View>
    </AppModal>
  );
}

/**
 * Narrows `index` to a number, because the viewer mounts `CurrentItem` only when there is an item
 * at that index.
 */
interface CurrentItemProps extends ProfileMediaViewerProps {
  index: number;
  muted: boolean;
  onMute: () => void;
}

/** Shows one item until it is time for the next one. */
function CurrentItem({ items, index, muted, onMute, onIndex, onClose, onReportPhoto }: CurrentItemProps) {
  const { top, bottom, left, right } = useAppSafeArea();
  const { type, uri } = items[index];
  const isPhoto = type === 'photo';
  // A single item has no segments at the top. If it is a video, it repeats and has a progress line
  // at the bottom instead.
  const isAlone = items.length === 1;
  // Looked up once per item, so the component type can't change between renders, which would
  // restart the video. The initializer has to return the component from a function, because React
  // would call a component passed directly to `useState`.
  const [VideoView] = useState(() => (isPhoto ? null : findVideoComponent()));
  const [paused, setPaused] = useState(false);
  // Kept apart from `paused`, so that a video continues after the call only if the player hadn't
  // paused it.
  const isBehindCall = useCallStore(isCallFullScreen);
  const [loading, setLoading] = useState(true);
  // A video counts as failed from the start if there is no component to play it. The error text
  // then appears instead of an endless spinner.
  const [failed, setFailed] = useState(!isPhoto && !VideoView);
  const [progress, setProgress] = useState(0);

  // Moves by `by` items. Of three items, a step of 1 from index 2 gives 3 and closes the viewer,
  // and a step of -1 from index 0 gives -1 and stays.
  const step = (by: number) => {
    const target = index + by;
    // For the first photo, this starts its five seconds again.
    if (target < 0) setProgress(0);
    else if (target >= items.length) onClose();
    else onIndex(target);
  };
  // Holds the `step` of the latest render, so that `next` can keep one identity and still use the
  // current index and callbacks. If `next` changed with each render, the effect that ends a photo
  // would run again on a render after the time is up and call it twice.
  const latestStep = useRef(step);
  latestStep.current = step;
  const next = useCallback(() => latestStep.current(1), []);
  // Loading, a pause or a failure stops the clock but keeps the progress. For a video it never
  // runs.
  usePhotoTime(isPhoto && !paused && !loading && !failed, progress, setProgress, next);

  // Stays on the item with an error text. The viewer moves on only when the player taps.
  const fail = () => setFailed(true);
  return (
    <>
      {isPhoto ? (
        <Image
          source={avatarSource(uri)}
          resizeMode="contain"
          onLoad={() => setLoading(false)}
          onError={fail}
          style={styles.photo}
        />
      ) : null}
      {VideoView && !failed ? (
        <VideoView
          uri={uri}
          paused={paused || isBehindCall}
          muted={muted}
          repeat={isAlone}
          onReady={() => setLoading(false)}
          onProgress={setProgress}
          onEnd={() => (isAlone ? setProgress(0) : step(1))}
          onError={fail}
        />
      ) : null}
      <Middle>
        {failed ? (
          <Text style={styles.failure}>{isPhoto ? 'Fotoğraf açılamadı.' : 'Video oynatılamadı.'}</Text>
        ) : loading ? (
          <ActivityIndicator size="large" color="#FFFFFF" />
        ) : null}
      </Middle>
      <View style={styles.zones}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Önceki"
          quick
          onPress={() => step(-1)}
          style={styles.side}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={paused ? 'Devam et' : 'Durdur'}
          onPress={() => setPaused(!paused)}
          style={styles.centre}
        />
        <Pressable accessibilityRole="button" accessibilityLabel="Sonraki" quick onPress={next} style={styles.side} />
      </View>
      {paused && !loading && !failed ? (
        <Middle>
          <View style={styles.disc}>
            <View style={styles.triangle} />
          </View>
        </Middle>
      ) : null}
      <AppGradient
        colors={['rgba(0,0,0,0.62)', 'rgba(0,0,0,0)']}
        style={[styles.shade, { height: top + 96 }]}
        pointerEvents="none"
      />
      <View style={[styles.bar, { top: top + 8, left: left + 12, right: right + 12 }]}>
        {isAlone ? null : (
          <View style={styles.segments}>
            {items.map((_, itemIndex) => (
              <Track
                key={itemIndex}
                full={itemIndex < index ? 1 : itemIndex === index ? progress : 0}
                style={styles.segment}
              />
            ))}
          </View>
        )}
        <View style={styles.buttons}>
          <RoundButton label="Kapat" icon="close" onPress={onClose} />
          {isPhoto ? null : (
            <RoundButton
              label={muted ? 'Sesi aç' : 'Sesi kapat'}
              icon={muted ? 'soundOff' : 'sound'}
              onPress={onMute}
            />
          )}
        </View>
      </View>
      {isAlone && !isPhoto ? (
        <Track full={progress} style={[styles.line, { bottom: bottom + 14, left: left + 16, right: right + 16 }]} />
      ) : null}
      {isPhoto && onReportPhoto ? (
        <View style={[styles.foot, { bottom: bottom + 18 }]}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Bu fotoğrafı şikayet et"
            hitSlop={6}
            onPress={() => onReportPhoto(uri)}
            style={({ pressed }) => [styles.report, pressed && styles.held]}
          >
            <Text style={styles.reportText}>{'⚑  Bu fotoğrafı şikayet et'}</Text>
          </Pressable>
        </View>
      ) : null}
    </>
  );
}

type SetProgress = Dispatch<SetStateAction<number>>;

const TICK_MS = 100;
/**
 * 1 / 0.02 = 50 ticks of 100 ms make the five seconds. Changing one of the two constants alone
 * changes how long a photo stays.
 */
const PROGRESS_PER_TICK = 0.02;

/** Calls `onOver` after a photo has been shown for five seconds, not counting the time while it loads or is paused. */
function usePhotoTime(isRunning: boolean, progress: number, setProgress: SetProgress, onOver: () => void) {
  // The effects depend on this boolean and not on `progress`, so the interval isn't restarted at
  // each tick.
  const isOver = progress >= 1;
  useEffect(() => {
    if (!isRunning || isOver) return;
    // Adds to the latest value, because the interval outlives the render that started it. The cap
    // at 1 keeps the bar from exceeding its full width.
    const timer = setInterval(() => setProgress((shown) => Math.min(1, shown + PROGRESS_PER_TICK)), TICK_MS);
    // A pause loses the unfinished part of a tick, which is less than 100 ms.
    return () => clearInterval(timer);
  }, [isRunning, isOver, setProgress]);
  // Separate from the interval, because a state updater must not have side effects such as
  // changing the owner's index.
  useEffect(() => {
    if (isRunning && isOver) onOver();
  }, [isRunning, isOver, onOver]);
}

/**
 * Covers the whole page, also above the touch zones, so its style lets touches through. Otherwise,
 * the pause sign would block the tap that continues.
 */
const Middle = ({ children }: { children: ReactNode }) => <View style={styles.middle}>{children}</View>;

/**
 * `full` goes from 0 to 1 and is rounded to whole percent, so 0.456 gives a width of 46%.
 */
const Track = ({ full, style }: { full: number; style: object }) => (
  <View style={[styles.track, style]}>
    <View style={[styles.full, { width: `${Math.round(100 * full)}%` }]} />
  </View>
);

interface RoundButtonProps {
  label: string;
  icon: 'close' | 'sound' | 'soundOff';
  onPress: () => void;
}

/**
 * The touch area extends 8 points beyond the 40-point circle on each side, which makes it 56
 * points wide.
 */
const RoundButton = ({ label, icon, onPress }: RoundButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={8}
    onPress={onPress}
    style={({ pressed }) => [styles.round, pressed && styles.held]}
  >
    <GameIcon name={icon} size={20} color="#FFFFFF" strokeWidth={2.2} />
  </Pressable>
);

/**
 * The two side zones take 24% of the width each, which leaves 52% for pausing. The triangle is a
 * box without content whose thick left border shows between two transparent ones. `foot` spans the
 * width but takes no touches itself, so the zones beside the report button still work.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#000000' },
  photo: { position: 'absolute', width: '100%', height: '100%' },
  middle: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  failure: { color: '#FFFFFF', fontSize: 15, fontWeight: '600' },
  zones: { ...StyleSheet.absoluteFill, flexDirection: 'row' },
  side: { width: '24%' },
  centre: { flex: 1 },
  disc: {
    width: 76,
    height: 76,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 38,
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  triangle: {
    marginLeft: 7,
    borderTopWidth: 14,
    borderBottomWidth: 14,
    borderLeftWidth: 23,
    borderTopColor: 'transparent',
    borderBottomColor: 'transparent',
    borderLeftColor: '#FFFFFF',
  },
  shade: { position: 'absolute', top: 0, left: 0, right: 0 },
  bar: { position: 'absolute', gap: 10 },
  segments: { flexDirection: 'row', gap: 4 },
  segment: { flex: 1, height: 2.5 },
  track: { overflow: 'hidden', borderWidth: 0, borderRadius: 2, backgroundColor: 'rgba(255,255,255,0.35)' },
  full: { height: '100%', backgroundColor: '#FFFFFF' },
  line: { position: 'absolute', height: 3, pointerEvents: 'none' },
  buttons: { flexDirection: 'row', justifyContent: 'space-between' },
  round: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: 'rgba(0,0,0,0.4)',
  },
  held: { opacity: 0.7 },
  foot: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none' },
  report: {
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: 20,
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  reportText: { color: '#FFFFFF', fontSize: 13, fontWeight: '700' },
});
