// The families of the `api` object, one line each.
export { account } from './account';
export { app } from './app';
export { care } from './care';
export { chat } from './chat';
export { clinical } from './clinical';
export { exam } from './exam';
export { focus } from './focus';
export { footprints } from './footprints';
export { knowledgeTrees } from './knowledgeTrees';
export { memoryCards } from './memoryCards';
export { notes } from './notes';
export { pet } from './pet';
export { plans } from './plans';
export { review } from './review';
export { studyPacks } from './studyPacks';
export { words } from './words';
