/*
 * Shows a full hand whose four groups are framed and named one after another, with the fifteenth
 * tile floating beside them. Frames and name tags come from the same `TILE_GROUP_FRAMES` list, so
 * they stay aligned, and the closing pill has its own beat.
 */
import { View } from 'react-native';
import { kfFloat } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { TONE_OKEY } from '../kit/feltStage';
import { kfReady, kfS1, kfS2, kfS3, kfS4, kfTapC, LOOP_MS } from '../kit/okeyBeats';
import { Label, OkPill, Tap, ToneTag } from '../kit/okeyKit';
import { at, center } from '../kit/sceneStyles';
import { FifteenthTile, GroupFrame, Hand, TILE_GROUP_FRAMES } from './parts';

/**
 * Matched to `TILE_GROUP_FRAMES` by index. A frame and its tag share a beat, so they appear
 * together, and an extra frame would need an extra beat here.
 */
const BEATS = [kfS1, kfS2, kfS3, kfS4];

/** Fourteen tiles form four groups. The fifteenth can finish the hand. */
export const GoalScene = () => (
  <>
    <Hand y={118}>
      <A kf={kfFloat()} dur={2400} style={at(296, 110)}>
        <FifteenthTile />
      </A>
    </Hand>
    {TILE_GROUP_FRAMES.map(({ x, w, down }, i) => (
      <GroupFrame key={i} x={x} y={114 + down} w={w} kf={BEATS[i]} />
    ))}
    {TILE_GROUP_FRAMES.map(({ x, w, down, name }, i) => (
      <A key={i} kf={BEATS[i]} dur={LOOP_MS} ease="ease-out" style={[at(x, 98 + down, w), center]}>
        <ToneTag text={name} tone={TONE_OKEY} />
      </A>
    ))}
    <Label text="15. TAŞ" x={280} y={84} w={64} />
    <Tap x={288} y={108} size={48} kf={kfTapC} />
    <View style={[at(0, 270, 358), center]}>
      <A kf={kfReady} dur={LOOP_MS} ease="ease-out">
        <OkPill text="14 TAŞ GRUPTA · BİTİRMEYE HAZIR" />
      </A>
    </View>
  </>
);
