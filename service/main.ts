import { startService } from './app';
import { readSettings } from './settings';

// The terminal may be closed by now, or the program behind a pipe: a line that nobody can read ends nothing.
for (const output of [process.stdout, process.stderr]) output.on('error', () => undefined);

async function main() {
  const settings = readSettings(process.argv.slice(2), process.env);
  const { app, address, others } = await startService(settings);
  console.log(`Pavra Okey: ${address}`);
  for (const other of others) console.log(`In your network: ${other}`);

  let closing = false;
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.on(signal, () => {
      if (closing) return;
      closing = true;
      app.close().finally(() => process.exit());
    });
  }
}

main().catch((error: unknown) => {
  console.error(error instanceof Error ? error.message : error);
  // By now the evening may have begun, and nobody can come to it.
  process.exit(1);
});
