/*
 * Shows the state of the answer outbox as a small card and offers a retry. The snapshot from
 * usePracticeAnswerSync decides whether the card appears and which title, detail and buttons it
 * has. The retry button flushes the sync service, and the outcome comes back as a new snapshot
 * through the same hook.
 */
import { Text, View } from 'react-native';
import { Button, Card, createThemedStyles, font, Icon, iconSize, spacing, useAppTheme } from '@/components/ui';
import type { PracticeAnswerSyncSnapshot } from '@/exam/practiceAnswerOutbox';
import { practiceAnswerSync } from '@/exam/practiceAnswerSync';
import { openDestination } from '@/navigation/pendingNavigation';
import { usePracticeAnswerSync } from './usePracticeAnswerSync';

const KEPT = '答案已保存在本机；同步完成后，学习记录与教练安排会更新。';

/**
 * Once ready, the count is shown even if there is an error, which then stands in the detail line:
 * two waiting answers read 2 道作答待同步. Before that, error separates a failed read from one still
 * running.
 */
function titleOf({ ready, pending, syncing, error }: PracticeAnswerSyncSnapshot) {
  if (ready) return syncing ? `${pending} 道作答正在同步…` : `${pending} 道作答待同步`;
  return error ? '本机作答记录读取失败' : '正在读取本机作答记录…';
}

/** Tells how many answers still wait on this phone. It shows nothing once all have arrived. */
export function PracticeAnswerSyncStatus() {
  const { colors } = useAppTheme();
  const state = usePracticeAnswerSync();
  const { ready, pending, syncing, error } = state;
  // An error counts as waiting even with nothing pending, so a failed read still gets its text and
  // the retry button.
  const waiting = error !== null || pending > 0;
  // While the records are being read and no error is known, the card stays, with its title alone.
  if (ready && !waiting) return null;
  return (
    <Card tone="solid" padding={spacing.md} style={styles.row}>
      <Icon
        name={error ? 'cloud-offline-outline' : 'cloud-upload-outline'}
        size={iconSize.lg}
        color={error ? colors.warning : colors.brandDark}
      />
      <View style={styles.column}>
        <View accessibilityLiveRegion="polite" style={styles.texts}>
          <Text style={styles.title}>{titleOf(state)}</Text>
          {waiting ? <Text style={styles.detail}>{error ?? KEPT}</Text> : null}
        </View>
        {waiting && !syncing ? (
          <View style={styles.buttons}>
            <Button
              label="重试同步"
              icon="refresh"
              variant="secondary"
              size="sm"
              onPress={() => void practiceAnswerSync.flush(true)}
            />
            {error?.includes('反馈') ? (
              <Button
                label="打开问题反馈"
                variant="ghost"
                size="sm"
                onPress={() => openDestination({ route: '反馈' })}
              />
            ) : null}
          </View>
        ) : null}
      </View>
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  row: { flexDirection: 'row', gap: spacing.md },
  column: { flex: 1, gap: spacing.md },
  texts: { gap: spacing.xs },
  title: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  detail: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
}));
