/*
 * Lets a person edit four learning preferences and store them on the server. What the form shows
 * is layered: initial values at the bottom, then the loaded record, then the fields changed here.
 * Every input reports a partial change to one hook, which holds those changes and sends them
 * merged over the record when save is pressed. If the record has not been loaded by then, it is
 * fetched first, and a failure there stops the save and shows a notice.
 */
import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { api } from '@/api';
import {
  Button,
  Card,
  ChipRow,
  createThemedStyles,
  font,
  PickerModal,
  type PickerOption,
  SelectorRow,
  spacing,
  TextField,
  useAppDialog,
  useAppTheme,
  userFacingErrorMessage,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import {
  type CONTENT_ANGLES,
  type CONTENT_LEVELS,
  INITIAL_PREFERENCES,
  type MedicalLearningPreferences,
} from '@/contracts/medicalPreferences';
import { createKeyedQueue } from '@/core/queue';
import { useAuth } from '@/session/authContext';
import { SettingsPage } from './SettingsPage';

/**
 * Value and label are the same text, so pressing a chip puts the readable name into specialty. The
 * text field below the chips writes the same field, and what is typed there need not equal any of
 * these.
 */
const SPECIALTIES = [
  ...['全科', '内科', '外科', '妇产科', '儿科', '急诊', '中医内科', '中医外科', '中医妇科', '中医儿科', '针灸推拿'],
  ...['中西医结合', '口腔', '影像', '检验', '药学', '护理', '公共卫生'],
].map((name) => ({ value: name, label: name }));

/**
 * The type parameter ties the keys to the contract's lists, so a key that the contract does not
 * know fails to compile. A key that is left out here does not.
 */
type Choices<T extends string> = readonly (PickerOption & { key: T })[];
const ANGLES: Choices<(typeof CONTENT_ANGLES)[number]> = [
  { key: 'mixed', label: '综合' },
  { key: 'clinical', label: '临床思维' },
  { key: 'guideline', label: '指南要点' },
  { key: 'creator', label: '医学科普' },
  { key: 'exam', label: '考试笔记' },
];
const LEVELS: Choices<(typeof CONTENT_LEVELS)[number]> = [
  { key: 'basic', label: '入门' },
  { key: 'professional', label: '专业' },
  { key: 'deep', label: '深入' },
];

/**
 * The keys are field names of the preferences. The form relies on that: the same key finds the
 * title and options here, reads the current value and names the field to change.
 */
const PICKERS = {
  style: { title: '内容角度', options: ANGLES },
  difficulty: { title: '难度', options: LEVELS },
} as const;

/**
 * How long, in milliseconds, the button reads 已保存 after a save.
 */
const SAVED_MS = 1800;

export function PreferencesScreen() {
  // A different key makes React unmount the old form and mount a new one, which drops the held
  // changes, the saved flag and the queue together.
  const { accountId } = useAuth();
  // What was typed belongs to one account.
  return <Preferences key={accountId} />;
}

function Preferences() {
  useAppTheme();
  const { showNotice, dialog } = useAppDialog();
  const { preferences, change, save, saved } = useLearningPreferences((error) =>
    showNotice({
      title: '偏好没有保存',
      tone: 'danger',
      message: userFacingErrorMessage(error, '刚才改的学习偏好还没存上，请检查网络后再试一次～'),
    }),
  );
  // Kept apart from pickerOpen, so the modal has a title and options while it is closed too.
  const [picking, setPicking] = useState<keyof typeof PICKERS>('style');
  const [pickerOpen, setPickerOpen] = useState(false);
  const picker = PICKERS[picking];

  // Builds the row for one picker field. A stored value without a matching option is shown as it
  // is: 'deep' reads 深入, while a key unknown to this list would appear as the raw key.
  const selector = (field: keyof typeof PICKERS, last = false) => {
    const { title, options } = PICKERS[field];
    const value = preferences[field];
    return (
      <SelectorRow
        last={last}
        label={title}
        value={options.find(({ key }) => key === value)?.label ?? value}
        onPress={() => {
          // Both updates are batched into one render, so the modal opens with the list of the
          // field just pressed.
          setPicking(field);
          setPickerOpen(true);
        }}
      />
    );
  };

  return (
    <SettingsPage
      eyebrow="学习设置"
      title="学习偏好"
      layers={
        <>
          <PickerModal
            visible={pickerOpen}
            title={picker.title}
            options={picker.options}
            selected={preferences[picking]}
            onSelect={(value) => change({ [picking]: value })}
            onClose={() => setPickerOpen(false)}
          />
          {dialog}
        </>
      }
    >
      <Card tone="solid" style={styles.card}>
        <Text style={styles.label}>专业方向</Text>
        <ChipRow
          flow
          label="专业方向"
          choices={SPECIALTIES}
          chosen={preferences.specialty}
          onChoose={(specialty) => change({ specialty })}
        />
        {/* One line, shown as two where the example needs them. */}
        <TextField
          multiline
          submitBehavior="blurAndSubmit"
          inputStyle={styles.specialty}
          accessibilityLabel="专业方向"
          placeholder="点上面快速选，或在此自定义（如：中西医结合肿瘤、医学科普）"
          value={preferences.specialty}
          onChangeText={(specialty) => change({ specialty })}
        />
        <TextField
          multiline
          label="关注主题"
          style={styles.apart}
          placeholder="例如：高血压指南、糖尿病管理、急诊思维"
          value={preferences.topics}
          onChangeText={(topics) => change({ topics })}
        />
        <View>
          {selector('style')}
          {selector('difficulty', true)}
        </View>
        <Button full size="lg" label={saved ? '已保存' : '保存偏好'} onPress={save} />
      </Card>
    </SettingsPage>
  );
}

/**
 * Logs and throws again, so the next handler in the chain still sees the failure. Swallowing it
 * here would make a failed load look like a record that came back undefined.
 */
const logged = (what: string) => (error: unknown) => {
  console.error(what, error);
  throw error;
};

/** What was changed here stands above what the server says, also when that comes late or not at all. */
function useLearningPreferences(failed: (error: unknown) => void) {
  const { token } = useAuth();
  const { data } = useServerData({
    ask: (asker) => api.getPreferences(asker).catch(logged('load preferences failed')),
    failed: '学习偏好没有加载出来。',
  });
  // Holds just the touched fields, so a record that arrives late still fills the others. If topics
  // was typed before the load ended and the record says 儿科 for specialty, the form shows 儿科 beside
  // the typed topics.
  const [changes, setChanges] = useState<Partial<MedicalLearningPreferences>>({});
  const [saved, setSaved] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Without this the timer could still fire after the form has gone.
  useEffect(() => () => clearTimeout(timer.current), []);
  // Two presses are sent in their order, or the first could arrive last and stay.
  const [inOrder] = useState(createKeyedQueue);

  // Works with the data and changes of the render in which save was pressed. What is typed while
  // the request runs is not part of it, but stays in changes for the next save.
  async function send(asker: string) {
    // Without having seen the record, saving would put the initial values over what is kept there.
    const known = data ?? (await api.getPreferences(asker));
    await api.savePreferences(asker, { ...known, ...changes });
    // Drops the timer of an earlier save, so the label stays its full time. With saves finishing
    // at 0 and 1000 ms, it lasts until 2800 ms instead of going out at 1800.
    clearTimeout(timer.current);
    setSaved(true);
    timer.current = setTimeout(() => setSaved(false), SAVED_MS);
  }

  return {
    preferences: { ...INITIAL_PREFERENCES, ...data, ...changes },
    // Merges into the state that is current when the update runs, so two changes made before a
    // render both survive.
    change: (change: Partial<MedicalLearningPreferences>) => setChanges((held) => ({ ...held, ...change })),
    saved,
    // Does nothing without a token. Otherwise the first catch logs and rethrows, and the second
    // hands the same error to the caller's notice; in the other order the log would be skipped.
    save() {
      if (token)
        inOrder('save', () => send(token))
          .catch(logged('save preferences failed'))
          .catch(failed);
    },
  };
}

const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  specialty: { minHeight: 48 },
  apart: { marginTop: spacing.sm },
  label: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_medium, color: colors.inkSoft },
}));
