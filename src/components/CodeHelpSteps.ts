export const EMAIL_CODE_HELP_BASE_STEPS = [
  '翻一下邮箱的「垃圾邮件」和「订阅邮件」文件夹，验证码经常被丢在那儿',
  '回头看一眼上面填的邮箱有没有打错，少个字母、多个空格都收不到',
  '等 60 秒冷却走完，再点一次「重新发送」',
] as const;

export const EMAIL_CODE_HELP_CHANGE_ADDRESS_STEP =
  '换一个邮箱试试——有些邮箱（尤其是公司/学校邮箱）会把外部来信直接拦掉，换成常用的 QQ、163 邮箱通常就收到了';

/** What to try when a code does not arrive, the easiest first. */
export function emailCodeHelpSteps({
  canChangeAddress,
  contactEmail,
}: {
  canChangeAddress: boolean;
  contactEmail: string;
}): string[] {
  return [
    ...EMAIL_CODE_HELP_BASE_STEPS,
    ...(canChangeAddress ? [EMAIL_CODE_HELP_CHANGE_ADDRESS_STEP] : []),
    `还是收不到，就发邮件到 ${contactEmail} 找我们，把你填的邮箱写清楚`,
  ];
}
