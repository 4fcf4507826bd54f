import { AsyncLocalStorage } from 'node:async_hooks';
import { existsSync, mkdirSync, readFileSync, renameSync } from 'node:fs';
import { open, rename } from 'node:fs/promises';
import { dirname } from 'node:path';

/** Changes within this time go into one write. */
const GATHER_MS = 150;

/** Whether what changes now can wait for the next write. A timer carries the answer on from where it was set. */
export const canWait = new AsyncLocalStorage<boolean>();

/**
 * One plain record, held in memory and kept in one file. The file is always replaced as a whole: the new text lies
 * complete on the disk before it takes the old one's name, so a kill at any moment leaves one of the two.
 */
export class Store<State extends object> {
  readonly state: State;
  private changes = 0;
  private written = 0;
  private timer: ReturnType<typeof setTimeout> | null = null;
  private writing: Promise<void> | null = null;
  private isClosed = false;

  constructor(
    private readonly file: string,
    fresh: () => State,
  ) {
    this.state = { ...fresh(), ...this.read() };
  }

  /** To be called after every change that must outlive a restart. */
  changed() {
    this.changes++;
    if (!canWait.getStore()) this.schedule();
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
    if (!this.file || this.isClosed || this.timer || this.writing || this.written === this.changes) return;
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
    const text = JSON.stringify(this.state, mapsToLists);
    const next = `${this.file}.next`;
    mkdirSync(dirname(this.file), { recursive: true });
    // It holds the players' data: nobody else on the machine needs to read it.
    const handle = await open(next, 'w', 0o600);
    try {
      await handle.writeFile(text);
      await handle.sync();
    } finally {
      await handle.close();
    }
    await rename(next, this.file);
    this.written = changes;
  }

  private read(): Partial<State> {
    if (!this.file || !existsSync(this.file)) return {};
    try {
      return JSON.parse(readFileSync(this.file, 'utf8'), listsToMaps) as Partial<State>;
    } catch (error) {
      // Somebody edited it. A new state must not wipe out what may still be mended by hand.
      const aside = `${this.file}.damaged-${Date.now()}`;
      renameSync(this.file, aside);
      console.error(`The state could not be read and was put aside as ${aside}:`, error);
      return {};
    }
  }
}

const MAP = '$map';

export const mapsToLists = (_key: string, value: unknown) => (value instanceof Map ? { [MAP]: [...value] } : value);

function listsToMaps(_key: string, value: unknown) {
  const entries = typeof value === 'object' && value !== null && (value as Record<string, unknown>)[MAP];
  return Array.isArray(entries) ? new Map(entries as [unknown, unknown][]) : value;
}
