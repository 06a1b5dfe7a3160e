/** Tells the other windows of the app what is being worked on in this one. It ends with the window. */
export interface WindowHolds {
  hold(name: string): () => void;
  /** What any window holds, this one too. */
  names(): Promise<ReadonlySet<string>>;
}
