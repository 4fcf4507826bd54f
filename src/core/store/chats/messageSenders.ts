import { AppAlert } from '../../alert';
import { GUEST_GATE_TITLE, GUEST_MESSAGE_TEXT } from '../../guestTexts';
import { api } from '../../service/api';
import type { PickedPhoto } from '../../service/http';
import { refusalOf } from '../../service/refusal';
import type { ChatMessage } from '../records';
import type { SentGift } from '../storeTypes';

/** The error code if the service returns no id for a chat. Without the id, nothing can be sent there. */
export const NO_THREAD_CODE = 'chat_unavailable';

const NOT_SENT = 'Mesaj gönderilemedi';
const OUT_OF_REACH = 'Bu kullanıcıya şu an ulaşılamıyor.';

type SendFailure = 'chips' | 'guest' | 'consent' | 'blocked' | 'failed';

/**
 * Whether the response can mean that the player can't write to this peer. When players delete their account, their
 * chats disappear from the service, which then responds with 404.
 */
const isOutOfReach = (status?: number) => status === 403 || status === 404;

function sendFailureOf(error: unknown): SendFailure {
  const refusal = refusalOf(error);
  if (refusal?.status === 422 && refusal.says('chips')) return 'chips';
  if (refusal?.status === 403 && refusal.says('guest')) return 'guest';
  if (!refusal || !(isOutOfReach(refusal.status) || refusal.says('blocked'))) return 'failed';
  return refusal.says('consent_required') ? 'consent' : 'blocked';
}

/**
 * Whether the player may still be able to write to this peer after this error. They can get past some refusals, for
 * example by accepting new terms or buying chips, but not if the peer has blocked them or deleted the account.
 */
export const canMessagePeerLater = (error: unknown): boolean => sendFailureOf(error) !== 'blocked';

const GIFT_TEXTS: Record<SendFailure, string> = {
  chips: 'Bakiyen bu hediye için yetmiyor.',
  guest: 'Hediye göndermek için Google ya da Facebook ile giriş yap.',
  consent: OUT_OF_REACH,
  blocked: OUT_OF_REACH,
  failed: 'Bağlantı sorunu oldu, çipin iade edildi. Tekrar dene.',
};

function explainMessage(failure: SendFailure): void {
  // A message that is written offline costs chips only when it is sent. By then, the balance may be too low.
  if (failure === 'chips') AppAlert.alert('Çip yetmiyor', 'Bakiyen bu mesaj için yetmiyor.');
  if (failure === 'guest') AppAlert.alert(GUEST_GATE_TITLE, GUEST_MESSAGE_TEXT);
  // Several messages may fail one after the other. Show only one dialog for them, as it may cover a match.
  if (failure === 'blocked') AppAlert.alert(NOT_SENT, OUT_OF_REACH, undefined, { replaces: true });
  if (failure === 'failed') AppAlert.alert(NOT_SENT, 'Bir sorun oldu. Tekrar dene.', undefined, { replaces: true });
  if (failure === 'consent') {
    AppAlert.alert(NOT_SENT, 'Mesaj göndermek için önce yaşını doğrulayıp sözleşmeleri onaylamalısın.');
  }
}

const PHOTO_NOT_SENT = 'Resim gönderilemedi';

function photoFailure(error: unknown): [title: string, text: string] {
  const reason = String((error as Error | null)?.message ?? '');
  const status = refusalOf(error)?.status;
  const says = (...names: string[]) => names.some((name) => reason.includes(name));
  if (says('chips')) return ['Çip yetmiyor', 'Bakiyen bu resim için yetmiyor.'];
  if (says('blocked', 'unavailable', NO_THREAD_CODE) || isOutOfReach(status)) return [PHOTO_NOT_SENT, OUT_OF_REACH];
  if (says('file_too_large')) return [PHOTO_NOT_SENT, 'Resim çok büyük. Daha küçük bir resim dene.'];
  return [PHOTO_NOT_SENT, 'Bağlantı sorunu oldu. Tekrar dene.'];
}

export interface SendFunctions {
  send: (threadId: string, id: string) => Promise<{ chips?: number; text?: string }>;
  /** Shows a dialog about a message that the outbox has given up on. */
  explainRefusal: (error: unknown) => void;
}

/** Returns the functions for a text or a gift. The text of a gift names it. */
export const createTextOrGiftSender = (
  { text, type }: Pick<ChatMessage, 'text' | 'type'>,
  gift?: SentGift,
): SendFunctions => ({
  async send(threadId, id) {
    const sentAs = type === 'system' ? 'text' : type;
    return api.sendChat(threadId, text, sentAs, { clientId: id, ...(gift && { giftId: gift.id }) });
  },
  explainRefusal(error) {
    const failure = sendFailureOf(error);
    if (gift) AppAlert.alert('Hediye gönderilemedi', GIFT_TEXTS[failure]);
    else explainMessage(failure);
  },
});

export const createPhotoSender = (photo: PickedPhoto): SendFunctions => ({
  async send(threadId, id) {
    const answer = await api.sendChatImage(threadId, photo, id);
    if (!answer.message?.text) throw new Error('upload_failed');
    return { chips: answer.chips, text: answer.message.text };
  },
  explainRefusal(error) {
    const [title, text] = photoFailure(error);
    AppAlert.alert(title, text);
  },
});
