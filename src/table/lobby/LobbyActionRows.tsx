/*
 * Draws the lobby's buttons for getting ready, inviting, editing or reading the rules, and
 * starting the match, in two layouts. `CardActions` puts them in a single row, while
 * `VoiceActions` stacks two rows of lower buttons. Both take the lobby's state and actions from
 * `c` and the colours from `look`, and hold no state of their own. Once `c.counting` is set, both
 * swap the ready button for `Starting`, so the player can no longer change readiness from here.
 * Two guards, `FormerInvitePlace` and the check in `StartNow`, deal with taps that were aimed at a
 * button which has just changed place.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppGradient } from '../../ui/AppGradient';
import { ScalePress } from '../../ui/Buttons';
import { Text } from '../../ui/boxedText';
import { EARLY_TAP_MS, useEarlyTapCheck } from '../../ui/doubleTap';
import { TapShield } from '../../ui/TapShield';
import { useSecondsToStart } from '../lobbySession';
import {
  CheckIcon,
  GearIcon,
  InviteIcon,
  InviteIcon2,
  PlayIcon,
  ReadyCircleIcon,
  ReadyTickIcon,
  RulesIcon,
  SlidersIcon,
} from './lobbyIcons';
import { angle, MUTED, READY_GREEN } from './lobbyLooks';
import { Shine } from './lobbyMotion';
import type { LobbyPartProps } from './lobbyParts';

const ACTION_STOPS = [0, 0.55, 1];
const READY_ANGLE = angle(128);
const STARTING_ANGLE = angle(98);
const GREEN = ['#34D399', '#059669'] as const;
const GOLD = ['#FFC542', '#F59E0B'] as const;

/**
 * Spoken label of the ready state in both layouts. It names the state and what a tap does, because
 * the visible text of `VoiceReady` says only “Hazırsın”.
 */
const READY_LABEL = 'Hazırsın. Vazgeçmek için dokun';

/** Shows the seconds until the match starts, in place of the “Hazırım” button. */
function Starting({ height }: { height: number }) {
  // The hook is called here and not in the parents, so a new number re-renders this panel without
  // the buttons around it.
  const seconds = useSecondsToStart();
  return (
    <AppGradient colors={GREEN} {...STARTING_ANGLE} style={[styles.wide, styles.gradient, { height }]}>
      <View
        accessible
        accessibilityLabel={`Oyun ${seconds} saniye içinde başlıyor`}
        style={[styles.wide, styles.content]}
      >
        <View style={styles.whiteDisc}>
          <CheckIcon size={13} color="#059669" />
        </View>
        <Text style={styles.onColor}>Başlıyor {seconds}</Text>
      </View>
    </AppGradient>
  );
}

/**
 * The ready button is `wide` and takes the width that the side buttons leave, so it grows when
 * “Davet et” or “Düzenle” goes away. If inviting isn't possible, `FormerInvitePlace` is rendered
 * instead of the button; it adds no width to the row.
 */
export function CardActions({ c, look, onEdit }: LobbyPartProps & { onEdit: () => void }) {
  // This returns before the side buttons are built, so inviting and editing disappear together
  // with the ready button during the countdown.
  if (c.counting) {
    return (
      <View style={styles.row}>
        <Starting height={CARD_HEIGHT} />
      </View>
    );
  }
  // Shared by “Davet et” and “Düzenle”, so that both keep the width `SIDE_WIDTH`, which
  // `formerInvite` relies on.
  const sideStyle = [styles.side, { borderColor: look.lightEdge }];
  return (
    <View style={styles.row}>
      {c.meReady ? (
        <ScalePress
          accessibilityLabel={READY_LABEL}
          onPress={c.toggleReady}
          style={[styles.wide, styles.cardButton, styles.isReady]}
        >
          <View style={styles.greenDisc}>
            <CheckIcon size={15} color="#FFFFFF" />
          </View>
          <View>
            <Text style={styles.readyText}>Hazırsın</Text>
            <Text style={styles.readyNote}>Vazgeçmek için dokun</Text>
          </View>
        </ScalePress>
      ) : (
        <ScalePress
          accessibilityLabel="Hazırım"
          onPress={c.toggleReady}
          style={[styles.wide, styles.lifted, { boxShadow: `0 5px 10px ${look.actionShadow}` }]}
        >
          <AppGradient
            colors={look.action}
            locations={ACTION_STOPS}
            {...READY_ANGLE}
            style={[styles.gradient, { height: CARD_HEIGHT }]}
          >
            <Shine height={CARD_HEIGHT} travel={340} />
            <ReadyCircleIcon />
            <Text style={[styles.onColor, styles.large]}>Hazırım</Text>
          </AppGradient>
        </ScalePress>
      )}
      {c.canInvite ? (
        <ScalePress
          activeScale={0.94}
          accessibilityLabel="Takipçilerini masaya davet et"
          onPress={() => c.setInviteOpen(true)}
          style={sideStyle}
        >
          <InviteIcon color={look.main} />
          <Text style={[styles.sideText, { color: look.accent }]}>Davet et</Text>
        </ScalePress>
      ) : (
        <FormerInvitePlace />
      )}
      {c.canEdit ? (
        <ScalePress activeScale={0.94} accessibilityLabel="Masayı düzenle" onPress={onEdit} style={sideStyle}>
          <GearIcon color={look.main} />
          <Text style={[styles.sideText, { color: look.accent }]}>Düzenle</Text>
        </ScalePress>
      ) : null}
    </View>
  );
}

/**
 * Ignores taps where “Davet et” was until a moment ago. When the last seat is taken, “Hazırım” grows into that place,
 * and the player may be tapping there just then.
 */
const FormerInvitePlace = () => (
  <View style={styles.formerInvite}>
    <TapShield pauseMs={EARLY_TAP_MS} />
  </View>
);

interface VoiceActionsProps extends LobbyPartProps {
  /**
   * `VoiceActions` offers one of these two at a time: `onEdit` if `c.canEdit` is set, otherwise
   * `onRules`.
   */
  onEdit: () => void;
  onRules: () => void;
}

/**
 * The upper row holds one or two `wide` items. Alone, the ready button fills the row; for the
 * owner it shares the width equally with `StartNow`. The lower row works the same way: its second
 * button is there in both cases, and “Davet et” halves it when it appears.
 */
export function VoiceActions({ c, look, onEdit, onRules }: VoiceActionsProps) {
  return (
    <View style={styles.rows}>
      <View style={styles.row}>
        {c.counting ? <Starting height={VOICE_HEIGHT} /> : <VoiceReady c={c} look={look} />}
        {!c.counting && c.isOwner ? <StartNow c={c} look={look} /> : null}
      </View>
      <View style={styles.row}>
        {c.canInvite ? (
          <SmallButton
            look={look}
            label="Davet et"
            spokenText="Takipçilerini odaya davet et"
            icon={<InviteIcon2 color={look.main} />}
            onPress={() => c.setInviteOpen(true)}
          />
        ) : null}
        {c.canEdit ? (
          <SmallButton look={look} label="Masayı düzenle" icon={<SlidersIcon color={look.main} />} onPress={onEdit} />
        ) : (
          <SmallButton look={look} label="Oyun kuralları" icon={<RulesIcon color={look.main} />} onPress={onRules} />
        )}
      </View>
    </View>
  );
}

/**
 * One button serves both states, and a tap calls `toggleReady` in either. When ready, it is green
 * with a tick; otherwise it is gold, and `onGold` comes after `onColor` in the list so that dark
 * text replaces the white.
 */
function VoiceReady({ c: { meReady, toggleReady } }: LobbyPartProps) {
  return (
    <ScalePress
      accessibilityLabel={meReady ? READY_LABEL : 'Hazırım'}
      onPress={toggleReady}
      style={[styles.wide, styles.lifted, meReady ? styles.greenShadow : styles.goldShadow]}
    >
      <AppGradient colors={meReady ? GREEN : GOLD} {...READY_ANGLE} style={[styles.gradient, { height: VOICE_HEIGHT }]}>
        {meReady ? <ReadyTickIcon size={20} /> : null}
        <Text style={[styles.onColor, !meReady && styles.onGold]}>{meReady ? 'Hazırsın' : 'Hazırım'}</Text>
      </AppGradient>
    </ScalePress>
  );
}

/**
 * Lets the owner start without waiting for the countdown. `missing` and `canStart` are separate
 * conditions: the first chooses the spoken label, the second decides whether a press counts, and
 * either can dim the button.
 */
function StartNow({ c: { missing, canStart, startNow }, look }: LobbyPartProps) {
  // When the owner of the table leaves, this button appears on the right half of the next owner's “Hazırsın”.
  const isEarlyTap = useEarlyTapCheck();
  // With `missing` at 2, the label is “Şimdi başlat. 2 kişi daha gerekli”, so a screen reader also
  // tells why the button is dim. In `onPress`, a truthy result of `isEarlyTap()` ends the
  // expression, and `startNow` isn't called.
  return (
    <ScalePress
      accessibilityLabel={missing > 0 ? `Şimdi başlat. ${missing} kişi daha gerekli` : 'Oyunu şimdi başlat'}
      disabled={!canStart}
      onPress={() => isEarlyTap() || startNow()}
      style={[
        styles.wide,
        styles.lifted,
        { boxShadow: `0 5px 10px ${look.actionShadow}` },
        (missing > 0 || !canStart) && styles.dim,
      ]}
    >
      <AppGradient colors={look.action} locations={ACTION_STOPS} style={[styles.gradient, { height: VOICE_HEIGHT }]}>
        <View style={styles.playDisc}>
          <PlayIcon size={11} color="#FFFFFF" />
        </View>
        <Text style={styles.onColor}>Şimdi başlat</Text>
      </AppGradient>
    </ScalePress>
  );
}

interface SmallButtonProps extends Pick<LobbyPartProps, 'look'> {
  label: string;
  /**
   * What a screen reader says if the visible label is too short to stand alone. Without it,
   * `label` is read.
   */
  spokenText?: string;
  icon: ReactNode;
  onPress: () => void;
}

/**
 * The default of `spokenText` reads `label`, so `label` must stay before it in the parameter list.
 */
const SmallButton = ({ look, label, spokenText = label, icon, onPress }: SmallButtonProps) => (
  <ScalePress
    accessibilityLabel={spokenText}
    onPress={onPress}
    style={[styles.wide, styles.small, { borderColor: look.lightEdge }]}
  >
    {icon}
    <Text style={styles.smallText}>{label}</Text>
  </ScalePress>
);

/**
 * The components above read these sizes while rendering, when the module has finished loading.
 * `styles` reads them at once, so they must stay above it.
 */
const CARD_HEIGHT = 54;
const VOICE_HEIGHT = 44;
/**
 * `formerInvite` derives its place from this width and `GAP`. Its margin is -66 - 8 = -74, and the
 * row adds a gap of 8, so it starts 66 before the end of “Hazırım” and ends exactly there.
 * Together, 8 - 74 + 66 = 0, so it takes no space.
 */
const SIDE_WIDTH = 66;
const GAP = 8;

/**
 * `as const` keeps values such as 'row' as literal types. As plain strings, they wouldn't fit the
 * style types when spread below.
 */
const centred = { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 } as const;

/**
 * In the style lists above, a later entry overrides an earlier one, which is how `large` raises
 * the 15 of `onColor` to 17. The wrapper `formerInvite` is `box-none`, so it takes no touches
 * itself and leaves them to the shield inside.
 */
const styles = StyleSheet.create({
  rows: { gap: GAP },
  row: { flexDirection: 'row', gap: GAP },
  wide: { flex: 1, minWidth: 0 },
  content: centred,
  gradient: { ...centred, borderRadius: 16 },
  lifted: { borderRadius: 16 },
  greenShadow: { boxShadow: '0 5px 10px rgba(5,150,105,0.3)' },
  goldShadow: { boxShadow: '0 5px 10px rgba(245,158,11,0.34)' },
  cardButton: { ...centred, height: CARD_HEIGHT, borderRadius: 16 },
  isReady: { borderWidth: 2, borderColor: READY_GREEN, backgroundColor: '#FFFFFF' },
  greenDisc: { ...centred, width: 28, height: 28, borderRadius: 14, backgroundColor: READY_GREEN },
  whiteDisc: { ...centred, width: 24, height: 24, borderRadius: 12, backgroundColor: '#FFFFFF' },
  playDisc: { ...centred, width: 22, height: 22, borderRadius: 11, backgroundColor: 'rgba(255,255,255,0.24)' },
  readyText: { color: '#047857', fontSize: 15, lineHeight: 18, fontWeight: '900' },
  readyNote: { color: MUTED, fontSize: 10.5, fontWeight: '600' },
  onColor: { color: '#FFFFFF', fontSize: 15, fontWeight: '900', fontVariant: ['tabular-nums'] },
  onGold: { color: '#2B1A00' },
  large: { fontSize: 17 },
  // Covers the right end of “Hazırım”. The negative margin keeps it from taking up space in the row.
  formerInvite: { width: SIDE_WIDTH, marginLeft: -SIDE_WIDTH - GAP, pointerEvents: 'box-none' },
  side: {
    width: SIDE_WIDTH,
    height: CARD_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    borderRadius: 16,
    borderWidth: 1,
    backgroundColor: '#FFFFFF',
  },
  sideText: { fontSize: 11, fontWeight: '800' },
  small: { ...centred, height: 40, borderRadius: 14, borderWidth: 1, backgroundColor: '#FFFFFF' },
  smallText: { color: '#1B2A4A', fontSize: 13, fontWeight: '800' },
  dim: { opacity: 0.55 },
});
