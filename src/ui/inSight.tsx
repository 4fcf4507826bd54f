import { useIsFocused } from '@react-navigation/native';
import { createContext, type ReactNode, useContext } from 'react';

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
