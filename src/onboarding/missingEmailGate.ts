export type MissingEmailGateDecision = {
  blocked: boolean;
  reason: 'verified_phone' | 'verified_email' | 'missing_recovery_contact';
};

/** An account that nobody can reach has no way back after a forgotten password or a new phone. */
export function decideMissingEmailGate({
  emailVerified,
  phoneVerified,
}: {
  emailVerified: boolean;
  phoneVerified: boolean;
}): MissingEmailGateDecision {
  if (phoneVerified) return { blocked: false, reason: 'verified_phone' };
  if (emailVerified) return { blocked: false, reason: 'verified_email' };
  return { blocked: true, reason: 'missing_recovery_contact' };
}

/** Every way out of the gate, from the best to the last resort. */
export const MISSING_EMAIL_GATE_EXITS = ['bind_phone', 'bind_email', 'contact_support', 'logout'] as const;
export type MissingEmailGateExit = (typeof MISSING_EMAIL_GATE_EXITS)[number];

export const missingEmailGateExitTestID = (exit: MissingEmailGateExit) => `missing-email-exit-${exit}`;

export const missingEmailGateCopy = {
  title: '给账号留一条回家的路',
  body: '嗨，我是珀珀。为了避免你以后忘记密码、换了设备，却回不到自己的学习记录里，这次先把账号找回方式补好。\n\n邮箱和手机号选一个顺手的完成验证就可以。验证完成后会直接继续，原来的昵称、学习记录、成就和账本都不会变化 🌱',
  phoneLabel: '验证手机号',
  emailLabel: '验证邮箱',
  supportLabel: '现在收不到？找我们帮忙',
  logoutLabel: '换一个账号登录',
} as const;
