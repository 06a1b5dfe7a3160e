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

/** One title of a ladder. Where there is no level, `expRequired` holds it. */
export type CareerRank = { title: string; levelRequired?: number; expRequired?: number };

/** By role, in the order in which they are shown. */
export type CareerCatalog = {
  labels: Record<string, string>;
  specialties: Record<string, string[]>;
  ranks: Record<string, CareerRank[]>;
};
