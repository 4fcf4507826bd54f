/*
 * Shows the app's shared widgets, icons, sounds and some whole screens on one scrolling page,
 * where a developer can try their states without playing a match. `DevGallery` uses
 * `devGalleryParams` to choose between the guides alone, the match ends alone and the full list of
 * sections. Sections that react to presses keep their own local state, so a press in one doesn't
 * re-render its neighbours. The performance mode is different, as it is kept outside this page.
 * Loading this module changes 'auto' to 'full' once, so a later choice of Auto in the bar at the
 * top is kept.
 */
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import type { SoundFile } from '../../assets/sounds';
import { AppAlert } from '../../core/alert';
import { LEAGUES } from '../../core/contentDefaults';
import { getPerfMode, type PerfMode, setPerfMode } from '../../core/device';
import { TAB_NAMES } from '../../core/routes';
import { type GameSound, playGameSfx, playUiSfx, setMenuMusic } from '../../core/sounds';
import { DevRenkGallery } from '../../games/renk/DevRenkGallery';
import { DevSocialWidgetGallery } from '../../games/social/DevSocialWidgetGallery';
import { AnimatedBalance } from '../../ui/AnimatedBalance';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar, BlurredAvatar } from '../../ui/Avatar';
import { AppLogo, ChipBalance, PrimaryButton, ScalePress } from '../../ui/Buttons';
import { AnimatedCoin, ShopArt, type ShopArtKind } from '../../ui/Coin';
import { HeaderBalancePill, HeaderGearIcon, HeaderRoundButton, ScreenHeaderRight } from '../../ui/HeaderActions';
import { useAppSafeArea } from '../../ui/insets';
import { CountdownNumber, MotionEnter, MotionPressable, MotionPulse } from '../../ui/motion';
import { RankBadge, RankEmblem } from '../../ui/Rank';
import { useDecorReduced, usePerfMode } from '../../ui/reducedMotion';
import { Toggle } from '../../ui/Toggle';
import { colors, radii, shadows, spacing } from '../../ui/theme';
import { VipBadge, VipCrown, VipFrame } from '../../ui/Vip';
import { ServerUnavailableScreen } from '../ServerUnavailableScreen';
import { Badge, TabItem } from '../TabBar';
import { DevGiftGallery, DevTableFxGallery } from './DevGiftGallery';
import { DevGuideGallery } from './DevGuideGallery';
import { DevHomeSlideGallery } from './DevHomeSlideGallery';
import { DevLobbyGallery, DevLobbyIconGallery } from './DevLobbyGallery';
import { DevMatchEndGallery } from './DevMatchEndGallery';
import { DevRewardGallery } from './DevRewardGallery';
import { DevTableArtGallery } from './DevTableArtGallery';
import { DevResultGallery, DevTileGallery } from './DevTileGallery';
import { DevUpdateScreenGallery } from './DevUpdateScreenGallery';
import { devGalleryParams } from './galleryAddress';

/**
 * The type rejects an unknown kind but doesn't notice a missing one, so add new kinds here by
 * hand.
 */
const SHOP_ART: ShopArtKind[] = ['stack', 'stackLarge', 'bag', 'safe', 'chest', 'vault'];
/**
 * `split` returns plain strings, and the cast hides them from the compiler. If a sound is renamed
 * or removed, change this list too, because a stale name still compiles. The same goes for
 * `GAME_SOUNDS`.
 */
const UI_SOUNDS = 'tap pop tick coin swipe whoosh coins reward gift celebrate notify error ob1 ob2 ob3 ob4'.split(
  ' ',
) as SoundFile[];
const GAME_SOUNDS =
  'pick place slide discard draw open sort cardSlide cardPlace cardFlip cardCollect dice hit bearOff knock okey win lose countdown countdownFinal shuffle join ready cardShuffle cardStart pisti cardSkip cardReverse cardPlus cardWild night day gavel reveal toll ding startChime'.split(
    ' ',
  ) as GameSound[];
/**
 * Stands in for the navigator, so the header buttons can be pressed here without leaving the
 * gallery.
 */
const fakeNavigation = { navigate: () => {} };
const doNothing = () => {};

/** Widgets in their different states. Look here first when building a screen. */
export function DevGallery() {
  // This hook must stay above the early returns, because React needs the same hooks in the same
  // order on each render.
  const insets = useAppSafeArea();
  // `game` wins if both parameters are set. Either page replaces the whole gallery, including the
  // mode buttons and the padding for the safe area.
  if (devGalleryParams.game) return <DevGuideGallery />;
  if (devGalleryParams.end) return <DevMatchEndGallery />;
  return (
    <View style={[styles.page, { paddingTop: insets.top }]}>
      <Modes />
      <ScrollView contentContainerStyle={styles.content}>
        <Colours />
        <Buttons />
        <Dialogs />
        <Faces />
        <Ranks />
        <Members />
        <Coins />
        <Motion />
        <Headers />
        <TabIcons />
        <Sounds />
        <Screens />
        <Section title="Games on the stage" dark>
          <DevHomeSlideGallery />
        </Section>
        <Section title="Tables">
          <DevTableArtGallery />
        </Section>
        <Section title="Lobbies">
          <DevLobbyIconGallery />
          <DevLobbyGallery />
        </Section>
        <Section title="Cards of Renk Atak">
          <DevRenkGallery />
        </Section>
        <Section title="Tables where people talk">
          <DevSocialWidgetGallery />
        </Section>
        <Section title="Tile tables">
          <DevTileGallery />
        </Section>
        <Section title="Results of a match">
          <DevResultGallery />
        </Section>
        <Section title="Ends of a match">
          <DevMatchEndGallery />
        </Section>
        <Section title="Rewards" dark>
          <DevRewardGallery />
        </Section>
        <Section title="Guides">
          <DevGuideGallery />
        </Section>
        <Section title="Gifts">
          <DevGiftGallery />
        </Section>
        <Section title="Effects of the table">
          <DevTableFxGallery />
        </Section>
      </ScrollView>
    </View>
  );
}

/** Sets the performance mode. "lite" is meant for slow phones and turns off most of the decoration. */
function Modes() {
  const mode = usePerfMode();
  // `mode` is what was chosen, and `reduced` is what follows from it. The bar shows both, because
  // 'auto' alone doesn't tell whether decoration moves.
  const reduced = useDecorReduced();
  const choices: [PerfMode, string][] = [
    ['auto', 'Auto'],
    ['full', 'Moving'],
    ['lite', 'Still'],
  ];
  return (
    <View style={styles.modes}>
      {choices.map(([choice, label]) => (
        <ScalePress
          key={choice}
          onPress={() => setPerfMode(choice)}
          style={[styles.mode, mode === choice && styles.on]}
        >
          <Text style={styles.modeText}>{label}</Text>
        </ScalePress>
      ))}
      <Text style={styles.note}>{reduced ? 'decoration stands still' : 'decoration moves'}</Text>
    </View>
  );
}

/**
 * The dark style comes last in the array, so its background replaces the light one. Its
 * `paddingVertical` also takes precedence over the general `padding`, which still applies at the
 * sides.
 */
const Section = ({ title, children, dark }: { title: string; children: ReactNode; dark?: boolean }) => (
  <View>
    <Text style={styles.title}>{title}</Text>
    <View style={[styles.section, dark && styles.dark]}>{children}</View>
  </View>
);

function Colours() {
  // `rank` is a nested group of colours, not a colour, so it is taken out and its entries are
  // spread next to the plain ones. If a rank colour had the same name as a plain one, only the
  // rank colour would be shown.
  const { rank, ...plain } = colors;
  return (
    <Section title="Colours">
      {Object.entries({ ...plain, ...rank }).map(([name, color]) => (
        <View key={name} style={styles.swatch}>
          <View style={[styles.colour, { backgroundColor: color }]} />
          <Text style={styles.note}>{name}</Text>
        </View>
      ))}
    </Section>
  );
}

/**
 * The two chip amounts, 12,345 and 2,500,000, show how the balance copes with a short and a long
 * number. The toggle is a component of its own because it needs state, and this section has none.
 */
const Buttons = () => (
  <Section title="Buttons and surfaces">
    {(['primary', 'dark', 'muted', 'ghost'] as const).map((variant) => (
      <PrimaryButton key={variant} title={variant} variant={variant} />
    ))}
    <PrimaryButton title="disabled" disabled />
    <ChipBalance chips={12_345} />
    <ChipBalance chips={2_500_000} dark />
    <ScalePress tilt activeScale={0.9} style={[styles.tile, shadows.card]}>
      <Text>tilt</Text>
    </ScalePress>
    <AppGradient colors={['#FF8A65', colors.primary]} enterIndex={2} style={styles.tile}>
      <Text>enter</Text>
    </AppGradient>
    <Switch />
  </Section>
);

function Switch() {
  // `Toggle` gets its value from outside, so without this state it would have nothing to reflect a
  // press.
  const [on, setOn] = useState(true);
  return <Toggle accessibilityLabel="switch" value={on} onChange={setOn} />;
}

function Dialogs() {
  const [answers, setAnswers] = useState(0);
  // Uses the updater form because a dialog holds on to this function while the section may render
  // again. Two answers from dialogs opened in the same render still add up to 2.
  const count = () => setAnswers((before) => before + 1);
  // Only the second button counts as an answer. Cancelling leaves the number in the title as it
  // is. The "chain" button below asks the same question.
  const ask = () =>
    AppAlert.alert('Masadan kalk', 'Oyun sürüyor. Kalkarsan 2.000 çip ceza ödersin.', [
      { text: 'Vazgeç', style: 'cancel' },
      { text: 'Kalk', style: 'destructive', onPress: count },
    ]);
  // The title shows the number of answers, which makes it visible that a dialog button has really
  // run its handler. In the dialog with three choices, only the last one is counted.
  return (
    <Section title={`Dialogs (answers: ${answers})`}>
      <PrimaryButton title="one" onPress={() => AppAlert.alert('Sayfa açılamadı')} />
      <PrimaryButton title="destructive" onPress={ask} />
      <PrimaryButton
        title="two"
        onPress={() =>
          AppAlert.alert('Sesli sohbet', 'Dakikası 500 çip. Açılsın mı?', [
            { text: 'Vazgeç', style: 'cancel' },
            { text: 'Aç', onPress: count },
          ])
        }
      />
      <PrimaryButton
        title="three"
        onPress={() =>
          AppAlert.alert(
            'Fotoğraf',
            'Nereden eklensin?',
            [{ text: 'Kaldır', style: 'destructive' }, { text: 'Galeri' }, { text: 'Kamera', onPress: count }],
            { cancelable: true },
          )
        }
      />
      <PrimaryButton
        title="chain"
        onPress={() => {
          // Both alerts are requested in the same press, before the first can be answered. This
          // tries out how `AppAlert` deals with a second request, whose text says that it waited
          // behind the first.
          ask();
          AppAlert.alert('İkinci', 'Bu, birincinin arkasında bekledi.');
        }}
      />
      <PrimaryButton title="long" onPress={() => AppAlert.alert('Kurallar', 'Elini 101 puanla aç. '.repeat(60))} />
    </Section>
  );
}

/**
 * Covers `online` left out, true and false, as well as blur with and without the lock, so that a
 * change to one combination can be compared with the rest.
 */
const Faces = () => (
  <Section title="Avatars">
    <Avatar size={64} />
    <Avatar size={64} gender="M" online />
    <Avatar size={40} gender="M" online={false} />
    <Avatar size={24} />
    <BlurredAvatar size={64} />
    <BlurredAvatar size={64} blur lock />
    <BlurredAvatar size={64} gender="M" blur radius={14} />
    <BlurredAvatar size={64} gender="M" online />
  </Section>
);

/**
 * Draws each league as a large emblem, a small one and a badge, then again on a dark background.
 * Only EFSANE is locked, to show that state beside the unlocked ones. Reusing the rank as a key is
 * fine, because keys must be unique only within one mapped list.
 */
const Ranks = () => (
  <>
    <Section title="Ranks">
      {LEAGUES.map((rank) => (
        <RankEmblem key={rank} rank={rank} size={60} />
      ))}
      {LEAGUES.map((rank) => (
        <RankEmblem key={rank} rank={rank} size={28} locked={rank === 'EFSANE'} />
      ))}
      {LEAGUES.map((rank) => (
        <RankBadge key={rank} rank={rank} />
      ))}
    </Section>
    <Section title="Ranks on dark" dark>
      {LEAGUES.map((rank) => (
        <RankEmblem key={rank} rank={rank} size={110} />
      ))}
    </Section>
  </>
);

/**
 * Each round frame gets the same size as the avatar inside it, so change both numbers together.
 * The frame with a `radius` has no size and goes around a square tile instead.
 */
const Members = () => (
  <Section title="VIP" dark>
    <VipFrame size={88} badge badgeSize="sm">
      <Avatar size={88} />
    </VipFrame>
    <VipFrame size={72}>
      <Avatar size={72} gender="M" />
    </VipFrame>
    <VipFrame size={46} ring={2} animated={false}>
      <Avatar size={46} />
    </VipFrame>
    <VipFrame radius={12}>
      <View style={styles.tile} />
    </VipFrame>
    <VipCrown size={96} />
    <VipCrown size={48} />
    <VipCrown size={33} />
    <VipCrown size={18} />
    <VipBadge size="xs" />
    <VipBadge />
    <VipBadge size="md" />
  </Section>
);

/**
 * The coins lose their effects step by step: the first spins, floats and glows, the second only
 * spins, and the third has none of these.
 */
const Coins = () => (
  <Section title="Coin, logo, shop art">
    <AnimatedCoin size={72} spin float glow />
    <AnimatedCoin size={40} spin />
    <AnimatedCoin size={22} />
    <AppLogo />
    {SHOP_ART.map((kind) => (
      <ShopArt key={kind} kind={kind} size={92} />
    ))}
  </Section>
);

function Motion() {
  // The buttons add to the value of the latest render, with no lower limit. From 1000, "−900"
  // leads to 100 and then to −800, so a negative balance can be tried too.
  const [chips, setChips] = useState(1000);
  // Adding 9 and taking the remainder of 10 counts down without going below zero: 10 becomes 19 %
  // 10 = 9, 1 becomes 0, and 0 becomes 9 again. The initial 10 is therefore seen only once.
  const [tick, setTick] = useState(10);
  const [pulse, setPulse] = useState(false);
  // This number is part of the tiles' keys. Raising it makes React discard all five tiles and
  // mount new ones, which plays their entrance again. Tiles 3 and 4 use the zoom variant.
  const [entrance, setEntrance] = useState(0);
  return (
    <Section title="Motion">
      <AnimatedBalance value={chips} style={styles.number} />
      <PrimaryButton title="+5" onPress={() => setChips(chips + 5)} />
      <PrimaryButton title="+125.000" onPress={() => setChips(chips + 125_000)} />
      <PrimaryButton title="−900" variant="muted" onPress={() => setChips(chips - 900)} />
      <CountdownNumber value={tick} style={styles.number} />
      <PrimaryButton title="tick" onPress={() => setTick((tick + 9) % 10)} />
      <MotionPulse active={pulse}>
        <PrimaryButton title={`pulse ${pulse ? 'on' : 'off'}`} onPress={() => setPulse(!pulse)} />
      </MotionPulse>
      <MotionPressable activeOpacity={0.7} style={styles.tile}>
        <Text>press</Text>
      </MotionPressable>
      <MotionPressable disabled style={styles.tile}>
        <Text>off</Text>
      </MotionPressable>
      <PrimaryButton title="enter" onPress={() => setEntrance(entrance + 1)} />
      {[0, 1, 2, 3, 4].map((index) => (
        <MotionEnter key={`${entrance}:${index}`} index={index} zoom={index > 2} pressFeedback style={styles.tile} />
      ))}
    </Section>
  );
}

/**
 * The badge is passed here as finished text, "99+", whereas `TabItem` below takes a number.
 */
const Headers = () => (
  <>
    <Section title="Headers">
      <ScreenHeaderRight navigation={fakeNavigation} />
      <HeaderRoundButton accessibilityLabel="gear" badge="99+" onPress={doNothing}>
        <HeaderGearIcon />
      </HeaderRoundButton>
      <HeaderBalancePill masked onPress={doNothing} />
    </Section>
    <Section title="Headers on dark" dark>
      <ScreenHeaderRight navigation={fakeNavigation} tone="dark" />
    </Section>
  </>
);

function TabIcons() {
  // The selected tab is kept twice. The shared value can drive an animation without a render,
  // while the state decides which item is `focused`. `choose` must update both, or the indicator
  // and the highlighted item would disagree.
  const indicator = useSharedValue(0);
  const [tab, setTab] = useState(0);
  const choose = (index: number) => {
    indicator.value = index;
    setTab(index);
    return true;
  };
  // The badges grow by 33 per tab, starting at 0 for the first, so the second has 33 and the
  // fourth 99. The separate badges below add one digit, two digits and both sides of the step from
  // 99 to 100.
  return (
    <Section title="Tabs">
      {TAB_NAMES.map((label, index) => (
        <TabItem
          key={label}
          label={label}
          index={index}
          focused={index === tab}
          indicator={indicator}
          badge={index * 33}
          onPress={choose}
          onLongPress={doNothing}
        />
      ))}
      {[1, 12, 99, 100].map((count) => (
        <View key={count} style={styles.badgeBox}>
          <Badge count={count} />
        </View>
      ))}
    </Section>
  );
}

function Sounds() {
  const [music, setMusic] = useState(false);
  // Both calls use `music` from the same render, so the player and the label get the same new
  // value. The state starts as false and isn't read from the player.
  const switchMusic = () => {
    setMenuMusic(!music);
    setMusic(!music);
  };
  return (
    <>
      <Section title="Sounds of the app">
        {UI_SOUNDS.map((name) => (
          <Chip key={name} label={name} onPress={() => playUiSfx(name)} />
        ))}
        <Chip label={music ? 'music off' : 'music on'} onPress={switchMusic} />
      </Section>
      <Section title="Sounds of the table">
        {GAME_SOUNDS.map((name) => (
          <Chip key={name} label={name} onPress={() => playGameSfx(name)} />
        ))}
      </Section>
    </>
  );
}

/**
 * The button's own sound is switched off, so that it doesn't mix with the sound being tried.
 */
const Chip = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <ScalePress sound={false} onPress={onPress} style={styles.chip}>
    <Text>{label}</Text>
  </ScalePress>
);

function Screens() {
  // Pressing retry switches the screen to its checking state. Nothing here switches it back, so it
  // stays that way until this section is mounted again.
  const [checking, setChecking] = useState(false);
  return (
    <Section title="Whole screens">
      <View style={styles.phone}>
        <ServerUnavailableScreen checking={checking} onRetry={() => setChecking(true)} />
      </View>
      <DevUpdateScreenGallery />
    </Section>
  );
}

// Developers open this page to see motion, so show it even if their device is considered slow.
if (getPerfMode() === 'auto') setPerfMode('full');

/**
 * `phone` needs a fixed size, because a screen that fills its parent finds no definite height
 * inside a scroll view. Its hidden overflow cuts the screen off at the rounded frame.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  modes: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, padding: spacing.md },
  mode: { paddingVertical: 8, paddingHorizontal: 14, borderRadius: radii.pill, backgroundColor: colors.border },
  on: { backgroundColor: colors.accent },
  modeText: { fontWeight: '700' },
  content: { gap: spacing.lg, padding: spacing.md, paddingBottom: 80 },
  title: { marginBottom: spacing.sm, color: colors.text, fontSize: 16, fontWeight: '800' },
  section: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: radii.lg,
    backgroundColor: colors.surface,
  },
  dark: { backgroundColor: '#0E1830', paddingVertical: spacing.xxl },
  note: { color: colors.textMuted, fontSize: 10 },
  swatch: { width: 68, gap: 2 },
  colour: { height: 28, borderRadius: 6, borderWidth: 1, borderColor: colors.border },
  tile: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.md,
    backgroundColor: colors.accentSoft,
  },
  number: { fontSize: 28, fontWeight: '800' },
  chip: { paddingVertical: 8, paddingHorizontal: 12, borderRadius: radii.pill, backgroundColor: colors.bgMint },
  badgeBox: { width: 40, height: 26 },
  phone: {
    width: 300,
    height: 560,
    overflow: 'hidden',
    borderRadius: radii.lg,
    borderWidth: 1,
    borderColor: colors.border,
  },
});
