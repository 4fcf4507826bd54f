/*
 * Shows a form with two declarations and, if `ageRequired` is set, a birth date, and submits the
 * answers. `useAgeConsent` holds the answers and runs the request, while the components draw them
 * and report changes. The date is one string such as `15.05.1990`: the hook splits it to validate
 * it, and `BirthDateFields` splits it to show and edit it, so both rely on its two dots. A
 * successful result goes to the profile receiver, an underage one signs the player out, and
 * another failure appears as a message in the form.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useAppStore } from '../core/store';
import { profileResponseReceiver } from '../core/store/ownProfile';
import { stillSignedInGuard } from '../core/store/staleResponses';
import { toLatinDigits } from '../core/turkish';
import { useScreenSize } from '../platform/screenSize';
import { AppLogo } from '../ui/Buttons';
import { useAppSafeArea } from '../ui/insets';
import { FormScroll, KEEP_KEYBOARD_ON_SUBMIT } from '../ui/keyboard';
import { Pressable } from '../ui/Pressable';
import { colors, radii, spacing } from '../ui/theme';
import { useDraftUntilLeft } from '../ui/useDraft';
import { useTextInput } from '../ui/useTextInput';
import { ageOn, submitCompliance, toIsoDate, useCompliance } from './compliance';
import { GateFoot } from './GateFoot';
import { gateStyles } from './gateStyles';
import { LegalLink } from './LegalLink';
import { useFormError } from './useFormError';

/** Usable screen height below which the form is more compact, to show the button before anything is filled in. */
const SHORT_SCREEN_HEIGHT = 720;

/** Replaces the app's screens until the player has made two declarations, and entered a birth date if it is missing. */
export function AgeConsentScreen() {
  const ageRequired = useCompliance((state) => state.ageRequired);
  const { height } = useScreenSize();
  const { top, bottom } = useAppSafeArea();
  // The safe areas don't count as usable: a height of 800 with insets of 50 and 40 leaves 710,
  // which is short and gets the margin of 8.
  const short = height - top - bottom < SHORT_SCREEN_HEIGHT;
  const margin = short ? 8 : 24;
  const form = useAgeConsent(ageRequired);

  return (
    <FormScroll
      style={gateStyles.screen}
      // Shows that there is more below: with a large font size, the button may be off-screen even in the compact form.
      persistentScrollbar
      contentContainerStyle={[gateStyles.content, { paddingTop: top + margin, paddingBottom: bottom + margin }]}
    >
      <View style={[gateStyles.column, short && styles.tight]}>
        <AppLogo width={short ? 56 : 112} style={gateStyles.logo} />
        <Text style={gateStyles.title}>{ageRequired ? 'Hoş geldin' : 'Sözleşmeler güncellendi'}</Text>
        <Text style={gateStyles.lead}>
          {ageRequired
            ? 'Pavra 18 yaş ve üzeri içindir. Devam etmek için doğum tarihini gir ve aşağıdaki kutuları işaretle.'
            : 'Kullanım Şartları ve Topluluk Kuralları güncellendi. Devam etmek için okuyup onayla.'}
        </Text>

        {ageRequired ? <BirthDateFields date={form.date} age={form.age} /> : null}

        <Declaration
          checked={form.adult}
          label="18 yaşını doldurduğumu beyan ederim"
          onToggle={() => form.setAdult((on) => !on)}
        >
          <Text style={styles.declarationText}>18 yaşını doldurduğumu beyan ederim.</Text>
        </Declaration>
        <Declaration
          checked={form.terms}
          label="Kullanım Şartları ile Topluluk Kuralları'nı kabul ediyorum"
          onToggle={() => form.setTerms((on) => !on)}
        >
          <Text style={styles.declarationText}>
            <LegalLink page="terms">Kullanım Şartları</LegalLink> ile{' '}
            <LegalLink page="community">Topluluk Kuralları</LegalLink>'nı okudum, kabul ediyorum.
          </Text>
        </Declaration>
        <Text style={gateStyles.hint}>
          Kişisel verilerinin işlenmesine ilişkin <LegalLink page="kvkk">KVKK Aydınlatma Metni</LegalLink>'ni ve{' '}
          <LegalLink page="privacy">Gizlilik Politikası</LegalLink>'nı okuyabilirsin.
        </Text>

        <GateFoot error={form.error} saving={form.saving} unready={!form.ready} onContinue={() => void form.save()} />
      </View>
    </FormScroll>
  );
}

/**
 * Holds the form's state and sends it. If `ageRequired` is false, the date is ignored throughout
 * and the two boxes alone make the form ready.
 */
function useAgeConsent(ageRequired: boolean) {
  const me = useAppStore((state) => state.user.id);
  // The date is saved, because Android may end the app while the player reads the terms in the browser.
  const date = useTextInput(useDraftUntilLeft(me, 'birth-date', '..'));
  // Empty fields still have their place: `15.05.` gives `15`, `05` and an empty year.
  const [day, month, year] = date.text.split('.');
  const [adult, setAdult] = useState(false);
  const [terms, setTerms] = useState(false);
  const [saving, setSaving] = useState(false);
  const { error, setError } = useFormError(date.text, adult, terms);
  const birthDate = ageRequired ? toIsoDate(day, month, year) : null;
  // `birthDate` is null both when no date is needed and when the fields don't yet form one. Only
  // the second case may hold up the form.
  const datePending = ageRequired && birthDate === null;

  async function save() {
    if (saving) return;
    // Checked before the boxes, so an empty form asks for the date first.
    if (datePending) return setError('Doğum tarihini gün, ay ve yıl olarak gir.');
    if (!adult || !terms) return setError('Devam etmek için iki kutuyu da işaretlemelisin.');

    // The guard and the receiver are created before the request, while the account that is
    // submitting is still the current one. Created after the `await`, they would belong to whoever
    // is signed in by then.
    const isStillSignedIn = stillSignedInGuard();
    const { user, logout } = useAppStore.getState();
    const { applyResponse } = profileResponseReceiver();
    setSaving(true);
    setError('');
    // Without a birth date the key is left out altogether, so a player who only accepts new terms
    // sends no date.
    const result = await submitCompliance(user.id, { ...(birthDate && { birthDate }), adult, terms });
    // Comes before the check of the account, so the form doesn't stay in its saving state when the
    // response is ignored.
    setSaving(false);

    // The player may have switched accounts while the request was in flight.
    if (!isStillSignedIn()) return;
    if (result.ok) {
      applyResponse(result);
    } else if (result.underage) {
      // Signs out without setting an error.
      void logout();
    } else {
      setError(result.error);
    }
  }

  return {
    date,
    age: birthDate === null ? null : ageOn(birthDate),
    adult,
    setAdult,
    terms,
    setTerms,
    ready: !datePending && adult && terms,
    saving,
    error,
    save,
  };
}

/**
 * The order is that of the parts in the date string, because the index of a field is also the
 * index of its part. `length` decides when a field is full and where surplus digits begin.
 */
const DATE_FIELDS = [
  { length: 2, placeholder: 'Gün', label: 'Doğum günü' },
  { length: 2, placeholder: 'Ay', label: 'Doğum ayı' },
  { length: 4, placeholder: 'Yıl', label: 'Doğum yılı' },
];

interface BirthDateFieldsProps {
  date: ReturnType<typeof useTextInput>;
  age: number | null;
}

/**
 * Keeps no text of its own: the three inputs are views of the one string in `date`. `age` is null
 * until the date is valid, and the hint then leaves out its first sentence.
 */
function BirthDateFields({ date, age }: BirthDateFieldsProps) {
  const inputs = useRef<(TextInput | null)[]>([]);
  // An index past the last field finds no input and does nothing, so `writeField` needn't treat a
  // completed year specially.
  const focusField = (index: number) => inputs.current[index]?.focus();

  // Stores the digits for one field and hands any surplus to the next by calling itself. Pasting
  // `15.05.1990` into an empty first field gives the digits `15051990`: the day keeps `15` and
  // passes on `051990`, the month keeps `05` and passes on `1990`, which fills the year.
  function writeField(index: number, text: string) {
    const { length } = DATE_FIELDS[index];
    // Digits are converted first, because `\D` matches everything but 0 to 9 and would remove
    // Arabic digits.
    const digits = toLatinDigits(text).replace(/\D/g, '');
    // Reads the latest typed text and not `date.text`, which is as old as the last render. The
    // nested call below runs before another render and would otherwise undo the part just written.
    const parts = date.typed.current.split('.');
    // Kept from before the change, since both the focus and the surplus digits depend on what the
    // field held.
    const before = parts[index];
    parts[index] = digits.slice(0, length);
    date.type(parts.join('.'));
    // Focus moves when a change fills the field. An extra digit in a full field leaves its part
    // the same, so this line doesn't move the focus then.
    if (parts[index].length === length && parts[index] !== before) focusField(index + 1);
    // If the player types on before the focus has moved, the extra digits belong to the next field. If they insert a
    // digit in the middle, the one that no longer fits is dropped.
    const rest = digits.startsWith(before) ? digits.slice(length) : '';
    // The next field accepts the surplus if it continues what is already there; an empty one
    // accepts anything. With `0` in the month, `05` completes it. With `05` there, a stray `0` is
    // ignored, so a finished date survives an extra digit. Digits beyond the year are dropped.
    if (rest && index < 2 && rest.startsWith(parts[index + 1])) writeField(index + 1, rest);
  }

  const shown = date.text.split('.');
  return (
    <View style={styles.birthDate}>
      <Text style={gateStyles.label}>Doğum tarihi</Text>
      <View style={styles.fields}>
        {DATE_FIELDS.map(({ length, placeholder, label }, index) => (
          <TextInput
            key={label}
            ref={(input) => {
              inputs.current[index] = input;
            }}
            keyboardType="number-pad"
            placeholderTextColor={colors.textLight}
            style={[gateStyles.field, styles.dateField, length === 4 && styles.yearField]}
            placeholder={placeholder}
            accessibilityLabel={label}
            value={shown[index]}
            onChangeText={(text) => writeField(index, text)}
            {...(index < 2 && {
              ...KEEP_KEYBOARD_ON_SUBMIT,
              returnKeyType: 'next',
              // Lets the player leave a field that isn't full: a day typed as `5` has one digit,
              // so the focus doesn't move by itself.
              onSubmitEditing: () => focusField(index + 1),
            })}
          />
        ))}
      </View>
      <Text style={gateStyles.hint}>
        {age === null ? '' : `${age} yaşındasın. `}
        Doğum tarihin diğer oyunculara gösterilmez ve sonradan değiştirilemez.
      </Text>
    </View>
  );
}

/**
 * `label` is the plain statement for screen readers, while `children` is what is seen and may
 * contain links, as in the declaration about the terms.
 */
interface DeclarationProps {
  checked: boolean;
  label: string;
  onToggle: () => void;
  children: React.ReactNode;
}

/**
 * The whole row is the checkbox, not just the small box in it. The state belongs to the caller, so
 * a press changes nothing here until `checked` comes back changed.
 */
function Declaration({ checked, label, onToggle, children }: DeclarationProps) {
  return (
    <Pressable
      accessibilityRole="checkbox"
      aria-checked={checked}
      accessibilityLabel={label}
      style={[styles.declaration, checked && styles.declarationOn]}
      onPress={onToggle}
    >
      <View style={[styles.box, checked && styles.boxOn]}>{checked ? <Text style={styles.tick}>✓</Text> : null}</View>
      {children}
    </Pressable>
  );
}

/**
 * `yearField` must follow `dateField` where they are combined, so that its `flex` wins: the year
 * then gets 1.5 of 3.5 shares of the row for its four digits.
 */
const styles = StyleSheet.create({
  tight: { gap: spacing.sm },
  birthDate: { gap: spacing.sm },
  fields: { flexDirection: 'row', gap: spacing.sm },
  // In browsers, a text input has a default width that would push its neighbours out of the row.
  dateField: { flex: 1, minWidth: 0, textAlign: 'center', fontVariant: ['tabular-nums'] },
  yearField: { flex: 1.5 },
  declaration: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderRadius: radii.md,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  declarationOn: { borderColor: colors.primary },
  declarationText: { flex: 1, color: colors.text, fontSize: 14, lineHeight: 20 },
  box: {
    width: 26,
    height: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.sm,
    borderWidth: 2,
    borderColor: colors.textLight,
  },
  boxOn: { borderColor: colors.primary, backgroundColor: colors.primary },
  tick: { color: '#FFFFFF', fontSize: 16, fontWeight: '800', lineHeight: 20 },
});
