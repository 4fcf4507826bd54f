/*
 * Draws the card in the middle of the table, picked by the phase of the match. Each phase has a
 * part that turns the view into a title, a note, an icon or an eliminated player, and all but the
 * role deal hand these to `Box`. `Box` adds the player's picture and a card that turns to reveal
 * the role. What a screen reader says goes through `useReadOut`, separately from what is drawn, so
 * a change to the visible text may need a change there too. The parts keep no state of their own;
 * everything comes from the view, except the picture details looked up in the session's roster.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { ownPropertyOf } from '../../core/lookup';
import { useGameSession } from '../../core/service/gameSession';
import { briefName } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { useReadOut } from '../../ui/useReadOut';
import { FlipCard } from '../social/FlipCard';
import { EyeIcon, SunIcon, TombIcon, VoteIcon } from '../social/icons';
import { BatIcon, RoleBadge, RoleIcon } from './RoleArt';
import { HiddenBack, RoleFace } from './RoleCard';
import { GECE_ROLE_COLORS, GECE_ROLE_NAMES, GECE_WINNER_NAMES, type GeceRole } from './rules/roles';
import type { GeceView } from './rules/view';
import { nameOf, phaseHint, revealedRoleText, roleHint, vampireNamesToReadOut } from './viewTexts';

const ORANGE = '#FDBA74';
const ROSE = '#FDA4AF';
const GOLD = '#FCD34D';

interface PartProps {
  view: GeceView;
  scale: number;
}

/** The card in the middle of the table. The phases `night`, `day` and `vote` have none. */
export function GeceCenter({ view, scale }: PartProps) {
  // Each phase returns a different component type, so React mounts a new card when the phase
  // changes instead of updating the old one.
  switch (view.phase) {
    case 'role':
      return <Dealt view={view} scale={scale} />;
    case 'morning':
      return <Morning view={view} scale={scale} />;
    case 'reveal':
      return <Reveal view={view} scale={scale} />;
    case 'hunter':
      return <HunterTurn view={view} scale={scale} />;
    case 'over':
      return <Winner view={view} scale={scale} />;
    default:
      return null;
  }
}

/** Longer names of friends are shortened if possible. Two such names could need three lines. */
const MAX_FRIEND_NAME_LENGTH = 16;

function Dealt({ view, scale }: PartProps) {
  const { myRole, seats, mySeat } = view;
  // Stands before the early return because React needs the same hooks in every render. The hint is
  // therefore passed on even if the view holds no role for this player.
  useReadOut(phaseHint(view));
  if (!myRole) return null;
  const size = { width: 104 * scale, height: 148 * scale };
  // Picks the other seats that the view shows as vampires. The names appear only if the player is
  // a vampire too: one friend gives “arkadaşın”, two or more give “arkadaşların”, joined by
  // commas.
  const friends = seats
    .filter(({ seat, role }) => seat !== mySeat && role === 'vampire')
    .map(({ name }) => briefName(name, MAX_FRIEND_NAME_LENGTH));
  return (
    <View style={[styles.column, { gap: 7 * scale }]}>
      <FlipCard
        {...size}
        shown
        delay={600}
        front={<RoleFace {...size} role={myRole} scale={scale} />}
        back={<HiddenBack {...size} radius={16 * scale} label="GİZLİ ROL" scale={scale} />}
      />
      <View
        style={[styles.secret, { gap: 4 * scale, padding: 8 * scale, maxWidth: 260 * scale, borderRadius: 14 * scale }]}
      >
        <View style={[styles.row, { gap: 5 * scale }]}>
          <EyeIcon off size={13 * scale} color={ROSE} />
          <TableText size={11.5 * scale}>Rolünü kimseye söyleme</TableText>
        </View>
        <TableText size={11.5 * scale} style={styles.note}>
          {roleHint(view, myRole)}
        </TableText>
        {myRole === 'vampire' && friends.length > 0 ? (
          <View style={[styles.row, { gap: 6 * scale }]}>
            <BatIcon width={16 * scale} />
            <TableText
              size={12 * scale}
              style={styles.friends}
            >{`Vampir ${friends.length > 1 ? 'arkadaşların' : 'arkadaşın'}: ${friends.join(', ')}`}</TableText>
          </View>
        ) : null}
      </View>
    </View>
  );
}

function Morning({ view, scale }: PartProps) {
  // Treats a missing night record like a night without a victim. The check below compares with
  // null because seat 0 is a valid victim and would fail a truthiness test.
  const victim = view.lastNight?.victim ?? null;
  // Read out the role that the seer learnt last night. The role is also shown under that player's picture, but a screen
  // reader reads it there only if the seer moves the focus to that player.
  const seerEntry = view.seerLog?.find(({ round }) => round === view.round);
  // Called before the branches below, so the seer hears the result whether or not somebody died.
  // For a player without a log entry for this round the value is undefined.
  useReadOut(seerEntry && `${nameOf(view, seerEntry.seat)}: ${GECE_ROLE_NAMES[seerEntry.role]}`);
  if (victim === null) {
    return (
      <Box
        scale={scale}
        icon={<SunIcon size={26 * scale} />}
        title="Bu gece kimse ölmedi"
        note="Doktor birini kurtarmış olabilir"
      />
    );
  }
  // The victim's role may be null. `Box` then leaves out both the role card and the spoken role,
  // but still shows the player.
  return (
    <Box
      scale={scale}
      title="Sabah oldu"
      color={ORANGE}
      out={{ view, seat: victim, role: view.lastNight?.role ?? null }}
    />
  );
}

function Reveal({ view, scale }: PartProps) {
  const { reveal } = view;
  if (!reveal) return null;
  // A null seat means that the vote eliminated nobody. Seat 0 is a real player, so this must not
  // become a truthiness check.
  if (reveal.seat === null) {
    return (
      <Box
        scale={scale}
        icon={<VoteIcon size={26 * scale} color={ROSE} />}
        title="Köy karar veremedi"
        note="Bugün kimse köyden çıkmadı"
      />
    );
  }
  return (
    // If the app misses the `hunter` phase, the reveal of the hunter's shot directly follows that of the vote. The
    // `key` makes the card turn again.
    <Box
      key={reveal.cause}
      scale={scale}
      title={reveal.cause === 'vote' ? 'Köyün kararı' : 'Avcı yanına aldı'}
      color={ROSE}
      out={{ view, seat: reveal.seat, role: reveal.role }}
    />
  );
}

function HunterTurn({ view, scale }: PartProps) {
  const { hunter } = view;
  if (!hunter) return null;
  const badge = <RoleBadge role="hunter" size={36 * scale} />;
  // The hunter is told to tap a player, while everyone else reads who is choosing. `out` isn't
  // passed, so `Box` reads out exactly this title and note.
  const [title, note] = hunter.mine
    ? ['Avcısın, öldün!', 'Yanına alacağın kişiye dokun']
    : ['Avcı öldü!', `${nameOf(view, hunter.seat)} yanına birini seçiyor`];
  return <Box scale={scale} icon={badge} title={title} color={ORANGE} note={note} />;
}

function Winner({ view, scale }: PartProps) {
  const { winner } = view;
  // Spoken in addition to the title and note that `Box` reads out, because neither of those names
  // the vampires.
  useReadOut(vampireNamesToReadOut(view));
  // Only the two teams have a role badge to stand for them. Any other result, including a missing
  // winner, gets the sun.
  const isTeam = winner === 'village' || winner === 'vampires';
  const icon = isTeam ? (
    <RoleBadge role={winner === 'village' ? 'villager' : 'vampire'} size={40 * scale} />
  ) : (
    <SunIcon size={30 * scale} />
  );
  // A null winner falls back to the text for a draw. Gold is used only when the village wins, so a
  // draw is rose like a win of the vampires.
  return (
    <Box
      scale={scale}
      icon={icon}
      title={GECE_WINNER_NAMES[winner ?? 'draw']}
      color={winner === 'village' ? GOLD : ROSE}
      note="Herkesin rolü açıldı"
    />
  );
}

/**
 * With `out`, the card shows the player and reads out the phase's hint and the role instead of the
 * title and note. Without it, the title and note are both shown and spoken.
 */
interface BoxProps {
  scale: number;
  icon?: ReactNode;
  title: string;
  color?: string;
  note?: string;
  /** The player who has just been eliminated */
  out?: { view: GeceView; seat: number; role: GeceRole | null };
}

function Box({ scale, icon, title, color = '#FFFFFF', note, out }: BoxProps) {
  // Without `out`, both sides are undefined and this is true. That has no effect, because the
  // value is only used when there is an eliminated player.
  const isMe = out?.seat === out?.view.mySeat;
  // If a player was eliminated, read out the phase's hint, because the title and the name alone may not say what
  // happened to them.
  const spokenParts = out ? [phaseHint(out.view), out.role && revealedRoleText(out.role, isMe)] : [title, note];
  // The filter drops a missing note or role before joining, so no stray full stop is spoken. A
  // tied vote gives “Köy karar veremedi. Bugün kimse köyden çıkmadı”.
  useReadOut(spokenParts.filter(Boolean).join('. '));
  return (
    <View
      style={[
        styles.box,
        { gap: 6 * scale, paddingVertical: 12 * scale, paddingHorizontal: 14 * scale, borderRadius: 18 * scale },
      ]}
    >
      {icon}
      <TableText size={15 * scale} style={[styles.title, { color }]}>
        {title}
      </TableText>
      {out ? <Fallen view={out.view} seat={out.seat} scale={scale} /> : null}
      {out?.role ? <RoleStrip role={out.role} isMe={isMe} scale={scale} /> : null}
      {note ? (
        <TableText size={11.5 * scale} style={styles.note}>
          {note}
        </TableText>
      ) : null}
    </View>
  );
}

/**
 * Asks only for the two view fields that finding the player and writing the name need.
 */
interface FallenProps {
  view: Pick<GeceView, 'seats' | 'mySeat'>;
  seat: number;
  scale: number;
}

function Fallen({ view, seat, scale }: FallenProps) {
  const player = view.seats[seat];
  // The roster's picture takes precedence over the one in the view. The fallback below uses `||`,
  // so an empty address also leads to the view's picture. The gender comes from the roster alone.
  const rosterEntry = useGameSession((session) => ownPropertyOf(session.roster, player?.id));
  // At scale 1 the ring is 64 wide with a border of 2 on each side, which leaves 60 inside and a
  // gap of 1 around the picture of 58. The border doesn't scale, so check small scales when
  // changing these numbers.
  const [ring, face, badge] = [64 * scale, 58 * scale, 24 * scale];
  // The shade is absolutely positioned without offsets, so the ring's centring places it. It must
  // keep the size of the picture to cover it exactly, and it comes after the picture so that it is
  // drawn on top.
  return (
    <View style={[styles.column, { gap: 5 * scale }]}>
      <View style={[styles.centred, styles.ring, disc(ring)]}>
        <Avatar uri={rosterEntry?.avatarUrl || player?.avatarUrl} gender={rosterEntry?.gender} size={face} />
        <View style={[styles.shade, disc(face)]} />
        <View style={[styles.centred, styles.tomb, disc(badge)]}>
          <TombIcon size={14 * scale} />
        </View>
      </View>
      <View style={[styles.name, { paddingHorizontal: 10 * scale, borderRadius: 10 * scale }]}>
        <TableText size={12 * scale} numberOfLines={1} style={styles.title}>
          {nameOf(view, seat)}
        </TableText>
      </View>
    </View>
  );
}

/** Milliseconds until the role card of an eliminated player starts to turn */
export const ELIMINATED_ROLE_COVERED_MS = 500;

/** The card that reveals the role of an eliminated player */
function RoleStrip({ role, isMe, scale }: { role: GeceRole; isMe: boolean; scale: number }) {
  // Both sides of the card share this size, so the edges stay in place when it turns.
  const size = { width: 160 * scale, height: 52 * scale };
  const { main, dark } = GECE_ROLE_COLORS[role];
  const face = (
    <AppGradient
      colors={[main, dark]}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 0 }}
      style={[styles.row, size, { gap: 10 * scale, paddingHorizontal: 12 * scale, borderRadius: 14 * scale }]}
    >
      <View style={[styles.centred, styles.iconRing, disc(32 * scale)]}>
        <RoleIcon role={role} size={17 * scale} />
      </View>
      <View>
        <TableText size={9 * scale} style={styles.kicker}>
          {isMe ? 'ROLÜN' : 'ROLÜ'}
        </TableText>
        <TableText size={17 * scale} style={styles.title}>
          {revealedRoleText(role, isMe)}
        </TableText>
      </View>
    </AppGradient>
  );
  const back = <HiddenBack {...size} radius={14 * scale} label="ROLÜ AÇILIYOR" scale={scale} />;
  // `shown` is set from the start, so the delay alone keeps the role covered at first. The
  // constant is exported so that other code can time itself to the same moment.
  return <FlipCard {...size} axis="x" shown delay={ELIMINATED_ROLE_COVERED_MS} front={face} back={back} />;
}

/**
 * Half the size as the corner radius makes a square view a circle: 64 gives a radius of 32.
 */
const disc = (size: number) => ({ width: size, height: size, borderRadius: size / 2 });

/**
 * Holds only what doesn't depend on the scale, because the sheet is created once when the module
 * loads. Scaled sizes are added inline during rendering. The negative offsets of `tomb` push the
 * badge slightly past the lower right edge of the ring.
 */
const styles = StyleSheet.create({
  column: { alignItems: 'center' },
  row: { flexDirection: 'row', alignItems: 'center' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  secret: { alignItems: 'center', backgroundColor: 'rgba(10,8,24,0.9)' },
  friends: { flexShrink: 1, color: ROSE },
  box: {
    alignItems: 'center',
    borderWidth: 1,
    borderColor: 'rgba(253,164,175,0.35)',
    backgroundColor: 'rgba(16,10,28,0.92)',
    boxShadow: '0 14px 34px rgba(0,0,0,0.6)',
  },
  title: { fontWeight: '900', textAlign: 'center' },
  note: { color: 'rgba(232,238,250,0.85)', fontWeight: '700', textAlign: 'center' },
  kicker: { fontWeight: '900', letterSpacing: 1.2, opacity: 0.85 },
  ring: { borderWidth: 2, borderColor: '#F43F5E', boxShadow: '0 0 16px rgba(244,63,94,0.6)' },
  shade: { position: 'absolute', backgroundColor: 'rgba(10,17,36,0.4)' },
  tomb: {
    position: 'absolute',
    right: -5,
    bottom: -3,
    borderWidth: 1.5,
    borderColor: '#0A1124',
    backgroundColor: '#334155',
  },
  name: { paddingVertical: 2, backgroundColor: 'rgba(255,255,255,0.1)' },
  iconRing: { borderWidth: 1.5, borderColor: 'rgba(255,255,255,0.5)', backgroundColor: 'rgba(0,0,0,0.18)' },
});
