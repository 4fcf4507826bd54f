import type { Rng } from '../src/games/random';
import { newId } from './secrets';
import type { Bot } from './state';

const WOMEN = 'Ayşe,Zeynep,Elif,Fatma,Merve,Esra,Buse,Gül,Sevgi,Nuray,Hülya,Şule,İpek,Çiğdem,Özlem,Tuğba'.split(',');
const MEN = 'Mehmet,Ali,Hasan,Murat,Emre,Burak,Kemal,Yusuf,Serkan,Oğuz,İsmail,Şahin,Ümit,Volkan,Halil,Tolga'.split(',');
const CITIES = 'İstanbul,Ankara,İzmir,Bursa,Antalya,Adana,Konya,Eskişehir,Trabzon,Muğla'.split(',');
const SKILLS = ['easy', 'medium', 'medium', 'hard'] as const;

const pick = <Value>(list: readonly Value[], rng: Rng) => list[Math.floor(rng() * list.length)];

/** Somebody for an empty seat. The id begins with "bot": that is how the app knows them. */
export function newBot(rng: Rng, taken: readonly string[] = []): Bot {
  const woman = rng() < 0.5;
  const free = (woman ? WOMEN : MEN).filter((name) => !taken.includes(name));
  return {
    id: newId('bot-'),
    name: pick(free, rng),
    gender: woman ? 'F' : 'M',
    age: 22 + Math.floor(rng() * 25),
    city: pick(CITIES, rng),
    avatarUrl: '',
    level: 1 + Math.floor(rng() * 12),
    skill: pick(SKILLS, rng),
  };
}
