import { briefName, firstName } from '../../table/match/seatNames';
import { type BarTexts, barTexts, barTextsSpokenSeparately } from '../social/barTexts';
import {
  GECE_PHASE_MS,
  GECE_PHASE_NAMES,
  GECE_ROLE_HINTS,
  GECE_ROLE_NAMES,
  GECE_WINNER_NAMES,
  type GeceRole,
  geceRoleName,
} from './rules/roles';
import { type GeceLegal, type GeceView, geceVoteLeaders } from './rules/view';

/** The texts of the table. Players see themselves as "Sen". */

/** The line below the role's name on the card of a living player */
export const ROLE_SHORT: Record<GeceRole, string> = {
  vampire: 'Gece kurbanını seç',
  doctor: 'Bu gece birini koru',
  seer: 'Bir rolü öğren',
  villager: 'Vampiri bul',
  hunter: 'Ölürsen birini al',
};

const ROLE_WAS: Record<GeceRole, string> = {
  vampire: 'Vampir’di',
  doctor: 'Doktor’du',
  seer: 'Gözcü’ydü',
  villager: 'Köylü’ydü',
  hunter: 'Avcı’ydı',
};

/**
 * Returns the text that reveals the role of an eliminated player, such as "Köylü’ydü". About themselves, players read
 * "Köylü’ydün".
 */
export const revealedRoleText = (role: GeceRole, isMe: boolean) => `${ROLE_WAS[role]}${isMe ? 'n' : ''}`;

const ROLE_TEXT_COLORS: Record<GeceRole, string> = {
  vampire: '#FB7185',
  doctor: '#6EE7B7',
  seer: '#7DD3FC',
  villager: '#FCD34D',
  hunter: '#FDBA74',
};
export const roleTextColor = (role: GeceRole) => ROLE_TEXT_COLORS[role];

interface RoleCardLook {
  bg: readonly [string, string, string];
  border: string;
  /** For small texts */
  soft: string;
  glow: string;
}

export const ROLE_CARD: Record<GeceRole, RoleCardLook> = {
  vampire: {
    bg: ['#5B0A22', '#2A0A1A', '#1A0A14'],
    border: 'rgba(253,164,175,0.65)',
    soft: '#FECDD3',
    glow: 'rgba(225,29,72,0.3)',
  },
  doctor: {
    bg: ['#12463D', '#0B2733', '#0A1A2A'],
    border: 'rgba(110,231,183,0.65)',
    soft: '#A7F3D0',
    glow: 'rgba(16,185,129,0.28)',
  },
  seer: {
    bg: ['#0C3A55', '#0B2238', '#0A1A2A'],
    border: 'rgba(125,211,252,0.65)',
    soft: '#BAE6FD',
    glow: 'rgba(56,189,248,0.28)',
  },
  villager: {
    bg: ['#4A3208', '#2A1E0B', '#1A140A'],
    border: 'rgba(252,211,77,0.6)',
    soft: '#FDE68A',
    glow: 'rgba(245,158,11,0.26)',
  },
  hunter: {
    bg: ['#4A1D0B', '#2B140B', '#1A0F0A'],
    border: 'rgba(253,186,116,0.6)',
    soft: '#FED7AA',
    glow: 'rgba(249,115,22,0.28)',
  },
};

export function nameOf(view: Pick<GeceView, 'seats' | 'mySeat'>, seat: number | null, me = 'Sen'): string {
  const player = seat === null ? undefined : view.seats[seat];
  if (!player) return '';
  return seat === view.mySeat ? me : player.name;
}

/** Whether the player is out of the game. False for somebody who only watches the match. */
const isOut = (view: GeceView) => view.myRole !== null && !view.myAlive;

export function phaseTag({ phase, round }: GeceView): string {
  const day = `GÜN ${Math.max(1, round)}`;
  switch (phase) {
    case 'role':
      return 'OYUN BAŞLIYOR';
    case 'night':
      return `GECE ${round}`;
    case 'morning':
      return `${day} · SABAH`;
    case 'day':
      return `${day} · GÜNDÜZ`;
    case 'vote':
      return `${day} · OYLAMA`;
    case 'reveal':
      return `${day} · AÇILIŞ`;
    case 'hunter':
      return `${day} · AVCI`;
    case 'over':
      return 'OYUN BİTTİ';
  }
}

export const phaseTitle = ({ phase, winner }: GeceView) =>
  phase === 'over' ? GECE_WINNER_NAMES[winner ?? 'draw'] : GECE_PHASE_NAMES[phase];

/** Whether the player is a vampire and only one vampire is alive. The hints don't mention friends then. */
const isLoneVampire = ({ pack }: GeceView) => pack?.length === 1;

/** Returns what the player's role does. */
export function roleHint(view: GeceView, role: GeceRole): string {
  return isLoneVampire(view) ? 'Gece bir kurban seç. Gündüz köylü gibi davran.' : GECE_ROLE_HINTS[role];
}

const NIGHT_HINTS = {
  kill: 'Arkadaşlarınla bir kurban seç',
  protect: 'Bu gece korumak istediğin kişiye dokun',
  look: 'Rolünü öğrenmek istediğin kişiye dokun',
};

export function phaseHint(view: GeceView): string {
  const { phase, mySeat, nightAction, lastNight, reveal } = view;
  switch (phase) {
    case 'role':
      return 'Rolüne bak, kimseye söyleme';
    case 'night':
      if (isOut(view)) return 'Elendin; geceyi izliyorsun';
      if (isLoneVampire(view)) return 'Bir kurban seç';
      return nightAction ? NIGHT_HINTS[nightAction] : 'Köy uyuyor… sabahı bekle';
    case 'morning': {
      const victim = lastNight?.victim ?? null;
      if (victim === null) return 'Bu gece kimse ölmedi';
      return victim === mySeat ? 'Bu gece vampirler seni seçti' : `${nameOf(view, victim)} bu gece öldü`;
    }
    case 'day':
      return isOut(view) ? 'Elendin; konuşamazsın, izliyorsun' : 'Konuş, şüphelendiğin kişiyi söyle';
    case 'vote':
      return isOut(view) ? 'Oylama sürüyor; izliyorsun' : 'Köyden kimi çıkaralım? Birine dokun';
    case 'reveal':
      if (!reveal) return '';
      if (reveal.seat === null) return 'Köy karar veremedi; kimse çıkmadı';
      if (reveal.seat === mySeat) return reveal.cause === 'hunter' ? 'Avcı seni yanına aldı' : 'Köy seni çıkardı';
      return `${reveal.cause === 'hunter' ? 'Avcı yanına aldı' : 'Köyden çıkarıldı'}: ${nameOf(view, reveal.seat)}`;
    case 'hunter':
      return view.hunter?.mine ? 'Yanına alacağın kişiye dokun' : 'Avcı yanına birini seçiyor';
    case 'over':
      if (view.iWon) return 'Takımın kazandı!';
      return view.winner === 'draw' ? 'Masa ücretleri iade edilir' : 'Herkesin rolü açıldı';
  }
}

/**
 * Returns the names of all vampires for a screen reader. It reads what is written under a player's picture only if the
 * user moves the focus to that player.
 */
export const vampireNamesToReadOut = (view: GeceView) =>
  `Vampir: ${view.seats.flatMap(({ seat, role }) => (role === 'vampire' ? nameOf(view, seat) : [])).join(', ')}`;

/** Returns the full length of the phase in milliseconds, or null once the match is over. */
export function phaseTotalMs({ phase, daySec }: GeceView): number | null {
  if (phase === 'over') return null;
  return phase === 'day' ? daySec * 1000 : GECE_PHASE_MS[phase];
}

/** On a small phone, a longer name could leave no space for what happened to that player. */
const MAX_NEWS_NAME_LENGTH = 16;

/** Returns the table's news, such as who died last night. `strong` is the part to emphasize. */
export function nightNews(view: GeceView): { text: string; strong?: string } {
  const { phase, lastNight, mySeat } = view;
  if (phase === 'role') return { text: 'Köye gece çöküyor…' };
  if (!lastNight) return { text: 'İlk gece: herkes rolünü gizli tutsun' };
  if (lastNight.victim === null) return { text: 'Dün gece kimse ölmedi' };
  if (lastNight.victim === mySeat) return { text: 'Dün gece vampirler seni seçti' };
  const name = briefName(nameOf(view, lastNight.victim), MAX_NEWS_NAME_LENGTH);
  return { text: `Dün gece ${name} öldü`, strong: name };
}

const GOLD = '#F5C542';
const ROSE = '#FDA4AF';
const FAINT = 'rgba(222,232,250,0.5)';
const PICK_TEXTS = { kill: 'senin seçimin', protect: 'koruyorsun', look: 'bakıyorsun' };

export interface SeatCaptionContent {
  sub: string | null;
  color?: string;
}

/** Returns the line under a seat. `pick` is the seat that the player has chosen, as shown on the table. */
export function seatSub(
  view: GeceView,
  seat: number,
  pick: number | null = chosenTargetSeat(view),
): SeatCaptionContent {
  const { phase, mySeat, matchOver, nightAction, pack } = view;
  const { left, dead, role } = view.seats[seat];
  if (left) return { sub: 'ayrıldı', color: FAINT };
  if (dead) return { sub: role ? revealedRoleText(role, seat === mySeat) : 'elendi', color: FAINT };
  const roleLine = role && { sub: GECE_ROLE_NAMES[role], color: roleTextColor(role) };
  if (matchOver && roleLine) return roleLine;
  if (phase === 'vote' && pick === seat) return { sub: 'senin oyun', color: GOLD };
  if (phase === 'night') {
    if (pick === seat) return { sub: PICK_TEXTS[nightAction ?? 'kill'], color: GOLD };
    const isFriendsPick = pack?.some((other) => other.seat !== mySeat && other.target === seat);
    if (isFriendsPick) return { sub: 'arkadaşın seçti', color: ROSE };
    const wasProtected = nightAction === 'protect' && view.lastProtect === seat;
    if (wasProtected) return { sub: 'dün korudun', color: 'rgba(222,232,250,0.6)' };
  }
  if (phase === 'hunter' && view.hunter?.seat === seat) return { sub: 'avcı', color: roleTextColor('hunter') };
  if (seat !== mySeat && roleLine) return roleLine;
  if (phase === 'vote' && geceVoteLeaders(view).seats.includes(seat)) return { sub: 'en çok oy', color: ROSE };
  return { sub: null };
}

/** Returns the seat that the player has chosen, as far as the service knows. */
export function chosenTargetSeat({ phase, vote, myTarget }: GeceView): number | null {
  if (phase === 'vote') return vote?.mine ?? null;
  return phase === 'night' ? myTarget : null;
}

/** Returns the spoken label of a seat, including what a tap on it does. */
export function getSpokenSeatLabel(view: GeceView, legal: GeceLegal | null, seat: number): string {
  const { alive, left } = view.seats[seat];
  const name = nameOf(view, seat);
  if (!alive) return `${name}, ${left ? 'ayrıldı' : 'elendi'}`;
  if (!legal?.seats.includes(seat)) return name;
  if (legal.type === 'vote') return `${name} için oy ver`;
  if (legal.type === 'hunt') return `${name}: yanına al`;
  if (legal.type !== 'target') return name;
  return `${name}: ${{ kill: 'kurban seç', protect: 'koru', look: 'rolüne bak' }[legal.action]}`;
}

export interface ActionBarTexts extends BarTexts {
  sub: string;
  /**
   * By day, whether the button asks for the vote (true) or withdraws that request (false). Undefined if there is no
   * button.
   */
  asks?: boolean;
}

/**
 * Maximum length of the text about a vote, as a multiple of the line's length. The text shrinks to fit the line, and a
 * longer one would become unreadable.
 */
const MAX_LINE_OVERFLOW = 1.2;

/**
 * Like `getActionBarTexts`, but uses first names if the line would be longer than `maxLength` characters. If even the
 * first names of those who lead the vote don't fit, the line says how many players lead instead. The seats show who
 * they are.
 */
export function briefActionBarTexts(view: GeceView, pick: number | null, maxLength: number): ActionBarTexts | null {
  const texts = getActionBarTexts(view, pick);
  if (!texts || texts.sub.length <= maxLength) return texts;
  const seats = view.seats.map((seat) => ({ ...seat, name: firstName(seat.name) }));
  const brief = getActionBarTexts({ ...view, seats }, pick);
  if (!brief || brief.sub.length <= MAX_LINE_OVERFLOW * maxLength || view.phase !== 'vote') return brief;
  return { ...brief, sub: voteLine(view, `${geceVoteLeaders(view).seats.length} kişi`) };
}

/**
 * Returns the texts of the bar that tells the player what to do now. Null if the card in the middle of the table is
 * enough.
 */
export function getActionBarTexts(view: GeceView, pick: number | null): ActionBarTexts | null {
  const { phase, myAlive, ready } = view;
  switch (phase) {
    case 'day': {
      const title = `${ready?.count ?? 0}/${ready?.needed ?? 0} kişi oylamaya hazır`;
      const dayTexts = (sub: string, asks?: boolean) => ({ title, sub, spokenText: sub, asks });
      if (!myAlive) return dayTexts('Elendin; konuşmaları izliyorsun');
      if (ready?.mine) return dayTexts('Sen hazırsın · istersen vazgeç', false);
      return dayTexts('Yeterince kişi isteyince oylama başlar', true);
    }
    case 'vote': {
      const leaders = geceVoteLeaders(view).seats.map((seat) => nameOf(view, seat));
      const sub = voteLine(view, leaders.join(', '));
      const title = pick !== null ? `Oyun: ${nameOf(view, pick)}` : myAlive ? 'Oyunu ver' : 'Oylama sürüyor';
      return { title, sub, spokenText: title };
    }
    case 'night':
      return nightTexts(view, pick);
    case 'hunter': {
      if (!view.hunter?.mine) return null;
      const sub = 'Seçmezsen kimseyi almazsın';
      // Read out only `sub`, because the card in the middle of the table already says what to do.
      return { title: 'Yanına birini al', sub, spokenText: sub };
    }
    default:
      return null;
  }
}

const voteLine = ({ vote }: GeceView, leaders: string) =>
  `${vote?.voted ?? 0}/${vote?.voters ?? 0} kişi oy verdi${leaders && ` · Önde: ${leaders}`}`;

function nightTexts(view: GeceView, pick: number | null): ActionBarTexts {
  const { nightAction, lastProtect, mySeat } = view;
  if (isOut(view)) return barTexts('Elendin', 'Geceyi izliyorsun');
  const name = nameOf(view, pick);
  switch (nightAction) {
    case 'kill': {
      const friends = (view.pack ?? []).filter(({ seat }) => seat !== mySeat);
      const choices = friends.map(
        ({ seat, target }) => `${nameOf(view, seat)} → ${target === null ? 'seçmedi' : nameOf(view, target)}`,
      );
      const sub = choices.join(' · ') || 'Seçmezsen kurban rastgele olur';
      return barTextsSpokenSeparately(name ? `Kurbanın: ${name}` : 'Kurbanını seç', sub);
    }
    case 'protect': {
      const title = name ? `Koruyorsun: ${name}` : 'Korumak için birine dokun';
      if (lastProtect === null) return barTextsSpokenSeparately(title, 'Kendini de koruyabilirsin');
      if (lastProtect === mySeat) return barTextsSpokenSeparately(title, 'Dün kendini korudun; bu gece olmaz');
      return barTextsSpokenSeparately(title, `Dün ${nameOf(view, lastProtect)} korundu; bu gece olmaz`);
    }
    case 'look': {
      const lastSeen = view.seerLog?.at(-1);
      return barTextsSpokenSeparately(
        name ? `Bakıyorsun: ${name}` : 'Bakmak için birine dokun',
        lastSeen
          ? `Son öğrendiğin: ${nameOf(view, lastSeen.seat)} · ${geceRoleName(lastSeen.role)}`
          : 'Öğrendiğin rolü yalnız sen görürsün',
      );
    }
    default:
      return barTexts('Köy uyuyor', 'Gözlerini kapat, sabahı bekle');
  }
}
