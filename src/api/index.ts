import * as subjects from './endpoints';

type Subjects = typeof subjects;
type Joined<Subject> = (Subject extends unknown ? (subject: Subject) => void : never) extends (all: infer All) => void
  ? All
  : never;

/**
 * Every operation of the server under one name, the session token first. Each subject has a file of its own; an answer
 * gets its type with the first code that reads it.
 */
export const api = Object.assign({}, ...Object.values(subjects)) as Joined<Subjects[keyof Subjects]>;
