/*
 * Shows one knowledge card in a bottom sheet, with its content and the source passage it rests on.
 * Whether the sheet is open follows card, while the text is read from last.
 */
import { Text } from 'react-native';
import { AppBottomSheet, createThemedStyles, font, useAppTheme } from '@/components/ui';
import type { PersonalStudyPackCard } from '@/contracts/studyPacks';
import { useLast } from '@/core/react';

type CardReaderProps = { card: PersonalStudyPackCard | undefined; onClose(): void };

export function CardReader({ card, onClose }: CardReaderProps) {
  useAppTheme();
  // Separating last from card means the text does not depend on card still being set once the
  // owner closes the sheet by passing undefined.
  const { last } = useLast(card ?? null);
  return (
    <AppBottomSheet visible={card !== undefined} title={last?.title ?? '知识卡'} subtitle="知识卡" onClose={onClose}>
      <Text style={styles.text}>{last?.content}</Text>
      <Text style={styles.evidence}>原文依据：{last?.evidenceText}</Text>
    </AppBottomSheet>
  );
}

const styles = createThemedStyles((colors) => ({
  text: { fontSize: font.h3, lineHeight: 29, color: colors.ink },
  evidence: { fontSize: font.small, lineHeight: 21, color: colors.muted },
}));
