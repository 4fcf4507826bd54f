/*
 * Draws the top of a player's profile: the picture with name, presence, rank, home and bio, and a
 * separate row with the counts. Both parts accept a player whose profile is only partly known and
 * show what is there at once. For several details that are still to come, they draw grey bars of
 * the same height as the text, so that the page doesn't move when the rest arrives.
 */
import { useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import type { User } from '../../core/store/records';
import { Avatar } from '../../ui/Avatar';
import { ScalePress } from '../../ui/Buttons';
import { AnimatedCoin } from '../../ui/Coin';
import { FitText } from '../../ui/FitText';
import { formatChips, formatNumber } from '../../ui/format';
import { MotionEnter } from '../../ui/motion';
import { RankBadge } from '../../ui/Rank';
import { useIsScreenFocused } from '../../ui/screenFocus';
import { aboveShadowsStyle, colors, shadows } from '../../ui/theme';
import { VipBadge, VipFrame } from '../../ui/Vip';
import { shortPlayerId } from '../kit/shortPlayerId';
import { PlayerPageIcon } from './PlayerPageIcon';

interface PlayerProps {
  player: User;
  /** Whether the full profile has loaded. Until then, placeholders keep the space. */
  isFullyLoaded: boolean;
}

/**
 * Positive facts are shown as soon as they are known, but a lack is trusted only after loading. An
 * online player is marked online at once, while "Çevrimdışı" has to wait for isFullyLoaded,
 * because a missing flag may just not have arrived. A missing home works the same way: first a
 * bar, then nothing.
 */
export function PlayerHeading({ player, isFullyLoaded, onPreview }: PlayerProps & { onPreview: () => void }) {
  // A missing level counts as 1, and a level of 0 hides the text next to the rank badge.
  const { id, name, isVip, online, rank, level = 1, city, age, bio } = player;
  // Keeps space for a bio that loads later. If there is none, the space stays, because the page would jump without it.
  const [keepsBioSpace] = useState(!isFullyLoaded);
  // Joins what is known of city and age. An age of 0 or none is left out, so the line shows the
  // city alone, the age alone, both with a dot between them, or nothing.
  const home = [city, age > 0 ? age : ''].filter(Boolean).join(' · ');
  return (
    <View style={styles.identity}>
      <Face player={player} onPress={onPreview} />
      <View style={styles.about}>
        <View style={styles.nameLine}>
          <Text numberOfLines={2} style={styles.name}>
            {name}
          </Text>
          {isVip ? <VipBadge size="sm" /> : null}
        </View>
        {online || isFullyLoaded ? (
          <Text style={[styles.presence, online && styles.online]}>{online ? '● Çevrimiçi' : 'Çevrimdışı'}</Text>
        ) : (
          <Placeholder width={66} line={17} />
        )}
        {rank ? (
          <View style={styles.line}>
            <RankBadge rank={rank} />
            {level > 0 ? <Text style={styles.level}>{`Sv. ${level}`}</Text> : null}
          </View>
        ) : (
          <Placeholder width={96} line={28} />
        )}
        {home ? (
          <View style={styles.line}>
            <PlayerPageIcon name="pin" size={12} color="#506383" />
            <Text numberOfLines={1} style={styles.home}>
              {home}
            </Text>
          </View>
        ) : isFullyLoaded ? null : (
          <Placeholder width={80} line={18} />
        )}
        <Text selectable style={styles.number}>{`ID · ${shortPlayerId(id, 7)}`}</Text>
        {bio || keepsBioSpace ? (
          <Text numberOfLines={2} style={[styles.bio, keepsBioSpace && styles.bioToCome]}>
            {bio}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

/** A placeholder for data that hasn't loaded yet, as tall as its line of text. */
const Placeholder = ({ width, line }: { width: number; line: number }) => (
  <View style={{ height: line, justifyContent: 'center' }}>
    <View style={[styles.toCome, { width }]} />
  </View>
);

/**
 * The picture, which opens the preview on a tap. A VIP gets the frame with a crown on it; everyone
 * else gets a white ring and a small medal in the corner.
 */
function Face({ player, onPress }: { player: User; onPress: () => void }) {
  const { width } = useWindowDimensions();
  // Passed to MotionEnter as its trigger, which ties the zoom to the screen's focus and not just
  // to the first mount.
  const focused = useIsScreenFocused(true);
  // A narrow window needs the space for the text beside the picture: 360 gives 104, while 370 and
  // more give 132. The VIP crown scales with it, to 46 or 58 after rounding.
  const size = width < 370 ? 104 : 132;
  // Built once and placed in either the VIP frame or the plain ring, so both show the same picture
  // at the same size.
  const avatar = <Avatar uri={player.avatarUrl} gender={player.gender} size={size} />;
  return (
    <MotionEnter zoom trigger={focused}>
      <ScalePress accessibilityLabel="Profil fotoğrafını büyüt" onPress={onPress}>
        {player.isVip ? (
          <VipFrame size={size} ring={5} crownSize={Math.round(size * 0.44)}>
            {avatar}
          </VipFrame>
        ) : (
          <>
            <View style={styles.ring}>{avatar}</View>
            <View style={styles.medal}>
              <PlayerPageIcon name="crown" size={18} strokeWidth={2.2} />
            </View>
          </>
        )}
      </ScalePress>
    </MotionEnter>
  );
}

/**
 * Three columns of equal width: followers, following and chips earned. The labels and the coin are
 * there from the start, and only the numbers wait for the full profile.
 */
export function ProfileCountsRow({ player, isFullyLoaded }: PlayerProps) {
  const { followers, following, earned } = player;
  // Takes text that is already formatted. Until the profile has loaded, a bar replaces it, because
  // the numbers at hand might be wrong. The bar's line of 24 equals the line height of the value,
  // and a long number shrinks to no less than 0.7 of its size.
  const count = (value: string) =>
    isFullyLoaded ? (
      <FitText minimumFontScale={0.7} style={styles.value}>
        {value}
      </FitText>
    ) : (
      <Placeholder width={36} line={24} />
    );
  return (
    <View style={styles.stats}>
      <MotionEnter index={0} style={styles.stat}>
        {count(formatNumber(followers))}
        <Text style={styles.label}>Takipçi</Text>
      </MotionEnter>
      <MotionEnter index={1} style={[styles.stat, styles.divided]}>
        {count(formatNumber(following))}
        <Text style={styles.label}>Takip</Text>
      </MotionEnter>
      <MotionEnter index={2} style={[styles.stat, styles.divided]}>
        <View style={styles.line}>
          <AnimatedCoin size={18} />
          {count(formatChips(earned))}
        </View>
        <Text style={styles.label}>Kazanılan</Text>
      </MotionEnter>
    </View>
  );
}

/**
 * Several heights here belong to the placeholders above and must change with them: 17 for the
 * presence, 18 for the home and 24 for a count. The space kept for the bio is 36, which is two
 * lines of 18, the most that the bio may take.
 */
const styles = StyleSheet.create({
  identity: { flexDirection: 'row', alignItems: 'flex-start', gap: 16 },
  ring: { borderWidth: 4, borderColor: '#FFFFFF', borderRadius: 999, ...shadows.soft },
  medal: {
    position: 'absolute',
    right: 2,
    bottom: 2,
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    borderWidth: 2.5,
    borderColor: '#FFFFFF',
    backgroundColor: '#E8B54B',
    ...aboveShadowsStyle,
  },
  about: { flex: 1, gap: 5, paddingTop: 2 },
  // Wraps, because a name that is one long word leaves no space for the badge.
  nameLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6, rowGap: 4 },
  name: { flexShrink: 1, maxWidth: '100%', color: colors.text, fontSize: 20, lineHeight: 25, fontWeight: '800' },
  presence: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17, fontWeight: '600' },
  online: { color: '#16A34A' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  toCome: { height: 10, borderRadius: 5, backgroundColor: '#E1E7F1' },
  level: { color: '#506383', fontSize: 13, lineHeight: 18, fontWeight: '700' },
  home: { flexShrink: 1, color: '#506383', fontSize: 13, lineHeight: 18, fontWeight: '600' },
  number: { color: colors.textMuted, fontSize: 12, lineHeight: 16 },
  bio: { color: colors.text, fontSize: 13, lineHeight: 18 },
  bioToCome: { minHeight: 36 },
  stats: { flexDirection: 'row', paddingVertical: 14, borderRadius: 20, backgroundColor: '#FFFFFF', ...shadows.soft },
  stat: { flex: 1, alignItems: 'center', paddingHorizontal: 6 },
  divided: { borderLeftWidth: 1, borderColor: '#E6EBF4' },
  value: {
    color: colors.text,
    fontSize: 18,
    lineHeight: 24,
    fontWeight: '800',
    fontVariant: ['tabular-nums'],
  },
  label: { color: colors.textMuted, fontSize: 12, lineHeight: 16 },
});
