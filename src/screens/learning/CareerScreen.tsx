/*
 * Lets the learner pick a profession and a specialty from the server's catalog and save the pair.
 * The screen holds the unsaved choice and hands it to `CareerChoice`, which reports each pick back
 * through `onChoose` and sends the pair when the button is pressed. The saved career and the
 * catalog load apart from each other: without the career one can still choose, while without the
 * catalog its loading state takes the place of the pickers.
 */
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { api } from '@/api';
import {
  Button,
  Card,
  createThemedStyles,
  DataState,
  font,
  PickerModal,
  SelectorRow,
  spacing,
  useAppDialog,
  useAppTheme,
  userFacingErrorMessage,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type { CareerCatalog, CareerProfile } from '@/contracts/career';
import { useBusyAction } from '@/core/react';
import { ownEntry } from '@/core/text';
import { useAuth } from '@/session/authContext';
import { SettingsPage } from '../settings/SettingsPage';

const SAVED_MS = 1800;
const NONE = '未选择';

/**
 * A role that the catalog doesn't list gives an empty list, so callers can take the first item or
 * map over it without a check.
 */
const specialtiesOf = (catalog: CareerCatalog, role: string) => ownEntry(catalog.specialties, role) ?? [];
/**
 * Without a specialty the role stands in: title 医师, specialty empty, role doctor and exp 120 give
 * "医师 · doctor · 120 经验".
 */
const headline = ({ title, specialty, role, exp }: CareerProfile) =>
  `${title.title} · ${specialty || role} · ${exp} 经验`;

/** Which profession the learner grows into. */
export function CareerScreen() {
  useAppTheme();
  const dialog = useAppDialog();
  const [choice, setChoice] = useState<{ role: string; specialty: string } | null>(null);
  const career = useServerData({ ask: api.getCareer, failed: '' });
  const catalog = useServerData({ ask: api.getCareerCatalog, failed: '职业目录没有加载出来，请检查网络后重试。' });
  // A pick made here goes before the career from the server, so an answer that comes late or anew
  // can't undo it. Empty texts stand for nothing chosen.
  const { role, specialty } = choice ?? career.data ?? { role: '', specialty: '' };
  return (
    <SettingsPage eyebrow="个人资料" title="我的职业" layers={dialog.dialog}>
      <Card style={styles.card}>
        <Text style={styles.headline}>
          {career.data ? headline(career.data) : '选择你的职业身份，通过答题积累经验晋升职称'}
        </Text>
        {catalog.data ? (
          <CareerChoice
            catalog={catalog.data}
            role={role}
            specialty={specialty}
            onChoose={setChoice}
            showNotice={dialog.showNotice}
          />
        ) : (
          <DataState page={catalog} />
        )}
      </Card>
      <Card style={styles.card}>
        <Text accessibilityRole="header" style={styles.headline}>
          🌱 职称是怎么晋升的？
        </Text>
        <Text style={styles.text}>
          选好职业身份后，你日常答题、完成学习计划都会攒「经验」。经验够了，珀珀就带你升一级职称——从新手一路陪你走到资深。
        </Text>
      </Card>
    </SettingsPage>
  );
}

type CareerChoiceProps = {
  catalog: CareerCatalog;
  role: string;
  specialty: string;
  /**
   * Reports the whole pair each time, since the screen replaces its choice rather than merging it.
   */
  onChoose(choice: { role: string; specialty: string }): void;
  showNotice: ReturnType<typeof useAppDialog>['showNotice'];
};

function CareerChoice({ catalog, role, specialty, onChoose, showNotice }: CareerChoiceProps) {
  const { token } = useAuth();
  const { busy, run } = useBusyAction();
  const [open, setOpen] = useState<'role' | 'specialty' | null>(null);
  const [saved, setSaved] = useState(false);
  useEffect(() => {
    // The button reads 已保存 for 1.8 s. Saving again within that time leaves `saved` true, so the
    // running timer isn't started afresh.
    if (!saved) return;
    const timer = setTimeout(() => setSaved(false), SAVED_MS);
    return () => clearTimeout(timer);
  }, [saved]);

  const save = () =>
    run(async () => {
      // Only a complete pair is sent. A role without specialties has an empty one and ends here.
      if (!token || !role || !specialty) return;
      try {
        await api.setCareer(token, role, specialty);
        // Set after the server has accepted the pair, so a failed request never shows as saved.
        setSaved(true);
      } catch (error) {
        // The choice itself is left as it is, so the same pair can be sent again with another
        // press.
        const message = userFacingErrorMessage(error, '你选的职业还没存上，请检查网络后再试一次～');
        showNotice({ title: '职业没有保存', tone: 'danger', message });
      }
    });

  // The specialty row appears once there is a role; until then the role row is the last one and is
  // drawn as such.
  return (
    <>
      <View>
        <SelectorRow
          label="职业"
          value={ownEntry(catalog.labels, role) ?? NONE}
          last={!role}
          onPress={() => setOpen('role')}
        />
        {role ? <SelectorRow last label="专业" value={specialty || NONE} onPress={() => setOpen('specialty')} /> : null}
      </View>
      <Button full label={saved ? '已保存' : '保存职业'} loading={busy} onPress={() => void save()} />
      <PickerModal
        visible={open === 'role'}
        title="职业"
        options={Object.entries(catalog.labels).map(([key, label]) => ({ key, label }))}
        selected={role}
        onClose={() => setOpen(null)}
        onSelect={(key) => {
          // The old specialty belongs to the old role, so the first one of the new role replaces
          // it. With A: [x, y] and B: [z], going from A and y to B gives B and z; a role without a
          // list gives an empty specialty.
          onChoose({ role: key, specialty: specialtiesOf(catalog, key)[0] ?? '' });
          setOpen(null);
        }}
      />
      <PickerModal
        visible={open === 'specialty'}
        title="专业"
        options={specialtiesOf(catalog, role).map((name) => ({ key: name, label: name }))}
        selected={specialty}
        onClose={() => setOpen(null)}
        onSelect={(key) => {
          onChoose({ role, specialty: key });
          setOpen(null);
        }}
      />
    </>
  );
}

const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  headline: { fontSize: font.h3, lineHeight: 24, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
}));
