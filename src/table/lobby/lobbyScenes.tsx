/*
 * Maps each game key to the component that draws its waiting room. Six games share `CardTable` and
 * differ in the `Decor` they hand it, while the other three use `VoiceRoom` with their own scene
 * and walls. The small table components adapt the props of the table's centre to what a decor
 * takes, reading the counts and options from the lobby controls `c`.
 */
import type { ReactNode } from 'react';
import type { GameKey } from '../../core/catalog';
import { BatakDecor } from './BatakDecor';
import { CardTable, type LobbySceneProps, type LobbyTableCenterProps, okeyMatchFormatText } from './CardTableScene';
import { CasusScene } from './CasusScene';
import { CizScene } from './CizScene';
import { GeceScene } from './GeceScene';
import { OkeyDecor } from './OkeyDecor';
import { PistiDecor } from './PistiDecor';
import { RenkDecor } from './RenkDecor';
import { TavlaDecor } from './TavlaDecor';
import { CasusWalls, CizWalls, GeceWalls, VoiceRoom } from './VoiceRoomScene';

/**
 * The part of the props that the decors have in common: `filled` seats out of `n`.
 */
const factsOf = ({ c, felt }: LobbyTableCenterProps) => ({ felt, filled: c.filled, n: c.total });

function OkeyTable(props: LobbyTableCenterProps) {
  const { c } = props;
  const facts = { badge: okeyMatchFormatText(c), ready: c.readyCount, status: c.status, counting: c.counting };
  return <OkeyDecor {...factsOf(props)} {...facts} />;
}
/**
 * A missing `canak` counts as on, because only 0 turns it off. `BatakTable` treats `kozMaca` the
 * other way round: only 1 turns it on.
 */
const RenkTable = (props: LobbyTableCenterProps) => (
  <RenkDecor {...factsOf(props)} canak={props.c.options.canak !== 0} ready={props.c.readyCount} />
);
/**
 * The fallback applies to a missing target only. A target of 0 would be passed on as 0.
 */
const PistiTable = (props: LobbyTableCenterProps) => (
  <PistiDecor {...factsOf(props)} target={props.c.options.target ?? 101} />
);
const BatakTable = (props: LobbyTableCenterProps) => (
  <BatakDecor {...factsOf(props)} kozMaca={props.c.options.kozMaca === 1} ready={props.c.readyCount} />
);
const TavlaTable = (props: LobbyTableCenterProps) => (
  <TavlaDecor {...factsOf(props)} target={props.c.options.target ?? 5} />
);

/**
 * `okey101` and `okey` share this scene, so what differs between them has to come from `c`, such
 * as the badge text.
 */
const OkeyScene = (props: LobbySceneProps) => <CardTable {...props} Decor={OkeyTable} />;

/** The waiting room of each game. */
export const LOBBY_SCENES: Record<GameKey, (props: LobbySceneProps) => ReactNode> = {
  okey101: OkeyScene,
  okey: OkeyScene,
  renk: (props) => <CardTable {...props} Decor={RenkTable} />,
  pisti: (props) => <CardTable {...props} Decor={PistiTable} low />,
  batak: (props) => <CardTable {...props} Decor={BatakTable} />,
  tavla: (props) => <CardTable {...props} Decor={TavlaTable} low />,
  gece: (props) => <VoiceRoom {...props} Scene={GeceScene} Walls={GeceWalls} vignette={['#000000', 0.4]} />,
  ciz: (props) => <VoiceRoom {...props} Scene={CizScene} Walls={CizWalls} />,
  casus: (props) => <VoiceRoom {...props} Scene={CasusScene} Walls={CasusWalls} vignette={['#05031A', 0.45]} />,
};
