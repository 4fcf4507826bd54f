import type { ServiceSettings } from '../service/settings';
import type { Journeys } from './journey';

export const settings: Partial<ServiceSettings> = { turnMs: 60_000 };

/** Milliseconds between the taps of accidental double taps, a quick one and a slow one. */
const GAPS = [150, 350];

export const journeys: Journeys = {
  'an accidental double tap counts as one tap, whatever its second half hits': async ({ newMember }) => {
    await newMember('Mert Kaya');
    // Elif's phone isn't the first one, so it counts as slow. Its sheet for gifts closes faster, and the second tap is
    // more likely to hit the card behind it.
    const player = await newMember('Elif Yıldız');
    await player.tap('Profil');
    for (const gap of GAPS) {
      await player.tap('Ayarlar');
      const sound = player.page.getByRole('switch').first();
      const isOn = await sound.getAttribute('aria-checked');
      await sound.scrollIntoViewIfNeeded();
      await player.tapTwice(sound, gap);
      await player.page.waitForTimeout(300);
      if ((await sound.getAttribute('aria-checked')) === isOn) throw new Error('The second tap turned the switch back');
      await player.tap('Engellenenler');
      await player.read('Engellenen yok');
      await player.tapTwice('Geri', gap);
      await player.page.waitForTimeout(300);
      await player.see('Menü müziği');
      await player.page.goBack();
    }

    // Choose a city with a slow double tap where the list covers the text field for the name. The second tap must not
    // focus that field. A quicker one couldn't anyway, because the list keeps the focus until it has closed.
    await player.tap('Profili düzenle');
    const { x, y, width, height } = await player.boxOf('İsim');
    await player.tap('İl: Ankara');
    await player.read('İl seç');
    await player.tapTwice({ x: x + width / 2, y: y + height / 2 }, GAPS[1]);
    await player.seeNo('İl: Ankara');
    await player.page.waitForTimeout(300);
    if (await player.page.evaluate(() => document.activeElement?.tagName === 'INPUT')) {
      throw new Error('The keyboard has opened');
    }
    await player.page.goBack();

    await player.tap('Oyna');
    await player.tap('Tüm oyunlar');
    await player.tap('Pişti, İlk masayı sen aç');
    await player.tap('Pişti hemen oyna');
    // The button of a ready-made message doesn't change after the first tap. The second one must not send the message
    // again.
    await player.read('Hazırım');
    for (const gap of GAPS) {
      await player.tapTwice('Gönder: Bol şans', gap);
      await player.page.waitForTimeout(500);
    }
    const messages = await player.page.getByText(/: Bol şans$/).count();
    if (messages !== GAPS.length) throw new Error(`The message was sent ${messages} times`);

    // The button that sends a gift covers a card. The second tap must not play that card.
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    await player.see('SIRA SENDE', 20_000);
    const cards = player.page.getByLabel(/, oyna\b/);
    const cardCount = await cards.count();
    for (const gap of GAPS) {
      await player.tap('Hediye gönder');
      await player.tap(player.find(/^Çikolata/));
      await player.page.waitForTimeout(500);
      await player.tapTwice('Gönder', gap);
      await player.see(/Çikolata → /);
      await player.page.waitForTimeout(500);
      if ((await cards.count()) !== cardCount) throw new Error('A card was played');
    }
  },
};
