/*
 * Lets players edit their profile in two independent ways. The name, province and bio are drafts
 * that reach the service together when "Kaydet" is pressed, while a photo is uploaded or reset
 * straight away. Both pass the service's answers to the store, and the page shows the store's
 * values wherever nothing newer is at hand. If a change fails, the player's record is checked for
 * it before an error is shown. Answers that arrive after a sign-out cause no message.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, TextInput, View } from 'react-native';
import { CityPickerField } from '../account/ProvincePicker';
import { AppAlert } from '../core/alert';
import { isPlaceholderAvatar, resolveAvatarUrl } from '../core/avatarAddress';
import { canPassForSupportName, isGuestName } from '../core/guestTexts';
import { api } from '../core/service/api';
import { ApiFailure, refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { checkFailedChange, profileResponseReceiver } from '../core/store/ownProfile';
import type { User } from '../core/store/records';
import { sameData } from '../core/store/sameData';
import { ApprovalNotice } from '../ui/ApprovalNotice';
import { Avatar } from '../ui/Avatar';
import { AvatarPreviewModal } from '../ui/AvatarPreviewModal';
import { ScalePress } from '../ui/Buttons';
import { FormScroll } from '../ui/keyboard';
import { goBackOrToMain, HeaderTextButton, PageHeader, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { Pressable } from '../ui/Pressable';
import { colors, radii, spacing } from '../ui/theme';
import { useDraftUntilLeft } from '../ui/useDraft';
import { usePending } from '../ui/usePending';
import { usePhotoUpload } from '../ui/usePhotoUpload';
import { formStyles } from './formStyles';
import { usePageColumnStyle } from './pageColumn';

/**
 * Reads the state at the moment of the call and doesn't subscribe, which suits handlers that run
 * long after a render.
 */
const get = useAppStore.getState;

/**
 * Saving needs to know whether the page is still in front before it navigates back.
 */
interface EditNavigation extends PageHeaderNavigationProp {
  isFocused(): boolean;
}

/** Edits the name, province, bio and photo. A new photo is uploaded at once. "Kaydet" saves the rest. */
export function ProfileEditScreen({ navigation }: { navigation: EditNavigation }) {
  const column = usePageColumnStyle({ maxWidth: 560, below: 48 });
  // Shown but not editable here. If it is missing or 0, the field is empty.
  const age = useAppStore(({ user }) => user.age);
  const isGuest = useAppStore(({ user }) => user.isGuest === true);
  const photo = usePhoto();
  // The save button is disabled while either the form is being saved or a photo is being changed.
  const form = useProfileForm(navigation);

  return (
    <View style={styles.screen}>
      <PageHeader title="Profili Düzenle" navigation={navigation}>
        <HeaderTextButton
          title={form.saving ? '…' : 'Kaydet'}
          label="Kaydet"
          disabled={form.saving || photo.busy}
          onPress={() => void form.save()}
        />
      </PageHeader>
      <FormScroll keyboardDismissMode="on-drag" contentContainerStyle={column}>
        <PhotoBlock {...photo} />

        <View style={styles.block}>
          <Text style={formStyles.label}>İsim</Text>
          <TextInput
            accessibilityLabel="İsim"
            value={form.name}
            onChangeText={form.setName}
            editable={!isGuest}
            maxLength={24}
            autoCapitalize="words"
            autoCorrect={false}
            returnKeyType="done"
            style={[formStyles.field, isGuest && formStyles.locked]}
          />
          {isGuest ? (
            <Text style={formStyles.hint}>
              Misafir adı değiştirilemez. Google ya da Facebook ile giriş yapınca adın oradan gelir.
            </Text>
          ) : null}
        </View>

        <View style={styles.block}>
          <Text style={formStyles.label}>İl</Text>
          <CityPickerField value={form.city} onChange={form.setCity} />
        </View>

        <View style={styles.block}>
          <Text style={formStyles.label}>Yaş</Text>
          <TextInput
            accessibilityLabel="Yaş"
            value={age ? String(age) : ''}
            editable={false}
            style={[formStyles.field, formStyles.locked]}
          />
          <Text style={formStyles.hint}>
            Yaşın kayıtta verdiğin doğum tarihinden hesaplanır. Doğum tarihini değiştirmek için Destek'e yaz.
          </Text>
        </View>

        <View style={styles.block}>
          <Text style={formStyles.label}>Bio</Text>
          <TextInput
            accessibilityLabel="Bio"
            value={form.bio}
            onChangeText={form.setBio}
            multiline
            textAlignVertical="top"
            style={[formStyles.field, styles.bio]}
          />
        </View>
      </FormScroll>
    </View>
  );
}

/**
 * Holds the three drafts and saves them together. The fields are checked locally first, so a
 * mistake costs no request.
 */
function useProfileForm(navigation: EditNavigation) {
  // Accounts without a bio get an empty text, so the field and the trimming below always have a
  // string to work with.
  const { id, name: currentName, city: currentCity, bio: currentBio = '' } = useAppStore(({ user }) => user);
  // A field that the player hasn't edited always shows the store's current value. That value can change while the page
  // is open, because the player may reopen the page while their last change is still in flight.
  const [name, setName] = useDraftUntilLeft(id, 'new-name', currentName);
  const [city, setCity] = useDraftUntilLeft(id, 'new-city', currentCity);
  const [bio, setBio] = useDraftUntilLeft(id, 'bio', currentBio);

  const [saving, save] = usePending(async () => {
    // Taken from the store when the player saves, not from the last render, so the name is
    // compared with the current one.
    const { user } = get();
    // Guests send their stored name unchanged, whatever the draft contains. The rest is sent
    // without surrounding spaces: ' Ayşe ' becomes 'Ayşe', and a bio of spaces becomes empty.
    const changes = { name: user.isGuest ? user.name : name.trim(), city: city.trim(), bio: bio.trim() };
    const mistake = mistakeIn(changes, user.name, user.isGuest === true);
    if (mistake) return AppAlert.alert('Hata', mistake);

    // Must come before the request, because it ties the answer to the player who is signed in now.
    const { applyResponse, isStillSignedIn } = profileResponseReceiver();
    try {
      // Puts the changes over the record and compares the result with the record itself. They are
      // the same only if the changes are already in it. With 'İzmir' in the changes and 'Ankara'
      // in the record they differ, so the failed request really changed nothing.
      const isSaved = (one: User) => sameData({ ...one, ...changes }, one);
      const answer = await api.updateMe(changes).catch((error) => checkFailedChange(error, isSaved));
      // An answer that isn't applied ends the save without a message and without leaving the page.
      if (!applyResponse(answer)) return;
      AppAlert.alert('Kaydedildi', 'Profilin güncellendi.');
      // The player may have left the page by now.
      if (navigation.isFocused()) goBackOrToMain(navigation);
    } catch (error) {
      if (!isStillSignedIn()) return;
      // The service may reject a name that passed the local check. It gets the same explanation;
      // other failures are told apart by whether they are an ApiFailure or are put down to the
      // connection.
      if (refusalOf(error)?.says('name_reserved')) AppAlert.alert('Hata', RESERVED_NAME_TEXT);
      else
        AppAlert.alert(
          'Kaydedilemedi',
          error instanceof ApiFailure ? 'Bir sorun oldu. Tekrar dene.' : 'İnternet bağlantısı yok. Tekrar dene.',
        );
    }
  });

  return { name, setName, city, setCity, bio, setBio, saving, save };
}

/**
 * Shared by the local check and the service's refusal, so the player reads the same sentence in
 * both cases.
 */
const RESERVED_NAME_TEXT = '"Misafir" ile başlayan adlar misafir hesaplarına ayrıldı.';

/**
 * Returns the first mistake as a sentence for the player, or an empty text if there is none. It
 * expects trimmed values, since 'A ' would otherwise pass as two characters.
 */
function mistakeIn({ name, city }: { name: string; city: string }, currentName: string, isGuest: boolean): string {
  if (name.length < 2) return 'İsim en az 2 karakter olmalı.';
  // A name that hasn't changed skips this check and the next. Players who already have such a name
  // can still save a new bio or province.
  if (!isGuest && name !== currentName && isGuestName(name)) return RESERVED_NAME_TEXT;
  if (name !== currentName && canPassForSupportName(name)) return '"Pavra Destek" adı destek ekibine ayrıldı.';
  return city ? '' : 'İl seçmelisin.';
}

/**
 * Combines uploading and resetting into one state for the photo block. The address shown can come
 * from three places, as the service sometimes answers an upload with just an address and not the
 * whole record.
 */
function usePhoto() {
  const user = useAppStore((state) => state.user);
  /** Address of the new photo if the response contained only that, and not the player's record. Otherwise empty. */
  const [newAddress, setNewAddress] = useState('');
  const upload = usePhotoUpload(api.uploadAvatar, { circle: true, title: 'Profil fotoğrafı' });
  // If the upload yields nothing, the address stays as it was. An answer with the player's record
  // clears it, so the store's photo shows. Otherwise the pending address is taken, or failing that
  // the final one.
  const change = async () => {
    const answer = await upload.add();
    if (answer) setNewAddress(answer.user ? '' : answer.pendingAvatar || answer.avatarUrl || '');
  };

  const [resetting, reset] = usePending(async () => {
    const { applyResponse, isStillSignedIn } = profileResponseReceiver();
    try {
      // Both conditions are needed: a photo still waiting for approval would replace the
      // placeholder later.
      const isReset = (one: User) => !one.pendingAvatar && isPlaceholderAvatar(one.avatarUrl);
      applyResponse(await api.resetAvatar().catch((error) => checkFailedChange(error, isReset)));
      // The local address takes precedence over the store. If it stayed, the page would go on
      // showing the uploaded photo after the reset.
      setNewAddress('');
    } catch {
      if (isStillSignedIn()) AppAlert.alert('Hata', 'Varsayılana dönülemedi. Tekrar dene.');
    }
  });

  const askReset = () =>
    AppAlert.alert('Varsayılan fotoğraf', 'Profil fotoğrafını varsayılana döndürmek istiyor musun?', [
      { text: 'Vazgeç', style: 'cancel' },
      { text: 'Döndür', onPress: () => void reset() },
    ]);

  // The newest source wins: first the address from the last upload, then the photo awaiting
  // approval, then the current one. The notice depends on the store's record alone. Uploading and
  // resetting share one busy flag, so neither can be started while the other runs.
  return {
    address: newAddress || user.pendingAvatar || resolveAvatarUrl(user),
    isPending: Boolean(user.pendingAvatar),
    busy: upload.busy || resetting,
    change,
    askReset,
  };
}

/**
 * Takes its properties straight from the result of usePhoto, so a field added there is available
 * here too. Enlarging stays possible while a change is running, as it only displays the address.
 */
function PhotoBlock({ address, isPending, busy, change, askReset }: ReturnType<typeof usePhoto>) {
  const [isLarge, setLarge] = useState(false);
  return (
    <View style={styles.photo}>
      <ScalePress accessibilityLabel="Profil fotoğrafını büyüt" onPress={() => setLarge(true)}>
        <Avatar uri={address} size={96} />
      </ScalePress>
      <ScalePress
        accessibilityLabel="Profil fotoğrafını değiştir"
        disabled={busy}
        onPress={() => void change()}
        style={styles.change}
      >
        {busy ? (
          <ActivityIndicator color="#FFFFFF" />
        ) : (
          <Text style={styles.changeText}>Profil fotoğrafını değiştir</Text>
        )}
      </ScalePress>
      <Pressable accessibilityRole="button" disabled={busy} hitSlop={8} onPress={askReset} style={busy && styles.off}>
        <Text style={styles.reset}>Varsayılana döndür</Text>
      </Pressable>
      {isPending ? (
        <ApprovalNotice body="Yeni profil fotoğrafın admin onayına sunuldu. Onaylanınca bildirim alacaksın ve herkese görünecek." />
      ) : null}
      <AvatarPreviewModal visible={isLarge} uri={address} onClose={() => setLarge(false)} />
    </View>
  );
}

/**
 * The bio has a minimum height and no fixed one, so the field may grow with its text.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  photo: { alignItems: 'center', gap: spacing.md },
  change: {
    minWidth: 240,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    borderRadius: radii.pill,
    backgroundColor: colors.primaryDark,
  },
  changeText: { color: '#FFFFFF', fontSize: 14, fontWeight: '800' },
  reset: { paddingVertical: 6, color: colors.textMuted, fontSize: 14, fontWeight: '700' },
  off: { opacity: 0.45 },
  block: { gap: spacing.sm },
  bio: { minHeight: 90, paddingTop: 12, paddingBottom: 12, lineHeight: 22 },
});
