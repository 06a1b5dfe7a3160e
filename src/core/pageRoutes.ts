/** Which pages share one frame. The root draws by these lists, and diagnostics know a page by them. */
export const PHASE_ONE_STANDARD_PAGE_ROUTES: readonly string[] = [
  '设置',
  '提醒设置',
  '文档工坊',
  '图示查看',
  '笔记',
  '珀珀书页',
  '澄屿笔记编辑',
  '错题记忆复习',
  '记忆卡',
  '个人学习内容',
  '刷卡学习',
  '遗忘曲线',
  '模拟考场',
  '考点背诵',
  '人格探索',
  '图示工坊',
  '疾病思维导图',
  '我的图示',
];
export const PHASE_ONE_ATMOSPHERIC_DOCK_ROUTES: readonly string[] = ['宠物', '聊天', '任务', '学习'];
export const PHASE_ONE_IMMERSIVE_PAGE_ROUTES: readonly string[] = ['足迹', '小伙伴主页'];
export const PHASE_ONE_PAGE_OWNED_STANDARD_ROUTES: readonly string[] = [
  '澜汐信箱',
  '珀珀彩蛋册',
  '足迹时光回看',
  '专注陪学',
  '记账',
  '记账首页',
  '中医运气学习盘',
  '学习目标',
];
export const PHASE_ONE_FULLSCREEN_TOOL_ROUTES: readonly string[] = ['沟通大字板', '资料学习包'];
