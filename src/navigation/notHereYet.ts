/**
 * The pages that only say that they are not built yet. What would lead there is left out; `tools/notHereYet.test.ts` asks
 * for the line to go as soon as a page stands.
 */
const NOT_HERE_YET: ReadonlySet<string> = new Set([
  '专注陪学',
  '中医运气学习盘',
  '临床工具',
  '临床工具分类',
  '临床工具详情',
  '人格探索',
  '图示工坊',
  '图示查看',
  '天气关怀',
  '天气设置',
  '小伙伴主页',
  '悬浮宠物',
  '悬浮宠物设置',
  '我的图示',
  '文档工坊',
  '桌面小组件',
  '沟通大字板',
  '澜汐信箱',
  '珀珀彩蛋册',
  '珀珀花园',
  '用药学习卡',
  '病历校对',
  '病历模拟',
  '病历模拟已归档',
  '病历模拟文书',
  '病历模拟病例',
  '记账',
  '足迹',
  '足迹时光回看',
  '足迹详情',
]);

/** Routes that show the page of another one. */
const SHARED: Readonly<Record<string, string>> = {
  疾病思维导图: '图示工坊',
  悬浮外观设置: '悬浮宠物设置',
  截图记账设置: '悬浮宠物设置',
  屏幕节律设置: '悬浮宠物设置',
  知识陪伴设置: '悬浮宠物设置',
  记账首页: '记账',
};

/** Whether a tab or a route of the stack has its page. */
export const isBuilt = (page: string) => !NOT_HERE_YET.has(SHARED[page] ?? page);
