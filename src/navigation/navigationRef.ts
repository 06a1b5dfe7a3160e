import { createNavigationContainerRef } from '@react-navigation/native';
import type { RootStackParamList } from './routes';

/** The one handle for navigating from outside a screen. It outlives a restart of the provider stack. */
export const navigationRef = createNavigationContainerRef<RootStackParamList>();
