/*
 * Takes a player through reporting somebody and then offers to block that person. The shared
 * `useReportSheet` state starts it: its list of people is first narrowed to one, then a form
 * collects a category and an optional note, and a last step thanks the reporter and asks about
 * blocking. Sending goes through `sendReport`, and the app store is told only after a successful
 * answer. Blocking is a separate action on the app store. Closing goes through `closeReport`,
 * whichever step is showing.
 */
import { useRef, useState } from 'react';
import {
  ActivityIndicator,
  type LayoutChangeEvent,
  ScrollView,
  StyleSheet,
  Text,
  TextInput,
  useWindowDimensions,
  View,
} from 'react-native';
import { REPORT_CATEGORIES, type ReportCategory, type ReportContextKind } from '../core/reportReasons';
import { closeReport, type ReportablePlayer, sendReport, useReportSheet } from '../core/service/report';
import { useAppStore } from '../core/store';
import { Avatar } from '../ui/Avatar';
import { BottomSheet } from '../ui/BottomSheet';
import { useEarlyTapCheck } from '../ui/doubleTap';
import { FormScroll, useKeyboardOverlap } from '../ui/keyboard';
import { MultiTouchButton } from '../ui/MultiTouchButton';
import { colors } from '../ui/theme';
import { useDraft } from '../ui/useDraft';
import { useReadOut } from '../ui/useReadOut';

/**
 * Applied only through the text field's `maxLength`. `submit` trims the note but doesn't measure
 * it.
 */
const MAX_NOTE_LENGTH = 500;
/** Milliseconds that the sheet stays open after a block, to show that the player was blocked. */
const BLOCKED_MS = 900;
/** Height, in points, of the part of the list that stays visible above the suggested category. */
const ROW_ABOVE = 40;

/** Shows the current report sheet over any screen. The app mounts it once. */
export function ReportSheetHost() {
  // The number of people picks the view: none renders nothing, one opens the form, and two or more
  // ask first who is meant. With two people, a tap in `WhoSheet` leaves one in the state, and this
  // component renders again with the form.
  const { people, context, refId, suggested } = useReportSheet();
  const [target] = people;
  if (!target) return null;
  if (people.length > 1) return <WhoSheet people={people} />;
  // The key gives each report a form of its own.
  return <ReportSheet key={`${target.id}|${context}|${refId}`} {...{ target, context, refId, suggested }} />;
}

/**
 * Shared by both sheets, so that the scrim and the way of closing stay the same when the choice of
 * a person gives way to the form.
 */
const SHEET_PROPS = { onClose: closeReport, scrim: 'rgba(12,18,32,0.55)' };

/**
 * Narrows several candidates down to one. The tap writes only `people` and relies on the store to
 * keep `context`, `refId` and `suggested`, which the form needs next. The host reacts to the new
 * state, so there is no callback to it.
 */
const WhoSheet = ({ people }: { people: readonly ReportablePlayer[] }) => (
  <BottomSheet {...SHEET_PROPS} style={styles.sheet}>
    <Text accessibilityRole="header" style={styles.title}>
      Kimi şikayet ediyorsun?
    </Text>
    <ScrollView style={styles.list} contentContainerStyle={styles.choices}>
      {people.map((one) => (
        <MultiTouchButton
          key={one.id}
          accessibilityRole="button"
          touchAction="manipulation"
          onPress={() => useReportSheet.setState({ people: [one] })}
          style={({ pressed }) => [styles.choice, pressed && styles.pressed]}
        >
          <Avatar uri={one.avatarUrl} size={32} />
          <Text numberOfLines={1} style={styles.label}>
            {one.name}
          </Text>
        </MultiTouchButton>
      ))}
    </ScrollView>
  </BottomSheet>
);

/**
 * What the form needs to know about one report. An empty `refId` is allowed and is left out of the
 * request. When `suggested` is null, no category is chosen at first and “Gönder” stays disabled
 * until the player picks one.
 */
interface ReportSheetProps {
  target: ReportablePlayer;
  context: ReportContextKind;
  refId: string;
  suggested: ReportCategory | null;
}

/** In the step `unsent`, the player can block somebody without a report, for example after sending too many reports. */
type Step = 'form' | 'sent' | 'unsent';

/** Whether there is space for more than the text field. There isn't while the player types in landscape. */
function useHasSpace() {
  // The result is false only when the keyboard is open and the window is at least as wide as it is
  // high. While typing, a window of 390 by 844 still has space, but one of 844 by 390 doesn't.
  // With the keyboard closed, the result is true in both.
  const { open: isTyping } = useKeyboardOverlap();
  const { width, height } = useWindowDimensions();
  return !isTyping || width < height;
}

/**
 * Holds the step, so that the player's name and avatar stay in place above while the form is
 * replaced by the ending. The form moves on through `goTo`, and nothing in the ending leads back
 * to it.
 */
function ReportSheet(report: ReportSheetProps) {
  const { target } = report;
  const [step, setStep] = useState<Step>('form');
  // The form asks the same hook, so the row with the player and the form's title and buttons
  // disappear and return together.
  const hasSpace = useHasSpace();

  return (
    <BottomSheet {...SHEET_PROPS} style={styles.sheet}>
      {hasSpace ? (
        <View style={styles.who}>
          <Avatar uri={target.avatarUrl} size={40} />
          <View style={styles.grow}>
            <Text numberOfLines={1} style={styles.name}>
              {target.name}
            </Text>
            <Text style={styles.secret}>Kimin şikayet ettiği karşı tarafa söylenmez.</Text>
          </View>
        </View>
      ) : null}
      {step === 'form' ? (
        <ReportForm {...report} goTo={setStep} />
      ) : (
        <Ending target={target} isSent={step === 'sent'} />
      )}
    </BottomSheet>
  );
}

/**
 * The form calls `goTo` with `sent` after a successful report and with `unsent` when the player
 * chooses to block after an error.
 */
interface ReportFormProps extends ReportSheetProps {
  goTo: (step: Step) => void;
}

function ReportForm({ target, context, refId, suggested, goTo }: ReportFormProps) {
  // `suggested` is only the starting value. The player's own choice replaces it, and a later
  // change of the prop doesn't touch the choice.
  const [category, setCategory] = useState(suggested);
  // The note is saved as a draft, because the start of a match closes the sheet.
  const me = useAppStore(({ user }) => user.id);
  // The key holds the player and the reference, so that a note about one player doesn't turn up in
  // a report about another.
  const [note, setNote] = useDraft(me, `report|${target.id}|${refId}`);
  const [sending, setSending] = useState(false);
  // Besides showing the text, an error brings up “Engelle”, which is the way to block somebody
  // when the report can't be sent.
  const [error, setError] = useState<string | null>(null);
  useReadOut(error);
  const isBlocked = useIsBlocked(target);
  // Handed to `FormScroll`, so that `showSuggested` can move the list once the suggested row
  // reports its position. The optional call there covers a layout event that comes before the ref
  // is set.
  const list = useRef<ScrollView>(null);
  const hasSpace = useHasSpace();
  // Scrolls to the suggested category, which may be far down the list.
  const showSuggested = ({ nativeEvent }: LayoutChangeEvent) =>
    list.current?.scrollTo({ y: nativeEvent.layout.y - ROW_ABOVE, animated: false });

  // Sends the report and leaves the form only on success. After a failure the category and the
  // note are kept, so the player can try again without typing anything twice.
  const submit = async () => {
    // Repeats the condition that disables “Gönder”, and also tells TypeScript that `category`
    // isn't null in the code below.
    if (!category || sending) return;
    setSending(true);
    setError(null);
    const trimmedNote = note.trim();
    // Spreading an empty string adds no keys, so empty values are left out instead of being sent
    // as blanks. A note of two spaces and an empty `refId` give just `category` and `context`. The
    // note “ spam ” with the `refId` “m1” adds `note: 'spam'` and `ref: 'm1'`.
    const body = { category, context, ...(trimmedNote && { note: trimmedNote }), ...(refId && { ref: refId }) };
    // A failure has to arrive as an answer with `ok` false and a text in `error`, not as a
    // rejection, because the line that ends the busy state comes after this await.
    const answer = await sendReport(target.id, body);
    setSending(false);
    if (!answer.ok) {
      setError(answer.error);
      return;
    }
    // Comes after the check of the answer, so that a failed report isn't recorded in the app
    // store.
    useAppStore.getState().reportUser(target.id, category);
    // Empties the draft once the report is accepted. Otherwise the same text would be waiting the
    // next time this player is reported with the same reference.
    setNote('');
    goTo('sent');
  };
  // “Vazgeç” throws the draft away. Closing the sheet in another way calls only `closeReport` and
  // doesn't clear the note here.
  const cancel = () => {
    setNote('');
    closeReport();
  };

  // The categories and the note scroll, while the error and the buttons sit outside the scroll
  // view and stay visible below a long list. In landscape with the keyboard open, the title and
  // buttons give their height to the list, so the player closes the keyboard to reach “Gönder”.
  return (
    <>
      {hasSpace ? (
        <Text accessibilityRole="header" style={styles.title}>
          Neden şikayet ediyorsun?
        </Text>
      ) : null}
      <FormScroll ref={list} style={styles.list}>
        <View style={styles.choices}>
          {REPORT_CATEGORIES.map(({ id, label }) => (
            <Choice
              key={id}
              label={label}
              chosen={id === category}
              onPress={() => setCategory(id)}
              onLayout={id === suggested ? showSuggested : undefined}
            />
          ))}
          <TextInput
            accessibilityLabel="Not"
            multiline
            disableFullscreenUI
            value={note}
            onChangeText={setNote}
            maxLength={MAX_NOTE_LENGTH}
            placeholder="İstersen ne olduğunu kısaca yaz (isteğe bağlı)"
            placeholderTextColor={colors.textLight}
            style={styles.note}
          />
        </View>
      </FormScroll>
      {error ? (
        <View style={styles.failure}>
          <Text style={styles.error}>{error}</Text>
          {/* “Engelle” is next to the error, so that “Gönder” stays in its place for another try. */}
          {hasSpace && !isBlocked ? <SheetButton title="Engelle" look="red" onPress={() => goTo('unsent')} /> : null}
        </View>
      ) : null}
      {hasSpace ? (
        <View style={styles.buttons}>
          <SheetButton title="Vazgeç" onPress={cancel} />
          <SheetButton title="Gönder" look="coral" disabled={!category || sending} busy={sending} onPress={submit} />
        </View>
      ) : null}
    </>
  );
}

/**
 * `onLayout` is passed only for the suggested category, since that is the one row whose position
 * matters.
 */
interface ChoiceProps {
  label: string;
  chosen: boolean;
  onPress: () => void;
  onLayout?: (event: LayoutChangeEvent) => void;
}

/**
 * Keeps no state of its own: the form compares ids and passes `chosen`. Tapping the chosen row
 * sets the same category again, so a choice can be changed but not removed.
 */
const Choice = ({ label, chosen, onPress, onLayout }: ChoiceProps) => (
  <MultiTouchButton
    accessibilityRole="radio"
    aria-checked={chosen}
    touchAction="manipulation"
    onLayout={onLayout}
    onPress={onPress}
    style={({ pressed }) => [styles.choice, chosen && styles.chosen, pressed && styles.pressed]}
  >
    <View style={[styles.ring, chosen && styles.chosenRing]}>{chosen ? <View style={styles.dot} /> : null}</View>
    <Text style={[styles.label, chosen && styles.chosenLabel]}>{label}</Text>
  </MultiTouchButton>
);

/**
 * One constant for the visible title and for the read-out, so that both say the same.
 */
const THANKS = 'Şikayetin alındı, incelenecek';

/**
 * The selector returns a boolean, so a change to the list re-renders the component only if it
 * changes the status of this player.
 */
const useIsBlocked = ({ id }: ReportablePlayer) => useAppStore((state) => state.blockedUserIds.includes(id));

/**
 * A component of its own, so that the read-out happens only when it is mounted. Reaching the
 * ending without a report must not announce that one was received.
 */
function Thanks() {
  useReadOut(THANKS);
  return (
    <>
      <View style={styles.tick}>
        <Text style={styles.tickText}>✓</Text>
      </View>
      <Text accessibilityRole="header" style={styles.doneTitle}>
        {THANKS}
      </Text>
      <Text style={styles.text}>
        Ekibimiz genellikle 24 saat içinde inceler. 18 yaş altı, çocuk güvenliği ve tehdit içeren şikayetler
        önceliklidir.
      </Text>
    </>
  );
}

/** Asks whether to block the player, unless they are blocked already. A report alone doesn't block anybody. */
function Ending({ target, isSent }: { target: ReportablePlayer; isSent: boolean }) {
  const isBlocked = useIsBlocked(target);
  // Tells a block made here from an older one. Both show “Tamam”, but only a fresh block shows the
  // confirmation text.
  const [blockedNow, setBlockedNow] = useState(false);
  // “Engelle” appears where “Gönder” was. On a slow connection, players tap “Gönder” again, which mustn't block
  // anybody.
  const isEarlyTap = useEarlyTapCheck();
  // Blocks at once, then closes after `BLOCKED_MS`. Nothing cancels the timer when the sheet goes
  // away earlier, so the check inside it has to stay. It compares the player objects by identity,
  // not by id.
  const block = () => {
    if (isEarlyTap()) return;
    useAppStore.getState().blockUser(target.id);
    setBlockedNow(true);
    setTimeout(() => {
      // Another report may be open by now.
      if (useReportSheet.getState().people[0] === target) closeReport();
    }, BLOCKED_MS);
  };

  // After a sent report about a player who isn't blocked, both the thanks and the question appear.
  // If the player was blocked before, only the thanks and “Tamam” remain. Pressing “Engelle”
  // switches to the second branch, which also removes that button, so it can't be pressed again.
  return (
    <ScrollView style={styles.list} contentContainerStyle={styles.thanks}>
      {isSent ? <Thanks /> : null}
      {isBlocked || blockedNow ? (
        <>
          {blockedNow ? <Text style={styles.blocked}>{`${target.name} engellendi.`}</Text> : null}
          <View style={styles.buttons}>
            <SheetButton title="Tamam" look="navy" onPress={closeReport} />
          </View>
        </>
      ) : (
        <>
          <Text style={styles.question}>Bu kişiyi engellemek ister misin?</Text>
          <Text style={styles.text}>
            Sana mesajla veya aramayla ulaşamaz, Keşfet'te seni görmez. Aynı masaya oturamazsınız.
          </Text>
          <View style={styles.buttons}>
            <SheetButton title="Hayır" onPress={closeReport} />
            <SheetButton title="Engelle" look="red" onPress={block} />
          </View>
        </>
      )}
    </ScrollView>
  );
}

/**
 * `busy` only swaps the title for a spinner. It doesn't stop presses, so a caller must pass
 * `disabled` as well, as the form does while sending.
 */
interface SheetButtonProps {
  title: string;
  look?: 'plain' | 'coral' | 'navy' | 'red';
  disabled?: boolean;
  busy?: boolean;
  onPress: () => void;
}

/**
 * Needs an entry for each value of `look`, because the button looks its background up by that
 * name.
 */
const BACKGROUNDS = { plain: '#EEF2F8', coral: colors.primary, navy: colors.primaryDark, red: '#DC2626' };

/**
 * The title is also the accessibility label, so the button keeps its name for screen readers while
 * the spinner stands in for the text.
 */
function SheetButton({ title, look = 'plain', disabled = false, busy = false, onPress }: SheetButtonProps) {
  // The pale plain background needs dark text, and the other backgrounds get white. The spinner
  // uses the same colour.
  const ink = look === 'plain' ? colors.primaryDark : '#FFFFFF';
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={title}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { backgroundColor: BACKGROUNDS[look] },
        disabled && styles.disabled,
        pressed && styles.pressed,
      ]}
    >
      {busy ? <ActivityIndicator color={ink} /> : <Text style={[styles.buttonText, { color: ink }]}>{title}</Text>}
    </MultiTouchButton>
  );
}

/**
 * `list` takes the height of its content but may shrink, which keeps the buttons below it on a low
 * screen. `button` has a flex of 1 and `error` a flex of 2: in a row 340 points wide, the gap of
 * 10 leaves 330, so the error gets 220 and “Engelle” 110. Two buttons side by side get 165 each.
 */
const styles = StyleSheet.create({
  sheet: { borderTopLeftRadius: 26, borderTopRightRadius: 26 },
  grow: { flex: 1 },
  who: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 14 },
  name: { color: colors.text, fontSize: 16, fontWeight: '800' },
  secret: { color: colors.textMuted, fontSize: 12, lineHeight: 17 },
  title: { marginBottom: 10, color: colors.primaryDark, fontSize: 18, fontWeight: '800' },
  list: { flexGrow: 0, flexShrink: 1 },
  choices: { gap: 8, paddingBottom: 4 },
  choice: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderWidth: 1.5,
    borderColor: colors.border,
    borderRadius: 14,
  },
  chosen: { borderColor: colors.primary, backgroundColor: '#FFF4F2' },
  ring: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: '#CBD5E1',
    borderRadius: 10,
  },
  chosenRing: { borderColor: colors.primary },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: colors.primary },
  label: { flex: 1, color: '#334155', fontSize: 14, lineHeight: 19, fontWeight: '500' },
  chosenLabel: { color: '#9A2318', fontWeight: '700' },
  note: {
    minHeight: 76,
    padding: 12,
    borderRadius: 14,
    backgroundColor: colors.bg,
    color: colors.text,
    fontSize: 14,
    lineHeight: 20,
    textAlignVertical: 'top',
  },
  failure: { flexDirection: 'row', alignItems: 'center', gap: 10, marginTop: 12 },
  error: { flex: 2, color: '#DC2626', fontSize: 13, fontWeight: '600', textAlign: 'center' },
  buttons: { flexDirection: 'row', alignSelf: 'stretch', gap: 10, marginTop: 12 },
  button: { flex: 1, height: 48, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  disabled: { opacity: 0.5 },
  pressed: { opacity: 0.85 },
  buttonText: { fontSize: 15, fontWeight: '800' },
  thanks: { alignItems: 'center', gap: 8 },
  tick: {
    width: 60,
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 30,
    backgroundColor: '#DCFCE7',
  },
  tickText: { color: '#16A34A', fontSize: 30, lineHeight: 36, fontWeight: '800' },
  doneTitle: { marginTop: 4, color: colors.primaryDark, fontSize: 18, fontWeight: '800', textAlign: 'center' },
  text: { color: colors.textMuted, fontSize: 13, lineHeight: 19, textAlign: 'center' },
  question: { marginTop: 10, color: colors.primaryDark, fontSize: 15, fontWeight: '700', textAlign: 'center' },
  blocked: { marginTop: 8, color: '#16A34A', fontSize: 15, fontWeight: '700', textAlign: 'center' },
});
