/*
 * Keeps the knowledge trees of learners beside the ready-made ones from the content, and records
 * weak and favorite nodes for both. A tree that its owner agrees to share is published at once
 * unless personal data is found in its text, and a hash of that text, the outline, groups equal
 * trees. Putting a tree away withdraws it, and purging works from the trash alone. Lookups try the
 * database first and then the ready trees.
 */
import type {
  KnowledgeTree,
  KnowledgeTreeListItem,
  KnowledgeTreeNode,
  KnowledgeTreePracticeQuestion,
  KnowledgeTreeWeakNode,
} from '@/contracts/knowledgeTrees';
import { sha256Hex } from '@/core/sha256';
import { readContent } from '../content';
import type { Db } from '../database';
import { personalDataIn } from '../personalData';
import { newId } from '../sessions';
import { type ItemAction, TRASH_MS } from './reviews';

type ReadyTree = KnowledgeTree & { id: string; nodes: KnowledgeTreeNode[]; subject?: string };
/** Practice belongs to the first level; what lies below shares it. */
const { trees: READY, practice } = readContent<{
  trees: ReadyTree[];
  practice: Record<string, KnowledgeTreePracticeQuestion[]>;
}>('knowledge-trees');

/**
 * Own trees, and what was done with the nodes of any tree. Everybody sees a tree that is `published`; trees with the same
 * `outline` say the same.
 */
export const treeTables = `CREATE TABLE knowledge_trees (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    title TEXT NOT NULL,
    summary TEXT NOT NULL,
    nodes TEXT NOT NULL,
    outline TEXT NOT NULL,
    publication TEXT NOT NULL,
    lifecycle TEXT NOT NULL DEFAULT 'active',
    purge_after INTEGER,
    created_at INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE INDEX knowledge_trees_by_user ON knowledge_trees (user_id, lifecycle, created_at);
  CREATE INDEX knowledge_trees_by_outline ON knowledge_trees (publication, outline);
  CREATE TABLE weak_tree_nodes (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    tree_id TEXT NOT NULL,
    node_id TEXT NOT NULL,
    wrong_count INTEGER NOT NULL,
    practised_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, tree_id, node_id)
  ) WITHOUT ROWID;
  CREATE TABLE favorite_tree_nodes (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    tree_id TEXT NOT NULL,
    node_id TEXT NOT NULL,
    PRIMARY KEY (user_id, tree_id, node_id)
  ) WITHOUT ROWID;
  CREATE TRIGGER tree_nodes_forgotten AFTER DELETE ON knowledge_trees
  BEGIN
    DELETE FROM weak_tree_nodes WHERE tree_id = old.id;
    DELETE FROM favorite_tree_nodes WHERE tree_id = old.id;
  END;`;

/**
 * nodes is JSON text; treeOf parses it.
 */
type Row = {
  id: string;
  title: string;
  summary: string;
  nodes: string;
  publication: string;
  lifecycle: string;
  purgeAfter: number | null;
};
export type TreeText = Required<Pick<KnowledgeTree, 'title' | 'summary' | 'nodes'>>;
/**
 * What add reports. The table differs a little: it has no `already_published`, and it can hold
 * `withdrawn`.
 */
type Publication = 'published' | 'already_published' | 'blocked' | 'private';

/** The way from the first level down to a node, or nothing. */
export function pathTo(nodes: readonly KnowledgeTreeNode[], id: string): KnowledgeTreeNode[] {
  // Searches depth first and stops at the first match, so the ids within a tree must be unique.
  for (const node of nodes) {
    if (node.id === id) return [node];
    const below = pathTo(node.children ?? [], id);
    if (below.length > 0) return [node, ...below];
  }
  return [];
}

/**
 * Parents come before their children, and a missing summary counts as an empty one, so both give
 * the same outline.
 */
const textsIn = (nodes: readonly KnowledgeTreeNode[]): string[] =>
  nodes.flatMap(({ title, summary = '', children = [] }) => [title, summary, ...textsIn(children)]);

/**
 * The path must not be empty. A deep node gets the questions of its first-level ancestor, if there
 * are any.
 */
export const readyPractice = (path: readonly KnowledgeTreeNode[]) => practice[path[0].id];

/** How a learner's tree is shown to others. */
const SHARED = { sourceLabel: '学习者共创', reviewStatus: 'ai_assisted_editorial' };

export function createTrees(db: Db, now: () => number) {
  const COLUMNS = 'id, title, summary, nodes, publication, lifecycle, purge_after AS purgeAfter';
  const insert = db.prepare(
    `INSERT INTO knowledge_trees (id, user_id, title, summary, nodes, outline, publication, created_at)
     VALUES (@id, @userId, @title, @summary, @nodes, @outline, @publication, @at)`,
  );
  const inState = db.prepare(
    `SELECT ${COLUMNS} FROM knowledge_trees WHERE user_id = ? AND lifecycle = ? ORDER BY created_at DESC, id`,
  );
  const ownTree = db.prepare(`SELECT ${COLUMNS} FROM knowledge_trees WHERE user_id = ? AND id = ?`);
  const sharedTree = db.prepare(`SELECT ${COLUMNS} FROM knowledge_trees WHERE publication = 'published' AND id = ?`);
  // Lists equal trees once. With min() in the query, SQLite takes the other columns from the row
  // that has the minimum, so the oldest copy stands for its group.
  const sharedTrees = db.prepare(
    `SELECT ${COLUMNS}, min(created_at) AS first FROM knowledge_trees WHERE publication = 'published'
     GROUP BY outline ORDER BY first DESC, id`,
  );
  const isShared = db
    .prepare("SELECT 1 FROM knowledge_trees WHERE publication = 'published' AND outline = ? LIMIT 1")
    .pluck();
  // A published tree that leaves `active` becomes `withdrawn`, and a restore doesn't touch that
  // value. The deadline is written each time, so leaving the trash clears it.
  const move = db.prepare(
    `UPDATE knowledge_trees SET lifecycle = @lifecycle, purge_after = @purgeAfter,
       publication = iif(publication = 'published' AND @lifecycle <> 'active', 'withdrawn', publication)
     WHERE user_id = @userId AND id = @id`,
  );
  // A tree in use or in the archive can't be purged directly. The delete fires the trigger that
  // removes the weak and favorite marks of all users for this tree.
  const purge = db.prepare(
    "DELETE FROM knowledge_trees WHERE user_id = ? AND id = ? AND lifecycle = 'recently_deleted'",
  );
  const weak = db.prepare(
    `SELECT tree_id AS treeId, node_id AS nodeId, wrong_count AS wrongCount FROM weak_tree_nodes
     WHERE user_id = ? ORDER BY practised_at DESC, node_id`,
  );
  const putWeak = db.prepare('INSERT OR REPLACE INTO weak_tree_nodes VALUES (?, ?, ?, ?, ?)');
  const dropWeak = db.prepare('DELETE FROM weak_tree_nodes WHERE user_id = ? AND tree_id = ? AND node_id = ?');
  const favorites = db.prepare(
    'SELECT tree_id AS treeId, node_id AS nodeId FROM favorite_tree_nodes WHERE user_id = ? ORDER BY tree_id, node_id',
  );
  // Marking a node twice is harmless; the second insert is ignored.
  const putFavorite = db.prepare('INSERT OR IGNORE INTO favorite_tree_nodes VALUES (?, ?, ?)');
  const dropFavorite = db.prepare('DELETE FROM favorite_tree_nodes WHERE user_id = ? AND tree_id = ? AND node_id = ?');

  const treeOf = ({ id, title, summary, nodes }: Row): ReadyTree => ({ id, title, summary, nodes: JSON.parse(nodes) });

  // SHARED is spread over the tree so that others see where it came from. The owner's lifecycle
  // isn't passed on.
  const findPublic = (id: string): ReadyTree | undefined => {
    const row = sharedTree.get(id) as Row | undefined;
    return row ? { ...treeOf(row), ...SHARED } : READY.find((tree) => tree.id === id);
  };
  /** An own tree, whatever its state, or one that everybody sees. */
  function find(userId: string, id: string): (ReadyTree & { lifecycle?: string }) | undefined {
    // The owner's row wins over the public view, so an owner can still open a tree from the
    // archive or the trash.
    const row = ownTree.get(userId, id) as Row | undefined;
    return row ? { ...treeOf(row), lifecycle: row.lifecycle } : findPublic(id);
  }

  return {
    find,
    findPublic,
    isOwn: (userId: string, id: string) => ownTree.get(userId, id) !== undefined,
    /** Kept for its owner. Others see it if the owner agrees and nothing in it could tell who somebody is. */
    add(userId: string, tree: TreeText, agreed: boolean): { id: string; publication: Publication } {
      const texts = [tree.title, tree.summary, ...textsIn(tree.nodes)];
      // Covers the title, the summary and the text of all nodes in order, but not their ids.
      // Hashing the list as JSON keeps the borders between texts, which plain joining could blur.
      const outline = sha256Hex(JSON.stringify(texts));
      const clean = personalDataIn(texts.join('\n')).length === 0;
      // Without consent the tree is private, whatever the check found; `blocked` means that the
      // owner agreed but personal data was found.
      const publication = !agreed ? 'private' : clean ? 'published' : 'blocked';
      // Must be asked before the insert, or the new row would match itself.
      const already = publication === 'published' && isShared.get(outline) !== undefined;
      const id = newId('tree-');
      insert.run({ ...tree, id, userId, nodes: JSON.stringify(tree.nodes), outline, publication, at: now() });
      // The row is stored as `published` even when an equal tree was there before. If the other
      // owner withdraws theirs, this copy keeps the content public.
      return { id, publication: already ? 'already_published' : publication };
    },
    list: (userId: string, state: string): KnowledgeTreeListItem[] =>
      (inState.all(userId, state) as Row[]).map(({ id, title, publication, purgeAfter }) => ({
        id,
        title,
        publicationStatus: publication,
        purgeAfter,
      })),
    listPublic: (): KnowledgeTreeListItem[] => [
      ...READY.map(({ id, title, sourceLabel, reviewStatus, contentVersion }) => ({
        id,
        title,
        sourceLabel,
        reviewStatus,
        contentVersion,
      })),
      ...(sharedTrees.all() as Row[]).map(({ id, title }) => ({ id, title, ...SHARED })),
    ],
    /** What is put away leaves the public as well, and stays private when it comes back. */
    act(userId: string, id: string, action: ItemAction): boolean {
      // The result is false when nothing changed, as with a tree of somebody else or a purge
      // outside the trash.
      if (action === 'purge') return purge.run(userId, id).changes > 0;
      const lifecycle = { archive: 'archived', trash: 'recently_deleted', restore: 'active' }[action];
      const purgeAfter = action === 'trash' ? now() + TRASH_MS : null;
      return move.run({ userId, id, lifecycle, purgeAfter }).changes > 0;
    },
    practised(userId: string, treeId: string, nodeId: string, wrongCount: number) {
      // The newest practice replaces the count and isn't added to it: 3 mistakes and then 1 leave
      // 1. A practice without mistakes removes the mark.
      if (wrongCount > 0) putWeak.run(userId, treeId, nodeId, wrongCount, now());
      else dropWeak.run(userId, treeId, nodeId);
    },
    /** Where the last practice had a mistake, in the trees that are in use. */
    weakNodes(userId: string): KnowledgeTreeWeakNode[] {
      const rows = weak.all(userId) as Omit<KnowledgeTreeWeakNode, 'treeTitle' | 'nodeTitle'>[];
      // Several weak nodes can belong to one tree; the set makes sure that each tree is looked up
      // and parsed once.
      const trees = new Map([...new Set(rows.map(({ treeId }) => treeId))].map((id) => [id, find(userId, id)]));
      return rows.flatMap((row) => {
        const tree = trees.get(row.treeId);
        const node = pathTo(tree?.nodes ?? [], row.nodeId).at(-1);
        // Ready and shared trees carry no lifecycle and count as active. Marks in an archived,
        // trashed or withdrawn tree are hidden but stay stored, so they show again once an own
        // tree is restored.
        if (!tree || !node || (tree.lifecycle ?? 'active') !== 'active') return [];
        return [{ ...row, treeTitle: tree.title, nodeTitle: node.title }];
      });
    },
    favorites: (userId: string) => favorites.all(userId) as { treeId: string; nodeId: string }[],
    favor: (userId: string, treeId: string, nodeId: string, favorite: boolean) =>
      (favorite ? putFavorite : dropFavorite).run(userId, treeId, nodeId),
  };
}
