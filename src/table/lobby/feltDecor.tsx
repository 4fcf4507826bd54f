export { BatakDecor } from './BatakDecor';
export { GlowOval } from './feltParts';
export { OkeyDecor } from './OkeyDecor';
export { PistiDecor } from './PistiDecor';
export { RenkDecor } from './RenkDecor';
export { TavlaDecor } from './TavlaDecor';
