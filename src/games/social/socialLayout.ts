import { useCallback, useEffect, useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions, type ViewStyle } from 'react-native';
import { isShortWindow } from '../../ui/column';
import { useAppSafeArea } from '../../ui/insets';
import { useKeyboardOverlap } from '../../ui/keyboard';

/** A position and size in points, relative to the table below the frame's bar */
export interface TableBox {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** A table in landscape: information on the left, the players in the middle, actions and chat on the right */
export interface SocialLandscapeBoxes {
  /**
   * `r` is the scale of the middle column, and `s` that of everything else. On a large tablet, `r` is larger than `s`.
   */
  s: number;
  r: number;
  left: TableBox;
  ring: TableBox;
  right: TableBox;
  bar: TableBox | null;
  chat: TableBox;
  controls: TableBox | null;
  /** The microphone's diameter, and the width of the text below it. */
  mic: number;
  micLabelW: number;
  /** Width of the strip at the right end of the controls, for the small buttons */
  toolsW: number;
  /** Whether the keyboard takes up part of the space. The chat then has the right column to itself. */
  typing: boolean;
}

interface LandscapeSpace {
  width: number;
  height: number;
  /** Height of the part above the keyboard */
  visibleH?: number;
  insets: { left: number; right: number; bottom: number };
  /** Whether there is an action bar. Defaults to true. */
  bar?: boolean;
}

/** Height of the frame's bar in landscape, below the top inset */
export const LAND_TOP_BAR = 46;
export const SOCIAL_GAP = 8;
const SIDE_MARGIN = 8;
const TOP_MARGIN = 6;
const MIN_KEYBOARD_HEIGHT = 40;
const MIN_CHAT_HEIGHT = 60;
/** Width of the phone that portrait tables are designed for */
const DESIGN_W = 390;
/** Minimum height of a portrait table that is scaled up */
const DESIGN_H = 700;
/** Maximum height that a phone in landscape has for the players */
const MAX_PHONE_RING_H = 420;

const clamp = (min: number, max: number, value: number) => Math.min(max, Math.max(min, value));

/**
 * Whether the table uses the landscape layout. It also does so in a short window that is higher than wide. The portrait
 * layout would leave the players no space there, because it puts everything else above or below them.
 */
const usesLandscapeLayout = (window: Pick<LandscapeSpace, 'width' | 'height'>): boolean =>
  window.width > window.height || isShortWindow(window);

export function socialLandscapeLayout({
  width,
  height,
  visibleH = height,
  insets,
  bar: hasBar = true,
}: LandscapeSpace): SocialLandscapeBoxes {
  const x0 = insets.left + SIDE_MARGIN;
  const x1 = width - insets.right - SIDE_MARGIN;
  const bottom = height - Math.max(TOP_MARGIN, insets.bottom);
  const W = Math.max(0, x1 - x0);
  const H = Math.max(0, bottom - TOP_MARGIN);
  const s = clamp(0.8, 1, Math.min(height / 340, W / 760));

  const { leftW, rightW } = sideColumns(W);
  const ringW = Math.max(0, W - leftW - rightW - 2 * SOCIAL_GAP);
  const left = { x: x0, y: TOP_MARGIN, w: leftW, h: H };
  const ring = { x: x0 + leftW + SOCIAL_GAP, y: TOP_MARGIN, w: ringW, h: H };
  const right = { x: ring.x + ringW + SOCIAL_GAP, y: TOP_MARGIN, w: rightW, h: H };

  const toolsW = Math.round(70 * s);
  const sizes = {
    s,
    r: Math.max(s, Math.min(ringW / DESIGN_W, H / MAX_PHONE_RING_H)),
    toolsW,
    mic: Math.max(44, Math.round(56 * s)),
    micLabelW: Math.max(80, rightW - toolsW - 12),
  };
  if (visibleH < height - MIN_KEYBOARD_HEIGHT) {
    const chat = { ...right, h: Math.max(MIN_CHAT_HEIGHT + TOP_MARGIN, visibleH - TOP_MARGIN) - TOP_MARGIN };
    return { ...sizes, left, ring, right, bar: null, chat, controls: null, typing: true };
  }
  const controlsH = Math.round(94 * s);
  const controls = { ...right, y: bottom - controlsH, h: controlsH };
  const bar = hasBar ? { ...right, h: Math.max(56, Math.round(56 * s)) } : null;
  const chatTop = bar ? bar.y + bar.h + SOCIAL_GAP : TOP_MARGIN;
  const chat = { ...right, y: chatTop, h: Math.max(0, controls.y - SOCIAL_GAP - chatTop) };
  return { ...sizes, left, ring, right, bar, chat, controls, typing: false };
}

/** Returns the widths of the side columns. Both shrink if the players between them would have too little space. */
function sideColumns(W: number) {
  const leftW = clamp(188, 290, Math.round(0.29 * W));
  const rightW = clamp(208, 310, Math.round(0.31 * W));
  const excess = leftW + rightW + 2 * SOCIAL_GAP + Math.round(0.34 * W) - W;
  if (excess <= 0) return { leftW, rightW };
  const narrowed = (width: number) => Math.round(width - (excess * width) / (leftW + rightW));
  return { leftW: narrowed(leftW), rightW: narrowed(rightW) };
}

/**
 * Returns the scale of everything on a portrait table except the players and what is between them. In a window that is
 * wide but not high, larger text would leave the players no space.
 */
export const portraitTableScale = ({ w, h }: Size) =>
  clamp(0.8, 1.2, Math.min(w / DESIGN_W, Math.max(1, h / DESIGN_H)));

/**
 * Returns the scale of the players on a portrait table, and of what is between them. On a phone, it is `scale`, like
 * that of everything else. On a tablet, it is larger.
 */
export const portraitSeatScale = (scale: number, { w, h }: Size) =>
  Math.max(scale, Math.min(w / DESIGN_W, h / DESIGN_H));

export const frameStyle = ({ x, y, w, h }: TableBox): ViewStyle => ({
  position: 'absolute',
  left: x,
  top: y,
  width: w,
  height: h,
});

interface Size {
  w: number;
  h: number;
}

const isNear = (one: number, other: number) => Math.abs(one - other) <= 1;

/**
 * Returns the size of the table. Some windows shrink when the keyboard opens, but `h` stays the same, so that a layout
 * based on it doesn't move while the player types. `visibleH` is the height above the keyboard.
 */
export function useTableArea(keyboard: ReturnType<typeof useKeyboardOverlap>, fallback: Size) {
  const { open, overlap, onLayout: followKeyboard } = keyboard;
  const [area, setArea] = useState<Size>();
  const [fullArea, setFullArea] = useState<Size>();

  const onLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => {
      followKeyboard();
      const { width: w, height: h } = nativeEvent.layout;
      setArea((before) => (before && isNear(before.w, w) && isNear(before.h, h) ? before : { w, h }));
    },
    [followKeyboard],
  );
  useEffect(() => {
    if (open || !area) return;
    setFullArea((before) => (before && isNear(before.w, area.w) && area.h <= before.h ? before : area));
  }, [open, area]);

  const { w, h } = area ?? fallback;
  const isCovered = open && fullArea !== undefined && isNear(fullArea.w, w);
  return { area, onLayout, w, h: isCovered ? Math.max(h, fullArea.h) : h, visibleH: h - overlap };
}

/** Returns the table's orientation and the space it has. `root` contains the props of the view that holds it. */
export function useTableViewport() {
  const window = useWindowDimensions();
  const insets = useAppSafeArea();
  const keyboard = useKeyboardOverlap();
  const { onLayout, ...area } = useTableArea(keyboard, {
    w: window.width,
    h: window.height - insets.top - LAND_TOP_BAR,
  });
  const root = { ref: keyboard.ref, collapsable: false, onLayout };
  return { root, insets, keyboard, area, landscape: usesLandscapeLayout(window) };
}

export type TableViewport = ReturnType<typeof useTableViewport>;
