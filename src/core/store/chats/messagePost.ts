import { AppAlert } from '../../alert';
import { GUEST_GATE_TITLE, GUEST_MESSAGE_TEXT } from '../../guestTexts';
import { api } from '../../service/api';
import type { PickedPhoto } from '../../service/http';
import { refusalOf } from '../../service/refusal';
import type { ChatMessage } from '../records';
import type { SentGift } from '../storeTypes';

/** The service didn't name the chat, so nothing can go there. */
export const NO_THREAD = 'chat_unavailable';

const NOT_SENT = 'Mesaj gönderilemedi';
const OUT_OF_REACH = 'Bu kullanıcıya şu an ulaşılamıyor.';

type SendFailure = 'chips' | 'guest' | 'consent' | 'blocked' | 'failed';

/** Who deletes their account takes the chat along, and the service knows it no more. */
const isOutOfReach = (status?: number) => status === 403 || status === 404;

function sendFailureOf(error: unknown): SendFailure {
  const refusal = refusalOf(error);
  if (refusal?.status === 422 && refusal.says('chips')) return 'chips';
  if (refusal?.status === 403 && refusal.says('guest')) return 'guest';
  if (!refusal || !(isOutOfReach(refusal.status) || refusal.says('blocked'))) return 'failed';
  return refusal.says('consent_required') ? 'consent' : 'blocked';
}

/** New terms can be accepted, chips bought and guests become members. Words are of no more use only to who takes none. */
export const mayWriteAgain = (error: unknown): boolean => sendFailureOf(error) !== 'blocked';

const GIFT_TEXTS: Record<SendFailure, string> = {
  chips: 'Bakiyen bu hediye için yetmiyor.',
  guest: 'Hediye göndermek için Google ya da Facebook ile giriş yap.',
  consent: OUT_OF_REACH,
  blocked: OUT_OF_REACH,
  failed: 'Bağlantı sorunu oldu, çipin iade edildi. Tekrar dene.',
};

function explainMessage(failure: SendFailure): void {
  // What is written without a line costs nothing yet, and may be more than the balance pays in the end.
  if (failure === 'chips') AppAlert.alert('Çip yetmiyor', 'Bakiyen bu mesaj için yetmiyor.');
  if (failure === 'guest') AppAlert.alert(GUEST_GATE_TITLE, GUEST_MESSAGE_TEXT);
  // One word for all that has waited for somebody who is gone: it may come over a match.
  if (failure === 'blocked') AppAlert.alert(NOT_SENT, OUT_OF_REACH, undefined, { replaces: true });
  if (failure === 'failed') AppAlert.alert(NOT_SENT, 'Bir sorun oldu. Tekrar dene.');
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
  if (says('blocked', 'unavailable', NO_THREAD) || isOutOfReach(status)) return [PHOTO_NOT_SENT, OUT_OF_REACH];
  if (says('file_too_large')) return [PHOTO_NOT_SENT, 'Resim çok büyük. Daha küçük bir resim dene.'];
  return [PHOTO_NOT_SENT, 'Bağlantı sorunu oldu. Tekrar dene.'];
}

export interface Post {
  send: (threadId: string, id: string) => Promise<{ chips?: number; text?: string }>;
  /** Tells the player why it wasn't sent. */
  refused: (error: unknown) => void;
}

/** A gift goes as a text that names it. */
export const asText = ({ text, type }: Pick<ChatMessage, 'text' | 'type'>, gift?: SentGift): Post => ({
  async send(threadId, id) {
    const sentAs = type === 'system' ? 'text' : type;
    return api.sendChat(threadId, text, sentAs, { clientId: id, ...(gift && { giftId: gift.id }) });
  },
  refused(error) {
    const failure = sendFailureOf(error);
    if (gift) AppAlert.alert('Hediye gönderilemedi', GIFT_TEXTS[failure]);
    else explainMessage(failure);
  },
});

export const asPhoto = (photo: PickedPhoto): Post => ({
  async send(threadId, id) {
    const answer = await api.sendChatImage(threadId, photo, id);
    if (!answer.message?.text) throw new Error('upload_failed');
    return { chips: answer.chips, text: answer.message.text };
  },
  refused(error) {
    const [title, text] = photoFailure(error);
    AppAlert.alert(title, text);
  },
});
