/*
 * Draws the player's own avatar with its card count, the state of the turn or the buttons for it,
 * and the button to call the last card. `MeRow` first chooses between buttons and turn status,
 * then places the same three parts either in one row or in separate boxes, depending on the
 * layout. The parts get the whole props and keep no state of their own: presses go straight to the
 * callbacks. Both time displays take their deadline from `countdownOf`, so the arc and the text
 * count down the same turn. Sizes are multiplied by the layout's `k`.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { useSeatAnchor } from '../../table/gifts/seatAnchors';
import { Countdown, formatLeft } from '../../table/match/countdown';
import { briefName, SEAT_NAME_MAX } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { Avatar } from '../../ui/Avatar';
import { clamp01 } from '../../ui/easing';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import type { RenkLayout } from './layout';
import type { RenkView, RenkViewLegal } from './rules/view';
import { SonKartButton, type SonKartButtonState } from './SonKartButton';

interface MeRowProps {
  L: RenkLayout;
  view: RenkView;
  legal: RenkViewLegal;
  face: { uri?: string | null; gender?: string | null };
  /**
   * The full length of a turn, in the same unit as the time left. The arc and the late colour both
   * divide by it.
   */
  turnMs: number;
  /** Name of the player on turn. */
  turnName: string;
  sonState: SonKartButtonState;
  onSonKart(): void;
  onPass(): void;
  onPlayDrawn(): void;
  onDraw(): void;
  lite: boolean;
}

/**
 * The time left turns red below this share of the turn. With a turn of 20,000, that starts just
 * under 6,000; exactly 6,000 is not late yet.
 */
const LATE_FRACTION = 0.3;

/**
 * The player's own area: the avatar, whose turn it is or what the player can do, and the button to call the last card.
 */
export const MeRow = memo(function MeRow(props: MeRowProps) {
  // `memo` compares props by identity, so new callbacks or a new `view` render the whole row
  // again.
  const { L, view, legal, sonState, onSonKart, lite } = props;
  const { k, boxes, row } = L;
  const { myTurn, canPass } = legal;
  // A pending penalty counts only on the player's own turn. On a turn with neither a penalty nor
  // the option to pass, the status is shown instead of buttons.
  const hasActions = myTurn && (canPass || view.pending > 0);
  const avatar = <MyFace {...props} />;
  const status = hasActions ? <Actions {...props} /> : <TurnStatus {...props} />;
  const callButton = <SonKartButton state={sonState} onPress={onSonKart} k={k} lite={lite} />;
  // Without boxes, everything shares one row and the status takes the width that is left. With `k`
  // at 1, that is 372 less 50 for the avatar, two gaps of 8 and the call button.
  if (!boxes) {
    return (
      <View style={[styles.row, { left: row.x, top: row.y, width: 372 * k, height: 50 * k, gap: 8 * k }]}>
        {avatar}
        <View style={[styles.status, { gap: 8 * k }]}>{status}</View>
        {callButton}
      </View>
    );
  }
  // The box is renamed because `status` already holds the element that goes into it.
  const { meAvatar, buttons, status: statusBox, sonKart } = boxes;
  // The layer covers its whole parent but lets touches through between its parts. The buttons fill
  // a box of fixed size, while the status gets only a position and a width, so its height follows
  // its content.
  return (
    <View style={styles.layer}>
      <View style={[styles.place, { left: meAvatar.x, top: meAvatar.y }]}>{avatar}</View>
      {hasActions ? (
        <View style={[styles.buttons, boxStyle(buttons), { gap: 8 * k }]}>{status}</View>
      ) : (
        <View style={[styles.column, { left: statusBox.x, top: statusBox.y, width: statusBox.w, gap: 2 * k }]}>
          {status}
        </View>
      )}
      <View style={[styles.place, { left: sonKart.x, top: sonKart.y }]}>{callButton}</View>
    </View>
  );
});

const boxStyle = ({ x, y, w, h }: { x: number; y: number; w: number; h: number }) => ({
  left: x,
  top: y,
  width: w,
  height: h,
});

/**
 * On another player's turn there is no deadline, so the player's own arc and clock don't show
 * someone else's time.
 */
const countdownOf = ({ view, legal }: MeRowProps) => ({
  deadline: legal.myTurn ? view.deadline : undefined,
  serverNow: view.serverNow,
});

function MyFace(props: MeRowProps) {
  const { L, view, legal, face, turnMs, lite } = props;
  const { k } = L;
  const { myTurn } = legal;
  const count = view.myHand.length;
  // The seat may have no player, in which case the hook gets `undefined`. It still has to be
  // called on every render.
  const anchor = useSeatAnchor(view.players[view.mySeat]?.id);
  // `collapsable={false}` keeps Android from removing this view, which the anchor's ref needs.
  // `accessible` makes the avatar and the count a single element for screen readers, so the label
  // has to name the cards and the turn itself.
  return (
    <View
      ref={anchor}
      collapsable={false}
      accessible
      accessibilityLabel={`Sen, ${count} kart${myTurn ? ', sıra sende' : ''}`}
      style={[styles.face, { width: 50 * k, height: 50 * k }]}
    >
      <Countdown {...countdownOf(props)}>
        {(left) => <TurnArc k={k} left={left === null ? null : clamp01(left / turnMs)} />}
      </Countdown>
      <LinearGradient
        colors={myTurn ? ['#FFE9A8', '#F5C542', '#B9831A'] : ['rgba(255,255,255,0.4)', 'rgba(255,255,255,0.16)']}
        style={[
          styles.frame,
          { width: 40 * k, height: 40 * k, borderRadius: 20 * k },
          myTurn && !lite && styles.frameGlow,
        ]}
      >
        <View style={[styles.disc, { width: 36 * k, height: 36 * k, borderRadius: 18 * k }]}>
          <Avatar {...face} size={34 * k} />
        </View>
      </LinearGradient>
      <View style={[styles.count, { height: 18 * k, minWidth: 18 * k, borderRadius: 9 * k, paddingHorizontal: 3 * k }]}>
        <TableText size={10 * k}>{count}</TableText>
      </View>
    </View>
  );
}

/** Shows the time left as an arc around the player's own avatar. */
function TurnArc({ k, left }: { k: number; left: number | null }) {
  const size = 50 * k;
  // The stroke is 3.5 wide and centred on the radius. Leaving 2 free keeps its outer edge, 1.75
  // further out, inside the drawing.
  const r = 25 * k - 2;
  // The arc is one dash as long as the whole circle, shifted back by the part of the time that is
  // gone. With `k` at 1, the circumference is about 144.5; a quarter of the time left shifts it by
  // about 108.4, so about 36.1 stays visible. Null and 0 both leave only the dark track.
  const circumference = 2 * Math.PI * r;
  const circle = { cx: size / 2, cy: size / 2, r, strokeWidth: 3.5, fill: 'none' };
  return (
    <Svg width={size} height={size} style={styles.arc}>
      <Circle {...circle} stroke="rgba(0,0,0,0.4)" />
      {left ? (
        <Circle
          {...circle}
          stroke={left < LATE_FRACTION ? '#EF4444' : '#FFD35C'}
          strokeLinecap="round"
          strokeDasharray={[circumference, circumference]}
          strokeDashoffset={circumference * (1 - left)}
        />
      ) : null}
    </Svg>
  );
}

function TurnStatus(props: MeRowProps) {
  const { L, view, legal, turnMs, turnName } = props;
  const { k } = L;
  // The radius is half the height, which makes the ends round.
  const pill = { height: 24 * k, borderRadius: 12 * k, paddingHorizontal: 9 * k, gap: 5 * k };
  // Returns two siblings without a wrapper, so that `MeRow` can lay them out in a row or a column.
  // The text updates once a second. Its null check has to come before the division, because null
  // divided by a number is 0 and would look late.
  if (legal.myTurn) {
    return (
      <>
        <View style={[styles.pill, styles.myTurn, pill]}>
          <View style={[styles.dot, { width: 7 * k, height: 7 * k, borderRadius: 3.5 * k }]} />
          <TableText size={10.5 * k} numberOfLines={1} style={styles.heavy}>
            SIRA SENDE
          </TableText>
        </View>
        <Countdown {...countdownOf(props)} everyMs={1000}>
          {(left) => (
            <TableText
              size={17 * k}
              style={[styles.time, left !== null && left / turnMs < LATE_FRACTION && styles.late]}
            >
              {formatLeft(left)}
            </TableText>
          )}
        </Countdown>
      </>
    );
  }
  // Outside the playing phase nobody is on turn, so no name is shown.
  if (view.phase !== 'playing') return null;
  return (
    <View style={[styles.pill, styles.theirTurn, pill]}>
      <TableText size={11 * k} numberOfLines={1}>{`Sıra: ${briefName(turnName, SEAT_NAME_MAX)}`}</TableText>
    </View>
  );
}

/**
 * Shown only if the player can pass or has a penalty to draw. If both are true, the buttons for
 * the drawn card win.
 */
function Actions({ L, view, legal, onPass, onPlayDrawn, onDraw }: MeRowProps) {
  const { k, land } = L;
  const width = (land ? 66 : 78) * k;
  // Since passing isn't possible here, `pending` is above 0. With 4 pending cards the button reads
  // "Cezayı çek (+4)". It gets no minimum width, because its text is long enough to set one.
  if (!legal.canPass) {
    const { pending } = view;
    return (
      <PillButton
        k={k}
        look={styles.penalty}
        label={`${pending} ceza kartını çek`}
        onPress={onDraw}
        text={`Cezayı çek (+${pending})`}
      />
    );
  }
  // Both buttons share a minimum width, so the short words "At" and "Geç" don't make them differ
  // in size.
  return (
    <>
      <PillButton k={k} width={width} look={styles.play} label="Çektiğin kartı at" onPress={onPlayDrawn} text="At" />
      <PillButton k={k} width={width} look={styles.pass} label="Geç, sırayı bırak" onPress={onPass} text="Geç" />
    </>
  );
}

/**
 * `label` is what a screen reader says and can be more explicit than the visible `text`. `width`
 * is only a minimum, so longer text widens the button.
 */
interface PillButtonProps {
  k: number;
  width?: number;
  look: object;
  label: string;
  onPress(): void;
  text: string;
}

/**
 * The order of the styles matters: `look` comes after the base style to add its colours, and the
 * pressed opacity comes last.
 */
const PillButton = ({ k, width, look, label, onPress, text }: PillButtonProps) => (
  <MultiTouchButton
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={6}
    onPress={onPress}
    style={({ pressed }) => [
      styles.button,
      { height: 40 * k, minWidth: width, borderRadius: 20 * k, paddingHorizontal: 12 * k },
      look,
      pressed && styles.pressed,
    ]}
  >
    <TableText size={14 * k} numberOfLines={1} style={styles.heavy}>
      {text}
    </TableText>
  </MultiTouchButton>
);

/**
 * Holds only what doesn't depend on `k`; scaled sizes are added where the styles are used.
 * Containers with `box-none` take no touches themselves, so the gaps between their children don't
 * block what lies below.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  row: { position: 'absolute', flexDirection: 'row', alignItems: 'center', pointerEvents: 'box-none' },
  status: { flex: 1, flexDirection: 'row', alignItems: 'center', pointerEvents: 'box-none' },
  place: { position: 'absolute' },
  buttons: { position: 'absolute', flexDirection: 'row', justifyContent: 'flex-end', pointerEvents: 'box-none' },
  column: { position: 'absolute', alignItems: 'flex-start' },
  face: { alignItems: 'center', justifyContent: 'center' },
  // An SVG circle starts at three o'clock. Rotate it so that the arc starts at twelve.
  arc: { position: 'absolute', left: 0, top: 0, transform: [{ rotate: '-90deg' }] },
  frame: { alignItems: 'center', justifyContent: 'center' },
  frameGlow: { boxShadow: '0px 0px 12px rgba(245, 197, 66, 0.7)' },
  disc: { alignItems: 'center', justifyContent: 'center', backgroundColor: '#121C33' },
  count: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: '#FFFFFF',
    backgroundColor: '#C026D3',
  },
  pill: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  myTurn: { borderColor: '#F5C542', backgroundColor: 'rgba(245, 197, 66, 0.18)' },
  theirTurn: { borderColor: 'rgba(255, 255, 255, 0.14)', backgroundColor: 'rgba(10, 14, 30, 0.6)' },
  dot: { backgroundColor: '#F5C542' },
  heavy: { fontWeight: '900' },
  time: { fontWeight: '900', fontVariant: ['tabular-nums'] },
  late: { color: '#FF8A7A' },
  button: { alignItems: 'center', justifyContent: 'center', borderWidth: 1.5 },
  play: { borderColor: '#E85D4C', backgroundColor: '#E85D4C' },
  pass: { borderColor: '#A9B8D6', backgroundColor: '#121C33' },
  penalty: { borderColor: '#FFD4CC', backgroundColor: '#E0452F' },
  pressed: { opacity: 0.85 },
});
