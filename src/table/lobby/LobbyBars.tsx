/*
 * Draws the upper part of the lobby page: the tinted background, the bar with the table's name and
 * buttons, and the chips with its settings. The page passes the lobby's state in `c` and the
 * game's colours in `look`, and these components derive the rest while rendering. Two switches
 * shape nearly everything: `look.voice` selects the smaller voice-room variant, and `c.classic`
 * the one that shows the player's balance instead of the entry fee. Several details keep the bar
 * and chips from growing with long names or large system fonts, since the seats and the chat need
 * the room below.
 */
import { useId } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Svg, { Defs, RadialGradient, Rect, Stop } from 'react-native-svg';
import { upperTr } from '../../core/turkish';
import { AnimatedBalance } from '../../ui/AnimatedBalance';
import { AppGradient } from '../../ui/AppGradient';
import { MAX_BOXED_TEXT_FONT_SCALE, Text } from '../../ui/boxedText';
import { FitText } from '../../ui/FitText';
import { formatChips } from '../../ui/format';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { newGameLine } from '../gameLooks';
import { fullChips } from './fullChips';
import type { LobbyControls } from './lobbyControls';
import {
  BackIcon,
  ClockIcon,
  CrownIcon,
  FlagIcon,
  GavelIcon,
  HelpIcon,
  MenuDotsIcon,
  MicIcon,
  MinimizeIcon,
  PeopleIcon,
  QuestionIcon,
} from './lobbyIcons';
import { angle, type LobbyLook, MUTED, NAVY } from './lobbyLooks';
import { CoinPicture, type LobbyPartProps, RoundButton, VoiceGameIcon } from './lobbyParts';
import { type OptionChip, optionChips } from './optionChips';
import { gradientStopProps } from './sceneParts';
import { tableModeParts } from './tableMode';

/**
 * The last tint colour is reached at 0.46 of the gradient, so the change of colour is over before
 * its middle.
 */
const TINT_STOPS = [0, 0.24, 0.46];
const GLOW_HEIGHT = 320;
/**
 * `CardSubtitle` multiplies this by the font scale to get the height of exactly one line.
 */
const ROLE_LINE_HEIGHT = 14;

/** The page's background, tinted in the game's colour. */
export function PageBackdrop({ look }: { look: LobbyLook }) {
  // The id links the `Rect` to its gradient. On the web, SVG ids count for the whole document, so
  // a fixed one could clash with another backdrop. The hook must stay above the early return,
  // because hooks have to run in the same order on each render.
  const id = useId();
  // A look with `pageTint` gets a gradient over the full height, and its `pageGlow` isn't used.
  if (look.pageTint) {
    return <AppGradient colors={look.pageTint} locations={TINT_STOPS} style={styles.backdrop} />;
  }
  // The rectangle runs from -60% to 60% of the 320 points, that is from -192 to 192, and from -40%
  // to 140% across. Its centre is therefore the middle of the top edge. The gradient fills the
  // rectangle's box, so the glow ends 192 points down, well inside the view, and no hard edge
  // shows.
  return (
    <View style={[styles.backdrop, { height: GLOW_HEIGHT }]}>
      <Svg width="100%" height="100%">
        <Defs>
          <RadialGradient id={id}>
            <Stop offset={0} {...gradientStopProps(look.pageGlow)} />
            <Stop offset={1} {...gradientStopProps(look.pageGlow, 0)} />
          </RadialGradient>
        </Defs>
        {/* The glow is centred on the top edge of the page, so only its lower half is visible. */}
        <Rect x="-40%" y="-60%" width="180%" height="120%" fill={`url(#${id})`} />
      </Svg>
    </View>
  );
}

interface TopBarProps extends LobbyPartProps {
  /**
   * `TopRight` uses `onHelp` for tables that aren't classic, and `onShop` and `onSettings` for
   * classic ones.
   */
  onHelp: () => void;
  onShop: () => void;
  onSettings: () => void;
}

/**
 * The comparison is strict, so a window exactly 375 wide still gets the normal sizes.
 */
const NARROW_WIDTH = 375;

/**
 * The titles take the width left between the buttons, and a long name is cut to one line. The
 * fallback uses `||` and not `??`, so an empty name also becomes “Masa”, as does a table that
 * hasn't loaded.
 */
export function TopBar({ c, look, onHelp, onShop, onSettings }: TopBarProps) {
  const isNarrow = useWindowDimensions().width < NARROW_WIDTH;
  return (
    <View style={styles.top}>
      <RoundButton label="Lobiden çık" onPress={c.exitLobby}>
        <BackIcon color={NAVY} />
      </RoundButton>
      <RoundButton label="Lobiyi küçült" onPress={c.minimize}>
        <MinimizeIcon color={NAVY} />
      </RoundButton>
      <View style={styles.titles}>
        <Text numberOfLines={1} style={[styles.title, isNarrow && styles.titleNarrow]}>
          {c.lobbyTable?.name || 'Masa'}
        </Text>
        {look.voice ? <VoiceSubtitle c={c} look={look} /> : <CardSubtitle c={c} look={look} />}
      </View>
      <TopRight c={c} look={look} onHelp={onHelp} onShop={onShop} onSettings={onSettings} />
    </View>
  );
}

/**
 * Role text for a player who isn't the owner. Without a loaded table it falls back to “Oyuncu”.
 */
const guestRole = (c: LobbyControls) => (c.lobbyTable?.isPrivate ? 'Özel oda' : 'Oyuncu');

/**
 * Game and role form a single string, so they shrink together when space is short, down to 0.8 of
 * the size: 10.5 becomes 8.4. The system's font scale is ignored here.
 */
const VoiceSubtitle = ({ c, look }: LobbyPartProps) => (
  <View style={styles.subtitle}>
    <VoiceGameIcon c={c} look={look} />
    <FitText maxFontSizeMultiplier={1} minimumFontScale={0.8} style={styles.role}>
      {`${c.info.name} · ${c.isOwner ? 'Ev sahibi sensin' : guestRole(c)}`}
    </FitText>
  </View>
);

/**
 * Shows the game and the player's role on one line, and drops what doesn't fit instead of cutting
 * a word. The container wraps, but its height is fixed at one line, so a wrapped item falls
 * outside and is clipped. The height follows the font scale up to the same limit as the text: at
 * scale 1 it is 14. A fixed 14 would cut off enlarged text.
 */
function CardSubtitle({ c, look }: LobbyPartProps) {
  const { width, fontScale } = useWindowDimensions();
  const roleStyle = [styles.role, width < NARROW_WIDTH && styles.roleNarrow];
  return (
    <View
      style={[
        styles.subtitle,
        styles.wholeWords,
        { height: ROLE_LINE_HEIGHT * Math.min(fontScale, MAX_BOXED_TEXT_FONT_SCALE) },
      ]}
    >
      <View style={[styles.dot, { backgroundColor: look.main, boxShadow: `0 0 6px ${look.main}` }]} />
      <Text numberOfLines={1} style={[styles.game, { color: look.accent }]}>
        {upperTr(c.info.name)}
      </Text>
      {c.isOwner ? (
        <>
          <Text style={roleStyle}>·</Text>
          <CrownIcon width={12} color="#F5A524" />
          <Text style={roleStyle}>Masa sahibi</Text>
        </>
      ) : (
        <Text style={roleStyle}>{`· ${guestRole(c)}`}</Text>
      )}
    </View>
  );
}

/**
 * Chooses among three variants. A classic table shows the balance, which opens the shop, and the
 * settings button. A voice room shows the entry fee and then help; the remaining tables show help
 * first. `c.classic` is tested before `look.voice`, so it wins if both are set.
 */
function TopRight({ c, look, onHelp, onShop, onSettings }: TopBarProps) {
  // Until the table has loaded, the stake counts as 0.
  const stake = fullChips(c.lobbyTable?.stake ?? 0);
  if (c.classic) {
    return (
      <>
        <MultiTouchButton
          accessibilityRole="button"
          accessibilityLabel="Mağaza"
          hitSlop={6}
          onPress={onShop}
          style={({ pressed }) => [styles.pill, pressed && styles.pressed]}
        >
          <CoinPicture size={18} />
          <AnimatedBalance value={c.user.chips} style={styles.amount} />
        </MultiTouchButton>
        <RoundButton label="Ayarlar" onPress={onSettings}>
          <MenuDotsIcon color={NAVY} />
        </RoundButton>
      </>
    );
  }
  // Built once for the two variants below, which place it on different sides of the fee.
  const help = (
    <RoundButton label="Nasıl oynanır" edge={look.lightEdge} onPress={onHelp}>
      {look.voice ? <QuestionIcon color={look.main} /> : <HelpIcon color={look.main} />}
    </RoundButton>
  );
  // `accessible` joins the picture and both texts into one element, so a screen reader says the
  // label as a sentence instead of reading “giriş” and the number separately.
  if (look.voice) {
    return (
      <>
        <View accessible accessibilityLabel={`Giriş ücreti ${stake} çip`} style={styles.pill}>
          <CoinPicture size={16} />
          <View>
            <Text style={styles.amount}>{stake}</Text>
            <Text style={styles.entryWord}>giriş</Text>
          </View>
        </View>
        {help}
      </>
    );
  }
  return (
    <>
      {help}
      <View accessible accessibilityLabel={`Masaya giriş ${stake} çip`} style={[styles.pill, styles.entry]}>
        <CoinPicture size={20} />
        <View>
          <Text style={styles.entryTag}>GİRİŞ</Text>
          <Text style={styles.amount}>{stake}</Text>
        </View>
      </View>
    </>
  );
}

const LEAD_ANGLE = angle(135);

interface OptionChipsProps extends LobbyPartProps {
  /**
   * Whether the table's drawing is small. Then the chips ignore the system's larger font sizes, because larger text
   * could wrap to another row and push the chat off the screen.
   */
  low: boolean;
}

/** Chips under the top bar that show the table's settings. */
export function OptionChips({ c, look, low }: OptionChipsProps) {
  // A multiplier of 1 means that the text ignores the system's font scale.
  const maxFontScale = low ? 1 : MAX_BOXED_TEXT_FONT_SCALE;
  // The empty object stands in for a table that hasn't loaded, so the chips can be built from the
  // game and options alone. The labels serve as React keys below, so two chips must not have the
  // same label.
  const chips = optionChips(c.game, c.options, c.total, c.lobbyTable ?? {});
  const chipStyle = look.voice ? styles.smallChip : styles.chip;
  const textStyle = look.voice ? styles.smallChipText : styles.chipText;
  // The whole row is one element for screen readers. The chips aren't read one by one;
  // `chipsLabel` describes them, so a new kind of setting has to reach that text too.
  return (
    <View accessible accessibilityLabel={chipsLabel(c)} style={styles.chips}>
      <AppGradient colors={look.lead} {...LEAD_ANGLE} style={chipStyle}>
        {look.voice ? <MicIcon size={10} color="#FFFFFF" /> : null}
        {!look.voice && !c.classic ? <PeopleIcon size={12} color="#FFFFFF" /> : null}
        <Text maxFontSizeMultiplier={maxFontScale} style={[textStyle, styles.onLead]}>
          {leadLabel(c)}
        </Text>
      </AppGradient>
      {chips.map(({ label, icon }) => (
        <View key={label} style={[chipStyle, { backgroundColor: look.light, borderColor: look.lightEdge }]}>
          <ChipIcon icon={icon} color={look.accent} />
          <Text maxFontSizeMultiplier={maxFontScale} style={[textStyle, { color: look.accent }]}>
            {label}
          </Text>
        </View>
      ))}
    </View>
  );
}

/**
 * Text of the first, coloured chip. `voice` comes first, then `classic`; other tables show their
 * size, so a `total` of 4 gives “4 KİŞİ”.
 */
function leadLabel({ voice, classic, info, total }: LobbyControls): string {
  if (voice) return 'SESLİ';
  return classic ? upperTr(info.name) : `${total} KİŞİ`;
}

/**
 * Sentence that replaces the chips for screen readers. For a classic table, empty parts are
 * dropped before joining, so no stray commas are left. `gameType` is written after the spread, so
 * the lobby's current game wins over a value in the table, and spreading an undefined table adds
 * nothing.
 */
function chipsLabel({ classic, game, lobbyTable, options }: LobbyControls): string {
  if (!classic) return `Masa: ${newGameLine(game, options)}`;
  const { type, format, mode } = tableModeParts({ ...lobbyTable, gameType: game });
  const played = [type, format, mode].filter(Boolean).join(', ');
  return `Oyun: ${played}, masa ücreti ${formatChips(lobbyTable?.stake ?? 0)}`;
}

/**
 * 'coin' is missing here because it is a picture with its own colours. `ChipIcon` must handle it
 * before the lookup; that check also narrows the type, so a new icon name without an entry here
 * fails to compile.
 */
const CHIP_ICONS = { flag: FlagIcon, clock: ClockIcon, gavel: GavelIcon };

function ChipIcon({ icon, color }: { icon: OptionChip['icon']; color: string }) {
  if (!icon) return null;
  if (icon === 'coin') return <CoinPicture size={13} />;
  const Icon = CHIP_ICONS[icon];
  return <Icon size={11} color={color} />;
}

/**
 * The transparent border gives the first chip, which sets no border colour, the same box as the
 * bordered ones.
 */
const chipBase = {
  flexDirection: 'row',
  alignItems: 'center',
  gap: 4,
  borderWidth: 1,
  borderColor: 'transparent',
} as const;

/**
 * `backdrop` clears the `bottom` of `absoluteFill`, so that its height decides where it ends: 100%
 * for the tint, `GLOW_HEIGHT` for the glow. It takes no touches, so it can't block what lies under
 * it.
 */
const styles = StyleSheet.create({
  backdrop: {
    ...StyleSheet.absoluteFill,
    bottom: undefined,
    height: '100%',
    pointerEvents: 'none',
    overflow: 'hidden',
  },
  pressed: { opacity: 0.6 },
  top: { height: 44, flexDirection: 'row', alignItems: 'center', gap: 5, paddingHorizontal: 12 },
  titles: { flex: 1, minWidth: 0, marginLeft: 2 },
  title: { color: NAVY, fontSize: 15, lineHeight: 19, fontWeight: '900' },
  titleNarrow: { fontSize: 13.5 },
  subtitle: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  // Items that don't fit beside a long game name wrap to a second row, which is clipped.
  wholeWords: { flexWrap: 'wrap', rowGap: 4, overflow: 'hidden' },
  role: { flexShrink: 1, color: MUTED, fontSize: 10.5, fontWeight: '600' },
  roleNarrow: { fontSize: 9.5 },
  game: { flexShrink: 0, fontSize: 10, fontWeight: '900' },
  dot: { width: 6, height: 6, borderRadius: 3 },
  pill: {
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 19,
    borderWidth: 1,
    borderColor: 'rgba(245,197,66,0.55)',
    backgroundColor: '#FFFFFF',
  },
  entry: { borderRadius: 12, paddingHorizontal: 7 },
  // The balance counts up or down when it changes. With digits of equal width, the bar doesn't shift at every step.
  amount: { color: NAVY, fontSize: 13, lineHeight: 16, fontWeight: '900', fontVariant: ['tabular-nums'] },
  entryWord: { color: MUTED, fontSize: 9.5, lineHeight: 11, fontWeight: '600' },
  entryTag: { color: MUTED, fontSize: 8.5, lineHeight: 10, fontWeight: '800', letterSpacing: 0.6 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 5, paddingHorizontal: 12, paddingTop: 6 },
  chip: { ...chipBase, height: 24, paddingHorizontal: 9, borderRadius: 12 },
  smallChip: { ...chipBase, height: 21, paddingHorizontal: 7, borderRadius: 11 },
  chipText: { fontSize: 10.5, fontWeight: '800', letterSpacing: 0.2 },
  smallChipText: { fontSize: 9, fontWeight: '800', letterSpacing: 0.1 },
  onLead: { color: '#FFFFFF' },
});
