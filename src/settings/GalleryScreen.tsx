/*
 * Shows the player's photos in a grid, with ways to add one, open it large, delete it or propose
 * it as the profile photo. The grid is computed from the user record in the store, so a change
 * shows up once a response has been applied there. Deleting and choosing follow the same path: a
 * dialog, a request, a check of the record if the request failed, then closing the preview. Photos
 * are identified by their address throughout, which lets a late response close the right preview
 * and no other.
 */
import { memo, useCallback, useState } from 'react';
import { ActivityIndicator, FlatList, Image, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { AppAlert } from '../core/alert';
import { api } from '../core/service/api';
import { refusalOf } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { checkFailedChange, profileResponseReceiver } from '../core/store/ownProfile';
import type { User } from '../core/store/records';
import { AppModal } from '../ui/AppModal';
import { ApprovalNotice } from '../ui/ApprovalNotice';
import { ScalePress } from '../ui/Buttons';
import { column, useColumnWidth } from '../ui/column';
import { useAppSafeArea } from '../ui/insets';
import { LineIcon } from '../ui/LineIcon';
import { HeaderTextButton, PageHeader, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { Pressable } from '../ui/Pressable';
import { useBottomInset } from '../ui/pillInset';
import { colors, radii, spacing } from '../ui/theme';
import { usePhotoUpload } from '../ui/usePhotoUpload';

/**
 * Used for the list and for the cell size. Both must agree, or the rows won't fill the width.
 */
const COLUMNS = 3;
const GAP = 6;
/**
 * The list's padding and the cell size both subtract this from each side, so a change has to go
 * through this constant.
 */
const SIDE_MARGIN = spacing.lg;

interface Photo {
  url: string;
  /** Whether the photo is waiting for approval. Other players don't see it yet. */
  pending: boolean;
}

/**
 * Returns the photos of the gallery, those waiting for approval first. Leaves out the profile photo, which is shown
 * elsewhere.
 */
export function galleryOf({ photos, pendingPhotos = [], avatarUrl }: User): Photo[] {
  // Skips entries that aren't text or are blank, and compares without surrounding spaces. With the
  // profile photo 'a', the photos ['a ', ' ', 'b'] and the pending photo 'c', the result is 'c' as
  // pending, then 'b'. The addresses themselves are returned untrimmed, so they still match the
  // record when one is sent back for deletion.
  const shown = photos.filter((url) => typeof url === 'string' && url.trim() && url.trim() !== avatarUrl.trim());
  return [...pendingPhotos.map((url) => ({ url, pending: true })), ...shown.map((url) => ({ url, pending: false }))];
}

/** Lets players add and delete photos, and make one their profile photo. */
export function GalleryScreen({ navigation }: { navigation: PageHeaderNavigationProp }) {
  const user = useAppStore((state) => state.user);
  const width = useColumnWidth();
  const { left, right } = useAppSafeArea();
  const end = useBottomInset();
  const { busy, add } = usePhotoUpload(api.uploadGallery, { title: 'Galeriye fotoğraf ekle' });
  // Address of the photo shown large. While it is empty, no preview is rendered.
  const [openUrl, setOpenUrl] = useState('');
  // The photo closes only if it is still the open one. Another may be open by the time the service responds.
  const close = useCallback((url: string) => setOpenUrl((shown) => (shown === url ? '' : shown)), []);
  // Keeps its identity between renders, like the close callback it depends on. A new function on
  // each render would make every memoized cell render again.
  const remove = useCallback((url: string) => askToDelete(url, close), [close]);
  // What is left after the insets, both margins and the gaps between the columns is split evenly.
  // For example, a width of 390 without insets and with margins of 16 leaves 390 - 32 - 12 = 346,
  // so a cell is about 115.3 wide.
  const cellSize = (width - left - right - 2 * SIDE_MARGIN - (COLUMNS - 1) * GAP) / COLUMNS;
  // This builds new objects on each render. The cells don't notice, because they receive the
  // address and the pending flag as separate plain values.
  const photos = galleryOf(user);

  return (
    <View style={styles.screen}>
      <PageHeader title="Galeri" navigation={navigation}>
        <HeaderTextButton title="+ Ekle" label="Fotoğraf ekle" disabled={busy} onPress={() => void add()}>
          {busy ? <ActivityIndicator color={colors.primary} /> : null}
        </HeaderTextButton>
      </PageHeader>
      <FlatList
        data={photos}
        keyExtractor={({ url }) => url}
        numColumns={COLUMNS}
        columnWrapperStyle={styles.row}
        contentContainerStyle={[
          styles.list,
          { paddingBottom: end + 32, paddingLeft: left + SIDE_MARGIN, paddingRight: right + SIDE_MARGIN },
        ]}
        ListHeaderComponent={
          <View style={styles.head}>
            {user.pendingAvatar || user.pendingPhotos?.length ? <ApprovalNotice /> : null}
            <ScalePress
              accessibilityLabel="Fotoğraf ekle"
              activeScale={0.98}
              disabled={busy}
              onPress={() => void add()}
              style={styles.add}
            >
              {busy ? (
                <ActivityIndicator color={colors.primary} />
              ) : (
                <>
                  <LineIcon size={26} color={colors.primary} strokeWidth={2.6} d="M12 5 V19 M5 12 H19" />
                  <Text style={styles.addText}>Fotoğraf ekle</Text>
                </>
              )}
            </ScalePress>
          </View>
        }
        ListEmptyComponent={<Text style={styles.empty}>Henüz fotoğraf yok — yukarıdan ekle</Text>}
        renderItem={({ item }) => (
          <Cell url={item.url} pending={item.pending} size={cellSize} onOpen={setOpenUrl} onDelete={remove} />
        )}
      />
      {openUrl ? <Preview url={openUrl} onClose={close} onDelete={remove} /> : null}
    </View>
  );
}

/**
 * The callbacks take the address, so one function serves all cells and no closure per photo is
 * needed in the list.
 */
interface CellProps extends Photo {
  size: number;
  onOpen: (url: string) => void;
  onDelete: (url: string) => void;
}

/**
 * Renders again only if one of its props changes, which spares the images while a preview opens or
 * an upload runs. The cross is a sibling of the photo's button, not a child, so the two have
 * separate press handlers. A long press on the photo asks for the deletion as well.
 */
const Cell = memo(function Cell({ url, pending, size, onOpen, onDelete }: CellProps) {
  return (
    <View style={{ width: size, height: size }}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={pending ? 'Onay bekleyen fotoğrafı aç' : 'Fotoğrafı aç'}
        onPress={() => onOpen(url)}
        onLongPress={() => onDelete(url)}
        style={styles.cell}
      >
        <Image source={{ uri: url }} resizeMethod="resize" style={styles.photo} />
        {pending ? (
          <View style={styles.band}>
            <Text numberOfLines={1} style={styles.bandText}>
              Onay bekliyor
            </Text>
          </View>
        ) : null}
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Fotoğrafı sil"
        hitSlop={8}
        onPress={() => onDelete(url)}
        style={styles.cross}
      >
        <Text style={styles.crossText}>✕</Text>
      </Pressable>
    </View>
  );
});

/**
 * Both callbacks receive the address, so the screen can tell which photo a late answer belongs to.
 */
interface PreviewProps {
  url: string;
  onClose: (url: string) => void;
  onDelete: (url: string) => void;
}

/**
 * Shows one photo large. It has no state of its own: it disappears when the screen clears the open
 * address, which after a deletion or a choice happens only once that has succeeded. The photo gets
 * 65 % of the window height, such as 520 of 800, which leaves room for the buttons below.
 */
function Preview({ url, onClose, onDelete }: PreviewProps) {
  const { height } = useWindowDimensions();
  const { top } = useAppSafeArea();
  const close = () => onClose(url);
  return (
    <AppModal animationType="fade" onBack={close}>
      <View accessibilityViewIsModal style={styles.preview}>
        <Image source={{ uri: url }} resizeMode="contain" style={{ width: '100%', height: 0.65 * height }} />
        <View style={styles.choices}>
          <ScalePress onPress={() => askToMakeAvatar(url, onClose)} style={styles.choice}>
            <Text style={styles.choiceText}>Profil yap</Text>
          </ScalePress>
          <ScalePress onPress={() => onDelete(url)} style={[styles.choice, styles.danger]}>
            <Text style={styles.choiceText}>Sil</Text>
          </ScalePress>
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Kapat"
          hitSlop={12}
          onPress={close}
          style={[styles.close, { top: top + 16 }]}
        >
          <Text style={styles.closeText}>✕</Text>
        </Pressable>
      </View>
    </AppModal>
  );
}

/**
 * The callback is handed on to the deletion and runs after a success. Cancelling or failing leaves
 * an open preview as it is.
 */
function askToDelete(url: string, done: (url: string) => void) {
  AppAlert.alert('Fotoğrafı sil', 'Bu fotoğrafı galeriden kaldırmak istiyor musun?', [
    { text: 'Vazgeç', style: 'cancel' },
    { text: 'Sil', style: 'destructive', onPress: () => void deletePhoto(url, done) },
  ]);
}

/**
 * Deletes the photo and passes the service's answer to the store. If the request fails, the record
 * decides whether the photo has gone nonetheless, so a lost response needn't end in an error
 * message.
 */
async function deletePhoto(url: string, done: (url: string) => void) {
  // Obtained before the request, so that the answer is matched to the player who asked for the
  // deletion.
  const { applyResponse, isStillSignedIn } = profileResponseReceiver();
  try {
    // Looks at the pending photos and the shown ones together. The photo counts as gone when it is
    // in neither group.
    const isGone = (user: User) => galleryOf(user).every((photo) => photo.url !== url);
    // The inner catch covers just the request. What the check resolves to is applied like an
    // ordinary answer, and if it rejects, the outer catch reports the failure. If the answer isn't
    // applied, the preview stays as it is and nothing is reported.
    if (applyResponse(await api.deleteGalleryPhoto(url).catch((error) => checkFailedChange(error, isGone)))) done(url);
  } catch (error) {
    // The player who asked is no longer there, so the message would reach the wrong person or
    // nobody.
    if (!isStillSignedIn()) return;
    // The service responds with a sentence for the player or with an error code, which contains no spaces.
    const text = refusalOf(error)?.text ?? '';
    // A text such as 'photo_locked' would have no space and give way to the general sentence, as
    // would a failure without a refusal. A text with a space is shown as it came.
    AppAlert.alert('Hata', text.includes(' ') ? text : 'Silinemedi. Tekrar dene.');
  }
}

function askToMakeAvatar(url: string, done: (url: string) => void) {
  AppAlert.alert('Profil fotoğrafı', 'Bu fotoğrafı profil fotoğrafın yapalım mı?', [
    { text: 'Vazgeç', style: 'cancel' },
    { text: 'Yap', onPress: () => void makeAvatar(url, done) },
  ]);
}

/**
 * Works like the deletion, except that a success also brings a message, because the photo still
 * has to be approved. The service's own wording isn't shown on failure.
 */
async function makeAvatar(url: string, done: (url: string) => void) {
  const { applyResponse, isStillSignedIn } = profileResponseReceiver();
  try {
    // After a failed request, the photo counts as chosen whether the record already uses it or
    // holds it for approval.
    const isChosen = ({ avatarUrl, pendingAvatar }: User) => url === avatarUrl || url === pendingAvatar;
    if (!applyResponse(await api.updateMe({ avatarUrl: url }).catch((error) => checkFailedChange(error, isChosen))))
      return;
    // Closes the preview if this photo is still the open one. If the player has opened another by
    // now, that one stays.
    done(url);
    AppAlert.alert(
      'Admin onayına sunuldu',
      'Bu fotoğraf profil fotoğrafı olarak incelenecek. Onaylanınca bildirim alacaksın.',
    );
  } catch {
    if (isStillSignedIn()) AppAlert.alert('Hata', 'Profil fotoğrafı ayarlanamadı. Tekrar dene.');
  }
}

/**
 * The list and its rows use the same gap, so the distances between photos are equal in both
 * directions. The cell hides its overflow, which gives the photo and the band across its bottom
 * the rounded corners. The cross is positioned against the outer view and therefore isn't clipped.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  list: { ...column, gap: GAP, paddingTop: spacing.sm },
  row: { gap: GAP },
  head: { gap: spacing.md, marginBottom: spacing.sm },
  add: {
    height: 88,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    borderWidth: 2,
    borderStyle: 'dashed',
    borderColor: '#C4CEDD',
    borderRadius: radii.lg,
    backgroundColor: colors.surface,
  },
  addText: { color: colors.text, fontSize: 14, fontWeight: '700' },
  empty: { paddingVertical: 40, color: colors.textMuted, fontSize: 14, textAlign: 'center' },
  cell: { flex: 1, overflow: 'hidden', borderWidth: 0, borderRadius: radii.md, backgroundColor: '#DDE4EF' },
  photo: { width: '100%', height: '100%' },
  band: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    left: 0,
    paddingVertical: 4,
    backgroundColor: 'rgba(18, 28, 51, 0.78)',
  },
  bandText: { color: '#FFFFFF', fontSize: 11, fontWeight: '800', textAlign: 'center' },
  cross: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: 'rgba(18, 28, 51, 0.78)',
  },
  crossText: { color: '#FFFFFF', fontSize: 12, lineHeight: 15, fontWeight: '800' },

  preview: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 20,
    backgroundColor: 'rgba(4, 8, 16, 0.96)',
  },
  choices: { flexDirection: 'row', gap: spacing.md },
  choice: {
    minWidth: 130,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.pill,
    backgroundColor: 'rgba(255, 255, 255, 0.18)',
  },
  danger: { backgroundColor: '#DC2626' },
  choiceText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
  close: {
    position: 'absolute',
    right: 20,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: 'rgba(255, 255, 255, 0.18)',
  },
  closeText: { color: '#FFFFFF', fontSize: 18, lineHeight: 22, fontWeight: '700' },
});
