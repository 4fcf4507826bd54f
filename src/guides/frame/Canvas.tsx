import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useScreenSize } from '../../platform/screenSize';
import { COLUMN_W } from '../../ui/column';
import { useDecorReduced } from '../../ui/reducedMotion';
import { useIsScreenFocused } from '../../ui/screenFocus';
import { DESIGN_W } from '../../ui/stageKit';
import { GuideLoopsPausedContext, StillContext } from './Layer';

/** Size of every scene and of the stage behind it. */
export const SCENE_W = 358;
export const SCENE_H = 330;

/**
 * Minimum height of the canvas in design units, enough for a step's scene, text and buttons. Phones with a 16:9 screen
 * are about this high.
 */
const MIN_HEIGHT = 690;

/**
 * Returns the window's width and height in design units, and the scale `s` that turns a unit into points. The design is
 * 390 units wide and usually fills the window's width. In a low window it is smaller, and it is never wider than
 * `COLUMN_W`.
 */
export function useCanvas() {
  const { width, height } = useScreenSize();
  const s = Math.min(width / DESIGN_W, COLUMN_W / DESIGN_W, height / MIN_HEIGHT) || 1;
  return { s, w: width / s, h: height / s };
}

/** Centres content of the design's width in a wider window. */
export const centredColumn = { alignSelf: 'center', width: DESIGN_W } as const satisfies ViewStyle;

/** The root of a guide's screen, measured in design units. The loops inside run only while the screen is focused. */
export function Canvas({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  const { s, w, h } = useCanvas();
  const reduced = useDecorReduced();
  const focused = useIsScreenFocused(true);
  return (
    <StillContext value={reduced}>
      <GuideLoopsPausedContext value={!focused}>
        <View style={styles.window}>
          <View style={[styles.canvas, { width: w, height: h, transform: [{ scale: s }] }, style]}>{children}</View>
        </View>
      </GuideLoopsPausedContext>
    </StillContext>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, overflow: 'hidden' },
  canvas: { position: 'absolute', left: 0, top: 0, transformOrigin: '0% 0%' },
});
