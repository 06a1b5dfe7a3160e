import { account } from './endpoints/account';
import { app } from './endpoints/app';
import { care } from './endpoints/care';
import { chat } from './endpoints/chat';
import { clinical } from './endpoints/clinical';
import { exam } from './endpoints/exam';
import { focus } from './endpoints/focus';
import { footprints } from './endpoints/footprints';
import { knowledgeTrees } from './endpoints/knowledgeTrees';
import { memoryCards } from './endpoints/memoryCards';
import { notes } from './endpoints/notes';
import { pet } from './endpoints/pet';
import { plans } from './endpoints/plans';
import { review } from './endpoints/review';
import { studyPacks } from './endpoints/studyPacks';
import { words } from './endpoints/words';

/**
 * Every operation of the server under one name, the session token first. A family of endpoints has a file of its own;
 * an answer gets its type with the first code that reads it.
 */
export const api = {
  ...account,
  ...app,
  ...pet,
  ...chat,
  ...plans,
  ...focus,
  ...care,
  ...exam,
  ...review,
  ...words,
  ...memoryCards,
  ...knowledgeTrees,
  ...footprints,
  ...notes,
  ...clinical,
  ...studyPacks,
};
