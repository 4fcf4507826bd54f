/** The app with live reload: Metro gives the pages, and the local game service starts anew when its files change. */
import { startProgram } from './run';

const SERVICE_PORT = process.env.PAVRA_PORT ?? '4101';

const children = [
  startProgram('tsx', ['watch', '--clear-screen=false', 'service/main.ts', ...process.argv.slice(2)], {
    output: 'inherit',
  }),
  startProgram('expo', ['start', '--localhost'], {
    output: 'inherit',
    env: { EXPO_PUBLIC_API_BASE: `http://localhost:${SERVICE_PORT}`, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
  }),
];

// Half of it is of no use, so both end together.
const end = () => {
  for (const child of children) child.kill();
};
for (const child of children) child.on('exit', end);
process.on('SIGINT', end).on('SIGTERM', end);
