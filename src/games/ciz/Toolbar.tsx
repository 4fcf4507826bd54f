/*
 * Renders the drawing tools in two forms: a working bar, and a locked strip that only pictures
 * them. The working bar keeps no state. It highlights whatever `tool` it is given and reports a
 * press through callbacks, so a choice becomes visible only when the parent passes the new `tool`
 * back. Its buttons share one component, which picks the kind of touch handling from whether the
 * button can stay selected. Both forms take their colours and widths from the same two lists, so
 * they show the same set in the same order.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { TableText } from '../../table/match/tableText';
import { toggleButtonProps } from '../../ui/aria';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { Pressable } from '../../ui/Pressable';
import { CizIcon } from './CizIcon';
import { CIZ_TABLE_COLORS, cizTableStyles } from './look';
import { CIZ_COLORS } from './rules/match';
import type { CizTool } from './strokes';

/** Heights that the table reserves for the toolbars */
export const TOOLBAR_DRAW_H = 92;
/**
 * Also the fixed height of the locked strip's style, so the reserved and the drawn height can't
 * differ.
 */
export const TOOLBAR_LOCKED_H = 38;

/**
 * Matched to `CIZ_COLORS` by position and used only in the spoken labels. The two lists must keep
 * the same order and length, or a button would announce the wrong colour.
 */
const COLOR_NAMES = ['Siyah', 'Kırmızı', 'Turuncu', 'Sarı', 'Yeşil', 'Mavi', 'Mor', 'Kahverengi'];
/**
 * The position in this list is the value stored in `tool.w`, so reordering the entries changes
 * what a stored width means. `dot` is only the diameter of the preview in the toolbars. It must
 * differ between entries, because the locked strip uses it as the React key.
 */
const WIDTHS = [
  { name: 'İnce', dot: 6 },
  { name: 'Orta', dot: 10 },
  { name: 'Kalın', dot: 15 },
];

/**
 * Half the size as radius makes the square a circle. Without a colour the disc stays transparent,
 * which is how `disc(32)` serves as the frame around a smaller disc.
 */
const disc = (size: number, backgroundColor?: string) => ({
  width: size,
  height: size,
  borderRadius: size / 2,
  backgroundColor,
});

interface CizToolbarProps {
  tool: CizTool;
  /**
   * Receives a complete tool, not just the changed part: each caller copies the current `tool` and
   * replaces the fields its button is about.
   */
  onTool: (tool: CizTool) => void;
  /**
   * `canUndo` and `canClear` only dim and disable their buttons. The toolbar doesn't look at the
   * strokes itself.
   */
  canUndo: boolean;
  canClear: boolean;
  onUndo: () => void;
  onClear: () => void;
}

/**
 * `memo` compares the props by identity, so the parent has to pass the same `tool` object and
 * callbacks again for a render to be skipped.
 */
export const CizToolbar = memo(function CizToolbar(props: CizToolbarProps) {
  const { tool, onTool, canUndo, canClear, onUndo, onClear } = props;
  return (
    <View style={[cizTableStyles.card, styles.bar]}>
      <View style={styles.row}>
        {CIZ_COLORS.map((color, c) => {
          // `tool.c` keeps its value while the eraser is on, but no colour is highlighted then.
          // With `c` 2 and `e` true, pressing the eraser again sets only `e` to false, and colour
          // 2 is highlighted once more.
          const isChosen = !tool.e && tool.c === c;
          return (
            // Picking a colour also puts the eraser away.
            <Tool
              key={color}
              label={`${COLOR_NAMES[c]} kalem`}
              chosen={isChosen}
              onPress={() => onTool({ ...tool, c, e: false })}
            >
              <View style={[cizTableStyles.centred, disc(32), styles.ring, isChosen && styles.chosen]}>
                <View style={disc(22, color)} />
              </View>
            </Tool>
          );
        })}
      </View>
      <View style={styles.rule} />
      <View style={styles.row}>
        {WIDTHS.map(({ name, dot }, w) => {
          // Unlike a colour, a width stays highlighted while the eraser is on, and picking one
          // leaves `e` as it is.
          const isChosen = tool.w === w;
          return (
            <Tool key={name} label={`${name} çizgi`} chosen={isChosen} onPress={() => onTool({ ...tool, w })}>
              <View style={[cizTableStyles.centred, disc(32), styles.ring, isChosen && styles.chosen]}>
                <View style={disc(dot, isChosen ? CIZ_TABLE_COLORS.navy : CIZ_TABLE_COLORS.faint)} />
              </View>
            </Tool>
          );
        })}
        <View style={styles.divider} />
        <Tool label="Silgi" chosen={tool.e} onPress={() => onTool({ ...tool, e: !tool.e })}>
          <View style={[cizTableStyles.centred, styles.box, tool.e && styles.chosen]}>
            <CizIcon name="eraser" size={21} color={tool.e ? CIZ_TABLE_COLORS.deep : CIZ_TABLE_COLORS.navy} />
          </View>
        </Tool>
        <Tool label="Geri al" disabled={!canUndo} quick onPress={onUndo}>
          <CizIcon name="undo" size={21} />
        </Tool>
        <Tool label="Tuvali temizle" disabled={!canClear} onPress={onClear}>
          <CizIcon name="trash" size={21} color={CIZ_TABLE_COLORS.red} />
        </Tool>
      </View>
    </View>
  );
});

interface ToolProps {
  label: string;
  /** Whether the tool is selected. Undefined for buttons that don't stay selected. */
  chosen?: boolean;
  disabled?: boolean;
  quick?: boolean;
  onPress: () => void;
  children: ReactNode;
}

/**
 * Passing `chosen={false}` is not the same as leaving `chosen` out: false still means a button
 * that can be selected, while undefined also switches the kind of button.
 */
function Tool({ label, chosen, disabled = false, quick, onPress, children }: ToolProps) {
  // A MultiTouchButton also reacts while another finger rests on the canvas. A palm may then change the tool, but must
  // not undo or clear anything, so those two buttons are Pressables.
  const Button = chosen === undefined ? Pressable : MultiTouchButton;
  return (
    <Button
      accessibilityRole="button"
      accessibilityLabel={label}
      {...toggleButtonProps(chosen)}
      aria-disabled={disabled}
      disabled={disabled}
      quick={quick}
      onPress={onPress}
      style={({ pressed }) => [
        cizTableStyles.centred,
        styles.tool,
        disabled && styles.disabled,
        pressed && cizTableStyles.pressed,
      ]}
    >
      {children}
    </Button>
  );
}

/** Shows players who can't draw now that only the drawer has tools, so nobody searches for them. */
export const CizToolbarLocked = memo(function CizToolbarLocked() {
  // `accessible` joins the strip into one element with a single label, so a screen reader doesn't
  // step through pictures that can't be pressed. The width dots shrink to two thirds here: 6
  // becomes 4 and 15 becomes 10.
  return (
    <View accessible accessibilityLabel="Çizim araçları yalnız çizende açık" style={styles.locked}>
      <CizIcon name="lock" size={14} color={CIZ_TABLE_COLORS.grey} />
      <TableText size={11.5} style={styles.lockedText}>
        Yalnız çizen
      </TableText>
      <View style={styles.faded}>
        {CIZ_COLORS.map((color) => (
          <View key={color} style={disc(12, color)} />
        ))}
        <View style={styles.shortRule} />
        {WIDTHS.map(({ dot }) => (
          <View key={dot} style={disc((2 * dot) / 3, CIZ_TABLE_COLORS.grey)} />
        ))}
        <View style={styles.shortRule} />
        {(['eraser', 'undo', 'trash'] as const).map((name) => (
          <CizIcon key={name} name={name} size={15} color={CIZ_TABLE_COLORS.grey} />
        ))}
      </View>
    </View>
  );
});

/**
 * The two rows of 44 and the rule of 1 take 89 of the bar's 92, so taller rows need a larger
 * `TOOLBAR_DRAW_H`. `ring` and `box` have a transparent border as wide as the one in `chosen`,
 * which keeps a button's content from shifting when it is selected.
 */
const styles = StyleSheet.create({
  bar: { height: TOOLBAR_DRAW_H, paddingHorizontal: 4, justifyContent: 'center' },
  row: { height: 44, flexDirection: 'row', alignItems: 'center' },
  rule: { height: 1, marginHorizontal: 8, backgroundColor: CIZ_TABLE_COLORS.line },
  divider: { width: 1, height: 24, backgroundColor: CIZ_TABLE_COLORS.line },
  tool: { flex: 1, height: 44 },
  disabled: { opacity: 0.35 },
  ring: { borderWidth: 2, borderColor: 'transparent' },
  chosen: { borderWidth: 2, borderColor: CIZ_TABLE_COLORS.teal, backgroundColor: CIZ_TABLE_COLORS.pale },
  box: { width: 34, height: 34, borderRadius: 11, borderWidth: 2, borderColor: 'transparent' },
  locked: {
    height: TOOLBAR_LOCKED_H,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 12,
    overflow: 'hidden',
    borderRadius: 14,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: '#CBD5E1',
    backgroundColor: 'rgba(255,255,255,0.6)',
  },
  lockedText: { color: CIZ_TABLE_COLORS.grey },
  faded: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 6,
    overflow: 'hidden',
    opacity: 0.38,
  },
  shortRule: { width: 1, height: 16, backgroundColor: CIZ_TABLE_COLORS.grey },
});
