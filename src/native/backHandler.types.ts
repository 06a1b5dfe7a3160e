/**
 * The system's back key. The listener that came last is asked first; one that answers true has dealt with it. When
 * nobody has, the app is left. In a browser, going back and Escape (outside of text fields) act as this key.
 */
export interface BackHandler {
  subscribe(listener: () => boolean): () => void;
}
