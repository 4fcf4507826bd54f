/*
 * Plays a six-seat match with two phones and four residents, whom the test seats by writing to the
 * service's state. The phones open and join the table through the app. After the deal, the test
 * rewrites the roles and the asker in the live match, so that the later steps don't depend on
 * chance. The reload, the chat in landscape and the winning guess then all happen within that one
 * match.
 */
import assert from 'node:assert/strict';
import type { ServiceSettings } from '../service/settings';
import type { CasusMatch } from '../src/games/casus/rules/match';
import { placesFor } from '../src/games/casus/rules/places';
import type { Journeys } from './journey';
import { simulateKeyboard } from './keyboard';

export const settings: Partial<ServiceSettings> = { residents: 24 };

const TIMEOUT_MS = 20_000;

export const journeys: Journeys = {
  'six players with two spies and the longest list of places play on after one reloads the app': async (world) => {
    const [elif, mert] = [await world.newMember('Elif Yıldız'), await world.newMember('Mert Kaya')];
    // An init script runs only when a page loads, so the simulated keyboard needs the reload that
    // follows.
    await mert.page.addInitScript(simulateKeyboard, 190);
    await mert.reload();
    await elif.tap('Masalar');
    await elif.tap('Yeni Masa Aç');
    await elif.tap('Casus Kim?');
    for (const choice of ['6 kişi', '2 casus', 'Karışık']) await elif.tap(choice);
    await elif.type('Masa adı', 'Liman');
    await elif.tap('Masa Aç');
    await elif.see('Hazırım');
    await mert.tap('Masalar');
    await mert.choose(/^Liman masasına katıl/);
    await mert.see('Hazırım');

    const { tables, accounts } = world.state;
    const table = [...tables.values()].find(({ name }) => name === 'Liman')!;
    // Residents who already sit at a table are left out, so that no account holds two seats.
    const seatedIds = new Set([...tables.values()].flatMap(({ seats }) => seats.map(({ playerId }) => playerId)));
    const newcomers = [...accounts.values()].filter(({ id, resident }) => resident && !seatedIds.has(id)).slice(0, 4);
    // With the phones on seats 0 and 1, this gives 2, 3, 4 and 5, one for each newcomer.
    const freeSeats = [0, 1, 2, 3, 4, 5].filter((seat) => table.seats.every((taken) => taken.seat !== seat));
    for (const [i, newcomer] of newcomers.entries()) {
      // This covers the stake even if the account is empty.
      newcomer.chips += table.stake;
      table.seats.push({ seat: freeSeats[i], playerId: newcomer.id, ready: true });
    }
    for (const player of [elif, mert]) await player.tap('Hazırım');
    for (const player of [elif, mert]) await player.see('Kartına iyi bak', TIMEOUT_MS);

    // Reads the state anew on each call, so the test doesn't hold on to an object that has since
    // been replaced.
    const match = () => table.match!.state as unknown as CasusMatch;
    assert.equal(match().players.filter(({ role }) => role === 'spy').length, 2);
    assert.equal(match().placeIds.length, 58);
    const seatOf = (name: string) => match().players.findIndex((player) => player.name === name);
    const dealtPlayers = match().players.map((player, seat) => {
      // The second spy gets seat 2, or seat 3 if Elif has seat 2. With Elif on seat 0, the spies
      // are 0 and 2, so there are still exactly two.
      const isSpy = seat === seatOf('Elif Yıldız') || seat === (seatOf('Elif Yıldız') === 2 ? 3 : 2);
      return { ...player, role: isSpy ? 'spy' : 'agent' };
    });
    Object.assign(match(), { players: dealtPlayers, asker: seatOf('Mert Kaya') });

    await mert.read('Elif Yıldız: soru sor', TIMEOUT_MS);
    await mert.tap('Elif Yıldız: soru sor');
    await elif.see('Sana soru soruldu', TIMEOUT_MS);
    await elif.reload();
    // The seat and the question are still there.
    await elif.see('Sana soru soruldu', TIMEOUT_MS);
    await elif.see('Sen CASUSSUN');
    await elif.see('58 kaldı');
    await elif.tap('Cevapladım');

    // In landscape, the table has space for only the latest messages.
    await mert.page.setViewportSize({ width: 640, height: 360 });
    for (const word of 'bir iki üç dört beş altı yedi sekiz'.split(' ')) {
      await mert.type('Masaya yaz', word);
      await mert.page.keyboard.press('Enter');
    }
    // Find the list around this message, because the service's copy will replace the message itself.
    const messageList = await mert.find('Mert Kaya: sekiz').locator('..').elementHandle();
    const seeNewestMessage = () =>
      mert.page.waitForFunction((messageList) => {
        const newest = messageList!.lastElementChild!;
        const { x, y, height } = newest.getBoundingClientRect();
        // Probes one pixel inside the left edge at half height: y 110 for a message at y 100 that
        // is 20 high. If the message is covered or outside the window, this finds another element
        // or null, and the wait goes on.
        return newest.contains(document.elementFromPoint(x + 1, y + height / 2));
      }, messageList);
    await seeNewestMessage();
    // The keyboard closes and opens again.
    const field = mert.find('Masaya yaz');
    await field.blur();
    await mert.page.waitForTimeout(500);
    await field.focus();
    await mert.page.waitForTimeout(500);
    await seeNewestMessage();
    await mert.page.setViewportSize({ width: 360, height: 640 });

    // A spy's correct guess ends the match.
    const place = placesFor(match().placeList).at(-1)!;
    // Whatever place was dealt, the guess below is now the right one.
    match().place = place.id;
    await elif.tap('Yeri tahmin et');
    // Wait until the sheet is open, because the table below it shows the same place names.
    await elif.see('Önce bir yer seç');
    await elif.tap(elif.find(place.name));
    await elif.tap(`Tahmin et: ${place.name}`);
    await elif.see('Kazandın!', TIMEOUT_MS);
    await mert.see('Kaybettin', TIMEOUT_MS);
  },
};
