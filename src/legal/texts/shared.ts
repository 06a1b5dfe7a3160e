/*
 * Assembles two lines of Chinese text, on contacts and on the outside model service, from the
 * public settings at module load.
 */
import { AI_PROVIDER, PUBLIC_LINKS, PUBLIC_SOCIAL_LINKS } from '../publicLinks';

const profiles = PUBLIC_SOCIAL_LINKS.map(({ platform, name }) => `${platform} · ${name}`).join('、');

export const CONTACT_LINE = `联系邮箱：${PUBLIC_LINKS.contactEmail}。社交账号：${profiles}，用于日常分享、粉丝答疑与功能反馈。`;

export const AI_DISCLOSURE = `外部模型服务：${AI_PROVIDER.name}（${AI_PROVIDER.modelFiling}）；${AI_PROVIDER.algorithm}（${AI_PROVIDER.algorithmFiling}）。`;
