import { WEBSITE_URL } from '@/core/hosts';

/**
 * Who runs 澄屿 and how to reach them. These are settings of the deployment: the values here are provisional and say so,
 * and addresses end in ".example", which never leads to a stranger. Fill them in before anyone else gets the app.
 */
const CONTACT_EMAIL = 'hello@norvane.example';

/** The legal name of the studio that runs the service and answers for the personal information in it. */
export const APP_OPERATOR = '澄屿软件工作室（筹）';

export const PUBLIC_LINKS = {
  website: WEBSITE_URL,
  contactEmail: CONTACT_EMAIL,
  contactEmailUrl: `mailto:${CONTACT_EMAIL}`,
  supportDouyin: 'https://douyin.example/norvane',
  supportDouyinName: '澄屿（待开通）',
  xiaohongshu: 'https://xiaohongshu.example/norvane',
  xiaohongshuName: '澄屿（待开通）',
  filing: {
    websiteIcp: '网站备案号待公布',
    appIcp: 'App 备案号待公布',
    lookup: 'https://beian.miit.gov.cn/',
  },
} as const;

export const PUBLIC_SOCIAL_LINKS = [
  { id: 'douyin', platform: '抖音', name: PUBLIC_LINKS.supportDouyinName, url: PUBLIC_LINKS.supportDouyin },
  { id: 'xiaohongshu', platform: '小红书', name: PUBLIC_LINKS.xiaohongshuName, url: PUBLIC_LINKS.xiaohongshu },
] as const;

export type PublicSocialLink = (typeof PUBLIC_SOCIAL_LINKS)[number];

/** The outside model service, with the numbers under which its model and its algorithm are filed. */
export const AI_PROVIDER = {
  name: 'DeepSeek',
  modelFiling: '模型备案号待公布',
  algorithm: '对话生成算法',
  algorithmFiling: '算法备案号待公布',
} as const;
