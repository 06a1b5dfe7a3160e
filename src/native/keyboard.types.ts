/** The on-screen keyboard. A browser does not tell of it and counts as hidden. */
export interface Keyboard {
  /** Tells the keyboard's height whenever it changes; 0 when hidden. */
  subscribe(listener: (height: number) => void): () => void;
  dismiss(): void;
}
