import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/**
 * Creates a proxy that can cut off one player from the service. A browser's offline mode doesn't close sockets that are
 * already open. This proxy can close them, or silence them without closing them, as happens when a phone switches
 * networks.
 */
export async function startNetworkProxy(serviceAddress: string) {
  const { hostname, port } = new URL(serviceAddress);
  const openSockets = new Set<Socket>();
  let isDisconnected = false;
  let isStalled = false;
  let delayMs = 0;

  const server = createServer((phone) => {
    openSockets.add(phone);
    phone.on('error', () => phone.destroy());
    phone.on('close', () => openSockets.delete(phone));
    if (isDisconnected) phone.destroy();
    if (isDisconnected || isStalled) return;
    const upstream = connect(Number(port), hostname);
    const sockets = [phone, upstream];
    for (const [socket, other] of [sockets, [upstream, phone]]) {
      openSockets.add(socket);
      socket.on('data', (data) => setTimeout(() => other.writable && other.write(data), delayMs));
      socket.on('error', () => other.destroy());
      socket.on('close', () => {
        openSockets.delete(socket);
        setTimeout(() => other.destroy(), delayMs);
      });
    }
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));

  const disconnect = () => {
    isDisconnected = true;
    for (const socket of openSockets) socket.destroy();
  };
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    disconnect,
    /** Stops all traffic without closing any connection. New connections open, but stay silent too. */
    stall: () => {
      isStalled = true;
      for (const socket of openSockets) socket.removeAllListeners('data').resume();
    },
    /** Delays all data by this many milliseconds in each direction. */
    slowDown: (ms: number) => {
      delayMs = ms;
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
