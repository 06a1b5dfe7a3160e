/*
 * Shows the saved gender and birthday as a summary row and edits them in a bottom sheet. The card
 * keeps the saved profile and a separate draft, and the sheet shows the saved one until the first
 * edit. Field changes travel up as partial updates and are merged into a new draft. Saving checks
 * the draft, sends it and adopts the server's answer; closing with unsaved changes asks first, and
 * opening again starts from what is saved.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { api } from '@/api';
import {
  AppBottomSheet,
  Button,
  ChipRow,
  createThemedStyles,
  DataState,
  DisclosureNote,
  font,
  NavRow,
  type PageData,
  RowGroup,
  spacing,
  TextField,
  useAppDialog,
  useAppTheme,
  userFacingErrorNotice,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import {
  type BirthdayPrecision,
  compactProfile,
  EMPTY_PROFILE,
  MAX_SELF_DESCRIPTION,
  type OptionalProfile,
  sameProfile,
  validBirthday,
} from '@/contracts/optionalProfile';
import { useBusyAction, useRouteRequest } from '@/core/react';
import { useAuth } from '@/session/authContext';

/**
 * Null is a selectable choice of its own and differs from 'prefer_not_to_say', which is stored as
 * an answer.
 */
const GENDER_CHOICES: readonly { value: OptionalProfile['gender']; label: string }[] = [
  { value: null, label: '不填写' },
  { value: 'woman', label: '女性' },
  { value: 'man', label: '男性' },
  { value: 'nonbinary', label: '非二元' },
  { value: 'self_described', label: '自我描述' },
  { value: 'prefer_not_to_say', label: '不愿透露' },
];
const PRECISION_CHOICES: readonly { value: BirthdayPrecision | null; label: string }[] = [
  { value: null, label: '不填写' },
  { value: 'year', label: '仅年份' },
  { value: 'month', label: '年月' },
  { value: 'day', label: '完整日期' },
];

/** The parts of a birthday, and with which precisions they are given. */
const PARTS = [
  { field: 'birthdayYear', label: '年份', digits: 4, with: ['year', 'month', 'day'] },
  { field: 'birthdayMonth', label: '月份', digits: 2, with: ['month', 'day'] },
  { field: 'birthdayDay', label: '日期', digits: 2, with: ['day'] },
] as const;
/**
 * Spread first when the precision changes, so that parts the new precision does not use end up
 * null.
 */
const NO_BIRTHDAY = { birthdayYear: null, birthdayMonth: null, birthdayDay: null };
/**
 * The 'month' precision yields year and month; null matches no part and yields an empty list, so
 * no birthday field is drawn. The cast widens the literal tuples, whose includes would otherwise
 * reject some precisions and null.
 */
const partsOf = (precision: BirthdayPrecision | null) =>
  PARTS.filter((part) => (part.with as readonly (BirthdayPrecision | null)[]).includes(precision));

/**
 * A null gender finds the first choice and reads '不填写'; the fallback serves only values that are
 * not in the list.
 */
const genderLabel = ({ gender }: OptionalProfile) =>
  GENDER_CHOICES.find(({ value }) => value === gender)?.label ?? '未填写';

/**
 * With precision 'month', year 1998 and month 5 this gives "1998 年 5 月". Only the precision and
 * the year are tested, so the profile is expected to hold every part that its precision calls for.
 */
export function birthdayLabel(profile: OptionalProfile): string {
  const { birthdayPrecision: precision, birthdayYear: year } = profile;
  if (!precision || !year) return '生日未填写';
  const units = { birthdayYear: '年', birthdayMonth: '月', birthdayDay: '日' };
  return partsOf(precision)
    .map(({ field }) => `${profile[field]} ${units[field]}`)
    .join(' ');
}

/**
 * Number turns blank text into 0, hence the separate trim test. '07' gives 7, while blank text,
 * '1.5' and letters give null. Ranges are not checked here but in problemOf, when saving.
 */
function toNullableInteger(text: string): number | null {
  const value = Number(text);
  return text.trim() && Number.isSafeInteger(value) ? value : null;
}

type OptionalProfileCardProps = {
  /** Leaves out the card's own row, where the page has one. */
  hideTrigger?: boolean;
  /** Opens the editor each time it takes a new value other than 0. */
  openRequest?: number;
};

/** Gender and birthday, each as far as the user wants to tell. */
export function OptionalProfileCard(props: OptionalProfileCardProps) {
  // Used as the key, so a change of account makes React mount a new ProfileCard and drop the draft
  // and the open state.
  const { accountId } = useAuth();
  // What was typed belongs to one account.
  return <ProfileCard key={accountId} {...props} />;
}

function ProfileCard({ hideTrigger = false, openRequest = 0 }: OptionalProfileCardProps) {
  // Loaded and saved profiles both pass through compactProfile, so the draft is compared with the
  // same form whichever way the saved one arrived.
  const page = useServerData({
    ask: async (token) => compactProfile(await api.getOptionalProfile(token)),
    failed: '请检查网络后重试。',
  });
  const { data: saved, error, reload, adopt } = page;
  const [open, setOpen] = useState(false);
  // Null means nothing was edited since the sheet was opened. The draft then falls back to the
  // saved profile, so one that arrives while the sheet is open appears in it.
  const [edited, setEdited] = useState<OptionalProfile | null>(null);

  function showEditor() {
    // Retries only when loading failed and there is nothing to show; an error beside an existing
    // profile does not start a reload.
    if (error && !saved) void reload();
    // Edits given up earlier are dropped here, on opening, because closing the sheet leaves them
    // in the state.
    setEdited(null);
    setOpen(true);
  }
  useRouteRequest(openRequest || null, showEditor);

  const summary = saved
    ? `性别：${genderLabel(saved)} · ${birthdayLabel(saved)}`
    : error
      ? '没有读取到，点开可以重试'
      : '正在读取…';
  return (
    <>
      {hideTrigger ? null : (
        <RowGroup>
          <NavRow
            last
            loading={!saved && !error}
            icon="person-circle-outline"
            title="可选个人资料"
            subtitle={`${summary}\n可全部跳过或随时清除；与注册时的成年校验分开。`}
            onPress={showEditor}
          />
        </RowGroup>
      )}
      <ProfileEditor
        visible={open}
        page={page}
        saved={saved}
        draft={edited ?? saved}
        onEdit={setEdited}
        onSaved={(profile) => {
          // The profile returned by the save takes the place of the saved one, which the summary
          // row is built from.
          adopt(() => profile);
          setOpen(false);
        }}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

type ProfileEditorProps = {
  visible: boolean;
  page: PageData;
  saved: OptionalProfile | null;
  /** Null until the saved profile is known: what was never shown cannot be replaced. */
  draft: OptionalProfile | null;
  /**
   * Takes a whole draft; the partial changes from ProfileFields are merged before it is called.
   */
  onEdit(draft: OptionalProfile): void;
  onSaved(profile: OptionalProfile): void;
  onClose(): void;
};

function ProfileEditor({ visible, page, saved, draft, onEdit, onSaved, onClose }: ProfileEditorProps) {
  useAppTheme();
  const { token } = useAuth();
  const { showNotice, confirmDialog, dialog } = useAppDialog();
  const { busy: saving, run } = useBusyAction();

  async function close() {
    // The sheet stays open until a running save has ended, so its result is not lost behind a
    // closed editor.
    if (saving) return;
    // Without edits the draft is the saved object itself, and before loading both are null; either
    // way the sheet closes without a question.
    const changed = saved && draft && !sameProfile(saved, draft);
    const leave =
      !changed ||
      (await confirmDialog({
        title: '放弃这次修改？',
        message: '个人资料还没有保存。',
        cancelLabel: '继续编辑',
        confirmLabel: '放弃修改',
        destructive: true,
      }));
    if (leave) onClose();
  }

  // The only step that sends anything: the clear button merely replaces the draft with
  // EMPTY_PROFILE and still needs a save to take effect.
  async function save() {
    if (!token || !draft) return;
    const problem = problemOf(draft);
    if (problem) {
      showNotice({ ...problem, tone: 'warning' });
      return;
    }
    try {
      // The sheet closes through onSaved only after the server has answered. A failure skips it,
      // so the sheet stays open with the draft intact.
      onSaved(compactProfile(await api.updateOptionalProfile(token, draft)));
    } catch (error) {
      const message = userFacingErrorNotice(error, { impact: '资料没有改动。', fallback: '请检查日期后重试。' });
      showNotice({ title: '保存失败', tone: 'danger', message });
    }
  }

  return (
    <>
      <AppBottomSheet
        visible={visible}
        title="可选个人资料"
        subtitle="不要求只选男女，也不要求填写完整生日。只保存你主动选择的最小精度。"
        spoken={{ close: '关闭' }}
        onClose={() => void close()}
        contentStyle={styles.form}
        footer={
          draft ? (
            <View style={styles.buttons}>
              <Button
                label="全部清除"
                variant="ghost"
                disabled={saving}
                onPress={() => onEdit(EMPTY_PROFILE)}
                style={styles.button}
              />
              <Button
                label={saving ? '保存中…' : '保存选择'}
                disabled={saving}
                onPress={() => void run(save)}
                style={styles.button}
              />
            </View>
          ) : null
        }
      >
        {draft ? (
          <ProfileFields draft={draft} change={(change) => onEdit({ ...draft, ...change })} />
        ) : (
          <DataState page={page} failed="可选资料没有加载出来" />
        )}
      </AppBottomSheet>
      {dialog}
    </>
  );
}

/**
 * Returns the first problem as the title and message of a notice, or null if the draft may be
 * sent. Gender is tested before the birthday, so two mistakes are reported one after the other.
 */
function problemOf(profile: OptionalProfile) {
  if (profile.gender === 'self_described' && !profile.genderSelfDescription?.trim()) {
    return {
      title: '请补充自我描述',
      message: '选择“自我描述”时，请填写不超过 40 个字的称呼；也可以改选“不愿透露”。',
    };
  }
  if (!validBirthday(profile, new Date().getFullYear())) {
    return {
      title: '请检查生日',
      message: '年份请填写 1900 年至今年；选择年月或完整日期时，请补齐有效的月份和日期。',
    };
  }
  return null;
}

type ProfileFieldsProps = { draft: OptionalProfile; change(change: Partial<OptionalProfile>): void };

function ProfileFields({ draft, change }: ProfileFieldsProps) {
  useAppTheme();
  const { gender, genderSelfDescription, birthdayPrecision } = draft;

  function chooseGender(next: OptionalProfile['gender']) {
    // Moving to another gender removes the description, so text that is no longer visible is not
    // sent. Coming back to 'self_described' starts with an empty field.
    change({ gender: next, genderSelfDescription: next === 'self_described' ? genderSelfDescription : null });
  }
  function choosePrecision(next: BirthdayPrecision | null) {
    // Keeps only the parts that the new precision uses. Going from 'day' with 1998, 5 and 20 to
    // 'month' keeps 1998 and 5 and sets the day to null; returning to 'day' means typing the day
    // again.
    const used = partsOf(next).map(({ field }) => [field, draft[field]]);
    change({ ...NO_BIRTHDAY, ...Object.fromEntries(used), birthdayPrecision: next });
  }

  return (
    <>
      <Text style={styles.label}>性别（可选）</Text>
      <ChipRow flow label="性别（可选）" choices={GENDER_CHOICES} chosen={gender} onChoose={chooseGender} />
      {gender === 'self_described' ? (
        <TextField
          accessibilityLabel="自我描述"
          placeholder="例如：性别流动（最多 40 字）"
          maxLength={MAX_SELF_DESCRIPTION}
          value={genderSelfDescription ?? ''}
          onChangeText={(text) => change({ genderSelfDescription: text || null })}
        />
      ) : null}
      <Text style={[styles.label, styles.next]}>生日精度（可选）</Text>
      <ChipRow
        flow
        label="生日精度（可选）"
        choices={PRECISION_CHOICES}
        chosen={birthdayPrecision}
        onChoose={choosePrecision}
      />
      <View style={styles.parts}>
        {partsOf(birthdayPrecision).map(({ field, label, digits }) => (
          <TextField
            key={field}
            label={label}
            keyboardType="number-pad"
            maxLength={digits}
            value={draft[field]?.toString() ?? ''}
            onChangeText={(text) => change({ [field]: toNullableInteger(text) })}
            style={styles.part}
          />
        ))}
      </View>
      <DisclosureNote>
        资料只用于你主动选择的个性化体验，不公开展示、不用于推断健康状态。清空全部字段时，服务端会删除这条可选资料。
      </DisclosureNote>
    </>
  );
}

const styles = createThemedStyles((colors) => ({
  form: { gap: spacing.md },
  label: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_semibold, color: colors.inkSoft },
  next: { marginTop: spacing.sm },
  parts: { flexDirection: 'row', gap: spacing.md },
  part: { flex: 1 },
  buttons: { flexDirection: 'row', gap: spacing.md },
  button: { flex: 1 },
}));
