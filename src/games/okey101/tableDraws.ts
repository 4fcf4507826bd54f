/*
 * Supplies the shared pile-drawing hook with what is particular to this game: whether a pile can
 * be drawn from now, which store action draws, and how large each pile is. Each rule reads the
 * store when it is called, so the rules can live in one constant outside the hook and still see
 * the current match. The refusal check only picks a label, while the store action gives its own
 * result, which `draw` turns into a notice.
 */
import { useAppStore } from '../../core/store';
import type { TableSizes } from '../tilekit/layout';
import { type PileDrawRules, type PileName, usePileDrawHandlers } from '../tilekit/pileDraws';
import type { TableFlightAndNoticeActions } from '../tilekit/tableFeedback';
import { get101Game } from './play/record';
import { HAND_MAX } from './rules/tiles';
import { okey101TurnFacts } from './tableFacts';

const getState = () => useAppStore.getState();

const RULES: Omit<PileDrawRules, 'sizeOf'> = {
  rack: () => get101Game(getState())?.players[0]?.rack ?? [],
  subscribe: (listener) => useAppStore.subscribe(listener),
  takeable() {
    const game = get101Game(getState());
    return game && okey101TurnFacts(game).takeable;
  },
  // Returns null if the draw is allowed, a short label if it isn't, and undefined if no hand is
  // being played.
  refusal(pile) {
    const game = get101Game(getState());
    if (game?.phase !== 'playing') return undefined;
    const { myTurn, tiles, takeable } = okey101TurnFacts(game);
    if (!myTurn) return 'SIRA SENDE DEĞİL';
    // In the first turn of a hand, the player has an extra tile without having drawn one.
    if (game.drawnThisTurn) return game.turnSeq > 0 ? 'ZATEN ÇEKTİN' : 'TAŞ AT';
    if (tiles >= HAND_MAX) return 'EL DOLU';
    if (pile === 'stock') return game.stockCount > 0 ? null : 'İSTİF BİTTİ';
    return takeable ? null : 'YERDE TAŞ YOK';
  },
  draw(pile, dropped, slot) {
    if (pile === 'stock') {
      if (getState().drawFromStock(slot)) return null;
      return dropped
        ? { title: 'Çekilemedi', message: 'İstif boş veya bu tur zaten çektin.' }
        : { title: 'Çekemezsin', message: 'Sıra sende değil veya bu tur zaten çektin.' };
    }
    // Unlike the stock action, this one can give a reason, which takes precedence over the general
    // message.
    const { ok, reason } = getState().drawFromDiscard(slot);
    if (ok) return null;
    const title = dropped ? 'Çekilemedi' : 'Alınamadı';
    return { title, message: reason || 'Atılan taş yok veya bu tur zaten çektin.' };
  },
};

/** Handles draws from the stock and from the left neighbour's discard. */
export function useOkey101DrawHandlers(
  stage: TableFlightAndNoticeActions,
  { pileW, pileH, discardW, discardH }: TableSizes,
) {
  const sizeOf = (pile: PileName) => (pile === 'stock' ? { w: pileW, h: pileH } : { w: discardW, h: discardH });
  return usePileDrawHandlers(stage, { ...RULES, sizeOf });
}
