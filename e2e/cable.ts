import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/**
 * The cable between one player and the service. What a browser offers to switch off leaves open sockets alone; here they
 * break, as on a phone in a tunnel, or fall silent without a word, as on a phone that changes its network.
 */
export async function layCable(service: string) {
  const { hostname, port } = new URL(service);
  const open = new Set<Socket>();
  let isPulled = false;
  let isSilent = false;
  let lagMs = 0;

  const server = createServer((phone) => {
    open.add(phone);
    phone.on('error', () => phone.destroy());
    phone.on('close', () => open.delete(phone));
    if (isPulled) phone.destroy();
    if (isPulled || isSilent) return;
    const far = connect(Number(port), hostname);
    const ends = [phone, far];
    for (const [end, other] of [ends, [far, phone]]) {
      open.add(end);
      end.on('data', (data) => setTimeout(() => other.writable && other.write(data), lagMs));
      end.on('error', () => other.destroy());
      end.on('close', () => {
        open.delete(end);
        setTimeout(() => other.destroy(), lagMs);
      });
    }
  });
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));

  const pull = () => {
    isPulled = true;
    for (const end of open) end.destroy();
  };
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    pull,
    /** What is open stays open and says nothing any more, also later. */
    fallSilent: () => {
      isSilent = true;
      for (const end of open) end.removeAllListeners('data').resume();
    },
    /** Everything takes so much longer from now on, each way. */
    slowDown: (ms: number) => {
      lagMs = ms;
    },
    plugIn: () => {
      isPulled = false;
      isSilent = false;
    },
    remove: () => {
      pull();
      server.close();
    },
  };
}
