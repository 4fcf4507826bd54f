import type { LinkingOptions } from '@react-navigation/native';
import type { RootStackParamList } from '../core/routes';

/** A phone has no address line to keep in step. */
export const linking: LinkingOptions<RootStackParamList> | undefined = undefined;
