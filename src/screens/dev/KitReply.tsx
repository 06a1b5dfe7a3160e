/*
 * Shows one long reply as formatted text in a card and offers the same reply to the notes dialog.
 * The dialog stays mounted and is shown or hidden through its visible prop.
 */
import { useState } from 'react';
import { AssistantMessageText } from '@/components/AssistantMessageText';
import { SaveToMipoNotesModal } from '@/components/SaveToMipoNotesModal';
import { Button, Card, createThemedStyles, font, useAppTheme } from '@/components/ui';
import { KitRow, KitSection } from './KitSection';
import { LONG_REPLY } from './kitReply';

export function KitReply() {
  useAppTheme();
  // The button sets this to true and the dialog's onClose sets it back. The dialog gets the whole
  // reply as detail and its first 40 characters as the excerpt, cut by length and not at a
  // sentence end.
  const [saving, setSaving] = useState(false);
  return (
    <KitSection title="写成的文字" note="珀珀的回复、笔记和收藏都这样排版。">
      <Card tone="solid">
        <AssistantMessageText selectable userId="kit" content={LONG_REPLY} style={styles.text} />
      </Card>
      <KitRow name="SaveToMipoNotesModal">
        <Button label="保存到笔记" size="sm" variant="secondary" onPress={() => setSaving(true)} />
      </KitRow>
      <SaveToMipoNotesModal
        visible={saving}
        token="kit"
        source={{
          id: 'kit',
          type: 'chat',
          title: '心衰的四类基石药',
          excerpt: LONG_REPLY.slice(0, 40),
          detail: LONG_REPLY,
        }}
        onClose={() => setSaving(false)}
      />
    </KitSection>
  );
}

const styles = createThemedStyles((colors) => ({
  text: { color: colors.inkSoft, fontSize: font.body, lineHeight: 23 },
}));
