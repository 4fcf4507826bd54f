/*
 * Renders the widgets of the social tables with fixed sample data, once in the dark tone and once
 * in the light one, so their states can be compared side by side. The constants at the top are
 * shared by both tables, and `Table` hands them to the widgets together with its tone. Handlers do
 * nothing, so a tap leaves the sample data as it is.
 */
import { StyleSheet, View } from 'react-native';
import { ActionBar } from './ActionBar';
import { ChatButton, ChatPanel } from './ChatPanel';
import { InfoPill } from './InfoPill';
import * as icons from './icons';
import { PhaseHeader } from './PhaseHeader';
import { PlayerRing } from './PlayerRing';
import type { SocialSeatData } from './SocialSeat';
import type { SocialVoiceState } from './socialVoice';
import { DARK_TONE, LIGHT_TONE, type SocialTone } from './tones';
import { MicButton, PttSwitch } from './VoiceControls';

const nothing = () => undefined;
/**
 * `more` is spread last, so a sample can override the defaults as well as add flags.
 */
const player = (seat: number, name: string, more: Partial<SocialSeatData>): SocialSeatData => ({
  seat,
  id: '',
  name,
  ...more,
});
/**
 * Each entry shows a different seat state. `PlayerRing` looks up a seat's place by its `seat`
 * number and skips a seat without a place, so keep the numbers running from 0.
 */
const SEATS = [
  player(0, 'Sen', { me: true }),
  player(1, 'Ayşe Nur', { selectable: true, sub: 'seçilebilir' }),
  player(2, 'İrem Ö.', { votes: 3, lead: true, sub: 'en çok oy' }),
  player(3, 'Ömer', { selectable: true, myPick: true, sub: 'senin oyun' }),
  player(4, 'Kaan Taş', { dead: true, tomb: true, sub: 'elendi' }),
  player(5, 'Çağla', { target: true, sub: 'soruluyor' }),
];

/**
 * Base state for the microphone buttons. Samples are spread over it and replace just the fields
 * they name: `{ ptt: true }` still has `micOn: false` and `talking: true`.
 */
const VOICE: SocialVoiceState = {
  ready: true,
  isGuest: false,
  valid: true,
  on: true,
  talking: true,
  listening: false,
  joining: false,
  micOn: false,
  canSpeak: true,
  canTalk: true,
  listenOn: true,
  ptt: false,
  toggleMic: nothing,
  pressIn: nothing,
  pressOut: nothing,
  setPtt: nothing,
  toggleListen: nothing,
};
/**
 * One button per entry; the empty one shows the base state unchanged. The list is constant, so its
 * indexes can serve as keys.
 */
const VOICES: Partial<SocialVoiceState>[] = [{ micOn: true }, { ptt: true }, {}, { joining: true }, { canTalk: false }];
/**
 * A plain object with `current` is enough for a ref here. Both tables pass this same object, so
 * their writable panels share one draft.
 */
const DRAFT = { current: '' };
/**
 * The writer is part of the text: the chat splits it at the first ": ", so "Ömer: Dinliyordum!"
 * gets "Ömer" as its highlighted name.
 */
const LINES = [
  { id: '1', text: 'Ayşe Nur: Bence Ömer çok sessiz' },
  { id: '2', text: 'Ömer: Dinliyordum!' },
];

/** Widgets of Gece Köyü and Casus Kim, in both colour schemes */
export const DevSocialWidgetGallery = () => (
  <View style={styles.tones}>
    <Table tone={DARK_TONE} background="#1A0E26" />
    <Table tone={LIGHT_TONE} background="#EEF2FF" />
  </View>
);

const Table = ({ tone, background }: { tone: SocialTone; background: string }) => (
  <View style={[styles.table, { backgroundColor: background }]}>
    <View style={styles.row}>
      {Object.entries(icons).map(([name, Icon]) => (
        <Icon key={name} size={20} color={tone.icon} />
      ))}
    </View>
    {[false, true].map((compact) => (
      <PhaseHeader
        key={String(compact)}
        tone={tone}
        compact={compact}
        icon={<icons.SunIcon size={20} color="#FFFFFF" />}
        iconColors={tone.primary}
        tag="GÜN 1 · GÜNDÜZ"
        title="Tartışma"
        hint="Konuş, şüphelendiğin kişiyi söyle"
        leftMs={compact ? 9000 : 61_000}
        totalMs={90_000}
      />
    ))}
    <View style={styles.row}>
      <InfoPill tone={tone} icon={<icons.PeopleIcon color={tone.pillText} />} text="6/8" />
      <InfoPill flex tone={tone} icon={<icons.MoonIcon />} text="Dün gece İrem öldü" strong="İrem" />
    </View>
    <View style={styles.ring}>
      <PlayerRing seats={SEATS} mySeat={0} tone={tone} avatar={54} onPressSeat={nothing} />
    </View>
    <ActionBar tone={tone} title="Oyunu ver" sub="3/6 kişi oy verdi" button={{ label: 'Hazırım', onPress: nothing }} />
    <ActionBar
      tone={tone}
      title="4/5 kişi hazır"
      sub="İstersen vazgeç"
      button={{ label: 'Vazgeç', kind: 'ghost', onPress: nothing }}
    />
    <View style={styles.row}>
      {VOICES.map((state, index) => (
        <MicButton key={index} voice={{ ...VOICE, ...state }} tone={tone} size={52} labelWidth={60} scale={0.8} />
      ))}
    </View>
    <View style={styles.row}>
      <MicButton voice={{ ...VOICE, ready: false }} tone={tone} size={52} />
      <ChatButton tone={tone} open={false} unread={12} onPress={nothing} />
      <ChatButton tone={tone} open onPress={nothing} />
    </View>
    <View style={styles.row}>
      <PttSwitch tone={tone} value onChange={nothing} />
      <PttSwitch tone={tone} value={false} stacked onChange={nothing} />
    </View>
    <ChatPanel tone={tone} lines={LINES} draft={DRAFT} onSend={nothing} onClose={nothing} />
    <ChatPanel tone={tone} lines={[]} draft={DRAFT} onSend={nothing} canWrite={false} />
  </View>
);

/**
 * `PlayerRing` fills its parent, so `ring` needs a fixed height; without one it would collapse.
 * The two tables stand side by side from 694 units of width (2 × 340 + 14) and wrap below that.
 */
const styles = StyleSheet.create({
  tones: { flexDirection: 'row', flexWrap: 'wrap', gap: 14 },
  table: { width: 340, gap: 10, padding: 10, borderRadius: 16 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  ring: { height: 330 },
});
