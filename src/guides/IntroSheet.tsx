/*
 * Slides a sheet over a darkened background to present a game, with ways to play, read the how-to,
 * set up a table or leave. `IntroSheet` owns the animation, the navigation and the quick-play
 * state, and packs them into one set of props. One of two layouts receives that set and only
 * arranges it: a card layout whose drawing rises above the sheet, or a voice layout whose drawing
 * is clipped in a band at the top. One animated progress value drives both the background and the
 * sheet.
 */
import { type ReactNode, useEffect } from 'react';
import { StatusBar, StyleSheet, Text, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import type { GameKey } from '../core/catalog';
import { useAppContent } from '../core/content';
import { useAppStore } from '../core/store';
import { StageButton } from '../home/StageButton';
import { peopleText } from '../table/gameLooks';
import { initialStake } from '../table/joining/newTable';
import { FitText } from '../ui/FitText';
import { formatChips } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { Pressable } from '../ui/Pressable';
import { useDecorReduced } from '../ui/reducedMotion';
import { Canvas, centredColumn, useCanvas } from './frame/Canvas';
import { ClockIcon, CloseIcon, MicIcon, NextIcon, PeopleIcon, PlayIcon, PlusIcon, QuestionIcon } from './frame/icons';
import { QuickPlayButton, useIsGamePlayable, useQuickPlay } from './frame/QuickPlayButton';
import type { GuideIntroData, HowToData } from './guide';
import { Coin } from './kit/cards';
import { bg } from './kit/sceneStyles';

/**
 * Lists only the calls that the sheet makes. The overloads force the two game routes to carry a
 * game key, while 'Main' takes no parameters. `GameIntroScreen` extends this with `replace`.
 */
export interface IntroNavigation {
  canGoBack(): boolean;
  goBack(): void;
  navigate(route: 'Main'): void;
  navigate(route: 'GameHowTo' | 'CreateTable', params: { game: GameKey }): void;
}

/**
 * `intro` is required here, so the caller has to deal with a game that has none before it renders
 * the sheet.
 */
interface IntroSheetProps {
  navigation: IntroNavigation;
  gameKey: GameKey;
  game: HowToData;
  intro: GuideIntroData;
}

/**
 * Distance by which the sheet and the dark background extend beyond the screen, because scaling may leave a gap of a
 * pixel at an edge.
 */
const OVERLAP = 1;

/**
 * Easing out makes the sheet fast at first and slow as it settles.
 */
const ENTRY_ANIMATION = { duration: 320, easing: Easing.out(Easing.cubic) };

/** Introduces a game before the player joins a table. */
export function IntroSheet({ navigation, gameKey, game, intro }: IntroSheetProps) {
  const { s, h } = useCanvas();
  // The sheet hangs `OVERLAP` below the screen, so the same unit is added to the padding and the
  // visible gap stays unchanged. An inset of 34 at scale 1 gives 34 + 8 + 1 = 43; with no inset it
  // is 8 + 8 + 1 = 17.
  const bottom = Math.max(useAppSafeArea().bottom / s, 8) + 8 + OVERLAP;
  const reduced = useDecorReduced();
  // 0 is hidden and 1 is fully open. With reduced motion it starts at 1, so the first frame
  // already shows the finished sheet instead of flashing an empty one.
  const progress = useSharedValue(reduced ? 1 : 0);
  useEffect(() => {
    // If motion becomes reduced while the sheet is still moving, the effect runs again and the
    // plain assignment ends the animation at 1.
    progress.value = reduced ? 1 : withTiming(1, ENTRY_ANIMATION);
  }, [reduced, progress]);
  const scrimStyle = useAnimatedStyle(() => ({ opacity: progress.value }));
  // Moves by the height of the canvas, so the sheet need not be measured first. With an `h` of 800
  // it starts 800 units low, is 400 low at a progress of 0.5 and rests at 0.
  const sheetStyle = useAnimatedStyle(() => ({ transform: [{ translateY: (1 - progress.value) * h }] }));

  // Besides the play button, this controls the "Masa kur" link and the choice between "YENİ" and
  // "YAKINDA" in the layouts.
  const playable = useIsGamePlayable(gameKey);
  const { busy, play } = useQuickPlay(gameKey);
  // Shared by the dark background, the close button and "Daha sonra", so all three leave in the
  // same way. It falls back to the main screen when there is no history.
  const close = () => (navigation.canGoBack() ? navigation.goBack() : navigation.navigate('Main'));
  // Both layouts get the same object, so a value needed by one of them is added here and in
  // `LayoutProps`. The links are built here as a finished element, because they do not differ
  // between the layouts.
  const layoutProps: LayoutProps = {
    gameKey,
    game,
    intro,
    playable,
    busy,
    onPlay: play,
    onClose: close,
    // Uses `navigate` and not `replace`, so the sheet remains in the history and the player can
    // come back to it from the how-to.
    onHowTo: () => navigation.navigate('GameHowTo', { game: gameKey }),
    links: (
      <View style={styles.links}>
        {playable ? (
          <StageButton
            accessibilityLabel={`${game.name} masa kur`}
            onPress={() => navigation.navigate('CreateTable', { game: gameKey })}
            style={styles.link}
          >
            <PlusIcon color={game.theme.dark} />
            <Text style={[styles.linkText, { color: game.theme.dark }]}>Masa kur</Text>
          </StageButton>
        ) : null}
        <StageButton onPress={close} style={styles.link}>
          <Text style={styles.linkText}>Daha sonra</Text>
        </StageButton>
      </View>
    ),
  };
  // Every layout value other than 'voice' gets the card layout. Both components are defined at
  // module level; if they were created during a render, React would mount the whole content again
  // each time.
  const Layout = intro.layout === 'voice' ? VoiceLayout : CardLayout;
  // The background comes before the sheet and so lies under it: a tap beside the sheet closes it,
  // a tap on the sheet does not. The sheet is marked as modal, which keeps a screen reader inside
  // it, so each layout needs a close button of its own.
  return (
    <View style={styles.screen}>
      <StatusBar barStyle="light-content" />
      <Canvas>
        <Animated.View style={[styles.scrim, scrimStyle]}>
          <Pressable accessibilityRole="button" accessibilityLabel="Kapat" onPress={close} style={styles.fill} />
        </Animated.View>
        <Animated.View
          accessibilityViewIsModal
          aria-modal
          style={[styles.sheet, { paddingBottom: bottom }, sheetStyle]}
        >
          <Layout {...layoutProps} />
        </Animated.View>
      </Canvas>
    </View>
  );
}

/**
 * What a layout may use. Layouts do not get the navigation object; they can leave only through
 * these callbacks and `links`.
 */
interface LayoutProps {
  gameKey: GameKey;
  game: HowToData;
  intro: GuideIntroData;
  playable: boolean;
  busy: boolean;
  onPlay: () => void;
  onClose: () => void;
  onHowTo: () => void;
  links: ReactNode;
}

/** Hides a drawing from screen readers, because the sheet's texts say enough. */
const Drawing = ({ style, children }: { style: object; children: ReactNode }) => (
  <View aria-hidden importantForAccessibility="no-hide-descendants" style={style}>
    {children}
  </View>
);

/**
 * `small` changes only the box and the text. The caller must pass an icon of fitting size, as the
 * voice layout does with its icons of 12.
 */
const Chip = ({ icon, label, small = false }: { icon: ReactNode; label: string; small?: boolean }) => (
  <View style={[styles.chip, small && styles.smallChip]}>
    {icon}
    <Text style={[styles.chipText, small && styles.smallChipText]}>{label}</Text>
  </View>
);

/**
 * The order of the children is also the stacking order. The glow comes first and lies behind
 * everything, while the drawing comes late and covers the top of the sheet. The close button
 * follows the drawing so that it stays on top of it.
 */
function CardLayout({ gameKey, game, intro, playable, busy, onPlay, onClose, onHowTo, links }: LayoutProps) {
  const { theme, name } = game;
  // Takes the first stake in the game's list and shows it as "Min.", so the list has to start with
  // the smallest one.
  const minStake = useAppContent(({ stakes }) => stakes[gameKey].stakes[0]);
  // A kicker of 'KART OYUNU' reads "YENİ KART OYUNU" for a playable game and "YAKINDA · KART
  // OYUNU" otherwise. A guide without its own duration icon or border gets the clock and the
  // theme's `iconBg`.
  return (
    <>
      {intro.glow ? <View style={[styles.cardGlow, bg(intro.glow)]} /> : null}
      <View style={styles.handle} />
      <View style={styles.head}>
        <Text style={[styles.kicker, { color: theme.dark }]}>
          {`${playable ? 'YENİ ' : 'YAKINDA · '}${intro.kicker}`}
        </Text>
        <Text accessibilityRole="header" style={styles.cardName}>
          {name}
        </Text>
        <FitText numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.85} style={styles.subtitle}>
          {intro.subtitle}
        </FitText>
      </View>
      <View style={[styles.chips, styles.centred]}>
        <Chip icon={<PeopleIcon />} label={peopleText(gameKey)} />
        <Chip icon={intro.durationIcon ?? <ClockIcon />} label={intro.duration} />
        <View style={[styles.chip, styles.goldChip]}>
          <Coin size={18} />
          <Text style={[styles.chipText, styles.goldText]}>{`Min. ${formatChips(minStake)}`}</Text>
        </View>
      </View>
      <View style={styles.bar}>
        <StageButton
          onPress={onHowTo}
          accessibilityLabel="Nasıl oynanır?"
          style={[styles.howTo, { borderColor: intro.border ?? theme.iconBg }]}
        >
          <QuestionIcon color={theme.accent} />
          <Text style={[styles.howToText, { color: theme.dark }]}>Nasıl oynanır?</Text>
        </StageButton>
        <QuickPlayButton
          name={name}
          playable={playable}
          busy={busy}
          onPlay={onPlay}
          before={<PlayIcon />}
          style={styles.play}
        />
      </View>
      {links}
      <Drawing style={styles.cardHero}>
        <intro.Hero />
      </Drawing>
      <StageButton accessibilityLabel="Kapat" hitSlop={8} onPress={onClose} style={[styles.close, styles.cardClose]}>
        <CloseIcon />
      </StageButton>
    </>
  );
}

/**
 * The title row is pulled 28 units up over the band, and since it comes later it is drawn on top
 * of the fade. This layout needs room for the fee in its button row, so "Nasıl oynanır?" is
 * narrower and broken into two lines.
 */
function VoiceLayout({ gameKey, game, intro, playable, busy, onPlay, onClose, onHowTo, links }: LayoutProps) {
  const { theme, name } = game;
  // A missing balance counts as 0, so `initialStake` always gets a number.
  const chips = useAppStore(({ user }) => user.chips ?? 0);
  // Unlike the fixed minimum in `CardLayout`, this amount depends on the player's chips and can
  // differ between players of the same game.
  const fee = formatChips(useAppContent(({ stakes }) => initialStake(gameKey, chips, stakes)));
  const border = intro.border ?? theme.iconBg;
  // The capital letter matters: JSX would take a lowercase name for a built-in element and not for
  // this variable. Without an icon of its own, the intro shows the badge from the how-to.
  const Icon = intro.Icon ?? game.Badge;
  // The fee and its note are grouped under one label, so a screen reader reads them as a single
  // phrase. The how-to button has a label too, because its visible text contains a line break. The
  // limits on font scaling keep enlarged text inside boxes of fixed height.
  return (
    <>
      <View style={[styles.band, { borderTopColor: border }]}>
        <Drawing style={styles.fill}>
          <intro.Hero />
        </Drawing>
        <View style={[styles.fade, bg('linear-gradient(180deg, rgba(255, 255, 255, 0) 0%, #FFFFFF 100%)')]} />
        <View style={[styles.handle, styles.darkHandle]} />
        <View style={[styles.voiceTag, { borderColor: border }]}>
          {intro.kickerIcon}
          <Text maxFontSizeMultiplier={1.2} style={[styles.kicker, { color: theme.dark }]}>
            {intro.kicker}
          </Text>
        </View>
        <StageButton
          accessibilityLabel="Kapat"
          hitSlop={8}
          onPress={onClose}
          style={[styles.close, styles.voiceClose, { borderColor: border }]}
        >
          <CloseIcon />
        </StageButton>
      </View>
      <View style={styles.title}>
        <Drawing style={[styles.icon, bg(theme.badge), { boxShadow: theme.badgeShadow }]}>
          <Icon />
        </Drawing>
        <View style={styles.titleTexts}>
          <Text accessibilityRole="header" numberOfLines={1} style={styles.voiceName}>
            {name}
          </Text>
          <FitText
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.85}
            style={[styles.voiceSubtitle, { color: theme.dark }]}
          >
            {intro.subtitle}
          </FitText>
        </View>
      </View>
      <View style={[styles.chips, styles.voiceChips]}>
        <View style={[styles.chip, styles.smallChip, styles.state]}>
          <Text style={[styles.smallChipText, styles.stateText]}>{playable ? 'YENİ' : 'YAKINDA'}</Text>
        </View>
        <View style={[styles.chip, styles.smallChip, styles.voiceChip]}>
          <MicIcon />
          <Text style={[styles.smallChipText, styles.voiceText]}>Sesli masa</Text>
        </View>
        <Chip small icon={<PeopleIcon size={12} color={NAVY} />} label={peopleText(gameKey)} />
        <Chip small icon={intro.durationIcon ?? <ClockIcon size={12} color={NAVY} />} label={intro.duration} />
      </View>
      <View style={styles.bar}>
        <View accessible accessibilityLabel={`Giriş ${fee} çip`} style={styles.fee}>
          <Coin size={28} />
          <View>
            <Text maxFontSizeMultiplier={1.2} style={styles.feeText}>
              {fee}
            </Text>
            <Text maxFontSizeMultiplier={1.2} style={styles.feeNote}>
              giriş
            </Text>
          </View>
        </View>
        <StageButton
          onPress={onHowTo}
          accessibilityLabel="Nasıl oynanır?"
          style={[styles.howTo, styles.voiceHowTo, { borderColor: border }]}
        >
          <QuestionIcon color={theme.dark} />
          <Text maxFontSizeMultiplier={1.2} style={[styles.twoLines, { color: theme.dark }]}>
            {'Nasıl\noynanır?'}
          </Text>
        </StageButton>
        <QuickPlayButton
          name={name}
          playable={playable}
          busy={busy}
          onPlay={onPlay}
          after={<NextIcon />}
          style={styles.play}
        />
      </View>
      {links}
    </>
  );
}

/**
 * The components above read this only when they render, but `styles` reads it as soon as the
 * module loads, so it must stay above `styles`.
 */
const NAVY = '#1B2A4A';

/**
 * Positions assume a sheet 390 wide: the handle starts at 173, and 173 + 44 + 173 = 390. The card
 * drawing is 240 high and starts at -98, so 98 units rise above the sheet and 142 overlap it. The
 * sheet therefore must not clip its content, which is why the glow repeats the corner radius of
 * 30. The drawing lets touches through, as it would otherwise cover what lies below it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  fill: StyleSheet.absoluteFill,
  scrim: { ...StyleSheet.absoluteFill, right: -OVERLAP, bottom: -OVERLAP, backgroundColor: 'rgba(10, 18, 38, 0.45)' },
  sheet: {
    ...centredColumn,
    position: 'absolute',
    bottom: -OVERLAP,
    borderTopLeftRadius: 30,
    borderTopRightRadius: 30,
    backgroundColor: '#FFFFFF',
  },
  handle: {
    position: 'absolute',
    left: 173,
    top: 10,
    width: 44,
    height: 5,
    borderRadius: 2.5,
    backgroundColor: '#DCE3EE',
  },
  darkHandle: { backgroundColor: 'rgba(18, 28, 51, 0.28)' },
  cardGlow: {
    position: 'absolute',
    left: 0,
    top: 0,
    width: 390,
    height: 240,
    borderTopLeftRadius: 30,
    borderTopRightRadius: 30,
  },
  cardHero: { position: 'absolute', left: 0, top: -98, width: 390, height: 240, pointerEvents: 'none' },
  head: { alignItems: 'center', gap: 4, marginTop: 52, paddingHorizontal: 20 },
  kicker: { fontSize: 11, lineHeight: 14, fontWeight: '900', letterSpacing: 1.2 },
  cardName: { color: '#121826', fontSize: 28, lineHeight: 34, fontWeight: '900' },
  subtitle: { color: '#64748B', fontSize: 14, lineHeight: 19, textAlign: 'center' },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 14 },
  centred: { justifyContent: 'center', paddingHorizontal: 12 },
  chip: {
    minHeight: 28,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 11,
    borderRadius: 14,
    backgroundColor: '#F1F5F9',
  },
  smallChip: { minHeight: 24, gap: 4, paddingHorizontal: 8, borderRadius: 12 },
  chipText: { color: '#475569', fontSize: 12.5, fontWeight: '800' },
  smallChipText: { color: NAVY, fontSize: 11, fontWeight: '800' },
  goldChip: { backgroundColor: '#FFF7E0' },
  goldText: { color: '#8A6416' },
  state: { backgroundColor: '#F5C542', ...bg('linear-gradient(180deg, #FFE08A 0%, #F5C542 100%)') },
  stateText: { color: '#5A3E08', fontWeight: '900' },
  voiceChip: { backgroundColor: '#ECFDF5' },
  voiceText: { color: '#047857' },
  bar: { flexDirection: 'row', gap: 10, marginTop: 18, paddingHorizontal: 16 },
  howTo: {
    width: 150,
    height: 54,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderRadius: 16,
    borderWidth: 1.5,
    backgroundColor: '#FFFFFF',
  },
  howToText: { flexShrink: 1, fontSize: 14, fontWeight: '900' },
  play: { height: 54, borderRadius: 16 },
  links: { flexDirection: 'row', justifyContent: 'center', gap: 16, marginTop: 6 },
  link: {
    minWidth: 96,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 10,
  },
  linkText: { color: '#64748B', fontSize: 14, fontWeight: '800' },
  close: { position: 'absolute', alignItems: 'center', justifyContent: 'center', backgroundColor: '#F1F5F9' },
  cardClose: { right: 14, top: 14, width: 34, height: 34, borderRadius: 17 },
  voiceClose: {
    right: 14,
    top: 16,
    width: 36,
    height: 36,
    borderRadius: 18,
    borderWidth: 1,
    backgroundColor: 'rgba(255, 255, 255, 0.94)',
  },
  band: {
    height: 176,
    overflow: 'hidden',
    borderTopWidth: 1,
    borderTopLeftRadius: 30,
    borderTopRightRadius: 30,
  },
  // Extends one unit below the drawing. Otherwise a thin line of the drawing could show below the fade when the sheet
  // is scaled.
  fade: { position: 'absolute', left: 0, right: 0, bottom: -1, height: 36 },
  voiceTag: {
    position: 'absolute',
    left: 16,
    top: 16,
    height: 26,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    borderRadius: 13,
    borderWidth: 1,
    backgroundColor: 'rgba(255, 255, 255, 0.94)',
  },
  title: { flexDirection: 'row', alignItems: 'flex-end', gap: 12, marginTop: -28, paddingHorizontal: 16 },
  icon: {
    width: 62,
    height: 62,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    borderWidth: 2,
    borderColor: '#FFFFFF',
  },
  titleTexts: { flex: 1 },
  voiceName: { color: '#121826', fontSize: 26, lineHeight: 32, fontWeight: '900' },
  voiceSubtitle: { fontSize: 13.5, lineHeight: 18, fontWeight: '700' },
  voiceChips: { gap: 6, paddingHorizontal: 16 },
  fee: {
    height: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 12,
    borderRadius: 16,
    backgroundColor: '#FFF7E0',
  },
  feeText: { color: '#8A6416', fontSize: 16, lineHeight: 19, fontWeight: '900' },
  feeNote: { color: '#A07C2C', fontSize: 11, lineHeight: 13, fontWeight: '700' },
  voiceHowTo: { width: 100 },
  twoLines: { fontSize: 12.5, lineHeight: 15, fontWeight: '900' },
});
