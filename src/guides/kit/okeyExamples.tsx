import { Text } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { pts } from './okeyKit';
import { T, Tile, TileRow } from './okeyTiles';

/** A tile beside text. */
export const TileIcon = ({ code, okey = false }: { code: string; okey?: boolean }) => (
  <Tile t={code === 'back' ? code : T(code)} w={22} h={30} okey={okey} glow={okey ? 'gold' : undefined} shadow={null} />
);

/** Two tiles side by side, each smaller than a `TileIcon`. */
export const TwoTilesIcon = ({ codes, okeyAt }: { codes: readonly [string, string]; okeyAt?: readonly number[] }) => (
  <TileRow tiles={codes.map(T)} w={16} h={22} gap={0} okeyAt={okeyAt} />
);

/** Shows which tile becomes the okey for an indicator. */
export const OkeyExample = ({ indicator, okey, text }: { indicator: string; okey: string; text: string }) => (
  <>
    <TileIcon code={indicator} />
    <Svg
      width={18}
      height={12}
      fill="none"
      stroke="#94A3B8"
      strokeWidth={2}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      <Path d="M2 6H15M11 2L15.5 6L11 10" />
    </Svg>
    <TileIcon code={okey} okey />
    <Text style={pts.caption}>{text}</Text>
  </>
);
