import type { Player } from './player';

/** Goes from any tab to the dialog that asks whether to call `name`. */
export async function askCall(from: Player, name: string, kind: 'Sesli ara' | 'Görüntülü ara') {
  await from.tap('Keşfet');
  await from.type('İsim, ID veya şehir ara', name);
  await from.tap(`${name} kişisine mesaj gönder`);
  await from.tap(kind);
  await from.see(new RegExp(`${name} aranacak`));
}
