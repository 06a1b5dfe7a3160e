import type { Fields } from '@/core/react';
import type { EmailStage } from '@/utils/emailAdvice';

type PhoneStep = 'bind' | 'current' | 'new_phone' | 'new_code';
type EmailStep = 'current' | 'new_email' | 'new_code';

/**
 * What the settings page holds for its rows and sheets. Deadlines say when the next code may be sent, in epoch
 * milliseconds; 0 is now.
 */
export const SETTINGS_FIELDS = {
  avatarBusy: false,
  exportBusy: false,
  mipoBusy: false,
  logoutBusy: false,
  aiBusy: false,
  contributionBusy: false,
  launcherFollowOutfit: true,

  phoneBindOpen: false,
  phoneBindFlowStep: 'bind' as PhoneStep,
  phoneBindValue: '',
  phoneBindCode: '',
  phoneBindMasked: '',
  phoneCodeCooldownUntil: 0,
  phoneBindBusy: false,
  /** Proves that the current number was just verified. */
  phoneRebindProof: '',
  phoneRebindManualOpen: false,
  phoneRebindManualReason: '',
  phoneRebindManualBusy: false,

  /** Shared by all sheets that send a code to the account's own address. */
  emailCodeCooldownUntil: 0,
  emailVerifyOpen: false,
  emailVerifyCode: '',
  emailVerifySentTo: '',
  emailVerifyBusy: false,

  emailBindOpen: false,
  emailBindValue: '',
  emailBindStage: 'typing' as EmailStage,
  emailBindSuggestion: null as string | null,
  emailBindCode: '',
  emailBindSentTo: '',
  emailBindBusy: false,

  emailChangeOpen: false,
  emailChangeFlowStep: 'current' as EmailStep,
  emailChangeCurrentCode: '',
  emailChangeCurrentProof: '',
  emailChangeValue: '',
  emailChangeStage: 'typing' as EmailStage,
  emailChangeNewCode: '',
  emailChangeSentTo: null as { current?: string; next?: string } | null,
  emailChangeCooldownUntil: 0,
  emailChangeBusy: false,
  emailChangeManualOpen: false,
  emailChangeManualReason: '',
  emailChangeManualBusy: false,

  passwordOpen: false,
  passwordNoEmail: false,
  passwordCode: '',
  passwordCodeSentTo: '',
  newPassword: '',
  confirmPassword: '',
  passwordBusy: false,

  deleteModalOpen: false,
  deletePassword: '',
  deleteSmsCode: '',
  deleteSmsCooldownUntil: 0,
  deleteBusy: false,

  renameOpen: false,
  renameVal: '',
  renameBusy: false,
};

export type SettingsFields = Fields<typeof SETTINGS_FIELDS>;
