import { AsyncLocalStorage } from 'node:async_hooks';
import { existsSync, mkdirSync, readFileSync, renameSync } from 'node:fs';
import { open, readdir, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { newId } from './secrets';

/** Changes within this time go into one write. */
const GATHER_MS = 150;

/** Whether what changes now can wait for the next write. A timer carries the answer on from where it was set. */
export const canWait = new AsyncLocalStorage<boolean>();

/** A list or a record that lies apart. */
type Part = object;

/**
 * One plain record, held in memory and kept in one file. The file is always replaced as a whole: the new text lies
 * complete on the disk before it takes the old one's name, so a kill at any moment leaves one of the two.
 *
 * What grows for years lies apart from it, so that a small change writes little. Each part has a file that never changes:
 * one that was replaced gets a new one, and the record names the files that belong to it.
 */
export class Store<State extends object> {
  readonly state: State;
  private readonly folder: string;
  /** By part: its file. */
  private files = new Map<Part, string>();
  private changes = 0;
  /** How many there were at the last one that can't wait. */
  private urgent = 0;
  private written = 0;
  private timer: ReturnType<typeof setTimeout> | null = null;
  private writing: Promise<void> | null = null;
  private isClosed = false;

  constructor(
    private readonly file: string,
    fresh: () => State,
    /** What lies apart. It may be replaced, but never changed. */
    private readonly apart: (state: State) => Part[] = () => [],
  ) {
    this.folder = `${file}.lists`;
    this.state = { ...fresh(), ...this.read() };
  }

  /** To be called after every change that must outlive a restart. */
  changed() {
    this.changes++;
    if (canWait.getStore()) return;
    this.urgent = this.changes;
    this.schedule();
  }

  /** Resolves when everything changed so far lies on the disk. */
  async save(): Promise<void> {
    if (this.timer) clearTimeout(this.timer);
    this.timer = null;
    const wanted = this.changes;
    while (this.file && !this.isClosed && this.written < wanted) await this.write();
  }

  /** Saves for the last time. By the next change another service may have taken over the file. */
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
      // A full disk must not stop the evening; the next change tries again.
      this.write().catch((error: unknown) => console.error('The state could not be written:', error));
    }, GATHER_MS);
  }

  private write(): Promise<void> {
    this.writing ??= this.replaceFile().finally(() => {
      this.writing = null;
    });
    return this.writing.then(() => this.schedule());
  }

  private async replaceFile() {
    const changes = this.changes;
    const former = this.files;
    const files = new Map(this.apart(this.state).map((part) => [part, former.get(part) ?? newId('')]));
    const text = JSON.stringify(this.state, (key, value) =>
      files.has(value) ? { [FILE]: files.get(value) } : mapsToLists(key, value),
    );
    mkdirSync(this.folder, { recursive: true });
    try {
      for (const [part, name] of files) {
        if (!former.has(part)) await writeWhole(join(this.folder, name), JSON.stringify(part));
      }
      await writeWhole(`${this.file}.next`, text);
      await rename(`${this.file}.next`, this.file);
      this.files = files;
      await syncFolder(dirname(this.file));
      this.written = changes;
    } finally {
      // Replaced, deleted, half written on a full disk or left by a kill: the record on the disk doesn't name them.
      const named = new Set(this.files.values());
      const lying = await readdir(this.folder);
      for (const name of lying.filter((one) => !named.has(one)))
        await rm(join(this.folder, name), { force: true, recursive: true });
    }
  }

  private read(): Partial<State> {
    if (!this.file) return {};
    try {
      return JSON.parse(readFileSync(this.file, 'utf8'), (key, value) =>
        value?.[FILE] ? this.readPart(value[FILE]) : listsToMaps(key, value),
      ) as Partial<State>;
    } catch (error) {
      if (isOutOfReach(error)) throw error;
      if (!existsSync(this.file)) return {};
      // Somebody edited it. A new state must not wipe out what may still be mended by hand.
      const aside = `${this.file}.damaged-${Date.now()}`;
      if (existsSync(this.folder)) renameSync(this.folder, `${aside}.lists`);
      renameSync(this.file, aside);
      console.error(`The state could not be read and was put aside as ${aside}:`, error);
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
      if (isOutOfReach(error)) throw error;
      const aside = `${this.file}.damaged-${name}`;
      if (existsSync(file)) renameSync(file, aside);
      console.error(`A part of the state could not be read and was put aside as ${aside}:`, error);
      return [];
    }
  }
}

/** The system keeps it away, perhaps from this user only. It is not damaged, and must lie there for whoever may read it. */
function isOutOfReach(error: unknown) {
  const { syscall, code } = error as NodeJS.ErrnoException;
  return syscall !== undefined && code !== 'ENOENT';
}

/** For nobody else on the machine to read: it holds the players' data. */
async function writeWhole(file: string, text: string) {
  const handle = await open(file, 'w', 0o600);
  try {
    await handle.writeFile(text);
    await handle.sync();
  } finally {
    await handle.close();
  }
}

/** Before this, a power cut can give the file's name back to the former text. */
async function syncFolder(folder: string) {
  try {
    const handle = await open(folder);
    await handle.sync().finally(() => handle.close());
  } catch (error) {
    // Windows can't be asked for it, nor can some shared folders. A broken disk can, and what it fails at isn't saved.
    if ((error as NodeJS.ErrnoException).code === 'EIO') throw error;
  }
}

const FILE = '$file';
const MAP = '$map';

export const mapsToLists = (_key: string, value: unknown) => (value instanceof Map ? { [MAP]: [...value] } : value);

function listsToMaps(_key: string, value: unknown) {
  const entries = typeof value === 'object' && value !== null && (value as Record<string, unknown>)[MAP];
  return Array.isArray(entries) ? new Map(entries as [unknown, unknown][]) : value;
}
