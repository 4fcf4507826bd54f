/*
 * Presents a matched player in a modal over a dimmed backdrop, with the shared question and answer
 * and buttons for chatting or viewing the profile. The component holds no state of its own: the
 * match and the texts come in as props, and closing, chatting and opening the profile are left to
 * the caller's callbacks. An inner card component owns the entrance animation, which starts when
 * the card mounts and is skipped when reduced motion is on.
 */
import { type ReactNode, useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { resolveAvatarUrl } from '../core/avatarAddress';
import type { SameAnswerMatch } from '../core/service/socialApi';
import { AppGradient } from '../ui/AppGradient';
import { AppModal } from '../ui/AppModal';
import { Avatar } from '../ui/Avatar';
import { notTabbable } from '../ui/aria';
import { PrimaryButton } from '../ui/Buttons';
import { Pressable } from '../ui/Pressable';
import { useDecorReduced } from '../ui/reducedMotion';
import { withSpring } from '../ui/spring';
import { colors } from '../ui/theme';
import { VipBadge } from '../ui/Vip';

interface MatchModalProps {
  match: SameAnswerMatch;
  question: string;
  /**
   * An empty answer hides the whole quote box, the question included.
   */
  answer: string;
  /**
   * Called by the back action and by a press on the backdrop. The other two buttons don't call it,
   * so their handlers must close the modal themselves if it should go away.
   */
  onClose: () => void;
  onChat: () => void;
  onProfile: () => void;
}

/** Introduces somebody who gave the same answer to the question of the day. */
export function MatchModal({ match, question, answer, onClose, onChat, onProfile }: MatchModalProps) {
  // The id serves as the key of Card. A different match therefore mounts a new card and plays the
  // entrance again, instead of swapping the text in place.
  const { id, name, age, city, gender, online, isVip } = match;
  // Missing parts are dropped before joining: 'Ankara' and online give "Ankara · Şu an çevrimiçi",
  // and an offline player gives just "Ankara". With neither part the result is an empty string,
  // and the fallback sentence is shown below the name.
  const about = [city, online && 'Şu an çevrimiçi'].filter(Boolean).join(' · ');
  return (
    <AppModal animationType="fade" onBack={onClose}>
      <View style={styles.layer}>
        <Pressable accessibilityLabel="Kapat" {...notTabbable} onPress={onClose} style={StyleSheet.absoluteFill} />
        <Card key={id}>
          <AppGradient colors={['#F2806F', '#D84D48']} style={styles.top}>
            <Text style={styles.kicker}>AYNI CEVAP · EŞLEŞTİNİZ</Text>
            <View style={styles.ring}>
              <Avatar uri={resolveAvatarUrl(match)} gender={gender} size={96} online={online || undefined} />
            </View>
            <View style={styles.nameLine}>
              <Text numberOfLines={1} style={styles.name}>
                {[name, age].filter(Boolean).join(', ')}
              </Text>
              {isVip ? <VipBadge /> : null}
            </View>
            <Text numberOfLines={1} style={styles.about}>
              {about || 'Seninle aynı cevabı verdi'}
            </Text>
          </AppGradient>
          <View style={styles.body}>
            <Text style={styles.text}>Günün sorusuna aynı cevabı verdiğiniz için eşleştiniz</Text>
            {answer ? (
              <View style={styles.quote}>
                <Text numberOfLines={2} style={styles.text}>
                  {question}
                </Text>
                <Text style={styles.answer}>{`“${answer}”`}</Text>
              </View>
            ) : null}
            <Text style={styles.first}>İlk mesajı sen at!</Text>
            <PrimaryButton title="💬 Mesaj gönder" variant="dark" onPress={onChat} style={styles.wide} />
            <PrimaryButton title="Profili gör" variant="ghost" onPress={onProfile} style={styles.wide} />
          </View>
        </Card>
      </View>
    </AppModal>
  );
}

/**
 * Kept apart from MatchModal so that the animation's hooks live inside the keyed element and start
 * afresh with it.
 */
function Card({ children }: { children: ReactNode }) {
  const reduced = useDecorReduced();
  // With reduced motion the value starts at 1, so the first frame already shows the finished card.
  const progress = useSharedValue(reduced ? 1 : 0);
  // The spring starts after mounting, from the hidden state set above. Without this effect the
  // card would stay at opacity 0 when motion isn't reduced.
  useEffect(() => {
    if (!reduced) progress.value = withSpring(1, { stiffness: 375, damping: 19 });
  }, [progress, reduced]);
  // A spring can pass its target, so opacity is capped at 1 while the scale may overshoot.
  // Progress 0 gives scale 0.85, 0.5 gives 0.925, and 1.1 gives 1.015 with opacity still 1.
  const entrance = useAnimatedStyle(() => ({
    opacity: Math.min(1, progress.value),
    transform: [{ scale: 0.85 + 0.15 * progress.value }],
  }));
  // On iOS, accessibilityViewIsModal makes VoiceOver ignore the siblings of this view, which here
  // means the backdrop.
  return (
    <Animated.View accessibilityViewIsModal style={[styles.card, entrance]}>
      {children}
    </Animated.View>
  );
}

/**
 * The ring adds 4 of padding around the avatar of 96, making 104 across; its radius of 60 is more
 * than half of that, so it is drawn as a circle.
 */
const styles = StyleSheet.create({
  layer: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 20,
    backgroundColor: 'rgba(12,18,34,0.72)',
  },
  card: {
    width: '100%',
    maxWidth: 340,
    overflow: 'hidden',
    borderWidth: 0,
    borderRadius: 26,
    backgroundColor: colors.surface,
  },
  top: { alignItems: 'center', gap: 8, padding: 18 },
  kicker: { color: '#FFFFFF', fontSize: 11, lineHeight: 15, fontWeight: '800', letterSpacing: 1 },
  ring: { padding: 4, borderRadius: 60, backgroundColor: 'rgba(255,255,255,0.9)' },
  nameLine: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, color: '#FFFFFF', fontSize: 20, lineHeight: 26, fontWeight: '800' },
  about: { color: 'rgba(255,255,255,0.9)', fontSize: 13, lineHeight: 18 },
  body: { alignItems: 'center', gap: 10, padding: 18 },
  text: { color: colors.textMuted, fontSize: 13, lineHeight: 18, textAlign: 'center' },
  quote: { alignSelf: 'stretch', gap: 2, padding: 12, borderRadius: 14, backgroundColor: colors.bgMint },
  answer: { color: colors.text, fontSize: 15, lineHeight: 20, fontWeight: '800', textAlign: 'center' },
  first: { color: colors.text, fontSize: 15, lineHeight: 20, fontWeight: '800' },
  wide: { alignSelf: 'stretch' },
});
