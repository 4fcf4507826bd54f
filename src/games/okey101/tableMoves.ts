import { useCallback, useMemo, useRef, useState } from 'react';
import { playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { buzz } from '../../core/store/prefs';
import type { ActionResult } from '../../core/store/storeTypes';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { useChosenTiles } from '../tilekit/chosenTiles';
import type { GameButtonProps } from '../tilekit/GameButtons';
import type { LayoutFrame, TableLayout } from '../tilekit/layout';
import { measureWindowBox } from '../tilekit/measureWindowBox';
import type { Tile } from '../tilekit/rules/tiles';
import { flyFromFinger, flyFromRack } from '../tilekit/seatFlights';
import { createViewRefs, frameContains, type TableFlightAndNoticeActions } from '../tilekit/tableFeedback';
import type { BoardCell } from './meldGrid';
import { hasTile } from './play/moves';
import { type GameRecord, get101Game } from './play/record';
import { canAttachToMeld } from './rules/melds';
import { type Okey101TurnFacts, okey101TurnFacts } from './tableFacts';

/** A thrown tile may be dropped up to this far from the discard slot. */
const DROP_MARGIN = 56;

const getState = () => useAppStore.getState();
const reasonOf = (result: ActionResult): string => (result.ok ? '' : (result.reason ?? ''));

/** The areas outside the rack where a dropped tile can land, measured before the drop. */
export interface DropBoxes {
  board: LayoutFrame | null;
  myDiscard: LayoutFrame | null;
  series: (LayoutFrame | null)[];
}

/** Handles the player's moves, except for draws. The store makes every move, and the table shows the result. */
export function useOkey101Moves(
  stage: TableFlightAndNoticeActions,
  { sizes, meld }: TableLayout,
  game: GameRecord | null,
) {
  const round = game?.round;
  const { selected, keep, clear, toggle, chosen } = useChosenTiles(stage);
  const [selectedIn, setSelectedIn] = useState(round);
  // Clear the selection for a new hand. Online, a new hand can begin without an action of this player.
  if (round !== selectedIn) {
    setSelectedIn(round);
    clear();
  }
  const rack = game?.players[0]?.rack;
  if (rack) keep((id) => hasTile(rack, id));
  const warnedTileId = useRef<string | null>(null);
  // Soon after the player has laid tiles, a tap that has nothing more to lay is usually the second one of a slow double
  // tap. So it gets no notice.
  const [layCount, setLayCount] = useState(0);
  const isEarlyTap = useEarlyTapCheck(String(layCount));
  const boxes = useRef<DropBoxes>({ board: null, myDiscard: null, series: [] });
  /** Refs of the boards with runs and groups. */
  const [series] = useState(() => createViewRefs(3));
  /** The grids that the series boards show. They tell which melds are nearest to a dropped tile. */
  const grids = useRef<readonly BoardCell[][][]>([]);

  const measureBoxes = useCallback(() => {
    const { middle, myDiscard } = stage.places;
    void Promise.all([measureWindowBox(middle), measureWindowBox(myDiscard), ...series.map(measureWindowBox)]).then(
      ([boardBox, discardBox, ...seriesBoxes]) => {
        boxes.current = { board: boardBox, myDiscard: discardBox, series: seriesBoxes };
      },
    );
  }, [stage, series]);

  const actions = useMemo(() => {
    function finishLaying() {
      clear();
      setLayCount((count) => count + 1);
    }

    const findOnRack = (tileId: string): Tile | null =>
      get101Game(getState())?.players[0]?.rack.find((tile) => tile?.id === tileId) ?? null;

    /**
     * Warns about a throw that the player might regret, but doesn't prevent it. If the throw is refused, a second try
     * with the same tile gives no warning. The last tile needs no warning, because throwing it wins the hand.
     */
    function warnAboutThrow(tile: Tile | null) {
      const game = get101Game(getState());
      if (!tile || !game || warnedTileId.current === tile.id) return;
      const { myTurn, tiles } = okey101TurnFacts(game);
      if (!myTurn || tiles === 1) return;
      warnedTileId.current = tile.id;
      if (tile.isOkey) stage.tell({ title: 'Uyarı', message: 'Okey taşı atıyorsun.' });
      else if (game.tableMelds.some((laid) => canAttachToMeld(laid.tiles, [tile], game.okeyTile))) {
        stage.tell({
          title: 'Uyarı',
          message: 'İşlek taş atıyorsun. Bu taş masadaki bir pere eklenebilir.',
        });
      }
    }

    /** Throws a tile. `fly` starts the tile's animation from where it was. */
    function throwTile(tileId: string, fallback: string, vibrate: number, fly: (tile: Tile, slot: number) => void) {
      const tile = findOnRack(tileId);
      const slot = get101Game(getState())?.players[0]?.rack.findIndex((held) => held?.id === tileId) ?? -1;
      warnAboutThrow(tile);
      const result = getState().discardTile(tileId);
      if (!result.ok) {
        stage.refuse('Atılamadı', reasonOf(result) || fallback, vibrate > 0 ? 28 : 0);
        return false;
      }
      if (tile) fly(tile, slot);
      playGameSfx(tile?.isOkey ? 'okey' : 'discard');
      if (vibrate > 0) buzz(vibrate);
      clear();
      return true;
    }

    const fromRack = (raised: boolean) => (tile: Tile, slot: number) => flyFromRack(stage, tile, slot, raised, sizes);
    const fromFinger = (x: number, y: number) => (tile: Tile) => flyFromFinger(stage, tile, x, y, sizes);

    function doubleTap(tileId: string) {
      const game = get101Game(getState());
      if (!game) return;
      const { myTurn, mayDiscard } = okey101TurnFacts(game);
      if (!myTurn) stage.tell({ title: 'Sıra sende değil', message: 'Taş atmak için sıranı bekle.' });
      else if (!mayDiscard) {
        stage.refuse('Önce çek', 'Taş atmadan önce yerden veya istiften çekmelisin.', 0);
      } else throwTile(tileId, 'Taş atılamadı.', 48, fromRack(chosen().includes(tileId)));
    }

    function tapMyDiscard() {
      const game = get101Game(getState());
      const [tileId, more] = chosen();
      if (!game || !tileId || more || !okey101TurnFacts(game).mayDiscard) return;
      throwTile(tileId, 'Önce taş çekmelisin.', 0, fromRack(true));
    }

    /** Returns the ids of the played melds on the series boards, nearest to the point first. */
    function meldsNear(x: number, y: number): string[] {
      const nearest = new Map<string, number>();
      grids.current.forEach((grid, index) => {
        const box = boxes.current.series[index];
        if (!box) return;
        grid.forEach((row, rowIndex) => {
          row.forEach(({ meldId, pending }, column) => {
            if (!meldId || pending) return;
            const distance = Math.hypot(
              x - (box.x + (column + 0.5) * meld.cellW),
              y - (box.y + (rowIndex + 0.5) * meld.cellH),
            );
            if (distance < (nearest.get(meldId) ?? Number.POSITIVE_INFINITY)) nearest.set(meldId, distance);
          });
        });
      });
      return [...nearest].sort(([, one], [, other]) => one - other).map(([id]) => id);
    }

    function layOff(tile: Tile, x: number, y: number): boolean {
      const game = get101Game(getState());
      const nearbyMelds = meldsNear(x, y);
      if (!game || nearbyMelds.length === 0) {
        stage.refuse('İşleme', 'Masada işlenecek per yok.');
        return false;
      }
      const acceptsTile = (id: string) =>
        game.tableMelds.some(
          (laid) => laid.id === id && laid.kind !== 'cift' && canAttachToMeld(laid.tiles, [tile], game.okeyTile),
        );
      const fittingMeld = nearbyMelds.find(acceptsTile);
      const result = getState().attachToMeld(fittingMeld ?? nearbyMelds[0], [tile.id]);
      if (result.ok) {
        finishLaying();
        playGameSfx('open');
        buzz(35);
        void stage.announce(0, 'İŞLENDİ', 'green');
        return true;
      }
      const reason = reasonOf(result);
      const fitsNowhere = !fittingMeld && reason.startsWith('Bu taş');
      stage.refuse(
        'İşlenemedi',
        fitsNowhere
          ? "Bu taş masadaki hiçbir pere uymuyor. Seri aynı renk ve ardışık olmalı (101'de 13'ten sonra 1 gelmez); per aynı sayı, farklı renk."
          : reason || 'Taş bu pere uymuyor.',
      );
      return false;
    }

    /** Handles a rack tile that was let go. Returns true if the table accepted it. */
    function dropTile(tileId: string, x: number, y: number): boolean {
      const { board, myDiscard } = boxes.current;
      measureBoxes();
      const tile = findOnRack(tileId);
      if (board && tile && frameContains(board, x, y)) return layOff(tile, x, y);
      // A drop on the rack isn't a throw, even if it is also in the drop area of the discard slot. In landscape, that
      // area can extend into the rack.
      if (stage.places.rack.current?.covers(x, y)) return false;
      const game = get101Game(getState());
      if (!game || !myDiscard || !frameContains(myDiscard, x, y, DROP_MARGIN) || !okey101TurnFacts(game).mayDiscard)
        return false;
      return throwTile(tileId, 'Taş atılamadı.', 48, fromFinger(x, y));
    }

    function pressMeld(meldId: string, pending: boolean) {
      const tileIds = chosen();
      if (pending) {
        stage.tell({ title: 'Bekleyen per', message: 'Masaya işlemek için İŞLE butonuna bas.' });
      } else if (tileIds.length === 0) {
        if (isEarlyTap()) return;
        stage.tell({
          title: 'İşleme',
          message: 'Takozdan taş seç, sonra masadaki pere dokun. Taş perin soluna veya sağına eklenir.',
        });
      } else {
        const result = getState().attachToMeld(meldId, tileIds);
        if (!result.ok) return stage.refuse('İşlenemedi', reasonOf(result) || 'Bu taş o pere eklenemez.');
        finishLaying();
        buzz(45);
        void stage.announce(0, 'İŞLENDİ', 'green');
      }
    }

    function tryOpen(kind: 'seri' | 'cift') {
      const isSeries = kind === 'seri';
      const tileIds = chosen();
      const { openSelected, openLaidSeries, openLaidPairs, processPending } = getState();
      const openLaid = isSeries ? openLaidSeries : openLaidPairs;
      const result = tileIds.length >= (isSeries ? 3 : 2) ? openSelected(kind, tileIds) : openLaid();
      if (!result.ok) {
        if (tileIds.length === 0 && isEarlyTap()) return;
        const fallback = isSeries
          ? 'Takozda yan yana 101 puanlık geçerli per/seri olmalı. Taş seçmene gerek yok.'
          : 'Takozda 5 çift (10 taş) bulunamadı.';
        return stage.refuse(isSeries ? 'Seri açılamadı' : 'Çift açılamadı', reasonOf(result) || fallback, 30);
      }
      finishLaying();
      playGameSfx('open');
      buzz(60);
      const played = processPending();
      if (played.ok) return void stage.announce(0, isSeries ? 'SERİ AÇILDI' : 'ÇİFT AÇILDI', 'gold');
      const hint = isSeries
        ? 'Taşlar açılış alanına kondu. Onaylamak için İŞLE butonuna bas.'
        : 'Onaylamak için İŞLE butonuna bas.';
      stage.tell({ title: 'Açılış hazır', message: reasonOf(played) || hint });
    }

    function commit() {
      const isOpening = (get101Game(getState())?.pendingMelds.length ?? 0) > 0;
      const result = getState().processPending(chosen());
      if (!result.ok) return stage.refuse('İşlenemedi', reasonOf(result) || 'Açılış işlenemedi.');
      finishLaying();
      playGameSfx('open');
      buzz(55);
      void stage.announce(0, isOpening ? 'PER AÇILDI' : 'İŞLENDİ', isOpening ? 'gold' : 'green');
    }

    function giveBack() {
      const result = getState().returnDiscardDraw();
      if (result.ok) buzz(40);
      else stage.refuse('İade edilemedi', reasonOf(result) || 'Taş iade edilemedi.');
    }

    return { doubleTap, tapMyDiscard, dropTile, pressMeld, tryOpen, commit, giveBack };
  }, [stage, sizes, meld, measureBoxes, chosen, clear, isEarlyTap]);

  return { ...actions, selected, toggle, measureBoxes, series, grids };
}

export type Okey101Moves = ReturnType<typeof useOkey101Moves>;

type ActionButton = Pick<GameButtonProps, 'label' | 'tone' | 'icon' | 'glyph' | 'glow' | 'dim' | 'onPress'>;

/** Returns the buttons for the player's moves. Those for opening are dimmed when it isn't the player's turn. */
export function getOkey101MoveButtons(facts: Okey101TurnFacts, moves: Okey101Moves): ActionButton[] {
  const { pending, myTurn, canOpen, owes, me } = facts;
  const buttons: ActionButton[] = pending
    ? [
        {
          label: 'GERİ AL',
          icon: 'undo',
          tone: 'navy',
          onPress: () => useAppStore.getState().recallPending(),
        },
      ]
    : [
        {
          label: 'SERİ AÇ',
          glyph: 'series',
          tone: 'coral',
          glow: myTurn && canOpen,
          dim: !myTurn,
          onPress: () => moves.tryOpen('seri'),
        },
        { label: 'ÇİFT AÇ', glyph: 'pairs', tone: 'gold', dim: !myTurn, onPress: () => moves.tryOpen('cift') },
      ];
  if (pending || (me?.opened && moves.selected.length > 0)) {
    buttons.push({
      label: 'İŞLE',
      icon: 'check',
      tone: pending ? 'gold' : 'navy',
      glow: pending,
      onPress: moves.commit,
    });
  }
  if (owes) buttons.push({ label: 'İADE', icon: 'returnTile', tone: 'navy', onPress: moves.giveBack });
  return buttons;
}
