/*
 * Checks that the search ignores case and diacritics, that blank text returns the whole list, and
 * that no name repeats.
 */
import { findProvinces, TR_CITIES } from './provinces';

test.each([
  ['ist', ['İstanbul']],
  ['IĞ', ['Elazığ', 'Iğdır', 'Niğde']],
  ['kir', ['Çankırı', 'Diyarbakır', 'Kırıkkale', 'Kırklareli', 'Kırşehir', 'Tekirdağ']],
  ['isparta', ['Isparta']],
  ['  ', TR_CITIES],
])('%j finds %j', (search, found) => {
  expect(findProvinces(search)).toEqual(found);
});

test('there are 81 provinces', () => expect(new Set(TR_CITIES).size).toBe(81));
