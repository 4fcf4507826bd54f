import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { RootStackParamList } from '../../core/routes';
import { useScreenSize } from '../../platform/screenSize';
import { hasTwoColumns, isShortWindow } from '../../ui/column';
import { REACTION_MS } from '../../ui/doubleTap';
import { useAppSafeArea } from '../../ui/insets';
import { MultiTouchContext } from '../../ui/MultiTouchButton';
import { TapShield } from '../../ui/TapShield';
import { InviteSheet } from './InviteSheet';
import { CardActions, VoiceActions } from './LobbyActionRows';
import { OptionChips, PageBackdrop, TopBar } from './LobbyBars';
import { ChatCard, InputBar, useMicOn } from './LobbyChat';
import { CardStrip, MiniStrip, VoiceStrip } from './LobbyStrips';
import { type LobbyControls, type LobbyScreenNavigation, useLobbyControls } from './lobbyControls';
import { type LobbyLook, lookOf, PAGE } from './lobbyLooks';
import { LOBBY_SCENES } from './lobbyScenes';
import { isSmallScene } from './sceneParts';
import { EditSheet } from './TableEditSheet';

export const LobbyScreen = ({ navigation }: NativeStackScreenProps<RootStackParamList, 'Lobby'>) => (
  <>
    <NewGameLobby navigation={navigation} />
    {/* On a slow connection the lobby opens late, and the player may still be tapping to get in. */}
    <TapShield pauseMs={REACTION_MS} />
  </>
);

/** The lobby of every game, not only of the new ones. */
export function NewGameLobby({ navigation }: { navigation: LobbyScreenNavigation }) {
  const c = useLobbyControls(navigation);
  const look = lookOf(c.game);
  const [isEditing, setIsEditing] = useState(false);
  const { canInvite, canEdit, setInviteOpen } = c;
  // Close a sheet that isn't allowed any more. Otherwise it would reopen when somebody leaves.
  useEffect(() => {
    if (!canInvite) setInviteOpen(false);
    if (!canEdit) setIsEditing(false);
  }, [canInvite, canEdit, setInviteOpen]);
  const readRules = () => navigation.navigate('GameHowTo', { game: c.game });
  return (
    <MultiTouchContext value>
      <LobbyView
        c={c}
        look={look}
        onRules={readRules}
        onShop={() => navigation.navigate('Shop')}
        onSettings={() => navigation.navigate('Settings')}
        onEdit={() => (c.classic ? navigation.navigate('CreateTable', { edit: true }) : setIsEditing(true))}
      />
      {c.canInvite && c.tableId ? (
        <InviteSheet visible={c.inviteOpen} tableId={c.tableId} onClose={() => c.setInviteOpen(false)} />
      ) : null}
      {c.canEdit && !c.classic ? (
        <EditSheet
          visible={isEditing}
          game={c.game}
          look={look}
          humans={c.humans}
          onClose={() => setIsEditing(false)}
        />
      ) : null}
    </MultiTouchContext>
  );
}

interface LobbyViewProps {
  c: LobbyControls;
  look: LobbyLook;
  onRules: () => void;
  onShop: () => void;
  onSettings: () => void;
  onEdit: () => void;
}

/** Height of everything but the scene, and of the scene in its own units. */
const ROOM_FOR = { voice: { others: 446, scene: 330 }, cards: { others: 398, scene: 338 } };
const SCENE_WIDTH = 366;
const SMALLEST_SCALE = 0.6;
/** Height of the bars above and below the scene when everything else is beside it. */
const BARS_LYING = 160;

function sceneScale(voice: boolean, width: number, height: number, isLying = false): number {
  const { others, scene } = ROOM_FOR[voice ? 'voice' : 'cards'];
  return Math.max(SMALLEST_SCALE, Math.min(width / SCENE_WIDTH, (height - (isLying ? BARS_LYING : others)) / scene));
}

function LobbyView({ c, look, onRules, onShop, onSettings, onEdit }: LobbyViewProps) {
  const screen = useScreenSize();
  const insets = useAppSafeArea();
  const isLying = hasTwoColumns(screen);
  const room = screen.width - 2 * SIDE;
  const width = Math.max(280, isLying ? (room - GAP) / 2 : room);
  const k = sceneScale(look.voice, width, screen.height - insets.top - insets.bottom - 4, isLying);
  const low = isSmallScene(k);
  const isTyping = c.keyboardH > 0;
  const part = { c, look };
  const Scene = LOBBY_SCENES[look.key];
  return (
    <View {...c.page} collapsable={false} style={[styles.screen, { paddingTop: insets.top + 4 }]}>
      <PageBackdrop look={look} />
      <TopBar {...part} onHelp={onRules} onShop={onShop} onSettings={onSettings} />
      {isTyping ? null : <OptionChips {...part} low={low} />}
      {/* With large text on a short phone, the page is taller than the screen. */}
      <ScrollView
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={styles.body}
        contentContainerStyle={[styles.parts, isLying ? styles.sideBySide : isShortWindow(screen) && styles.sceneLast]}
      >
        {isTyping ? null : <Scene {...part} width={width} k={k} />}
        <View style={[styles.rest, isLying && styles.beside]}>
          {isTyping ? <MiniStrip {...part} /> : null}
          {!isTyping && look.voice ? (
            <>
              <VoiceStrip {...part} />
              <VoiceActions {...part} onEdit={onEdit} onRules={onRules} />
            </>
          ) : null}
          {!isTyping && !look.voice ? (
            <>
              <CardStrip {...part} />
              <CardActions {...part} onEdit={onEdit} />
            </>
          ) : null}
          {look.voice ? <VoiceChat {...part} low={low} /> : <ChatCard {...part} />}
        </View>
      </ScrollView>
      <InputBar {...part} bottom={insets.bottom} />
    </View>
  );
}

const VoiceChat = (part: { c: LobbyControls; look: LobbyLook; low: boolean }) => (
  <ChatCard {...part} mic={{ on: useMicOn(part.c.tableId) }} />
);

const SIDE = 12;
const GAP = 10;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: PAGE },
  body: { flex: 1 },
  parts: { flexGrow: 1, gap: GAP, paddingTop: 8, paddingHorizontal: SIDE },
  sideBySide: { flexDirection: 'row' },
  // “Hazırım” has to be visible without scrolling.
  sceneLast: { flexDirection: 'column-reverse' },
  rest: { flexGrow: 1, gap: GAP },
  beside: { flexShrink: 1, flexBasis: 0 },
});
