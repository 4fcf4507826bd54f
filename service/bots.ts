import { foldSearch } from '../src/core/turkish';
import type { Rng } from '../src/games/random';
import { facePhotoPath, getFacePhotoNumbers, randomAgeForPhoto } from './faces';
import { newId } from './secrets';
import type { Bot } from './state';

const WOMEN = 'Ayşe,Zeynep,Elif,Fatma,Merve,Esra,Buse,Gül,Sevgi,Nuray,Hülya,Şule,İpek,Çiğdem,Özlem,Tuğba'.split(',');
const MEN = 'Mehmet,Ali,Hasan,Murat,Emre,Burak,Kemal,Yusuf,Serkan,Oğuz,İsmail,Şahin,Ümit,Volkan,Halil,Tolga'.split(',');
const CITIES = 'İstanbul,Ankara,İzmir,Bursa,Antalya,Adana,Konya,Eskişehir,Trabzon,Muğla'.split(',');
const SKILLS = ['easy', 'medium', 'medium', 'hard'] as const;

const pick = <Value>(list: readonly Value[], rng: Rng) => list[Math.floor(rng() * list.length)];

/**
 * Creates a bot for a seat, with a first name and a face that nobody else at the table has. The app recognizes bots by
 * their ids, which begin with "bot".
 */
export function newBot(rng: Rng, seated: readonly { name: string; avatarUrl: string }[] = []): Bot {
  const isWoman = rng() < 0.5;
  const usedNames = seated.map(({ name }) => foldSearch(name.split(' ')[0]));
  const names = (isWoman ? WOMEN : MEN).filter((name) => !usedNames.includes(foldSearch(name)));
  const faces = getFacePhotoNumbers(isWoman).filter(
    (face) => !seated.some((other) => other.avatarUrl === facePhotoPath(isWoman, face)),
  );
  const avatarUrl = facePhotoPath(isWoman, pick(faces, rng));
  return {
    id: newId('bot:'),
    name: pick(names, rng),
    gender: isWoman ? 'F' : 'M',
    age: randomAgeForPhoto(avatarUrl, rng),
    city: pick(CITIES, rng),
    avatarUrl,
    level: 1 + Math.floor(rng() * 12),
    skill: pick(SKILLS, rng),
  };
}
