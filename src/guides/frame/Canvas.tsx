import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useScreenSize } from '../../platform/screenSize';
import { useDecorReduced } from '../../ui/reducedMotion';
import { DESIGN_W } from '../../ui/stageKit';
import { useScreenFocus } from '../../ui/useScreenFocus';
import { PausedContext, StillContext } from './Layer';

/** The box of every scene and of the stage behind it. */
export const SCENE_W = 358;
export const SCENE_H = 330;

/** A layout drawn 390 wide, whatever the window; its height follows. */
export function useCanvas() {
  const { width, height } = useScreenSize();
  const s = width > 0 ? width / DESIGN_W : 1;
  return { s, w: DESIGN_W, h: height / s, width, height };
}

/** The root of a guide's screen: everything inside is measured in units of the design, and moves only while it may. */
export function Canvas({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  const { s, h } = useCanvas();
  const still = useDecorReduced();
  const focused = useScreenFocus(true);
  return (
    <StillContext value={still}>
      <PausedContext value={!focused}>
        <View style={styles.window}>
          <View style={[styles.canvas, { height: h, transform: [{ scale: s }] }, style]}>{children}</View>
        </View>
      </PausedContext>
    </StillContext>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, overflow: 'hidden' },
  canvas: { position: 'absolute', left: 0, top: 0, width: DESIGN_W, transformOrigin: '0% 0%' },
});
