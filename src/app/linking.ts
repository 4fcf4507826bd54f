import type { LinkingOptions } from '@react-navigation/native';
import type { RootStackParamList } from '../core/routes';

/** A phone has no address bar to keep in sync. */
export const linking: LinkingOptions<RootStackParamList> | undefined = undefined;
