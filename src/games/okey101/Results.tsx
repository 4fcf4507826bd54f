import { type ReactNode, useEffect, useState } from 'react';
import { Image, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { groupDigits } from '../../core/turkish';
import { ConfettiBurst } from '../../economy/ConfettiBurst';
import { Avatar } from '../../ui/Avatar';
import { AnimatedCoin } from '../../ui/Coin';
import { useAppSafeArea } from '../../ui/insets';
import { AnimatedBalance, MotionEnter, MotionPressable } from '../../ui/motion';
import { AppGradient } from '../../ui/Surface';
import { LobbyCountdown, type MatchGains, MatchProgressCard } from '../tilekit/MatchProgress';
import { compactResults, FitBox, StampIn, WinFireworks, WinnerOrbit, WinRays } from '../tilekit/resultFit';
import { EvenMark, signed } from './HandEndCard';
import type { GameRecord } from './play/record';
import { FINISH_LABEL } from './rules/penalties';
import { finisherSeat, handWinnerSeat, isMatchOver, resultOutcome } from './rules/results';

const GOLD = '#EBC271';
const TROPHY = require('../../assets/table/trophy.webp');

interface RoundResultsProps {
  game: GameRecord;
  chips: number;
  progress: MatchGains | null;
  onNextRound?: () => void;
  onLobby?: () => void;
  onLeave: () => void;
}

/** The result of a hand, or of the whole match after its last one. */
export function RoundResults(props: RoundResultsProps) {
  const { game, chips, progress, onNextRound, onLobby, onLeave } = props;
  const { width, height } = useWindowDimensions();
  const insets = useAppSafeArea();
  const facts = resultFacts(game);
  const compact = compactResults(width, height);
  const wide = !compact && width > height && width >= 600;
  const tiny = compact && facts.over && progress !== null;

  const top = <TopLine facts={facts} tableName={game.tableName || '101 Okey'} />;
  const hero = <Hero game={game} facts={facts} compact={compact} tiny={tiny} />;
  const list = <Ranking facts={facts} compact={compact} />;
  const gains = facts.over ? <MatchProgressCard progress={progress} compact={compact} /> : null;
  const balance = (
    <View style={[styles.balance, compact && styles.grow]}>
      <AnimatedCoin size={compact ? 20 : 26} />
      {compact ? null : <Text style={styles.balanceLabel}>Çip bakiyen</Text>}
      <AnimatedBalance
        value={chips}
        format={groupDigits}
        numberOfLines={1}
        adjustsFontSizeToFit
        style={styles.balanceText}
      />
    </View>
  );
  const next = !facts.over && onNextRound ? onNextRound : undefined;
  const lobby = facts.over && onLobby ? onLobby : undefined;
  const forward = next ? (
    <ResultButton
      label="Sonraki El"
      shown={`Sonraki El (${facts.round + 1}/${facts.rounds})`}
      compact={compact}
      onPress={next}
    />
  ) : lobby ? (
    <ResultButton label="Lobiye Dön" compact={compact} onPress={lobby} counter={<LobbyCountdown onDone={lobby} />} />
  ) : null;
  const leave = <ResultButton label="Ana Menü" compact={compact} ghost={forward !== null} onPress={onLeave} />;

  const buttons = (
    <MotionEnter index={8} style={styles.buttons}>
      {leave}
      {forward}
    </MotionEnter>
  );
  const sides = { paddingLeft: Math.max(20, insets.left + 12), paddingRight: Math.max(20, insets.right + 12) };

  return (
    <View style={styles.screen}>
      <AppGradient colors={['#253959', '#1B2A4A', '#111D35']} style={StyleSheet.absoluteFill} />
      {facts.outcome === 'win' ? <WinFireworks /> : null}
      {compact ? (
        <FitBox
          style={{
            flex: 1,
            marginTop: insets.top + 8,
            marginBottom: insets.bottom + 8,
            marginLeft: Math.max(16, insets.left + 10),
            marginRight: Math.max(16, insets.right + 10),
          }}
        >
          <View style={styles.compactPage}>
            {top}
            <View style={styles.compactColumns}>
              <View style={styles.compactHero}>
                {hero}
                {gains}
              </View>
              <View style={styles.compactList}>
                {list}
                <View style={styles.compactFooter}>
                  {balance}
                  {leave}
                  {forward}
                </View>
              </View>
            </View>
          </View>
        </FitBox>
      ) : (
        <>
          <ScrollView
            showsVerticalScrollIndicator={false}
            contentContainerStyle={[styles.page, sides, { paddingTop: insets.top + 18 }]}
          >
            {top}
            <View style={wide ? styles.wideColumns : styles.column}>
              <View style={wide ? styles.wideHero : null}>{hero}</View>
              <View style={[styles.results, wide && styles.grow]}>
                {list}
                {gains}
                {balance}
                {wide ? buttons : null}
              </View>
            </View>
          </ScrollView>
          {wide ? null : <View style={[styles.pinned, sides, { paddingBottom: insets.bottom + 16 }]}>{buttons}</View>}
        </>
      )}
      {facts.outcome === 'win' ? <WinConfetti width={width} height={height} /> : null}
    </View>
  );
}

type Facts = ReturnType<typeof resultFacts>;

function resultFacts(game: GameRecord) {
  const { players, round = 1, maxRounds: rounds = 1, roundDeltas } = game;
  const over = isMatchOver(game);
  const matchResult = over && rounds > 1;
  const outcome = resultOutcome(game);
  const deltas = roundDeltas?.length === players.length ? roundDeltas : undefined;
  const ranking = players
    .map((player, seat) => ({ ...player, seat, delta: deltas?.[seat] }))
    .sort((one, other) => one.score - other.score || one.seat - other.seat);
  const winner = handWinnerSeat(game);
  const compared = players.map(({ score }, seat) => (matchResult ? score : (deltas?.[seat] ?? score)));
  const least = Math.min(...compared);
  return {
    round,
    rounds,
    over,
    matchResult,
    outcome,
    ranking,
    featured: matchResult ? ranking[0] : players[winner],
    place: 1 + ranking.findIndex(({ seat }) => seat === 0),
    stockOut: finisherSeat(game) === -1,
    anyOpened: players.some((player) => player.opened),
    tied: players.filter((_, seat) => compared[seat] === least),
  };
}

function TopLine({ facts, tableName }: { facts: Facts; tableName: string }) {
  const { matchResult, rounds, round } = facts;
  const ofHand = rounds > 1 ? `EL ${round}/${rounds} SONUCU` : 'EL SONUCU';
  const eyebrow = matchResult ? 'MAÇ SONUCU' : ofHand;
  return (
    <View style={styles.top}>
      <View style={styles.topDot} />
      <Text style={styles.eyebrow}>{eyebrow}</Text>
      <Text numberOfLines={1} style={styles.table}>
        {tableName}
      </Text>
    </View>
  );
}

interface HeroProps {
  game: GameRecord;
  facts: Facts;
  compact: boolean;
  tiny: boolean;
}

function Hero({ game, facts, compact, tiny }: HeroProps) {
  const { outcome, featured, stockOut } = facts;
  const titles = { draw: 'BERABERE', win: 'KAZANDIN', lose: facts.matchResult ? 'MAÇ BİTTİ' : 'EL BİTTİ' };
  const names = { draw: 'Kazanan yok', win: 'Sen', lose: featured?.user.name || 'Sonuçlar' };
  const ending = stockOut ? 'İstif bitti' : 'El tamamlandı';
  const finish = game.finishKind ? FINISH_LABEL[game.finishKind] : ending;
  return (
    <View style={[styles.hero, compact && styles.tightHero]}>
      <MotionEnter index={0} zoom>
        <Stage facts={facts} compact={compact} tiny={tiny} />
      </MotionEnter>
      <StampIn delay={outcome === 'win' ? 320 : 200}>
        <Text accessibilityRole="header" style={[styles.title, compact && styles.tightTitle]}>
          {titles[outcome]}
        </Text>
      </StampIn>
      <MotionEnter index={2} style={styles.copy}>
        <Text numberOfLines={compact ? 1 : 2} style={styles.name}>
          {names[outcome]}
        </Text>
        <Text numberOfLines={compact ? 2 : undefined} style={styles.subtitle}>
          {subtitleOf(facts)}
        </Text>
        <View style={styles.finish}>
          <Text style={styles.finishText}>{finish}</Text>
        </View>
      </MotionEnter>
    </View>
  );
}

function subtitleOf({ outcome, matchResult, anyOpened, stockOut, featured, place }: Facts): string {
  if (outcome === 'draw') {
    if (matchResult) return 'Toplam cezada eşitlik var.';
    return anyOpened ? 'İstif bitti, en düşük cezalar eşit.' : 'İstif bitti, kimse açamadı.';
  }
  if (outcome === 'win') {
    if (matchResult) return 'Tebrikler! Maçın birincisi sensin.';
    return stockOut ? 'İstif bitti, en az cezayla sen kazandın.' : 'Güzel oyun! Bu eli sen bitirdin.';
  }
  if (stockOut && !matchResult && featured) return `İstif bitti, ${featured.user.name} en az cezayla kazandı.`;
  return place > 0 ? `Bu ${matchResult ? 'maçı' : 'eli'} ${place}. sırada tamamladın.` : 'Masanın sonuçları aşağıda.';
}

function Stage({ facts, compact, tiny }: { facts: Facts; compact: boolean; tiny: boolean }) {
  const box = tiny ? styles.tinyStage : compact ? styles.compactStage : styles.stage;
  const pick = (full: number, small: number, least: number) => (tiny ? least : compact ? small : full);
  const { outcome, featured, tied, ranking } = facts;

  if (outcome === 'draw' || !featured) {
    const well = pick(112, 72, 72);
    const mark = pick(70, 46, 46);
    const face = pick(30, 22, 22);
    return (
      <View style={[styles.centred, box]}>
        <View style={[styles.centred, styles.well, { width: well, height: well, borderRadius: well / 2 }]}>
          <EvenMark width={mark} height={(mark * 62) / 70} />
        </View>
        {tied.length > 1 && tied.length < ranking.length ? (
          <View style={styles.tied}>
            {tied.map(({ user }, place) => (
              <Avatar
                key={user.id}
                uri={user.avatarUrl}
                gender={user.gender}
                size={face}
                style={place > 0 ? styles.overlapping : null}
              />
            ))}
          </View>
        ) : null}
      </View>
    );
  }

  const size = pick(92, 58, 44);
  const halo = pick(130, 86, 64);
  const trophy = Math.round(0.36 * size);
  return (
    <View style={[styles.centred, box]}>
      <View style={[styles.centred, styles.behind]}>
        <WinRays size={pick(250, 160, 120)} />
      </View>
      <View style={[styles.centred, styles.behind, { transform: [{ scale: pick(1, 0.66, 0.5) }] }]}>
        <WinnerOrbit />
      </View>
      <View style={[styles.halo, { width: halo, height: halo, borderRadius: halo / 2 }]} />
      {compact
        ? null
        : SPARKS.map(({ color, ...at }) => (
            <View key={color + at.left} style={[styles.spark, at, { backgroundColor: color }]} />
          ))}
      <View style={[styles.ring, { borderRadius: size }]}>
        <Avatar uri={featured.user.avatarUrl} gender={featured.user.gender} size={size} />
        <Image source={TROPHY} style={[styles.trophy, { width: trophy, height: trophy, left: (size - trophy) / 2 }]} />
      </View>
    </View>
  );
}

const SPARKS = [
  { left: 26, top: 34, color: '#FFD35E' },
  { left: 146, top: 26, color: '#F07A69' },
  { left: 152, top: 112, color: '#FFE9A8' },
];

function Ranking({ facts, compact }: { facts: Facts; compact: boolean }) {
  const { ranking, rounds } = facts;
  return (
    <View style={[styles.list, compact && styles.tightList]}>
      <View style={styles.listHead}>
        <Text style={styles.listTitle}>Masa sıralaması</Text>
        <Text style={styles.listColumn}>{rounds > 1 ? 'TOPLAM CEZA' : 'CEZA PUANI'}</Text>
      </View>
      {ranking.map(({ user, isBot, seat, score, delta }, place) => {
        const first = place === 0;
        const who = seat === 0 ? 'Sen' : isBot ? 'Bot oyuncu' : 'Oyuncu';
        // Hard blanks: where the line is too long, the whole of it goes to the next one.
        const hand = rounds > 1 && delta !== undefined ? ` · Bu\u00a0el\u00a0${signed(delta)}` : '';
        return (
          <MotionEnter
            key={seat}
            index={3 + place}
            style={[styles.row, compact && styles.tightRow, first && styles.firstRow]}
          >
            <Text style={[styles.place, first && styles.gold]}>0{place + 1}</Text>
            <Avatar uri={user.avatarUrl} gender={user.gender} size={compact ? 30 : 44} />
            <View style={styles.grow}>
              <Text numberOfLines={1} style={styles.rowName}>
                {user.name}
              </Text>
              <Text numberOfLines={compact ? 1 : 2} style={styles.rowDetail}>
                {`${who}${first ? ' · Birinci' : ''}${hand}`}
              </Text>
            </View>
            <Text style={[styles.score, first && styles.gold]}>{signed(score)}</Text>
          </MotionEnter>
        );
      })}
      <Text style={styles.listHint}>En düşük ceza puanı kazanır.</Text>
    </View>
  );
}

interface ResultButtonProps {
  label: string;
  /** What the button reads, when it tells more than its label. */
  shown?: string;
  /** Counts down inside the label. */
  counter?: ReactNode;
  compact: boolean;
  ghost?: boolean;
  onPress: () => void;
}

function ResultButton({ label, shown = label, counter, compact, ghost = false, onPress }: ResultButtonProps) {
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      style={[
        styles.button,
        compact ? styles.tightButton : !ghost && styles.grow,
        ghost ? styles.ghost : styles.filled,
      ]}
      onPress={onPress}
    >
      <Text style={[styles.buttonText, compact && styles.tightButtonText, ghost && styles.ghostText]}>
        {shown}
        {counter}
      </Text>
      {ghost ? null : <Text style={[styles.buttonText, styles.arrow]}>›</Text>}
    </MotionPressable>
  );
}

function WinConfetti({ width, height }: { width: number; height: number }) {
  const [second, setSecond] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSecond(true), 650);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View style={[StyleSheet.absoluteFill, styles.untouched]}>
      <ConfettiBurst burstKey="win-l" count={28} spread={0.9} origin={{ x: 0.22 * width, y: 0.3 * height }} />
      {second ? (
        <ConfettiBurst burstKey="win-r" count={28} spread={0.9} origin={{ x: 0.78 * width, y: 0.26 * height }} />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#111D35' },
  untouched: { pointerEvents: 'none' },
  grow: { flex: 1 },
  page: {
    flexGrow: 1,
    justifyContent: 'center',
    width: '100%',
    maxWidth: 880,
    alignSelf: 'center',
    gap: 18,
    paddingBottom: 6,
  },
  column: { gap: 24 },
  wideColumns: { flexDirection: 'row', alignItems: 'center', gap: 32 },
  wideHero: { flex: 0.9 },
  results: { gap: 16 },
  buttons: { flexDirection: 'row', gap: 10 },
  // Below the page and not on it: on a small phone the way on would lie out of sight. The page fades out above.
  pinned: { paddingTop: 12, boxShadow: '0 -10px 14px rgba(17,29,53,0.85)' },
  compactPage: { width: '100%', maxWidth: 900, alignSelf: 'center', gap: 8 },
  compactColumns: { flexDirection: 'row', gap: 18 },
  compactHero: { flex: 0.85, gap: 8 },
  compactList: { flex: 1.15, gap: 8 },
  compactFooter: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  top: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  topDot: { width: 7, height: 7, borderRadius: 4, backgroundColor: '#E85D4C' },
  eyebrow: { color: '#FFFFFF', fontSize: 12, fontWeight: '900', letterSpacing: 1.4 },
  table: { flex: 1, color: 'rgba(255,255,255,0.6)', fontSize: 12, textAlign: 'right' },
  hero: { alignItems: 'center', gap: 6 },
  tightHero: { gap: 2 },
  centred: { alignItems: 'center', justifyContent: 'center' },
  stage: { width: 180, height: 160 },
  compactStage: { width: 128, height: 100 },
  tinyStage: { width: 104, height: 72 },
  behind: { ...StyleSheet.absoluteFill, overflow: 'visible' },
  well: { borderWidth: 2, borderColor: 'rgba(201,214,234,0.4)', backgroundColor: 'rgba(201,214,234,0.1)' },
  tied: { position: 'absolute', bottom: 4, flexDirection: 'row' },
  overlapping: { marginLeft: -8 },
  halo: { position: 'absolute', backgroundColor: 'rgba(235,194,113,0.16)' },
  spark: { position: 'absolute', width: 7, height: 7, borderRadius: 4 },
  ring: { borderWidth: 3, borderColor: GOLD },
  trophy: { position: 'absolute', bottom: -12, resizeMode: 'contain' },
  title: { color: '#FFFFFF', fontSize: 36, fontWeight: '900', letterSpacing: 1 },
  tightTitle: { fontSize: 24 },
  copy: { alignItems: 'center', gap: 4 },
  name: { color: GOLD, fontSize: 18, fontWeight: '800', textAlign: 'center' },
  subtitle: { color: 'rgba(255,255,255,0.74)', fontSize: 14, lineHeight: 20, textAlign: 'center' },
  finish: {
    marginTop: 4,
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderRadius: 12,
    backgroundColor: 'rgba(232,93,76,0.22)',
  },
  finishText: { color: '#FFB4A8', fontSize: 12, fontWeight: '700' },
  list: {
    gap: 6,
    padding: 14,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.08)',
    backgroundColor: 'rgba(255,255,255,0.05)',
  },
  tightList: { gap: 2, padding: 8 },
  listHead: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  listTitle: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
  listColumn: { color: 'rgba(255,255,255,0.55)', fontSize: 10, fontWeight: '800', letterSpacing: 0.8 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 8,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  tightRow: { padding: 4 },
  firstRow: { borderColor: 'rgba(235,194,113,0.45)', backgroundColor: 'rgba(235,194,113,0.12)' },
  place: { width: 24, color: 'rgba(255,255,255,0.5)', fontSize: 13, fontWeight: '900' },
  gold: { color: GOLD },
  rowName: { color: '#FFFFFF', fontSize: 15, fontWeight: '700' },
  rowDetail: { color: 'rgba(255,255,255,0.56)', fontSize: 12 },
  score: { color: '#FFFFFF', fontSize: 18, fontWeight: '900', fontVariant: ['tabular-nums'] },
  listHint: { color: 'rgba(255,255,255,0.5)', fontSize: 11, textAlign: 'center' },
  balance: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  balanceLabel: { flex: 1, color: 'rgba(255,255,255,0.7)', fontSize: 14 },
  balanceText: { color: '#FFFFFF', fontSize: 18, fontWeight: '900', fontVariant: ['tabular-nums'] },
  button: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 18,
    borderRadius: 16,
  },
  tightButton: { height: 40, paddingHorizontal: 14, borderRadius: 12 },
  filled: { backgroundColor: '#E85D4C' },
  ghost: { borderWidth: 1, borderColor: 'rgba(255,255,255,0.28)' },
  buttonText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
  tightButtonText: { fontSize: 13 },
  ghostText: { color: 'rgba(255,255,255,0.86)' },
  arrow: { fontSize: 20, lineHeight: 22 },
});
