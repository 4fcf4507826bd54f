import { AsyncLocalStorage } from 'node:async_hooks';
import { existsSync, mkdirSync, readFileSync, renameSync } from 'node:fs';
import { open, readdir, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { newId } from './secrets';

/** Milliseconds before an automatic write, which also saves all changes made in the meantime. */
const WRITE_DELAY_MS = 150;

/** Whether the current change can wait for the next write. Timers inherit the value from the code that sets them. */
export const deferredWriteScope = new AsyncLocalStorage<boolean>();

/** A list or record that is stored in its own file. */
type Part = object;

/**
 * A plain object that is held in memory and saved to a file. The file is always replaced as a whole: the new text is
 * completely on disk before it gets the old file's name, so a kill at any moment leaves one of the two versions.
 *
 * Some parts have their own files, so that a small change doesn't write all of them again. These files never change.
 * Instead, a replaced part gets a new file, and the main file names the current ones.
 */
export class StateFile<State extends object> {
  readonly state: State;
  private readonly folder: string;
  /** File name of each part. */
  private files = new Map<Part, string>();
  private changes = 0;
  /** Value of `changes` at the last change that couldn't wait. */
  private urgent = 0;
  private written = 0;
  private timer: ReturnType<typeof setTimeout> | null = null;
  private writing: Promise<void> | null = null;
  private isClosed = false;

  constructor(
    private readonly file: string,
    fresh: () => State,
    /** Returns the parts to store separately. They may be replaced, but never mutated. */
    private readonly apart: (state: State) => Part[] = () => [],
  ) {
    this.folder = `${file}.lists`;
    this.state = { ...fresh(), ...this.read() };
  }

  /** Call this after every change that has to survive a restart. */
  changed() {
    this.changes++;
    if (deferredWriteScope.getStore()) return;
    this.urgent = this.changes;
    this.schedule();
  }

  /** Saves everything that was changed so far. */
  async save(): Promise<void> {
    if (this.timer) clearTimeout(this.timer);
    this.timer = null;
    const target = this.changes;
    while (this.file && !this.isClosed && this.written < target) await this.write();
  }

  /** Saves for the last time. Later changes are never written: another service may be using the file by then. */
  async close(): Promise<void> {
    try {
      await this.save();
    } finally {
      this.isClosed = true;
      if (this.timer) clearTimeout(this.timer);
    }
    await this.writing;
  }

  private schedule() {
    if (!this.file || this.isClosed || this.timer || this.writing || this.written >= this.urgent) return;
    this.timer = setTimeout(() => {
      this.timer = null;
      // A full disk mustn't stop the service. A later change tries again.
      this.write().catch((error: unknown) => console.error('The state could not be written:', error));
    }, WRITE_DELAY_MS);
  }

  private write(): Promise<void> {
    this.writing ??= this.replaceFile().finally(() => {
      this.writing = null;
    });
    return this.writing.then(() => this.schedule());
  }

  private async replaceFile() {
    const changeCount = this.changes;
    const previous = this.files;
    const fileNames = new Map(this.apart(this.state).map((part) => [part, previous.get(part) ?? newId('')]));
    const text = JSON.stringify(this.state, (key, value) =>
      fileNames.has(value) ? { [FILE_KEY]: fileNames.get(value) } : mapReplacer(key, value),
    );
    mkdirSync(this.folder, { recursive: true });
    try {
      for (const [part, name] of fileNames) {
        if (!previous.has(part)) await writeAndSync(join(this.folder, name), JSON.stringify(part));
      }
      await writeAndSync(`${this.file}.next`, text);
      await rename(`${this.file}.next`, this.file);
      this.files = fileNames;
      await syncFolder(dirname(this.file));
      this.written = changeCount;
    } finally {
      // Remove all files that the main file doesn't name. They belong to replaced or deleted parts, or are left from a
      // write that failed or was interrupted.
      const currentNames = new Set(this.files.values());
      const existingNames = await readdir(this.folder);
      for (const name of existingNames.filter((one) => !currentNames.has(one)))
        await rm(join(this.folder, name), { force: true, recursive: true });
    }
  }

  private read(): Partial<State> {
    if (!this.file) return {};
    try {
      return JSON.parse(readFileSync(this.file, 'utf8'), (key, value) =>
        value?.[FILE_KEY] ? this.readPart(value[FILE_KEY]) : mapReviver(key, value),
      ) as Partial<State>;
    } catch (error) {
      if (isAccessError(error)) throw error;
      if (!existsSync(this.file)) return {};
      // Somebody has probably edited the file. Set it aside, because a new state would overwrite what can still be
      // repaired.
      const damagedFile = `${this.file}.damaged-${Date.now()}`;
      if (existsSync(this.folder)) renameSync(this.folder, `${damagedFile}.lists`);
      renameSync(this.file, damagedFile);
      console.error(`The state could not be read and was moved to ${damagedFile}:`, error);
      return {};
    }
  }

  private readPart(name: string): Part {
    const file = join(this.folder, name);
    try {
      const part = JSON.parse(readFileSync(file, 'utf8')) as Part;
      this.files.set(part, name);
      return part;
    } catch (error) {
      if (isAccessError(error)) throw error;
      const damagedFile = `${this.file}.damaged-${name}`;
      if (existsSync(file)) renameSync(file, damagedFile);
      console.error(`A part of the state could not be read and was moved to ${damagedFile}:`, error);
      return [];
    }
  }
}

/**
 * Whether the system couldn't read an existing file, perhaps only for this user. Such a file may be undamaged and must
 * stay where it is.
 */
function isAccessError(error: unknown) {
  const { syscall, code } = error as NodeJS.ErrnoException;
  return syscall !== undefined && code !== 'ENOENT';
}

/** Writes a file that no other user of this machine can read, because it contains players' data. */
async function writeAndSync(file: string, text: string) {
  const handle = await open(file, 'w', 0o600);
  try {
    await handle.writeFile(text);
    await handle.sync();
  } finally {
    await handle.close();
  }
}

/** Syncs a folder. Without this, a power cut can bring back the old version of a file that was replaced in it. */
async function syncFolder(folder: string) {
  try {
    const handle = await open(folder);
    await handle.sync().finally(() => handle.close());
  } catch (error) {
    // Windows and some shared folders don't support this. EIO means a broken disk, so the state may not be saved.
    if ((error as NodeJS.ErrnoException).code === 'EIO') throw error;
  }
}

const FILE_KEY = '$file';
const MAP_KEY = '$map';

export const mapReplacer = (_key: string, value: unknown) => (value instanceof Map ? { [MAP_KEY]: [...value] } : value);

function mapReviver(_key: string, value: unknown) {
  const entries = typeof value === 'object' && value !== null && (value as Record<string, unknown>)[MAP_KEY];
  return Array.isArray(entries) ? new Map(entries as [unknown, unknown][]) : value;
}
