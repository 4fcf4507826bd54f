import { isRecord, type Loose, textOf } from '../core/lookup';
import { giftLabelOf } from '../core/messageText';
import type { ChatThread, Notice } from '../core/store/records';
import { lowerTr } from '../core/turkish';

interface LiveNews {
  /** Worth a toast each. */
  notices: Notice[];
  chats: ChatThread[];
  /** A picture was decided on, a gift or a follower has come: the player's own record is another one now. */
  changesPlayer: boolean;
  /** A chat is listed no more: the player has deleted it, or blocked somebody, perhaps on another phone. */
  isChatGone: boolean;
}

interface ChatAnswer {
  /** As the service sent them. */
  listed: Loose[];
  /** As they stand on this phone with that answer. */
  threads: ChatThread[];
}

/**
 * Tells what is new in lists that are read again and again. What a list holds when it is first read, or when the player
 * comes back to the app, has been waiting there and is no news.
 */
export class NewsWatch {
  private readonly noticeIds = new Set<string>();
  private readonly signatures = new Map<string, string>();
  private listed = new Set<string>();
  private knowsNotices = false;
  private knowsChats = false;
  /** What the look before has told of, by way of a notice or of the chat itself: "gift c:1". */
  private toldByNotice = new Set<string>();
  private toldByChat = new Set<string>();

  comeBack(): void {
    this.knowsNotices = false;
    this.knowsChats = false;
  }

  /** Null stands for a list that did not come. */
  look(notices: Notice[] | null, chats: ChatAnswer | null): LiveNews {
    const fresh = (notices ?? []).filter(({ id }) => !this.noticeIds.has(id));
    for (const { id } of fresh) this.noticeIds.add(id);
    const { changed, isGiftHere } = this.changedChats(chats);
    const listed = chats ? new Set(chats.listed.map(({ id }) => String(id))) : this.listed;
    const isChatGone = [...this.listed].some((id) => !listed.has(id));
    this.listed = listed;

    // One message can be told of both ways, and the second one a look later.
    const newNotices = this.knowsNotices
      ? fresh.filter(({ read, kind, refId }) => !read && !this.toldByChat.has(`${kind} ${refId}`))
      : [];
    const toldByNotice = new Set(newNotices.map(({ kind, refId }) => `${kind} ${refId}`));
    const told = new Set([...this.toldByNotice, ...toldByNotice]);
    const newChats = this.knowsChats ? changed.filter((chat) => chat.unread > 0 && !told.has(newsOf(chat))) : [];
    this.toldByNotice = toldByNotice;
    this.toldByChat = new Set(newChats.map(newsOf));

    this.knowsNotices ||= notices !== null;
    this.knowsChats ||= chats !== null;
    const changesPlayer = isGiftHere || fresh.some(({ kind }) => kind === 'photo' || kind === 'follow');
    return { notices: newNotices, chats: newChats, changesPlayer, isChatGone };
  }

  private changedChats(chats: ChatAnswer | null) {
    const shown = new Map(chats?.threads.map((thread) => [thread.id, thread]));
    const changed: ChatThread[] = [];
    let isGiftHere = false;
    for (const { id, user, updatedAt, lastMessage, unread, mine } of chats?.listed ?? []) {
      const key = String(id);
      const thread = shown.get(key);
      // The player has read or written since the question went out: the next answer tells what is new.
      if (thread && thread.unread !== (Number(unread) || 0)) continue;
      const signature = `${updatedAt ?? ''}|${lastMessage ?? ''}|${unread || 0}`;
      const before = this.signatures.get(key);
      this.signatures.set(key, signature);
      if (before === undefined || before === signature) continue;
      // What the player sent last may arrive late, after the other one has written.
      if (mine) continue;
      if (lowerTr(String(lastMessage ?? '')).includes('hediye')) isGiftHere = true;
      if (thread) changed.push(isRecord(user) && textOf(user.name) ? thread : byNobody(thread));
    }
    return { changed, isGiftHere };
  }
}

const newsOf = ({ id, lastMessage }: ChatThread) => `${giftLabelOf(lastMessage) ? 'gift' : 'message'} ${id}`;

/** The list calls whoever has no name a player; news of them says that somebody wrote. */
const byNobody = (thread: ChatThread): ChatThread => ({ ...thread, user: { ...thread.user, name: 'Birisi' } });
