/*
 * Shows the changed rules with links to their full texts and lets the account sign once every item
 * is ticked. Ticks live only in this component; signing goes through the session, which also
 * decides what comes after it. Failures are told in a notice, except the one that is handled for
 * the whole app.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { ApiError, NetworkError } from '@/api/errors';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { LegalDocumentLink } from '@/components/LegalDocumentLink';
import { Button, Card, CheckRow, createThemedStyles, font, spacing, useAppDialog, useAppTheme } from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { GatePage, LeaveButton } from './GatePage';

/**
 * Serves as the fallback for network errors and as the whole message for any other.
 */
const OFFLINE = '网络不太顺畅，请稍后重试。';

/**
 * Each item becomes one checkbox, and its key is what the set of ticks holds.
 */
const CONSENT_ITEMS = [
  {
    key: 'adult',
    text: '我已阅读并同意更新后的协议与隐私说明，确认年满 18 周岁，并知悉珀珀是软件学习搭子、不是真人',
  },
] as const;

/** Asks for the consents that the account still owes after a change of the rules. */
export function ConsentGate() {
  useAppTheme();
  const { signConsents } = useAuth();
  const { showNotice, dialog } = useAppDialog();
  const { busy, run } = useBusyAction();
  const [checked, setChecked] = useState<ReadonlySet<string>>(new Set());
  // Worked out from the ticks at each render, so unticking an item disables the button again.
  const complete = CONSENT_ITEMS.every(({ key }) => checked.has(key));

  function toggle(key: string) {
    // A copy, because React compares state by identity and would not notice a change inside the
    // same set. delete returns false when the key was not there, which is the case for adding it.
    const next = new Set(checked);
    if (!next.delete(key)) next.add(key);
    setChecked(next);
  }

  async function submit() {
    try {
      // The fixed true is correct only because the button is disabled until every item is ticked.
      // An item added to the list has to be added here as well, or it would be ticked but not
      // sent.
      await signConsents({ adult: true });
    } catch (error) {
      // The whole app answers a required update.
      if (error instanceof ApiError && error.status === 426) return;
      // Only a network error gets a text of its own; the details of other errors are not shown.
      const message = error instanceof NetworkError ? userFacingErrorMessage(error, OFFLINE) : OFFLINE;
      showNotice({ title: '提交失败', message, tone: 'danger' });
    }
  }

  return (
    <GatePage title="请阅读并确认本次规则更新">
      <View style={styles.intro}>
        <Text style={styles.text}>澄屿仅面向年满 18 周岁的用户。</Text>
        <View style={styles.documents}>
          <Text style={styles.text}>全文可以随时查看：</Text>
          <LegalDocumentLink type="terms" />
          <LegalDocumentLink type="privacy" />
        </View>
      </View>
      <Card>
        {CONSENT_ITEMS.map(({ key, text }) => (
          <CheckRow key={key} label={text} checked={checked.has(key)} onChange={() => toggle(key)} />
        ))}
      </Card>
      <View style={styles.actions}>
        <Button label="确认并继续" size="lg" full disabled={!complete} loading={busy} onPress={() => run(submit)} />
        <LeaveButton label="暂不同意，退出登录" />
      </View>
      {dialog}
    </GatePage>
  );
}

const styles = createThemedStyles((colors) => ({
  intro: { alignItems: 'center', gap: spacing.sm },
  text: { color: colors.inkSoft, fontSize: font.body, lineHeight: 24 },
  documents: { flexDirection: 'row', flexWrap: 'wrap' },
  actions: { gap: spacing.sm },
}));
