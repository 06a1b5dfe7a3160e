/**
 * Secrets, readable only on this device while it is unlocked. Keys are made of letters, digits, ".", "-" and "_".
 * Where the device cannot keep a secret, `available` answers false and everything else rejects: nothing is ever kept
 * in clear text. A value that can no longer be decrypted reads null.
 */
export interface SecureStore {
  available(): Promise<boolean>;
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}
