import { useIsFocused } from '@react-navigation/native';
import { createContext, type ReactNode, useContext, useRef } from 'react';
import { isAt } from '../core/navigation';
import { useAppStore } from '../core/store';
import type { User } from '../core/store/records';

const TabsInSight = createContext<boolean | null>(null);

/** Goes around the tabs. Those behind the chosen one count as in sight too: a tap must find them ready. */
export const TabsSight = ({ children }: { children: ReactNode }) => (
  <TabsInSight value={useIsFocused()}>{children}</TabsInSight>
);

/** False while another screen, such as a match, lies over the caller's: what changes there need not be drawn. */
export function useInSight(): boolean {
  const focused = useIsFocused();
  return useContext(TabsInSight) ?? focused;
}

/** What the player's record says. It stays as it was while a match lies over the screen: one that pays out draws no tabs. */
export function useShownUser<Part>(part: (user: User) => Part): Part {
  const inSight = useInSight();
  const shown = useRef(useAppStore.getState().user);
  return useAppStore(({ user }) => {
    if (inSight || !isAt('Game')) shown.current = user;
    return part(shown.current);
  });
}
