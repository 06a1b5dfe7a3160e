export type AccountBinding = {
  readonly accountId: string | null;
  /** Rises with every change of account, so that bindings from before and after one can be told apart. */
  readonly epoch: number;
  isCurrent(): boolean;
};

export type AccountEpoch = {
  /** Names the signed-in account. True when this changed it; every binding made before is then stale for good. */
  activate(accountId: string | null): boolean;
  bind(): AccountBinding;
  /** For a caller that names its account: current only while that very account is signed in, and never for none. */
  bindTo(accountId: string | null): AccountBinding;
  current(): string | null;
};

/** Binds accessors to the account that was signed in when they were made: once stale they read empty and write nothing. */
export function createAccountEpoch(): AccountEpoch {
  let accountId: string | null = null;
  let epoch = 0;
  const bindTo = (boundTo: string | null, belongs: boolean): AccountBinding => {
    const mine = epoch;
    return { accountId: boundTo, epoch: mine, isCurrent: () => belongs && mine === epoch };
  };
  return {
    activate(next) {
      if (next === accountId) return false;
      accountId = next;
      epoch += 1;
      return true;
    },
    bind: () => bindTo(accountId, true),
    bindTo: (wanted) => bindTo(wanted, Boolean(wanted) && wanted === accountId),
    current: () => accountId,
  };
}

export type AccountData = {
  /** Names the data in logs. */
  name: string;
  /** Keys of the key-value store that belong to one account. */
  keys?(accountId: string): string[];
  /** Anything else: folders, secrets, entries whose keys are only known after a look into the store. */
  erase?(accountId: string): Promise<void>;
};
