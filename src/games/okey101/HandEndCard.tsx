/*
 * Covers the table with a tappable card about a finished hand: a ribbon with a title, the winner
 * or a draw mark, a sentence on the outcome, and a row per seat with its score change. Everything
 * derives from one `GameRecord`. The winning seat is worked out once and passed down, where 0
 * means the player using the app, a higher number another player, and a negative one a draw. The
 * card keeps no state except the time it appeared, which decides whether a press may continue to
 * the results.
 */
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { FadeIn, FadeInUp, ZoomIn } from 'react-native-reanimated';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { Text } from '../../ui/boxedText';
import { FitText } from '../../ui/FitText';
import { SheetBackdrop } from '../../ui/MultiTouchButton';
import { applySpringToAnimation } from '../../ui/spring';
import { EvenMark, formatSigned } from '../tilekit/ResultsPage';
import type { GameRecord } from './play/record';
import { FINISH_LABEL } from './rules/penalties';
import { finisherSeat, handWinnerSeat } from './rules/results';

/**
 * The keys are the values that `ribbon` can take in `HandEndCard`, so a new outcome needs a
 * gradient here too.
 */
const RIBBONS = { mine: ['#F5C542', '#F5A524'], other: ['#F07A69', '#E85D4C'], even: ['#2F5486', '#1E3A5F'] } as const;

interface HandEndCardProps {
  game: GameRecord;
  /**
   * Runs on a press once the card has been up for `VISIBLE_AFTER_MS`. Nothing here blocks a second
   * call if the card stays mounted after the first.
   */
  onSkip: () => void;
}

/**
 * Milliseconds until the card is visible. Earlier taps are ignored, because they were meant for the table, for example
 * for the throw that ended the hand.
 */
const VISIBLE_AFTER_MS = 600;

/** Shows at a glance how the hand ended and how it changed everyone's score. */
export function HandEndCard({ game, onSkip }: HandEndCardProps) {
  const { width, height } = useWindowDimensions();
  const landscape = width > height;
  // Portrait is never compact, however small the screen. For example, 800 by 400 is compact, while
  // 400 by 800 and 1024 by 768 are not.
  const compact = landscape && height < 560;
  const winner = handWinnerSeat(game);
  // Seat 0 has to be compared by itself, because it is a valid winner but falsy. What remains
  // after the two checks is a negative seat, which means a draw.
  const ribbon = winner === 0 ? 'mine' : winner > 0 ? 'other' : 'even';
  // Without round data, both values become 1 and the ribbon shows the general heading instead of a
  // count such as "1/1".
  const { round = 1, maxRounds = 1 } = game;
  // `Date.now` is passed without calling it, so React runs it for the first render only. Later
  // renders, for instance after a rotation, keep the original time and don't restart the wait.
  const [shownAt] = useState(Date.now);
  // A press 599 ms after mounting does nothing and one at 600 ms goes through. An early press
  // isn't remembered, so the player has to tap again.
  const skip = () => {
    if (Date.now() - shownAt >= VISIBLE_AFTER_MS) onSkip();
  };
  // The player's own ribbon is bright yellow and needs dark text. The other two gradients carry
  // white.
  const titleColor = ribbon === 'mine' ? '#2B1A00' : '#FFFFFF';

  return (
    <SheetBackdrop accessibilityRole="button" accessibilityLabel="Sonuçlara geç" style={styles.touch} onPress={skip}>
      <Animated.View entering={FadeIn.delay(280).duration(260)} style={[styles.layer, { padding: compact ? 12 : 20 }]}>
        <Animated.View
          entering={applySpringToAnimation(ZoomIn.delay(420), { stiffness: 170, damping: 14 })}
          style={[styles.card, { maxWidth: landscape ? 560 : 340 }]}
        >
          <AppGradient
            colors={RIBBONS[ribbon]}
            end={{ x: 1, y: 1 }}
            style={[styles.ribbon, compact && styles.tightRibbon]}
          >
            <Text style={styles.kicker}>{maxRounds > 1 ? `EL ${round}/${maxRounds}` : 'EL SONU'}</Text>
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit
              style={[styles.title, { color: titleColor, fontSize: compact ? 20 : 24 }]}
            >
              {titleOf(game, winner)}
            </Text>
          </AppGradient>
          <View style={[styles.body, landscape && styles.wideBody, compact && styles.tightBody]}>
            <View style={[styles.hero, landscape && styles.wideHero]}>
              <Hero game={game} winner={winner} compact={compact} />
              <Animated.Text
                entering={FadeIn.delay(700)}
                numberOfLines={2}
                style={[styles.sub, { fontSize: compact ? 13 : 14 }]}
              >
                {handEndText(game, winner)}
              </Animated.Text>
            </View>
            <View style={landscape ? styles.wideRows : null}>
              {game.players.map((_, seat) => (
                <SeatRow key={seat} game={game} seat={seat} won={seat === winner} compact={compact} />
              ))}
            </View>
          </View>
          <Text style={styles.hint}>Sonuçlar için dokun</Text>
        </Animated.View>
      </Animated.View>
    </SheetBackdrop>
  );
}

/**
 * Ignores case and matches any finish kind that contains the word, so a new kind with "okey" in
 * its name changes the title as well. A missing kind counts as false.
 */
const endedWithOkey = ({ finishKind }: GameRecord) => Boolean(finishKind?.toLowerCase().includes('okey'));

/**
 * The check for a finisher must stay first. Seat 0 can also win on the lowest penalties when
 * nobody finished, and the next line would then claim that the player finished the hand.
 */
function titleOf(game: GameRecord, winner: number): string {
  if (finisherSeat(game) === -1) return 'İSTİF BİTTİ';
  if (winner === 0) return endedWithOkey(game) ? 'OKEY İLE BİTİRDİN!' : 'ELİ BİTİRDİN!';
  return endedWithOkey(game) ? 'OKEY İLE BİTTİ' : 'EL BİTTİ';
}

/** Returns a text that says who finished the hand. If nobody did, it says who won the hand, or that it was a draw. */
export function handEndText(game: GameRecord, winner: number): string {
  const finisher = finisherSeat(game);
  // `||` rather than `??` makes an empty name fall back to the general word too, as does a seat
  // without a player.
  const nameOf = (seat: number) => game.players[seat]?.user.name || 'Rakip';
  if (finisher === -1) {
    if (winner === 0) return 'En az cezayla eli sen aldın';
    if (winner > 0) return `Eli en az cezayla ${nameOf(winner)} aldı`;
    // Reached only for a draw. One opened player is enough to explain it by equal penalties;
    // otherwise the text says that nobody could open.
    return game.players.some((player) => player.opened)
      ? 'Berabere · en düşük cezalar eşit'
      : 'Berabere · kimse açamadı';
  }
  const who = finisher === 0 ? 'Sen bitirdin' : `${nameOf(finisher)} bitirdi`;
  // The finish label is added only if a kind is recorded, so a record without one still gives a
  // complete sentence.
  return `${who}${game.finishKind ? ` · ${FINISH_LABEL[game.finishKind]}` : ''}`;
}

function Hero({ game, winner, compact }: { game: GameRecord; winner: number; compact: boolean }) {
  // A draw needs no separate check: index -1 finds no player, so `user` is undefined and the draw
  // mark is shown.
  const user = game.players[winner]?.user;
  if (!user) {
    return (
      <Animated.View
        entering={applySpringToAnimation(ZoomIn.delay(620), { stiffness: 100, damping: 12 })}
        style={styles.well}
      >
        <EvenMark size={46} />
      </Animated.View>
    );
  }
  return (
    <Animated.View
      entering={applySpringToAnimation(ZoomIn.delay(620), { stiffness: 100, damping: 10 })}
      style={styles.winner}
    >
      <Text style={styles.crown}>👑</Text>
      <View style={styles.ring}>
        <Avatar uri={user.avatarUrl} gender={user.gender} size={compact ? 48 : 58} />
      </View>
    </Animated.View>
  );
}

/**
 * Rows enter 90 ms apart, from 780 ms for seat 0 to 1050 ms for seat 3, after the winner at 620 ms
 * and the sentence at 700 ms. The "not opened" tag is also left out for the finisher, even if
 * `opened` is false for that seat.
 */
function SeatRow({ game, seat, won, compact }: { game: GameRecord; seat: number; won: boolean; compact: boolean }) {
  const { user, opened } = game.players[seat];
  // Missing deltas count as 0, so the row still appears, in the neutral colour.
  const delta = game.roundDeltas?.[seat] ?? 0;
  // Points are penalties, so a negative change is good and green, and a positive one is red.
  const deltaColor = delta < 0 ? '#6EE7B7' : delta > 0 ? '#FCA5A5' : '#DDE6F5';
  return (
    <Animated.View
      entering={applySpringToAnimation(FadeInUp.delay(780 + 90 * seat), { stiffness: 100, damping: 16 })}
      style={[styles.row, compact && styles.tightRow, won && styles.rowWon]}
    >
      <Avatar uri={user.avatarUrl} gender={user.gender} size={26} />
      <FitText minimumFontScale={0.65} style={styles.name}>
        {seat === 0 ? 'Sen' : user.name}
      </FitText>
      {opened || finisherSeat(game) === seat ? null : <Text style={styles.tag}>açmadı</Text>}
      <Text style={[styles.delta, { color: deltaColor }]}>{formatSigned(delta)}</Text>
    </Animated.View>
  );
}

/**
 * `touch` sets both `zIndex` and `elevation`, because Android also orders views by elevation.
 * `pointerEvents: 'none'` on `card` keeps its contents from becoming touch targets, which leaves
 * presses to the backdrop around them.
 */
const styles = StyleSheet.create({
  touch: { ...StyleSheet.absoluteFill, zIndex: 120, elevation: 120 },
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(10,18,36,0.62)' },
  card: {
    width: '100%',
    borderRadius: 22,
    borderWidth: 1,
    borderColor: 'rgba(245,197,66,0.5)',
    backgroundColor: '#1B2A4A',
    overflow: 'hidden',
    boxShadow: '0 16px 40px rgba(0,0,0,0.5)',
    pointerEvents: 'none',
  },
  ribbon: { alignItems: 'center', gap: 2, paddingVertical: 14, paddingHorizontal: 16 },
  tightRibbon: { paddingVertical: 8 },
  kicker: { color: 'rgba(255,255,255,0.75)', fontSize: 11, fontWeight: '800', letterSpacing: 1.6 },
  title: { fontWeight: '900', textAlign: 'center' },
  body: { gap: 14, padding: 16 },
  wideBody: { flexDirection: 'row', alignItems: 'center' },
  tightBody: { paddingVertical: 10 },
  hero: { alignItems: 'center', gap: 10 },
  wideHero: { flex: 0.9 },
  wideRows: { flex: 1.1 },
  winner: { alignItems: 'center' },
  crown: { marginBottom: -4, fontSize: 20, lineHeight: 22 },
  ring: { borderWidth: 2, borderColor: '#F5C542', borderRadius: 40, backgroundColor: '#0E1830' },
  well: {
    width: 66,
    height: 66,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 33,
    borderWidth: 2,
    borderColor: 'rgba(201,214,234,0.4)',
    backgroundColor: 'rgba(201,214,234,0.12)',
  },
  sub: { color: '#DDE6F5', fontWeight: '600', textAlign: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 7, borderRadius: 12 },
  tightRow: { padding: 4 },
  rowWon: { backgroundColor: 'rgba(245,197,66,0.16)' },
  name: { flex: 1, color: '#FFFFFF', fontSize: 14, fontWeight: '700' },
  tag: { color: 'rgba(221,230,245,0.6)', fontSize: 11 },
  delta: { minWidth: 48, fontSize: 15, fontWeight: '800', textAlign: 'right', fontVariant: ['tabular-nums'] },
  hint: { paddingBottom: 12, color: 'rgba(221,230,245,0.55)', fontSize: 12, textAlign: 'center' },
});
