import type { Player } from './player';

/** From any tab to the question whether `name` is to be called. */
export async function askCall(from: Player, name: string, kind: 'Sesli ara' | 'Görüntülü ara') {
  await from.tap('Keşfet');
  await from.type('İsim, ID veya şehir ara', name);
  await from.tap(`${name} kişisine mesaj gönder`);
  await from.tap(kind);
  await from.see(new RegExp(`${name} aranacak`));
}
