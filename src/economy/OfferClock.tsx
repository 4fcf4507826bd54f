import type { TextProps } from 'react-native';
import { Text } from '../ui/boxedText';
import { countdownParts } from './deals';
import { useFirstOffer } from './firstOffer';

/** The time left for the first-purchase offer, such as 05:59:59. Renders nothing if there is no offer. */
export function OfferClock(props: Omit<TextProps, 'children'>) {
  const { active, remaining } = useFirstOffer({ tick: true });
  return active ? <Text {...props}>{countdownParts(remaining).join(':')}</Text> : null;
}
