import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { GlassHeaderScreen, HEADER_CONTENT_INSET, Screen, spacing } from '@/components/ui';

type SettingsPageProps = {
  title: string;
  eyebrow?: string;
  children: ReactNode;
  /** What floats above the page, such as its dialog. */
  layers?: ReactNode;
};

/** One scrolling column under the glass header, no wider than a line is comfortable to read. */
export function SettingsPage({ title, eyebrow, children, layers }: SettingsPageProps) {
  const navigation = useNavigation();
  return (
    <GlassHeaderScreen title={title} eyebrow={eyebrow} onBack={navigation.goBack}>
      <Screen contentStyle={{ maxWidth: 720, gap: spacing.xl, paddingTop: HEADER_CONTENT_INSET }}>{children}</Screen>
      {layers}
    </GlassHeaderScreen>
  );
}
