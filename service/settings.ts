/**
 * Settings for the start of the service. Each one is also an argument (`--turn-ms 500`) and an environment variable
 * (`PAVRA_TURN_MS=500`); the argument wins.
 */
export interface ServiceSettings {
  port: number;
  /** The address to listen on. By default, only this machine can connect, and only by "localhost" or an IP address. */
  host: string;
  /** File that stores accounts and chips across restarts; empty keeps everything in memory. */
  dataFile: string;
  /** Folder with a web build of the app to serve next to the API; empty serves none. */
  webFolder: string;
  /**
   * If above 0, the service uses the same random numbers for deals and residents on every run. Only tests and
   * demonstrations should set this.
   */
  seed: number;
  /** Minimum number of residents, the players that the service controls. They open tables and sit down at others. */
  residents: number;
  /** How fast residents act: 1 is realistic, 5 hurried, and 0 leaves them sitting where they are. */
  pace: number;
  /**
   * Where matches of 101 and Okey run. 0: on the phone, 1: on the service if at least two players aren't bots, 2:
   * always on the service. The service trusts the results of matches that run on phones.
   */
  onlineEngine: number;
  calls: boolean;
  tableVoice: boolean;
  /** Whether players can sign in with Google and Facebook, using the accounts of the browser's account chooser. */
  outsideSignIn: boolean;
  /** Maximum number of new accounts per hour from one IP address. */
  accountsPerHour: number;
  accessTokenSeconds: number;
  welcomeChips: number;
  /** Length of the countdown to a match. */
  countdownMs: number;
  /** If above 0, every new match gets this id. When phones deal 101 or Okey, the id determines the tiles. */
  playId: number;
  /**
   * If above 0, replaces the turn length of turn-based matches on the service. In phase-based matches, it replaces the
   * minimum time left in a phase when a match resumes after a restart of the service.
   */
  turnMs: number;
  /** If above 0, replaces a bot's thinking time in matches on the service. */
  botMs: number;
  /**
   * If above 0, replaces two pauses in matches on the service: the one between the rounds of a turn-based game, and the
   * one before the end card.
   */
  pauseMs: number;
  /** Maximum time for which connected players wait for the others before a match on the service begins without them. */
  gatherMs: number;
  /** How long a player can usually be away before losing the seat, if other players are waiting. */
  awayMs: number;
  /** How long a new profile photo or gallery picture waits before others see it; 0 shows it immediately. */
  approvalMs: number;
  /** Whether anybody answers support tickets. */
  supportDesk: boolean;
  /** If above 0, the update manifest offers a build with this version code. Tests of the phone's updater need it. */
  releaseCode: number;
  /** Milliseconds that are charged as one minute of a call or of table voice. */
  minuteMs: number;
  /** The hour at which the question of the day opens. Until then, the app only announces it. */
  questionHour: number;
  /** If above 0, replaces the length of a round of the last-click game. */
  lastClickMs: number;
  /**
   * Whether to imitate the service of another operator, to test the app with it. This service then leaves out
   * everything that the other one might not offer, and writes its responses in other valid forms. See `extras.ts`.
   */
  plain: boolean;
}

/**
 * Returns the folder with files of earlier web builds. Pages that were opened before the latest build may still request
 * them.
 */
export const getEarlierBuildsFolder = (webFolder: string) => `${webFolder}-earlier`;

export const DEFAULT_SERVICE_SETTINGS: Readonly<ServiceSettings> = {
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

/** Settings for real players instead of tests: chips are saved, and the tables fill up. */
const REAL_PLAYER_SETTINGS: Partial<ServiceSettings> = {
  dataFile: '.cache/service/state.json',
  residents: 42,
  pace: 1,
  approvalMs: 12_000,
};

export function readServiceSettings(
  args: readonly string[],
  env: Readonly<Record<string, string | undefined>>,
): ServiceSettings {
  const argValues = new Map<string, string>();
  for (let i = 0; i < args.length; i++) {
    const [name, value] = args[i].replace(/^--/, '').split('=', 2);
    const next = args[i + 1];
    if (value !== undefined) argValues.set(name, value);
    else if (next === undefined || next.startsWith('--')) argValues.set(name, 'true');
    else argValues.set(name, args[++i]);
  }

  const settings: Record<string, string | number | boolean> = { ...DEFAULT_SERVICE_SETTINGS, ...REAL_PLAYER_SETTINGS };
  const isFileChosen = argValues.has('data-file') || env.PAVRA_DATA_FILE !== undefined;
  for (const [key, defaultValue] of Object.entries(DEFAULT_SERVICE_SETTINGS)) {
    const argName = key.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
    const text = argValues.get(argName) ?? env[`PAVRA_${argName.replaceAll('-', '_').toUpperCase()}`];
    argValues.delete(argName);
    if (text !== undefined) settings[key] = convert(argName, text, defaultValue);
  }
  if (argValues.size > 0) throw new Error(`Unknown setting: --${[...argValues.keys()].join(', --')}`);
  // Two services with the same file would overwrite each other's changes, so each port has its own file by default.
  if (!isFileChosen && settings.port !== DEFAULT_SERVICE_SETTINGS.port)
    settings.dataFile = `.cache/service/${settings.port}.json`;
  return settings as unknown as ServiceSettings;
}

function convert(name: string, text: string, defaultValue: string | number | boolean) {
  if (typeof defaultValue === 'string') return text;
  if (typeof defaultValue === 'boolean') return !['false', '0', 'off', 'no'].includes(text);
  const number = Number(text);
  if (text.trim() === '' || !Number.isFinite(number) || number < 0) throw new Error(`--${name} takes a number`);
  return number;
}
