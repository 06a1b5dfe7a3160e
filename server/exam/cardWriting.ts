/*
 * Holds both ends of two exchanges with a model: the messages that ask for a card's new sections
 * or for questions on it, and the readers that check what came back. The messages show the model a
 * sample of the JSON it should write, and the readers look for the same keys, so the two must
 * change together. Nothing is sent from here.
 */
import type { ByokMessage } from '@/contracts/byokExecution';
import type { KnowledgeCard, KnowledgeCardQuestion } from '@/contracts/knowledgeCard';
import type { JsonRecord } from '@/core/text';
import { badRequest } from '../errors';
import { integer, record, text } from '../input';

type Sections = NonNullable<KnowledgeCard['contentSections']>;

type Lesson = Pick<KnowledgeCard, 'title' | 'content'>;

/**
 * The instructions and the sample go into the system message, the card's own text into the user
 * message alone.
 */
const asked = (instructions: string[], example: object, { title, content }: Lesson): ByokMessage[] => [
  {
    role: 'system',
    content: [...instructions, `只输出一个 JSON 对象，格式如下：${JSON.stringify(example)}`].join('\n'),
  },
  { role: 'user', content: `知识卡「${title}」\n${content}` },
];

/**
 * Both bounds are inclusive, and a count outside them refuses the whole answer: 13 sections fail
 * instead of being cut to 12.
 */
function list(answer: unknown, key: string, least: number, most: number): JsonRecord[] {
  const items = record(answer)[key];
  if (!Array.isArray(items) || items.length < least || items.length > most) throw badRequest();
  return items.map(record);
}

export const rewriteMessages = (card: KnowledgeCard) =>
  asked(
    [
      '你是医学教材编辑。把这张知识卡按小标题重新整理得更清楚、更好记，每节一两句话。',
      '只用卡里已有的事实，不加剂量，不加新结论。适合遮住来回忆的关键词放进「」。',
    ],
    { sections: [{ heading: '定义', body: '一两句话，关键词放进「直角引号」。' }] },
    card,
  );

/** Readers of what a model wrote fail like those of a request. */
export const readSections = (answer: unknown): Sections =>
  list(answer, 'sections', 1, 12).map((section) => ({
    heading: text(section, 'heading', { max: 30 }),
    body: text(section, 'body', { max: 800 }),
  }));

/**
 * One line for each section, such as 【定义】 followed by its body.
 */
export const plainText = (sections: Sections) =>
  sections.map(({ heading, body }) => `【${heading}】${body}`).join('\n');

/** For a card, or anything else that has a title and says something. */
export const questionMessages = (card: Lesson) =>
  asked(
    [
      '你是医学考试的命题老师。只根据这张知识卡出 3 道单项选择题，每题 4 个选项、1 个正确答案。',
      'answer 是正确选项的位置，从 0 数。解析说明为什么对，也说明最像的错误选项错在哪里，不提选项字母。',
    ],
    {
      questions: [
        { question: '题干', options: ['选项一', '选项二', '选项三', '选项四'], answer: 0, explanation: '解析' },
      ],
    },
    card,
  );

export const readQuestions = (answer: unknown): KnowledgeCardQuestion[] =>
  list(answer, 'questions', 1, 10).map((item) => {
    const { options } = item;
    // Looser than the prompt, which asks for four options: two to five pass.
    if (!Array.isArray(options) || options.length < 2 || options.length > 5) throw badRequest();
    // The highest `answer` follows from the options of the same question, so two options allow 0
    // and 1. Each option is wrapped in an object because `text` reads a field by its key.
    return {
      question: text(item, 'question', { max: 600 }),
      options: options.map((option) => text({ option }, 'option', { max: 200 })),
      answer: integer(item, 'answer', 0, options.length - 1),
      explanation: text(item, 'explanation', { max: 1_000 }),
    };
  });
