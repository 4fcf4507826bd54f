/*
 * Draws the game icons in several sizes and the table card images from made-up tables, grouped in
 * rows that wrap. The lists come from `GAME_KEYS`, so a game added to the catalog shows up here as
 * well. The one piece of state is the game whose form is open in the modal.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GAME_KEYS, GAMES, type GameKey } from '../../core/catalog';
import type { Table, User } from '../../core/store/records';
import { GameGlyph, GameTile } from '../../table/gameGlyphs';
import { CreateTableScreen } from '../../table/joining/CreateTableScreen';
import { NewTableVisual } from '../../table/joining/tableCardArt';
import { AppModal } from '../../ui/AppModal';
import { Pressable } from '../../ui/Pressable';
import { colors, spacing } from '../../ui/theme';

/**
 * Seven players are enough for the fullest sample table. Even indexes are 'F' and odd ones 'M', so
 * a table with two or more players shows both. The cast hides that the other fields of `User` are
 * absent.
 */
const people = Array.from({ length: 7 }, (_, index) => ({ id: `u${index}`, gender: index % 2 ? 'M' : 'F' }) as User);
/**
 * Only the game and the number of seated players vary. With 3 seated the table is also private, so
 * a game without voice at index 2 gets 1 + (2 % 3) = 3 players and a private table.
 */
const table = (gameType: string, seated: number): Table => ({
  id: `t-${gameType}`,
  gameType: gameType as Table['gameType'],
  name: 'Masa',
  city: 'İzmir',
  rankTier: 'BRONZ',
  mode: 'TEK',
  stake: 1000,
  players: people.slice(0, seated),
  maxPlayers: 0,
  status: 'waiting',
  isPrivate: seated === 3,
});

/** The icons of the games, and the small images on the table cards. The first icons open the form for a new table. */
export function DevTableArtGallery() {
  // The chosen game also serves as the open flag: null hides the modal and unmounts the form, so
  // each opening starts a new form.
  const [opened, open] = useState<GameKey | null>(null);
  // The form gets this function for `goBack`, `replace` and `navigate` alike. Whichever of them it
  // calls, the modal closes and the gallery stays where it is.
  const close = () => open(null);
  return (
    <>
      <View style={styles.row}>
        {GAME_KEYS.map((game) => (
          <Pressable key={game} accessibilityLabel={`Yeni masa: ${GAMES[game].name}`} onPress={() => open(game)}>
            <GameTile game={game} size={40} radius={13} glyph={28} />
          </Pressable>
        ))}
      </View>
      <AppModal visible={opened !== null} transparent={false} onBack={close}>
        {opened ? (
          <CreateTableScreen
            navigation={{ isFocused: () => true, goBack: close, replace: close, navigate: close }}
            route={{ params: { game: opened } }}
          />
        ) : null}
      </AppModal>
      <View style={styles.row}>
        {(['all', ...GAME_KEYS] as const).map((game) => (
          <GameTile key={game} game={game} size={28} radius={14} glyph={game === 'all' ? 16 : 20} compact />
        ))}
      </View>
      <View style={[styles.row, styles.dark]}>
        {GAME_KEYS.map((game) => (
          <GameGlyph key={game} game={game} size={64} />
        ))}
      </View>
      <View style={styles.row}>
        {GAME_KEYS.slice(2).map((game, index) => (
          <NewTableVisual key={game} table={table(game, GAMES[game].voice ? 7 : 1 + (index % 3))} width={165} />
        ))}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  row: { width: '100%', flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  dark: { padding: spacing.md, backgroundColor: colors.primaryDark },
});
