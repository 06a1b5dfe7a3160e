import { ApiContractValidationError, ContractSentencesError } from './issues';

/** What a reader finds wrong, each as "path expected text"; nothing when it takes the value. */
export function problemsOf(read: () => unknown): readonly string[] {
  try {
    read();
    return [];
  } catch (error) {
    if (error instanceof ContractSentencesError) return error.issues;
    if (error instanceof ApiContractValidationError) {
      return error.issues.map(({ path, expected }) => `${path} ${expected}`);
    }
    throw error;
  }
}
