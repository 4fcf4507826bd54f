import { findProvinces, TR_CITIES } from './provinces';

test.each([
  ['ist', ['İstanbul']],
  ['IĞ', ['Elazığ', 'Iğdır']],
  ['kır', ['Çankırı', 'Diyarbakır', 'Kırıkkale', 'Kırklareli', 'Kırşehir']],
  ['  ', TR_CITIES],
])('%j finds %j', (search, found) => {
  expect(findProvinces(search)).toEqual(found);
});

test('there are 81 provinces', () => expect(new Set(TR_CITIES).size).toBe(81));
