/*
 * Shows the main settings page as a column of cards and applies the player's choices. The screen
 * reads the locale once and hands a bound text lookup to the profile card and the account section,
 * while the smaller parts subscribe to the bits of the store they show. A switch shows the stored
 * preference rather than its own state: a tap goes through savePref to one of two save functions,
 * and the new value comes back through the store. Other rows navigate, open a legal page or open a
 * sheet or dialog. Calls have their own source of state and don't pass through savePref.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { type AccountLinkNavigation, openAccountLink } from '../account/guestGate';
import { openLegalPage } from '../account/LegalLink';
import { useLogout } from '../account/logout';
import { AppAlert } from '../core/alert';
import { useCallConfig } from '../core/callConfig';
import { deviceProfile, type PerfMode, setPerfMode } from '../core/device';
import { ownPropertyOf } from '../core/lookup';
import type { RootStackParamList, RouteName } from '../core/routes';
import { disablePush, enablePush } from '../core/start/push';
import { useAppStore } from '../core/store';
import { buzz, saveAppPrefs } from '../core/store/prefs';
import { type AppPrefs, NOTIFY_PREFS, type PrivacyPref } from '../core/store/prefsRecord';
import { saveNotifyPref } from '../core/store/servedPrefs';
import { localeMeta, type TextKey, t } from '../core/texts';
import { upperTr } from '../core/turkish';
import { openAppSettings } from '../platform/links';
import { Avatar } from '../ui/Avatar';
import { AppLogo, PrimaryButton, ScalePress } from '../ui/Buttons';
import { goBackOrToMain, PageHeader, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { usePerfMode } from '../ui/reducedMotion';
import { colors, radii, rankLabel, spacing } from '../ui/theme';
import { useCallPrefs } from '../voice/callPrefs';
import { LanguageSheet } from './LanguageSheet';
import { usePageColumnStyle } from './pageColumn';
import { Row, SettingsSection, SwitchRow } from './SettingsRow';

/**
 * Keeps the route names whose params may be undefined. A route that requires params maps to never
 * and so drops out of the union, which makes opening it without params a type error.
 */
type RouteWithoutParams = {
  [Name in RouteName]: undefined extends RootStackParamList[Name] ? Name : never;
}[RouteName];

/**
 * The separate overload for LoginSheet ties that route to its params. 'Profil' is named
 * explicitly, so it is accepted without params whatever RootStackParamList says about it.
 */
interface SettingsNavigation extends PageHeaderNavigationProp, AccountLinkNavigation {
  navigate(route: RouteWithoutParams | 'Profil'): void;
  navigate(route: 'LoginSheet', params: RootStackParamList['LoginSheet']): void;
}

/**
 * The preferences that a PrefRow may switch. The locale has to stay out, because it holds a
 * language code and savePref writes a boolean.
 */
type SwitchName = Exclude<keyof AppPrefs, PrivacyPref | 'locale' | 'onboardingSeen'>;

const MODE_LABELS: Record<PerfMode, string> = { auto: 'Otomatik', lite: 'Hafif', full: 'Tam' };

/**
 * Saves one switch by one of two ways: names listed in NOTIFY_PREFS go to saveNotifyPref, the
 * others to saveAppPrefs. A preference added to that list therefore changes its way of saving
 * without a change here. The result is returned so that callers can wait for the save before they
 * act on it.
 */
const savePref = async (pref: SwitchName, on: boolean) => {
  // `find` returns the element with the list's own type, which saveNotifyPref can take; `includes`
  // would give a boolean and leave `pref` with its wider type.
  const notifyPref = NOTIFY_PREFS.find((name) => name === pref);
  if (notifyPref) return saveNotifyPref(notifyPref, on);
  const change: Partial<AppPrefs> = { [pref]: on };
  return saveAppPrefs(change);
};

/** The player's settings, such as sounds, notifications and the language. */
export function SettingsScreen({ navigation }: { navigation: SettingsNavigation }) {
  // `||` rather than `??`, so that an empty locale also falls back to Turkish.
  const locale = useAppStore((state) => state.prefs.locale) || 'tr';
  // The sheet is mounted just while this is true, so it starts with fresh state each time it
  // opens.
  const [choosesLanguage, setChoosesLanguage] = useState(false);
  const column = usePageColumnStyle();
  // One hook serves both ends of the page: `needsLink` shows the linking row in the account
  // section, and `confirmLogout` runs from the button at the bottom, which leaves the page through
  // its `after` callback.
  const { needsLink, confirmLogout } = useLogout(navigation);
  const text = (key: TextKey) => t(key, locale);
  // Turkish needs its own upper case: plain toUpperCase turns "bildirim" into "BILDIRIM", while
  // the correct form is "BİLDİRİM". Other languages must not get the dotted capital, hence the
  // check of the code.
  const title = (key: TextKey) => (localeMeta(locale).code === 'tr' ? upperTr(text(key)) : text(key).toUpperCase());
  // Returns a handler instead of navigating, so calling it while rendering is harmless; the
  // navigation happens on the press.
  const open = (route: RouteWithoutParams) => () => navigation.navigate(route);
  const language = localeMeta(locale);

  return (
    <View style={styles.screen}>
      <PageHeader title={text('settings')} back={text('back')} navigation={navigation} />
      <ScrollView contentContainerStyle={column} showsVerticalScrollIndicator={false}>
        <ProfileCard text={text} onPress={() => navigation.navigate('Profil')} />

        <AccountSection title={title('account')} text={text} needsLink={needsLink} navigation={navigation} />

        <SettingsSection title={title('app')}>
          <Row icon="shop" label={text('shop')} onPress={open('Shop')} />
          <Row icon="gift" label={text('daily')} onPress={open('DailyReward')} />
          <Row icon="chat" label={text('support')} hint="Destek talebi oluştur" onPress={open('Support')} />
        </SettingsSection>

        <SettingsSection title={title('game')}>
          <PrefRow pref="gameSound" label={text('gameSound')} hint="Taş atma/alma, lobi geri sayımı, el sonu" />
          <PrefRow pref="music" label={text('music')} hint="Ana menüde hafif fon müziği" />
          <PrefRow pref="sound" label={text('sound')} hint="Dokunma, çip ve bildirim sesleri" />
          <PrefRow
            pref="vibrate"
            label={text('vibrate')}
            onChange={async (on) => {
              // The buzz follows the save and comes just when vibration is switched on, as a
              // sample of the effect. If the save rejects, there is no buzz.
              await savePref('vibrate', on);
              if (on) buzz(55);
            }}
          />
          <AnimationsRow />
        </SettingsSection>

        <SettingsSection title={title('notifications')}>
          <PrefRow
            icon="bell"
            pref="push"
            label={text('push')}
            onChange={async (on) => {
              // The choice is saved before push is enabled or disabled, so a save that rejects
              // leaves push as it was. The second step isn't awaited: the handler is done once the
              // choice is saved.
              await savePref('push', on);
              void (on ? enablePush() : disablePush());
            }}
          />
          <PrefRow pref="msgNotif" label={text('msgNotif')} />
          <PrefRow pref="followNotif" label="Takip bildirimleri" hint="Biri seni takip edince haber ver" />
          <PrefRow pref="profileViewNotif" label="Profil görüntüleme" hint="Biri profiline bakınca haber ver" />
        </SettingsSection>

        <CallSection />

        <SettingsSection title={title('other')}>
          <Row
            icon="globe"
            label={text('language')}
            hint={language.hint}
            right={<Text style={styles.value}>{`${language.flag} ${language.label}`}</Text>}
            spokenText={language.label}
            onPress={() => setChoosesLanguage(true)}
          />
          <Row icon="doc" label={text('terms')} onPress={() => void openLegalPage('terms')} />
          <Row icon="doc" label="Topluluk Kuralları" onPress={() => void openLegalPage('community')} />
          <Row icon="doc" label={text('privacyPolicy')} onPress={() => void openLegalPage('privacy')} />
          <Row icon="doc" label="KVKK Aydınlatma Metni" onPress={() => void openLegalPage('kvkk')} />
          <Row
            icon="doc"
            label="Tüm sözleşmeler"
            hint="Satın alma koşulları, çocuk güvenliği, çerezler ve diğerleri"
            onPress={() => void openLegalPage('hub')}
          />
        </SettingsSection>

        <SettingsSection title={title('about')}>
          <View style={styles.about}>
            <View style={styles.logo}>
              <AppLogo width={92} />
            </View>
            <Text style={styles.appName}>Pavra Okey</Text>
            <Text style={styles.aboutText}>Sürüm 1.0.0</Text>
            <Text style={styles.aboutText}>Arkadaşlarınla masaya otur, 101 Okey keyfini çıkar.</Text>
          </View>
        </SettingsSection>

        <PrimaryButton
          title={text('logout')}
          variant="ghost"
          onPress={() => confirmLogout({ after: () => goBackOrToMain(navigation) })}
        />
      </ScrollView>
      {choosesLanguage ? <LanguageSheet locale={locale} onClose={() => setChoosesLanguage(false)} /> : null}
    </View>
  );
}

/**
 * A text lookup already bound to the screen's locale, so the parts that receive it needn't read
 * the locale themselves.
 */
type Texts = (key: TextKey) => string;

function ProfileCard({ text, onPress }: { text: Texts; onPress: () => void }) {
  const { name, avatarUrl, gender, city, level, rank, isGuest } = useAppStore((state) => state.user);
  // Parts that may be missing stay in the list as empty values and are filtered out before
  // joining, so no separator is left over. A guest without a city and with level 0 gets three
  // parts: the guest text, the level text with 1, since Math.max lifts 0 to 1, and the rank. A
  // rank for which the lookup finds no label is shown as it is.
  const about = [
    isGuest ? text('guest') : '',
    city,
    `${text('level')} ${Math.max(1, level ?? 1)}`,
    ownPropertyOf<string>(rankLabel, rank) ?? rank,
  ];
  return (
    <ScalePress accessibilityLabel={name} activeScale={0.98} onPress={onPress} style={styles.profile}>
      <Avatar uri={avatarUrl} gender={gender} size={52} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text style={styles.profileText}>{about.filter(Boolean).join(' · ')}</Text>
      </View>
      <Text style={styles.arrow}>›</Text>
    </ScalePress>
  );
}

interface AccountSectionProps {
  title: string;
  text: Texts;
  /**
   * Not the same as being a guest: a player who isn't a guest can need a link too, and then gets a
   * different hint on the linking row.
   */
  needsLink: boolean;
  navigation: SettingsNavigation;
}

function AccountSection({ title, text, needsLink, navigation }: AccountSectionProps) {
  // Boolean makes a missing flag equal to false, so a change between the two doesn't render the
  // section again.
  const isGuest = useAppStore((state) => Boolean(state.user.isGuest));
  // Selects the length and not the list, so the section renders again for a new count, not for a
  // new array of the same length. A count of 0 is passed on as no hint at all.
  const blockedCount = useAppStore((state) => state.blockedUserIds.length);
  return (
    <SettingsSection title={title}>
      {needsLink ? (
        <Row
          icon="lock"
          label="Hesabını bağla"
          hint={
            isGuest
              ? 'Google ya da Facebook ile giriş yap, ilerlemen korunsun ve satın alma açılsın'
              : 'Google ya da Facebook ekle, bir sonraki girişte onunla gir'
          }
          onPress={() => openAccountLink(navigation)}
        />
      ) : null}
      <Row
        icon="edit"
        label={text('editProfile')}
        hint={text('editProfileHint')}
        onPress={() => navigation.navigate('ProfileEdit')}
      />
      <Row
        icon="lock"
        label={text('privacy')}
        hint={text('privacyHint')}
        onPress={() => navigation.navigate('Privacy')}
      />
      <Row
        icon="block"
        label={text('blocked')}
        hint={blockedCount > 0 ? String(blockedCount) : undefined}
        onPress={() => navigation.navigate('BlockedUsers')}
      />
      <Row
        danger
        icon="block"
        label="Hesabımı sil"
        hint="Hesabın ve verilerin kalıcı olarak silinir"
        onPress={() => navigation.navigate('DeleteAccount')}
      />
    </SettingsSection>
  );
}

interface PrefRowProps {
  pref: SwitchName;
  label: string;
  hint?: string;
  icon?: 'bell';
  /** Replaces the default, which only saves the choice. */
  onChange?: (on: boolean) => unknown;
}

/**
 * A caller's `onChange` takes the place of the save, so it has to call savePref itself, as the
 * vibration and push rows do. Without that the stored value wouldn't change and the switch would
 * stay where it was.
 */
function PrefRow({ pref, onChange = (on) => savePref(pref, on), ...row }: PrefRowProps) {
  // Compared with false, so a preference that was never stored counts as on: undefined shows as
  // on, and just an explicit false shows as off.
  const on = useAppStore((state) => state.prefs[pref] !== false);
  return <SwitchRow {...row} value={on} onChange={onChange} />;
}

function AnimationsRow() {
  const mode = usePerfMode();
  // The text for `auto` also names what the automatic choice means on this device, which the short
  // label at the right can't tell.
  const hints: Record<PerfMode, string> = {
    auto: `Otomatik · bu telefon için ${deviceProfile.autoLowEnd ? 'hafif' : 'tam'}`,
    lite: 'Hafif: süs efektleri kapalı, akıcı',
    full: 'Tam: tüm efektler açık',
  };
  // Offers one button for each mode and applies the mode on the press. `as const` keeps the three
  // strings as literal types; as plain strings they couldn't index MODE_LABELS or go to
  // setPerfMode.
  const choose = () =>
    AppAlert.alert(
      'Animasyonlar',
      'Zayıf telefonda takılma olursa Hafif seç: konfeti, parlama ve süs hareketleri kapanır, oyun hareketleri kalır.',
      (['auto', 'lite', 'full'] as const).map((one) => ({ text: MODE_LABELS[one], onPress: () => setPerfMode(one) })),
    );
  return (
    <Row
      label="Animasyonlar"
      hint={hints[mode]}
      right={<Text style={styles.value}>{MODE_LABELS[mode]}</Text>}
      spokenText={MODE_LABELS[mode]}
      onPress={choose}
    />
  );
}

/** Settings for incoming calls. Hidden if the service doesn't offer calls, and from guests, whom nobody can call. */
function CallSection() {
  const ready = useCallConfig((config) => config.ready);
  const isGuest = useAppStore((state) => Boolean(state.user.isGuest));
  // Must run before the early return below, because React needs the same hooks in the same order
  // on each render. The argument tells the hook whether calls matter at all for this player.
  const { available, accept, setAccept } = useCallPrefs(ready && !isGuest);
  if (!available || !ready || isGuest) return null;
  // Anything but 'off' counts as on, so 'following' keeps the first switch on as well.
  const isOn = accept !== 'off';
  // Two switches edit one value. The first sets 'all' or 'off', the second 'following' or 'all'.
  // From 'following', switching the first off and on again ends at 'all', so the narrower choice
  // isn't remembered. The last two rows make sense just while calls are accepted. The catch on
  // openAppSettings keeps a failure from becoming an unhandled rejection.
  return (
    <SettingsSection title="ARAMALAR">
      <SwitchRow
        label="Arama kabul et"
        hint={isOn ? 'Sesli ve görüntülü aramalar sana ulaşır.' : 'Kapalıyken seni kimse arayamaz.'}
        value={isOn}
        onChange={(on) => void setAccept(on ? 'all' : 'off')}
      />
      {isOn && (
        <SwitchRow
          label="Yalnız takip ettiklerim arayabilsin"
          hint="Takip etmediğin kişiler seni arayamaz."
          value={accept === 'following'}
          onChange={(on) => void setAccept(on ? 'following' : 'all')}
        />
      )}
      {isOn && (
        <Row
          label="Aramalar geç geliyorsa"
          hint="Uygulama ayarlarında Pil bölümünden kısıtlamayı kaldırabilirsin."
          onPress={() => void openAppSettings().catch(() => undefined)}
        />
      )}
    </SettingsSection>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  profile: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: 14,
    borderRadius: radii.xl,
    backgroundColor: colors.surface,
  },
  words: { flex: 1, gap: 3 },
  name: { color: colors.text, fontSize: 17, fontWeight: '800' },
  profileText: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  arrow: { color: colors.textLight, fontSize: 24, lineHeight: 28 },
  value: { color: colors.textMuted, fontSize: 14, fontWeight: '700' },
  about: { alignItems: 'center', gap: 6, paddingVertical: spacing.xl, paddingHorizontal: spacing.lg },
  logo: {
    width: 112,
    height: 112,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: spacing.xs,
    borderRadius: 28,
    backgroundColor: colors.bgMint,
  },
  appName: { color: colors.text, fontSize: 18, fontWeight: '900' },
  aboutText: { maxWidth: 280, color: colors.textMuted, fontSize: 13, lineHeight: 19, textAlign: 'center' },
});
