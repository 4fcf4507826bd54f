import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useEffect, useMemo, useRef, useState } from 'react';
import { AppAlert } from '../../core/alert';
import { useCallConfig } from '../../core/callConfig';
import type { RootStackParamList } from '../../core/routes';
import { setGameSfxMuted } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { type CurrentGame, isMatchRunning } from '../../core/store/currentGame';
import { useScreenSize } from '../../platform/screenSize';
import { useGameExit } from '../../table/match/gameExit';
import { useAppSafeArea } from '../../ui/insets';
import { isCallMinimized, useCallStore } from '../../voice/callStore';
import { holdTableVoice } from '../../voice/tableVoiceHolds';
import { useChatAndGifts } from './chatAndGifts';
import type { TableInsets, TableLayoutOptions } from './layout';
import { type DraggedTileLayerHandle, useDragPosition } from './RackGhost';
import { useTableFlightsAndNotices } from './tableFeedback';

interface TableOptions {
  /** Where banners for the player appear. */
  bannerPosition: 'middle' | 'rack';
  /** Whether the back button also gives up the seat when it closes the results of a match. */
  backLeaves?: boolean;
  /** Whether the match runs on this phone. Such a match would go on even after the service has closed the table. */
  runsOnPhone(): boolean;
  /** Whether the player has drawn a tile from the stock that the service hasn't sent yet. Must be a stable function. */
  isDrawing(): boolean;
}

/** Id of the muted table, which stays muted when its screen is closed and opened again. */
let mutedTableId: string | null = null;

/**
 * Provides everything around the game at a tile table, such as the exits, the chat, the gifts and the sound. The screen
 * calls this hook, not the table, because the table unmounts after each hand.
 */
export function useTileTable(
  game: CurrentGame | null,
  { bannerPosition, backLeaves, runsOnPhone, isDrawing }: TableOptions,
) {
  const navigation = useNavigation<NativeStackNavigationProp<RootStackParamList>>();
  const { stage, ...stageState } = useTableFlightsAndNotices(bannerPosition, isDrawing);
  const exit = useGameExit(stage.askToLeave, backLeaves);
  const gifts = useChatAndGifts(game, stage, navigation as never, () => {
    if (!runsOnPhone() || !isMatchRunning(useAppStore.getState().game)) return;
    // The service no longer has the table, for example because the player left it on another phone. The rest of the
    // match would pay nothing.
    exit.close();
    AppAlert.alert('Masa kapandı', 'Bu masadan ayrıldın.');
  });
  // The table's voice button keeps the voice chat connected. This does the same while the results replace the table.
  const tableId = game?.tableId ?? '';
  const hasVoice = useCallConfig((config) => config.table.ready);
  useEffect(() => (hasVoice ? holdTableVoice(tableId) : undefined), [hasVoice, tableId]);
  const rackDrag = useDragPosition();
  const rackGhost = useRef<DraggedTileLayerHandle>(null);
  const [soundOff, setSoundOff] = useState(game !== null && game.tableId === mutedTableId);
  useEffect(() => setGameSfxMuted(soundOff), [soundOff]);
  const toggleSound = () => {
    mutedTableId = soundOff ? null : (game?.tableId ?? null);
    setSoundOff(!soundOff);
  };
  return { navigation, stage, ...stageState, exit, gifts, rackDrag, rackGhost, soundOff, toggleSound };
}

export type TileTableState = ReturnType<typeof useTileTable>;

/**
 * Returns the table's layout. It is computed again only when the window, its insets, the voice or the call bar change.
 * `compute` must be a stable function.
 */
export function useTableLayout<Layout>(
  compute: (width: number, height: number, insets: TableInsets, extras: TableLayoutOptions) => Layout,
): Layout {
  const { width, height } = useScreenSize();
  const { top, bottom, left, right } = useAppSafeArea();
  const voice = useCallConfig((config) => config.table.ready);
  const callBar = useCallStore(isCallMinimized);
  return useMemo(
    () => compute(width, height, { top: width > height ? 0 : top, bottom, left, right }, { voice, callBar }),
    [compute, width, height, top, bottom, left, right, voice, callBar],
  );
}
