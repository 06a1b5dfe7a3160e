/*
 * Lists, opens, files away and deletes knowledge trees, has the model grow new ones, and handles
 * practice, favorites and reviews of single nodes. Changing a whole tree requires owning it, while
 * node routes also work on public trees. Growing runs as a job that the request waits for only so
 * long; after that the outcome is told through a task in the plans. Tasks point at trees and nodes
 * by target, so archiving or deleting a tree also forgets the tasks aimed at it.
 */
import type { KnowledgeTree, KnowledgeTreeGenerated, KnowledgeTreePracticeQuestion } from '@/contracts/knowledgeTrees';
import { pause, systemClock } from '@/core/clock';
import { createAi, jsonIn, noLiveAi } from '../ai';
import { createAuth } from '../auth';
import { notDeletedYet, notFound } from '../errors';
import { questionMessages, readQuestions } from '../exam/cardWriting';
import type { Call, Family } from '../family';
import { choice, flag, integer, text } from '../input';
import { createEvidence } from '../learning/evidence';
import { createJobs } from '../learning/jobs';
import { createTrees, pathTo, readyPractice, treeTables } from '../learning/trees';
import { readTree, treeMessages } from '../learning/treeWriting';
import { createTasks, type NewTask } from '../tasks';

/** Longer than that nobody looks at a spinner: the tree grows on in the background. */
const PATIENCE_MS = 40_000;
const DAY = 24 * 60 * 60_000;
const STATES = ['active', 'archived', 'recently_deleted'] as const;

/** Outlines of a topic: ready ones for everybody, and those that a model grows from what a learner writes. */
export default {
  name: 'knowledge trees',
  migrations: [treeTables],
  routes(route, services) {
    const { db, now } = services;
    const ai = createAi(services);
    const { accounts } = createAuth(services);
    const trees = createTrees(db, now);
    const tasks = createTasks(db, now);
    const evidence = createEvidence(db, now);
    const jobs = createJobs<KnowledgeTreeGenerated & { id: string }>();

    // Takes off id, subject and lifecycle, which the answer does not carry, and turns a missing
    // tree into a 404 for public and personal trees alike.
    const shown = (tree: ReturnType<typeof trees.find>): { tree: KnowledgeTree } => {
      if (!tree) throw notFound('这棵知识树');
      const { id: _, subject: __, lifecycle: ___, ...rest } = tree;
      return { tree: rest };
    };

    route('GET', '/knowledge-tree/list', ({ userId, query }) => {
      // The default stands before the query, so a state in the address wins and a missing one
      // means active.
      return { trees: trees.list(userId, choice({ state: 'active', ...query }, 'state', STATES)) };
    });
    route('GET', '/knowledge-tree/public/list', () => ({ trees: trees.listPublic() }));
    route('GET', '/knowledge-tree/public/:id', ({ params }) => shown(trees.findPublic(params.id)));
    route('GET', '/knowledge-tree/weak-nodes', ({ userId }) => ({ nodes: trees.weakNodes(userId) }));
    route('GET', '/knowledge-tree/favorites', ({ userId }) => ({ favorites: trees.favorites(userId) }));
    // Public ones too: a weak node is opened here, wherever its tree comes from.
    route('GET', '/knowledge-tree/:id', ({ userId, params }) => shown(trees.find(userId, params.id)));

    // Guards the routes that change a whole tree. trees.find would not do, as it finds public ones
    // too. It hands the id back so that it can be used in place.
    function own(userId: string, id: string) {
      if (!trees.isOwn(userId, id)) throw notFound('这棵知识树');
      return id;
    }
    route('POST', '/knowledge-tree/:id/archive', ({ userId, params }) => {
      trees.act(userId, own(userId, params.id), 'archive');
      tasks.forgetTarget(userId, params.id);
    });
    // The tasks forgotten when the tree was archived or deleted do not come back.
    route('POST', '/knowledge-tree/:id/restore', ({ userId, params }) => {
      trees.act(userId, own(userId, params.id), 'restore');
    });
    route('DELETE', '/knowledge-tree/:id', ({ userId, params, query }) => {
      const id = own(userId, params.id);
      // Only the exact text "true" purges; anything else moves the tree to the bin. When act
      // refuses, the throw leaves the tasks alone.
      if (!trees.act(userId, id, query.permanent === 'true' ? 'purge' : 'trash')) throw notDeletedYet();
      tasks.forgetTarget(userId, id);
    });

    // ── Growing one ──────────────────────────────────────────────────────────────────────────────────────────────────

    async function grow(userId: string, source: string, input: string) {
      const request = { messages: treeMessages(source, input), jsonMode: true, maxOutputTokens: 8_000 };
      const tree = readTree((await ai.ask(userId, request)).text);
      // Asked after the model has answered, so it is the consent at the time of saving that
      // counts.
      const agreed = accounts.hasConsent(userId, 'publicContent');
      // The write lock is taken at the start of the transaction. The model call stays outside, so
      // nobody waits for the lock while a tree is being written.
      const { id, publication } = db.transaction(() => trees.add(userId, tree, agreed)).immediate();
      return { id, tree, publication: { status: publication } };
    }

    /** Nobody waits at the page any more, so the plans tell. */
    function tellLater(userId: string, { id, done }: ReturnType<typeof jobs.start>) {
      // The job can outlive the server's database; once that is closed there is nothing left to
      // write to.
      const tell = (task: NewTask) => db.open && tasks.offerOnce(userId, id, task);
      // The second handler takes a failed job. Without it the promise made here would reject with
      // nobody listening. Its task has no target, as there is no tree to open.
      done.then(
        ({ id: treeId, tree }) =>
          tell({
            description: `知识树「${tree?.title}」长好了`,
            category: 'knowledge_tree_ready',
            target: { kind: 'knowledge_tree', treeId },
          }),
        () => tell({ description: '知识树这次没有整理成功，可以再试一次', category: 'study_review' }),
      );
    }

    route(
      'POST',
      '/knowledge-tree/generate',
      async ({ userId, body }): Promise<KnowledgeTreeGenerated> => {
        const source = text(body, 'sourceType', { max: 64 });
        const input = text(body, 'input', { max: 50_000, name: '内容' });
        ai.admit(userId, input);
        if (!ai.isLive) throw noLiveAi();
        // The key is a JSON list, which keeps its parts apart: "ab" with "c" and "a" with "bc"
        // would look the same if simply joined.
        const job = jobs.start(JSON.stringify([userId, source, input]), () => grow(userId, source, input));
        // Whichever comes first, job or pause, decides the answer; the abort then ends the pause,
        // so no timer is left behind. A job that fails in time rejects the race, and the error
        // reaches the waiting learner.
        const waiting = new AbortController();
        const tree = await Promise.race([job.done, pause(PATIENCE_MS, systemClock, waiting.signal)]).finally(() =>
          waiting.abort(),
        );
        if (tree) return tree;
        // The job is not stopped, only no longer waited for.
        tellLater(userId, job);
        return { pending: true, message: '这个主题要整理得久一点。长好后会在「计划」里提醒你，点开就是这棵树。' };
      },
      { waits: true },
    );

    // ── Nodes ────────────────────────────────────────────────────────────────────────────────────────────────────────

    function asked({ userId, body }: Call) {
      const tree = trees.find(userId, text(body, 'treeId', { max: 160 }));
      // The path runs down to the wanted node, which is its last entry. A missing tree gives an
      // empty path, so an unknown tree and an unknown node end in the same 404.
      const path = pathTo(tree?.nodes ?? [], text(body, 'nodeId', { max: 160 }));
      const node = path.at(-1);
      if (!tree || !node) throw notFound('这个知识点');
      return { tree, path, node };
    }

    const practice = ai.feature(route, {
      path: '/knowledge-tree/node/practice',
      forEverybody: true,
      request: asked,
      // Ready questions for this path, or undefined when there are none.
      known: ({ path }): { questions: KnowledgeTreePracticeQuestion[] } | undefined => {
        const questions = readyPractice(path);
        return questions && { questions };
      },
      // The title is the whole trail, such as "Tree · Chapter · Node", so that the model knows the
      // setting. The content has one line for the node and one for each direct child; deeper
      // levels are left out.
      messages: ({ tree, path, node }) =>
        questionMessages({
          title: [tree.title, ...path.map(({ title }) => title)].join(' · '),
          content: [node, ...(node.children ?? [])].map(({ title, summary = '' }) => `${title}：${summary}`).join('\n'),
        }),
      json: true,
      maxOutputTokens: 2_000,
      result: (output) => ({ questions: readQuestions(jsonIn(output)) }),
    });
    route('POST', '/knowledge-tree/node/practice', practice, { waits: true });

    route('POST', '/knowledge-tree/node/practice-result', (call) => {
      const { tree, node } = asked(call);
      const wrongCount = integer(call.body, 'wrongCount', 0, 100);
      trees.practised(call.userId, tree.id, node.id, wrongCount);
      // One wrong answer is enough for needs_review. The item id joins tree and node, so the
      // evidence tells in which tree the node was practised.
      evidence.add(call.userId, {
        type: 'knowledge_node_practiced',
        sourceKind: 'knowledge_tree_practice',
        outcome: wrongCount === 0 ? 'consolidated' : 'needs_review',
        itemId: `${tree.id}:${node.id}`,
        subject: tree.subject,
      });
    });

    route('POST', '/knowledge-tree/node/favorite', (call) => {
      const { tree, node } = asked(call);
      // The app sends the state it wants, not a switch, so a repeated request asks for the same
      // thing.
      trees.favor(call.userId, tree.id, node.id, flag(call.body, 'favorite'));
    });

    route('POST', '/knowledge-tree/node/review', (call) => {
      const { tree, node } = asked(call);
      const target = { kind: 'knowledge_node', treeId: tree.id, nodeId: node.id } as const;
      // An open task for this very node is enough; asking again adds no second one.
      if (tasks.isOpen(call.userId, target)) return { already: true };
      // Due 24 hours after asking, not at the start of the next day: asked at 15:00, it is due at
      // 15:00 tomorrow.
      tasks.add(call.userId, {
        description: `回顾知识点：${tree.title} · ${node.title}`,
        dueAt: now() + DAY,
        category: 'study_review',
        target,
      });
      return { already: false };
    });
  },
} satisfies Family;
