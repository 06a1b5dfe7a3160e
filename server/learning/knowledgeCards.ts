/*
 * Loads the built-in knowledge cards once and lays rewritten text from the database over them when
 * they are shown. `rewrite` replaces a card's sections for everybody, and the next `shown` picks
 * them up.
 */
import type { KnowledgeCard, KnowledgeCardEdge } from '@/contracts/knowledgeCard';
import { readContent } from '../content';
import type { Db } from '../database';
import { plainText } from '../exam/cardWriting';

export type WrittenCard = KnowledgeCard & { subject: string; chapter: string };

export const { cards: knowledgeCards, edges: knowledgeEdges } = readContent<{
  cards: WrittenCard[];
  edges: KnowledgeCardEdge[];
}>('knowledge-cards');
/**
 * Built once at load, so it does not know of rewritten text; pass what it finds through `shown`.
 */
const byId = new Map(knowledgeCards.map((card) => [card.id, card]));
export const findKnowledgeCard = (id: string): WrittenCard | undefined => byId.get(id);

/** Cards that were written anew; everybody sees the newest text. */
export const knowledgeCardTexts = `CREATE TABLE knowledge_card_texts (
    card_id TEXT PRIMARY KEY,
    sections TEXT NOT NULL,
    revision INTEGER NOT NULL DEFAULT 1
  ) WITHOUT ROWID;`;

export function createKnowledgeCards(db: Db) {
  const newText = db.prepare('SELECT sections, revision FROM knowledge_card_texts WHERE card_id = ?');
  // The first rewrite gets revision 1 from the column default, each later one adds 1.
  const rewrite = db.prepare(
    `INSERT INTO knowledge_card_texts (card_id, sections) VALUES (?, ?)
     ON CONFLICT DO UPDATE SET sections = excluded.sections, revision = revision + 1`,
  );
  return {
    // Subject and chapter stay on the server.
    shown({ subject, chapter, ...card }: WrittenCard): KnowledgeCard {
      const written = newText.get(card.id) as { sections: string; revision: number } | undefined;
      if (!written) return card;
      const contentSections = JSON.parse(written.sections);
      // Content version 3 with a second rewrite becomes `3-2`, so a client can tell the texts
      // apart.
      const contentVersion = `${card.contentVersion}-${written.revision}`;
      return { ...card, contentSections, content: plainText(contentSections), contentVersion };
    },
    rewrite: (cardId: string, sections: NonNullable<KnowledgeCard['contentSections']>) =>
      rewrite.run(cardId, JSON.stringify(sections)),
  };
}
