/*
 * Renders the artwork, scenes, scoring page and rules of every game's guide, gathers the styles
 * and runs their gradients and shadows through React Native's own parsers. A text passes when the
 * parser returns as many entries as the text contains, so a dropped one shows up as a difference
 * in count.
 */
import type { ReactElement } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';
import { act, create, type ReactTestRenderer, type ReactTestRendererJSON } from 'react-test-renderer';
import { GAME_KEYS } from '../core/catalog';
import { PointsTab, RulesTab } from './frame/tabs';
import { GUIDES } from './guides';

// Phones silently drop gradients and shadows that they can't parse. Browsers can parse more of them.
const onPhone = (file: string): ((text: string) => readonly object[]) =>
  jest.requireActual(`react-native/Libraries/StyleSheet/${file}`).default;
const readGradients = onPhone('processBackgroundImage');
const readShadows = onPhone('processBoxShadow');

type Json = ReactTestRendererJSON | string | null | Json[];
function stylesOf(json: Json): ViewStyle[] {
  if (json === null || typeof json === 'string') return [];
  if (Array.isArray(json)) return json.flatMap(stylesOf);
  // The element's own style comes first, then those of its descendants, flattened so that nested
  // style arrays can be read as one object.
  return [
    StyleSheet.flatten(json.props.style) ?? {},
    ...(json.children ?? []).flatMap((child) => stylesOf(child as Json)),
  ];
}

async function drawnStyles(drawing: ReactElement): Promise<ViewStyle[]> {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(drawing);
  });
  const drawn = stylesOf(page.toJSON());
  await act(async () => page.unmount());
  return drawn;
}

const GRADIENT = /gradient\(/g;
/**
 * Matches commas between shadows but not those inside a colour. In "0 1px 2px rgba(0, 0, 0, 0.3),
 * 0 0 4px red" only the comma after the bracket splits, which gives 2 parts.
 */
const BETWEEN_SHADOWS = /,(?![^(]*\))/;
const isText = (look: unknown): look is string => typeof look === 'string' && look !== '';

test.each(GAME_KEYS)('a phone can parse every gradient and shadow of %s', async (key) => {
  const { howto, intro } = GUIDES[key];
  const { theme } = howto;
  const looks = await drawnStyles(
    <>
      <howto.Badge />
      <howto.StageBg />
      {howto.steps.map(({ title, Scene }) => (
        <Scene key={title} />
      ))}
      {intro ? <intro.Hero /> : null}
      {intro?.Icon ? <intro.Icon /> : null}
      <PointsTab game={howto} bottomPad={0} />
      <RulesTab game={howto} bottomPad={0} />
    </>,
  );
  const drawn = looks.map((look) => look.experimental_backgroundImage);
  // Theme and intro colours are plain strings in the guide, so they are added to those found in
  // the rendered styles.
  const gradients = [...drawn, theme.badge, intro?.glow].filter(isText);
  const shadows = [...looks.map(({ boxShadow }) => boxShadow), theme.badgeShadow].filter(isText);
  // Keeps the checks below from passing on an empty list if the style walk stops finding
  // gradients.
  expect(gradients.length).toBeGreaterThan(3);
  expect(gradients.filter((text) => readGradients(text).length !== text.match(GRADIENT)?.length)).toEqual([]);
  expect(shadows.filter((text) => readShadows(text).length !== text.split(BETWEEN_SHADOWS).length)).toEqual([]);
});
