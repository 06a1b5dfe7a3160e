/** One problem found in a record from outside: where, what was expected, and the kind of value found (never the value). */
export type ContractIssue = {
  /** "$" for the whole value, then ".name" for a member and "[3]" for a list element. */
  path: string;
  expected: string;
  actual: string;
};

export function describeValue(value: unknown): string {
  if (value === null) return 'null';
  return Array.isArray(value) ? 'array' : typeof value;
}

export function contractIssue(path: string, expected: string, value: unknown): ContractIssue {
  return { path, expected, actual: describeValue(value) };
}

const SHOWN_ISSUES = 3;

/** A record broke its contract: `contract` names the exchange, such as "GET /app/config response". */
export class ApiContractValidationError extends Error {
  override readonly name = 'ApiContractValidationError';

  constructor(
    readonly contract: string,
    readonly issues: readonly ContractIssue[],
  ) {
    const shown = issues
      .slice(0, SHOWN_ISSUES)
      .map(({ path, expected, actual }) => `${path} expected ${expected}, got ${actual}`);
    super(`Invalid ${contract}${shown.length > 0 ? `: ${shown.join('; ')}` : ''}`);
  }
}

/** For contracts that write each problem as one sentence. Subclasses only add their name. */
export class ContractSentencesError extends Error {
  constructor(readonly issues: readonly string[]) {
    super(issues.join('; '));
  }
}
