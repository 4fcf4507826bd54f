import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useEffect, useMemo, useRef, useState } from 'react';
import { AppAlert } from '../../core/alert';
import { useCallConfig } from '../../core/callConfig';
import type { RootStackParamList } from '../../core/routes';
import { setGameSfxMuted } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { isMatchRunning, type TableGame } from '../../core/store/tableGame';
import { useScreenSize } from '../../platform/screenSize';
import { useGameExit } from '../../table/match/gameExit';
import { useAppSafeArea } from '../../ui/insets';
import { isSmallCall, useCallStore } from '../../voice/callStore';
import { holdTableVoice } from '../../voice/tableVoiceHolds';
import type { TableExtras, TableInsets } from './layout';
import { type GhostHandle, useRackDrag } from './RackGhost';
import { useTableGifts } from './tableGifts';
import { useTableStage } from './tableStage';

interface TableWays {
  /** Where words to the player stand. */
  ownWords: 'middle' | 'rack';
  /** The back button on the results of a match leaves its table. */
  backLeaves?: boolean;
  /** Tells whether this phone plays the match by itself, so that the service can't end it here. */
  playsHere(): boolean;
  /** Tells whether a tile from the stock is on its way: only the service knows which one it is. Always the same function. */
  isDrawing(): boolean;
}

/** The table whose sounds are switched off. It stays silent when its screen is closed and opened again. */
let silenced: string | null = null;

/**
 * What a tile table has around its game: the stage, the ways out, talk and gifts, the finger on the rack. It belongs to the
 * screen and outlives the table, which goes after each hand.
 */
export function useTileTable(game: TableGame | null, { ownWords, backLeaves, playsHere, isDrawing }: TableWays) {
  const navigation = useNavigation<NativeStackNavigationProp<RootStackParamList>>();
  const { stage, ...shown } = useTableStage(ownWords, isDrawing);
  const exit = useGameExit(stage.askToLeave, backLeaves);
  const gifts = useTableGifts(game, stage, navigation as never, () => {
    if (!playsHere() || !isMatchRunning(useAppStore.getState().game)) return;
    // The player has given it up in another window, and nothing would pay for the rest.
    exit.close();
    AppAlert.alert('Masa kapandı', 'Bu masadan ayrıldın.');
  });
  // The results cover the table with the button that holds its voice, and people go on talking.
  const tableId = game?.tableId ?? '';
  const hasVoice = useCallConfig((config) => config.table.ready);
  useEffect(() => (hasVoice ? holdTableVoice(tableId) : undefined), [hasVoice, tableId]);
  const rackDrag = useRackDrag();
  const rackGhost = useRef<GhostHandle>(null);
  const [soundOff, setSoundOff] = useState(game !== null && game.tableId === silenced);
  useEffect(() => setGameSfxMuted(soundOff), [soundOff]);
  const toggleSound = () => {
    silenced = soundOff ? null : (game?.tableId ?? null);
    setSoundOff(!soundOff);
  };
  return { navigation, stage, ...shown, exit, gifts, rackDrag, rackGhost, soundOff, toggleSound };
}

export type TileTableState = ReturnType<typeof useTileTable>;

/** Lays the table anew only when the window, its edges or the voice change. `compute` is always the same function. */
export function useTileLayout<Layout>(
  compute: (width: number, height: number, insets: TableInsets, extras: TableExtras) => Layout,
): Layout {
  const { width, height } = useScreenSize();
  const { top, bottom, left, right } = useAppSafeArea();
  const voice = useCallConfig((config) => config.table.ready);
  const callBar = useCallStore(isSmallCall);
  return useMemo(
    () => compute(width, height, { top: width > height ? 0 : top, bottom, left, right }, { voice, callBar }),
    [compute, width, height, top, bottom, left, right, voice, callBar],
  );
}
