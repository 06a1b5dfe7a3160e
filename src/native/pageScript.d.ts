/** Written by the first build, test or start; the type check does not wait for it. */
declare module '@assets/generated/pageScript.json' {
  export const script: string;
}
