import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Button, EmptyState, ErrorView, type PageData, Screen, spacing, TextLink } from '@/components/ui';
import { companionBackgroundCatalog } from '@/home/companionBackgrounds';
import { CompanionBackgroundPicker } from './overlays';

/** Stands in for the home page until the pet is there. */
export function HomePetLoadFallback({ page: { error, reload } }: { page: PageData }) {
  const [looking, setLooking] = useState(false);
  return (
    <Screen contentStyle={styles.page}>
      {error ? (
        <>
          <ErrorView title="珀珀暂时没连上" hint="暂时没能载入首页。检查网络后重试，也可以先看看背景。" />
          <Button label="重试" accessibilityLabel="重新加载珀珀首页" onPress={reload} />
          <TextLink label="看看背景 · 仅预览" accessibilityLabel="仅预览珀珀背景" onPress={() => setLooking(true)} />
        </>
      ) : (
        <EmptyState title="正在接回珀珀…" />
      )}
      <CompanionBackgroundPicker
        visible={looking && error !== null}
        items={companionBackgroundCatalog()}
        selectedId={null}
        skinId={null}
        readOnly
        previewOnly
        onClose={() => setLooking(false)}
        onSelect={() => undefined}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, justifyContent: 'center', alignItems: 'center', gap: spacing.md, maxWidth: 560 },
});
