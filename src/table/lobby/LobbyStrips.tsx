/*
 * Draws the one-row summaries that sit between a lobby's scene and its chat. LobbyScreen shows the
 * card or the voice row depending on the look, and swaps either for the mini row while the
 * keyboard is open. The rows keep no state of their own: seats, stake and readiness arrive in `c`,
 * colours and wording in `look`. The card and voice rows first turn those counts into text, then
 * hand the same text to the screen and to `useReadOut`, so what is read out matches what is
 * visible.
 */
import { Image, StyleSheet, View } from 'react-native';
import { avatarSource } from '../../ui/avatarSource';
import { Text } from '../../ui/boxedText';
import { FitText } from '../../ui/FitText';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { useReadOut } from '../../ui/useReadOut';
import { useSecondsToStart } from '../lobbySession';
import { fullChips } from './fullChips';
import type { LobbyControls } from './lobbyControls';
import { EyeOffIcon, PeopleIcon, PlayIcon } from './lobbyIcons';
import { BORDER, MUTED, NAVY, READY_GREEN } from './lobbyLooks';
import { CoinPicture, type LobbyPartProps, VoiceGameIcon } from './lobbyParts';

/**
 * Shows the prize and what the table is waiting for, and lets the owner start with bots. Voice games have `VoiceStrip`
 * instead.
 */
export function CardStrip({ c, look }: LobbyPartProps) {
  // `done` turns the first line green. It overrides the normal colour because its style comes
  // later in the array.
  const { text, count, done } = cardStatus(c);
  // The count is joined on only when there is one, as in “4 kişi olunca başlar, 3/4”. Otherwise
  // the sentence would end in a stray comma.
  useReadOut(count ? `${text}, ${count}` : text);
  // When the people at the table aren't ready, the start button is dimmed but not disabled, so a
  // press still reaches `c.startNow`. The pressed style comes last, so its opacity of 0.4 replaces
  // the dimmed 0.6 during a touch.
  return (
    <View style={[styles.strip, styles.cardStrip]}>
      <View style={[styles.box, { backgroundColor: look.light, borderColor: look.lightEdge }]}>
        <PeopleIcon size={16} color={look.main} />
      </View>
      <View style={styles.lines}>
        <FitText minimumFontScale={0.75} style={[styles.first, done && styles.done]}>
          {text}
          {count ? <Text style={{ color: look.accent }}> · {count}</Text> : null}
        </FitText>
        <View style={styles.prizeRow}>
          <CoinPicture size={12} />
          <Prize c={c} />
        </View>
      </View>
      {c.canStart ? (
        <MultiTouchButton
          touchAction="manipulation"
          accessibilityRole="button"
          accessibilityLabel="Boş koltukları botlarla doldurup başla"
          onPress={c.startNow}
          style={({ pressed }) => [styles.start, !c.humansReady && styles.dim, pressed && styles.pressed]}
        >
          <PlayIcon size={12} color={look.felt?.pale ?? '#FFFFFF'} />
          <Text style={styles.startText}>Botlarla başla</Text>
        </MultiTouchButton>
      ) : null}
    </View>
  );
}

/**
 * Picks the first case that fits, so the order of the checks matters. A running countdown skips
 * the first two checks and gives the “starting” text, even if a seat is empty or somebody isn't
 * ready.
 */
function cardStatus({ counting, botsMode, filled, total, readyCount }: LobbyControls) {
  // Both counts must reach the number of seats. With 4 seats, 4 players and 3 of them ready, the
  // table isn't full in this sense.
  const isFull = filled >= total && readyCount >= total;
  // This comes before the check for empty seats. Otherwise a table that bots are filling would
  // still say that it waits for people.
  if (!counting && botsMode) return { text: 'Botlar oturuyor…', count: '', done: isFull };
  // With 3 of 4 seats taken this gives “4 kişi olunca başlar” and “3/4”. Readiness isn't mentioned
  // until the seats are filled.
  if (!counting && filled < total)
    return { text: `${total} kişi olunca başlar`, count: `${filled}/${total}`, done: false };
  // `isFull` is tested as well as `counting`, so the text is already right in the moment between
  // the last player getting ready and the countdown.
  if (counting || isFull) return { text: 'Herkes hazır, oyun başlıyor', count: '', done: true };
  // What remains is a table with all seats taken but too few ready: 4 seats and 3 ready give “3/4
  // hazır”.
  return { text: 'Herkes hazır olunca başlar', count: `${readyCount}/${total} hazır`, done: false };
}

/**
 * The prize is the stake times all seats, not the seats taken so far, so it stays the same while
 * players join. A stake of 100 at a table for 4 shows 400, and without a table it is 0.
 */
function Prize({ c: { game, options, lobbyTable, total } }: Pick<LobbyPartProps, 'c'>) {
  const isTeam = game === 'batak' && options.pairs === 1;
  // A missing `canak` option counts as a pot, because only an explicit 0 turns it off. This can't
  // be true together with `isTeam`, which needs a different game, so the order of the endings
  // below doesn't matter.
  const hasPot = game === 'renk' && options.canak !== 0;
  return (
    <FitText minimumFontScale={0.75} style={styles.second}>
      {isTeam ? 'Kazanan takım ' : 'Kazanan '}
      <Text style={styles.prize}>{fullChips((lobbyTable?.stake ?? 0) * total)}</Text>
      {isTeam ? ' paylaşır' : hasPot ? ' + çanak alır' : ' alır'}
    </FitText>
  );
}

/** Shows the pool of a voice room and what the room is waiting for. */
export function VoiceStrip({ c, look }: LobbyPartProps) {
  const { game, info, filled, total, missing, counting } = c;
  const startText = counting ? 'Oyun başlıyor' : `En az ${info.minPlayers} kişiyle başlar`;
  // While people are missing, their number replaces the game's own hint: 2 missing gives “2 kişi
  // daha gerekli”.
  const hint = missing > 0 ? `${missing} kişi daha gerekli` : look.words?.hint;
  // The two lines are passed on separately because they change at different times: this one with
  // the countdown, the hint with the number of missing players.
  useReadOut(startText);
  useReadOut(hint);
  // The pool grows with the people in the room, unlike the prize of a card table, which counts all
  // seats. A stake of 50 gives 150 with 3 people, and still 50 with none, because at least one is
  // counted.
  const pool = fullChips((c.lobbyTable?.stake ?? 0) * Math.max(1, c.humans));
  // The icon and the colour of the second row use the same `missing > 0` test as the hint, so the
  // three must change together. The pool box is a single accessible element, so a screen reader
  // speaks its label and not the separate texts.
  return (
    <View style={[styles.strip, { borderColor: look.stripEdge }]}>
      <View style={styles.lines}>
        <View style={styles.row}>
          <PeopleIcon size={13} color={NAVY} />
          {/* This row ignores the system's larger font sizes, because it has no space left. Larger text would be cut
              off, or shrink until it is smaller than normal. */}
          <FitText maxFontSizeMultiplier={1} minimumFontScale={0.65} style={styles.first}>
            {startText}
          </FitText>
          {counting ? null : (
            <Text maxFontSizeMultiplier={1} style={[styles.first, styles.count]}>
              ·{' '}
              <Text maxFontSizeMultiplier={1} style={{ color: look.main }}>
                {filled}/{total}
              </Text>
            </Text>
          )}
        </View>
        <View style={styles.row}>
          {missing > 0 ? (
            <PeopleIcon size={11} color={look.main} />
          ) : game === 'casus' ? (
            <EyeOffIcon size={11} color={look.main} />
          ) : (
            <VoiceGameIcon c={c} look={look} />
          )}
          <Text numberOfLines={3} style={[styles.hint, { color: missing > 0 ? look.main : look.hintColor }]}>
            {hint}
          </Text>
        </View>
      </View>
      <View accessible accessibilityLabel={`Havuz ${pool} çip`} style={styles.pool}>
        <CoinPicture size={18} />
        <View>
          <Text maxFontSizeMultiplier={1} style={styles.poolText}>
            Havuz {pool}
          </Text>
          <Text maxFontSizeMultiplier={1} style={styles.poolNote}>
            {look.words?.pool}
          </Text>
        </View>
      </View>
    </View>
  );
}

/**
 * A component of its own, because a hook can't be called conditionally. This way the seconds are
 * followed only while the countdown text is mounted.
 */
const StartsIn = () => `Oyun başlıyor… ${useSecondsToStart()}`;

/** With more seats than this, the faces overlap. */
const MAX_SPACED_FACES = 5;

/** The table in one row, shown while the keyboard is open. */
export function MiniStrip({ c, look }: LobbyPartProps) {
  const { counting, filled, total } = c;
  // The ready border comes after the dashed one for an empty seat, so its colour wins if both
  // apply.
  return (
    <View style={[styles.strip, styles.mini, { borderColor: look.lightEdge }]}>
      <View style={[styles.faces, total > MAX_SPACED_FACES && styles.closeFaces]}>
        {c.around.map(({ seat, player, avatarUrl, ready }) => (
          <View
            key={seat}
            style={[
              styles.face,
              total > MAX_SPACED_FACES && styles.closeFace,
              !player && styles.noFace,
              ready && styles.readyFace,
            ]}
          >
            {player ? <Image source={avatarSource(avatarUrl, player.gender)} style={styles.photo} /> : null}
          </View>
        ))}
      </View>
      <Text numberOfLines={1} style={styles.miniText}>
        {counting ? <StartsIn /> : `${filled}/${total} · ${c.classic ? c.status : c.line}`}
      </Text>
    </View>
  );
}

/**
 * Overlapping faces move 15 along instead of 27: 24 wide plus the gap of 3, minus the margin of
 * 12. `closeFaces` adds 12 on the left to make up for the first face's negative margin. The white
 * background of `closeFace` hides the neighbour underneath, which would otherwise show through an
 * empty seat.
 */
const styles = StyleSheet.create({
  strip: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingVertical: 6,
    paddingHorizontal: 9,
    borderRadius: 16,
    borderWidth: 1,
    backgroundColor: '#FFFFFF',
  },
  cardStrip: { borderColor: BORDER },
  box: { width: 30, height: 30, alignItems: 'center', justifyContent: 'center', borderRadius: 10, borderWidth: 1 },
  lines: { flex: 1, minWidth: 0, gap: 2 },
  first: { flexShrink: 1, color: NAVY, fontSize: 12, fontWeight: '800' },
  count: { flexShrink: 0 },
  done: { color: '#047857' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  prizeRow: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  second: { flexShrink: 1, color: MUTED, fontSize: 10.5, fontWeight: '600' },
  prize: { color: '#B45309', fontWeight: '900' },
  hint: { flexShrink: 1, fontSize: 10.5, lineHeight: 13, fontWeight: '600' },
  start: {
    height: 38,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 9,
    borderRadius: 12,
    backgroundColor: NAVY,
  },
  startText: { color: '#FFFFFF', fontSize: 11, fontWeight: '800' },
  dim: { opacity: 0.6 },
  pressed: { opacity: 0.4 },
  pool: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingVertical: 4,
    paddingHorizontal: 8,
    borderRadius: 11,
    borderWidth: 1,
    borderColor: 'rgba(245,197,66,0.5)',
    backgroundColor: '#FFFBEB',
  },
  poolText: { color: '#92400E', fontSize: 11.5, fontWeight: '900' },
  poolNote: { color: '#A16207', fontSize: 9, fontWeight: '600' },
  mini: { minHeight: 42 },
  faces: { flexDirection: 'row', gap: 3 },
  closeFaces: { paddingLeft: 12 },
  face: { width: 24, height: 24, overflow: 'hidden', borderRadius: 12, borderWidth: 1.5, borderColor: BORDER },
  closeFace: { marginLeft: -12, backgroundColor: '#FFFFFF' },
  noFace: { borderStyle: 'dashed', borderColor: '#94A3B8' },
  readyFace: { borderColor: READY_GREEN },
  photo: { width: '100%', height: '100%' },
  miniText: { flex: 1, marginLeft: 4, color: NAVY, fontSize: 12, fontWeight: '700' },
});
