/*
 * Shows two switches, one for hiding the age and one for hiding the online status. The store is
 * the single source of their positions: a switch reads its preference there and a change goes
 * through savePrivacyPref, with no copy kept in the page.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAppStore } from '../core/store';
import { savePrivacyPref } from '../core/store/servedPrefs';
import { PageHeader, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { colors } from '../ui/theme';
import { usePageColumnStyle } from './pageColumn';
import { SettingsSection, SwitchRow } from './SettingsRow';

/** Settings for what others can see of the player. */
export function PrivacyScreen({ navigation }: { navigation: PageHeaderNavigationProp }) {
  // Comparing with true turns a preference that was never set into false, so the switch is off and
  // always gets a boolean.
  const hideAge = useAppStore((state) => state.prefs.hideAge === true);
  const hideOnline = useAppStore((state) => state.prefs.hideOnline === true);
  const column = usePageColumnStyle();
  // The handlers don't wait for the saving. The names they pass must match the preferences read
  // above, or a switch would save one setting and show another.
  return (
    <View style={styles.screen}>
      <PageHeader title="Gizlilik" navigation={navigation} />
      <ScrollView contentContainerStyle={column}>
        <SettingsSection>
          <SwitchRow
            label="Yaşı gizle"
            hint="Profilinde yaş görünmez"
            value={hideAge}
            onChange={(on) => void savePrivacyPref('hideAge', on)}
          />
          <SwitchRow
            label="Çevrimiçi durumunu gizle"
            hint="Keşfet’te çevrimdışı görünürsün"
            value={hideOnline}
            onChange={(on) => void savePrivacyPref('hideOnline', on)}
          />
        </SettingsSection>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: colors.bg } });
