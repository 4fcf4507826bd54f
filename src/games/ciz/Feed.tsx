/*
 * Shows what the players have guessed and written, with the newest line at the bottom. `CizFeed`
 * drops the lines that `isChatLineShown` rejects for the current players and blocked ids, reverses
 * the rest and passes them to an inverted list, or shows `emptyText` if none is left. Each line
 * finds its player through its seat, which is an index into `players`. Rows compare ids rather
 * than objects, so a new view with the same lines doesn't redraw them all.
 */
import { memo, useMemo } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useAppStore } from '../../core/store';
import { TableText } from '../../table/match/tableText';
import { Avatar } from '../../ui/Avatar';
import { LineText } from '../social/LineText';
import { CizIcon } from './CizIcon';
import { CIZ_TABLE_COLORS, cizTableStyles } from './look';
import { shortName, usePlayerNameAndPicture } from './names';
import type { CizChatEntry } from './rules/match';
import { type CizViewPlayer, chatLabel, isChatLineShown } from './rules/view';

interface CizFeedProps {
  chat: readonly CizChatEntry[];
  players: readonly CizViewPlayer[];
  /**
   * Seat of the viewer. A line with the same seat is shown under "Sen" instead of the player's
   * name.
   */
  me: number;
  /** Names of the next drawers */
  upcoming: readonly string[];
  /**
   * Also appears when there are lines but the filter hides each of them.
   */
  emptyText: string;
}

/** The players' guesses and messages, newest at the bottom */
export const CizFeed = memo(function CizFeed({ chat, players, me, upcoming, emptyText }: CizFeedProps) {
  const blocked = useAppStore((state) => state.blockedUserIds);
  const newestFirst = useMemo(
    () => chat.filter((line) => isChatLineShown(line, players, blocked)).reverse(),
    [chat, players, blocked],
  );
  return (
    <View style={[cizTableStyles.card, styles.feed]}>
      <View style={[cizTableStyles.row, styles.head]}>
        <View style={styles.live} />
        <TableText size={12} style={[cizTableStyles.heavy, styles.navy]}>
          Tahminler
        </TableText>
        <LineText size={10.5} style={styles.note}>
          {upcoming.length > 0 ? `Sırada: ${upcoming.join(', ')}` : 'yalnız yazılan tahmin sayılır'}
        </LineText>
      </View>
      {newestFirst.length === 0 ? (
        <View style={[cizTableStyles.centred, styles.list]}>
          <TableText size={12} style={styles.grey}>
            {emptyText}
          </TableText>
        </View>
      ) : (
        <FlatList
          inverted
          data={newestFirst}
          keyExtractor={({ id }) => String(id)}
          initialNumToRender={8}
          showsVerticalScrollIndicator={false}
          style={styles.list}
          renderItem={({ item }) => <FeedRow {...item} player={players[item.seat]} me={item.seat === me} />}
        />
      )}
    </View>
  );
});

/**
 * Has an entry for each kind of line, plus `near`, which is a flag on a line and not a kind.
 */
const TONES = {
  correct: { ground: '#DCFCE7', name: CIZ_TABLE_COLORS.green },
  near: { ground: '#FEF3C7', name: CIZ_TABLE_COLORS.navy },
  chat: { ground: CIZ_TABLE_COLORS.pale, name: CIZ_TABLE_COLORS.deep },
  guess: { ground: CIZ_TABLE_COLORS.ground, name: CIZ_TABLE_COLORS.navy },
};

/**
 * `player` is optional because a line's seat may have no entry in `players`.
 */
type FeedRowProps = CizChatEntry & { player?: CizViewPlayer; me: boolean };

/**
 * Compares ids instead of objects, because each view contains new objects for the same lines and players. The text of a
 * line never changes.
 */
const isSameLine = (before: FeedRowProps, now: FeedRowProps) =>
  before.id === now.id && before.me === now.me && before.player?.id === now.player?.id;

/**
 * Props that `isSameLine` leaves out don't redraw a row on their own. If a row is to show another
 * value that can change while the ids stay the same, add that value to the comparison as well.
 */
const FeedRow = memo(function FeedRow({ player, me, ...line }: FeedRowProps) {
  // Without points, the default 0 keeps the "+" text out of the row.
  const { kind, near, points = 0 } = line;
  const face = usePlayerNameAndPicture(player);
  const name = me ? 'Sen' : face.name;
  // `near` takes precedence over the kind, so a close guess gets the yellow ground instead of the
  // one for guesses.
  const tone = TONES[near ? 'near' : kind];
  const text = chatLabel(line, me);
  // The row is read out as one element, so the label has to include what the colours and the "+"
  // text show. For a player Ali and the text "kedi", a close guess gives "Ali: kedi, çok yakın". A
  // correct line has no colon and ends with the points, such as "80 puan".
  const label = kind === 'correct' ? `${name} ${text} ${points} puan` : `${name}: ${text}${near ? ', çok yakın' : ''}`;
  return (
    <View
      accessible
      accessibilityLabel={label}
      style={[cizTableStyles.row, styles.line, { backgroundColor: tone.ground }]}
    >
      <Avatar uri={face.uri} gender={face.gender} size={20} />
      <LineText size={11.5} style={[cizTableStyles.heavy, styles.name, { color: tone.name }]}>
        {shortName(name)}
      </LineText>
      {kind === 'correct' ? null : (
        <CizIcon
          name={kind === 'chat' ? 'pencil' : 'keyboard'}
          size={13}
          color={kind === 'chat' ? CIZ_TABLE_COLORS.teal : CIZ_TABLE_COLORS.faint}
        />
      )}
      <LineText size={12} style={[styles.text, kind === 'correct' && styles.found]}>
        {text}
      </LineText>
      {points > 0 ? (
        <TableText size={11} style={[cizTableStyles.heavy, cizTableStyles.digits, styles.gold]}>
          +{points}
        </TableText>
      ) : null}
      {near ? (
        <TableText size={10.5} style={[cizTableStyles.heavy, styles.near]}>
          Çok yakın!
        </TableText>
      ) : null}
    </View>
  );
}, isSameLine);

const styles = StyleSheet.create({
  feed: { flex: 1, gap: 4, paddingHorizontal: 8, paddingTop: 6, paddingBottom: 4 },
  head: { gap: 6 },
  live: { width: 7, height: 7, borderRadius: 3.5, backgroundColor: '#22C55E', boxShadow: '0 0 6px #22C55E' },
  navy: { color: CIZ_TABLE_COLORS.navy },
  grey: { color: CIZ_TABLE_COLORS.grey },
  note: { flex: 1, textAlign: 'right', color: CIZ_TABLE_COLORS.grey, fontWeight: '600' },
  list: { flex: 1 },
  line: { height: 26, gap: 6, marginBottom: 4, paddingHorizontal: 4, borderRadius: 9, pointerEvents: 'none' },
  name: { maxWidth: 96 },
  text: { flex: 1, color: CIZ_TABLE_COLORS.navy, fontWeight: '600' },
  found: { color: CIZ_TABLE_COLORS.green, fontWeight: '800' },
  gold: { color: CIZ_TABLE_COLORS.gold },
  near: { color: CIZ_TABLE_COLORS.amber },
});
