import * as families from './endpoints';

type Families = typeof families;
type Joined<Family> = (Family extends unknown ? (family: Family) => void : never) extends (all: infer All) => void
  ? All
  : never;

/**
 * Every operation of the server under one name, the session token first. A family of endpoints has a file of its own;
 * an answer gets its type with the first code that reads it.
 */
export const api = Object.assign({}, ...Object.values(families)) as Joined<Families[keyof Families]>;
