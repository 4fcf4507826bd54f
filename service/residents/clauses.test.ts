/*
 * Runs chat messages through `splitClauses` and flattens the clauses into one string, so that each
 * case is a plain pair of message and meaning.
 */
import { shortNames, splitClauses } from './clauses';

/**
 * The index here is the seat. "Umut Ş." is cut to "Umut", but "Elif" and "Elif Su" share a first
 * name, so both stay whole.
 */
const NAMES = shortNames(
  ['Deniz', 'Elif', 'Kaan', 'Umut Ş.', 'Işıl', 'Çağrı Koç', 'Beyza', 'Elif Su'].map((name) => ({ name })),
);

/**
 * Formats the clauses. "Umut: neden @ Kaan" is addressed to Umut and about Kaan, whose name stood where the "@" is.
 */
const formatClauses = (text: string) =>
  splitClauses(text, NAMES)
    .map(({ words, to, about }) => {
      // Each name brings its own leading space, so a clause about nobody ends without one.
      const subjects = about.map(({ seat }) => ` ${NAMES[seat]}`).join('');
      // Compares with `undefined` because seat 0 is a valid addressee.
      return `${to === undefined ? '' : `${NAMES[to]}: `}${words}${subjects}`;
    })
    .join(' | ');

// In "neden umut? kaan", the lone name addresses the clause before it and adds none; after "umut
// değil," it becomes a clause of its own.
test.each([
  ['kaana veriyorum', '@ veriyorum Kaan'],
  ['Umuda güveniyorum', '@ guveniyorum Umut'],
  ['Kaan ve Umut ortak', '@ ve @ ortak Kaan Umut'],
  ['Beyza bence Kaan', 'Beyza: bence @ Kaan'],
  ['Beyza, sence Umut mu?', 'Beyza: sence @ mu Umut'],
  ['bence Kaan', 'bence @ Kaan'],
  ['Kaan?', 'Kaan: '],
  ['neden umut? kaan', 'Kaan: neden @ Umut'],
  ['Kaan dün neden Umut’a oy verdin', 'Kaan: dun neden @ oy verdin Umut'],
  ['dun gece ne yaptin isil', 'Işıl: dun gece ne yaptin'],
  ['hava nasıl orda kaan', 'Kaan: hava nasil orda'],
  ['kaan temiz, beyza neden sustun', '@ temiz Kaan | Beyza: neden sustun'],
  ['umut değil kaan', '@ degil @ Umut Kaan'],
  ['umut değil, kaan', '@ degil Umut | @ Kaan'],
  ['Kaan yemin ederim gözcüyüm', '@ yemin ederim gozcuyum Kaan'],
  ['kaan neden ben', 'Kaan: neden ben'],
  ['kaan oyun kime', 'Kaan: oyun kime'],
  ['umut hep son anda oy veriyo dikkat edin', '@ hep son anda oy veriyo dikkat edin Umut'],
  ['son üç kişiyiz kaan sen misin umut mu', 'Kaan: son uc kisiyiz sen misin @ mu Umut'],
  ['bu köyden umudumu kestim', 'bu koyden umudumu kestim'],
  // Two players share this first name.
  ['Elif Su yalan söylüyor', '@ yalan soyluyor Elif Su'],
])('parses "%s" as "%s"', (text, meaning) => expect(formatClauses(text)).toBe(meaning));
