/*
 * Lists the study tools in two groups, for revising and for understanding, and drops those whose
 * page can't be opened yet. Entries are written out for pages of the tab itself, made by `page`
 * for other routes, or taken from the feature registry. A tool's `to` is accordingly a plain
 * string or a route with params, and the final filter relies on that difference. The order in the
 * arrays is kept.
 */
import type { IconName } from '@/components/ui';
import { FEATURE_BY_ID } from '@/features/registry';
import { isBuilt } from '@/navigation/notHereYet';
import type { Destination } from '@/navigation/quickLinks';

/** Pages of the learning tab itself. */
type OwnPage = 'wrong-book' | 'knowledge-cards';
export type StudyTool = { key: string; icon: IconName; label: string; text: string; to: Destination | OwnPage };
export type StudyToolGroup = { title: string; subtitle: string; icon: IconName; tools: StudyTool[] };

type Route = Extract<Destination, { route: string }>['route'];

/**
 * The label doubles as the key, so labels have to stay distinct within a group. Because of the
 * cast the compiler doesn't check that `params` suits `route`.
 */
const page = (icon: IconName, label: string, text: string, route: Route, params?: object): StudyTool => ({
  key: label,
  icon,
  label,
  text,
  to: { route, params } as Destination,
});

/** A feature that the home page shows as well, in its words. */
function fromRegistry(id: string): StudyTool[] {
  // An array is returned so that the caller can spread it: an unknown id, or a feature whose
  // destination isn't a screen, simply adds nothing to the group.
  const feature = FEATURE_BY_ID.get(id);
  if (feature?.destination.kind !== 'screen') return [];
  const { route, params } = feature.destination;
  const { icon, name, description } = feature;
  return [{ key: id, icon: icon as IconName, label: name, text: description, to: { route, params } as Destination }];
}

/** The ways to everything that needs no scope, by purpose. Those whose page isn't there yet are left out. */
export function studyToolGroups(liveAiDisabled: boolean): StudyToolGroup[] {
  // `liveAiDisabled` changes only the wording of the knowledge tree; the tool itself stays in the
  // list with the same route.
  const groups: StudyToolGroup[] = [
    {
      title: '复习巩固',
      subtitle: '先处理做错和即将遗忘的内容',
      icon: 'refresh-circle-outline',
      tools: [
        page('journal-outline', '珀珀笔记', '打开就能写；别处存进来的内容也在这', '珀珀书页'),
        page('bookmarks-outline', '收藏夹', '统一回看收藏的聊天、题目和知识点', '收藏夹'),
        { key: 'wrong', icon: 'reader-outline', label: '错题本', text: '按科目查看并重做错题', to: 'wrong-book' },
        page('analytics-outline', '遗忘曲线', '错题和记忆卡的到期复习都在这', '遗忘曲线'),
        page('layers-outline', '记忆卡', '把想背的内容变成卡片，按遗忘曲线复习', '记忆卡'),
        page('copy-outline', '单词学习', '四级、六级、考研、医学英语与医学知识卡', '刷卡学习'),
        ...fromRegistry('personal-study-pack'),
        ...fromRegistry('personal-learning-content'),
        page('game-controller-outline', '趣味学习', '用轻量小游戏换一种方式复习', '小游戏中心'),
      ],
    },
    {
      title: '理解与专注',
      subtitle: '把知识串起来，或安静学一段时间',
      icon: 'bulb-outline',
      tools: [
        page('hourglass-outline', '专注陪学', '设定时长，珀珀陪你计时', '专注陪学'),
        ...fromRegistry('mipo-garden'),
        { key: 'cards', icon: 'albums-outline', label: '知识卡片', text: '用卡片快速回顾重点', to: 'knowledge-cards' },
        page(
          'git-network-outline',
          liveAiDisabled ? '精选知识树' : '知识树',
          liveAiDisabled ? '按层级浏览精选考点' : '把主题拆成层级知识框架',
          '知识树',
        ),
        page('git-branch-outline', '图示生成', '思维导图 / 流程图，从模板起步', '图示工坊', {}),
        page('medkit-outline', '临床工具', '医学计算、评分与风险分层', '临床工具'),
        ...fromRegistry('five-movements-six-qi'),
        page('flask-outline', '用药学习卡', '查一个药，机制到考点一卡看全', '用药学习卡'),
        page('document-text-outline', '临床案例工作台', '模拟案例资料梳理与 22 种文书训练', '病历模拟'),
        page('checkmark-done-outline', '病历校对', '导入病历，逐条查错别字、单位、逻辑与常识', '病历校对'),
        page('documents-outline', '文档工坊', 'AI 起稿、自己编辑，导出 Word / PPT / PDF / 长图', '文档工坊'),
        page('git-network-outline', '疾病思维导图', '输入疾病名称，把病因到随访串成图', '疾病思维导图', {
          experience: 'disease',
        }),
      ],
    },
  ];
  // String targets pass untested, while routes must be built. A group that loses all its tools is
  // still returned, with an empty list.
  return groups.map((group) => ({
    ...group,
    tools: group.tools.filter(({ to }) => typeof to === 'string' || ('route' in to && isBuilt(to.route))),
  }));
}
