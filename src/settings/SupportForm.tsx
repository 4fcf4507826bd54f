import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, TextInput, View } from 'react-native';
import { create } from 'zustand';
import { AppAlert } from '../core/alert';
import { draftOf } from '../core/drafts';
import { toStringOrDefault, type UncheckedRecord } from '../core/lookup';
import { api, type SupportTicket } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { SUPPORT_CATEGORIES, SUPPORT_THREAD_ID, SUPPORT_URGENCIES, SUPPORT_USER_ID } from '../core/store/builtIns';
import { buzz } from '../core/store/prefs';
import { stillSignedInGuard } from '../core/store/staleResponses';
import { ScalePress } from '../ui/Buttons';
import { FormScroll, KEEP_KEYBOARD_ON_SUBMIT } from '../ui/keyboard';
import { Pressable } from '../ui/Pressable';
import { colors, radii, spacing } from '../ui/theme';
import { useDraft } from '../ui/useDraft';
import { formStyles } from './formStyles';
import { usePageColumnStyle } from './pageColumn';

const MAX_BODY_LENGTH = 2000;

function failureText(code: string | undefined): string {
  switch (code) {
    case 'too_many_open':
      return 'Açık talebin çok. Yanıt bekle veya mevcut sohbete yaz.';
    case 'title_required':
      return 'Başlık gerekli.';
    case 'body_required':
      return 'Detay gerekli.';
    default:
      return 'Talep oluşturulamadı. Tekrar dene.';
  }
}

type TicketText = Pick<SupportTicket, 'title' | 'body'>;
const findTicket = ({ title, body }: TicketText, tickets?: readonly UncheckedRecord[]) =>
  tickets?.find((one) => one.title === title.trim() && one.body === body.trim());

/**
 * Call this when sending a ticket has failed. Unless the service refused the ticket, it may have arrived, and sending
 * it again would create a duplicate. So this function looks for a ticket with the same text and returns it. If it finds
 * none, it rethrows the error.
 */
async function findSentTicket(newTicket: TicketText, error: unknown) {
  const answer = refusalOf(error) ? null : await api.supportTickets().catch(() => null);
  const ticket = findTicket(newTicket, answer?.tickets);
  if (!ticket) throw error;
  return { ticket: { id: toStringOrDefault(ticket.id) } };
}

/**
 * Stores the id of the player whose ticket is being sent. It outlives the page, because the player may leave and return
 * before the service responds.
 */
const useTicketInFlight = create<{ sender: string }>()(() => ({ sender: '' }));

/** Returns the form for a new ticket. Its title and text outlive the screen. */
export function useTicketForm(requireAuth: (action?: () => void) => boolean, onSent: () => void) {
  const me = useAppStore(({ user }) => user.id);
  const [title, setTitle] = useDraft(me, 'ticket-title');
  const [body, setBody] = useDraft(me, 'ticket-body');
  /**
   * Whether the player has touched the form since opening the page or sending a ticket. A draft from an earlier visit
   * doesn't count, because the form would then hide replies that have arrived since.
   */
  const [isWriting, setWriting] = useState(false);
  const begin = () => setWriting(true);
  const choiceHandler = (choose: (id: string) => void) => (id: string) => {
    begin();
    choose(id);
  };
  const [category, setCategory] = useState(SUPPORT_CATEGORIES[0].id);
  const [urgency, setUrgency] = useState('normal');

  const clear = () => {
    setTitle('');
    setBody('');
  };

  const sending = useTicketInFlight(({ sender }) => sender === me);
  const send = async () => {
    if (useTicketInFlight.getState().sender === me) return;
    useTicketInFlight.setState({ sender: me });
    const isStillSignedIn = stillSignedInGuard();
    const newTicket = { title: title.trim(), category, urgency, body: body.trim() };
    try {
      const { ticket } = await api.createSupportTicket(newTicket).catch((error) => findSentTicket(newTicket, error));
      if (!isStillSignedIn()) return;
      const { ensureThread, loadThreadMessages } = useAppStore.getState();
      ensureThread(SUPPORT_USER_ID);
      void loadThreadMessages(SUPPORT_THREAD_ID);
      clear();
      setWriting(false);
      onSent();
      buzz(40);
      const receipt = ticket?.id ? `Talep #${ticket.id} panele düştü.` : 'Destek ekibi panelden görecek.';
      AppAlert.alert('Talep alındı', `${receipt} Yanıt burada görünür.`);
    } catch (error) {
      if (isStillSignedIn()) AppAlert.alert('Gönderilemedi', failureText(refusalOf(error)?.text));
    } finally {
      useTicketInFlight.setState({ sender: '' });
    }
  };
  // A ticket from an earlier visit may still be in flight. Once the service has accepted it, its draft is cleared, and
  // this form has to follow.
  useEffect(() =>
    useTicketInFlight.subscribe(() => {
      setTitle(draftOf(me, 'ticket-title') ?? '');
      setBody(draftOf(me, 'ticket-body') ?? '');
    }),
  );

  /**
   * Clears the draft if the service already has a ticket with the same text. The phone may have killed the app before
   * the response arrived.
   */
  const forgetSent = (tickets?: readonly UncheckedRecord[]) => {
    if (findTicket({ title, body }, tickets)) clear();
  };

  const submit = () => {
    if (title.trim().length < 3) return AppAlert.alert('Eksik', 'Talep başlığı en az 3 karakter olmalı.');
    if (body.trim().length < 10) return AppAlert.alert('Eksik', 'Talebi biraz daha detaylı yaz (en az 10 karakter).');
    requireAuth(() => void send());
  };

  const texts = { title, setTitle, body, setBody, isWriting, begin };
  const choices = { category, setCategory: choiceHandler(setCategory), urgency, setUrgency: choiceHandler(setUrgency) };
  return { ...texts, ...choices, sending, submit, forgetSent };
}

interface SupportFormProps {
  form: ReturnType<typeof useTicketForm>;
  /** Returns to the conversation. Missing as long as there are no messages. */
  onChat?: () => void;
}

export function SupportForm({ form, onChat }: SupportFormProps) {
  // Leaves enough space for the pill that leads back to a table. It floats higher on this screen than on most others,
  // because the conversation has a bar at the bottom.
  const column = usePageColumnStyle({ maxWidth: 688, below: 100 });
  const bodyField = useRef<TextInput>(null);
  const length = form.body.trim().length;
  const isShort = !form.title.trim() || length < 10;
  return (
    <FormScroll contentContainerStyle={column}>
      <View style={styles.card}>
        <View>
          <Text style={styles.kicker}>YENİ TALEP</Text>
          <Text accessibilityRole="header" style={styles.title}>
            Sorunu net anlat
          </Text>
          <Text style={styles.lead}>Başlık, kategori ve aciliyet destek ekibinin panoda hızlı görmesini sağlar.</Text>
        </View>

        <View style={styles.block}>
          <Text style={formStyles.label}>Talep başlığı</Text>
          <TextInput
            {...KEEP_KEYBOARD_ON_SUBMIT}
            accessibilityLabel="Talep başlığı"
            value={form.title}
            onFocus={form.begin}
            onChangeText={form.setTitle}
            maxLength={120}
            placeholder="Örn: Çip yüklemesi görünmüyor"
            placeholderTextColor={colors.textLight}
            returnKeyType="next"
            onSubmitEditing={() => bodyField.current?.focus()}
            style={formStyles.field}
          />
        </View>

        <Choice
          label="Talep kategorisi"
          options={SUPPORT_CATEGORIES}
          chosen={form.category}
          onChoose={form.setCategory}
        />
        <Choice
          label="Aciliyet seviyesi"
          options={SUPPORT_URGENCIES}
          chosen={form.urgency}
          onChoose={form.setUrgency}
        />

        <View style={styles.block}>
          <Text style={formStyles.label}>Detaylı açıklama</Text>
          <TextInput
            ref={bodyField}
            accessibilityLabel="Detaylı açıklama"
            value={form.body}
            onFocus={form.begin}
            onChangeText={form.setBody}
            maxLength={MAX_BODY_LENGTH}
            multiline
            textAlignVertical="top"
            placeholder="Ne oldu, ne zaman, hangi ekranda? Adım adım yaz…"
            placeholderTextColor={colors.textLight}
            style={[formStyles.field, styles.body]}
          />
          <Text style={styles.count}>{`${length}/${MAX_BODY_LENGTH}`}</Text>
        </View>

        <ScalePress
          accessibilityLabel="Talebi gönder"
          disabled={form.sending || isShort}
          onPress={form.submit}
          style={[styles.send, (form.sending || isShort) && styles.off]}
        >
          {form.sending ? <ActivityIndicator color="#FFFFFF" /> : <Text style={styles.sendText}>Talebi gönder</Text>}
        </ScalePress>
        {onChat ? (
          <Pressable accessibilityRole="button" hitSlop={8} onPress={onChat}>
            <Text style={styles.link}>Mevcut destek sohbetine dön →</Text>
          </Pressable>
        ) : null}
      </View>
    </FormScroll>
  );
}

interface ChoiceProps {
  label: string;
  options: readonly { id: string; label: string; color?: string }[];
  chosen: string;
  onChoose: (id: string) => void;
}

const Choice = ({ label, options, chosen, onChoose }: ChoiceProps) => (
  <View style={styles.block}>
    <Text style={formStyles.label}>{label}</Text>
    <View accessibilityRole="radiogroup" accessibilityLabel={label} style={styles.chips}>
      {options.map((option) => {
        const isOn = option.id === chosen;
        const chosenColor = option.color ?? colors.primaryDark;
        return (
          <Pressable
            key={option.id}
            accessibilityRole="radio"
            accessibilityLabel={option.label}
            aria-checked={isOn}
            hitSlop={4}
            onPress={() => onChoose(option.id)}
            style={[styles.chip, isOn && { borderColor: chosenColor, backgroundColor: chosenColor }]}
          >
            <Text style={[styles.chipText, isOn && styles.chipTextOn]}>{option.label}</Text>
          </Pressable>
        );
      })}
    </View>
  </View>
);

const styles = StyleSheet.create({
  card: { gap: spacing.xl, padding: spacing.lg, borderRadius: radii.xl, backgroundColor: colors.surface },
  kicker: { color: colors.primary, fontSize: 12, fontWeight: '800', letterSpacing: 1.2 },
  title: { marginTop: 2, color: colors.text, fontSize: 21, fontWeight: '900' },
  lead: { marginTop: 4, color: colors.textMuted, fontSize: 14, lineHeight: 20 },
  block: { gap: spacing.sm },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  chip: {
    minHeight: 40,
    justifyContent: 'center',
    // With a padding of 14, the four urgencies wouldn't fit side by side on a small phone.
    paddingHorizontal: 11,
    borderWidth: 1,
    borderColor: colors.border,
    borderRadius: radii.pill,
    backgroundColor: '#F8FAFC',
  },
  chipText: { color: colors.text, fontSize: 14, fontWeight: '700' },
  chipTextOn: { color: '#FFFFFF' },
  body: { minHeight: 140, maxHeight: 220, paddingTop: 12, paddingBottom: 12, lineHeight: 22 },
  count: { color: colors.textMuted, fontSize: 12, textAlign: 'right', fontVariant: ['tabular-nums'] },
  send: {
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.lg,
    backgroundColor: colors.primary,
  },
  off: { opacity: 0.5 },
  sendText: { color: '#FFFFFF', fontSize: 16, fontWeight: '800' },
  link: { color: colors.primary, fontSize: 14, fontWeight: '800', textAlign: 'center' },
});
