/** The account's profession and how far its learning has taken it there. */
export type CareerProfile = {
  role: string;
  specialty: string;
  exp: number;
  /** 1 to 100. */
  level: number;
  title: { title: string; border: string };
  /** Null at the top. */
  nextTitle: { title: string; levelRequired: number } | null;
  levelProgress: { currentExp: number; nextLevelExp: number; progressPercent: number };
};
