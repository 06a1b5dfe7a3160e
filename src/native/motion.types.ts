/** Whether the system asks for less movement. */
export interface MotionPreference {
  reduced(): Promise<boolean>;
  subscribe(listener: (reduced: boolean) => void): () => void;
}
