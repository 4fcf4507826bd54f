/** The roles and phases of Gece Köyü */

export type GeceRole = 'vampire' | 'doctor' | 'seer' | 'villager' | 'hunter';
export type GeceTeam = 'village' | 'vampires';
export type GeceWinner = GeceTeam | 'draw';
export type GecePhase = keyof typeof GECE_PHASE_NAMES;

export const GECE_MAX_PLAYERS = 10;
/** Maximum number of nights. Instead of beginning another one, the match ends in a draw. */
export const GECE_MAX_ROUNDS = 20;

export const GECE_ROLE_NAMES: Record<GeceRole, string> = {
  vampire: 'Vampir',
  doctor: 'Doktor',
  seer: 'Gözcü',
  villager: 'Köylü',
  hunter: 'Avcı',
};

export const GECE_ROLE_HINTS: Record<GeceRole, string> = {
  vampire: 'Gece arkadaşlarınla bir kurban seç. Gündüz köylü gibi davran.',
  doctor: 'Her gece birini koru. Aynı kişiyi iki gece üst üste koruyamazsın.',
  seer: 'Her gece bir oyuncunun rolünü öğren.',
  villager: 'Gece uyu; gündüz konuş ve vampiri bul.',
  hunter: 'Ölürsen birini yanına alırsın.',
};

export const GECE_ROLE_COLORS: Record<GeceRole, { main: string; dark: string }> = {
  vampire: { main: '#F43F5E', dark: '#9F1239' },
  doctor: { main: '#34D399', dark: '#047857' },
  seer: { main: '#38BDF8', dark: '#0369A1' },
  villager: { main: '#FBBF24', dark: '#B45309' },
  hunter: { main: '#FB923C', dark: '#9A3412' },
};

/** The name of each phase */
export const GECE_PHASE_NAMES = {
  role: 'Rolün',
  night: 'Gece',
  morning: 'Sabah',
  day: 'Tartışma',
  vote: 'Oylama',
  reveal: 'Rol açılıyor',
  hunter: 'Avcı',
  over: 'Oyun bitti',
};

/**
 * Maximum length of each phase in milliseconds. The day isn't here because its length is an option of the table, and
 * the end of the match has no time limit.
 */
export const GECE_PHASE_MS: Record<Exclude<GecePhase, 'day' | 'over'>, number> = {
  role: 8000,
  night: 30_000,
  morning: 7000,
  vote: 30_000,
  reveal: 7000,
  hunter: 15_000,
};

export const GECE_WINNER_NAMES: Record<GeceWinner, string> = {
  village: 'Köy kazandı',
  vampires: 'Vampirler kazandı',
  draw: 'Berabere',
};

// When you change how many players get each role, also update the texts in rulesText.ts and in the guide
// (src/guides/gece). src/core/catalog.ts repeats how many players the hunter needs.

export function geceVampireCount(players: number): number {
  if (players >= 10) return 3;
  return players >= 7 ? 2 : 1;
}

/** Returns the roles for a table, not yet shuffled. */
export function geceRoleList(players: number, extended: boolean): GeceRole[] {
  const roles: GeceRole[] = new Array(geceVampireCount(players)).fill('vampire');
  roles.push('doctor', 'seer');
  if (extended && players >= 7) roles.push('hunter');
  while (roles.length < players) roles.push('villager');
  return roles.slice(0, players);
}

export const geceRoleName = (role: GeceRole | null | undefined) => (role ? GECE_ROLE_NAMES[role] : 'Gizli');

export const geceTeamOf = (role: GeceRole | null | undefined): GeceTeam =>
  role === 'vampire' ? 'vampires' : 'village';
