import {
  type Ref,
  type RefObject,
  useCallback,
  useContext,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react';
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewProps,
  View,
  type ViewProps,
} from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { focusedField, onKeyboardTopChange } from '../platform/keyboard';

// Don't rely on windows to shrink for the keyboard. Put text fields that it could cover inside a `KeyboardAvoider` or a
// `FormScroll`, or make space for it with `useKeyboardOverlap`.

/**
 * Props for a field that sends one message after another, or that leads to the next field. They keep the keyboard open.
 * Browsers support only the older prop, `blurOnSubmit`.
 */
export const KEEP_KEYBOARD_ON_SUBMIT = { submitBehavior: 'submit', blurOnSubmit: false } as const;

/**
 * Props for something that is pressed while a field has the focus, such as the button that sends the message. Without
 * them, a browser would take the focus from the field and close the keyboard.
 */
export const KEEP_FIELD_FOCUS = { onMouseDown: (event: Pick<Event, 'preventDefault'>) => event.preventDefault() };

const MARGIN = 16;

/** Returns how much of a view the keyboard covers. Both edges are measured from the top of the window. */
export const keyboardOverlap = (viewBottom: number, keyboardTop: number | undefined): number =>
  keyboardTop === undefined || viewBottom <= 0 ? 0 : Math.max(0, Math.round(viewBottom - keyboardTop));

/**
 * Returns where to scroll to show a field and the margin around it; undefined if both are already visible, or if there
 * is no visible area.
 */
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

type Measurable = Pick<View, 'measureInWindow'>;

/** Measures how much of a view the keyboard covers. */
export function useKeyboardOverlap<Target = View>() {
  const ref = useRef<Target>(null);
  const edges = useRef<{ bottom: number; keyboardTop?: number }>({ bottom: 0 });
  const [open, setOpen] = useState(false);
  const [overlap, setOverlap] = useState(0);
  /** Records the new positions of the edges. The component re-renders only if `open` or `overlap` changes. */
  const updateEdges = useCallback((changes: Partial<typeof edges.current>) => {
    const { bottom, keyboardTop } = Object.assign(edges.current, changes);
    setOpen(keyboardTop !== undefined);
    setOverlap(keyboardOverlap(bottom, keyboardTop));
  }, []);
  const onLayout = useCallback(() => {
    (ref.current as Measurable | null)?.measureInWindow((_x, y, _width, height) => {
      if (height > 0) updateEdges({ bottom: y + height });
    });
  }, [updateEdges]);
  useEffect(
    () =>
      onKeyboardTopChange((keyboardTop) => {
        // Measure again, because a sheet may have been measured while it was still sliding up.
        if (keyboardTop !== undefined) onLayout();
        updateEdges({ keyboardTop });
      }),
    [updateEdges, onLayout],
  );
  return { ref, onLayout, open, overlap };
}

/** A page, or the layer of a sheet or dialog, whose content moves out of the keyboard's way. */
export function KeyboardAvoider({ style, children, ...props }: ViewProps) {
  const { ref, onLayout, overlap } = useKeyboardOverlap();
  const insets = useContext(SafeAreaInsetsContext);
  // An open keyboard covers the system's navigation bar, so the content needs no space for that.
  const innerInsets = useMemo(() => (insets && overlap > 0 ? { ...insets, bottom: 0 } : insets), [insets, overlap]);
  return (
    <View
      {...props}
      ref={ref}
      collapsable={false}
      onLayout={onLayout}
      style={[style, overlap > 0 && { paddingBottom: overlap }]}
    >
      <SafeAreaInsetsContext value={innerInsets}>{children}</SafeAreaInsetsContext>
    </View>
  );
}

interface FormScrollProps extends ScrollViewProps {
  ref?: Ref<ScrollView>;
}

/** A scroll view that keeps the focused text field above the keyboard. */
export function FormScroll({ ref: owner, contentContainerStyle, onScroll, ...props }: FormScrollProps) {
  const { ref, onLayout, open, overlap } = useKeyboardOverlap<ScrollView>();
  useImperativeHandle<ScrollView | null, ScrollView | null>(owner, () => ref.current, [ref]);
  const latest = useRef({ scrollTop: 0, overlap, typing: false });
  latest.current.overlap = overlap;
  const reveal = useCallback(() => {
    if (latest.current.typing) revealField(ref, latest.current);
  }, [ref]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a keyboard that grows covers the field again
  useEffect(() => {
    if (!open) return;
    const timer = setTimeout(reveal, 40);
    return () => clearTimeout(timer);
  }, [open, overlap, reveal]);

  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      {...props}
      ref={ref}
      onLayout={(event: LayoutChangeEvent) => {
        onLayout();
        props.onLayout?.(event);
        setTimeout(reveal, 0);
      }}
      onScroll={(event: NativeSyntheticEvent<NativeScrollEvent>) => {
        latest.current.scrollTop = event.nativeEvent.contentOffset.y;
        onScroll?.(event);
      }}
      // `onFocus` and `onBlur` bubble up from the text fields inside.
      onFocus={() => {
        latest.current.typing = true;
        setTimeout(reveal, 60);
      }}
      onBlur={() => {
        latest.current.typing = false;
      }}
      contentContainerStyle={[contentContainerStyle, overlap > 0 && { paddingBottom: overlap + MARGIN }]}
    />
  );
}

function revealField(
  scroll: RefObject<ScrollView | null>,
  { scrollTop, overlap }: { scrollTop: number; overlap: number },
) {
  const field = focusedField();
  (scroll.current as Measurable | null)?.measureInWindow((_x, top, _width, height) => {
    field?.measureInWindow((_fieldX, fieldTop, _fieldWidth, fieldHeight) => {
      const y = revealScrollY(fieldTop - top + scrollTop, fieldHeight, scrollTop, height - overlap);
      if (y !== undefined) scroll.current?.scrollTo({ y, animated: true });
    });
  });
}
