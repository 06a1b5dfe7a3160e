/*
 * Shows the candidates that an import produced, each on its own card with its source quote and the
 * actions its status allows. The list holds no state: it passes each action with its candidate to
 * `actOnCandidate`, and marks as busy only the card whose id equals `busyCandidate`. What a card
 * offers follows from its status and its timestamps, so it changes when the caller hands in an
 * updated candidate.
 */
import { Text, View } from 'react-native';
import { Button, Card, createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import type { StudyContentImportCandidate } from '@/contracts/studyImport';
import { ownEntry } from '@/core/text';
import { candidateCopy } from './candidateCopy';
import type { StudyContentImport } from './useStudyContentImport';

/**
 * A status without an entry here is shown as '未通过', and its card gets no buttons.
 */
const STATUS = { private_draft: '个人草稿', community_non_formal: '社区非正式候选' };

/**
 * The names match those of the import hook, so the panel can spread its whole flow into this
 * component.
 */
type CandidatesProps = Pick<StudyContentImport, 'candidates' | 'busyCandidate' | 'actOnCandidate'>;

/** What came of the files, to be kept or dropped one by one. */
export function ImportCandidates({ candidates, busyCandidate, actOnCandidate }: CandidatesProps) {
  useAppTheme();
  return (
    <View style={styles.list}>
      <Text accessibilityRole="header" style={styles.heading}>
        逐条复核候选
      </Text>
      {candidates.length === 0 ? <Text style={styles.hint}>本批没有可展示的候选；未通过项已计入批次结果。</Text> : null}
      {candidates.map((candidate) => (
        <Candidate
          key={candidate.id}
          candidate={candidate}
          busy={busyCandidate === candidate.id}
          onAct={(action) => void actOnCandidate(candidate, action)}
        />
      ))}
    </View>
  );
}

type CandidateProps = {
  candidate: StudyContentImportCandidate;
  /**
   * Disables the buttons of this card alone; the other cards can still be pressed meanwhile.
   */
  busy: boolean;
  /**
   * 'confirm' and 'delete' are offered for a private draft, 'withdraw' for a community candidate.
   * A confirmed draft keeps its first button as a disabled label, but can still be deleted.
   */
  onAct(action: 'confirm' | 'delete' | 'withdraw'): void;
};

function Candidate({ candidate, busy, onAct }: CandidateProps) {
  useAppTheme();
  const { kind, status, sourceLabel, sourceEvidence, confirmedAt, deletedAt, withdrawnAt } = candidate;
  const { title, body } = candidateCopy(candidate);
  // Either timestamp fades the card and takes its buttons away, whatever the status. If both are
  // set, the card says that it was withdrawn.
  const gone = Boolean(deletedAt || withdrawnAt);
  return (
    <Card style={[styles.card, gone && styles.gone]}>
      <View style={styles.line}>
        <Text style={styles.small}>
          {kind === 'knowledge_card' ? '知识卡' : '题目'} · {ownEntry(STATUS, status) ?? '未通过'}
        </Text>
        <Text numberOfLines={1} style={[styles.small, styles.source]}>
          {sourceLabel}
        </Text>
      </View>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.body}>{body}</Text>
      <Text style={styles.hint}>来源片段：{sourceEvidence?.quote || '未提供'}</Text>
      {gone ? <Text style={styles.small}>{withdrawnAt ? '已撤回' : '已删除'}</Text> : null}
      {!gone && status === 'private_draft' ? (
        <View style={styles.line}>
          <Button
            label={confirmedAt ? '已加入我的知识卡' : '确认保留'}
            size="sm"
            disabled={busy || Boolean(confirmedAt)}
            onPress={() => onAct('confirm')}
          />
          <Button label="删除" size="sm" variant="ghost" disabled={busy} onPress={() => onAct('delete')} />
        </View>
      ) : null}
      {!gone && status === 'community_non_formal' ? (
        <Button label="撤回共创候选" size="sm" variant="secondary" disabled={busy} onPress={() => onAct('withdraw')} />
      ) : null}
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  list: { gap: spacing.md },
  heading: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  card: { gap: spacing.sm },
  gone: { opacity: 0.5 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  small: { fontSize: font.tiny, color: colors.muted },
  source: { flex: 1, textAlign: 'right' },
  title: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  body: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
}));
