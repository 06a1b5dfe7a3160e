import type { ComponentType } from 'react';
import { AppRegistry } from 'react-native';
import { watchBack } from './backHandler.web';
import { answerControlKeys } from './controlKeys.web';
import { prepareFiles } from './files';

/** Draws the app into the page, once the files can answer at once as they do on the phone. */
export function startApp(App: ComponentType) {
  watchBack();
  answerControlKeys();
  AppRegistry.registerComponent('main', () => App);
  const draw = () => AppRegistry.runApplication('main', { rootTag: document.getElementById('root') });
  // Without a database the app still runs; what needs files says so itself.
  prepareFiles().then(draw, draw);
}
