import { type ChildProcess, spawn } from 'node:child_process';
import { join } from 'node:path';
import { createInterface } from 'node:readline';

export const PROJECT_ROOT = join(__dirname, '..');

export interface RunOptions {
  env?: Record<string, string>;
  /** Working directory, if not the project's root. */
  folder?: string;
}

/**
 * Runs a program from the installed packages until it exits. Returns its output, or throws an error that contains it.
 */
export async function runProgram(program: string, args: string[], options: RunOptions = {}): Promise<string> {
  const child = startProgram(program, args, { ...options, output: 'pipe' });
  const lines: string[] = [];
  for (const stream of [child.stdout, child.stderr]) {
    if (stream) createInterface({ input: stream }).on('line', (line) => lines.push(line));
  }
  const code = await new Promise((resolve, reject) => child.on('error', reject).on('close', resolve));
  if (code !== 0) throw new Error(`${program} ${args.join(' ')} failed:\n${lines.join('\n')}`);
  return lines.join('\n');
}

/** Starts a program from the installed packages, without standard input. */
export function startProgram(
  program: string,
  args: string[],
  { env, folder = PROJECT_ROOT, output }: RunOptions & { output: 'pipe' | 'inherit' },
): ChildProcess {
  return spawn(process.execPath, [programFile(program), ...args], {
    cwd: folder,
    env: { ...process.env, ...env },
    stdio: ['ignore', output, output],
  });
}

const PACKAGES: Record<string, string> = { tsc: 'typescript', biome: '@biomejs/biome' };

/** Returns the script behind a package's command. Node runs it directly, so it needs no shell on any system. */
function programFile(program: string) {
  const packageFile = require.resolve(`${PACKAGES[program] ?? program}/package.json`);
  const { bin } = require(packageFile) as { bin: string | Record<string, string> };
  return join(packageFile, '..', typeof bin === 'string' ? bin : bin[program]);
}
