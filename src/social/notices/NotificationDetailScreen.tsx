/*
 * Shows the notice that arrives in the route's parameters and marks it as read when it opens. The
 * notice isn't looked up in the store, so the page draws exactly what the caller passed. The card
 * avoids showing the same text or image twice, and offers a button if the notice leads somewhere.
 * actionOf picks the button's label, while openNotice does the navigation.
 */
import { useEffect } from 'react';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import { noticeSubjectOf } from '../../core/noticeKinds';
import { openNotice } from '../../core/start/openNotice';
import { useAppStore } from '../../core/store';
import { markNoticeRead } from '../../core/store/noticeList';
import type { Notice } from '../../core/store/records';
import { ScalePress } from '../../ui/Buttons';
import { column } from '../../ui/column';
import { useAppSafeArea } from '../../ui/insets';
import type { PageHeaderNavigationProp } from '../../ui/PageHeader';
import { useBottomInset } from '../../ui/pillInset';
import { colors, radii, spacing } from '../../ui/theme';
import { NoticeAgeText } from './NoticeAgeText';
import { NoticeHeader } from './NoticeHeader';
import { NoticePicture, noticeName } from './NoticePicture';

interface NotificationDetailScreenProps {
  navigation: PageHeaderNavigationProp;
  /**
   * Both levels are optional; without an item, the page shows its header alone and marks nothing.
   */
  route: { params?: { item?: Notice } };
}

/** One notice in full. */
export function NotificationDetailScreen({ navigation, route }: NotificationDetailScreenProps) {
  const item = route.params?.item;
  const id = item?.id;
  // Depends on the id rather than the item, so a new object for the same notice doesn't send the
  // request again. The page doesn't wait for the result.
  useEffect(() => {
    if (id) void markNoticeRead(useAppStore, id);
  }, [id]);
  return (
    <View style={styles.screen}>
      <NoticeHeader title="Bildirim" navigation={navigation} />
      {item ? <NoticeCard notice={item} /> : null}
    </View>
  );
}

function NoticeCard({ notice }: { notice: Notice }) {
  const { title, body, createdAt, imageUrl, actorAvatar } = notice;
  const { left, right } = useAppSafeArea();
  const end = useBottomInset();
  const name = noticeName(notice);
  const action = actionOf(notice);
  // Without an actorName, the heading is already the title, so the card leaves the title out. If
  // the body is empty too, the title appears there after all, so that the card has some text. The
  // large photo is left out if it is the same address as the avatar shown above.
  return (
    <ScrollView
      contentContainerStyle={[
        styles.content,
        { paddingLeft: left + spacing.lg, paddingRight: right + spacing.lg, paddingBottom: end + spacing.xl },
      ]}
    >
      <View style={styles.hero}>
        <NoticePicture notice={notice} size={96} logo={72} />
        <Text style={styles.name}>{name}</Text>
        <NoticeAgeText time={createdAt} style={styles.when} />
      </View>
      <View style={styles.card}>
        {title && title !== name ? <Text style={styles.title}>{title}</Text> : null}
        <Text style={styles.body}>{body || title}</Text>
        {imageUrl && imageUrl !== actorAvatar ? (
          <Image source={{ uri: imageUrl }} resizeMode="cover" style={styles.photo} />
        ) : null}
      </View>
      {action ? (
        <ScalePress onPress={() => openNotice(notice)} style={styles.action}>
          <Text style={styles.actionText}>{action}</Text>
        </ScalePress>
      ) : null}
    </ScrollView>
  );
}

/** Returns the label of the button below the notice, or null for no button. */
function actionOf({ refId, kind, screen }: Notice): string | null {
  // A reference to a chat, such as "c:1" or "a:7", decides before the kind does, so a notice of
  // any kind with such a reference leads to the chat.
  if (/^[ca]:/.test(refId)) return 'Sohbete git';
  const subject = noticeSubjectOf(kind);
  // A table or player without a refId can't be opened, so it falls through to the last line, where
  // a screen may still give the notice a button.
  if (subject === 'table' && refId) return 'Masaya katıl';
  if (subject === 'player' && refId) return 'Profile git';
  return screen ? 'Sayfayı aç' : null;
}

/**
 * “content” spreads the shared column style first; the paddings that depend on the insets are
 * added in NoticeCard, because they aren't known here.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  content: { ...column, gap: spacing.lg, paddingTop: spacing.lg },
  hero: { alignItems: 'center', gap: 4 },
  name: { marginTop: 10, color: colors.text, fontSize: 21, fontWeight: '800', textAlign: 'center' },
  when: { color: colors.textMuted, fontSize: 13 },
  card: { gap: 10, padding: spacing.lg, borderRadius: radii.lg, backgroundColor: colors.surface },
  title: { color: colors.text, fontSize: 16, fontWeight: '800' },
  body: { color: colors.text, fontSize: 15, lineHeight: 22 },
  photo: { width: '100%', height: 180, borderRadius: 12, backgroundColor: colors.border },
  action: { alignItems: 'center', paddingVertical: 15, borderRadius: radii.lg, backgroundColor: colors.primary },
  actionText: { color: '#FFFFFF', fontSize: 15.5, fontWeight: '800' },
});
