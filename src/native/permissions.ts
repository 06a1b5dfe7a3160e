/** What the system allows, and whether asking (again) would still show the user a question. */
export type Permission = { granted: boolean; canAskAgain: boolean };
