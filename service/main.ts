import { startService } from './app';
import { readServiceSettings } from './settings';

// Keep running if the output can't be written, for example because nobody reads from the pipe any more.
for (const output of [process.stdout, process.stderr]) output.on('error', () => undefined);

async function main() {
  const settings = readServiceSettings(process.argv.slice(2), process.env);
  const { app, address, others } = await startService(settings);
  console.log(`Pavra Okey: ${address}`);
  for (const other of others) console.log(`In your network: ${other}`);

  let isClosing = false;
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.on(signal, () => {
      if (isClosing) return;
      isClosing = true;
      app.close().finally(() => process.exit());
    });
  }
}

main().catch((error: unknown) => {
  console.error(error instanceof Error ? error.message : error);
  // The residents' timers may already be running and would keep a service alive that nobody can reach.
  process.exit(1);
});
