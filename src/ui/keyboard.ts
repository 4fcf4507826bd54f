import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import {
  Dimensions,
  Keyboard,
  type KeyboardEvent,
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollView,
  type TextInput,
  type View,
} from 'react-native';

const MARGIN = 16;

/** How much of a view the keyboard covers. Both edges are measured from the top of the window. */
export const keyboardOverlap = (viewBottom: number, keyboardTop: number | undefined): number =>
  keyboardTop === undefined || viewBottom <= 0 ? 0 : Math.max(0, Math.round(viewBottom - keyboardTop));

/** Where to scroll so that a field can be seen; nothing when it already can. */
export function revealScrollY(
  fieldTop: number,
  fieldHeight: number,
  scrollTop: number,
  visibleHeight: number,
  margin = MARGIN,
): number | undefined {
  if (visibleHeight <= 0) return undefined;
  const wantedBottom = fieldTop + fieldHeight + margin;
  if (wantedBottom > scrollTop + visibleHeight) return Math.max(0, wantedBottom - visibleHeight);
  return fieldTop - margin < scrollTop ? Math.max(0, fieldTop - margin) : undefined;
}

/** The top edge of a keyboard that has been shown. Some phones tell only how high it is. */
export function keyboardTopOf({ endCoordinates }: KeyboardEvent): number {
  const { screenY, height = 0 } = endCoordinates ?? {};
  return screenY > 0 ? screenY : Dimensions.get('window').height - height;
}

type Input = RefObject<TextInput | null>;

/** Keeps the field that is being typed into, and the end of its screen, above the keyboard. */
export function useKeyboardReveal() {
  const rootRef = useRef<View>(null);
  const scrollRef = useRef<ScrollView>(null);
  const contentRef = useRef<View>(null);
  const [rootBottom, setRootBottom] = useState(0);
  const [keyboardTop, setKeyboardTop] = useState<number>();
  const overlap = keyboardOverlap(rootBottom, keyboardTop);
  const open = keyboardTop !== undefined;
  const now = useRef({ scrollTop: 0, scrollHeight: 0, overlap, input: null as Input | null });
  now.current.overlap = overlap;

  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', (event) => setKeyboardTop(keyboardTopOf(event)));
    const hidden = Keyboard.addListener('keyboardDidHide', () => setKeyboardTop(undefined));
    return () => {
      shown?.remove();
      hidden?.remove();
    };
  }, []);

  const reveal = useCallback(() => {
    const { input, scrollTop, scrollHeight, overlap: covered } = now.current;
    const content = contentRef.current;
    if (!input?.current?.isFocused() || !content) return;
    input.current.measureLayout(
      content,
      (_left, top, _width, height) => {
        const y = revealScrollY(top, height, scrollTop, scrollHeight - covered);
        if (y !== undefined) scrollRef.current?.scrollTo({ y, animated: true });
      },
      () => {},
    );
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a keyboard that grows covers the field anew
  useEffect(() => {
    if (!open) return;
    const timer = setTimeout(reveal, 40);
    return () => clearTimeout(timer);
  }, [open, overlap, reveal]);

  const onRootLayout = useCallback(() => {
    rootRef.current?.measureInWindow((_x, y, _width, height) => {
      if (height > 0) setRootBottom(y + height);
    });
  }, []);
  const onScrollLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => {
      now.current.scrollHeight = nativeEvent.layout.height;
      if (now.current.input?.current?.isFocused()) setTimeout(reveal, 0);
    },
    [reveal],
  );
  const onScroll = useCallback(({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    now.current.scrollTop = nativeEvent.contentOffset.y;
  }, []);
  /** Spread onto a text input of the screen. */
  const field = useCallback(
    (input: Input) => ({
      ref: input,
      onFocus() {
        now.current.input = input;
        setTimeout(reveal, 60);
      },
    }),
    [reveal],
  );

  return { rootRef, onRootLayout, scrollRef, onScrollLayout, onScroll, contentRef, field, open, overlap };
}
