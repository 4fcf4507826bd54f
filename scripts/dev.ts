/** Runs the app with live reload: Metro serves the pages, and the local game service restarts when its files change. */
import { readServiceSettings } from '../service/settings';
import { startProgram } from './runProgram';

async function main() {
  const settings = process.argv.slice(2);
  const { port } = readServiceSettings(settings, process.env);
  const children = [
    startProgram('tsx', ['watch', '--clear-screen=false', 'service/main.ts', ...settings], { output: 'inherit' }),
    startProgram('expo', ['start', '--localhost'], {
      output: 'inherit',
      env: { EXPO_PUBLIC_API_BASE: `http://localhost:${port}`, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
    }),
  ];

  // Metro and the program that watches the service are useless without each other, so they end together.
  const end = () => {
    for (const child of children) child.kill();
  };
  for (const child of children) child.on('exit', end);
  process.on('SIGINT', end).on('SIGTERM', end);
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
