/*
 * Shows the form in which a player sets up a new table or changes an existing one. `useTableForm`
 * holds the choices and the actions, and the screen passes its result as `form` to the sections,
 * which read values from it and call its setters. The sections keep no choices of their own, so a
 * change in one, such as the game, shows in the others on the next render. The screen itself holds
 * just the state that joins sections: a drag on the fee slider stops the scrolling, and an open
 * keyboard hides the footer with the submit button.
 */
import { useCallback, useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { GAMES, type GameKey, isNewGame } from '../../core/catalog';
import { useAppStore } from '../../core/store';
import { groupDigits } from '../../core/turkish';
import { AppGradient } from '../../ui/AppGradient';
import { ChipBalance, ScalePress } from '../../ui/Buttons';
import { MAX_BOXED_TEXT_FONT_SCALE } from '../../ui/boxedText';
import { AnimatedCoin } from '../../ui/Coin';
import { COLUMN_W, column } from '../../ui/column';
import { FitText } from '../../ui/FitText';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { FormScroll, useKeyboardOverlap } from '../../ui/keyboard';
import { RankEmblem } from '../../ui/Rank';
import { useDecorReduced } from '../../ui/reducedMotion';
import { colors, radii, rankLabel, shadows, spacing } from '../../ui/theme';
import { usePending } from '../../ui/usePending';
import { GAME_LOOK, peopleText } from '../gameLooks';
import { GameCard, GamePickCard, GlowMic, InfoChip, pickTint, Seg, StepButton } from './createTableControls';
import { FeeSlider } from './FeeSlider';
import { prizeLine, serverGames } from './newTable';
import { choiceMinPlayersText } from './tableSettings';
import { type TableFormNavigation, type TableFormState, useTableForm } from './useTableForm';

interface CreateTableScreenProps {
  navigation: TableFormNavigation & {
    navigate(route: 'Shop' | 'GameHowTo', params?: { game: GameKey }): void;
  };
  /**
   * Both params are optional. Without `edit` the form is for a new table.
   */
  route: { params?: { game?: GameKey; edit?: boolean } };
}

/** The form for a new table of any game. Owners of a 101 or Okey table also edit its settings here. */
export function CreateTableScreen({ navigation, route }: CreateTableScreenProps) {
  const form = useTableForm(navigation, route.params?.game, Boolean(route.params?.edit));
  // The top inset pads the whole screen. The bottom one goes to the footer and into the padding of
  // the scrolled content, because the footer lies over that content.
  const insets = useAppSafeArea();
  const chips = useAppStore((state) => state.user.chips);
  // The hook needs both `ref` and `onLayout` on the root view. While it reports `open`, the footer
  // is hidden to leave the space to the field being typed in.
  const { open: isTyping, ref, onLayout } = useKeyboardOverlap();
  // True while the player drags the fee slider. The form doesn't scroll during that time, so a
  // finger that strays up or down keeps moving the slider.
  const [dragging, setDragging] = useState(false);
  // True only when an existing 101 or Okey table is edited. A new table of these games gets the
  // same layout as the other games.
  const classicEdit = form.edited !== null && !isNewGame(form.game);
  // The footer is positioned absolutely, so the content needs this padding for its last row to
  // scroll clear of it. Editing adds a note to the footer and gets 10 points more: with an inset
  // of 34, that is 154 instead of 144. A taller footer needs larger numbers here.
  const bottomPadding = insets.bottom + (form.edited ? 120 : 110);

  // There are three layouts. A new table has the row of games and the info strip. Editing 101 or
  // Okey shows the two game cards instead of both. Editing any other game shows the strip alone,
  // so its game can't be changed here. The footer is outside the scrolled part and stays in place.
  return (
    <View ref={ref} onLayout={onLayout} style={[styles.screen, { paddingTop: insets.top }]}>
      <View style={styles.top}>
        <ScalePress accessibilityLabel="Geri" hitSlop={8} style={styles.back} onPress={() => navigation.goBack()}>
          <GameIcon name="back" color={colors.text} />
        </ScalePress>
        <FitText style={styles.title}>{form.edited ? 'Masayı Düzenle' : 'Yeni Masa'}</FitText>
        <ChipBalance chips={chips} onPress={() => navigation.navigate('Shop')} />
      </View>

      <FormScroll
        scrollEnabled={!dragging}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingBottom: bottomPadding }}
      >
        <View style={styles.content}>
          {classicEdit ? <ClassicGames form={form} /> : null}
          {form.edited ? null : <GameRow form={form} />}
          {classicEdit ? null : (
            <InfoStrip
              game={form.game}
              blurb={blurbOf(form)}
              onHowTo={() => navigation.navigate('GameHowTo', { game: form.game })}
            />
          )}
          <View style={[styles.card, !classicEdit && { borderColor: pickTint(form.game).cardEdge }]}>
            <Fee form={form} classicEdit={classicEdit} onDragging={setDragging} />
            <GameOptions form={form} />
            {GAMES[form.game].voice ? <VoiceNote game={form.game} /> : null}
            <Privacy form={form} />
            <NameRow form={form} />
          </View>
        </View>
      </FormScroll>

      <Footer form={form} bottom={insets.bottom} hidden={isTyping} />
    </View>
  );
}

/**
 * Returns the text that describes the game. The notice that the game can't be changed goes before
 * the description, and needs all three: an existing table, 101 or Okey, and other players at it.
 */
function blurbOf({ game, edited, othersSeated, classic }: TableFormState): string {
  if (edited && !isNewGame(game) && othersSeated) {
    // Keep this in step with ClassicGames, which disables the card of the other game in the same
    // case.
    return 'Masada oyuncu varken oyun türü değişmez; diğer ayarları değiştirebilirsin.';
  }
  // Okey's text depends on the chosen format, so it is written here and not taken from the
  // catalog.
  if (game !== 'okey') return GAMES[game].blurb;
  // A format other than "tek" counts as the one with points, as it does in GameOptions.
  return classic.format === 'tek'
    ? '14 taşı seri ve perlere diz, 15. taşı ortaya at. Tekli: tek el oynanır, eli bitiren kazanır.'
    : '14 taşı diz, 15. taşı ortaya at. Puanlı: herkes puanla başlar, 0’a inen olunca maç biter.';
}

// ---- The game

/** Width of a game's card and the gap after it. */
const PICK_SLOT_W = 110;

/**
 * Lets the player pick the game of a new table from a row that scrolls sideways. The row starts at
 * the chosen card if that card is further along.
 */
function GameRow({ form }: { form: TableFormState }) {
  const row = useRef<ScrollView>(null);
  // This is -1 if the chosen game isn't in the list. The row then stays at its start.
  const index = form.games.findIndex(({ key }) => key === form.game);
  const { chooseGame } = form;
  // `pick` is created once and would keep calling the `chooseGame` of the first render. The ref is
  // updated on each render, so `pick` reaches the current one.
  const latest = useRef(chooseGame);
  latest.current = chooseGame;
  // A stable callback, so a choice re-renders only the memoised cards that it affects.
  const pick = useCallback((game: GameKey) => latest.current(game), []);

  return (
    <View style={styles.group}>
      <View style={styles.headRow}>
        <Text style={styles.head}>Hangi oyun?</Text>
        <Text style={styles.hint}>Yana kaydır</Text>
      </View>
      <ScrollView
        ref={row}
        horizontal
        keyboardShouldPersistTaps="handled"
        accessibilityRole="radiogroup"
        accessibilityLabel="Oyun"
        showsHorizontalScrollIndicator={false}
        style={styles.picks}
        contentContainerStyle={styles.pickContent}
        onLayout={() => {
          // Waits for the layout, because the row can't scroll before it has a size. The first
          // three cards need no scrolling. For index 3 the offset is 3 * 110 - 16 = 314, which
          // leaves the end of the card before it in view as a sign that there is more to the left.
          // The gap of 10 in `styles.pickContent` is part of PICK_SLOT_W, so change them together.
          if (index > 2) row.current?.scrollTo({ x: Math.max(0, index * PICK_SLOT_W - 16), animated: false });
        }}
      >
        {form.games.map(({ key, locked }) => (
          <GamePickCard key={key} game={key} locked={locked} selected={key === form.game} onPick={pick} />
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * Switches an existing table between 101 and Okey. When others are seated, just the card of the
 * game that isn't chosen is disabled, so the current one still looks available.
 */
function ClassicGames({ form }: { form: TableFormState }) {
  const settings = useAppStore((state) => state.appSettings);
  const { game, othersSeated, chooseGame } = form;
  // Okey is marked as coming soon if the service doesn't list it. A form that is already set to
  // Okey is exempt, since its own game must not appear as unavailable.
  const okeySoon = game === 'okey101' && !serverGames(settings).includes('okey');
  return (
    <View style={styles.group}>
      <Text style={styles.label}>Oyun</Text>
      <View style={styles.columns}>
        <GameCard
          type="okey101"
          selected={game === 'okey101'}
          disabled={othersSeated && game === 'okey'}
          onPress={() => chooseGame('okey101')}
        />
        <GameCard
          type="okey"
          selected={game === 'okey'}
          disabled={okeySoon || (othersSeated && game === 'okey101')}
          soon={okeySoon}
          onPress={() => chooseGame('okey')}
        />
      </View>
      <Text numberOfLines={2} style={styles.hint}>
        {blurbOf(form)}
      </Text>
    </View>
  );
}

/**
 * Describes the game in a few facts and links to its rules. The blurb is passed in because it can
 * depend on the form, while the rest follows from the game's key.
 */
function InfoStrip({ game, blurb, onHowTo }: { game: GameKey; blurb: string; onHowTo: () => void }) {
  const { main, duration } = GAME_LOOK[game];
  const tint = pickTint(game);
  return (
    <View style={[styles.strip, { backgroundColor: tint.stripBg, borderColor: tint.stripEdge }]}>
      <View style={styles.stripText}>
        <Text style={styles.blurb}>{blurb}</Text>
        <View style={styles.chips}>
          <InfoChip color={main} icon="people" label={peopleText(game)} />
          <InfoChip color={main} icon="clock" label={duration} />
          {GAMES[game].voice ? <InfoChip color={main} icon="mic" label="Sesli masa" filled /> : null}
        </View>
      </View>
      <ScalePress
        accessibilityLabel={`${GAMES[game].name} nasıl oynanır`}
        style={[styles.howTo, { borderColor: tint.stripEdge }]}
        onPress={onHowTo}
      >
        <View style={[styles.question, { backgroundColor: main }]}>
          <Text maxFontSizeMultiplier={MAX_BOXED_TEXT_FONT_SCALE} style={styles.questionText}>
            ?
          </Text>
        </View>
        <Text maxFontSizeMultiplier={MAX_BOXED_TEXT_FONT_SCALE} style={styles.howToText}>
          Nasıl{'\n'}oynanır?
        </Text>
      </ScalePress>
    </View>
  );
}

// ---- The settings

interface FeeProps {
  form: TableFormState;
  /**
   * Selects the plainer look for 101 and Okey: the app's primary colour instead of the game's,
   * dots on the slider, and no trophy beside the prize.
   */
  classicEdit: boolean;
  /**
   * Gets true when a drag on the slider starts and false when it ends. The screen then locks or
   * frees its scrolling.
   */
  onDragging: (dragging: boolean) => void;
}

/**
 * Sets the fee. The buttons and the slider all go through `chooseStep` with a position in `steps`,
 * not an amount in chips, so they can't disagree. Lowering ends at position 0, while
 * `form.canRaise` decides whether the fee can go up.
 */
function Fee({ form, classicEdit, onDragging }: FeeProps) {
  const { game, steps, index, stake, chooseStep } = form;
  // Serves as the visible heading and also as the slider's label, so both name the fee alike.
  const label = GAMES[game].voice ? 'Giriş ücreti' : 'Masa ücreti';
  return (
    <View style={styles.group}>
      <View style={styles.headRow}>
        <Text style={styles.label}>{label}</Text>
        <View style={styles.stake}>
          <AnimatedCoin size={22} />
          <Text style={styles.stakeText}>{groupDigits(stake)}</Text>
        </View>
      </View>
      <View style={styles.feeRow}>
        <StepButton sign="−" label="Ücreti düşür" disabled={index === 0} onPress={() => chooseStep(index - 1)} />
        <FeeSlider
          steps={steps}
          index={index}
          color={classicEdit ? colors.primary : GAME_LOOK[game].main}
          dots={classicEdit}
          label={label}
          onChange={chooseStep}
          onDraggingChange={onDragging}
        />
        <StepButton sign="+" label="Ücreti artır" disabled={!form.canRaise} onPress={() => chooseStep(index + 1)} />
      </View>
      <View style={styles.prize}>
        {classicEdit ? null : <GameIcon name="trophy" size={15} color={colors.accent} />}
        <Text style={styles.prizeText}>{prizeLine(game, stake, form.options)}</Text>
      </View>
    </View>
  );
}

/**
 * Shows the settings that belong to the chosen game. The games with options in the catalog are
 * handled first, then 101, so the code after that can rely on the game being Okey.
 */
function GameOptions({ form }: { form: TableFormState }) {
  if (isNewGame(form.game)) return <NewGameOptions form={form} />;
  // `classic` has the current choices for 101 and Okey with their setters. `stakes` says which
  // values may be offered.
  const { classic, stakes } = form;
  if (form.game === 'okey101') {
    // The order and the labels are fixed here, and `stakes` only removes entries. If it has just
    // "ESLI", a single segment "Eşli" is left. A mode that isn't in this list doesn't appear, even
    // if `stakes` has it.
    const modes = [
      { id: 'TEK', label: 'Tekli' },
      { id: 'ESLI', label: 'Eşli' },
    ].filter(({ id }) => (stakes.okey101.modes as string[]).includes(id));
    // Seg identifies its options by strings, so numbers are converted on the way in and back on
    // the way out: 5 hands become "5" and `setHands` gets 5 again.
    return (
      <View style={styles.columns}>
        <Choice label="El sayısı">
          <Seg
            options={stakes.okey101.rounds.map((count) => ({ id: String(count), label: `${count} El` }))}
            value={String(classic.hands)}
            onChange={(count) => classic.setHands(Number(count))}
          />
        </Choice>
        <Choice label="Mod">
          <Seg options={modes} value={classic.mode as string} onChange={classic.setMode} />
        </Choice>
      </View>
    );
  }
  // `as const` keeps the ids as literal types. With plain strings, `includes` and `setFormat`
  // would not accept them.
  const formats = [{ id: 'tek', label: 'Tekli' } as const, { id: 'puan', label: 'Puanlı' } as const].filter(({ id }) =>
    stakes.okey.formats.includes(id),
  );
  // A single hand has no starting score, so in that format an explanation takes the place of the
  // score choice.
  return (
    <View style={styles.columns}>
      <Choice label="Oyun biçimi">
        <Seg options={formats} value={classic.format} onChange={classic.setFormat} />
      </Choice>
      {classic.format === 'tek' ? (
        <Choice label="Tek el">
          <Text style={styles.hint}>Eli bitiren masayı kazanır. İstif biterse masa ücretleri iade edilir.</Text>
        </Choice>
      ) : (
        <Choice label="Başlangıç puanı">
          <Seg
            options={stakes.okey.startScores.map((score) => ({ id: String(score), label: `${score} puan` }))}
            value={String(classic.score)}
            onChange={(score) => classic.setScore(Number(score))}
          />
        </Choice>
      )}
    </View>
  );
}

/**
 * Builds the settings from the game's options in the catalog, so an option added there appears
 * without a change here. Option values are numbers, and Seg gets them as strings.
 */
function NewGameOptions({ form }: { form: TableFormState }) {
  const { game, options, chooseOption, edited, seated } = form;
  return (
    <View style={styles.grid}>
      {GAMES[game].options.map(({ key, label, seats, choices }) => {
        // Two short choices fit in half the width, so two such options can share a row. Labels of
        // 5 and 9 characters pass. A label of 10, or a third choice, takes the whole row.
        const half = choices.length === 2 && choices.every((choice) => choice.label.length <= 9);
        return (
          <Choice key={key} label={label} style={half ? styles.half : styles.whole}>
            <Seg
              options={choices.map((choice) => {
                // Depends on the other options chosen so far, so a change to one option can
                // disable or free choices of another. The text is shown as a tag on the disabled
                // choice and gives the reason.
                const tooFewText = choiceMinPlayersText(choice, options);
                // When a table is edited, an option that sets the seats can't go below the number
                // of players already there. With 3 seated, 2 is disabled while 3 and 4 stay open.
                // This case has no tag. A new table skips the check.
                return {
                  id: String(choice.value),
                  label: choice.label,
                  disabled: tooFewText !== undefined || (edited !== null && Boolean(seats) && choice.value < seated),
                  tag: tooFewText,
                };
              })}
              value={String(options[key])}
              onChange={(value) => chooseOption(key, Number(value))}
            />
          </Choice>
        );
      })}
    </View>
  );
}

interface ChoiceProps {
  label: string;
  /**
   * Replaces the default style and isn't merged with it, so it has to set the width itself.
   */
  style?: object;
  children: React.ReactNode;
}

/**
 * Puts a label above a control. By default it stretches, so two of them in `styles.columns` get
 * equal widths. In the wrapping grid, NewGameOptions passes a fixed share of the width instead.
 */
const Choice = ({ label, style = styles.column, children }: ChoiceProps) => (
  <View style={[styles.choice, style]}>
    <Text numberOfLines={1} style={styles.label}>
      {label}
    </Text>
    {children}
  </View>
);

function VoiceNote({ game }: { game: GameKey }) {
  // The microphone stays still for players who have decorative motion reduced.
  const reduced = useDecorReduced();
  const tint = pickTint(game);
  return (
    <View style={[styles.voiceNote, { backgroundColor: tint.stripBg, borderColor: tint.stripEdge }]}>
      <GlowMic color={GAME_LOOK[game].main} animate={!reduced} />
      <Text style={styles.voiceText}>Sesli masa: oyuncular mikrofonla konuşur. Konuşmak ücretsiz.</Text>
    </View>
  );
}

/**
 * Chooses between an open and a private table, and asks for a password only for a private one. The
 * typed text is kept in the form, so it doesn't depend on the field staying mounted. If the table
 * has a password that can be kept, the placeholder says that an empty field leaves it unchanged.
 */
function Privacy({ form }: { form: TableFormState }) {
  return (
    <View style={styles.choice}>
      <Text style={styles.label}>Gizlilik</Text>
      <Seg
        options={[
          { id: 'public', label: 'Herkese açık' },
          { id: 'private', label: 'Özel oda' },
        ]}
        value={form.isPrivate ? 'private' : 'public'}
        onChange={(choice) => form.setPrivate(choice === 'private')}
      />
      {form.isPrivate ? (
        <TextInput
          secureTextEntry
          autoCapitalize="none"
          autoComplete="off"
          maxLength={32}
          accessibilityLabel="Oda şifresi"
          placeholder={form.keepsPassword ? 'Yeni şifre (boş bırakırsan aynı kalır)' : 'Oda şifresi (en az 4 karakter)'}
          placeholderTextColor={colors.textLight}
          style={styles.input}
          value={form.password}
          onChangeText={form.setPassword}
        />
      ) : null}
    </View>
  );
}

function NameRow({ form }: { form: TableFormState }) {
  // The city and the rank are read separately. A selector that returned both in a new object would
  // give a different value each time, and the row would re-render for unrelated changes in the
  // store.
  const city = useAppStore((state) => state.user.city);
  const rank = useAppStore((state) => state.user.rank);
  // A rank without a label is shown as its raw value.
  const label = (rankLabel as Record<string, string>)[rank] ?? rank;
  // For the city "Bursa" the hint is "Bursa Masası". Without a city it says that the name is
  // optional.
  const ownHint = city ? `${city} Masası` : 'isteğe bağlı';
  // The hint appears only in the placeholder. `form.name` stays empty until the player types.
  const hint = isNewGame(form.game) ? GAME_LOOK[form.game].sampleName : ownHint;
  return (
    <View style={styles.nameRow}>
      <TextInput
        maxLength={40}
        accessibilityLabel="Masa adı"
        placeholder={`Masa adı (${hint})`}
        placeholderTextColor={colors.textLight}
        style={[styles.input, styles.name]}
        value={form.name}
        onChangeText={form.setName}
      />
      <View accessible accessibilityLabel={`Rütbe ${label}`} style={styles.rank}>
        <RankEmblem rank={rank} size={20} />
        <Text style={styles.rankText}>{label}</Text>
      </View>
    </View>
  );
}

interface FooterProps {
  form: TableFormState;
  /**
   * The bottom safe area inset. The footer uses at least 12 points, so an inset of 0 gives 12 and
   * one of 34 gives 34.
   */
  bottom: number;
  hidden: boolean;
}

/**
 * Shows the summary and the submit button. The screen keeps it mounted and passes `hidden`,
 * because unmounting it would lose the pending state.
 */
function Footer({ form, bottom, hidden }: FooterProps) {
  const { edited, game } = form;
  // Keep this state here and not in the button. The button unmounts while the player types, and would forget that a
  // request is in flight.
  const [busy, submit] = usePending(form.submit);
  // This must come after the hooks, since React needs the same hooks to run in every render.
  if (hidden) return null;
  const busyLabel = edited ? 'Kaydediliyor…' : 'Masa açılıyor…';
  const readyLabel = edited ? 'Kaydet' : 'Masa Aç';
  // Only the visible text changes during a request. The accessibility label stays `readyLabel`,
  // and the disabled button prevents a second request.
  const label = busy ? busyLabel : readyLabel;
  return (
    <View style={[styles.footer, { paddingBottom: Math.max(12, bottom) }]}>
      <Text numberOfLines={1} style={styles.summary}>
        {form.summary}
      </Text>
      {edited ? (
        <Text style={styles.editNote}>
          Oyunu etkileyen bir ayarı değiştirirsen diğer oyuncular yeniden "Hazırım" demeli.
        </Text>
      ) : null}
      <ScalePress
        accessibilityLabel={readyLabel}
        accessibilityHint={edited ? undefined : `${GAMES[game].name} masası açılır, lobiye geçersin`}
        disabled={busy}
        style={[styles.submit, busy && styles.busy]}
        onPress={submit}
      >
        <AppGradient colors={['#F0705F', colors.primary]} style={StyleSheet.absoluteFill} />
        {busy ? <ActivityIndicator color="#FFFFFF" /> : null}
        <Text style={styles.submitText}>{label}</Text>
        {edited || busy ? null : <Text style={styles.submitText}>›</Text>}
      </ScalePress>
    </View>
  );
}

/**
 * Some styles depend on each other. `picks` cancels the side padding of `content`, and
 * `pickContent` adds it again inside the row, so the first card still lines up with the rest. In
 * `submit`, `maxWidth` has to follow the spread of `column` to take precedence over a width limit
 * from there. The border colour of `card` is a default, which the screen replaces with the game's
 * tint except when a 101 or Okey table is edited.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  top: {
    ...column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: spacing.lg,
    paddingVertical: 8,
  },
  back: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.md,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  title: { flex: 1, color: colors.text, fontSize: 20, fontWeight: '800' },
  content: {
    ...column,
    gap: spacing.lg,
    padding: spacing.lg,
    paddingTop: spacing.sm,
  },
  group: { gap: spacing.sm },
  headRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  head: { color: colors.text, fontSize: 16, fontWeight: '800' },
  hint: { color: colors.textMuted, fontSize: 12, lineHeight: 17 },
  label: { color: colors.textMuted, fontSize: 12, fontWeight: '700' },
  // Extends the row to the edges of the column, so that the cards scroll out of view there and not sooner.
  picks: { marginHorizontal: -spacing.lg },
  pickContent: { gap: 10, paddingHorizontal: spacing.lg, paddingVertical: 6 },
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderRadius: radii.lg,
    borderWidth: 1,
  },
  stripText: { flex: 1, gap: spacing.sm },
  blurb: { color: colors.text, fontSize: 13, lineHeight: 18 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  howTo: {
    width: 66,
    height: 66,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    borderRadius: radii.md,
    borderWidth: 1,
    backgroundColor: colors.surface,
  },
  question: { width: 20, height: 20, alignItems: 'center', justifyContent: 'center', borderRadius: 10 },
  questionText: { color: '#FFFFFF', fontSize: 13, lineHeight: 16, fontWeight: '900' },
  howToText: { color: colors.text, fontSize: 10, lineHeight: 12, fontWeight: '700', textAlign: 'center' },
  card: {
    gap: spacing.lg,
    padding: spacing.lg,
    borderRadius: radii.xl,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  stake: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  stakeText: { color: colors.text, fontSize: 20, fontWeight: '900', fontVariant: ['tabular-nums'] },
  feeRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  prize: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  prizeText: { flex: 1, color: colors.textMuted, fontSize: 12, fontWeight: '600' },
  columns: { flexDirection: 'row', gap: spacing.md },
  column: { flex: 1 },
  choice: { gap: 6 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: spacing.md },
  half: { width: '48%' },
  whole: { width: '100%' },
  voiceNote: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderRadius: radii.md,
    borderWidth: 1,
    borderStyle: 'dashed',
  },
  voiceText: { flex: 1, color: colors.text, fontSize: 12, lineHeight: 17 },
  input: {
    height: 44,
    paddingHorizontal: spacing.md,
    borderRadius: radii.md,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: '#F6F8FB',
    color: colors.text,
    fontSize: 14,
  },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  name: { flex: 1, minWidth: 0 },
  rank: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    borderRadius: radii.md,
    backgroundColor: colors.bgMint,
  },
  rankText: { color: colors.text, fontSize: 11, fontWeight: '800' },
  footer: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    gap: 6,
    paddingTop: 10,
    paddingHorizontal: spacing.lg,
    borderTopWidth: 1,
    borderTopColor: colors.border,
    backgroundColor: colors.surface,
  },
  summary: { color: colors.text, fontSize: 13, fontWeight: '700', textAlign: 'center' },
  editNote: { color: colors.textMuted, fontSize: 11, textAlign: 'center' },
  submit: {
    ...column,
    maxWidth: COLUMN_W - 2 * spacing.lg,
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    borderRadius: radii.lg,
    overflow: 'hidden',
  },
  submitText: { color: '#FFFFFF', fontSize: 17, fontWeight: '900' },
  busy: { opacity: 0.8 },
});
