import { type ReactElement, type RefObject, useCallback, useImperativeHandle, useMemo, useRef } from 'react';
import { FlatList, type LayoutRectangle } from 'react-native';
import type { ChatMessage } from '../../core/store/records';
import { column } from '../../ui/column';
import { messageKey } from './newMessages';

export interface MessageListHandle {
  scrollToNewest: () => void;
}

export interface MessageListProps {
  handle: RefObject<MessageListHandle | null>;
  /** Oldest first. */
  messages: readonly ChatMessage[];
  renderMessage: (message: ChatMessage) => ReactElement;
  /** A new value re-renders at least the newest rows. */
  version: number;
  padding: { top: number; right: number; bottom: number; left: number };
  onLayout: (layout: LayoutRectangle) => void;
  /** Called with how far the list is scrolled up from the newest message. */
  onScroll: (offset: number) => void;
}

/** The messages of a chat, newest at the bottom. The list is inverted, so it starts there. */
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
      keyExtractor={messageKey}
      renderItem={renderItem}
      initialNumToRender={14}
      maxToRenderPerBatch={20}
      updateCellsBatchingPeriod={16}
      windowSize={15}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      maintainVisibleContentPosition={KEEP_POSITION}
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

/** If a message arrives while the player is reading further up, the text stays in place. */
const KEEP_POSITION = { minIndexForVisible: 1, autoscrollToTopThreshold: 24 };
const FILL = { flex: 1 };
