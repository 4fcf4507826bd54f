import { memo, useMemo } from 'react';
import { type GameEventBatch, useShownItemTimeout, useStateFromEvents } from '../../table/match/tableEvents';
import { PlayingCard } from '../cards/CardFace';
import { FlyingCard, useOnce } from '../cards/layers';
import { PistiCelebration } from './Celebration';
import { PILE_W, type PistiGeometry, pileTopPose, takenCenter } from './geometry';
import type { PistiView } from './rules/view';
import {
  advancePlayAnimation,
  applyViewToDisplay,
  type CelebratedPisti,
  createTableDisplayState,
  getCardPlayStageMs,
  type PlayScene,
  sweptCardFlights,
} from './scene';
import { CELEBRATION_MS, FLY_MS, SWEEP_FLIGHT_MS } from './timing';

type MakeScene = (events: GameEventBatch, before: PistiView, view: PistiView) => PlayScene | null;

/** Returns what the table shows of the latest events, and advances it as each stage ends. */
export function useTableEventDisplay(view: PistiView, makeScene: MakeScene) {
  const [shown, setShown] = useStateFromEvents(view, createTableDisplayState, (before, events) =>
    applyViewToDisplay(before, events, view, makeScene),
  );
  const { scene, celebration } = shown;
  useShownItemTimeout(scene, scene ? getCardPlayStageMs(scene) : 0, (done) =>
    setShown((now) => advancePlayAnimation(now, done)),
  );
  useShownItemTimeout(celebration, CELEBRATION_MS, (done) =>
    setShown((now) => (now.celebration === done ? { ...now, celebration: null } : now)),
  );
  return shown;
}

/** Returns the progress, from 0 to 1, of the animation that lights up the score bar when the points arrive. */
export const useScoreBarGlow = (celebration: CelebratedPisti | null, decor: boolean) =>
  useOnce(celebration?.id, CELEBRATION_MS, decor);

interface SceneProps {
  g: PistiGeometry;
  scene: PlayScene | null;
  celebration: CelebratedPisti | null;
  mySeat: number;
  /** Whether the card that the player dragged to the pile is still shown there. Then no other card has to fly. */
  carried: boolean;
  decor: boolean;
}

/** The flying cards and the celebration of a pişti. */
export const PistiAnimationLayer = memo(function PistiAnimationLayer({
  g,
  scene,
  celebration,
  mySeat,
  carried,
  decor,
}: SceneProps) {
  return (
    <>
      {scene?.stage === 'fly' && !carried ? (
        <FlyingCard
          key={`fly${scene.id}`}
          from={scene.from}
          to={pileTopPose(g.mid)}
          duration={FLY_MS}
          lift={scene.lift}
        >
          <PlayingCard card={scene.card} width={g.mid.px(PILE_W)} shadow="strong" />
        </FlyingCard>
      ) : null}
      {scene?.stage === 'sweep' && scene.sweepTo !== null ? (
        <Sweep key={`sweep${scene.id}`} g={g} scene={scene} mine={scene.sweepTo === mySeat} />
      ) : null}
      {celebration ? (
        <PistiCelebration
          key={`pisti${celebration.id}`}
          g={g}
          points={celebration.points}
          mine={celebration.mine}
          decor={decor}
        />
      ) : null}
    </>
  );
});

function Sweep({ g, scene, mine }: { g: PistiGeometry; scene: PlayScene; mine: boolean }) {
  const flights = useMemo(
    () => sweptCardFlights(g, scene.sweepCount, takenCenter(g, mine)),
    [g, scene.sweepCount, mine],
  );
  const width = g.mid.px(PILE_W);
  return flights.map((flight, i) => (
    <FlyingCard key={i} {...flight} duration={SWEEP_FLIGHT_MS}>
      <PlayingCard card={scene.card} faceDown={i > 0} width={width} />
    </FlyingCard>
  ));
}
