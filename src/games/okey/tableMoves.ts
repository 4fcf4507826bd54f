import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { playGameSfx } from '../../core/sounds';
import { buzz } from '../../core/store/prefs';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { useChosenTiles } from '../tilekit/chosenTiles';
import type { LayoutFrame } from '../tilekit/layout';
import { measureWindowBox } from '../tilekit/measureWindowBox';
import { type PileDrawRules, type PileName, usePileDrawHandlers } from '../tilekit/pileDraws';
import type { Tile } from '../tilekit/rules/tiles';
import { flyFromFinger, flyFromRack } from '../tilekit/seatFlights';
import { frameContains, type TableFlightAndNoticeActions } from '../tilekit/tableFeedback';
import type { OkeyLayout } from './layout';
import { okeyDiscard, okeyDraw, okeyFinish, okeyShow } from './play/okeyGame';
import { useOkeyStore } from './play/okeyStore';
import { checkFinish, OKEY_HAND_MAX } from './rules/finish';
import { okeyTurnFacts } from './tableFacts';

/** A tile dropped up to this far outside the finish zone counts as dropped on it, except over the rack. */
const FINISH_MARGIN = 28;
/**
 * A tile dropped up to this far outside the player's own pile counts as dropped on it, except over the rack or within
 * `FINISH_MARGIN` of the finish zone.
 */
const DISCARD_MARGIN = 48;
/** Milliseconds for which the tiles that prevent a finish are highlighted. */
const LEFTOVER_MS = 3500;

const getState = () => useOkeyStore.getState();
const getFacts = () => {
  const { view } = getState();
  return view && okeyTurnFacts(view);
};

const PILE_RULES: Omit<PileDrawRules, 'sizeOf'> = {
  rack: () => getState().rack,
  subscribe: (listener) => useOkeyStore.subscribe(listener),
  takeable: () => getFacts()?.takeable ?? null,
  refusal(pile) {
    const { view } = getState();
    if (view?.phase !== 'playing') return undefined;
    const { myTurn, takeable } = okeyTurnFacts(view);
    if (!myTurn) return 'SIRA SENDE DEĞİL';
    // In the first turn of a hand, the player has an extra tile without having drawn one.
    if (view.drawn) return view.turnSeq > 0 ? 'ZATEN ÇEKTİN' : 'TAŞ AT';
    if (view.myHand.length >= OKEY_HAND_MAX) return 'EL DOLU';
    if (pile === 'stock') return view.stockCount > 0 ? null : 'İSTİF BİTTİ';
    return takeable ? null : 'YERDE TAŞ YOK';
  },
  draw(pile, _dropped, slot) {
    const { ok, reason } = okeyDraw(pile, slot);
    if (ok) return null;
    return pile === 'stock'
      ? { title: 'Çekemezsin', message: reason || 'Sıra sende değil ya da bu tur zaten çektin.' }
      : { title: 'Alınamadı', message: reason || 'Solundaki oyuncunun attığı taş yok ya da zaten çektin.' };
  },
};

/** Handles draws from the stock and from the left neighbour's pile. */
export function useOkeyDrawHandlers(
  stage: TableFlightAndNoticeActions,
  { drawW: w, drawH: h }: OkeyLayout['sizes'],
  canDraw: boolean,
) {
  // Until the player's turn begins, a tap on the left neighbour's pile shows all its tiles. A tap just after that was
  // probably meant to show them too, so it takes none.
  const isEarlyTap = useEarlyTapCheck(String(canDraw));
  const refusal = (pile: PileName) => (pile === 'discard' && isEarlyTap() ? undefined : PILE_RULES.refusal(pile));
  return usePileDrawHandlers(stage, { ...PILE_RULES, refusal, sizeOf: () => ({ w, h }) });
}

/** Handles discards, finishes and showing the indicator. */
export function useOkeyMoves(stage: TableFlightAndNoticeActions, sizes: OkeyLayout['sizes']) {
  const { selected, keep, clear, toggle, chosen } = useChosenTiles(stage, 1);
  const isOnRack = useOkeyStore(({ rack }) => rack.some((tile) => tile?.id === selected[0]));
  keep(() => isOnRack);
  const [leftover, setLeftover] = useState<string[]>([]);
  const boxes = useRef<{ finish: LayoutFrame | null; myDiscard: LayoutFrame | null }>({
    finish: null,
    myDiscard: null,
  });

  const measureBoxes = useCallback(() => {
    void Promise.all([measureWindowBox(stage.places.middle), measureWindowBox(stage.places.myDiscard)]).then(
      ([finish, myDiscard]) => {
        boxes.current = { finish, myDiscard };
      },
    );
  }, [stage]);

  useEffect(() => {
    if (leftover.length === 0) return;
    const timer = setTimeout(setLeftover, LEFTOVER_MS, []);
    return () => clearTimeout(timer);
  }, [leftover]);

  const actions = useMemo(() => {
    function discard(tileId: string, fly: (tile: Tile, slot: number) => void): boolean {
      const { rack } = getState();
      const slot = rack.findIndex((held) => held?.id === tileId);
      const tile = rack[slot];
      if (tile?.isOkey) stage.tell({ title: 'Uyarı', message: 'Okey taşını attın.' });
      const { ok, reason } = okeyDiscard(tileId);
      if (!ok) {
        stage.refuse('Atılamadı', reason || 'Önce taş çekmelisin.');
        return false;
      }
      playGameSfx(tile?.isOkey ? 'okey' : 'discard');
      buzz(48);
      clear();
      if (tile) fly(tile, slot);
      return true;
    }

    const fromRack = (raised: boolean) => (tile: Tile, slot: number) => flyFromRack(stage, tile, slot, raised, sizes);

    function finish(tileId: string): boolean {
      const { view } = getState();
      if (!view) return false;
      const { myTurn, canThrow } = okeyTurnFacts(view);
      if (!myTurn || !canThrow) {
        stage.deny(myTurn ? 'ÖNCE TAŞ ÇEK' : 'SIRA SENDE DEĞİL');
        return false;
      }
      if (okeyFinish(tileId).ok) {
        clear();
        playGameSfx('okey');
        buzz(90);
        return true;
      }
      const check = checkFinish(view.myHand, tileId, view.okey);
      setLeftover(check.ok ? [] : check.rest.map(({ id }) => id));
      stage.deny('BU EL BİTMİYOR', 28);
      return false;
    }

    function doubleTap(tileId: string) {
      const facts = getFacts();
      if (!facts) return;
      if (!facts.myTurn) stage.tell({ title: 'Sıra sende değil', message: 'Taş atmak için sıranı bekle.' });
      else if (facts.canThrow) discard(tileId, fromRack(chosen().includes(tileId)));
      else stage.refuse('Önce çek', 'Taş atmadan önce istiften ya da solundakinden çekmelisin.', 0);
    }

    function tapMyDiscard() {
      if (!getFacts()?.canThrow) return;
      const [tileId] = chosen();
      if (tileId) discard(tileId, fromRack(true));
      else {
        const message = 'Atmak istediğin taşı seç, sonra buraya dokun ya da taşı buraya sürükle.';
        stage.tell({ title: 'Taş at', message });
      }
    }

    function tapFinish() {
      const facts = getFacts();
      if (!facts) return;
      const [tileId] = chosen();
      if (tileId) finish(tileId);
      else if (facts.canThrow) void stage.announce(0, '15. TAŞI BURAYA SÜRÜKLE', 'gold');
      else stage.deny(facts.myTurn ? 'ÖNCE TAŞ ÇEK' : 'SIRA SENDE DEĞİL', 0);
    }

    /** Handles a tile dropped from the rack. Returns whether the table accepted it. */
    function dropTile(tileId: string, x: number, y: number): boolean {
      const { finish: zone, myDiscard } = boxes.current;
      measureBoxes();
      // In landscape, the margins of both places overlap the rack, where dragging only sorts the tiles.
      if (stage.places.rack.current?.covers(x, y)) return false;
      if (zone && frameContains(zone, x, y, FINISH_MARGIN)) return finish(tileId);
      if (!myDiscard || !frameContains(myDiscard, x, y, DISCARD_MARGIN) || !getFacts()?.canThrow) return false;
      return discard(tileId, (tile) => flyFromFinger(stage, tile, x, y, sizes));
    }

    function show() {
      const { ok, reason } = okeyShow();
      if (!ok) stage.tell({ title: 'Gösterilemedi', message: reason || 'Gösterge gösterilemedi.' });
    }

    return { doubleTap, tapMyDiscard, tapFinish, dropTile, show };
  }, [stage, sizes, measureBoxes, chosen, clear]);

  return { ...actions, selected, clear, toggle, leftover, measureBoxes };
}

export type OkeyMoves = ReturnType<typeof useOkeyMoves>;
