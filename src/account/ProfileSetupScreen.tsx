/*
 * Shows a form for gender and province and sends both to the service in one request.
 * `useProfileSetup` holds the form's state: the choices live in drafts tied to the account, while
 * the error and the saving flag last only as long as the screen. A save checks the fields, sends
 * them, applies the answer to the store and then empties the drafts. The screen doesn't navigate;
 * it clears `profileIncomplete` in the store instead.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { keepDraft } from '../core/drafts';
import { api } from '../core/service/api';
import { ApiFailure } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { profileResponseReceiver } from '../core/store/ownProfile';
import { AppLogo, ScalePress } from '../ui/Buttons';
import { useAppSafeArea } from '../ui/insets';
import { colors, radii, spacing } from '../ui/theme';
import { useDraft } from '../ui/useDraft';
import { GateFoot } from './GateFoot';
import { gateStyles } from './gateStyles';
import { CityPickerField } from './ProvincePicker';
import { useFormError } from './useFormError';

type Gender = 'F' | 'M';

/**
 * The label is both the visible text and the accessibility label by which the tests find the
 * button. The value is what the service receives.
 */
const GENDERS: readonly { value: Gender; label: string }[] = [
  { value: 'F', label: 'Kız' },
  { value: 'M', label: 'Erkek' },
];

/** Asks for the gender and province, which a new account lacks. */
export function ProfileSetupScreen() {
  const name = useAppStore((state) => state.user.name);
  const insets = useAppSafeArea();
  const form = useProfileSetup();

  return (
    <ScrollView
      style={gateStyles.screen}
      contentContainerStyle={[gateStyles.content, { paddingTop: insets.top + 24, paddingBottom: insets.bottom + 24 }]}
    >
      <View style={gateStyles.column}>
        <AppLogo width={112} style={gateStyles.logo} />
        <Text style={gateStyles.title}>Profilini tamamla</Text>
        <Text style={gateStyles.lead}>
          Merhaba <Text style={gateStyles.strong}>{name}</Text>! Masalarda ve Keşfet'te doğru görünmen için iki şey
          kaldı.
        </Text>

        <Text style={gateStyles.label}>Cinsiyet</Text>
        <View style={styles.genders}>
          {GENDERS.map(({ value, label }) => (
            <ScalePress
              key={value}
              accessibilityRole="radio"
              accessibilityLabel={label}
              aria-checked={form.gender === value}
              style={[styles.gender, form.gender === value && styles.genderOn]}
              onPress={() => form.setGender(value)}
            >
              <Text style={[styles.genderText, form.gender === value && styles.genderTextOn]}>{label}</Text>
            </ScalePress>
          ))}
        </View>

        <Text style={gateStyles.label}>İl</Text>
        <CityPickerField value={form.city} onChange={form.setCity} placeholder="İl seç" />

        <GateFoot error={form.error} saving={form.saving} onContinue={() => void form.save()} />
      </View>
    </ScrollView>
  );
}

/**
 * Holds the state of the form and saves it. The `id` read here names the drafts, so another
 * account gets its own choices.
 */
function useProfileSetup() {
  const { id, city: currentCity } = useAppStore(({ user }) => user);
  // Drafts keep what the player has chosen. If the first age check fails, the age gate may appear later and replace
  // this form while it is half filled in.
  const [gender, setGender] = useDraft(id, 'gender');
  // Starts with the province already in the account, so a player who lacks only the gender needn't
  // pick it again.
  const [city, setCity] = useDraft(id, 'city', currentCity);
  const [saving, setSaving] = useState(false);
  // Gets both fields because a change to either can make the message out of date: choosing a
  // gender removes the request to choose one.
  const { error, setError } = useFormError(gender, city);

  async function save() {
    if (saving) return;
    // Both checks come before `setSaving(true)`, so returning here can't leave the form stuck in
    // its saving state. With both fields empty, only the gender is asked for.
    if (!gender) return setError('Cinsiyet seçmelisin.');
    if (!city.trim()) return setError('İl seçmelisin.');

    // Taken before the request goes out, while the form's account is still the one signed in.
    const { applyResponse } = profileResponseReceiver();
    setSaving(true);
    setError('');
    try {
      const answer = await api.updateMe({ gender: gender as Gender, city: city.trim() });
      // An answer without a user counts as a failed save. Otherwise the flag is cleared by hand,
      // since a refresh during the request may have brought back the old record with
      // `profileIncomplete: true`.
      if (!answer.user) setError('Kaydedilemedi. Tekrar dene.');
      // The player may have switched accounts while the request was in flight.
      else if (applyResponse(answer))
        useAppStore.setState(({ user }) => ({ user: { ...user, profileIncomplete: false } }));
      // Empties the drafts even if the answer wasn't applied, because the service has the values
      // by then. `id` is still the account that the form was filled in for. After a failure the
      // drafts stay, so the player can try again.
      if (answer.user) for (const field of ['gender', 'city']) keepDraft(id, field, '');
    } catch (failure) {
      // An `ApiFailure` gets the general message; anything else that is thrown is reported as a
      // lost connection.
      setError(failure instanceof ApiFailure ? 'Kaydedilemedi. Tekrar dene.' : 'İnternet bağlantısı yok.');
    }
    // Reached after success and failure alike, because the `catch` doesn't rethrow.
    setSaving(false);
  }

  return { gender, setGender, city, setCity, saving, error, save };
}

const styles = StyleSheet.create({
  genders: { flexDirection: 'row', gap: spacing.md },
  gender: {
    flex: 1,
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.md,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  genderOn: { borderColor: colors.primary, backgroundColor: colors.primary },
  genderText: { color: colors.text, fontSize: 16, fontWeight: '700' },
  genderTextOn: { color: '#FFFFFF' },
});
