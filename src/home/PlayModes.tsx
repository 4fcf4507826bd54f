import type { ComponentProps } from 'react';
import { ModeSheet } from '../table/ModeSheet';
import { StageClock, useStageRunning } from './stageClock';

/** The sheet of modes with a clock of its own: this tab has none. */
export function PlayModes(props: ComponentProps<typeof ModeSheet>) {
  const running = useStageRunning();
  return (
    <StageClock running={running && props.game !== null}>
      <ModeSheet {...props} />
    </StageClock>
  );
}
