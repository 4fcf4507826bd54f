import type { ServiceSettings } from '../service/settings';
import type { GeceState } from '../src/games/gece/rules/match';
import type { GeceRole } from '../src/games/gece/rules/roles';
import type { Journeys, JourneyWorld } from './journey';
import { startNetworkProxy } from './networkProxy';
import type { Player } from './player';

/** Residents play the remaining seats, and act quickly. */
export const settings: Partial<ServiceSettings> = { residents: 42, pace: 10 };

const PASSWORD = 'köy42';
const TIMEOUT_MS = 20_000;
/** The chat button. Its label may end with the number of new messages. */
const CHAT_BUTTON = /^Masa sohbeti(, |$)/;
/** The players' roles in the order of their seats: four players with phones, then four residents. */
const ROLES: GeceRole[] = ['vampire', 'vampire', 'hunter', 'villager', 'doctor', 'seer', 'villager', 'villager'];

async function touch(player: Player, label: string | RegExp) {
  await player.read(label, TIMEOUT_MS);
  await player.find(label).tap({ timeout: TIMEOUT_MS });
}

async function sitDown(owner: Player, guests: Player[]) {
  await owner.tap('Masalar');
  await owner.tap('Yeni Masa Aç');
  await owner.tap('Gece Köyü');
  await owner.tap('8 kişi');
  await owner.tap('Genişletilmiş');
  await owner.type('Masa adı', 'Meydan');
  await owner.tap('Özel oda');
  await owner.type('Oda şifresi', PASSWORD);
  await owner.tap('Masa Aç');
  await owner.see('Hazırım');
  for (const guest of guests) {
    await guest.tap('Masalar');
    // Show only the tables of this game, because residents have opened tables for other games too.
    await guest.tap(guest.page.getByLabel(/^Gece Köyü, \d+ masa$/));
    await guest.choose('Meydan masasına katıl (Gece Köyü, şifreli)');
    await guest.type(guest.page.getByPlaceholder('Şifre'), PASSWORD);
    await guest.tap('Katıl');
    await guest.see('Hazırım');
  }
}

/** Fills the table with residents and starts the match with the roles in `ROLES`. */
async function begin({ state }: JourneyWorld, players: Player[]) {
  const table = [...state.tables.values()].find(
    ({ seats }) => seats.length === players.length && !state.accounts.get(seats[0].playerId)!.resident,
  )!;
  const isSeated = (id: string) =>
    [...state.tables.values()].some(({ seats }) => seats.some((seat) => seat.playerId === id));
  const newcomers = [...state.accounts.values()].filter(({ id, resident }) => resident && !isSeated(id));
  for (const newcomer of newcomers.slice(0, ROLES.length - players.length)) {
    newcomer.chips += table.stake;
    table.seats.push({ seat: table.seats.length, playerId: newcomer.id, ready: true });
  }
  for (const player of players) await player.tap('Hazırım');
  for (const player of players) await player.see('Rolüne bak, kimseye söyleme', TIMEOUT_MS);
  const match = table.match!.state as unknown as GeceState;
  const dealtPlayers = match.players.map((player, seat) => ({ ...player, role: ROLES[seat] }));
  // Pretend that the doctor protected the hunter last. The doctor can't protect the same player twice in a row, so the
  // hunter can be killed in the first night.
  Object.assign(match, { players: dealtPlayers, lastProtect: ROLES.indexOf('hunter') });
  return dealtPlayers;
}

export const journeys: Journeys = {
  'eight players finish a match by touch although one leaves and another one loses the connection': async (world) => {
    // The residents act so quickly that a table may have closed since a phone listed it.
    world.expectError(/404 .*\/v1\/tables\//);
    const proxy = await startNetworkProxy(world.address);
    const players = await Promise.all([
      world.newMember('Elif Yıldız'),
      world.newMember('Mert Kaya', proxy.address),
      world.newMember('Zeynep Arslan'),
      world.newPlayer(),
    ]);
    const [elif, mert, zeynep, can] = players;
    await sitDown(elif, [mert, zeynep, can]);
    const seats = await begin(world, players);
    // Without a doctor, somebody is certain to die in the second night.
    const victim = seats[ROLES.indexOf('doctor')].name;

    await touch(elif, 'Zeynep Arslan: kurban seç');
    await elif.see('Kurbanın: Zeynep Arslan');
    await mert.see('arkadaşın seçti', TIMEOUT_MS);
    await touch(mert, /^Zeynep Arslan: kurban seç/);
    await can.see('Zeynep Arslan bu gece öldü', TIMEOUT_MS);
    await can.see('Avcı’ydı');

    // The match doesn't wait for Mert while he is offline, and he keeps his seat.
    mert.expectError(/ERR_|WebSocket/);
    proxy.disconnect();
    await touch(zeynep, `${victim}: yanına al`);
    await touch(zeynep, 'Yanıma al');
    await can.see(`Avcı yanına aldı: ${victim}`, TIMEOUT_MS);
    await zeynep.see('Elendin, yalnız dinliyorsun');
    await zeynep.tap(zeynep.find(CHAT_BUTTON));
    await zeynep.see('Elendin; yalnız okuyabilirsin');
    proxy.reconnect();

    // Rotating the phone while a finger holds the microphone button must not leave the microphone on.
    await touch(elif, 'Bas-konuş');
    const microphone = elif.find('Bas-konuş: konuşmak için basılı tut');
    await elif.drag(microphone, microphone, {
      hold: async () => {
        await elif.see('Konuşuyorsun');
        await elif.page.setViewportSize({ width: 640, height: 360 });
        await elif.see('Basılı tut, konuş');
        await elif.page.setViewportSize({ width: 360, height: 640 });
      },
    });

    // Open the chat, which covers some of the players until the vote begins.
    await touch(elif, CHAT_BUTTON);
    await touch(mert, 'Oylamaya geç');
    const suspect = seats[7].name;
    for (const player of [elif, mert, can]) await touch(player, new RegExp(`^${suspect} için oy ver`));
    await can.see(/^Rol açılıyor$/, TIMEOUT_MS);
    await touch(can, 'Masadan ayrıl');
    await can.see(/oyundan çıkarsın ve ödül alamazsın/);
    await touch(can, 'Ayrıl');

    // If the vote was tied, nobody was eliminated, and one more night decides the match.
    for (const player of [elif, mert]) await player.see('Kazandın!', 60_000);
    await zeynep.see('Kaybettin');
    await elif.see(/^Köylü · ayrıldı$/);
    proxy.close();
  },
};
