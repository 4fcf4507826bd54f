/** Builds the web app that `npm start` serves, unless nothing in it has changed. */
import { exportApp } from './exportApp';

async function main() {
  const started = Date.now();
  const folder = await exportApp('web', { onStart: () => console.log('Building the app (a minute the first time) …') });
  const seconds = Math.round((Date.now() - started) / 1000);
  if (seconds > 0) console.log(`Built in ${seconds} s: ${folder}`);
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
