import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/**
 * Creates a proxy that can cut off one player from the service. A browser's offline mode leaves open sockets alone.
 * Here they close, as on a phone in a tunnel, or go silent without closing, as on a phone that switches networks.
 */
export async function startNetworkProxy(service: string) {
  const { hostname, port } = new URL(service);
  const open = new Set<Socket>();
  let isDisconnected = false;
  let isStalled = false;
  let lagMs = 0;

  const server = createServer((phone) => {
    open.add(phone);
    phone.on('error', () => phone.destroy());
    phone.on('close', () => open.delete(phone));
    if (isDisconnected) phone.destroy();
    if (isDisconnected || isStalled) return;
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

  const disconnect = () => {
    isDisconnected = true;
    for (const end of open) end.destroy();
  };
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    disconnect,
    /** Stops all traffic without closing any connection. New connections open, but stay silent too. */
    stall: () => {
      isStalled = true;
      for (const end of open) end.removeAllListeners('data').resume();
    },
    /** Delays everything by this many milliseconds in each direction. */
    slowDown: (ms: number) => {
      lagMs = ms;
    },
    reconnect: () => {
      isDisconnected = false;
      isStalled = false;
    },
    close: () => {
      disconnect();
      server.close();
    },
  };
}
