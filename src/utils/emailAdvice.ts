import { isRecord, ownEntry } from '@/core/text';

/** From a mistyped mail domain to the right one, as the server sends it. */
export type DomainCorrections = Readonly<Record<string, string>>;

const MAX_LENGTH = 254;

/** Offered as completions, in this order. */
export const EMAIL_DOMAIN_CANDIDATES = [
  'qq.com',
  '163.com',
  '126.com',
  'outlook.com',
  'gmail.com',
  'foxmail.com',
  'hotmail.com',
  'sina.com',
  '139.com',
  'yeah.net',
  'sohu.com',
  '189.cn',
  'live.com',
  'icloud.com',
  'aliyun.com',
] as const;

const [QQ, NETEASE, , , GMAIL] = EMAIL_DOMAIN_CANDIDATES;
const EXAMPLE_NAME = 'xiaoyu';
export const EXAMPLE_ADDRESS = `${EXAMPLE_NAME}@${QQ}`;

type Rule = { problem: string; hits(email: string, domain: string): boolean; message: string };

/** Tried in order; the first one that hits is the one to tell. */
const RULES = [
  { problem: 'empty', hits: (email) => email === '', message: '请先填写邮箱地址' },
  {
    problem: 'has_space',
    hits: (email) => /\s/u.test(email),
    message: '邮箱里不能有空格，请把中间或末尾的空格删掉',
  },
  {
    problem: 'non_ascii',
    hits: (email) => /[^!-~]/u.test(email),
    message: '邮箱里不能有中文或特殊符号，请切到英文输入法重新输入',
  },
  {
    problem: 'missing_at',
    hits: (email) => !email.includes('@'),
    message: `邮箱少了「@」，正确的样子是 名字@邮箱域名，例如 ${EXAMPLE_ADDRESS}`,
  },
  {
    problem: 'multiple_at',
    hits: (email) => email.indexOf('@') !== email.lastIndexOf('@'),
    message: '邮箱里只能有一个「@」，请检查是不是多打了一个',
  },
  {
    problem: 'empty_local',
    hits: (email) => email.startsWith('@'),
    message: `「@」前面还没填名字，例如 ${EXAMPLE_ADDRESS} 里的 ${EXAMPLE_NAME}`,
  },
  {
    problem: 'empty_domain',
    hits: (_, domain) => domain === '',
    message: `「@」后面还没填邮箱域名，例如 ${QQ}、${NETEASE}`,
  },
  {
    problem: 'domain_no_dot',
    hits: (_, domain) => !domain.includes('.'),
    message: `「@」后面的域名少了「.」，常见的是 ${QQ}、${NETEASE}、${GMAIL}`,
  },
  {
    problem: 'domain_dot_edge',
    hits: (_, domain) => domain.startsWith('.') || domain.endsWith('.'),
    message: `域名开头或结尾多了一个「.」，应该是 ${QQ} 这样`,
  },
  {
    problem: 'domain_double_dot',
    hits: (_, domain) => domain.includes('..'),
    message: '域名里有连续两个「.」，请删掉多余的那个',
  },
  {
    problem: 'too_long',
    hits: (email) => email.length > MAX_LENGTH,
    message: '邮箱地址太长了，请检查是不是粘贴多了内容',
  },
] as const satisfies readonly Rule[];

export type EmailProblem = (typeof RULES)[number]['problem'];

export type EmailAdvice = {
  ok: boolean;
  /** The canonical address: what to send, whatever was typed. */
  email: string;
  problem: EmailProblem | null;
  message: string | null;
  /** The address with a known typo of its domain put right; also for addresses that are well formed. */
  suggestion: string | null;
};

const domainOf = (email: string) => email.slice(email.lastIndexOf('@') + 1);

/** Full-width letters and signs, as Chinese input methods type them, become plain ones. */
export function canonicalEmail(value: unknown): string {
  return String(value ?? '')
    .normalize('NFKC')
    .trim()
    .toLowerCase();
}

export function adviseEmail(value: unknown, corrections: DomainCorrections = {}): EmailAdvice {
  const email = canonicalEmail(value);
  const domain = domainOf(email);
  const corrected = email.includes('@') ? ownEntry(corrections, domain) : undefined;
  const suggestion = corrected ? email.slice(0, email.length - domain.length) + corrected : null;
  const rule = RULES.find(({ hits }) => hits(email, domain));
  return { ok: !rule, email, problem: rule?.problem ?? null, message: rule?.message ?? null, suggestion };
}

/** "settled" once the field was left or submitted, or its text was chosen or checked. */
export type EmailStage = 'typing' | 'settled';

/** The advice for a field that is being filled in: what typing on would mend is no problem yet. */
export function liveEmailAdvice(
  value: unknown,
  { stage, corrections }: { stage: EmailStage; corrections?: DomainCorrections },
): EmailAdvice & { showProblem: boolean } {
  const advice = adviseEmail(value, corrections);
  const { email, problem } = advice;
  const showProblem =
    problem !== null && problem !== 'empty' && (stage === 'settled' || isTerminalEmailProblem(email, problem));
  return { ...advice, showProblem };
}

const MENDED_BY_TYPING: readonly EmailProblem[] = ['empty', 'missing_at', 'empty_domain', 'domain_no_dot'];

/** Whether typing on cannot mend it. */
export function isTerminalEmailProblem(email: string, problem: EmailProblem): boolean {
  if (problem !== 'domain_dot_edge') return !MENDED_BY_TYPING.includes(problem);
  const domain = domainOf(email);
  return domain.startsWith('.') || domain.includes('..');
}

export type EmailCompletion = { domain: string; email: string };

/** Whole addresses for a domain that is being typed. */
export function suggestEmailDomains(value: string, limit = 5): EmailCompletion[] {
  const typed = value.normalize('NFKC').trim();
  const [, name, start] = /^([!-?A-~]+)@([!-?A-~]*)$/u.exec(typed) ?? [];
  if (name === undefined || typed.length > MAX_LENGTH) return [];
  const domain = start.toLowerCase();
  if (EMAIL_DOMAIN_CANDIDATES.some((candidate) => candidate === domain)) return [];
  return EMAIL_DOMAIN_CANDIDATES.filter((candidate) => candidate.startsWith(domain))
    .slice(0, Math.max(0, limit))
    .map((candidate) => ({ domain: candidate, email: `${name}@${candidate}` }));
}

/** The address that the server believes was meant, when it refused one. */
export function suggestionFromError(error: unknown): string | null {
  const body = isRecord(error) ? error.rawPayload : null;
  const suggestion = isRecord(body) ? body.suggestion : null;
  return typeof suggestion === 'string' && suggestion.includes('@') ? suggestion : null;
}
