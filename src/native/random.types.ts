export interface SecureRandom {
  bytes(count: number): Uint8Array;
  /** Fills the given array, as `crypto.getRandomValues` does. */
  fill<T extends Uint8Array>(array: T): T;
  /** Lower-case, with dashes. */
  uuid(): string;
}
