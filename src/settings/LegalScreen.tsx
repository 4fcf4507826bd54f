/*
 * Looks up an agreement by the name in the route and shows its title in the header and its text in
 * a scrolling card.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { LEGAL_URLS } from '../core/buildConfig';
import { PageHeader, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { colors, radii, spacing } from '../ui/theme';
import { legalDocument } from './legalDocuments';
import { usePageColumnStyle } from './pageColumn';

/**
 * The parameters and the name in them are both optional, so the page can be opened without either.
 * The lookup then receives undefined.
 */
interface LegalScreenProps {
  navigation: PageHeaderNavigationProp;
  route: { params?: { doc?: string } };
}

/** Shows an agreement that is built into the app, so it needs no connection. */
export function LegalScreen({ navigation, route }: LegalScreenProps) {
  // The lookup gets the address of the terms as well as the name. Its body is rendered as one
  // piece of text, so line breaks in it are the only structure the reader sees.
  const { title, body } = legalDocument(route.params?.doc, LEGAL_URLS.terms);
  const column = usePageColumnStyle({ maxWidth: 760, below: 40 });
  return (
    <View style={styles.screen}>
      <PageHeader title={title} navigation={navigation} />
      <ScrollView contentContainerStyle={column}>
        <View style={styles.card}>
          <Text style={styles.body}>{body}</Text>
        </View>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  card: { padding: spacing.lg, borderRadius: radii.xl, backgroundColor: colors.surface },
  body: { color: colors.text, fontSize: 13.5, lineHeight: 21 },
});
