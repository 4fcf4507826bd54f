import { type ReactElement, type RefObject, useCallback, useImperativeHandle, useMemo, useRef } from 'react';
import { FlatList, type LayoutRectangle } from 'react-native';
import type { ChatMessage } from '../../core/store/records';
import { column } from '../../ui/column';
import { keyOf } from './chatNews';

export interface MessageListHandle {
  scrollToNewest: () => void;
}

export interface MessageListProps {
  handle: RefObject<MessageListHandle | null>;
  /** Oldest first. */
  messages: readonly ChatMessage[];
  renderMessage: (message: ChatMessage) => ReactElement;
  /** Each new value draws the rows anew. */
  version: number;
  padding: { top: number; right: number; bottom: number; left: number };
  onLayout: (layout: LayoutRectangle) => void;
  /** How far the newest message has been scrolled away. */
  onScroll: (offset: number) => void;
}

/** The messages of a chat, the newest at the lower edge. The list is drawn upside down: it begins there. */
export function MessageList(props: MessageListProps) {
  const { handle, messages, renderMessage, version, padding, onLayout, onScroll } = props;
  const list = useRef<FlatList<ChatMessage>>(null);
  useImperativeHandle(handle, () => ({
    scrollToNewest: () => list.current?.scrollToOffset({ offset: 0, animated: true }),
  }));
  const newestFirst = useMemo(() => [...messages].reverse(), [messages]);
  const renderItem = useCallback(({ item }: { item: ChatMessage }) => renderMessage(item), [renderMessage]);
  return (
    <FlatList
      ref={list}
      accessibilityLabel="Sohbet"
      inverted
      data={newestFirst}
      extraData={version}
      keyExtractor={keyOf}
      renderItem={renderItem}
      initialNumToRender={14}
      maxToRenderPerBatch={20}
      updateCellsBatchingPeriod={16}
      windowSize={15}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      maintainVisibleContentPosition={KEEP_PLACE}
      scrollEventThrottle={50}
      onLayout={({ nativeEvent }) => onLayout(nativeEvent.layout)}
      onScroll={({ nativeEvent }) => onScroll(nativeEvent.contentOffset.y)}
      style={FILL}
      contentContainerStyle={{
        ...column,
        paddingTop: padding.bottom,
        paddingRight: padding.right,
        paddingBottom: padding.top,
        paddingLeft: padding.left,
      }}
    />
  );
}

/** Who reads further up stays there when something new comes. */
const KEEP_PLACE = { minIndexForVisible: 1, autoscrollToTopThreshold: 24 };
const FILL = { flex: 1 };
