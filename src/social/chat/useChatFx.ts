import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { LayoutRectangle, View } from 'react-native';
import type { ChatMessage } from '../../core/store/records';
import { GIFT_ORB, type GiftDef, giftFromText } from '../../table/gifts/gifts';
import { COLUMN_W } from '../../ui/column';
import type { WindowPoint } from '../../ui/windowPoint';
import { findNewMessages, messageKey } from './newMessages';

/** One run of the gift animation over the whole chat. */
export interface HeroShot {
  key: number;
  gift: GiftDef;
  incoming: boolean;
  title: string;
  sub: string;
  /** Starting point in the chat's coordinates. The default is the place where the gift shines. */
  from?: WindowPoint;
}

/** One run of the animation in which the price of a gift floats up. */
export interface CostShot {
  key: number;
  amount: number;
}

export type BubbleEntranceKind = 'send' | 'receive' | 'none';

/** Distances in and around the bubbles, from which the gift's landing point is calculated. */
export interface BubbleGeometry {
  listPad: number;
  padX: number;
  padY: number;
  /** Distance from the newest bubble to the bottom edge of the list. */
  below: number;
}

interface ChatFxOptions {
  messages: readonly ChatMessage[];
  /** Whether the messages have loaded. Only later ones are new. */
  ready: boolean;
  reduced: boolean;
  /** Id of the chat. When the id changes, no message in the next list counts as new. */
  scope: string;
  peerName: string;
  geometry: BubbleGeometry;
}

/** If the list is scrolled up by more points than this, the newest bubble isn't where a gift would land. */
const SCROLLED_AWAY = 24;

const emptyNotes = () => ({
  scope: '',
  known: null as ReadonlySet<string> | null,
  last: null as readonly ChatMessage[] | null,
  entering: new Set<string>(),
  held: new Set<string>(),
  received: [] as string[],
  heroMessage: null as string | null,
  awaitedGift: null as string | null,
  sizes: new Map<string, { width: number; height: number }>(),
  list: { x: 0, y: 0, width: 0, height: 0 },
  scrolled: 0,
  origin: { x: 0, y: 0 },
  serial: 0,
});

type Notes = ReturnType<typeof emptyNotes>;

/**
 * Notes which messages are new, and holds back the bubbles of gifts that may be shown over the chat first. Runs during
 * rendering, because these bubbles must not be visible for even one frame.
 */
function updateNotes(notes: Notes, { messages, ready, reduced, scope }: ChatFxOptions) {
  if (scope !== notes.scope) Object.assign(notes, { scope, known: null, last: null, entering: new Set() });
  if (!ready || messages === notes.last) return;
  notes.last = messages;
  const { known, entering } = findNewMessages(notes.known, messages);
  notes.known = known;
  for (const message of entering) {
    const key = messageKey(message);
    notes.entering.add(key);
    if (message.type !== 'gift' || reduced) continue;
    if (message.senderId !== 'me') {
      notes.held.add(key);
      notes.received.push(key);
    } else if (message.text === notes.awaitedGift) {
      notes.held.add(key);
      notes.heroMessage = key;
      notes.awaitedGift = null;
    }
  }
}

/**
 * Decides how the messages of an open chat appear, and shows gifts over the whole chat before their bubbles. A change
 * to `notes` alone doesn't re-render the chat. The chat re-renders when a gift's animation starts or ends, and when a
 * hidden bubble appears.
 */
export function useChatFx(options: ChatFxOptions) {
  const { messages, peerName, reduced, geometry } = options;
  const storedNotes = useRef<Notes | null>(null);
  storedNotes.current ??= emptyNotes();
  const notes = storedNotes.current;
  const [hero, setHero] = useState<HeroShot | null>(null);
  const [cost, setCost] = useState<CostShot | null>(null);
  const [version, setVersion] = useState(0);
  const rootRef = useRef<View>(null);
  updateNotes(notes, options);

  const actions = useMemo(() => {
    const release = (key: string | null) => {
      if (key !== null && notes.held.delete(key)) setVersion((before) => before + 1);
    };
    const measureRoot = () =>
      rootRef.current?.measureInWindow((x, y) => {
        notes.origin = { x, y };
      });
    return {
      measureRoot,
      enterOf(message: ChatMessage): BubbleEntranceKind {
        if (!notes.entering.has(messageKey(message))) return 'none';
        return message.senderId === 'me' ? 'send' : 'receive';
      },
      isHeld: (message: ChatMessage) => notes.held.has(messageKey(message)),
      entered: (key: string) => void notes.entering.delete(key),
      trackBubble: (key: string, { width, height }: LayoutRectangle) => void notes.sizes.set(key, { width, height }),
      onListLayout(layout: LayoutRectangle) {
        notes.list = layout;
      },
      onListScroll(offset: number) {
        notes.scrolled = offset;
      },
      /** If gifts have just arrived, shows the newest one over the chat. The bubbles of the others appear at once. */
      showReceived(all: readonly ChatMessage[], from: string) {
        const keys = notes.received.splice(0);
        const newest = keys.pop();
        if (newest === undefined) return;
        for (const key of keys) release(key);
        release(notes.heroMessage);
        notes.awaitedGift = null;
        notes.heroMessage = newest;
        const gift = giftFromText(all.find((message) => messageKey(message) === newest)?.text);
        notes.serial += 1;
        const sub = from ? `${from} gönderdi` : 'Hediye geldi';
        setHero({ key: notes.serial, gift, incoming: true, title: gift.label, sub });
      },
      letHeroGo(key: number) {
        if (key === notes.serial) release(notes.heroMessage);
      },
      endHero(key: number) {
        if (key !== notes.serial) return;
        release(notes.heroMessage);
        notes.heroMessage = null;
        notes.awaitedGift = null;
        setHero(null);
      },
      launch(gift: GiftDef, text: string, point?: WindowPoint) {
        measureRoot();
        release(notes.heroMessage);
        notes.heroMessage = null;
        notes.awaitedGift = text;
        notes.serial += 1;
        const from = point && { x: point.x - notes.origin.x, y: point.y - notes.origin.y };
        const sub = 'Hediye gönderildi';
        setHero({ key: notes.serial, gift, incoming: false, title: `+${gift.label}`, sub, ...(from && { from }) });
        setCost({ key: notes.serial, amount: gift.cost });
      },
    };
  }, [notes]);

  useEffect(() => actions.showReceived(messages, peerName), [messages, peerName, actions]);

  const launchGift = useCallback(
    (gift: GiftDef, text: string, point?: WindowPoint) => {
      if (!reduced) actions.launch(gift, text, point);
    },
    [reduced, actions],
  );

  /**
   * Returns the position of the gift's icon, assuming that the gift's bubble is the newest one. Returns null if the
   * list is scrolled up, or if the size of the list or of the bubble isn't known yet.
   */
  const heroTarget = useCallback(
    (incoming: boolean): WindowPoint | null => {
      const { list, heroMessage, sizes, scrolled } = notes;
      const size = heroMessage === null ? undefined : sizes.get(heroMessage);
      if (!size || list.width === 0 || scrolled > SCROLLED_AWAY) return null;
      const { listPad, padX, padY, below } = geometry;
      const side = listPad + Math.max(0, list.width - COLUMN_W) / 2;
      const left = incoming ? list.x + side : list.x + list.width - side - size.width;
      const top = list.y + list.height - below - size.height;
      return { x: left + padX + GIFT_ORB / 2, y: top + padY + GIFT_ORB / 2 };
    },
    [notes, geometry],
  );

  return { hero, cost, version, rootRef, launchGift, heroTarget, ...actions };
}
