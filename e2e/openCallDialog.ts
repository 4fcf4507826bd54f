import type { Player } from './player';

/** Goes from any tab to the dialog that asks whether to call `name`. */
export async function openCallDialog(caller: Player, name: string, kind: 'Sesli ara' | 'Görüntülü ara') {
  await caller.tap('Keşfet');
  await caller.type('İsim, ID veya şehir ara', name);
  await caller.tap(`${name} kişisine mesaj gönder`);
  await caller.tap(kind);
  await caller.see(new RegExp(`${name} aranacak`));
}
