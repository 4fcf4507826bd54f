import { isRecord, toStringOrDefault, type UncheckedRecord } from '../core/lookup';
import { parseGiftLabel } from '../core/messageText';
import type { ChatThread, Notice } from '../core/store/records';
import { lowerTr } from '../core/turkish';

interface LiveNews {
  /** New notices and chats with new messages, each worth a toast. */
  notices: Notice[];
  chats: ChatThread[];
  /** Whether the player's own record may have changed: by a gift, a new follower or the decision on a photo. */
  changesPlayer: boolean;
  /**
   * Whether a chat is no longer listed, for example because the player has deleted it or blocked somebody, perhaps on
   * another phone.
   */
  isChatGone: boolean;
}

interface ChatAnswer {
  /** The chats as the service sent them. */
  listed: UncheckedRecord[];
  /** The chats on this phone after the response was applied. */
  threads: ChatThread[];
}

/**
 * Finds new notices and messages in lists that are polled. Reports none from the first lists, or from the first ones
 * after the player returns to the app, so that there are no toasts for what arrived while they were away.
 */
export class NewNoticeAndChatTracker {
  private readonly noticeIds = new Set<string>();
  private readonly signatures = new Map<string, string>();
  private listed = new Set<string>();
  private knowsNotices = false;
  private knowsChats = false;
  /**
   * Keys of the items that the previous poll reported, such as "gift c:1" for a gift in the chat "c:1". The first set
   * comes from the notices, the second one from the chats.
   */
  private toldByNotice = new Set<string>();
  private toldByChat = new Set<string>();

  comeBack(): void {
    this.knowsNotices = false;
    this.knowsChats = false;
  }

  /** Returns what is new in both lists. A list is null if the service's response is missing or can't be used. */
  findNew(notices: Notice[] | null, chats: ChatAnswer | null): LiveNews {
    const unseenNotices = (notices ?? []).filter(({ id }) => !this.noticeIds.has(id));
    for (const { id } of unseenNotices) this.noticeIds.add(id);
    const { changed, isGiftHere } = this.changedChats(chats);
    const listed = chats ? new Set(chats.listed.map(({ id }) => String(id))) : this.listed;
    const isChatGone = [...this.listed].some((id) => !listed.has(id));
    this.listed = listed;

    // The service may list the same message as a chat and as a notice, sometimes one poll apart. Report it only once.
    const newNotices = this.knowsNotices
      ? unseenNotices.filter(({ read, kind, refId }) => !read && !this.toldByChat.has(`${kind} ${refId}`))
      : [];
    const toldByNotice = new Set(newNotices.map(({ kind, refId }) => `${kind} ${refId}`));
    const announced = new Set([...this.toldByNotice, ...toldByNotice]);
    const newChats = this.knowsChats ? changed.filter((chat) => chat.unread > 0 && !announced.has(newsKey(chat))) : [];
    this.toldByNotice = toldByNotice;
    this.toldByChat = new Set(newChats.map(newsKey));

    this.knowsNotices ||= notices !== null;
    this.knowsChats ||= chats !== null;
    const changesPlayer = isGiftHere || unseenNotices.some(({ kind }) => kind === 'photo' || kind === 'follow');
    return { notices: newNotices, chats: newChats, changesPlayer, isChatGone };
  }

  private changedChats(chats: ChatAnswer | null) {
    const threadsById = new Map(chats?.threads.map((thread) => [thread.id, thread]));
    const changed: ChatThread[] = [];
    let isGiftHere = false;
    for (const { id, user, updatedAt, lastMessage, unread, mine } of chats?.listed ?? []) {
      const key = String(id);
      const thread = threadsById.get(key);
      // The player has read messages here since the request was sent. The next response shows what is new.
      if (thread && thread.unread !== (Number(unread) || 0)) continue;
      const signature = `${updatedAt ?? ''}|${lastMessage ?? ''}|${unread || 0}`;
      const before = this.signatures.get(key);
      this.signatures.set(key, signature);
      if (before === undefined || before === signature) continue;
      // Skip the chat if the last message is the player's own, because that isn't new to them. The chat may have unread
      // messages even then: if the player's message was delayed, the other player may have written in the meantime.
      if (mine) continue;
      if (lowerTr(String(lastMessage ?? '')).includes('hediye')) isGiftHere = true;
      if (thread) changed.push(isRecord(user) && toStringOrDefault(user.name) ? thread : fromSomebody(thread));
    }
    return { changed, isGiftHere };
  }
}

const newsKey = ({ id, lastMessage }: ChatThread) => `${parseGiftLabel(lastMessage) ? 'gift' : 'message'} ${id}`;

/**
 * Gives a player without a name the name “Birisi” (somebody), which reads better in a toast than the chat list's
 * placeholder.
 */
const fromSomebody = (thread: ChatThread): ChatThread => ({ ...thread, user: { ...thread.user, name: 'Birisi' } });
