/*
 * Renders the guides with the test renderer and checks them in two ways. For each game, the badge,
 * background, scenes, introduction and tabs must draw without a React error, the drawings both
 * animated and static. For chosen steps, the texts of the static scene must tell the end of the
 * story. Both tests go through `draw`, which reduces a rendered tree to its list of texts.
 */
import type { ReactElement } from 'react';
import { act, create, type ReactTestRenderer, type ReactTestRendererJSON } from 'react-test-renderer';
import { GAME_KEYS, type GameKey } from '../core/catalog';
import { StillContext } from './frame/Layer';
import { PointsTab, RulesTab, StepText } from './frame/tabs';
import { GUIDES } from './guides';

async function draw(element: ReactElement): Promise<string[]> {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(element);
  });
  const texts = textsOf(page.toJSON());
  // Unmounting waits until the texts have been read, and runs inside `act` so that the cleanup is
  // finished before the next drawing.
  await act(async () => page.unmount());
  return texts;
}

type Json = ReactTestRendererJSON | string | null | Json[];
function textsOf(json: Json): string[] {
  if (json === null || typeof json === 'string') return json ? [json] : [];
  if (Array.isArray(json)) return json.flatMap(textsOf);
  const inside = (json.children ?? []).flatMap((child) => textsOf(child as Json));
  // Joins the pieces inside one Text, because JSX with a value in it yields several children:
  // "Elinde ", "1" and " kart" become "Elinde 1 kart". Other elements just pass on the texts found
  // inside them.
  return json.type === 'Text' ? [inside.join('')] : inside;
}

// React reports duplicate keys only while rendering.
test.each(GAME_KEYS)('renders all pages of %s without a React error', async (key) => {
  // Collects the errors instead of printing them; the comparison with an empty list at the end
  // then shows their content on failure.
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => {});
  const { howto, intro } = GUIDES[key];
  expect(howto.key).toBe(key);
  for (const still of [false, true]) {
    await draw(
      <StillContext value={still}>
        <howto.Badge />
        <howto.StageBg />
        {howto.steps.map(({ title, Scene }, index) => (
          <Scene key={title + index} />
        ))}
        {intro ? <intro.Hero /> : null}
        {intro?.Icon ? <intro.Icon /> : null}
      </StillContext>,
    );
  }
  await draw(<PointsTab game={howto} bottomPad={0} />);
  const rules = await draw(<RulesTab game={howto} bottomPad={0} />);
  expect(rules).toContain('Bütün kurallar');
  for (const index of howto.steps.keys()) {
    expect(await draw(<StepText game={howto} index={index} />)).toContain(howto.steps[index].title);
  }
  expect(consoleError.mock.calls).toEqual([]);
  consoleError.mockRestore();
});

// Weak phones show static scenes, so each of them has to explain its step without animation. Most of them show the end
// of their story, and leave out the earlier moments.
const SCENES: [GameKey, number, string[], string[]][] = [
  ['okey101', 1, ['SERİ · 30', 'PER · 21'], []],
  ['okey101', 2, ['GÖSTERGE', '+1', 'OKEY', '= mavi 9'], []],
  ['okey101', 4, ['103', '/101', '+36', '+40', '+27', 'SERİ AÇ'], ['0', '36', '76']],
  ['okey101', 6, ['İŞLENDİ'], []],
  ['okey101', 7, ['−101', '202'], []],
  ['okey', 1, ['SERİ', 'PER', '15. TAŞ', '14 TAŞ GRUPTA · BİTİRMEYE HAZIR'], []],
  ['okey', 2, ['GÖSTERGE', '+1', 'OKEY', '= kırmızı 6'], []],
  ['okey', 4, ['OLUR', 'OLMAZ'], []],
  ['okey', 5, ['BİTİR', 'ELİ BİTİRDİN'], []],
  ['okey', 6, ['20', '18', 'HER RAKİPTEN DÜŞEN PUAN'], []],
  ['renk', 5, ['SÖYLENDİ', 'Elinde 1 kart'], ['Şimdi bas!']],
  ['batak', 4, ['1 el'], ['0 el', '+1 el']],
  ['batak', 5, ['Doğru! Papazla yükselttin'], ['Büyüğün var: yükseltmek zorunlu']],
  ['tavla', 4, ['KIRDIN!', 'KAPI'], ['AÇIK']],
  ['tavla', 5, ['GİRDİN'], ['KIRIK']],
  ['gece', 3, ['GÜNDÜZ'], ['GECE']],
  ['gece', 4, ['3'], ['Oylar geliyor']],
  ['gece', 5, ['Vampir’di!'], ['ROLÜ AÇILIYOR']],
  ['ciz', 1, ['Çiz'], ['+100']],
  ['ciz', 2, ['(5 harf)'], ['Kelime seçiliyor', 'ÇİZ BİL']],
  ['ciz', 5, ['+75'], ['+25', '+50']],
  ['casus', 2, ['Sen CASUSSUN'], ['CASUS KİM?']],
  ['casus', 4, ['4 kaldı'], ['12 yer']],
  ['casus', 6, ['CASUS'], ['4 oy']],
];
test.each(SCENES)('the static scene of %s, step %i, shows how its story ends', async (key, step, says, doesNotSay) => {
  // Steps in the table count from 1, so step 3 of `gece` is `steps[2]`.
  const { Scene } = GUIDES[key].howto.steps[step - 1];
  const texts = await draw(
    <StillContext value>
      <Scene />
    </StillContext>,
  );
  expect(texts).toEqual(expect.arrayContaining(says));
  // Compares whole texts, so a forbidden "0" does not match "103".
  expect(texts.filter((text) => doesNotSay.includes(text))).toEqual([]);
});
