/**
 * How the service starts. Every entry is also an argument (`--turn-ms 500`) and an environment variable
 * (`PAVRA_TURN_MS=500`); an argument wins.
 */
export interface Settings {
  port: number;
  /** The loopback address keeps the service to this machine, where it answers to "localhost" and to numbers as its name. */
  host: string;
  /** Where accounts and chips outlive a restart; empty keeps everything in memory. */
  dataFile: string;
  /** A web build of the app to serve beside the operations; empty serves none. */
  webFolder: string;
  /** Above 0, deals and the evening's players repeat themselves. For tests and demonstrations only. */
  seed: number;
  /** How many other players live in town. They fill the lists, and a few of them open tables. */
  residents: number;
  /** How busy they are: 1 is a real evening, 5 a hurried one, 0 leaves them sitting where they are. */
  pace: number;
  /**
   * 0: matches of 101 and Okey run on the phone, 1: on the service when two people play, 2: always on the service. What a
   * phone tells of a match that it has played is believed.
   */
  onlineEngine: number;
  calls: boolean;
  tableVoice: boolean;
  /** Google and Facebook sign-in with the accounts of the browser's chooser. */
  outsideSignIn: boolean;
  /** New players from one address. */
  accountsPerHour: number;
  accessTokenSeconds: number;
  welcomeChips: number;
  /** From the last ready flag to the first deal. */
  countdownMs: number;
  /** Above 0, what each new match is called: by its name a phone deals one of 101 or Okey. */
  playId: number;
  /** Above 0, replaces the length of a turn that the game gives. */
  turnMs: number;
  /** Above 0, replaces a bot's thinking time. */
  botMs: number;
  /** Above 0, replaces the pauses between rounds and before the end card. */
  pauseMs: number;
  /** A match on the service waits this long for the phones of its players. */
  gatherMs: number;
  /** How long a seat may stay without its player before it is given away. */
  awayMs: number;
  /** How long a new picture waits until others see it; 0 shows it at once. */
  approvalMs: number;
  /** Whether anybody answers support tickets. */
  supportDesk: boolean;
  /** Above 0, the update manifest names a build of this version code. For tests of the phone's updater. */
  releaseCode: number;
  /** The length of a billed minute of talk. */
  minuteMs: number;
  /** The hour at which the question of the day opens. Before it, the app only tells of it. */
  questionHour: number;
  /** Above 0, replaces the length of a round of the last-click game. */
  lastClickMs: number;
  /** Gives nothing that another service of the game might not give, and writes it as one might: see `extras.ts`. */
  plain: boolean;
}

/** Beside the web build: what pages may still ask for that were opened before it was made. */
export const earlierBuilds = (webFolder: string) => `${webFolder}-earlier`;

export const DEFAULTS: Readonly<Settings> = {
  port: 4101,
  host: '127.0.0.1',
  dataFile: '',
  webFolder: '',
  seed: 0,
  residents: 0,
  pace: 0,
  onlineEngine: 1,
  calls: true,
  tableVoice: true,
  outsideSignIn: true,
  accountsPerHour: 300,
  accessTokenSeconds: 24 * 3600,
  welcomeChips: 100_000,
  countdownMs: 5000,
  playId: 0,
  turnMs: 0,
  botMs: 0,
  pauseMs: 0,
  gatherMs: 8000,
  awayMs: 120_000,
  approvalMs: 0,
  supportDesk: true,
  releaseCode: 0,
  minuteMs: 60_000,
  questionHour: 0,
  lastClickMs: 0,
  plain: false,
};

/** What differs when people play: they keep their chips, and the tables fill. */
const AT_HOME: Partial<Settings> = {
  dataFile: '.cache/service/state.json',
  residents: 42,
  pace: 1,
  approvalMs: 12_000,
};

export function readSettings(args: readonly string[], env: Readonly<Record<string, string | undefined>>): Settings {
  const given = new Map<string, string>();
  for (let i = 0; i < args.length; i++) {
    const [name, value] = args[i].replace(/^--/, '').split('=', 2);
    const next = args[i + 1];
    if (value !== undefined) given.set(name, value);
    else if (next === undefined || next.startsWith('--')) given.set(name, 'true');
    else given.set(name, args[++i]);
  }

  const settings: Record<string, string | number | boolean> = { ...DEFAULTS, ...AT_HOME };
  const isOwnFile = given.has('data-file') || env.PAVRA_DATA_FILE !== undefined;
  for (const [key, standard] of Object.entries(DEFAULTS)) {
    const words = key.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
    const text = given.get(words) ?? env[`PAVRA_${words.replaceAll('-', '_').toUpperCase()}`];
    given.delete(words);
    if (text !== undefined) settings[key] = convert(words, text, standard);
  }
  if (given.size > 0) throw new Error(`Unknown setting: --${[...given.keys()].join(', --')}`);
  // Two services side by side would each undo what the other has written, so every port has a file of its own.
  if (!isOwnFile && settings.port !== DEFAULTS.port) settings.dataFile = `.cache/service/${settings.port}.json`;
  return settings as unknown as Settings;
}

function convert(name: string, text: string, standard: string | number | boolean) {
  if (typeof standard === 'string') return text;
  if (typeof standard === 'boolean') return !['false', '0', 'off', 'no'].includes(text);
  const number = Number(text);
  if (text.trim() === '' || !Number.isFinite(number) || number < 0) throw new Error(`--${name} takes a number`);
  return number;
}
