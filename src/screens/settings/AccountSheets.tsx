/*
 * Draws the sheets for a new password, for deleting the account and for naming the pet. Their
 * drafts, busy flags and open flags live in `settings`, and its handlers do the sending; the
 * sheets only show that state and write to it. A sheet that cannot go on leads to the one that
 * helps: deletion without a password leads to the password sheet, and that one, without an email
 * address, leads to binding one. In each case the first sheet is closed before the next is opened.
 */
import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { FormSheet, TextField } from '@/components/ui';
import { codeDigits, VerificationCodeField } from '@/components/VerificationCodeField';
import { deletionProofOf } from './deletionActions';
import { PetNameInput } from './PetNameInput';
import { EmailCodeSent, SheetButtons, SheetText } from './SheetParts';
import type { Settings } from './useSettings';

type Props = { settings: Settings };

export function PasswordSheet({ settings }: Props) {
  // passwordNoEmail picks the content inside one and the same sheet, so title and closing are
  // alike for both cases.
  const { passwordNoEmail, closePasswordModal } = settings;
  return (
    <FormSheet visible={settings.passwordOpen} title="修改登录密码" onClose={closePasswordModal}>
      {passwordNoEmail ? <BindEmailFirst settings={settings} /> : <NewPassword settings={settings} />}
    </FormSheet>
  );
}

function BindEmailFirst({ settings }: Props) {
  const { passwordBusy, closePasswordModal, setEmailBindOpen } = settings;
  return (
    <>
      <SheetText text="这个账号还没有邮箱，收不到验证码。先补填一个邮箱并完成验证，就可以在这里改密码了。" />
      <SheetButtons
        busy={passwordBusy}
        cancelLabel="以后再说"
        onCancel={closePasswordModal}
        confirmLabel="去补填邮箱"
        onConfirm={() => {
          // Closing comes first, so the binding sheet takes the place of this one and does not lie
          // over it.
          closePasswordModal();
          setEmailBindOpen(true);
        }}
      />
    </>
  );
}

function NewPassword({ settings }: Props) {
  const { passwordBusy: busy, passwordCodeSentTo: sentTo, submitPasswordChange } = settings;
  // Lets the Next key of the first password field move on to the second. `submitBehavior="submit"`
  // goes with it: the first field reports the key without giving up focus by itself, so focus
  // passes straight over. Done in the second field submits just as the button does.
  const repeated = useRef<TextInput>(null);
  return (
    <>
      <SheetText text="验证码会发到你账号上登记的邮箱。修改后，其它设备上的旧会话会失效；本机将换发新会话并保持登录。" />
      <VerificationCodeField
        placeholder="邮箱验证码"
        entry={{
          code: settings.passwordCode,
          // Cuts to six characters but does not filter: "12a4567" becomes "12a456". The wait below
          // it is shared with the sheets that verify and bind an address, so a code sent from one
          // of them holds back the next one here as well.
          type: (text) => settings.setPasswordCode(text.slice(0, 6)),
          until: settings.emailCodeCooldownUntil,
        }}
        editable={!busy}
        busy={busy}
        idleLabel={sentTo ? '重新发送' : '获取验证码'}
        onSend={settings.sendPasswordChangeCode}
      />
      <EmailCodeSent sentTo={sentTo} />
      <TextField
        accessibilityLabel="新密码"
        placeholder="新密码（至少 8 位）"
        value={settings.newPassword}
        onChangeText={settings.setNewPassword}
        secureTextEntry
        autoComplete="new-password"
        editable={!busy}
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => repeated.current?.focus()}
      />
      <TextField
        ref={repeated}
        accessibilityLabel="再次输入新密码"
        placeholder="再次输入新密码"
        value={settings.confirmPassword}
        onChangeText={settings.setConfirmPassword}
        secureTextEntry
        autoComplete="new-password"
        editable={!busy}
        returnKeyType="done"
        onSubmitEditing={submitPasswordChange}
      />
      <SheetButtons
        busy={busy}
        onCancel={settings.closePasswordModal}
        confirmLabel="确认修改"
        onConfirm={submitPasswordChange}
      />
    </>
  );
}

/**
 * The request for proof is joined on directly, without a space or line break, so this text has to
 * end as a full sentence.
 */
const DELETION =
  '注销后，你的账号与业务数据（搭子、学习记录、错题本、可选资料、生理期关怀、上传文件等）将被永久删除，本机关怀通知也会取消，无法恢复；仅保留隐私政策所述的最小同意凭证。';

export function DeletionSheet({ settings }: Props) {
  const { closeDeleteAccount, deleteBusy: busy } = settings;
  // The way of signing in decides the proof: an SMS code, the password, or none that could be
  // given yet. It is worked out on each render and picks the request, the field and the buttons
  // together, so the three cannot disagree.
  const proof = deletionProofOf(settings.user?.authProvider);
  const asked = {
    sms: '请获取短信验证码确认。',
    password: '请输入登录密码确认。',
    none: '这个账号还没有登录密码：请先用邮箱验证码设置一个，再回到这里确认。',
  }[proof];

  // For an account without a password there is nothing to confirm with, so the delete button is
  // not drawn at all and this takes its place.
  function setPasswordFirst() {
    closeDeleteAccount();
    settings.setPasswordOpen(true);
  }

  return (
    <FormSheet visible={settings.deleteModalOpen} title="注销账号" danger onClose={closeDeleteAccount}>
      <SheetText text={DELETION + asked} />
      {proof === 'sms' ? (
        <VerificationCodeField
          placeholder="6 位验证码"
          entry={{
            code: settings.deleteSmsCode,
            // The SMS code has a waiting time of its own, so it neither holds back mailed codes
            // nor waits for them.
            type: (text) => settings.setDeleteSmsCode(codeDigits(text)),
            until: settings.deleteSmsCooldownUntil,
          }}
          editable={!busy}
          busy={busy}
          idleLabel="获取验证码"
          onSend={settings.sendDeleteSmsCode}
        />
      ) : null}
      {proof === 'password' ? (
        <TextField
          accessibilityLabel="登录密码"
          placeholder="登录密码"
          value={settings.deletePassword}
          onChangeText={settings.setDeletePassword}
          secureTextEntry
          autoComplete="current-password"
          editable={!busy}
        />
      ) : null}
      {proof === 'none' ? (
        <SheetButtons
          busy={false}
          onCancel={closeDeleteAccount}
          confirmLabel="设置登录密码"
          onConfirm={setPasswordFirst}
        />
      ) : (
        <SheetButtons
          danger
          busy={busy}
          busyLabel="注销中…"
          onCancel={closeDeleteAccount}
          confirmLabel="永久注销"
          onConfirm={settings.handleDeleteAccount}
        />
      )}
    </FormSheet>
  );
}

export function PetNameSheet({ settings }: Props) {
  const { renameVal, renameBusy: busy, setRenameOpen, setRenameVal } = settings;
  // Both the cancel button and the sheet's own closing come through here. The draft is dropped, so
  // the next opening does not start with a name that was given up.
  function close() {
    setRenameOpen(false);
    setRenameVal('');
  }
  // The text is spread into code points before it is cut, so an emoji made of two UTF-16 units
  // counts as one and is not split: three characters typed leave the first two. A name of blanks
  // only passes this cut but keeps the confirm button disabled.
  return (
    <FormSheet visible={settings.renameOpen} title="给搭子取个名字" onClose={close}>
      <SheetText text="限 2 个字，默认叫「珀珀」。取好后聊天、首页都会用这个名字叫它～首次取名免费，之后再改会花一点金币哦。" />
      <PetNameInput value={renameVal} onChangeText={(text) => setRenameVal([...text].slice(0, 2).join(''))} />
      <SheetButtons
        busy={busy}
        busyLabel="保存中…"
        disabled={renameVal.trim() === ''}
        onCancel={close}
        confirmLabel="取好了"
        onConfirm={settings.submitRename}
      />
    </FormSheet>
  );
}
