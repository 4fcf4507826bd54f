import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { RootStackParamList } from '../../core/routes';
import { useScreenSize } from '../../platform/screenSize';
import { hasTwoColumns, isShortWindow } from '../../ui/column';
import { EARLY_TAP_MS } from '../../ui/doubleTap';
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
import { isSmallLobbyScene } from './sceneParts';
import { EditSheet } from './TableEditSheet';

export const LobbyScreen = ({ navigation }: NativeStackScreenProps<RootStackParamList, 'Lobby'>) => (
  <NewGameLobby navigation={navigation} />
);

/** The lobby of every game, not only of the new ones. */
export function NewGameLobby({ navigation }: { navigation: LobbyScreenNavigation }) {
  const c = useLobbyControls(navigation);
  const look = lookOf(c.game);
  const [isEditing, setIsEditing] = useState(false);
  const { canInvite, canEdit, inviteOpen, setInviteOpen } = c;
  const hasForbiddenSheet = (inviteOpen && !canInvite) || (isEditing && !canEdit);
  // Close a sheet that isn't allowed any more. Otherwise it would open by itself when it is allowed again, for example
  // because somebody has left.
  useEffect(() => {
    if (!hasForbiddenSheet) return;
    setInviteOpen(false);
    setIsEditing(false);
  }, [hasForbiddenSheet, setInviteOpen]);
  const openRules = () => navigation.navigate('GameHowTo', { game: c.game });
  return (
    <MultiTouchContext value>
      <LobbyView
        c={c}
        look={look}
        onRules={openRules}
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
      {/* The player may still be tapping when the lobby opens late on a slow connection, or when a sheet closes by
          itself. The shield keeps those taps from pressing something in the lobby. Its key changes in the same render
          that removes the sheet, so no tap can get through before the new shield is there. */}
      <TapShield key={String(hasForbiddenSheet)} pauseMs={EARLY_TAP_MS} />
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

/**
 * `scene` is the height of the scene's drawing in its own units, and `others` the height reserved for the rest of the
 * page.
 */
const HEIGHTS = { voice: { others: 446, scene: 330 }, cards: { others: 398, scene: 338 } };
const SCENE_WIDTH = 366;
const MIN_SCALE = 0.6;
/** Height of the bars above and below the scene when everything else is beside it. */
const LANDSCAPE_BARS_HEIGHT = 160;

function sceneScale(voice: boolean, width: number, height: number, isLandscape = false): number {
  const { others, scene } = HEIGHTS[voice ? 'voice' : 'cards'];
  return Math.max(
    MIN_SCALE,
    Math.min(width / SCENE_WIDTH, (height - (isLandscape ? LANDSCAPE_BARS_HEIGHT : others)) / scene),
  );
}

function LobbyView({ c, look, onRules, onShop, onSettings, onEdit }: LobbyViewProps) {
  const screen = useScreenSize();
  const insets = useAppSafeArea();
  const isLandscape = hasTwoColumns(screen);
  const contentWidth = screen.width - 2 * SIDE_PADDING;
  const width = Math.max(280, isLandscape ? (contentWidth - GAP) / 2 : contentWidth);
  const k = sceneScale(look.voice, width, screen.height - insets.top - insets.bottom - 4, isLandscape);
  const low = isSmallLobbyScene(k);
  const isTyping = c.keyboardH > 0;
  const partProps = { c, look };
  const Scene = LOBBY_SCENES[look.key];
  return (
    <View {...c.page} collapsable={false} style={[styles.screen, { paddingTop: insets.top + 4 }]}>
      <PageBackdrop look={look} />
      <TopBar {...partProps} onHelp={onRules} onShop={onShop} onSettings={onSettings} />
      {isTyping ? null : <OptionChips {...partProps} low={low} />}
      {/* The page scrolls, because with large text on a short phone it is taller than the screen. */}
      <ScrollView
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={styles.body}
        contentContainerStyle={[
          styles.parts,
          isLandscape ? styles.sideBySide : isShortWindow(screen) && styles.sceneLast,
        ]}
      >
        {isTyping ? null : <Scene {...partProps} width={width} k={k} />}
        <View style={[styles.rest, isLandscape && styles.beside]}>
          {isTyping ? <MiniStrip {...partProps} /> : null}
          {!isTyping && look.voice ? (
            <>
              <VoiceStrip {...partProps} />
              <VoiceActions {...partProps} onEdit={onEdit} onRules={onRules} />
            </>
          ) : null}
          {!isTyping && !look.voice ? (
            <>
              <CardStrip {...partProps} />
              <CardActions {...partProps} onEdit={onEdit} />
            </>
          ) : null}
          {look.voice ? <VoiceChat {...partProps} low={low} /> : <ChatCard {...partProps} />}
        </View>
      </ScrollView>
      <InputBar {...partProps} bottom={insets.bottom} />
    </View>
  );
}

const VoiceChat = (partProps: { c: LobbyControls; look: LobbyLook; low: boolean }) => (
  <ChatCard {...partProps} mic={{ on: useMicOn(partProps.c.tableId) }} />
);

const SIDE_PADDING = 12;
const GAP = 10;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: PAGE },
  body: { flex: 1 },
  parts: { flexGrow: 1, gap: GAP, paddingTop: 8, paddingHorizontal: SIDE_PADDING },
  sideBySide: { flexDirection: 'row' },
  // Puts the scene below the buttons and the chat, so that “Hazırım” is visible without scrolling.
  sceneLast: { flexDirection: 'column-reverse' },
  rest: { flexGrow: 1, gap: GAP },
  beside: { flexShrink: 1, flexBasis: 0 },
});
