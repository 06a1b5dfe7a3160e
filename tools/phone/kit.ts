import '@/shell/prepareProcess';
import { startApp } from '@/native/startApp';
import { KitScreen } from '@/screens/dev/KitScreen';

/** The kit on a phone: builds for users don't know it, so it has a bundle of its own. */
startApp(KitScreen);
