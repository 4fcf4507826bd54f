/*
 * Draws the written half of a how-to guide: the text under a step, the progress bar, and the two
 * scrolling tabs for points and rules. One HowToData object feeds it all, and its theme colours
 * are handed down from RulesTab through Section to Rule and RuleIcon. RulesTab stacks its blocks
 * in a fixed order, from chips to rule cards, common mistakes and the full rule list, and leaves
 * out chips, mistakes or full rules when their list is empty. The one piece of state is the open
 * flag in FullRules.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { upperTr } from '../../core/turkish';
import { StageButton } from '../../home/StageButton';
import type { GuideTheme, HowToData, RuleItemData, RuleSectionData } from '../guide';
import { Card, p } from '../kit/cards';
import { bg } from '../kit/sceneStyles';
import { centredColumn } from './Canvas';
import { BulbIcon, ChevronIcon, CloseIcon, WarnIcon } from './icons';

/**
 * The caller keeps index between 0 and steps.length - 1. Outside that range game.steps[index] is
 * undefined and the destructuring throws, so an empty step list can't be drawn here. A step with
 * no tip, or an empty one, gets no tip box at all.
 */
export function StepText({ game, index }: { game: HowToData; index: number }) {
  const { title, body, tip } = game.steps[index];
  const { tipBg, dark } = game.theme;
  return (
    <View style={styles.step}>
      <Text accessibilityRole="header" style={styles.stepTitle}>
        {title}
      </Text>
      <Text style={styles.stepBody}>{body}</Text>
      {tip ? (
        <View style={[styles.tip, { backgroundColor: tipBg }]}>
          {/* Without the wrapper, long text squeezes the icon in a browser. */}
          <View>
            <BulbIcon color={dark} />
          </View>
          <Text style={[styles.tipText, { color: dark }]}>{tip}</Text>
        </View>
      ) : null}
    </View>
  );
}

/**
 * Segments up to and including index take the colour, so count 6 with index 2 colours three and
 * leaves three grey. The bar carries no text, so it is hidden from screen readers twice:
 * aria-hidden, and importantForAccessibility, which Android reads and which covers the child views
 * too.
 */
export const ProgressBar = ({ count, index, color }: { count: number; index: number; color: string }) => (
  <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.progress}>
    {Array.from({ length: count }, (_, i) => (
      <View key={i} style={[styles.segment, { backgroundColor: i <= index ? color : '#DCE3EE' }]} />
    ))}
  </View>
);

interface TabProps {
  game: HowToData;
  /**
   * Space added under the last block inside the scroll content, so that the end of a tab can be
   * scrolled clear of whatever lies over the bottom edge.
   */
  bottomPad: number;
}

/**
 * Points is a component stored in the game data. It keeps its capital letter when destructured
 * because JSX would read a lower-case tag as a built-in element.
 */
export const PointsTab = ({ game: { Points }, bottomPad }: TabProps) => (
  <ScrollView
    showsVerticalScrollIndicator={false}
    contentContainerStyle={[styles.blocks, { paddingBottom: bottomPad }]}
  >
    <Points />
  </ScrollView>
);

export function RulesTab({ game, bottomPad }: TabProps) {
  // ruleChips may be left out and then counts as an empty list; the other lists must be arrays,
  // since length or map is read straight away. The explicit "> 0" tests matter: with "length &&"
  // an empty list would leave a bare 0 outside a Text, which React Native rejects. Labels, section
  // titles and the joined bold and text of a mistake serve as React keys, so they must differ
  // within their lists.
  const { theme, ruleChips = [], rules, mistakes, fullRules } = game;
  return (
    <ScrollView
      showsVerticalScrollIndicator={false}
      contentContainerStyle={[styles.blocks, { paddingBottom: bottomPad }]}
    >
      {ruleChips.length > 0 ? (
        <View style={styles.chips}>
          {ruleChips.map(({ label, icon, tone }) => (
            <View key={label} style={[styles.chip, tone === 'green' && styles.greenChip]}>
              {icon}
              <Text style={[styles.chipText, tone === 'green' && styles.greenText]}>{label}</Text>
            </View>
          ))}
        </View>
      ) : null}
      {rules.map((section) => (
        <Section key={section.title} section={section} theme={theme} />
      ))}
      {mistakes.length > 0 ? (
        <View style={styles.mistakes}>
          <View style={styles.line}>
            <WarnIcon />
            <Text accessibilityRole="header" style={styles.mistakesTitle}>
              Sık yapılan hatalar
            </Text>
          </View>
          {mistakes.map(({ bold, text }) => (
            <View key={bold + text} style={styles.mistake}>
              <View style={styles.cross}>
                <CloseIcon size={10} color="#C2410C" />
              </View>
              <Text style={styles.mistakeText}>
                {bold ? <Text style={styles.heavy}>{`${bold} `}</Text> : null}
                {text}
              </Text>
            </View>
          ))}
        </View>
      ) : null}
      {fullRules.length > 0 ? <FullRules game={game} /> : null}
    </ScrollView>
  );
}

/**
 * Prints the title exactly as given, so capitals have to be in the data, whereas FullRules raises
 * its titles itself. Item titles are the keys and must be unique within a section.
 */
const Section = ({ section: { title, items }, theme }: { section: RuleSectionData; theme: GuideTheme }) => (
  <Card style={styles.section}>
    <Text accessibilityRole="header" style={[p.kicker, { color: theme.dark }]}>
      {title}
    </Text>
    {items.map((item) => (
      <Rule key={item.title} item={item} theme={theme} />
    ))}
  </Card>
);

/**
 * A string icon, such as a short number or sign, is drawn as text in the accent colour. Any other
 * icon is returned untouched, so it has to bring its own size and colour to suit the 36 by 36 box
 * in Rule.
 */
const RuleIcon = ({ icon, color }: { icon: RuleItemData['icon']; color: string }) =>
  typeof icon === 'string' ? <Text style={[styles.textIcon, { color }]}>{icon}</Text> : icon;

/**
 * The icon box keeps its width and the text column takes the rest through flex: 1, which lets long
 * text wrap beside the icon. The badge shares a wrapping row with the title, so it drops to the
 * next line when the title is long.
 */
const Rule = ({ item: { icon, title, text, badge, example }, theme }: { item: RuleItemData; theme: GuideTheme }) => (
  <View style={styles.rule}>
    <View style={[styles.ruleIcon, { backgroundColor: theme.iconBg }]}>
      <RuleIcon icon={icon} color={theme.accent} />
    </View>
    <View style={styles.grow}>
      <View style={styles.titleLine}>
        <Text style={p.h3}>{title}</Text>
        {badge ? (
          <View style={[styles.tag, bg(`linear-gradient(180deg, ${theme.accent} 0%, ${theme.dark} 100%)`)]}>
            <Text style={styles.tagText}>{badge}</Text>
          </View>
        ) : null}
      </View>
      <Text style={p.body}>{text}</Text>
      {example ? <View style={styles.example}>{example}</View> : null}
    </View>
  </View>
);

function FullRules({ game: { theme, fullRules } }: { game: HowToData }) {
  // Starts closed and is lost on unmount, so the list is folded again when the tab is mounted
  // anew. While it is false the rule list isn't rendered at all, which keeps a long text out of
  // the tree until it is asked for.
  const [open, setOpen] = useState(false);
  return (
    <Card style={styles.full}>
      <StageButton
        accessibilityLabel="Bütün kurallar"
        aria-expanded={open}
        heldScale={1}
        onPress={() => setOpen(!open)}
        style={styles.fullHead}
      >
        <Text style={[p.h3, styles.grow]}>Bütün kurallar</Text>
        <ChevronIcon open={open} />
      </StageButton>
      {open ? (
        <View style={styles.fullBody}>
          {fullRules.map(({ title, items }) => (
            <View key={title} style={styles.fullSection}>
              <Text accessibilityRole="header" style={[p.kicker, { color: theme.dark }]}>
                {upperTr(title)}
              </Text>
              {items.map((text) => (
                <Bullet key={text} text={text} color={theme.accent} />
              ))}
            </View>
          ))}
        </View>
      ) : null}
    </Card>
  );
}

/** A rule in a list. If its text already starts with a bullet, it belongs to the rule above and is indented. */
function Bullet({ text, color }: { text: string; color: string }) {
  // The marker is two characters, a bullet and a space, and both must be there. "• Abc" becomes an
  // indented "Abc", while "•Abc" stays at the outer level with its bullet left in the text.
  const isNested = text.startsWith('• ');
  const ruleText = text.slice(isNested ? 2 : 0);
  return (
    <View style={[styles.bullet, isNested && styles.below]}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <Text style={[p.body, styles.grow]}>{ruleText}</Text>
    </View>
  );
}

/**
 * centredColumn is spread first, so the keys written after it win. The indent in below is 15
 * because a dot of 5 plus a gap of 10 puts a nested dot right under the first letter of the rule
 * above; change these three together.
 */
const styles = StyleSheet.create({
  grow: { flex: 1 },
  heavy: { fontWeight: '900' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  step: { alignItems: 'flex-start', paddingHorizontal: 24, paddingBottom: 12 },
  stepTitle: { color: '#121826', fontSize: 22, lineHeight: 28, fontWeight: '900' },
  stepBody: { marginTop: 6, color: '#475569', fontSize: 15, lineHeight: 22 },
  tip: {
    minHeight: 32,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginTop: 12,
    paddingVertical: 7,
    paddingHorizontal: 12,
    borderRadius: 16,
  },
  tipText: { flexShrink: 1, fontSize: 13, lineHeight: 18, fontWeight: '700' },
  progress: { ...centredColumn, height: 4, flexDirection: 'row', gap: 4, paddingHorizontal: 16 },
  segment: { flex: 1, borderRadius: 2 },
  blocks: { ...centredColumn, gap: 12, paddingHorizontal: 16 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  chip: {
    minHeight: 26,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    borderRadius: 13,
    borderWidth: 1,
    borderColor: '#E2E8F0',
    backgroundColor: '#FFFFFF',
  },
  greenChip: { borderColor: '#A7F3D0', backgroundColor: '#ECFDF5' },
  chipText: { color: '#1B2A4A', fontSize: 11.5, fontWeight: '900' },
  greenText: { color: '#047857' },
  section: { gap: 14 },
  rule: { flexDirection: 'row', gap: 12 },
  ruleIcon: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center', borderRadius: 12 },
  textIcon: { fontSize: 14, fontWeight: '900', letterSpacing: -0.5 },
  titleLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 },
  tag: { height: 16, justifyContent: 'center', paddingHorizontal: 6, borderRadius: 8 },
  tagText: { color: '#FFFFFF', fontSize: 9, lineHeight: 12, fontWeight: '900', letterSpacing: 0.6 },
  example: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 8,
    marginTop: 6,
    padding: 10,
    borderRadius: 12,
    backgroundColor: '#F1F5F9',
  },
  mistakes: {
    gap: 10,
    padding: 16,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: '#F59E0B',
    backgroundColor: '#FFF7ED',
  },
  mistakesTitle: { flexShrink: 1, color: '#92400E', fontSize: 15, fontWeight: '900' },
  mistake: { flexDirection: 'row', gap: 10 },
  cross: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: '#FDE7C7',
  },
  mistakeText: { flex: 1, color: '#7C2D12', fontSize: 13.5, lineHeight: 19 },
  full: { gap: 0, paddingVertical: 0 },
  fullHead: { minHeight: 52, flexDirection: 'row', alignItems: 'center' },
  fullBody: { gap: 14, paddingBottom: 16 },
  fullSection: { gap: 6 },
  bullet: { flexDirection: 'row', gap: 10 },
  below: { marginLeft: 15 },
  dot: { width: 5, height: 5, marginTop: 7, borderRadius: 2.5 },
});
