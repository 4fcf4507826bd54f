import { create } from 'zustand';

/** The call on this phone; "idle" while there is none. */
export const useCallStore = create<{ phase: string }>()(() => ({ phase: 'idle' }));
