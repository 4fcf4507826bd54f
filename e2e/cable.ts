import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/**
 * The cable between one player and the service. What a browser offers to switch off leaves open sockets alone; here they
 * break, as on a phone in a tunnel.
 */
export async function layCable(service: string) {
  const { hostname, port } = new URL(service);
  const open = new Set<Socket>();
  let isPulled = false;

  const server = createServer((phone) => {
    if (isPulled) {
      phone.destroy();
      return;
    }
    const far = connect(Number(port), hostname);
    const ends = [phone, far];
    for (const [end, other] of [ends, [far, phone]]) {
      open.add(end);
      end.pipe(other);
      end.on('error', () => other.destroy());
      end.on('close', () => {
        open.delete(end);
        other.destroy();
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
    plugIn: () => {
      isPulled = false;
    },
    remove: () => {
      pull();
      server.close();
    },
  };
}
