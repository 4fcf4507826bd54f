import type { Player } from './player';

/** Enters a birth date and agrees to the terms. */
export async function passAgeGate(player: Player, day = '14', month = '05', year = '1994') {
  await player.type('Doğum günü', day);
  await player.type('Doğum ayı', month);
  await player.type('Doğum yılı', year);
  // Agree to the terms first. This tap closes the keyboard, and the form may move while the next tap is on its way. In
  // the other order, the second tap could then hit a link in the terms.
  await player.tap("Kullanım Şartları ile Topluluk Kuralları'nı kabul ediyorum");
  await player.tap('18 yaşını doldurduğumu beyan ederim');
  await player.tap('Devam');
}

/**
 * Goes from the first start of the app to its first tab, as a guest or with one of the Google accounts that the app
 * offers in a browser.
 */
export async function signIn(player: Player, account?: string) {
  await player.tap('Tanıtımı atla');
  if (account) {
    await player.tap('Google ile giriş');
    await player.tap(player.find(new RegExp(account)));
  } else {
    await player.tap('Misafir olarak devam et');
  }

  await passAgeGate(player);

  await player.tap('Kız');
  await player.tap('İl seç');
  await player.tap('Ankara');
  await player.tap('Devam');
  await player.see('Oyna');
}
