import { createRef, type RefObject, useEffect, useMemo, useRef, useState } from 'react';
import type { View } from 'react-native';
import { buzz } from '../../core/store/prefs';
import { readOut } from '../../platform/readOut';
import type { FxPoint } from '../../table/gifts/GiftFlight';
import type { FxTone, TableFxHandle } from '../../table/gifts/TableEffects';
import type { AskToLeave } from '../../table/match/gameExit';
import { towards } from '../../ui/easing';
import type { LayoutFrame } from './layout';
import type { ModalNotice } from './MessageModal';
import { measureWindowBox } from './measureWindowBox';
import type { RackHandle } from './Rack';
import type { Tile } from './rules/tiles';
import type { TileFlight, TileFlightHandle } from './TileFlights';
import { spokenBannerText } from './tileName';

type ViewRef = RefObject<View | null>;

/** Preferred distance of the player's own banners from the lower edge of the middle, where the chat lines may be. */
const CHAT_LINES_HEIGHT = 78;

export const createViewRefs = (count: number): ViewRef[] => Array.from({ length: count }, () => createRef<View>());

const createPlaces = () => ({
  seats: createViewRefs(4),
  discards: createViewRefs(4),
  stock: createRef<View>(),
  /** The meld board in 101, the finish zone in Okey. The positions of banners and bursts depend on it. */
  middle: createRef<View>(),
  rackBox: createRef<View>(),
  myDiscard: createRef<View>(),
  giftButton: createRef<View>(),
  rack: createRef<RackHandle>(),
  flights: createRef<TileFlightHandle>(),
  fx: createRef<TableFxHandle>(),
});

const centerOf = ({ x, y, w, h }: LayoutFrame): FxPoint => ({ x: x + w / 2, y: y + h / 2 });

/** Returns the top left corner of a box of the given size, centred in another one. */
export const centerIn = (box: LayoutFrame, w: number, h: number): FxPoint => ({
  x: box.x + (box.w - w) / 2,
  y: box.y + (box.h - h) / 2,
});

export const frameContains = (box: LayoutFrame, x: number, y: number, margin = 0): boolean =>
  box.w > 0 && x >= box.x - margin && x <= box.x + box.w + margin && y >= box.y - margin && y <= box.y + box.h + margin;

export const tileLandingEffectOf = (tile?: Tile | null): TileFlight['impact'] => (tile?.isOkey ? 'gold' : 'dust');

/**
 * Provides the views that tiles and gifts fly between, the tiles hidden during their flight, and the notice above
 * everything. Banners for the player appear at `bannerPosition`: low in the middle of the table, or over the rack for a
 * game whose middle is too small.
 */
export function useTableFlightsAndNotices(bannerPosition: 'middle' | 'rack', isDrawing: () => boolean) {
  const [places] = useState(createPlaces);
  const [flyingTile, setFlyingTile] = useState<string | null>(null);
  const [hiddenDiscard, setHiddenDiscard] = useState<number | null>(null);
  const [notice, tell] = useState<ModalNotice | null>(null);
  const isMounted = useRef(true);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);

  const stage = useMemo(() => {
    const isOpen = () => isMounted.current;

    async function middlePoint(): Promise<FxPoint | null> {
      const box = await measureWindowBox(places.middle);
      return box && centerOf(box);
    }

    async function ownBannerPoint(): Promise<FxPoint | null> {
      if (bannerPosition === 'rack') return seatPoint(0);
      const box = await measureWindowBox(places.middle);
      return box && { x: box.x + box.w / 2, y: Math.max(box.y + 20, box.y + box.h - CHAT_LINES_HEIGHT) };
    }

    async function seatPoint(seat: number, end: 'from' | 'to' = 'to'): Promise<FxPoint | null> {
      if (seat > 0) {
        const box = await measureWindowBox(places.seats[seat]);
        return box && centerOf(box);
      }
      const gift = end === 'from' ? await measureWindowBox(places.giftButton) : null;
      if (gift) return centerOf(gift);
      const rack = await measureWindowBox(places.rackBox);
      return rack && { x: rack.x + rack.w / 2, y: rack.y + 18 };
    }

    /** Shows a banner. The player's own is at `bannerPosition`, another player's is near their seat. */
    async function announce(seat: number, text: string, tone: FxTone): Promise<void> {
      readOut(spokenBannerText(seat, text));
      const at = seat === 0 ? await ownBannerPoint() : await seatPoint(seat);
      const point = at && seat > 0 ? towards(at, await middlePoint(), 46) : at;
      if (point && isOpen()) places.fx.current?.banner(point, text, tone);
    }

    // While the service has yet to send a drawn tile, `deny` and `refuse` do nothing, so that they don't tell a player
    // who has just drawn to draw first.

    /** Refuses a move with a short banner. */
    function deny(text: string, vibrate = 24): void {
      if (isDrawing()) return;
      void announce(0, text, 'red');
      if (vibrate > 0) buzz(vibrate);
    }

    /** Refuses a move with a notice, for reasons that take longer to read. */
    function refuse(title: string, message: string, vibrate = 28): void {
      if (isDrawing()) return;
      tell({ title, message });
      if (vibrate > 0) buzz(vibrate);
    }

    const askToLeave: AskToLeave = ({ title, message, giveUp }) => {
      const question: ModalNotice = {
        title,
        message,
        buttons: [
          { label: 'Kal', kind: 'ghost' },
          { label: 'Ayrıl', kind: 'danger', onPress: giveUp },
        ],
      };
      tell(question);
      return () => tell((held) => (held === question ? null : held));
    };

    const stopHiding = (seat: number) => setHiddenDiscard((held) => (held === seat ? null : held));
    const landTile = (tileId: string) => setFlyingTile((held) => (held === tileId ? null : held));

    /**
     * Animates a tile that flies to a seat's discard slot. The slot shows the tile once it has landed, or once it is
     * clear that no flight is possible.
     */
    async function flyToDiscard(
      seat: number,
      size: { w: number; h: number },
      plan: () => Promise<Omit<TileFlight, 'to' | 'toW' | 'toH' | 'onComplete'> | null>,
    ): Promise<void> {
      setHiddenDiscard(seat);
      const [flight, slot] = await Promise.all([plan(), measureWindowBox(places.discards[seat])]);
      if (!isOpen()) return;
      const layer = places.flights.current;
      if (!flight || !slot || !layer) return stopHiding(seat);
      layer.launch([
        {
          ...flight,
          to: centerIn(slot, size.w, size.h),
          toW: size.w,
          toH: size.h,
          onComplete: () => stopHiding(seat),
        },
      ]);
    }

    return {
      places,
      isOpen,
      middlePoint,
      seatPoint,
      announce,
      isDrawing,
      deny,
      refuse,
      askToLeave,
      tell,
      setFlyingTile,
      landTile,
      flyToDiscard,
    };
  }, [places, bannerPosition, isDrawing]);
  return { stage, flyingTile, hiddenDiscard, notice };
}

export type TableFlightAndNoticeActions = ReturnType<typeof useTableFlightsAndNotices>['stage'];
