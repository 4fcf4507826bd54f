/*
 * Draws the screen that tells the player what a VIP membership includes and whether it is active.
 * The membership flag comes from the app store, the perks come from the app's content, and the
 * call configuration decides whether the call perk is listed. The flag is read once in the screen
 * and passed down, so the hero card, the note, the perk marks and the button agree within a
 * render. Nothing is bought here: the main button opens the subscriptions section of the shop, and
 * the help line opens support.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useCallConfig } from '../core/callConfig';
import { useAppContent } from '../core/content';
import { ownPropertyOf } from '../core/lookup';
import { useAppStore } from '../core/store';
import { AppGradient } from '../ui/AppGradient';
import { Avatar } from '../ui/Avatar';
import { ScalePress } from '../ui/Buttons';
import { FitText } from '../ui/FitText';
import { HeaderRoundButton } from '../ui/HeaderActions';
import { useAppSafeArea } from '../ui/insets';
import { LineIcon } from '../ui/LineIcon';
import { goBackOrToMain, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { useBottomInset } from '../ui/pillInset';
import { ScreenStatusBar } from '../ui/ScreenStatusBar';
import { colors, shadows } from '../ui/theme';
import { VIP_INK, VIP_PLUM, VipBadge, VipCrown, VipFrame } from '../ui/Vip';

/**
 * The routes that this screen opens, on top of what `goBackOrToMain` needs. Two overloads keep the
 * parameters tied to the route: the compiler rejects 'Shop' without a section, and it rejects
 * parameters for 'Support'.
 */
interface VipNavigation extends PageHeaderNavigationProp {
  navigate(route: 'Main' | 'Support'): void;
  navigate(route: 'Shop', params: { section: 'subs' }): void;
}

/** Icons by the names that the service's content uses. Any other name gets the crown. */
const PERK_ICONS: Record<string, string> = {
  eye: 'M2.5 12 C5 7.5 8.3 5.5 12 5.5 C15.7 5.5 19 7.5 21.5 12 C19 16.5 15.7 18.5 12 18.5 C8.3 18.5 5 16.5 2.5 12 Z M12 9 A3 3 0 1 0 12 15 A3 3 0 1 0 12 9',
  chat: 'M4 5.5 H20 V16.5 H11 L6.5 20 V16.5 H4 Z M8 11 H16',
  call: 'M6.6 3.5 L9.6 4 L11 8.4 L8.9 10.3 C10 12.6 11.4 14 13.7 15.1 L15.6 13 L20 14.4 L20.5 17.4 C20.6 19 19.4 20.4 17.8 20.3 C10.2 19.8 4.2 13.8 3.7 6.2 C3.6 4.6 5 3.4 6.6 3.5 Z',
  star: 'M12 3.5 L14.6 9 L20.5 9.7 L16.1 13.8 L17.3 19.7 L12 16.8 L6.7 19.7 L7.9 13.8 L3.5 9.7 L9.4 9 Z',
  gift: 'M4 9 H20 V13 H4 Z M5.5 13 V20 H18.5 V13 M12 9 V20 M12 9 C8 9 7 4.5 9.5 4.5 C11.5 4.5 12 7.5 12 9 C12 7.5 12.5 4.5 14.5 4.5 C17 4.5 16 9 12 9',
  crown: 'M4.5 15.5 L3 7.5 L8 11 L12 5 L16 11 L21 7.5 L19.5 15.5 Z M5 19 H19',
  shield: 'M12 3.5 L19.5 6 V11.5 C19.5 16 16.3 19 12 20.5 C7.7 19 4.5 16 4.5 11.5 V6 Z M8.8 12 L11.2 14.4 L15.4 9.8',
};

/**
 * Marks a perk as open. It is drawn in white on the green circle of `markOpen`.
 */
const TICK = 'M5 12.5 L10 17.5 L19 7';
/**
 * Marks a perk as locked: a closed body first, then the shackle as a separate arc above it.
 */
const PADLOCK = 'M6 11 H18 V20 H6 Z M8.5 11 V8 A3.5 3.5 0 0 1 15.5 8 V11';

/**
 * Gives the perk icons, the marks and the back arrow the same stroke width. `size` may be left
 * out, in which case `LineIcon` receives undefined and chooses the size itself.
 */
const Icon = ({ d, size, color }: { d: string; size?: number; color: string }) => (
  <LineIcon size={size} color={color} strokeWidth={1.8} d={d} />
);

/** Lists the perks of a VIP membership, whether the player has one or not. */
export function VipMembershipScreen({ navigation }: { navigation: VipNavigation }) {
  // The top inset isn't read here because `Head` adds it to its own padding. Adding it to the
  // scrolling content as well would leave a second gap below the header.
  const { left, right } = useAppSafeArea();
  // Added to the 28 points of padding at the end of the list, so an inset of 34 gives 62 and the
  // help line can scroll clear of the bottom edge.
  const end = useBottomInset();
  // `Boolean` turns a missing flag into false, so a user without the field sees the locked
  // version.
  const isVip = useAppStore((state) => Boolean(state.user.isVip));
  // Both flags must be true. Until the configuration is ready, `vipOnly` doesn't count, so the
  // screen doesn't promise calls as a perk too early.
  const callsForVip = useCallConfig(({ ready, vipOnly }) => ready && vipOnly);
  const perks = useAppContent(({ vipPerks }) => vipPerks.perks);
  // The call perk is recognised by its icon name, not by its title, so content that uses the
  // 'call' icon for another perk hides that one too. The counter below uses this filtered list:
  // with six perks, one of them for calls, a member sees "5/5" when calls aren't reserved for
  // VIPs, and "6/6" when they are.
  const shownPerks = callsForVip ? perks : perks.filter(({ icon }) => icon !== 'call');
  // The gradient wash is positioned absolutely and comes before the header and the list, so it
  // lies behind them and takes no space. Perk rows use the title as their key, so two perks in the
  // content must not share a title. An icon name is looked up among the own properties of
  // `PERK_ICONS`, so a name such as "constructor" gets the crown instead of something inherited.
  return (
    <View style={styles.screen}>
      <ScreenStatusBar barStyle="dark-content" />
      <AppGradient colors={['#FFEBC0', colors.bg]} style={styles.wash} />
      <Head onBack={() => goBackOrToMain(navigation)} />
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[
          styles.content,
          { paddingBottom: end + 28, paddingLeft: left + 16, paddingRight: right + 16 },
        ]}
      >
        <Hero isVip={isVip} />
        <Text style={styles.note}>
          {isVip
            ? 'Tüm ayrıcalıkların açık. Masada altın çerçeveyle oynuyorsun.'
            : 'VIP olunca aşağıdaki ayrıcalıkların hepsi açılır.'}
        </Text>
        <View style={styles.section}>
          <Text accessibilityRole="header" style={styles.sectionTitle}>
            Ayrıcalıkların
          </Text>
          <Text style={styles.sectionMeta}>{isVip ? `${shownPerks.length}/${shownPerks.length} açık` : 'Kilitli'}</Text>
        </View>
        <View style={styles.perks}>
          {shownPerks.map(({ icon, title, note }, index) => (
            <Perk key={title} title={title} note={note} isOpen={isVip} isFirst={index === 0}>
              <Icon d={ownPropertyOf(PERK_ICONS, icon) ?? PERK_ICONS.crown} color="#B8781F" />
            </Perk>
          ))}
        </View>
        <ScalePress
          activeScale={0.97}
          accessibilityLabel={isVip ? 'Üyeliğini uzat' : 'VIP paketlerini incele'}
          onPress={() => navigation.navigate('Shop', { section: 'subs' })}
        >
          <AppGradient colors={['#FFE08A', '#F4B93E']} style={styles.button}>
            <VipCrown size={22} />
            <Text style={styles.buttonText}>{isVip ? 'Üyeliğini uzat' : 'VIP ol'}</Text>
          </AppGradient>
        </ScalePress>
        <Text style={styles.plans}>Planlar ve fiyatlar VIP üyelik sayfasında.</Text>
        <ScalePress onPress={() => navigation.navigate('Support')} style={styles.help}>
          <Text style={styles.helpText}>
            Üyelik ya da ödemeyle ilgili sorun mu var? <Text style={styles.helpWord}>Destek</Text>
          </Text>
        </ScalePress>
      </ScrollView>
    </View>
  );
}

/**
 * Stays in place while the perks scroll, because it is outside the `ScrollView`. The empty view at
 * the end reserves 36 points opposite the back button. Without it, the title would be centred in
 * the space beside the button and look shifted to the right.
 */
function Head({ onBack }: { onBack: () => void }) {
  // The insets are added to the fixed padding, not used instead of it: a top inset of 44 gives 52,
  // and an inset of 0 still leaves 8.
  const { top, left, right } = useAppSafeArea();
  return (
    <View style={[styles.head, { paddingTop: top + 8, paddingLeft: left + 16, paddingRight: right + 16 }]}>
      <HeaderRoundButton accessibilityLabel="Geri" onPress={onBack}>
        <Icon d="M15 5 L8 12 L15 19" color={colors.primaryDark} />
      </HeaderRoundButton>
      <Text accessibilityRole="header" style={styles.title}>
        VIP üyeliğim
      </Text>
      <View style={styles.headEnd} />
    </View>
  );
}

/**
 * Shows the player's own card. The golden frame is drawn with or without a membership, as a
 * preview of it, while the badge, the green dot and the status text depend on `isVip`.
 */
function Hero({ isVip }: { isVip: boolean }) {
  // The three fields are selected one by one, so no selector has to build a new object for its
  // result.
  const name = useAppStore((state) => state.user.name);
  const avatarUrl = useAppStore((state) => state.user.avatarUrl);
  const gender = useAppStore((state) => state.user.gender);
  // The big faint crown is absolute and comes first, so it takes no part in the row and lies
  // behind the avatar and the text. The name has one line and may shrink, so a long name is cut
  // off and leaves room for the badge.
  return (
    <AppGradient colors={VIP_PLUM} end={{ x: 1, y: 1 }} style={styles.hero}>
      <View style={styles.heroCrown}>
        <VipCrown size={150} />
      </View>
      <VipFrame size={72} ring={3} crownSize={32}>
        <Avatar uri={avatarUrl} gender={gender} size={72} />
      </VipFrame>
      <View style={styles.heroText}>
        <View style={styles.nameRow}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          {isVip ? <VipBadge size="sm" /> : null}
        </View>
        <View style={styles.status}>
          <View style={[styles.dot, isVip && styles.dotOn]} />
          <Text style={styles.statusText}>{isVip ? 'Üyeliğin aktif' : 'Üyeliğin yok'}</Text>
        </View>
      </View>
    </AppGradient>
  );
}

interface PerkProps {
  title: string;
  note: string;
  /**
   * The same value for all rows, since a membership opens the perks together and not one at a
   * time.
   */
  isOpen: boolean;
  /**
   * Leaves out the dividing line, which would otherwise run along the top edge of the card.
   */
  isFirst: boolean;
  children: ReactNode;
}

/**
 * One row of the list. The divider belongs to the top of a row and the first row has none, so
 * three perks get two lines and none at the end. `isOpen` must change both the circle's colour and
 * the icon in it: a white tick would hardly show on the pale background of a locked perk.
 */
const Perk = ({ title, note, isOpen, isFirst, children }: PerkProps) => (
  <View style={[styles.perk, !isFirst && styles.hairline]}>
    <View style={styles.perkIcon}>{children}</View>
    <View style={styles.perkText}>
      <Text style={styles.perkTitle}>{title}</Text>
      <FitText style={styles.perkNote}>{note}</FitText>
    </View>
    <View style={[styles.mark, isOpen && styles.markOpen]}>
      {isOpen ? <Icon d={TICK} size={14} color="#FFFFFF" /> : <Icon d={PADLOCK} size={13} color="#94A0B3" />}
    </View>
  </View>
);

/**
 * `content` is centred and at most 552 points wide, including its side padding. Without side
 * insets, 16 points on both sides leave at most 520 for the cards on a tablet. The round shapes
 * have a radius of half their size, such as 12 for the 24-point `mark`, so change both values
 * together.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  wash: { position: 'absolute', left: 0, right: 0, top: 0, height: 300 },
  head: { flexDirection: 'row', alignItems: 'center', paddingBottom: 8 },
  headEnd: { width: 36 },
  title: { flex: 1, color: colors.text, fontSize: 19, fontWeight: '800', textAlign: 'center' },
  content: { width: '100%', maxWidth: 552, alignSelf: 'center', gap: 14, paddingTop: 8 },
  hero: { flexDirection: 'row', alignItems: 'center', gap: 16, padding: 20, borderRadius: 24 },
  heroCrown: { position: 'absolute', top: -22, right: -26, opacity: 0.1 },
  heroText: { flex: 1, gap: 9 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, color: '#FFFFFF', fontSize: 19, fontWeight: '800' },
  status: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 11,
    paddingVertical: 6,
    borderRadius: 14,
    backgroundColor: 'rgba(255,255,255,0.14)',
  },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: '#A3ACBD' },
  dotOn: { backgroundColor: '#3DDC84' },
  statusText: { color: '#FFFFFF', fontSize: 13, fontWeight: '700' },
  note: { color: '#6B5A36', fontSize: 13.5, lineHeight: 19, textAlign: 'center' },
  section: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  sectionTitle: { color: colors.text, fontSize: 16, fontWeight: '800' },
  sectionMeta: { color: colors.textMuted, fontSize: 13, fontWeight: '700' },
  perks: { paddingHorizontal: 14, borderRadius: 20, backgroundColor: colors.surface, ...shadows.soft },
  perk: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 11 },
  hairline: { borderTopWidth: StyleSheet.hairlineWidth, borderColor: colors.border },
  perkIcon: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: '#FFF3D6',
  },
  perkText: { flex: 1, gap: 1 },
  perkTitle: { color: colors.text, fontSize: 14.5, fontWeight: '700' },
  perkNote: { color: colors.textMuted, fontSize: 12.5 },
  mark: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: '#EDF1F7',
  },
  markOpen: { backgroundColor: '#1FA267' },
  button: {
    height: 54,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    borderRadius: 18,
  },
  buttonText: { color: VIP_INK, fontSize: 17, fontWeight: '800' },
  plans: { color: colors.textMuted, fontSize: 12.5, textAlign: 'center' },
  help: { minHeight: 44, justifyContent: 'center' },
  helpText: { color: colors.textMuted, fontSize: 13, lineHeight: 18, textAlign: 'center' },
  helpWord: { color: colors.primary, fontWeight: '800' },
});
