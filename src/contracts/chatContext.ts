/** One of the user's own items, quoted in a question to the pet. */
export type ChatUserReferenceDraft = {
  kind: 'footprint' | 'note' | 'collection';
  id: string;
  title: string;
  excerpt: string;
  /** When the server last changed it, in ms; null when unknown. */
  updatedAt: number | null;
};

/** The result that a clinical tool hands over to the chat. */
export type ClinicalToolContext = {
  source: 'clinical_tool';
  toolId: string;
  toolName: string;
  formulaVersion: string;
  resultText: string;
  /** Empty when the tool shows none. */
  classification: string;
};

/** What a question is about, beside its words. */
export type ChatInputContext =
  { origin: 'user_reference'; contextVersion: 1; reference: ChatUserReferenceDraft } | ClinicalToolInputContext;

export type ClinicalToolInputContext = { origin: 'clinical_tool'; contextVersion: 1 } & Omit<
  ClinicalToolContext,
  'source'
>;
