/*
 * Draws the top row of the stage and the strip of online players. Both exported components take
 * nothing but `navigation` and read their data from the store and from hooks, so new data reaches
 * them without passing through the parent. Presses go through `StageButton`, which handles the tap
 * sound and the pressed look, and end in `navigation.navigate`. Being signed in decides what the
 * row shows: without it, the avatar, name, rank and balance give way to a greeting and a dash,
 * while the shop, gift and notification buttons stay usable.
 */
import { memo, type ReactNode, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppStore } from '../core/store';
import { upperTr } from '../core/turkish';
import { useDailyStatus } from '../economy/useDailyStatus';
import { usePlayersToMeet } from '../social/playersToMeet';
import { briefName } from '../table/match/seatNames';
import { AnimatedBalance } from '../ui/AnimatedBalance';
import { Avatar } from '../ui/Avatar';
import { Text } from '../ui/boxedText';
import { COIN_IMAGE } from '../ui/Coin';
import { useCoinTargetRef, useDisplayChips } from '../ui/coinFx';
import { FitText } from '../ui/FitText';
import { formatBalance, labelWithNewCount } from '../ui/format';
import { Picture } from '../ui/Picture';
import { RankEmblem } from '../ui/Rank';
import { useRankMeta } from '../ui/rankList';
import { rankTones } from '../ui/rankTones';
import { countText, Grad, IconBell, IconGift, IconPlus, IconSmallChevron } from '../ui/stageKit';
import { colors } from '../ui/theme';
import { useOwnUser } from '../ui/useOwnUser';
import { StageButton } from './StageButton';

/**
 * Lists the routes that this header can open. It asks for no more than a matching `navigate`, so
 * the stage can combine it with overloads of its own, and a test can pass a plain object. A new
 * destination in the header has to be added here first.
 */
export interface StageHeaderNavigationProp {
  navigate(route: 'Profil' | 'Keşfet' | 'LoginSheet' | 'Shop' | 'DailyReward' | 'Notifications'): void;
}

interface HeaderProps {
  navigation: StageHeaderNavigationProp;
}

/** A longer name could be cut off beside a large balance. */
const MAX_NAME_LENGTH = 13;

/** The player's name, rank and balance, the daily gift and the notifications. */
export const StageHeader = memo(function StageHeader({ navigation }: HeaderProps) {
  const signedIn = useAppStore((state) => state.isAuthenticated);
  const name = useOwnUser((user) => user.name);
  const rank = useOwnUser((user) => user.rank);
  const avatarUrl = useOwnUser((user) => user.avatarUrl);
  const gender = useOwnUser((user) => user.gender);
  // The selector returns the length, not the filtered array. The array is new on each call and
  // would look like a change after every store update, whereas an equal number doesn't.
  const unread = useAppStore((state) => state.notifications.filter(({ read }) => !read).length);
  // Drives both the dot and the spoken label, so the two can't disagree. It doesn't depend on
  // `signedIn`, and a missing `claimedToday` would count as ready.
  const giftReady = !useDailyStatus().claimedToday;
  // Needed here just for the accessibility label, because `RankPill` looks up its own. Hooks must
  // run on each render, so this one runs for signed-out players, too.
  const { label } = useRankMeta(rank);
  return (
    <View style={styles.header}>
      <StageButton
        accessibilityLabel={signedIn ? `Profilim: ${name}, ${label}` : 'Giriş yap'}
        onPress={() => navigation.navigate(signedIn ? 'Profil' : 'LoginSheet')}
      >
        <Grad colors={RING_COLORS} deg={180} style={styles.ring}>
          <View style={styles.face}>
            {signedIn ? <Avatar uri={avatarUrl} gender={gender} size={38} /> : <Text style={styles.nobody}>?</Text>}
          </View>
        </Grad>
        {signedIn ? <View style={styles.here} /> : null}
      </StageButton>
      <View style={styles.who}>
        <FitText minimumFontScale={0.8} style={styles.name}>
          {signedIn ? briefName(name, MAX_NAME_LENGTH) : 'Hoş geldin'}
        </FitText>
        {signedIn ? <RankPill rank={rank} /> : null}
      </View>
      <ChipPill masked={!signedIn} onPress={() => navigation.navigate('Shop')} />
      <GlassButton
        label={giftReady ? 'Hediye: günlük ödülün hazır' : 'Günlük ödül'}
        onPress={() => navigation.navigate('DailyReward')}
        badge={giftReady ? <View style={styles.giftDot} /> : null}
      >
        <IconGift />
      </GlassButton>
      <GlassButton
        label={labelWithNewCount('Bildirimler', unread)}
        onPress={() => navigation.navigate('Notifications')}
        badge={
          unread > 0 ? (
            <View style={styles.unread}>
              <Text style={styles.unreadText}>{unread > 99 ? '99+' : String(unread)}</Text>
            </View>
          ) : null
        }
      >
        <IconBell />
      </GlassButton>
    </View>
  );
});

interface GlassButtonProps {
  /**
   * The button shows an icon without text, so this label must also say what the badge shows, such
   * as the number of unread notifications.
   */
  label: string;
  onPress: () => void;
  /** Overlaps the button's corner. */
  badge?: ReactNode;
  children: ReactNode;
}

/**
 * The badge is a sibling of the gradient, not its child, so its absolute position is measured from
 * the whole button. `hitSlop` widens the 38-point circle to 38 + 4 + 4 = 46, the height of the
 * row. Neighbours are 10 apart, so their touch areas don't overlap.
 */
const GlassButton = ({ label, onPress, badge, children }: GlassButtonProps) => (
  <StageButton accessibilityLabel={label} hitSlop={4} onPress={onPress}>
    <Grad colors={GLASS_COLORS} style={[styles.glass, styles.round]}>
      <View style={styles.shine} />
      {children}
    </Grad>
    {badge}
  </StageButton>
);

interface ChipPillProps {
  /** Hides the balance, because nobody is signed in. */
  masked: boolean;
  onPress: () => void;
}

/**
 * Opens the shop whether or not the balance is masked; masking changes only the label and the
 * amount.
 */
function ChipPill({ masked, onPress }: ChipPillProps) {
  const chips = useOwnUser((user) => user.chips);
  // Only the drawn amount uses `shown`. The accessibility label reads `chips`, so it gives the
  // actual balance even while the two differ.
  const shown = useDisplayChips(chips);
  // The ref goes on a wrapper without a style of its own. Android may flatten such a view away,
  // and `collapsable={false}` keeps it, so that the ref has a native view behind it.
  const target = useCoinTargetRef();
  return (
    <View ref={target} collapsable={false}>
      <StageButton accessibilityLabel={masked ? 'Mağaza' : `${formatBalance(chips)} çip, çip al`} onPress={onPress}>
        <Grad colors={GLASS_COLORS} style={[styles.glass, styles.chips]}>
          <View style={styles.shine} />
          <Picture source={COIN_IMAGE} whole style={styles.coin} />
          {masked ? <Text style={styles.amount}>—</Text> : <AnimatedBalance value={shown} style={styles.amount} />}
          <Grad colors={[colors.primary, '#F2874A']} style={styles.plus}>
            <IconPlus />
          </Grad>
        </Grad>
      </StageButton>
    </View>
  );
}

/** Converts a hex colour to `rgba()`; white if it can't be parsed. */
function toneRgba(tone: string, alpha: number): string {
  // Accepts three digits, or six and more. Colour names and codes of four or five digits don't
  // match and end up white.
  const digits = /^#([0-9a-f]{3}|[0-9a-f]{6,})$/i.exec(tone)?.[1];
  if (!digits) return `rgba(255, 255, 255, ${alpha})`;
  // `$&` stands for the matched digit, so each one is doubled: `F80` becomes `FF8800`.
  const hex = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  // Reads three pairs of digits: `34D399` gives 52, 211 and 153. Anything after the sixth digit is
  // ignored, so an alpha in the colour itself is lost in favour of `alpha`. The pattern above has
  // let only hex digits through, so no pair can become NaN.
  const [r, g, b] = [0, 2, 4].map((at) => Number.parseInt(hex.slice(at, at + 2), 16));
  return `rgba(${r}, ${g}, ${b}, ${alpha})`;
}

function RankPill({ rank }: { rank: string }) {
  const { label } = useRankMeta(rank);
  // `mid` and `light` pass through `toneRgba`, so they have to be hex colours to keep their hue.
  // `onDark` is used as it is.
  const { light, mid, onDark } = rankTones(rank);
  return (
    <Grad
      colors={[toneRgba(mid, 0.38), toneRgba(mid, 0.1)]}
      deg={90}
      style={[styles.rank, { borderColor: toneRgba(light, 0.35) }]}
    >
      <RankEmblem rank={rank} size={14} />
      <Text allowFontScaling={false} numberOfLines={1} style={[styles.rankText, { color: onDark }]}>
        {upperTr(label)}
      </Text>
    </Grad>
  );
}

/**
 * A face is 22 wide plus a 2-point border on each side, and each later one overlaps by 8. Four
 * faces therefore take 26 + 3 × 18 = 80, and the text gets what is left.
 */
const MAX_FACES = 4;

/** Shows how many players are online, and opens Keşfet. */
export const OnlineStrip = memo(function OnlineStrip({ navigation }: HeaderProps) {
  const users = usePlayersToMeet();
  const online = useAppStore((state) => state.onlineCount);
  // Depends on the list alone, so a change of the online count doesn't filter the players again.
  const faces = useMemo(() => users.filter((user) => user.online).slice(0, MAX_FACES), [users]);
  // The two sources can disagree. If the store still says 0 while three faces are drawn, the strip
  // says 3; with 120 online and four faces, it says 120. A count of 0 also means that there are no
  // faces, so the question never appears beside them.
  const count = Math.max(online, faces.length);
  return (
    <StageButton
      accessibilityLabel={count > 0 ? `${countText(count)} kişi çevrimiçi, Keşfet` : 'Keşfet'}
      onPress={() => navigation.navigate('Keşfet')}
      heldOpacity={0.88}
      heldScale={1}
      style={styles.stripButton}
    >
      <Grad colors={STRIP_COLORS} deg={90} style={styles.strip}>
        <View style={styles.shine} />
        {faces.length > 0 ? (
          <View style={styles.faces}>
            {faces.map(({ id, avatarUrl, gender }, index) => (
              <View key={id} style={[styles.stripFace, index > 0 && styles.overlapping]}>
                <Avatar uri={avatarUrl} gender={gender} size={22} />
              </View>
            ))}
          </View>
        ) : null}
        <View style={styles.live} />
        <Text numberOfLines={1} style={styles.stripText}>
          {count > 0 ? (
            <>
              <Text style={styles.count}>{countText(count)}</Text> kişi çevrimiçi
            </>
          ) : (
            'Kimler çevrimiçi?'
          )}
        </Text>
        <View style={styles.discover}>
          <Text style={styles.discoverText}>Keşfet</Text>
          <IconSmallChevron />
        </View>
      </Grad>
    </StageButton>
  );
});

/**
 * These constants stand below the components that read them. That works because they are read
 * during rendering, when the whole module has already run.
 */
const RING_COLORS = ['#F5C542', colors.primary, '#F2874A', '#F5C542'];
const GLASS_COLORS = ['rgba(255,255,255,0.12)', 'rgba(255,255,255,0.04)'];
const STRIP_COLORS = ['rgba(255,255,255,0.10)', 'rgba(255,255,255,0.04)'];
/**
 * Opaque on purpose of the overlaps: as a border around dots, badges and faces, it hides what lies
 * beneath and looks like a gap. A translucent colour would let the covered edge show through.
 */
const RIM_COLOR = '#0E1730';

/**
 * Many sizes depend on each other. The ring is as high as the header (46), the face (42) leaves a
 * 2-point rim, and the avatar (38) leaves 2 more. The round shapes have a radius of half their
 * height, so change both together.
 */
const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', gap: 10, height: 46 },
  ring: { width: 46, height: 46, alignItems: 'center', justifyContent: 'center', borderWidth: 0, borderRadius: 23 },
  face: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 21,
    backgroundColor: RIM_COLOR,
  },
  nobody: { color: '#FFFFFF', fontSize: 18, fontWeight: '900' },
  here: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 12,
    height: 12,
    borderRadius: 6,
    borderWidth: 2,
    borderColor: RIM_COLOR,
    backgroundColor: '#34D399',
  },
  who: { flex: 1, alignItems: 'flex-start', gap: 3 },
  name: { color: '#FFFFFF', fontSize: 15, lineHeight: 19, fontWeight: '800' },

  glass: { alignItems: 'center', height: 38, borderRadius: 19, borderWidth: 1, borderColor: 'rgba(255,255,255,0.14)' },
  round: { width: 38, justifyContent: 'center' },
  shine: { position: 'absolute', top: 0, left: 10, right: 10, height: 1, backgroundColor: 'rgba(255,255,255,0.14)' },
  chips: { flexDirection: 'row', gap: 6, paddingLeft: 6, paddingRight: 4 },
  coin: { width: 24, height: 24 },
  amount: { color: '#FFFFFF', fontSize: 14, fontWeight: '800', fontVariant: ['tabular-nums'] },
  plus: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center', borderWidth: 0, borderRadius: 14 },
  giftDot: {
    position: 'absolute',
    top: -1,
    right: -1,
    width: 11,
    height: 11,
    borderRadius: 5.5,
    borderWidth: 2,
    borderColor: RIM_COLOR,
    backgroundColor: '#F5C542',
  },
  unread: {
    position: 'absolute',
    top: -4,
    right: -4,
    minWidth: 16,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 3,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: RIM_COLOR,
    backgroundColor: '#FF4A47',
  },
  unreadText: { color: '#FFFFFF', fontSize: 9, lineHeight: 12, fontWeight: '900' },

  rank: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    height: 18,
    maxWidth: '100%',
    paddingLeft: 3,
    paddingRight: 7,
    borderRadius: 9,
    borderWidth: 1,
  },
  rankText: { flexShrink: 1, fontSize: 9.5, fontWeight: '800', letterSpacing: 0.8 },

  stripButton: { marginTop: 12 },
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 42,
    paddingLeft: 8,
    paddingRight: 5,
    borderRadius: 21,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.12)',
  },
  faces: { flexDirection: 'row' },
  stripFace: { borderRadius: 13, borderWidth: 2, borderColor: RIM_COLOR },
  overlapping: { marginLeft: -8 },
  live: {
    width: 8,
    height: 8,
    marginHorizontal: 3,
    borderRadius: 4,
    backgroundColor: '#34D399',
    boxShadow: '0 0 0 3px rgba(52, 211, 153, 0.2)',
  },
  stripText: { flex: 1, color: 'rgba(255,255,255,0.72)', fontSize: 13 },
  count: { color: '#FFFFFF', fontWeight: '800' },
  discover: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    height: 30,
    paddingLeft: 12,
    paddingRight: 6,
    borderRadius: 15,
    backgroundColor: 'rgba(255,255,255,0.12)',
  },
  discoverText: { color: '#FFFFFF', fontSize: 12, fontWeight: '800' },
});
