/*
 * Draws the update as a full-screen layer with one card, whose texts, progress bar and main button
 * depend on the phase. UpdateScreen passes the state and actions to cardContent, which returns
 * plain data and a body, and then lays these out in a frame shared by the phases. Nothing here
 * changes the update itself: presses go to the callbacks, and a new state comes back through the
 * props. The postpone link is decided outside cardContent, by canSnooze.
 */
import type { ReactNode } from 'react';
import { Image, ScrollView, StatusBar, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { AppGradient } from '../../ui/AppGradient';
import { ScalePress } from '../../ui/Buttons';
import { EARLY_TAP_MS } from '../../ui/doubleTap';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';
import { TapShield } from '../../ui/TapShield';
import { spacing } from '../../ui/theme';
import { formatMegabytes, progressPercent, type Release } from './release';
import { canSnooze, type UpdatePhase, type UpdateState } from './updateState';

export const TEST_BUILD_NOTE =
  "Test sürümü: güncellemeler otomatik gelir. Mağaza sürümünde güncellemeler Google Play'den yapılır.";

const LOGO = require('../../assets/brand/splash_logo.webp');
/**
 * Built once, outside the component, so that re-renders during a download reuse the same animation
 * object. The duration is in milliseconds.
 */
const FADE_IN = FadeIn.duration(220);

/**
 * The callbacks take no arguments and return nothing. Errors have to come back as a new state,
 * because the screen doesn't wait for a result.
 */
interface UpdateActions {
  onDownload: () => void;
  onInstall: () => void;
  onOpenSettings: () => void;
  onRetry: () => void;
  onSnooze: () => void;
}

/**
 * The part of the card that differs between phases. Logo, version line, postpone link and footnote
 * stay in UpdateScreen.
 */
interface CardContent {
  kicker: string;
  title: string;
  /** Length of the progress bar in percent. Without a value, there is no bar. */
  progress?: number;
  /**
   * Sits between the progress bar and the main button.
   */
  body: ReactNode;
  /**
   * Left out while downloading, when there is nothing to confirm.
   */
  button?: [title: string, onPress: () => void];
}

/** Guides the player through an update, from its announcement to the phone's own installer. */
export function UpdateScreen({ state, ...actions }: { state: UpdateState } & UpdateActions) {
  // The insets become padding inside the gradient, so the background reaches behind the
  // translucent status bar while the content stays clear of it.
  const { top, bottom } = useAppSafeArea();
  // The phase is also the key of the TapShield below. A new phase mounts a fresh shield, whereas
  // progress within one download keeps the old one and doesn't block taps again.
  const { phase, release } = state;
  // Besides hiding the screen, this narrows the types: cardContent requires a release and a phase
  // other than 'idle'. An error without a release therefore shows nothing.
  if (!release || phase === 'idle') return null;
  const { kicker, title, progress, body, button } = cardContent(state, release, phase, actions);
  return (
    <Animated.View entering={FADE_IN} accessibilityViewIsModal style={styles.layer}>
      <StatusBar translucent backgroundColor="transparent" barStyle="light-content" />
      <AppGradient colors={['#1B2A4A', '#0B1428']} style={[styles.ground, { paddingTop: top, paddingBottom: bottom }]}>
        <ScrollView contentContainerStyle={styles.page} showsVerticalScrollIndicator={false}>
          <View style={styles.middle}>
            <View style={styles.card}>
              <Image source={LOGO} accessibilityLabel="Pavra Okey" style={styles.logo} />
              <Text style={styles.kicker}>{kicker}</Text>
              <Text accessibilityRole="header" style={styles.title}>
                {title}
              </Text>
              <Text style={styles.version}>{`Sürüm ${release.versionName} · ${formatMegabytes(release.size)}`}</Text>
              {progress === undefined ? null : <Progress percent={progress} />}
              {body}
              {button ? <GoldButton title={button[0]} onPress={button[1]} /> : null}
              {canSnooze(state) ? (
                <Pressable
                  accessibilityRole="button"
                  hitSlop={8}
                  onPress={actions.onSnooze}
                  style={({ pressed }) => [styles.later, pressed && styles.held]}
                >
                  <Text style={styles.laterText}>{phase === 'downloading' ? 'Vazgeç' : 'Sonra'}</Text>
                </Pressable>
              ) : null}
            </View>
          </View>
          {/* The note scrolls with the card, because the buttons need its space if the text is large. */}
          <Text style={styles.footnote}>{TEST_BUILD_NOTE}</Text>
        </ScrollView>
      </AppGradient>
      {/* Blocks quick taps, because the screen opens by itself. After a change of phase, "TEKRAR DENE" may also become
          "Vazgeç" under the player's finger. */}
      <TapShield key={phase} pauseMs={EARLY_TAP_MS} />
    </Animated.View>
  );
}

/**
 * Chooses the card for a phase. The switch has no default, so with strict null checks the compiler
 * reports a newly added phase that has no case, as the function could then end without a card.
 */
function cardContent(
  state: UpdateState,
  release: Release,
  phase: Exclude<UpdatePhase, 'idle'>,
  actions: UpdateActions,
): CardContent {
  const { received, total, path, error, metered } = state;
  switch (phase) {
    // Empty notes render no box. The size appears a second time on a metered connection, next to
    // the warning about mobile data.
    case 'available':
      return {
        kicker: 'YENİ SÜRÜM',
        title: 'Güncelleme hazır',
        body: (
          <>
            {release.notes ? <Notes text={release.notes} /> : null}
            {metered ? (
              <Text style={styles.hint}>{`Mobil veri kullanıyorsunuz · indirme ${formatMegabytes(release.size)}`}</Text>
            ) : null}
          </>
        ),
        button: ['GÜNCELLE', actions.onDownload],
      };
    case 'downloading': {
      // For 13,107,200 of 26,214,400 bytes this gives 50, and the amount reads "12,5 MB / 25,0
      // MB". With a total of 0, progressPercent returns 0 instead of dividing.
      const progress = progressPercent(received, total);
      const amount = `${formatMegabytes(received)} / ${formatMegabytes(total)}`;
      return {
        kicker: 'GÜNCELLENİYOR',
        title: `Güncelleniyor %${progress}`,
        progress,
        body: <Text style={styles.hint}>{`${amount} · inince kurulum penceresi açılır`}</Text>,
      };
    }
    // Both phases show the same card, because the player may close the phone's installer window.
    // The button stays available during 'installing' to open it again.
    case 'ready':
    case 'installing':
      return {
        kicker: 'SON ADIM',
        title: 'Kur',
        progress: 100,
        body: (
          <Text style={styles.text}>
            Açılan pencerede <Text style={styles.gold}>“Güncelle”</Text>ye dokunun. Pencere kapandıysa aşağıdan yeniden
            açın.
          </Text>
        ),
        button: ['KUR', actions.onInstall],
      };
    // The button leads to the system settings that the numbered steps describe. Its title is
    // quoted in the first entry of PERMISSION_STEPS, so change the two together.
    case 'permission':
      return {
        kicker: 'SON ADIM',
        title: 'Kurulum izni gerekli',
        body: (
          <>
            <Text style={styles.text}>Android, güncellemeyi kurmak için bir kerelik izin istiyor:</Text>
            <View style={styles.steps}>
              {PERMISSION_STEPS.map((step, index) => (
                <View key={step} style={styles.step}>
                  <View style={styles.disc}>
                    <Text style={styles.discText}>{index + 1}</Text>
                  </View>
                  <Text style={styles.stepText}>{step}</Text>
                </View>
              ))}
            </View>
            <Text style={styles.hint}>İzin yalnızca Pavra Okey'in kendi güncellemesini kurmak için kullanılır.</Text>
          </>
        ),
        button: ['AYARLARI AÇ', actions.onOpenSettings],
      };
    // `path` selects the title: with a path the card reports that the installer couldn't be
    // opened, without one that the download broke off. The button calls onRetry in both cases, so
    // the controller has to tell them apart.
    case 'error':
      return {
        kicker: 'BİR SORUN VAR',
        title: path ? 'Kurulum açılamadı' : 'İndirme yarıda kaldı',
        body: <Text style={styles.text}>{error}</Text>,
        button: ['TEKRAR DENE', actions.onRetry],
      };
  }
}

function Notes({ text }: { text: string }) {
  // The hook re-renders the box when the window size changes. A height of 600 limits the notes to
  // 90, and from 880 upwards the limit stays at 132. Longer notes scroll inside the box, which
  // needs nestedScrollEnabled on Android because the page scrolls too.
  const { height } = useWindowDimensions();
  return (
    // If the notes were taller, they would push the buttons off a small phone's screen.
    <ScrollView
      nestedScrollEnabled
      style={[styles.notes, { maxHeight: Math.min(132, 0.15 * height) }]}
      contentContainerStyle={styles.notesRoom}
    >
      <Text style={styles.notesText}>{text}</Text>
    </ScrollView>
  );
}

/**
 * The order matters, because the card numbers the steps by their index. The texts also serve as
 * React keys, so no two may be equal.
 */
const PERMISSION_STEPS = [
  '"Ayarları aç"a dokunun.',
  '"Bu kaynaktan izin ver" anahtarını açın.',
  'Geri tuşuyla buraya dönün; kurulum kendiliğinden başlar.',
];

/**
 * Expects 0 to 100, since the value is used directly as the width of the fill. progressPercent
 * keeps to that range, and the last step passes 100.
 */
const Progress = ({ percent }: { percent: number }) => (
  <View
    accessibilityRole="progressbar"
    aria-valuemin={0}
    aria-valuemax={100}
    aria-valuenow={percent}
    style={styles.track}
  >
    <View style={[styles.fill, { width: `${percent}%` }]} />
  </View>
);

/**
 * The outer style holds the width and margin, and the gradient inside holds the height and rounded
 * corners. This way the whole face scales and fades when pressed.
 */
const GoldButton = ({ title, onPress }: { title: string; onPress: () => void }) => (
  <ScalePress
    accessibilityLabel={title}
    activeScale={0.97}
    activeOpacity={0.85}
    onPress={onPress}
    style={styles.button}
  >
    <AppGradient colors={['#FFE08A', '#F2B33D']} style={styles.buttonFace}>
      <Text style={styles.buttonText}>{title}</Text>
    </AppGradient>
  </ScalePress>
);

/**
 * Shared by the kicker, the highlighted word and the step discs. The button and the progress bar
 * have their own shades.
 */
const GOLD = '#FFD978';

/**
 * The layer sets elevation as well as zIndex, because elevation affects the drawing order on
 * Android. `page` and `middle` both grow, which centres a short card and leaves the footnote at
 * the bottom, while a tall card scrolls. The logo takes up 132 - 2 * 22 = 88 in height. Tabular
 * digits keep the title from jittering as the percentage counts up.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000 },
  ground: { flex: 1 },
  page: { flexGrow: 1 },
  middle: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingVertical: spacing.sm,
    paddingHorizontal: 20,
  },
  card: {
    width: '100%',
    maxWidth: 380,
    alignItems: 'center',
    gap: 10,
    paddingVertical: spacing.lg,
    paddingHorizontal: spacing.xl,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.1)',
    borderRadius: 24,
    backgroundColor: 'rgba(255, 255, 255, 0.06)',
  },
  // The image has empty space around the logo, because the system's splash screen crops it to a circle. The negative
  // margin makes up for that space.
  logo: { width: 132, height: 132, marginVertical: -22 },
  kicker: { color: GOLD, fontSize: 12, fontWeight: '800', letterSpacing: 1.6 },
  title: { color: '#FFFFFF', fontSize: 23, fontWeight: '900', textAlign: 'center', fontVariant: ['tabular-nums'] },
  version: { color: '#B8C4DC', fontSize: 13, fontWeight: '600', textAlign: 'center' },
  track: {
    alignSelf: 'stretch',
    height: 10,
    marginTop: 6,
    overflow: 'hidden',
    borderRadius: 5,
    backgroundColor: 'rgba(255, 255, 255, 0.14)',
  },
  fill: { height: 10, borderRadius: 5, backgroundColor: '#F5C542' },
  notes: { alignSelf: 'stretch', borderRadius: 14, backgroundColor: 'rgba(0, 0, 0, 0.22)' },
  notesRoom: { padding: 12 },
  notesText: { color: '#DCE4F3', fontSize: 14, lineHeight: 20 },
  text: { color: '#DCE4F3', fontSize: 14.5, lineHeight: 21, textAlign: 'center' },
  gold: { color: GOLD, fontWeight: '800' },
  hint: { color: '#9FB0CE', fontSize: 12.5, lineHeight: 18, textAlign: 'center' },
  steps: { alignSelf: 'stretch', gap: 10 },
  step: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  disc: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: GOLD,
  },
  discText: { color: '#1B2A4A', fontSize: 13, fontWeight: '900' },
  stepText: { flex: 1, color: '#FFFFFF', fontSize: 14, lineHeight: 20 },
  button: { alignSelf: 'stretch', marginTop: 8 },
  buttonFace: { height: 48, alignItems: 'center', justifyContent: 'center', borderRadius: 14 },
  buttonText: { color: '#3A2503', fontSize: 16, fontWeight: '900', letterSpacing: 0.6 },
  later: { minHeight: 40, justifyContent: 'center', paddingHorizontal: spacing.lg },
  laterText: { color: '#B8C4DC', fontSize: 15, fontWeight: '700' },
  held: { opacity: 0.6 },
  footnote: {
    alignSelf: 'center',
    maxWidth: 380,
    paddingHorizontal: 24,
    paddingVertical: 12,
    color: '#8496B8',
    fontSize: 11.5,
    lineHeight: 16,
    textAlign: 'center',
  },
});
